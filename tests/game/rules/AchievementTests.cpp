/*
 * Checks how far a mission has come, what one claim pays out and when the red dots light up. A
 * test fills the static tables and the player's state in info, calls the rule functions and
 * compares their answers. Progress comes from one of two places: some check actions are worked out
 * from the player's own state, others are read from a step record kept for the mission group.
 * Tests often change one value between two calls, so the order of their lines matters. The dates
 * lie around 30 May 2025, which the expectations treat as today.
 */
#include "TestGame.h"
#include "game/rules/Achievements.h"
#include "game/rules/Notices.h"
#include "game/state/AchieveData.h"
#include "game/state/ProgressData.h"
#include "game/state/SchoolData.h"
#include "game/state/TowerData.h"

struct Missions : TestGame
{
	// No rule knows the kind of this action, so missions that use it take their value from the
	// step record. The ID stays clear of the small ones that Count hands out.
	static constexpr int kServerCounts = 900;
	static constexpr int kGroup = 5;

	// The index 6 comes back as the chapter number in the description text that
	// WhatTheServerCounts expects.
	Missions() { tables->CheckActions.Add({ .ID = kServerCounts, .CAType = "no such kind", .CAIndex = 6 }); }

	// Registers a new check action for each call, so cases cannot disturb one another, and asks
	// about a mission that is in no table. The test that uses it sets no step record, so the
	// answer has to come from the player's state.
	int Count(const char* kind, int index, int clearValue = 0)
	{
		const int id = ++_lastAction;
		tables->CheckActions.Add({ .ID = id, .CAType = kind, .CAIndex = index });
		return GetAchieveCurrentValue(info, { .GroupID = kGroup, .CkActionID = id, .ClearValue = clearValue }, false);
	}
	/// A mission that the server counts.
	const AchieveRow& Add(int id, int group, int slot, int clearValue, eAchieveType type = eAchieveType::NONE, int subType = 0)
	{
		tables->Achieves.Add({ .ID = id,
			.GroupID = group,
			.MainType = type,
			.SubType = subType,
			.AchieveSlot = slot,
			.CkActionID = kServerCounts,
			.ClearValue = clearValue,
			.RewardType = eREWARDTYPE::GOODS,
			.RewardIndex = 1,
			.RewardValue = 10 });
		// Tests keep earlier references while they add further rows, so the table must not move
		// its rows when it grows.
		return tables->Achieves[tables->Achieves.size() - 1];
	}
	// Appends a record and does not look for an existing one. Call it once for a group, and change
	// the record in the list after that.
	void SetStep(int group, int step, int value)
	{
		AchieveStepData& record = info.AchieveStepList.Add();
		record.GroupID = group;
		record.Step = step;
		record.Value = value;
	}

private:
	int _lastAction = 0;
};

TEST_F(Missions, WhatTheClientCountsItself)
{
	const auto clear = [this](int id, int type, int chapter, int stars) {
		tables->Stages.Add({ .ID = id, .Type = static_cast<eBattleType>(type), .Chapter = chapter });
		info.StageClearList.Add({ info, id, stars });
	};
	// Chapter 2 gets one stage of each of the types 1, 6, 2 and 7, with 2, 9, 1 and 6 stars, so
	// the four chapter kinds give different answers. The stage in chapter 1 shows only in the sums
	// by type: 3 + 2 = 5, with 3 as the best.
	clear(1, 1, 1, 3);
	clear(2, 1, 2, 2);
	clear(3, 6, 2, 9);
	clear(4, 2, 2, 1);
	clear(5, 7, 2, 6);
	info.UserData.Level = 33;
	// The levels of one entry are added up: 8 for attribute 1 and 5 for attribute 2. Index 0 asks
	// for both together, 13. The dispositions below work the same way with 6 + 9 = 15.
	info.AttributeLevelList.Add({ 1, { 1, 1, 1, 1, 1, 1, 1, 1 } });
	info.AttributeLevelList.Add({ 2, { 5 } });
	info.DispositionLevelList.Add({ 1, { 1, 2, 3 } });
	info.DispositionLevelList.Add({ 4, { 0, 0, 9 } });
	for (const int grade : { 3, 3, 4, 2 })
		AddUnit(grade).Rarity = grade + 1;
	for (int grade = 1; grade <= 6; grade++)
	{
		ArtifactData& core = info.ArtifactList.Add();
		// The UID equals the grade, so the equipment lists below can be read as lists of grades.
		// Odd grades have rarity 1, even ones rarity 0.
		core.ArtifactUID = grade;
		core.Grade = grade;
		core.Rarity = grade % 2;
	}
	// From grade 2 up the three units wear 2, 3 and 4 cores. UID 99 belongs to no core and is not
	// counted. A clear value of 3 is met by the second unit, which ends the search with 3, while 9
	// is never met and gives the best count, 4.
	info.UnitList[0]->EquipArtifacts = { 1, 2, 3 };
	info.UnitList[1]->EquipArtifacts = { 2, 3, 4, 99 };
	info.UnitList[2]->EquipArtifacts = { 3, 4, 5, 6 };
	info.UserData.UUID = 7;
	// The points are there from the start, but they count only once SchoolUID is set at the end of
	// the test: first 0, then 40.
	info.SchoolData->MemberList.push_back({ .UserUID = 7, .SchoolAchvPT = 40 });

	const struct
	{
		const char* kind;
		int index;
		int clearValue;
		int expected;
	} cases[] = {
		{ "Ach_ChkStarCampByChapter", 2, 0, 2 },
		{ "Ach_ChkStarChalCampByChapter", 2, 0, 9 },
		{ "Ach_ChkStarDungeonByChapter", 2, 0, 1 },
		{ "Ach_ChkStarChalDungeonByChapter", 2, 0, 6 },
		{ "Ach_ChkTotalStarByType", 1, 0, 5 },
		{ "Ach_ChkStarByStageID", 3, 0, 9 },
		{ "Ach_ChkStarByStageID", 77, 0, 0 },
		{ "Ach_ClientChkMaxStarByType", 1, 0, 3 },
		{ "Ach_ClientChkMaxStarByType", 9, 0, 0 },
		{ "Ach_ChkSchoolAchieveCnt", 0, 0, 0 }, // no member of a school
		{ "Ach_ChkUserMinRank", 0, 0, 33 },
		{ "Ach_ChkUnitHaveCntByGrade", 3, 0, 2 }, // not "at least"
		{ "Ach_ChkUnitHaveCntByRarity", 5, 0, 1 },
		{ "Ach_ChkBookLv", 0, 0, 0 },
		{ "Ach_ChkUnitAttrMinLvByAttr", 1, 0, 8 },
		{ "Ach_ChkUnitAttrMinLvByAttr", 0, 0, 13 },
		{ "Ach_ChkUnitDispMinLvByDisp", 4, 0, 9 },
		{ "Ach_ChkUnitDispMinLvByDisp", 0, 0, 15 },
		{ "Ach_ChkUnitDispMinLvByDisp", 2, 0, 0 },
		{ "Ach_ClientChkCoreEquipMinCntByMinGrade", 2, 3, 3 }, // the second unit has enough, though the third has more
		{ "Ach_ClientChkCoreEquipMinCntByMinGrade", 2, 9, 4 },
		{ "Ach_ClientChkCoreEquipMinCntByMinGrade", 7, 9, 0 },
		{ "Ach_ClientChkCoreEquipMinCntByMinRarity", 1, 9, 2 },
	};
	for (const auto& c : cases)
		EXPECT_EQ(Count(c.kind, c.index, c.clearValue), c.expected) << c.kind << " " << c.index;
	info.UserData.SchoolUID = 1;
	EXPECT_EQ(Count("Ach_ChkSchoolAchieveCnt", 0), 40);
}

TEST_F(Missions, WhatTheServerCounts)
{
	const AchieveRow& first = Add(1, kGroup, 1, 10);
	const AchieveRow& second = Add(2, kGroup, 2, 20);
	// Slot 3 is left out on purpose of the numbers: the rules must compare slots with the step and
	// not rely on their place in the table.
	const AchieveRow& fourth = Add(4, kGroup, 4, 40);
	EXPECT_EQ(GetAchieveCurrentValue(info, first, false), 0);
	EXPECT_EQ(GetAchieveCurrentValue(info, second, false), 0);
	EXPECT_TRUE(info.AchieveStepList.empty()) << "to look at a mission does not begin it";

	// The group stands at step 2 with 45. A mission behind the step reports its full clear value,
	// the one at the step reports the record as it is, even above its own 20, and one ahead
	// reports 0 unless the last argument asks for the raw value.
	SetStep(kGroup, 2, 45);
	EXPECT_EQ(GetAchieveCurrentValue(info, first, false), 10) << "behind";
	EXPECT_EQ(GetAchieveCurrentValue(info, second, false), 45);
	EXPECT_EQ(GetAchieveCurrentValue(info, fourth, false), 0) << "ahead";
	EXPECT_EQ(GetAchieveCurrentValue(info, fourth, true), 45);
	// 45 reaches the 40 of slot 4, which is enough here although the group is still at step 2.
	EXPECT_TRUE(IsClearAchieve(info, fourth));
	texts.Add({ { "Win", "Win {0} times in chapter {1}" } });
	// The first placeholder takes the clear value, the second the index of the check action.
	EXPECT_EQ(GetAchieveDesc(info, { .Desc = "Win", .CkActionID = kServerCounts, .ClearValue = 3 }), "Win 3 times in chapter 6");
}

TEST_F(Missions, OneClaimTakesAllRewardsThatFit)
{
	texts.Add({ { "CheckLimitMsg", "No room for {0}" }, { "GOODSTYPE_CASH", "gems" } });
	// IDs 11 to 15 need 10, 20, 30, 40 and 50.
	for (int slot = 1; slot <= 5; slot++)
		Add(10 + slot, kGroup, slot, slot * 10);
	// Slot 1 lies behind step 2 and was claimed before. The value 40 covers slots 2 to 4 and falls
	// short of the 50 of slot 5.
	SetStep(kGroup, 2, 40);
	EXPECT_EQ(GetAchieveRewardIdList(info, kGroup), (std::vector{ 12, 13, 14 })) << "the last is not done";
	EXPECT_EQ(GetAchieveRewardIdList(info, 99), std::vector<int>());

	// Each mission pays 10 of these goods, so under a limit of 5 not even the first reward fits
	// and the list stays empty.
	tables->Goodss.Add({ .ProductType = eREWARDTYPE::GOODS, .ProductIndex = 1, .Limit = 5 });
	// Empties what was recorded so far, so that the count below belongs to the next call alone.
	// One message is expected for the claim, not one for each of the three missions.
	ports.Take();
	EXPECT_EQ(GetAchieveRewardIdList(info, kGroup), std::vector<int>());
	EXPECT_EQ(ports.Take().size(), 1u);
}

// Red dots ------------------------------------------------------------------------------------------------------------

TEST_F(Missions, RedDotsOfProgress)
{
	using enum eAchieveType;
	Add(1, 1, 1, 10, Campaign_Chal_Progress, 3);
	Add(2, 2, 1, 10, Dungeon_Progress, 4);
	Add(3, 3, 1, 10, Quest, 2);
	EXPECT_FALSE(IsShowCampaignNotice(info, 3));
	for (const int group : { 1, 2, 3 })
		SetStep(group, 1, 10);
	EXPECT_TRUE(IsShowCampaignNotice(info, 3));
	EXPECT_FALSE(IsShowCampaignNotice(info, 4));
	EXPECT_TRUE(IsShowDungeonNotice(info, 4));
	EXPECT_TRUE(IsShowQuestNotice(info));
	EXPECT_TRUE(IsCheckAchieveProgressReward(info, 3));
	// The value still reaches 10, but the group's only slot now lies behind the step.
	info.AchieveStepList[0]->Step = 2; // claimed
	EXPECT_FALSE(IsShowCampaignNotice(info, 3));
}

TEST_F(Missions, RedDotOfTheDailyMission)
{
	Add(1, 1, 1, 10, eAchieveType::Mission, 1);
	Add(2, 1, 2, 20, eAchieveType::Mission, 1);
	// 15 would do for slot 1, which is already behind, but not for the 20 of slot 2.
	SetStep(1, 2, 15);
	EXPECT_FALSE(IsShowMissionNotice(info, 0));
	info.AchieveStepList[0]->Value = 20;
	EXPECT_TRUE(IsShowMissionNotice(info, 0));
	EXPECT_FALSE(IsShowMissionNotice(info, 2));
	// With a clear value of 0 the mission is due at once, even though its group has no step
	// record.
	Add(3, 2, 1, 0, eAchieveType::Mission_Progress, 2);
	EXPECT_TRUE(IsShowMissionNotice(info, 2));
}

TEST_F(Missions, RedDotOfAGroup)
{
	const AchieveRow& row = Add(1, 1, 1, 10, eAchieveType::Quest, 1);
	EXPECT_FALSE(IsShowQuestNotice(info));
	// Here the progress sits in the group entry itself and no step record exists. The dot needs
	// the current value to reach the row's 10 and the reward not to be taken yet.
	AchieveGroupInfo& group = info.AchieveGroupInfoList.Add();
	group.GroupID = 1;
	AchieveGroupData& mission = group.AchieveGroupList.emplace_back();
	mission.TableData = &row;
	mission.CurrentValue = 10;
	EXPECT_TRUE(IsShowQuestNotice(info));
	mission.bReward = true;
	EXPECT_FALSE(IsShowQuestNotice(info));
}

TEST_F(Missions, RedDotOfWeekdayStages)
{
	EXPECT_FALSE(IsShowDispositionNotice(info));
	info.UserData.Ticket[static_cast<size_t>(eTICKETTYPE::DISPOSITION)] = 1;
	EXPECT_TRUE(IsShowDispositionNotice(info));
	// A rank that the player does not have closes the content, and the ticket in hand no longer
	// lights the dot.
	clientTables->ContentOpenConds.Add({ .Prefab = "DispositionDungeonPopup", .UserRank = 999 });
	EXPECT_FALSE(IsShowDispositionNotice(info));
}

TEST_F(Missions, RedDotOfTheTacticsAnalysis)
{
	tables->TacticsRewards.Add({ .RwdRank = 1, .RwdMaxCnt = 2 });
	tables->TacticsRewards.Add({ .RwdRank = 5, .RwdMaxCnt = 9 });
	TacticsAnalysisData& tactics = *info.TacticsAnalysisData;
	tactics.EndTime = DateTime(2025, 6, 1);
	EXPECT_FALSE(IsShowTacticsAnalysisNotice(info)) << "before the first battle";
	// Rank 5 allows 9 rewards, so the eighth leaves one to claim and the ninth none.
	tactics.MaxRank = 5;
	tactics.RwdCnt = 8;
	EXPECT_TRUE(IsShowTacticsAnalysisNotice(info));
	tactics.RwdCnt = 9;
	EXPECT_FALSE(IsShowTacticsAnalysisNotice(info));
	// Once the end has passed, the stored rank 5 and the 9 claims no longer count. Rank 1 allows 2
	// rewards, and none of them is taken.
	tactics.EndTime = DateTime(2025, 5, 29);
	EXPECT_TRUE(IsShowTacticsAnalysisNotice(info)) << "a new season begins at rank 1 with nothing claimed";
}

TEST_F(Missions, RedDotsOfEvents)
{
	const DateTime past(2025, 5, 29), future(2025, 6, 1);
	EXPECT_EQ(IsShowEventNotice(info), EventNotice());
	Add(1, 8, 1, 10);
	SetStep(8, 1, 10);
	// Group 7 has no missions, so the reward must be found through the second group of the event.
	tables->EventSets.Add({ .EventID = 1, .EvtItemID = 5, .AchieveID1 = 7, .AchieveID2 = 8 });
	for (const DateTime& end : { past, future })
	{
		EventData& event = info.EventList.Add();
		event.EndTime = end;
		event.TableData = tables->FindEventSet(1);
	}
	EXPECT_EQ(IsShowEventNotice(info), (EventNotice{ false, true }));

	// 4 is below the 10 of slot 1, so the event has no mission to claim from here on.
	info.AchieveStepList.Look(8)->Value = 4;
	Add(2, 8, 2, 20);
	// How many coins are worth a reminder depends on the time left: 6 are enough with six days to
	// go, but not with eight, where 16 are.
	for (const auto& [coins, daysLeft, isDue] : { std::tuple(5, 1, false), { 6, 6, true }, { 6, 8, false }, { 16, 8, true } })
	{
		info.ItemList.clear();
		AddItem(5, coins);
		for (EventData& event : info.EventList.Mutable())
			event.EndTime = DateTime(2025, 5, 30, 12).AddDays(daysLeft);
		EXPECT_EQ(IsShowEventNotice(info).hasCoinsToSpend, isDue) << coins << " coins, " << daysLeft << " days left";
	}

	// Two purchases a week at 2 coins each cost 4, so 3 coins stay silent. The events still have
	// eight days left from the last case, where 6 coins were too few, so the shop is what lights
	// the dot.
	tables->Stores.Add({ .ID = 1,
		.StoreMainType = eStoreMainType::Etc,
		.StoreSubType = eStoreSubType::Etc_Event,
		.SaleType = eStoreSaleKind::ResetWeekly,
		.PurchaseType = eREWARDTYPE::ITEM,
		.PurchaseIndex = 5,
		.PurchaseValue = 2 });
	tables->StoreSales.Add({ .TableID = 1, .LimitType = eStoreSaleKind::ResetWeekly, .LimitValue = 2 });
	for (const int coins : { 3, 4 })
	{
		info.ItemList.clear();
		AddItem(5, coins);
		EXPECT_EQ(IsShowEventNotice(info).hasCoinsToSpend, coins == 4) << "pays for this week's goods with " << coins;
	}

	HotTimeData mission{
		.GroupID = 9, .StartTime = past, .EndTime = future, .CkActionID = kServerCounts, .ClearValue = 3, .SlotIdx = 2
	};
	info.ServerData.HotTimeList = { mission };
	EXPECT_EQ(IsShowHotTimeNotice(info), HotTimeNotice()) << "not its step";
	SetStep(9, 2, 2);
	EXPECT_EQ(IsShowHotTimeNotice(info), (HotTimeNotice{ true, false }));
	mission.ClearValue = 2;
	// The braces copy the old entry before the list is replaced. The new entry needs 2 and can be
	// claimed, the old one still needs 3.
	info.ServerData.HotTimeList = { mission, info.ServerData.HotTimeList[0] };
	EXPECT_EQ(IsShowHotTimeNotice(info), (HotTimeNotice{ true, true })) << "the first that can be claimed counts";
}

TEST_F(Missions, RedDotsOfTheSchool)
{
	tables->Stores.Add({ .ID = 1, .StoreMainType = eStoreMainType::School, .StoreSubType = eStoreSubType::Shop_Special });
	info.UserData.UUID = 7;
	info.UserData.Ticket[static_cast<size_t>(eTICKETTYPE::SCHOOL_HEART)] = 1;
	// This join time and the later one lie on either side of midnight, an hour apart, so the
	// calendar day decides and not the hours spent as a member.
	info.SchoolData->MemberList.push_back(
		{ .MemberType = eSchoolMemberType::Member, .UserUID = 7, .JoinTime = DateTime(2025, 5, 29, 23) });
	// The member entry and the heart are in place, but without a SchoolUID neither dot may show.
	EXPECT_FALSE(IsShowDonationNotice(info));
	EXPECT_FALSE(IsShowChatHeartNotice(info));

	info.UserData.SchoolUID = 1;
	EXPECT_FALSE(IsShowChatHeartNotice(info)) << "a heart, and nothing to give it for";
	info.SchoolData->SchoolChatList = { { .ChatType = eSchoolChatType::CLUB_EVENT, .SendTime = DateTime(2025, 5, 30) } };
	EXPECT_TRUE(IsShowChatHeartNotice(info));
	info.SchoolData->SchoolChatList[0].HeartMemberList.push_back({ .UserUID = 7 });
	EXPECT_FALSE(IsShowChatHeartNotice(info)) << "given";
	EXPECT_TRUE(IsShowDonationNotice(info));
	SchoolMemberData& me = info.SchoolData->MemberList[0];
	me.JoinTime = DateTime(2025, 5, 30);
	EXPECT_FALSE(IsShowDonationNotice(info)) << "joined today";

	const SchoolAchieveRow row{ .ClearValue = 5 };
	SchoolAchieveGroupData& mission = info.SchoolData->SchoolAchieveGroupList.emplace_back();
	mission.TableData = &row;
	mission.CurrentValue = 5;
	EXPECT_FALSE(IsShowSchoolMissionNotice(info)) << "only leaders claim";
	me.MemberType = eSchoolMemberType::VicePresident;
	EXPECT_TRUE(IsShowSchoolMissionNotice(info));
	mission.bReward = true;
	EXPECT_FALSE(IsShowSchoolMissionNotice(info));
	// The school's own mission is already claimed, so the dot now comes from this row, which needs
	// 0 and is due without a step record.
	Add(1, 3, 1, 0, eAchieveType::School, 1);
	EXPECT_TRUE(IsShowSchoolMissionNotice(info));
}
