// The tutorial's two battles: the first with a borrowed team against a boss that cannot be beaten, the second the campaign's
// first stage, which teaches the relation skill.
#include "game/ui/tutorial/BattleWaits.h"

#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/requests/ProgressRequests.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/battle/hud/UIDravixPlayPopup.h"

using enum eTutorialStep;
using enum eAnalyticsLogEvent;
using Row = const TutorialRow&;

// Places in the first battle's team, in the order in which they act, and the turn gauges that bring that order about.
static constexpr size_t kFirstActor = 3, kSecondActor = 1, kAreaActor = 0;
static constexpr int kSecondTarget = 952; // the enemy whose attribute the second one beats
static constexpr float kFirstGauge = 20000, kSecondGauge = 15000, kAreaGauge = 10000, kBossGauge = 400;

static UIDravixPlayPopup& Hud() { return TutorialScreen<UIDravixPlayPopup>(); }

// Work ---------------------------------------------------------------------------------------------------------------

static StepScript::Work SetState(eBattleState state)
{
	return [state](Row) { TutorialBattle().SetQuestState(state); };
}

/// Selects the action, or commits it if it is selected already.
static StepScript::Work PressAction(eBattleAction action)
{
	return [action](Row) { Hud().SetActionBtn(action); };
}

static void PressRelationSkill(Row) { Hud().OnCallback_ClickRelationSkillBtn(); }

static void ArrangeFirstTurns(Row)
{
	TutorialBattle().SetTurnGauge(PartyUnit(kFirstActor), kFirstGauge);
	TutorialBattle().SetTurnGauge(PartyUnit(kSecondActor), kSecondGauge);
	TutorialBattle().SetTurnGauge(PartyUnit(kAreaActor), kAreaGauge); // already, or the turn bar would promise somebody else
}

/// Before the boss, whose skill ends the dream.
static void LetEverybodyActOnce(Row)
{
	if (BattleUnit* boss = FindBoss())
		TutorialBattle().SetTurnGauge(*boss, kBossGauge);
}

static void MarkEnemy(int tableId)
{
	for (BattleUnit* unit : TutorialBattle().Units().ActiveUnitList())
		if (!unit->IsPlayer() && unit->GetFighter().TableId == tableId)
			return TutorialBattle().Picker().SetEnemyMarkerByUnit(*unit);
}

static void PlayBossSkill(Row row)
{
	SetTutorialStep(row.NextID);
	if (BattleUnit* boss = FindBoss())
		TutorialBattle().EVENT_QuestAction(eBattleAction::Skill_3, *boss, nullptr);
}

/// Not a matter of seconds: a tap may have skipped to the last blow.
static bool HasBossStruck()
{
	const auto isDown = [](const BattleUnit* pupil) { return pupil->GetHP() < 1; };
	return std::ranges::all_of(TutorialBattle().Units().AllyUnitList(), isDown) ||
		TutorialBattle().GetQuestState() != eBattleState::Action;
}

/// The battle is stopped behind the white screen: sooner, and the boss's skill would stop with it; later, and the defeat would
/// be announced.
static Task WhiteOut(Row)
{
	const GameConfig& config = GameInfo::Instance().GameConfig;
	const auto block = CommonUIManager::Instance().HoldBlock();
	co_await Until(HasBossStruck);
	const Answer<> white;
	Hud().ScreenEffect().ShowWhiteScreen(
		config.Tutorial_Boss_Skill_Delay, config.Tutorial_Boss_Skill_Duration, [white] { white.Set(); });
	co_await white;
	TutorialBattle().ForceBattleEnd();
	GameInfo::Notes().MoveToLobby();
}

static void FillRelationGauges(Row)
{
	TutorialBattle().SortUnitWithSpeed();
	std::vector<int> tableIds;
	for (const BattleUnit* ally : TutorialBattle().Units().AllyUnitList())
		tableIds.push_back(ally->GetFighter().TableId);
	TutorialBattle().SetUnitRelationSkillGauge(true, tableIds, 0, GameInfo::Instance().BattleConfig.RelationGauge);
}

static void LeaveResult(Row row)
{
	SetTutorialStep(row.NextID);
	GameInfo::Notes().MoveToLobby();
}

std::span<const StepScript> BattleScripts()
{
	using enum eBattleAction;
	static const StepScript kScripts[] = {
		{ .step = Battle_10001, .enter = ArrangeFirstTurns, .event = TUTORIAL_BATTLE_01_ENTER },
		{ .step = Battle_10002,
			.complete = SetState(eBattleState::TurnStart),
			.event = TUTORIAL_BATTLE_02_ATTRIBUTE,
			.after = UntilChoiceOf(kFirstActor) },
		{ .step = Battle_10003, .complete = [](Row row) { MarkEnemy(row.TargetUnitID); }, .event = TUTORIAL_BATTLE_03_TARGET },
		{ .step = Battle_10004,
			.complete = PressAction(Skill_1),
			.event = TUTORIAL_BATTLE_04_ATTACK,
			.after = UntilChoiceOf(kSecondActor) },
		// The next turn's start plays the next step.
		{ .step = Battle_10005,
			.enter = [](Row) { MarkEnemy(kSecondTarget); },
			.complete = PressAction(Skill_1),
			.event = TUTORIAL_BATTLE_05_SKILL,
			.startsNext = false },
		{ .step = Battle_10006,
			.enter = [](Row) { TutorialBattle().SetTurnGauge(PartyUnit(kAreaActor), kAreaGauge); },
			.complete = SetState(eBattleState::TurnEnd),
			.after = UntilChoiceOf(kAreaActor) },
		{ .step = Battle_10007, .complete = PressAction(Skill_3), .event = TUTORIAL_BATTLE_06_AOE },
		{ .step = Battle_10008, .complete = PressAction(Skill_3), .event = TUTORIAL_BATTLE_07_AOE_USE, .after = UntilTurnStart },
		{ .step = Battle_10009, .entryEvent = TUTORIAL_BATTLE_08_BOSS, .after = UntilTurnStart },
		{ .step = Battle_10010, .enter = LetEverybodyActOnce, .after = UntilBossTurn },
		{ .step = Battle_10011, .complete = PlayBossSkill, .event = LOADING_03_LOBBY, .after = WhiteOut, .startsNext = false },

		{ .step = Battle_12001,
			.enter = FillRelationGauges,
			.complete = SetState(eBattleState::TurnStart),
			.after = UntilChoice },
		{ .step = Battle_12002, .event = TUTORIAL_STORY_12_BOND_SKILL },
		{ .step = Battle_12003, .complete = PressRelationSkill, .event = TUTORIAL_STORY_13_BOND_SKILL_USE },
		{ .step = Battle_12004,
			.complete = PressRelationSkill,
			.event = TUTORIAL_STORY_14_BOND_SKILL_ACT,
			.after = UntilTurnStart },
		{ .step = Battle_12005, .event = TUTORIAL_STORY_19_RESULT, .after = UntilResult },
		{ .step = Battle_12006, .entryEvent = TUTORIAL_STORY_21_COMPLETE, .before = UntilResultFinished },
		{ .step = Battle_12007, .complete = LeaveResult, .event = LOADING_05_LOBBY, .startsNext = false },
	};
	return kScripts;
}
