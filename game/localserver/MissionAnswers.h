/// Offline answers about missions and passes.
#pragma once

#include "game/localserver/Answers.h"

struct PassData;

/// Up to the last level.
void AddPassExp(const GameInfo& info, PassData& pass, int exp);

class MissionAnswers : protected Answers
{
public:
	explicit MissionAnswers(const Answers& shared) : Answers(shared) {}

	int Proc_ReqAchieveRwdTake(std::span<const int> achieveIds);
	/// Of the daily quests, or of the school's rewards for its next member.
	int Proc_ResetProgressQuest(int groupId);

	int Proc_ReqPassReset(std::span<const int> passIds);
	int Proc_ReqPassExpUp(int passId, int exp);
	int Proc_ReqPassRwdTake(int passId, int baseStep, int premiumStep);

	/// Opens events with their first box, from which nothing is drawn offline.
	int Proc_ReqEventReset(std::span<const int> eventIds);
};
