/// Offline answers about missions and passes.
#pragma once

#include "game/localserver/Answers.h"

struct AchieveRow;

class MissionAnswers : protected Answers
{
public:
	explicit MissionAnswers(const Answers& shared) : Answers(shared) {}

	int Proc_ReqAchieveRwdTake(std::span<const int> achieveIds);
	int Proc_ResetProgressQuest();

	int Proc_ReqPassReset(std::span<const int> passIds);
	int Proc_ReqPassExpUp(int passId, int exp);
	int Proc_ReqPassRwdTake(int passId, int baseStep, int premiumStep);

private:
	bool MarkClaimed(const AchieveRow& row);
};
