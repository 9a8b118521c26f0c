/// Offline arena: dummy opponents, and a score that moves by chance.
#pragma once

#include "game/localserver/Answers.h"

struct ArenaBattleLogInfoData;
class ReplayData;

class ArenaAnswers : protected Answers
{
public:
	explicit ArenaAnswers(const Answers& shared) : Answers(shared) {}

	/// Takes the player into the running season, and pays for the one that he last fought in.
	int Proc_ReqArenaSeasonStart();
	int Proc_ReqGetArenaUserInfo();
	int Proc_ReqGetArenaRankingList();
	/// A rematch takes the lost attack out of the log, with its prize, and is free.
	int Proc_ReqArenaEnemySearch(const ArenaBattleLogInfoData* lost = nullptr);
	/// Pays for the attacks in these slots of the log, and takes them out.
	int Proc_ReqArenaDefRecDelete(const std::vector<int>& slots);
	int Proc_ReqArenaGameStart();
	/// `recorded` is the battle's own recording, and `allyUIDs` are the units that fought, by deck position.
	int Proc_ReqArenaEnd(bool isWin, int clearTime, const ReplayData& recorded, std::span<const int64_t> allyUIDs);

private:
	void RankPlayers();
};
