/// Missions, season passes, events with a box of rewards, and bonuses for logging in during a campaign.
///
/// The server tells how much is still missing; these records keep how much is done.
#pragma once

#include "engine/core/DateTime.h"
#include "game/tables/GameClientTable.h"
#include "game/tables/GameTable.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class GameInfo;
class SaveForm;
struct PktMsgAchieve_Group_Piece;
struct PktMsgAchieve_Pass_Piece;
struct PktMsgAchieve_Step_Piece;
struct PktMsgEventRwd_Piece;
struct PktMsgTIDVals_Piece;

/// A group of missions that are done one after the other.
struct AchieveStepData
{
	AchieveStepData() = default;
	AchieveStepData(const GameInfo& info, int groupId, int step);

	int GroupID = 0;
	int Step = 0; // the AchieveSlot of the mission in progress
	int Value = 0;
	const AchieveRow* TableData = nullptr; // the last one when all are done

	int64_t Key() const { return GroupID; }
	void LoadTable(const GameInfo& info);
	void SetPktData(const GameInfo& info, const PktMsgAchieve_Step_Piece& step);
	void Keep(SaveForm& form, int index);
};

/// One mission of a group whose missions stand side by side.
struct AchieveGroupData
{
	static constexpr int kClosed = -1;

	AchieveGroupData() = default;
	AchieveGroupData(const GameInfo& info, int tableId);

	int TableID = 0;
	int CurrentValue = 0; // kClosed when the mission is not offered
	bool bReward = false; // taken
	const AchieveRow* TableData = nullptr;

	void SetPktData(const AchieveRow& row, int missing, bool taken);
	void Keep(SaveForm& form, int groupId, int index);
};

struct AchieveGroupInfo
{
	int GroupID = 0;
	std::vector<AchieveGroupData> AchieveGroupList; // in the order of the table

	int64_t Key() const { return GroupID; }
	/// A fresh group, in which only the first mission of each slot is open.
	void Init(const GameInfo& info, int groupId);
	void SetPktData(const GameInfo& info, const PktMsgAchieve_Group_Piece& group);
	void Keep(SaveForm& form, int index);
};

using AchieveGroupRef = std::shared_ptr<const AchieveGroupInfo>;

/// How a mission of a step group is shown.
struct AchieveClearData
{
	enum class eStatus
	{
		GetReward,
		CurrentStep,
		CanGetReward,
		Lock
	};

	AchieveClearData(const GameInfo& info, const AchieveRow& row);

	eStatus Status = eStatus::Lock;
	bool Clear = false;
	int ClearValue = 0;
	int CurrentValue = 0;
};

struct PassData
{
	PassData() = default;
	PassData(const GameInfo& info, int tableId, const DateTime& seasonEnd);

	DateTime SeasonEndTime;
	int TableID = 0;
	int NormalRewardStep = 0;
	int PremiumRewardStep = 0;
	int Exp = 0;
	bool IsPremiumOpen = false;
	const PassRow* TableData = nullptr;

	int64_t Key() const { return TableID; }
	void SetPktData(const GameInfo& info, const PktMsgAchieve_Pass_Piece& pass);
	int GetPassLevel(const GameInfo& info) const;
	int GetMaxExp(const GameInfo& info) const;
	void Keep(SaveForm& form, int index);
};

struct EventData
{
	DateTime EndTime;
	int EventID = 0;
	int ResetCount = 0;
	std::array<int, 20> RewardValues{}; // how many of each reward are left in the box
	const EventSetRow* TableData = nullptr;
	const EventStoryRow* StoryTableData = nullptr;
	std::vector<const EventRewardRow*> RewardTableList;
	int MaxStep = 0;

	int64_t Key() const { return EventID; }
	void SetPktMsgEventRewardPiece(const GameInfo& info, const PktMsgEventRwd_Piece& event);
	void LoadTable(const GameInfo& info);
	int CurrentStep() const { return ResetCount < MaxStep ? ResetCount : MaxStep; }
	int GetRemainCount() const;
};

struct GuerrillaLoginData
{
	int GroupID = 0;
	int GroupCnt = 0; // bonuses received
	const GuerrillaLoginRow* TableData = nullptr;

	int64_t Key() const { return GroupID; }
	void SetPktGuerrillaLoginData(const GameInfo& info, const PktMsgTIDVals_Piece& login);
};
