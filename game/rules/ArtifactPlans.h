/// What the artifact screens work out before anything is sent: lists, comparisons, prices and counts. Nothing here changes
/// the account.
#pragma once

#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"

#include <algorithm>
#include <set>

// Lists ---------------------------------------------------------------------------------------------------------------

struct ArtifactListing
{
	eArtifactType part = eArtifactType::NONE; // NONE lists all
	bool withWorn = true;
	bool isAscending = false;
	eUnitDispositionType suits = eUnitDispositionType::NONE; // on the lists of modules, these come first
};

/// Worn artifacts together, each group in the filter's order.
std::vector<ArtifactRef> ListArtifacts(const GameInfo& info, const FilterData& filter, const ArtifactListing& how);

/// "Main stat: ATK", or all that it may be by chance, for the cores of a place. Empty for none.
std::string GetMainStatText(const GameInfo& info, eArtifactType part);

/// Owned items: those of the client's Goods sheet in its order, then all others.
std::vector<ItemRef> ListItems(const GameInfo& info);

/// Units or artifacts picked for one sale or one change of locks, in the order of the taps.
template <class Record>
class Selection
{
public:
	using Item = std::shared_ptr<const Record>;

	const std::vector<Item>& Items() const { return _items; }
	size_t Count() const { return _items.size(); }
	void Clear() { _items.clear(); }

	/// From 1; 0 if it is not selected.
	int NumberOf(const Item& item) const
	{
		const auto found = std::ranges::find(_items, item);
		return found == _items.end() ? 0 : static_cast<int>(found - _items.begin()) + 1;
	}

	/// False if there is no room for it.
	bool Toggle(const Item& item, int limit)
	{
		if (std::erase(_items, item) > 0)
			return true;
		if (std::ssize(_items) >= limit)
			return false;
		_items.push_back(item);
		return true;
	}

	/// Adds them in their order, up to the limit.
	void Fill(const std::vector<Item>& offered, int limit)
	{
		for (const Item& item : offered)
			if (std::ssize(_items) < limit && NumberOf(item) == 0)
				_items.push_back(item);
	}

	/// What a filter has hidden must not be sold unseen.
	void KeepListed(const std::vector<Item>& listed)
	{
		std::erase_if(_items, [&listed](const Item& item) { return std::ranges::find(listed, item) == listed.end(); });
	}

private:
	std::vector<Item> _items;
};

// Equipping -----------------------------------------------------------------------------------------------------------

/// Rings and pendants: they belong to a weekday and to no set.
inline bool IsModule(eArtifactType part) { return part == eArtifactType::Ring || part == eArtifactType::Pendant; }
bool IsWrongDisposition(const UnitData& unit, const ArtifactData& artifact);
/// Null for an empty slot.
ArtifactRef GetWornArtifact(const GameInfo& info, const UnitData& unit, eArtifactType part);
/// The count on an artifact's card: what the unit wears of its set, and one more unless that slot holds the set already.
int CountSetPiecesWith(const GameInfo& info, const UnitData& unit, const ArtifactData& artifact);

struct ArtifactGain
{
	int power = 0;
	BattleStats stats{};
};

/// What the unit would gain with the artifact in place of the one that it wears.
ArtifactGain CompareArtifact(const GameInfo& info, const UnitData& unit, const ArtifactData& artifact);
/// The power that it would gain once the artifact has that level, without the side stats that come by chance.
int ComparePowerAtLevel(const GameInfo& info, const UnitData& unit, const ArtifactData& artifact, int level);

struct EquipPlan
{
	enum eStep
	{
		Unknown, // its row or its wearer is missing
		NeedsEvolution,
		WrongDisposition,
		PutOn,
		Swap,     // for the one that the unit wears
		TakeOver, // from another unit
	};

	eStep step = Unknown;
	int cost = 0; // gold for everything that is taken off
	ArtifactRef replaced = {};
	UnitRef wearer = {};
};

EquipPlan PlanEquip(const GameInfo& info, const UnitData& unit, const ArtifactData& artifact);
/// The empty slots for which there is an artifact that nobody wears.
std::set<eArtifactType> ListPartsToFill(const GameInfo& info, const UnitData& unit);
/// The first of them; NONE without any.
eArtifactType FindPartToFill(const GameInfo& info, const UnitData& unit);
/// Of the artifacts that nobody wears, those that make the unit strongest together, whole sets included. They go into its
/// empty slots; with `mayReplace` also in place of what it wears.
std::vector<ArtifactRef> FindBestOutfit(const GameInfo& info, const UnitData& unit, bool mayReplace);
/// Of those, the one that would bring the most in place of a worn one if it had the level of that one; null without any.
ArtifactRef FindPromisingArtifact(const GameInfo& info, const UnitData& unit);
/// The strongest unit with an empty slot for the artifact; null without any.
UnitRef FindUnitToWear(const GameInfo& info, const ArtifactData& artifact);

// Levelling, forging, storage -----------------------------------------------------------------------------------------

inline int GetArtifactMaxLevel(const GameConfig& config) { return static_cast<int>(config.ArtifactsOptSlotCntByLevel.size()); }
/// The first sub-option slot that is still closed; -1 if all are open.
int FindSubNoneOption(const GameConfig& config, const ArtifactData& artifact);

struct ItemNeed
{
	int id;
	int count;
};

/// What the way to a level costs in gold, failures included.
int64_t GetAverageLevelUpCost(const GameInfo& info, const ArtifactData& artifact, int target, bool isGuaranteed);

/// The four places of a recipe; unused ones have the id 0.
std::array<ItemNeed, 4> GetItemNeeds(const ItemReqListRow& recipe);

inline constexpr int kMaxForgeCount = 10;
/// How often the owned items cover these needs, from 1 to kMaxForgeCount.
int GetMaxForgeCount(const GameInfo& info, std::span<const ItemNeed> needs);
/// How many cores of one kind the owned materials make, up to kMaxForgeCount; 0 while the workshop is closed. Rings and
/// pendants don't count.
int CountForgeableCores(const GameInfo& info);
/// The count nearest to a slider's position; halves go to the even count.
int GetSliderCount(float share, int maxCount);

/// The rungs of a storage's price ladder above its present size.
std::vector<const SelectCostRow*> GetSlotRungs(const GameInfo& info, int group, int size);
/// What the first `count` of them cost in each of the two currencies.
std::array<RewardData, 2> GetSlotPrices(std::span<const SelectCostRow* const> rungs, int count);
