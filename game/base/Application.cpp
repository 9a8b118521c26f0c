/*
 * Answers which server, content address, version and asset group apply now, from the built-in
 * configuration and from what the title screen has learnt.
 */
#include "game/base/Application.h"

#include "engine/core/Codecs.h"
#include "engine/core/Text.h"

eResourceLoadType Application::ResType() const
{
	switch (SceneType)
	{
	case eSceneType::VisualNovel:
		return eResourceLoadType::VN;
	case eSceneType::Stage:
		return eResourceLoadType::Game;
	case eSceneType::None:
	case eSceneType::Title:
	case eSceneType::Lobby:
	case eSceneType::Training:
	case eSceneType::TestUI:
		break;
	}
	return eResourceLoadType::Lobby;
}

std::string Application::GetServerAddr() const
{
	// Address and port go by the same test, so both come from the same source. A selection beyond
	// the end of the list throws.
	return UsesOwnServer() ? ConfigData.ServerAddr.at(static_cast<size_t>(ConfigData._serverSelectType)) : ServerAddr;
}

int Application::GetServerPort() const
{
	return UsesOwnServer() ? ConfigData.ServerPort.at(static_cast<size_t>(ConfigData._serverSelectType)) : ServerPort;
}

std::string Application::GetPath() const
{
	const std::string& key = ConfigData._patchServerKey;
	// With a key, the configured address is Base64 around the scrambled bytes, so it is decoded
	// first.
	return key.empty() ? ConfigData._patchServerAddr : EncryptDecrypt(FromBase64(ConfigData._patchServerAddr), key);
}

int Application::GetVersion() const { return ParseInt(Replace(ConfigData._version, ".", "")); }

std::string EncryptDecrypt(std::string_view bytes, std::string_view key)
{
	std::string out(bytes);
	// The test for an empty key also keeps the remainder from dividing by zero.
	for (size_t i = 0; i < out.size() && !key.empty(); i++)
		out[i] ^= key[i % key.size()];
	return out;
}
