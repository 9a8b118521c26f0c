/// Offline tower: a season each month, among made-up climbers.
#pragma once

#include "game/localserver/Answers.h"

class TowerAnswers : protected Answers
{
public:
	explicit TowerAnswers(const Answers& shared) : Answers(shared) {}

	/// Takes the player into the running season, and pays for the one that he last climbed in.
	int Proc_ReqTowerReset();
	/// With the whole tower's come those of all floors, for the screen soon shows one of them and would take what it has.
	int Proc_ReqTowerRankingList(int floorGroup);
	/// `replay` is from `ReplayData::ToBytes`, or empty.
	int Proc_ReqTowerStageEnd(std::span<const uint8_t> replay, int floor, int turns);
	/// Only the player's own runs are here.
	int Proc_ReqGetTowerReplayInfo(int64_t userUID);
};
