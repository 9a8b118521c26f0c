/*
 * Carries out summons, exchanges of pity items and recruiting from pieces. PortalDraws turns a
 * portal's rates into row ids, first choosing rarities and then candidates within each, and
 * PortalAnswers grants what was drawn. Requests are checked and drawn before anything is granted
 * or paid, so a refusal leaves the player's goods and units as they were. The display of a summon
 * is filled from PortalResultData, whereas pity rewards and pieces use RewardList.
 */
#include "game/localserver/PortalAnswers.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/localserver/Ledger.h"
#include "game/rules/Portal.h"
#include "game/rules/RandomPicks.h"
#include "game/rules/SummonRules.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"
#include "game/state/PortalData.h"

#include <map>
#include <numeric>
#include <set>

// The two leading zeros keep each rarity's weight at the place that matches its enum value, so
// that Next can cast the place it picks to eRarityType.
PortalDraws::PortalDraws(const GameInfo& info, const PortalSummonRow& portal)
	: _random(info.Random), _rarities{ 0, 0, portal.Rarity3, portal.Rarity4, portal.Rarity5 }
{
	for (const PortalRateEntry& entry : GetRateEntries(info, PortalData(info, portal), eRarityType::NONE))
		_chances.push_back({ entry.reward.Index, entry.rarity, entry.Rate() });
}

void PortalDraws::PreferMissing(const GameInfo& info)
{
	// Collected in full before anybody is erased. A rarity whose candidates are all owned is not
	// in the set and keeps everybody, so no rarity is emptied.
	std::set<eRarityType> withMissing;
	const auto isOwned = [&info](const Chance& chance) { return info.CheckBook(eREWARDTYPE::UNIT, chance.id); };
	for (const Chance& chance : _chances)
		if (!isOwned(chance))
			withMissing.insert(chance.rarity);
	std::erase_if(_chances, [&](const Chance& chance) { return isOwned(chance) && withMissing.contains(chance.rarity); });
}

/// Marks at even distances, which begin anywhere, on the line of all rates: each hits everybody with his own chance.
std::vector<int> PortalDraws::Next(int count) const
{
	std::map<eRarityType, int> counts;
	// For ten draws and weights that add up to 100, five rolls lie 20 apart: from a start of 7
	// they are 7, 27, 47, 67 and 87. The other five are free. A single draw has a spread of 0 and
	// is wholly free, which also avoids dividing by zero.
	const int whole = std::accumulate(_rarities.begin(), _rarities.end(), 0), spread = count / 2;
	const int start = spread > 0 ? _random.Range(0, whole / spread) : 0;
	for (int draw = 0; draw < count; draw++)
	{
		const int roll = draw < spread ? start + draw * whole / spread : _random.Range(0, whole);
		counts[static_cast<eRarityType>(PickAt(_rarities, roll))]++;
	}
	std::vector<int> drawn;
	for (const auto& [rarity, marks] : counts)
	{
		// Rates of 1, 1 and 2 with two marks give a sum of 4 and a distance of 2. From a first
		// mark of 0.5 the marks are 0.5 and 2.5, which hit the first and the third candidate.
		// Nobody whose rate is below the distance can be hit twice.
		float sum = 0;
		for (const Chance& chance : _chances)
			sum += chance.rarity == rarity ? chance.rate : 0;
		const float distance = sum / static_cast<float>(marks), first = _random.Float(0, distance);
		for (int mark = 0; mark < marks; mark++)
			drawn.push_back(At(rarity, first + static_cast<float>(mark) * distance));
	}
	// The map has sorted the results by rarity; without shuffling, the rarest would come last.
	_random.Shuffle(drawn);
	return drawn;
}

// Walks along the rates until the mark is used up, and the last candidate reached wins. A mark
// that rounding pushes past the end therefore still hits the last one, and 0 is left for a rarity
// without candidates.
int PortalDraws::At(eRarityType rarity, float mark) const
{
	int hit = 0;
	for (const Chance& chance : _chances)
		if (chance.rarity == rarity && mark >= 0)
		{
			hit = chance.id;
			mark -= chance.rate;
		}
	return hit;
}

void PortalAnswers::GrantUnit(int unitId)
{
	// Asked before the unit is added, as the flag describes the book as it was before this grant.
	const bool isNew = !_info.CheckBook(eREWARDTYPE::UNIT, unitId);
	_info.PortalResultData.RewardList.emplace_back(_ledger.AddUnit(unitId, 1), eREWARDTYPE::UNIT, unitId, 1, isNew);
}

void PortalAnswers::Grant(const UnitWeaponRow& weapon)
{
	auto& results = _info.PortalResultData.RewardList;
	// A weapon can be owned only once, so a copy is turned into the goods named in its row. This
	// also covers a weapon drawn twice in one summon, since each is granted before the next is
	// looked at.
	if (_info.CheckBook(eREWARDTYPE::UNITWEAPON, weapon.ID))
	{
		_ledger.AddGoods(weapon.ProductType, weapon.ProductValue);
		results.emplace_back(eREWARDTYPE::GOODS, static_cast<int>(weapon.ProductType), weapon.ProductValue);
	}
	else
	{
		_ledger.AddBookData(eREWARDTYPE::UNITWEAPON, weapon.ID);
		results.emplace_back(eREWARDTYPE::UNITWEAPON, weapon.ID, 1, true);
	}
}

int PortalAnswers::Proc_ReqPortalSummon(int portalId, int count, int selectCostIndex)
{
	const PortalSummonRow* portal = _info.GameTable->FindPortalSummon(portalId);
	if (!portal || count < 1)
		return LocalResult::kMissing;
	// Decides in which table the drawn ids are looked up, so a portal that gives anything else is
	// refused.
	const bool givesUnits = portal->RewardType == eREWARDTYPE::UNIT;
	if (!givesUnits && portal->RewardType != eREWARDTYPE::UNITWEAPON)
		return LocalResult::kWrongPortal;
	const SelectCostRow* cost = _info.GameTable->FindSelectCost(
		[portal](const SelectCostRow& row) { return row.Group == portal->SelectCostID && row.Index == portal->ID; });
	if (!cost)
		return LocalResult::kMissing;

	const std::vector<int> drawn = PortalDraws(_info, *portal).Next(count);
	if (std::ranges::count(drawn, 0) > 0)
	{
		Log::Warning(Format("Portal {0} has nothing of the rarity that was drawn.", portalId));
		return LocalResult::kNoCandidate; // before anything is granted
	}
	for (const int id : drawn)
		givesUnits ? GrantUnit(id) : Grant(*_info.GameTable->FindUnitWeapon(id));

	_info.PortalResultData.SetRandomWeaponRewardList(_info, portalId);
	// Each draw earns one pity item and the fixed reward: ten draws at a value of 3 bring ten
	// items and 30 goods.
	if (portal->FixRewardType != eREWARDTYPE::NONE)
	{
		_ledger.AddItem(portal->PityItemID, count);
		_info.PortalResultData.FixMileage = count * portal->FixRewardValue;
		_ledger.AddGoods(static_cast<eGOODSTYPE>(portal->FixRewardIndex), _info.PortalResultData.FixMileage);
	}
	_ledger.SubCost(GetSelectCostData(*cost, selectCostIndex, count));
	_ledger.CheckAchieveClear(eAchieve_CON_TYPE::Ach_GachaByID, count, portalId);
	LogSummon(_info, portalId);
	return Commit();
}

int PortalAnswers::Proc_Send_ReqSetPityUnitList(int portalId, std::span<const int> unitIds)
{
	PortalPityData choice{ portalId, { unitIds.begin(), unitIds.end() } };
	// The new wishes replace the earlier ones for this portal as a whole; nothing is merged.
	_info.PortalPityList.FindOrAdd(portalId) = std::move(choice);
	return Commit();
}

/// What a pity item is exchanged for. Null if its portal has no candidate.
static std::optional<RewardData> DrawPityReward(const GameInfo& info, const ItemTbLRow& item, int selectedUnitId)
{
	const auto unit = [&info](int id) { return RewardData(eREWARDTYPE::UNIT, id, 1, !info.CheckBook(eREWARDTYPE::UNIT, id)); };
	// The type decides how Value2 is read: as an item, a portal to draw from, or a unit. For
	// UNIT_SELECT the player's choice is used instead.
	switch (static_cast<ePortalPityRewardType>(item.TypeValue))
	{
	case ePortalPityRewardType::ITEM:
		return RewardData(eREWARDTYPE::ITEM, item.Value2, 1);
	case ePortalPityRewardType::UNIT_GACHA:
	{
		const PortalSummonRow* portal = info.GameTable->FindPortalSummon(item.Value2);
		if (!portal)
			return std::nullopt;
		PortalDraws draws(info, *portal);
		draws.PreferMissing(info); // a copy would be a poor end of so long a wait
		const int drawn = draws.Next(1).front();
		return drawn != 0 ? std::optional(unit(drawn)) : std::nullopt;
	}
	case ePortalPityRewardType::UNIT_FIX:
		return unit(item.Value2);
	case ePortalPityRewardType::UNIT_SELECT:
		return unit(selectedUnitId);
	case ePortalPityRewardType::NONE:
		break;
	}
	// Reached for NONE and for values outside the enum. Unlike nullopt, this empty reward goes on
	// to the CanGrant check of the caller.
	return RewardData();
}

int PortalAnswers::Proc_Send_ReqPityRwdTake(int pityItemId, int selectedUnitId)
{
	_info.RewardList.clear();
	const ItemTbLRow* item = _info.GameTable->FindItemTbL(pityItemId);
	if (!item)
		return LocalResult::kMissing;
	const std::optional<RewardData> reward = DrawPityReward(_info, *item, selectedUnitId);
	if (!reward)
		return LocalResult::kNoCandidate;
	// Must come before the item is removed, or a choice that cannot be granted would cost the
	// player his pity items. Value1 is how many of them the exchange takes.
	if (!_ledger.CanGrant(reward->Type, reward->Index))
		return LocalResult::kMissing;
	_ledger.RemoveItem(pityItemId, item->Value1);
	_ledger.AddReward(reward->Type, reward->Index, reward->Value, reward->bNew);
	return Commit();
}

int PortalAnswers::Proc_ReqPortalDefrag(int pieceId)
{
	_info.RewardList.clear();
	UnitPieceData* pieces = _info.UnitPieceList.Look(pieceId);
	const PortalFragmentRow* fragment = _info.GameTable->FindPortalFragment(pieceId);
	// A missing fragment row and a missing target unit both end as null here, so one check below
	// covers them.
	const UnitRow* unit = fragment ? _info.GameTable->FindUnit(fragment->TargetUnitID) : nullptr;
	if (!pieces || !unit)
		return LocalResult::kMissing;
	pieces->Count -= _info.GameConfig.PortalFragmentReqCnt;
	// Whether the pupil is new is settled before AddReward runs, since arguments are evaluated
	// before the call.
	_ledger.AddReward(eREWARDTYPE::UNIT, unit->ID, 1, !_info.CheckBook(eREWARDTYPE::UNIT, unit->ID));
	_ledger.CheckAchieveClear(eAchieve_CON_TYPE::Ach_UnitGetFragUseByMinRarity, 1, static_cast<int>(unit->Rarity));
	return Commit();
}
