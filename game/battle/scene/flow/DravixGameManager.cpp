/*
 * Runs the base setup, opens the HUD and awaits its handle, and only then initialises
 * RenderTargetChar.
 */
#include "game/battle/scene/flow/DravixGameManager.h"

#include "game/base/Application.h"
#include "game/characters/stage/RenderTargetChar.h"

Task DravixGameManager::Init()
{
	co_await FManager::Init();
	const TaskHandle hud = ShowUI(eScreen::DravixPlayPopup);
	co_await hud;
	RenderTargetChar::Instance().Init();
}

void DravixGameManager::ShowQAPopup()
{
	if (Application::Instance().IsQA)
		ShowUI(eScreen::QATestPopup);
}
