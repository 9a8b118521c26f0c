/// A game with its content, a manager of screens and a clock that the test moves. With a window it is really drawn.
#pragma once

#include "engine/asset/Assets.h"
#include "engine/device/Window.h"
#include "engine/render/OgreRenderer.h"
#include "engine/task/InlineWorkers.h"
#include "engine/widget/UIEvents.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/UIRoot.h"
#include "game/app/ScreenPorts.h"
#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/core/Languages.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/FManager.h"
#include "game/services/GameContent.h"
#include "game/state/GameInfo.h"
#include "tests/support/model/NullPorts.h"

#include <filesystem>
#include <string>

/// The game's own texts.
class SampleTexts : public TextSource
{
public:
	std::shared_ptr<const TitleStringTable> LoadTitle() override;
	TaskOf<std::shared_ptr<const StringTable>> LoadGame() override;
};

struct UIWorld
{
	explicit UIWorld(const Window* window = nullptr, eSceneType scene = eSceneType::Lobby);

	void Run(float seconds)
	{
		for (float time = 0; time < seconds; time += step)
			world.Step(step);
	}
	/// Steps frames until it has ended.
	void Await(const TaskHandle& task);
	void Shoot(const std::string& name);
	/// What the player would touch is there, and nothing covers it.
	bool IsFree() { return !CommonUIManager::Instance().IsShowCommonUI() && !world.Get<UIEvents>().IsBlocked(); }

	InlineWorkers workers;
	FSaveData saved;
	FLocalizeString texts;
	SampleTexts source;
	TestApplication app;
	NullUISounds sounds;
	NullSession session;
	NullConnection connection;
	ScreenPorts ports;
	GameInfo info;
	World world;
	Renderer& renderer;
	FManager* manager = nullptr;
	float step; // of a frame: drawing without a graphics card takes its time
	TaskScope tasks;
};
