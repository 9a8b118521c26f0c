/// The collection book: what the player has ever owned, sets of units that are complete, and units raised to the top.
#pragma once

#include "game/tables/GameTable.h"
#include "schema/ItemEnums.h"

#include <cstdint>
#include <vector>

class GameInfo;
class SaveForm;

struct BookData
{
	BookData() = default;
	BookData(const GameInfo& info, eREWARDTYPE group, int index, bool flag);
	/// Not owned yet.
	explicit BookData(const BookRow& row) : GroupType(row.GroupID), Index(row.Idx), TableID(row.TableID), TableData(&row) {}

	eREWARDTYPE GroupType = eREWARDTYPE::NONE;
	int Index = 0; // within the group
	bool Flag = false;
	int TableID = 0; // of the thing itself
	const BookRow* TableData = nullptr;

	static int64_t KeyOf(eREWARDTYPE group, int index)
	{
		return static_cast<int64_t>(group) << 32 | static_cast<uint32_t>(index);
	}
	int64_t Key() const { return KeyOf(GroupType, Index); }
	void LoadTable(const GameInfo& info);
	void SetPktFlag(bool flag) { Flag = flag; }
	void Keep(SaveForm& form, int index);
};

/// Units that belong together. Owning all of them earns a reward once, and statistics for good.
struct RelationData
{
	RelationData() = default;
	RelationData(const GameInfo& info, int id, bool flag);

	int Id = 0;
	bool Flag = false; // the reward was taken
	const UnitRelationRow* TableData = nullptr;
	int CollectUnitCount = 0;
	std::vector<int> CollectionUnitList;
	bool IsAllUnitCollect = false;

	int64_t Key() const { return Id; }
	void LoadTable(const GameInfo& info);
	/// After the book changed.
	void Refresh(const GameInfo& info);
	bool IsCanGetReward() const { return !Flag && IsAllUnitCollect; }
	void SetPktFlag(bool flag) { Flag = flag; }
	void Keep(SaveForm& form, int index);
};

/// The reward for raising a certain unit to the highest level.
struct UnitMaxLvData
{
	enum eState
	{
		NotYet = 0,
		CanGetReward = 1,
		Taken = 2
	};

	UnitMaxLvData() = default;
	UnitMaxLvData(const GameInfo& info, int id, bool flag);

	int Id = 0;
	bool Flag = false; // the reward was taken
	const UnitMaxLvRewardRow* TableData = nullptr;

	int64_t Key() const { return Id; }
	void LoadTable(const GameInfo& info);
	eState State(const GameInfo& info) const;
	void SetPktFlag(bool flag) { Flag = flag; }
	void Keep(SaveForm& form, int index);
};
