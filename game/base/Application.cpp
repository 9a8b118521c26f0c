#include "game/base/Application.h"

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
