#include "game/ui/result/DefeatAdvicePanel.h"

#include "engine/widget/UIKit.h"
#include "game/base/Application.h"
#include "game/base/FSaveData.h"
#include "game/base/Formats.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Decks.h"
#include "game/rules/Growth.h"
#include "game/rules/UnLock.h"

static std::string NamesOf(const std::vector<const UnitData*>& units)
{
	std::string names;
	for (const UnitData* unit : units)
		names += (names.empty() ? "" : ", ") + Text(unit->TableData->Name);
	return names;
}

/// Those of the team who are weak against most of the enemies.
static std::vector<const UnitData*> ListDisadvantaged(const GameInfo& info, const BattlePlan& plan)
{
	const std::vector<eUnitAttributeType> enemies = GetEnemyAttributes(info, plan);
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	std::erase_if(team, [&](const UnitData* unit) {
		return GetMatchup(info, unit->TableData->AttributeType, enemies).weak <= std::ssize(enemies) / 2;
	});
	return team;
}

/// The element that most of the enemies are weak against, if nobody has it, and whoever is weak against most of them.
static std::string ElementAdvice(const GameInfo& info, const BattlePlan& plan)
{
	using enum eUnitAttributeType;
	const std::vector<eUnitAttributeType> enemies = GetEnemyAttributes(info, plan);
	const auto most = static_cast<int>(enemies.size() / 2);
	const std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	std::string advice;
	for (const eUnitAttributeType type : { Destruction, Technique, Agility, Balance })
		if (GetMatchup(info, type, enemies).strong > most &&
			std::ranges::none_of(team, [type](const UnitData* unit) { return unit->TableData->AttributeType == type; }))
			advice = Text("Defeat_BestElement", Text(EnumText(type)));
	if (const std::vector<const UnitData*> weak = ListDisadvantaged(info, plan); !weak.empty())
		advice += (advice.empty() ? "" : "\n") + Text("Defeat_WeakPupils", NamesOf(weak));
	return advice;
}

static int HighestLevel(const StageEnemies& enemies)
{
	int highest = 0;
	for (const StageMonsterRow* monster : enemies.monsters)
		highest = std::max(highest, monster->Level);
	return highest;
}

bool IsBeginner(const GameInfo& info, const BattlePlan& plan, const UnitData& unit)
{
	return unit.Level * 2 < HighestLevel(GetStageEnemies(info, plan)) && unit.Level < GetUnitLevelCap(info, unit.Grade);
}

static std::vector<const UnitData*> ListBeginners(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	std::erase_if(team, [&](const UnitData* unit) { return !IsBeginner(info, plan, *unit); });
	return team;
}

bool HasBeginners(const GameInfo& info, const BattlePlan& plan) { return !ListBeginners(info, plan).empty(); }

/// Once no level helps any more, cores are nearest: even plain ones do more than nothing.
static std::vector<const UnitData*> ListWithoutCores(const GameInfo& info, const BattlePlan& plan)
{
	if (!IsCheckContentOpen(info, EnumName(eScreen::DungeonChapterPopup), false)) // where they come from
		return {};
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	std::erase_if(team, [&info](const UnitData* unit) { return unit->IsEquipArtifact(info); });
	return team;
}

/// Attackers alone have much power, but fall first in a long battle.
static bool LacksDefender(const GameInfo& info, const BattlePlan& plan)
{
	const std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	return std::ranges::none_of(
		team, [](const UnitData* unit) { return unit && unit->TableData->ClassType == eClassType::Class_DEF; });
}

/// Whom a team that was too weak could have taken along at once. Empty if nobody would have helped.
static std::string TeamAdvice(const GameInfo& info, const BattlePlan& plan)
{
	constexpr float kMuch = 1.3f;
	if (plan.IsRoguelite() || GetDeckPower(info, &plan.deck) >= GetStageEnemies(info, plan).power)
		return "";
	BattlePlan filled = plan, best = plan;
	const int missing = CountFreePlaces(info, plan);
	if (missing > 0)
		AutoFillDeck(info, filled, ListPickerUnits(info, plan, {}, true).eligible);
	const auto power = [&](const BattlePlan& other) { return static_cast<float>(GetDeckPower(info, &other.deck)); };
	if (StrengthenDeck(info, best) && power(best) > power(filled) * kMuch)
		return Text("Defeat_BetterAtHome");
	return missing > 0 ? Text("Defeat_FreePlaces", missing) : "";
}

/// Whether a team that was strong enough has lost with skills that automatic play was keeping for the boss.
static bool HasSavedSkills(const GameInfo& info, const BattlePlan& plan)
{
	const BattleManager* battle = BattleManager::Find();
	return battle && battle->AutoType() == eBattleAutoType::SEMI &&
		!IsTooWeak(GetDeckPower(info, &plan.deck), GetStageEnemies(info, plan).power);
}

int GetDefeatPage(const GameInfo& info, const BattlePlan& plan)
{
	if (!TeamAdvice(info, plan).empty() || HasSavedSkills(info, plan))
		return 0;
	const StageEnemies enemies = GetStageEnemies(info, plan);
	const int enemyLevel = HighestLevel(enemies);
	// Rare pupils have much power before they have learnt anything.
	const bool isTooWeak = IsTooWeak(GetDeckPower(info, &plan.deck), enemies.power);
	const std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	if (std::ranges::any_of(team, [&](const UnitData* unit) {
			return unit && unit->Level < GetUnitLevelCap(info, unit->Grade) && (isTooWeak || unit->Level < enemyLevel);
		}))
		return 1;
	return isTooWeak || ElementAdvice(info, plan).empty() ? 2 : 3;
}

/// The lowest first, and without those whom these enemies beat anyway, unless that is everybody.
static std::vector<const UnitData*> ListTrainees(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	const std::vector<const UnitData*> weak = ListDisadvantaged(info, plan);
	if (weak.size() < team.size())
		std::erase_if(team, [&weak](const UnitData* unit) { return std::ranges::count(weak, unit) > 0; });
	std::ranges::stable_sort(team, {}, [](const UnitData* unit) { return unit->Level; });
	return team;
}

DefeatAdvice GetDefeatAdvice(const GameInfo& info, const BattlePlan& plan)
{
	using enum DefeatAdvice::eCure;
	if (const std::string others = TeamAdvice(info, plan); !others.empty())
		return { Team, others };
	if (HasSavedSkills(info, plan))
		return { Skills, Text("Defeat_SavedSkills") };
	if (GetDeckPower(info, &plan.deck) >= GetStageEnemies(info, plan).power && LacksDefender(info, plan))
		return { Team, Text("Defeat_NoDefender"), ListTrainees(info, plan) };

	const int page = GetDefeatPage(info, plan);
	const std::vector<const UnitData*> beginners = ListBeginners(info, plan);
	if (std::ssize(beginners) < GetDeckUnitCnt(plan.deck)) // else they are many, and no element makes up for it
	{
		if (!beginners.empty())
			return { Levels, Text("Defeat_TrainFirst", NamesOf(beginners)), beginners };
		if (const std::string elements = ElementAdvice(info, plan); !elements.empty())
			return { page == 3 ? Team : Training, elements, ListTrainees(info, plan) };
	}
	if (page == 2)
		if (const std::vector<const UnitData*> bare = ListWithoutCores(info, plan); !bare.empty())
			return { Cores, Text("Defeat_NoCores", NamesOf(bare)), bare };
	return { Training, Text(Format("Guide_1_2_{0}_Desc", page)), ListTrainees(info, plan) };
}

void DefeatAdvicePanel::Show(const BattlePlan& plan)
{
	using enum DefeatAdvice::eCure;
	const GameInfo& info = GameInfo::Instance();
	const int own = GetDeckPower(info, &plan.deck), suggested = GetStageEnemies(info, plan).power;
	kSuggestedLabel->SetText(ToCount(suggested));
	kOwnLabel->SetText(ToCount(own));
	kOwnLabel->SetColor(GetWorld().Get<UIKit>().ThemeColor(own >= suggested ? "good" : "bad"));
	const DefeatAdvice advice = GetDefeatAdvice(info, plan);
	if (advice.cure == Skills) // the next try begins as the advice says
		FSaveData::Instance().SetValue(eSAVETYPE::BATTLE_AUTO, static_cast<int>(eBattleAutoType::FULL));
	kElementLabel->SetText(advice.text);
	_stage = plan.Row();
	const bool isForPreparation = advice.cure == Team || advice.cure == Skills;
	kTeamBtn->SetActive(isForPreparation);
	kTrainBtn->SetActive(!isForPreparation);
}

void GoToTraining(const StageRow& stage)
{
	GameInfo::Notes().IsTeamToBeTrained = true;
	GoToPreparation(stage);
}

void GoToPreparation(const StageRow& stage)
{
	ScreenNotes& notes = GameInfo::Notes();
	notes.SetLobbyOpenUI(stage.Type, &stage);
	notes.LobbyOpenStageTableID = stage.ID;
	notes.IsLobbyStagePrepared = true;
	Application::Instance().LoadScene(eSceneType::Lobby);
}
