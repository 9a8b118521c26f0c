/// A world whose machine, clock and settings belong to the test, with overlays and a session that write down what is asked
/// of them.
#pragma once

#include "engine/scene/World.h"
#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/base/Platform.h"
#include "game/base/Session.h"
#include "game/core/Host.h"
#include "game/core/SceneParts.h"
#include "game/tables/StringTable.h"
#include "tests/support/model/NullPorts.h"

#include <set>
#include <string>
#include <vector>

// Keeps the names of what covers the screen in a set, so showing the same cover twice needs one
// hide, and an empty set means the player can see the game.
struct TestUI : NullScreens
{
	void ShowBlock(eBlockType) override { covers.insert("block"); }
	void HideBlock() override { covers.erase("block"); }
	float ShowSceneChange(eBattleType) override
	{
		covers.insert("scene change");
		return 0.1f;
	}
	void HideSceneChange() override { covers.erase("scene change"); }
	void ShowSystemConfirm(const std::string& text, Callback callback) override
	{
		messages.push_back(text);
		// The callback is kept and not called. A test plays the player's confirmation by calling
		// it, and a later dialog replaces it.
		confirmed = std::move(callback);
	}
	void ShowErrorMessage(const std::string& text) override { messages.push_back(text); }

	std::set<std::string> covers;
	std::vector<std::string> messages;
	Callback confirmed;
};

struct TestSession : NullSession
{
	void ResetLobbyOpenUI() override { lobbyResets++; }
	// Unlike the counters around it, this really starts a scene change.
	void MoveToTitle() override { Application::Instance().LoadScene(eSceneType::Title); }
	void SaveAccount() override { saves++; }
	bool IsConnected() const override { return isConnected; }
	void Disconnect() override { disconnects++; }
	ReminderFacts Reminders() const override { return facts; }

	bool isConnected = false;
	int lobbyResets = 0;
	int saves = 0;
	int disconnects = 0;
	ReminderFacts facts;
};

struct EmptyScenes : SceneStore
{
	Task Open(std::string name) override
	{
		World::Current().OpenScene(std::move(name));
		co_return;
	}
	void Keep(const std::string&, eResourceLoadType) override {}
	void Release(std::initializer_list<eResourceLoadType>) override {}
	void CloseBundles() override {}
};

struct GameWorld
{
	explicit GameWorld(const Device& device = {})
	{
		Platform::Release();
		auto ownClock = std::make_unique<ManualClock>(DateTime(2026, 3, 1, 12));
		// The raw pointer is taken before the clock moves into the host, which then belongs to the
		// world. Both pointers are valid just as long as the world is.
		clock = ownClock.get();
		auto ownHost = std::make_unique<Host>(world, device, std::move(ownClock));
		host = ownHost.get();
		world.Put<Host>(std::move(ownHost));
		// The key stands in every language's column, so a test can compare messages with keys.
		for (const char* key :
			{ "Msg_Network_TimeOut", "Msg_Network_Unstable", "ManageAccount_ConnectingFailed", "PUSH_ENERGY_TITLE",
				"PUSH_ENERGY_DESC", "PUSH_ARENA_TITLE", "PUSH_ARENA_DESC", "PUSH_SCHOOL_TITLE", "PUSH_SCHOOL_DESC" })
			strings.Strings.Add({ key, key, key, key, key, key, key });
		// English alone is filled here, with a placeholder that shows which reason was put into
		// the message.
		for (const char* key : { "ManageAccount_Google", "ManageAccount_Facebook", "ManageAccount_Apple" })
			strings.Strings.Add({ key, "", "", std::string(key) + ": {0}", "", "", "" });
		texts.InitLocalize(eLANGUAGE::ENG, &strings);
	}
	void Step(int frames = 1, float seconds = 0.05f)
	{
		for (int i = 0; i < frames; i++)
		{
			// The clock goes first, so code that runs in this frame already sees the new time.
			clock->Advance(seconds);
			world.Step(seconds);
		}
	}

	FSaveData saved;
	StringTable strings;
	FLocalizeString texts;
	TestUI ui;
	TestSession session;
	// Declared after the settings, texts, screens and session, the world is destroyed before them,
	// and its objects can still use them while they go.
	World world;
	ManualClock* clock = nullptr;
	Host* host = nullptr;
};
