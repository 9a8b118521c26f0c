/*
 * Hashes the structure of a schema, and turns data into its encrypted form and back. Encrypt
 * deflates, applies AES and reverses the bytes; Decrypt undoes these steps from last to first.
 * Both check the sizes of key and IV first, as does ReadFixedKey, which takes them from JSON as
 * Base64.
 */
#include "game/tables/binary/QblfFormat.h"

#include "engine/core/Codecs.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace Qorbel::TableSystem
{

uint32_t QblfFormat::ComputeSchemaHash(std::span<const std::string> structureTokens)
{
	uint32_t hash = 0x811C9DC5;
	// The line break ends each token, so "ab", "c" and "a", "bc" hash differently. Whole UTF-16
	// units are mixed in, not bytes.
	for (const std::string& token : structureTokens)
		for (const char16_t unit : ToUtf16(token + "\n"))
			hash = (hash ^ unit) * 16777619u;
	// The result is never 0.
	return hash != 0 ? hash : 1;
}

static void ValidateKeyMaterial(const KeyMaterial& material)
{
	using namespace QblfSecurity;
	if (material.key.size() != KEY_SIZE)
		throw std::invalid_argument(
			Format("[QblfSecurity] AES 키는 {0}바이트여야 합니다. (수신: {1})", KEY_SIZE, material.key.size()));
	if (material.iv.size() != IV_SIZE)
		throw std::invalid_argument(
			Format("[QblfSecurity] AES IV는 {0}바이트여야 합니다. (수신: {1})", IV_SIZE, material.iv.size()));
}

std::string QblfSecurity::Encrypt(std::string_view rawData, const KeyMaterial& material)
{
	// Empty data stays empty both ways, and the key is not even checked.
	if (rawData.empty())
		return {};
	ValidateKeyMaterial(material);
	// Deflate comes first, for encrypted bytes hardly shrink.
	std::string cipher = EncryptAes(Deflate(rawData), material.key, material.iv);
	std::ranges::reverse(cipher);
	return cipher;
}

std::string QblfSecurity::Decrypt(std::string_view encryptedData, const KeyMaterial& material)
{
	if (encryptedData.empty())
		return {};
	ValidateKeyMaterial(material);
	return Inflate(DecryptAes(std::string(encryptedData.rbegin(), encryptedData.rend()), material.key, material.iv));
}

KeyMaterial QblfSecurity::ReadFixedKey(std::string_view json)
{
	const nlohmann::json root = nlohmann::json::parse(json);
	const KeyMaterial material{ FromBase64(root.at("FixedKey").get<std::string>()),
		FromBase64(root.at("FixedIv").get<std::string>()) };
	ValidateKeyMaterial(material);
	return material;
}

} // namespace Qorbel::TableSystem
