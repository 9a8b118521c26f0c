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
	std::vector<const UnitData*> weak;
	std::ranges::copy_if(team, std::back_inserter(weak),
		[&](const UnitData* unit) { return GetMatchup(info, unit->TableData->AttributeType, enemies).weak > most; });
	if (!weak.empty())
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

/// Those who have hardly learnt anything.
static std::vector<const UnitData*> ListBeginners(const GameInfo& info, const BattlePlan& plan)
{
	const int enemyLevel = HighestLevel(GetStageEnemies(info, plan));
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	std::erase_if(team,
		[&](const UnitData* unit) { return unit->Level * 2 >= enemyLevel || unit->Level >= GetUnitLevelCap(info, unit->Grade); });
	return team;
}

/// Once no level helps any more, cores are nearest: even plain ones do more than nothing.
static std::string CoreAdvice(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	std::erase_if(team, [&info](const UnitData* unit) { return !unit || unit->IsEquipArtifact(info); });
	const bool areCoresKnown = IsCheckContentOpen(info, EnumName(eScreen::DungeonChapterPopup), false);
	return areCoresKnown && !team.empty() ? Text("Defeat_NoCores", NamesOf(team)) : "";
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

void DefeatAdvicePanel::Show(const BattlePlan& plan)
{
	const GameInfo& info = GameInfo::Instance();
	const int own = GetDeckPower(info, &plan.deck), suggested = GetStageEnemies(info, plan).power;
	kSuggestedLabel->SetText(ToCount(suggested));
	kOwnLabel->SetText(ToCount(own));
	const bool isEnough = own >= suggested;
	kOwnLabel->SetColor(GetWorld().Get<UIKit>().ThemeColor(isEnough ? "good" : "bad"));
	const bool isForLackOfDefenders = isEnough && LacksDefender(info, plan);
	const std::string others = TeamAdvice(info, plan);
	const std::vector<const UnitData*> beginners = ListBeginners(info, plan);
	const bool isUntrained = std::ssize(beginners) == GetDeckUnitCnt(plan.deck); // which no element makes up for
	const bool hasSavedSkills = others.empty() && HasSavedSkills(info, plan);
	if (hasSavedSkills) // the next try begins as the advice says
		FSaveData::Instance().SetValue(eSAVETYPE::BATTLE_AUTO, static_cast<int>(eBattleAutoType::FULL));
	const std::string advice = !others.empty() ? others
		: hasSavedSkills                       ? Text("Defeat_SavedSkills")
		: isForLackOfDefenders                 ? Text("Defeat_NoDefender")
		: isUntrained                          ? ""
		: !beginners.empty()                   ? Text("Defeat_TrainFirst", NamesOf(beginners))
											   : ElementAdvice(info, plan);
	const int page = GetDefeatPage(info, plan);
	const std::string cores = advice.empty() && page == 2 ? CoreAdvice(info, plan) : "";
	kElementLabel->SetText(!advice.empty() ? advice : !cores.empty() ? cores : Text(Format("Guide_1_2_{0}_Desc", page)));
	_stage = plan.Row();
	kTeamBtn->SetActive(!others.empty());
	kTrainBtn->SetActive(others.empty());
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
