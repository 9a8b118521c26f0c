/// A Player who goes into battles through the real start requests, and checks what must hold for all of them.
///
///     BattlePlayer player;
///     player.Start(101001);
///     player.FightToTheEnd();
#pragma once

#include "game/base/Application.h"
#include "game/battle/model/BattleLog.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/requests/StageRequests.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

// What Prepare turns into saved settings, a battle order and a deck. The defaults give four pupils
// at level 30 who fight by themselves, so a test names only what it cares about.
struct BattleOptions
{
	// The position in this list becomes the place in the deck: row 7 stands at place 0, row 54 at
	// place 3.
	std::vector<int> team = { 7, 19, 18, 54 }; // Unit rows
	int level = 30;
	int evolution = 3;
	eBattleAutoType autoType = eBattleAutoType::FULL;
	int speed = 1;
	bool skipsCutScenes = false;
	bool isActionView = true;
	bool isRevenge = false;
};

class BattlePlayer : public Player
{
public:
	// The base class has already passed the title and logged in when this body runs, so those
	// waits still use the Player's own patience. The 600 seconds count for battles, in game time.
	explicit BattlePlayer(PlayerSetup setup = { .account = Account::Seasoned() }) : Player(std::move(setup)) { patience = 600; }

	// Dereferences without a check, so call it only while a battle scene exists;
	// WaitForWhatFollows asks Find() itself for that reason.
	static BattleManager& Battle() { return *BattleManager::Find(); }

	/// Stage 0 is the arena. Ends when the battle has loaded.
	void Start(int stageId, const BattleOptions& options = {})
	{
		Prepare(stageId, options);
		Enter();
	}

	// Leaves the battle ordered and its start accepted, but loads nothing. A test that wants to
	// change GameInfo in between calls Prepare and Enter itself instead of Start.
	void Prepare(int stageId, const BattleOptions& options = {})
	{
		GameInfo& info = Info();
		FSaveData& saved = FSaveData::Instance();
		saved.SetValue(eSAVETYPE::BATTLE_AUTO, static_cast<int>(options.autoType));
		saved.SetValue(eSAVETYPE::ARENA_BATTLE_AUTO, static_cast<int>(options.autoType));
		saved.SetValue(eSAVETYPE::BATTLE_SPEED, options.speed);
		saved.SetValue(eSAVETYPE::BATTLE_CUT_SCENE_SKIP, options.skipsCutScenes);
		saved.SetValue(eSAVETYPE::CAM_EFFECT, options.isActionView);

		// An id without a row gives null, and every choice below takes null for the arena.
		const StageRow* stage = info.GameTable->FindStage(stageId);
		info.BattleOrder = {
			.BattleType = stage ? stage->Type : eBattleType::QUEST_ARENA_BATTLE,
			.SelectStageTableId = stageId,
			.IsArenaRevenge = options.isRevenge,
		};
		info.SkillPreviewTIDList = options.team;
		const DeckData deck = MakeDeck(stage ? stage->DeckID : info.GameConfig.ArenaAtkDeckID, options);
		Expect(Send_ReqSetUnitDeck(deck));
		// Each Expect waits for its answer, so the three arena requests go out strictly one after
		// the other. A QUEST_PREVIEW stage sends its deck but no start request.
		if (!stage)
		{
			Expect(Send_ReqGetArenaUserInfo());
			Expect(Send_ReqArenaEnemySearch(nullptr, false));
			Expect(Send_ReqArenaGameStart());
		}
		else if (stage->Type == eBattleType::QUEST_TACTICS_ANALYSIS)
			Expect(Send_ReqTacticsStageStart());
		else if (stage->Type == eBattleType::QUEST_SCHOOL_RAID)
			Expect(Send_ReqRaidGameStart());
		else if (stage->Type != eBattleType::QUEST_PREVIEW)
			Expect(Send_ReqStageStart(stageId, 1, deck, false));
	}

	/// Loads the battle scene for what GameInfo has been prepared with.
	void Enter()
	{
		WaitUntil([] { return !Application::Instance().IsLoadingScene(); }, "the last scene");
		log.clear();
		Application::Instance().LoadScene(eSceneType::Stage);
		WaitUntil([] { return !Application::Instance().IsLoadingScene(); }, "the battle to load");
		// The hook sits on this scene's BattleManager, so it has to be set anew after each load.
		// It captures this player, and overwrites the verdict at every end of a turn, so the last
		// turn's flag remains.
		Battle().OnStep = [this](eBOCheckTimingType timing, const BattleStep& step) {
			log += DescribeStep(Battle().Model(), timing, step);
			if (timing == eBOCheckTimingType::eBOTiming_TurnEnded)
				verdict = step.endFlag;
		};
	}

	void WaitForState(eBattleState state)
	{
		// The state is looked at once per frame: one that comes and goes within a single Step is
		// missed.
		WaitUntil([state] { return Battle().GetQuestState() == state; }, "the state " + EnumText(state));
	}

	/// Calls `eachFrame` until the battle has ended. Whenever a turn has been shown, the bars must show the model's values.
	void FightToTheEnd(const std::function<void()>& eachFrame = [] {})
	{
		WaitUntil(
			[&] {
				// The end is checked first, so neither the bars nor `eachFrame` are touched once
				// the battle is over.
				if (Battle().IsGameEnded())
					return true;
				if (Battle().IsWaitingForChoice())
					ExpectBarsLevelWithModel();
				eachFrame();
				return false;
			},
			"the battle's end");
	}

	void ExpectBarsLevelWithModel()
	{
		// EXPECT rather than Fail: every unit that differs is reported, and the fight goes on.
		for (const BattleUnit* unit : Battle().Units().ActiveUnitList())
		{
			EXPECT_TRUE(unit->shown == UnitStatus(unit->GetFighter())) << unit->Owner().Name();
		}
	}

	/// Until the victory or defeat has been shown, and a result screen, a message or the lobby follows.
	void WaitForWhatFollows()
	{
		WaitUntil(
			[] {
				const auto isOpen = [](eScreen screen) { return FManager::Instance().IsActiveUI(screen); };
				return Application::Instance().IsLoadingScene() || !BattleManager::Find() || isOpen(eScreen::MessagePopup) ||
					isOpen(eScreen::BattleResultPopup) || isOpen(eScreen::ArenaSchoolBattleResultPopup);
			},
			"what follows the battle");
		// The world must run at normal speed again by now, whatever speed the battle was fought
		// at.
		EXPECT_EQ(GetWorld().TimeScale(), 1);
	}

	std::string log; // of the model's steps
	eBattleEndFlag verdict = eBattleEndFlag::NONE;

private:
	void Expect(const Request& request)
	{
		// Outcome() stays null until the answer is there. A temporary passed as `request` lives
		// until the whole call has returned, and so through this wait.
		WaitUntil([&] { return request.Outcome() != nullptr; }, "an answer");
		if (!*request.Outcome())
			Fail("A request was refused with " + std::to_string(request.Outcome()->result) + ".");
	}

	DeckData MakeDeck(int deckId, const BattleOptions& options)
	{
		// Level and evolution are written into the player's own units, not into copies, so they
		// stay changed after the battle. A row that he does not own leaves its place in the deck
		// as it was, without a failure.
		DeckData deck;
		deck.DeckID = deckId;
		for (size_t place = 0; place < options.team.size(); place++)
			for (UnitData& unit : Info().UnitList.Mutable())
				if (unit.TableID == options.team[place])
				{
					unit.Level = options.level;
					unit.Evolution = options.evolution;
					deck.UnitUIDList.at(place) = unit.UnitUID;
				}
		return deck;
	}
};
