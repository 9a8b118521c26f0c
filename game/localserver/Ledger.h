/// Grants and costs: every offline answer changes what the player owns through these.
///
/// Amounts have no floor and no ceiling, for the screens check prices and limits before they ask. A grant whose table row
/// is missing gives nothing.
#pragma once

#include "game/localserver/LocalAccount.h"
#include "game/state/ArtifactData.h"
#include "game/state/RewardData.h"
#include "schema/ItemEnums.h"
#include "schema/ProgressEnums.h"
#include "schema/SchoolEnums.h"

#include <cstdint>
#include <vector>

class UnitData;
struct AchieveRow;
struct ArtifactsCreateRow;
struct ItemReqListRow;
struct RandomRow;

/// How long a gift waits: a month for whoever is away, and for ever if it is a pupil.
DateTime GetMailEndTime(const GameInfo& info, eREWARDTYPE gift);

class Ledger
{
public:
	static constexpr int64_t kNextUID = -1;

	Ledger(GameInfo& info, LocalAccount::Counters& nextUID) : _info(info), _nextUID(nextUID) {}

	// Kinds that do not exist are ignored
	void SetGoods(eGOODSTYPE kind, int64_t amount);
	void AddGoods(eGOODSTYPE kind, int64_t amount);
	void SubGoods(eGOODSTYPE kind, int64_t amount) { AddGoods(kind, -amount); }
	void SetTicket(eTICKETTYPE kind, int64_t amount);
	void AddTicket(eTICKETTYPE kind, int64_t amount);
	/// Missions count it.
	void SubTicket(eTICKETTYPE kind, int64_t amount);

	/// The new unit's uid, or -1 without a row.
	int64_t AddUnit(int tableId, int level, int64_t uid = kNextUID);
	/// Frees its artifacts and its places in decks.
	void RemoveUnit(int64_t uid);
	/// The table id, or -1 without a row.
	int AddItem(int tableId, int count);
	void RemoveItem(int tableId, int64_t count);
	void AddUnitPieceData(int pieceId, int count);
	/// Draws one by a creation recipe. Null if that yields none.
	ArtifactData* AddArtifactData(int createId, int64_t uid = kNextUID);
	ArtifactData& AddArtifactData(int tableId, int grade, int rarity, int64_t uid = kNextUID);
	void AddBookData(eREWARDTYPE group, int tableId);
	/// A creation recipe is rolled now, so that the mailbox can show the artifact.
	void AddMailData(eMailType type, int typeValue, eREWARDTYPE productType, int productIndex, int productValue);

	/// Grants it and appends it to GameInfo::RewardList.
	void AddReward(eREWARDTYPE type, int index, int value, bool isNew = false);
	void AddReward(const RandomRow& row, bool isNew = false);
	/// False if AddReward would drop it, or a part of it. Nobody must pay for such a thing, or lose its mail.
	bool CanGrant(eREWARDTYPE type, int index) const;
	/// Grants so many weighted draws from a Random group.
	void Purchase_Random(int groupId, int count);

	void AddUserExp(int exp);
	void AddUnitExp(UnitData& unit, int exp);
	/// Advances the quests and missions that count `type`. `value` is what their argument is compared with.
	void CheckAchieveClear(eAchieve_CON_TYPE type, int count, int value);
	/// A chain of missions from this step on. Homework's stamps beyond a full card are the first ones on the next.
	void BeginAgain(int groupId, int step);
	/// The part of CheckAchieveClear that also counts for the other members of the player's club.
	void CheckClubMissions(eAchieve_CON_TYPE type, int count, int value);

	/// Goods or an item; other kinds take nothing.
	void SubCost(const RewardData& cost);
	void SubCost(const ItemReqListRow& recipe, int multiple);

private:
	void CheckAchieveStep(eAchieve_CON_TYPE type, const AchieveRow* row, int& progress, int count, int value) const;
	bool Counts(eAchieve_CON_TYPE type, int actionId, int value) const;
	void AddSchoolReward(eSCHOOLRWDTYPE kind, int value);

	GameInfo& _info;
	LocalAccount::Counters& _nextUID;
};
