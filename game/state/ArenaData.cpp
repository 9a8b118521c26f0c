/*
 * Turns the server's arena packets into records of fielded units, opponents, attacks on the player
 * and the player's own season. A packed team goes through SetFieldedUnits, which fills one
 * ArenaUnitInfoData per occupied place and has its power worked out before the team is summed. The
 * ranking held in ArenaInfoData also decides which tier a searched opponent is shown in, so that
 * result depends on what ranking has arrived by then. Attacks are merged into the log by slot,
 * while the ranking is replaced as a whole. The Keep methods handle saving and loading under the
 * same keys, which must stay unchanged for saved values to be found again.
 */
#include "game/state/ArenaData.h"

#include "engine/core/Math.h"
#include "game/protocol/ArenaRecords.h"
#include "game/protocol/UnitRecords.h"
#include "game/protocol/ValueRecords.h"
#include "game/rules/Arena.h"
#include "game/rules/Decks.h"
#include "game/rules/Names.h"
#include "game/rules/UnitSkills.h"
#include "game/rules/UnitStats.h"
#include "game/rules/Words.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"

#include <algorithm>

// Units as fielded ----------------------------------------------------------------------------------------------------

ArenaUnitInfoData::ArenaUnitInfoData(const GameInfo& info, const UnitData& unit, int position)
	: UnitTableID(unit.TableID), UnitUID(unit.UnitUID), Level(unit.Level), Grade(unit.Grade), Evol(unit.Evolution), Pos(position),
	  BattleStats(unit.GetAllTotalStats(info)), EquipWeaponTID(unit.EquipWeaponTID)
{
	for (const UnitSkillData& skill : unit.SKillList)
		SkillLevelList.push_back(skill.Level);
	// Collects the options of the active sets. A set without a table row adds nothing, and entries
	// of 0 or less are skipped.
	for (const eArtifactSetType set : unit.ActiveArtifactSetList)
	{
		if (const ArtifactsSetRow* row = info.GameTable->FindArtifactsSet(static_cast<int>(set)))
			ForEachNumber(row->SetBOList, [this](int option) {
				if (option > 0)
					AddBOIDs.push_back(option);
			});
	}
	// Has to come last: the power is worked out from the statistics, weapon, skill levels and
	// evolution filled in above.
	SetBattlePower(info);
}

void ArenaUnitInfoData::SetPktData(const GameInfo& info, int index, const PktMsgUnitStat::Piece& unit)
{
	UnitTableID = static_cast<int>(unit.tid_);
	UnitUID = 0;
	Level = unit.lv_;
	Grade = unit.grade_;
	Evol = unit.evol_;
	// The index counts from 0 and Pos from 1, so the first place of the packet becomes position 1.
	Pos = index + 1;
	EquipWeaponTID = static_cast<int>(unit.wpn_);
	const PktMsgUnitStat::Status& stat = unit.stat_;
	// The values are matched by position, so their order here must be the order that BattleStats
	// uses.
	BattleStats = { static_cast<int>(stat.hp_), stat.atk_, stat.def_, stat.spd_, stat.crate_, stat.cdmg_, stat.cres_, stat.acc_,
		stat.evd_ };
	// A record can be filled more than once; without this the options of the earlier unit would
	// stay in the list.
	AddBOIDs.clear();
	for (const PktMsgUnitStat::BO& option : unit.boList_)
		AddBOIDs.push_back(static_cast<int>(option.id_));
	SkillLevelList = { unit.GetSkillLv(0), unit.GetSkillLv(1), unit.GetSkillLv(2), unit.GetSkillLv(3) };
	SetBattlePower(info);
}

void ArenaUnitInfoData::SetArenaUnitInfoData(const GameInfo& info, int64_t uid, int tableId, int level, int grade, int evolution,
	int weaponTableId, std::vector<int> skillLevels, int position, std::span<const int> stats)
{
	UnitUID = uid;
	UnitTableID = tableId;
	Level = level;
	Grade = grade;
	Evol = evolution;
	EquipWeaponTID = weaponTableId;
	SkillLevelList = std::move(skillLevels);
	Pos = position;
	// Copies no more than both sides hold. Given three values, the first three statistics change
	// and the rest keep what they had.
	std::copy_n(stats.begin(), std::min(stats.size(), BattleStats.size()), BattleStats.begin());
	SetBattlePower(info);
}

void ArenaUnitInfoData::SetBattlePower(const GameInfo& info)
{
	// The power stays 0 for an empty place or a unit that the table does not know.
	BattlePower = 0;
	const UnitRow* row = UnitTableID < 1 ? nullptr : info.GameTable->FindUnit(UnitTableID);
	if (!row)
		return;
	const auto skills = GetUnitSkillList(info, *row, EquipWeaponTID, SkillLevelList);
	// Evolution decides which skills are unlocked, and the number of those goes into the power
	// together with statistics and rarity.
	const auto has = [this](const UnitSkillData& skill) { return skill.IsUnlocked(Evol); };
	const auto count = static_cast<int>(std::count_if(skills.begin(), skills.end(), has));
	BattlePower = TruncateToInt(GetUnitPower(info, BattleStats, static_cast<int>(row->Rarity), count));
}

int SetFieldedUnits(const GameInfo& info, const PktMsgUnitStat& units, std::vector<ArenaUnitInfoData>& out)
{
	out.clear();
	// Empty places are left out of the list, but the original index is passed on. Units at indexes
	// 0 and 2 give a list of two with Pos 1 and 3, so Pos and not the list index tells where a
	// unit stands.
	for (size_t i = 0; i < units.infos_.size(); i++)
		if (units.infos_[i].tid_ != 0)
			out.emplace_back().SetPktData(info, static_cast<int>(i), units.infos_[i]);
	return GetTeamPower(out);
}

void ArenaUnitInfoData::Keep(SaveForm& form, std::string_view owner, int index)
{
	// The owner sets apart the units of different teams, and the index those within one team.
	const std::string place = Format("{0}_{1}", owner, index);
	form.Number("ArenaUnitInfoData_UnitTableID_" + place, UnitTableID);
	form.Number("ArenaUnitInfoData_UnitUID_" + place, UnitUID);
	form.Number("ArenaUnitInfoData_Level_" + place, Level);
	form.Number("ArenaUnitInfoData_Grade_" + place, Grade);
	form.Number("ArenaUnitInfoData_Evol_" + place, Evol);
	form.Number("ArenaUnitInfoData_Pos_" + place, Pos);
	// The power is kept as a number and not worked out again on loading. EquipWeaponTID, which
	// SetBattlePower reads, is not among the kept values.
	form.Number("ArenaUnitInfoData_BattlePower_" + place, BattlePower);
	form.Count("ArenaUnitInfoData_SkillLevelList_Count_" + place, SkillLevelList);
	for (size_t i = 0; i < SkillLevelList.size(); i++)
		form.Number(Format("ArenaUnitInfoData_SkillLevelList_{0}{1}", i, place), SkillLevelList[i]);
	// The array has a fixed size, so it needs no count, unlike the lists before and after it.
	for (size_t i = 0; i < BattleStats.size(); i++)
		form.Number(Format("ArenaUnitInfoData_BattleStats_{0}{1}", i, place), BattleStats[i]);
	form.Count("ArenaUnitInfoData_AddBOIDs_Count_" + place, AddBOIDs);
	for (size_t i = 0; i < AddBOIDs.size(); i++)
		form.Number(Format("ArenaUnitInfoData_AddBOIDs_{0}{1}", i, place), AddBOIDs[i]);
}

// Other players -------------------------------------------------------------------------------------------------------

ArenaMatchUserInfoData ArenaMatchUserInfoData::CopyForBattle() const
{
	ArenaMatchUserInfoData copy = *this;
	copy.UserSchoolName.clear();
	copy.UserSchoolTag.clear();
	copy.bIsDummy = false;
	return copy;
}

// Leaves score, tier and team alone; the callers set these from other parts of their packets.
void ArenaMatchUserInfoData::SetPktUser(const GameInfo& info, const PktMsgComUser::Piece& user)
{
	UserUID = static_cast<int64_t>(user.base_.uuid_);
	UserLevel = user.base_.lv_;
	UserNickName = ToPrintable(user.nick_.str_);
	UserSchoolName = ToPrintable(user.sch_.str_);
	UserSchoolTag = ToPrintable(user.schTag_.str_);
	UserMainUnitIcon = GetUserMarkID(info, eREWARDTYPE::UNIT, user.base_.GetMark1());
	UserMarkFrm = GetUserMarkID(info, eREWARDTYPE::USERMARK, user.base_.GetMark2());
}

static int TierOf(const GameInfo& info, int score)
{
	const ArenaPvPRow* tier = GetCurrentArenaTierData(info, score);
	return tier ? tier->TierID : 0;
}

/// Only players in the ranking are shown in the highest tier; others with such a score stay one below.
static int TierOfOpponent(const GameInfo& info, int64_t userUid, int score)
{
	const int tier = TierOf(info, score);
	const auto& ranking = info.ArenaInfoData->ArenaRankingList;
	// Uses the ranking as last received. Before one has arrived the list is empty and nobody
	// counts as ranked.
	const bool isRanked =
		std::any_of(ranking.begin(), ranking.end(), [userUid](const auto& user) { return user.UserUID == userUid; });
	if (isRanked || tier < info.GameConfig.ArenaMaxTier)
		return tier;
	// With ArenaMaxTier 10, an unranked player whose score reaches tier 10 is shown in tier 9. If
	// the table has no tier 9, the player stays in 10.
	const int below = info.GameConfig.ArenaMaxTier - 1;
	return info.GameTable->FindArenaPvP(below) ? below : tier;
}

void ArenaMatchUserInfoData::SetPktSearchEnemeyData(const GameInfo& info, const PktMsgRankUserUnitStatus& found)
{
	// An answer without opponents leaves the record as it was, including its bIsDummy mark.
	if (found.infos_.empty())
		return;
	const PktMsgRankUserUnitStatus::Piece& opponent = found.infos_.front();
	bIsDummy = false;
	// Must run before the tier is worked out, because TierOfOpponent looks for the new UserUID in
	// the ranking.
	SetPktUser(info, opponent.user_);
	UserArenaScore = opponent.score_;
	UserArenaTierID = TierOfOpponent(info, UserUID, UserArenaScore);
	MatchTeamPow = SetFieldedUnits(info, opponent.units_, EnemyInfoList);
	DeckAutoSkill.SetAutoData(opponent.optVal_.bits_);
}

void ArenaMatchUserInfoData::Keep(SaveForm& form, int index)
{
	// School, tier, automatic skills and bIsDummy are not kept. This key has no underscore before
	// the index, unlike the others here.
	form.Number(Format("ArenaMatchUserInfoData_UserUID{0}", index), UserUID);
	form.Number(Format("ArenaMatchUserInfoData_UserLevel_{0}", index), UserLevel);
	form.Text(Format("ArenaMatchUserInfoData_UserNickName_{0}", index), UserNickName);
	form.Number(Format("ArenaMatchUserInfoData_UserArenaScore_{0}", index), UserArenaScore);
	form.Number(Format("ArenaMatchUserInfoData_UserMarkIcon_{0}", index), UserMarkFrm);
	form.Number(Format("ArenaMatchUserInfoData_UserMainCharIcon_{0}", index), UserMainUnitIcon);
	form.Count(Format("ArenaMatchUserInfoData_EnemyInfoList_Count_{0}", index), EnemyInfoList);
	const std::string owner = Format("ArenaMatchUserInfoData_UnitInfo_{0}", index);
	for (size_t i = 0; i < EnemyInfoList.size(); i++)
		EnemyInfoList[i].Keep(form, owner, static_cast<int>(i));
	form.Number(Format("ArenaMatchUserInfoData_MatchTeamPow_{0}", index), MatchTeamPow);
	form.AnyFlag(Format("ArenaMatchUserInfoData_bWinFlag_{0}", index), bWinFlag);
}

// Attacks on the player -----------------------------------------------------------------------------------------------

void ArenaBattleLogInfoData::SetPktData(const GameInfo& info, const PktMsgArenaDefRec::Piece& attack)
{
	const PktMsgArenaDefRec::Header& header = attack.hd_;
	// The packed time is held as it is for sorting the log, while the revenge deadline is a real
	// time: with ArenaDefRevengeHour at 24, an attack at 10:00 can be answered until 10:00 the
	// next day.
	EndTime = header.tm_;
	ScoreFlag = header.gap_;
	SlotIdx = header.slot_;
	RevengeUUID = static_cast<int64_t>(header.rvgableUUID_);
	RevengeTime = TimeParse(header.tm_).AddHours(info.GameConfig.ArenaDefRevengeHour);
	UserInfoData.SetPktUser(info, header.atk_);
	UserInfoData.UserArenaScore = header.score_;
	UserInfoData.UserArenaTierID = header.tierID_;
	// The score change tells who won: 0 or more means that the defence held, and -8 that it fell.
	UserInfoData.bWinFlag = header.gap_ >= 0;
	UserInfoData.MatchTeamPow = SetFieldedUnits(info, attack.atkUnits_, UserInfoData.EnemyInfoList);
}

void ArenaBattleLogInfoData::Keep(SaveForm& form, int index)
{
	form.Number(Format("ArenaBattleLogInfoData_ScoreFlag_{0}", index), ScoreFlag);
	form.Number(Format("ArenaBattleLogInfoData_SlotIdx_{0}", index), SlotIdx);
	form.Number(Format("ArenaBattleLogInfoData_RevengeUUID_{0}", index), RevengeUUID);
	form.Time(Format("ArenaBattleLogInfoData_RevengeTime_{0}", index), RevengeTime);
	// The offset keeps attackers apart from records of the same type under low indexes: the
	// attacker of log 3 is kept under 103.
	UserInfoData.Keep(form, index + 100);
}

// The player's season -------------------------------------------------------------------------------------------------

eArenaState GetSeasonState(const GameInfo& info, const DateTime& seasonEnd, const DateTime& userEnd, bool hasReward)
{
	// The order of the checks decides. Once the season is over, ARRANGE wins over everything else,
	// even a reward that is still open.
	if (GetCurrentServerTime(info) > seasonEnd)
		return eArenaState::ARRANGE;
	if (userEnd == seasonEnd)
		return eArenaState::NOW;
	// Reached when the player has not taken part in the running season. Results of an earlier one
	// give REWARD first; without any, a player who took part before gets NOW and one who never did
	// gets NONE.
	if (hasReward)
		return eArenaState::REWARD;
	return userEnd.IsSet() ? eArenaState::NOW : eArenaState::NONE;
}

eArenaState ArenaInfoData::GetArenaState(const GameInfo& info) const
{
	// One battle is enough to count as a reward, even a lost one.
	return GetSeasonState(info, info.ServerData.ArenaSeasonEndTime, UserEndTime, WinCount > 0 || LoseCount > 0);
}

void ArenaInfoData::SetPktData(const PktMsgUserArenaRec& arena)
{
	UserEndTime = TimeParse(arena.endTM_.tm_);
	WinCount = arena.aWin_;
	LoseCount = arena.aLose_;
	TopRankCount = arena.topRankCnt_;
	Score = arena.score_;
	SeasonRank = arena.rank_;
	Tier = arena.tier_;
}

void ArenaInfoData::SetPktMsgArenaInitInfo(const GameInfo& info, const PktMsgArenaInitInfo& arena)
{
	IsSendSyncPkt = true;
	// A 0 means that the packet brings no value, so the held score and tier stay. SetPktData, by
	// contrast, takes over zeros too.
	if (arena.score_ != 0)
		Score = arena.score_;
	if (arena.tier_ != 0)
		Tier = arena.tier_;
	SetPktDefListData(info, arena.defRec_);
}

void ArenaInfoData::SetPktDefListData(const GameInfo& info, const PktMsgArenaDefRec& attacks)
{
	LastDefInfoUpdate = attacks.updateTM_;
	for (const PktMsgArenaDefRec::Piece& piece : attacks.infos_)
	{
		// A slot holds one attack. If slots 0, 1 and 2 are held and slot 1 comes again, the old
		// record goes, the new one is added at the end, and the sort below moves it to its place
		// in time.
		std::erase_if(ArenaLogDataList, [&piece](const auto& old) { return old.SlotIdx == piece.hd_.slot_; });
		ArenaLogDataList.emplace_back().SetPktData(info, piece);
	}
	std::stable_sort(
		ArenaLogDataList.begin(), ArenaLogDataList.end(), [](const auto& a, const auto& b) { return a.EndTime < b.EndTime; });
}

void ArenaInfoData::SetPktRankingData(const GameInfo& info, const PktMsgRankUserUnitStatus& ranking)
{
	// A server may leave out a list that has not changed since this stamp.
	const uint64_t held = std::exchange(LastRankInfoUpdate, ranking.updateTM_);
	// Both conditions are needed: an empty list with a new stamp means that the ranking is now
	// empty, and the code goes on to clear it.
	if (ranking.infos_.empty() && ranking.updateTM_ == held)
		return;
	// Starts from blank records, so nothing of a player who held the place before is left.
	ArenaRankingList.assign(ranking.infos_.size(), {});
	for (size_t i = 0; i < ArenaRankingList.size(); i++)
	{
		ArenaMatchUserInfoData& user = ArenaRankingList[i];
		user.UserArenaScore = ranking.infos_[i].score_;
		// Takes the tier straight from the score, since a player in the ranking may be shown in
		// the highest tier.
		user.UserArenaTierID = TierOf(info, user.UserArenaScore);
		user.SetPktUser(info, ranking.infos_[i].user_);
		user.MatchTeamPow = SetFieldedUnits(info, ranking.infos_[i].units_, user.EnemyInfoList);
	}
}

void ArenaInfoData::Keep(SaveForm& form)
{
	// The ranking, the found opponent and both update stamps are not kept, so after loading they
	// are what the object already held.
	form.Time("ArenaInfoData_UserEndTime", UserEndTime);
	form.Number("ArenaInfoData_WinCount", WinCount);
	form.Number("ArenaInfoData_LoseCount", LoseCount);
	form.Number("ArenaInfoData_TopRankCount", TopRankCount);
	form.Number("ArenaInfoData_Score", Score);
	form.Number("ArenaInfoData_SeasonRank", SeasonRank);
	form.Number("ArenaInfoData_Tier", Tier);
	form.Count("ArenaInfoData_ArenaLogDataList_Count", ArenaLogDataList);
	for (size_t i = 0; i < ArenaLogDataList.size(); i++)
		ArenaLogDataList[i].Keep(form, static_cast<int>(i));
}

// Also drops the opponent, so that CloneMatchData starts from an empty record.
void ArenaResultData::Init() { *this = {}; }

void ArenaResultData::CloneMatchData(const ArenaMatchUserInfoData& opponent)
{
	if (!MatchUserData)
		MatchUserData.emplace();
	MatchUserData->bWinFlag = opponent.bWinFlag;
	// Adds the units to those already there instead of replacing them. Init must run between two
	// results, or the team would hold the units of both opponents.
	MatchUserData->EnemyInfoList.insert(
		MatchUserData->EnemyInfoList.end(), opponent.EnemyInfoList.begin(), opponent.EnemyInfoList.end());
	MatchUserData->MatchTeamPow = opponent.MatchTeamPow;
	MatchUserData->UserUID = opponent.UserUID;
	MatchUserData->UserArenaScore = opponent.UserArenaScore;
	MatchUserData->UserLevel = opponent.UserLevel;
	MatchUserData->UserMarkFrm = opponent.UserMarkFrm;
	MatchUserData->UserMainUnitIcon = opponent.UserMainUnitIcon;
	MatchUserData->UserNickName = opponent.UserNickName;
}
