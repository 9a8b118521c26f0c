#include "game/battle/scene/flow/DravixGameManager.h"

#include "game/base/Application.h"
#include "game/characters/stage/RenderTargetChar.h"

Task DravixGameManager::Init()
{
	co_await FManager::Init();
	// TODO(hud): co_await ShowUI(eScreen::DravixPlayPopup);
	RenderTargetChar::Instance().Init();
}

void DravixGameManager::ShowQAPopup()
{
	if (Application::Instance().IsQA)
		ShowUI(eScreen::QATestPopup);
}
