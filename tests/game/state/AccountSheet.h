/// The player's account as a text that people can read and compare.
#pragma once

#include "engine/core/Format.h"
#include "game/rules/Decks.h"
#include "game/rules/Notices.h"
#include "game/rules/UnLock.h"
#include "game/state/AchieveData.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"
#include "game/state/ProgressData.h"
#include "game/state/UnitStatSheet.h"

#include <initializer_list>
#include <string>
#include <utility>

inline std::string TextOf(const BattleStats& stats)
{
	std::string text;
	for (const int stat : stats)
		text += (text.empty() ? "" : " ") + std::to_string(stat);
	return text;
}

/// The names of what is true.
inline std::string NamesOf(std::initializer_list<std::pair<const char*, bool>> facts)
{
	// Keeps the order of the list, so two texts differ only when a fact does. With nothing true
	// the answer is "none" rather than an empty line.
	std::string text;
	for (const auto& [name, isTrue] : facts)
		if (isTrue)
			text.append(text.empty() ? "" : ", ").append(name);
	return text.empty() ? "none" : text;
}

// Lists are printed in the order in which they are handed out, one line for an entry, so a lost,
// doubled or moved entry shows when two sheets are compared. An empty list leaves no line at all.
inline std::string AccountSheet(const GameInfo& info)
{
	const UserData& user = info.UserData;
	std::string out = Format("{0}, level {1}, main character {2}, mark {3}, school {4}\n", user.NickName, user.Level,
		user.UserMainCharID, user.UserMarkID, user.SchoolUID);
	out += Format("gold {0}, gems {1}, energy {2}\n", user.Goods[0], user.Goods[1], user.Ticket[1]);

	// One stat sheet serves the whole list of units, for their power as well as for the numbers
	// after it.
	UnitStatSheet stats(info);
	for (const UnitRef& unit : info.UnitList)
		out += Format("unit {0}: row {1}, level {2}, evolution {3}, lock {4}, power {5}: {6}\n", unit->UnitUID, unit->TableID,
			unit->Level, unit->Evolution, static_cast<int>(unit->LockState(info)), stats.PowerOf(*unit),
			TextOf(stats.Of(*unit).Total()));
	// Rates are thousandths: 300/1000 on a wearer with 520 health of her own adds 156.
	for (const ArtifactRef& core : info.ArtifactList)
		out += Format("core {0}: row {1}, level {2}, worn by {3}, HP +{4} +{5}/1000\n", core->ArtifactUID, core->TableID,
			core->Level, core->EquipUnitUID, core->GetArtifactOptValue(eArtifactsOptType::HP),
			core->GetArtifactOptValue(eArtifactsOptType::HP_RATE));
	// An empty place prints 0. In the login sample the powers 1341 and 2097 make the deck's 3438.
	for (const DeckRef& deck : info.DeckDataList)
		out += Format("deck {0}: {1} {2} {3} {4}, power {5}\n", deck->DeckID, deck->UnitUIDList[0], deck->UnitUIDList[1],
			deck->UnitUIDList[2], deck->UnitUIDList[3], GetDeckPower(info, deck.get()));
	for (const ItemRef& item : info.ItemList)
		out += Format("item {0}: {1}\n", item->TableID, item->Count);
	// The missions are asked from info instead of read from the group, so their order is the one
	// that function gives; the expected texts have mission 2 before mission 1.
	for (const auto& group : info.AchieveGroupInfoList)
		for (const AchieveGroupData& mission : info.GetAchieveGroupDataList(group.get()))
			out += Format("mission {0}: {1} of {2}{3}\n", mission.TableID, mission.CurrentValue, mission.TableData->ClearValue,
				mission.bReward ? ", claimed" : "");
	for (const auto& step : info.AchieveStepList)
		out += Format("quest {0}: step {1}, {2} done\n", step->GroupID, step->Step, step->Value);
	// The number of levels is worked out here: the experience of the whole pass divided by what
	// one level takes.
	for (const auto& pass : info.PassList)
		out += Format("pass {0}: level {1} of {2}\n", pass->TableID, pass->GetPassLevel(info),
			pass->GetMaxExp(info) / info.GameConfig.PassLvExpGap);
	for (const auto& stage : info.StageClearList)
		out += Format("stage {0}: {1} stars\n", stage->TableID, stage->StarCnt);
	out += Format("book: level {0}, progress {1}\n", info.GetBookLevel(), info.GetBookProgressIndex());
	// These names are the ones the rule knows the screens by; the words printed for them are the
	// sheet's own.
	const auto isOpen = [&info](const char* screen) { return IsCheckContentOpen(info, screen, false); };
	out += "open: " +
		NamesOf({ { "arena", isOpen("ArenaPopup") }, { "tower", isOpen("TowerPopup") }, { "school", isOpen("SchoolPopup") } }) +
		"\n";
	out += "red dots: " +
		NamesOf({ { "chapter 1", IsShowCampaignNotice(info, 1) }, { "dungeon 1", IsShowDungeonNotice(info, 1) },
			{ "weekdays", IsShowDispositionNotice(info) }, { "tactics", IsShowTacticsAnalysisNotice(info) },
			{ "missions", IsShowMissionNotice(info, 0) }, { "quests", IsShowQuestNotice(info) },
			{ "donation", IsShowDonationNotice(info) }, { "school missions", IsShowSchoolMissionNotice(info) } }) +
		"\n";
	return out;
}
