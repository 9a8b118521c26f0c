/*
 * Carries out requests about artifacts, the forge and items on the local game state. A request
 * first looks up what it needs and refuses with kMissing before anything is spent, then pays or
 * grants through the ledger and ends in Commit. Who wears an artifact is written down twice, in
 * the artifact's EquipUnitUID and in the unit's EquipArtifacts, and both sides must agree. TakeOff
 * clears the two together for changing, clearing and disposing, and the unit's active set is
 * worked out anew whenever its slots change.
 */
#include "game/localserver/ArtifactAnswers.h"

#include "game/localserver/Ledger.h"
#include "game/rules/ArtifactDraws.h"
#include "game/rules/Artifacts.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Levels.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"

/// Where the unit would wear it. Null if either is missing, or the artifact is of no known part.
static int64_t* FindSlot(UnitData* unit, const ArtifactData* artifact)
{
	if (!unit || !artifact || !artifact->TableData)
		return nullptr;
	const size_t place = GetArtifactSlot(artifact->TableData->Parts);
	return place < unit->EquipArtifacts.size() ? &unit->EquipArtifacts[place] : nullptr;
}

// Clears the artifact's side first, then the unit's slot, but only if that slot still holds this
// very artifact. For one that nobody wears there is no slot to empty, so callers need not check.
static void TakeOff(GameInfo& info, ArtifactData& artifact)
{
	UnitData* wearer = info.UnitList.Look(std::exchange(artifact.EquipUnitUID, 0));
	if (int64_t* slot = FindSlot(wearer, &artifact); slot && *slot == artifact.ArtifactUID)
	{
		*slot = 0;
		SetUnitActiveArtifactSet(info, *wearer);
	}
}

int ArtifactAnswers::Proc_ReqArtifactSetState(std::span<const ArtifactRef> artifacts)
{
	// Artifacts that the player does not have are passed over. One that is listed twice ends as it
	// began.
	for (const ArtifactRef& listed : artifacts)
		if (ArtifactData* artifact = listed ? _info.ArtifactList.Look(listed->ArtifactUID) : nullptr)
			artifact->IsLock = !artifact->IsLock;
	return Commit();
}

int ArtifactAnswers::Proc_ReqArtifactEquip(int64_t unitUID, int64_t artifactUID)
{
	// Equipping is a change at no price, so an artifact already in the slot is replaced here too.
	return Proc_ReqChangeArtifact(unitUID, artifactUID, eGOODSTYPE::GOLD, 0);
}

int ArtifactAnswers::Proc_ReqChangeArtifact(int64_t unitUID, int64_t artifactUID, eGOODSTYPE goods, int64_t price)
{
	UnitData* unit = _info.UnitList.Look(unitUID);
	ArtifactData* artifact = _info.ArtifactList.Look(artifactUID);
	int64_t* slot = FindSlot(unit, artifact);
	if (!slot)
		return LocalResult::kMissing;
	// Must come before the slot is filled, or it would empty the slot again when the unit already
	// wears this artifact. If 7 moves from unit 1 to unit 2, who wears 9, unit 1's slot becomes 0,
	// 9 is left without a wearer, and unit 2 and 7 then point at each other.
	TakeOff(_info, *artifact);
	if (ArtifactData* replaced = _info.ArtifactList.Look(*slot))
		replaced->EquipUnitUID = 0;
	*slot = artifactUID;
	artifact->EquipUnitUID = unitUID;
	SetUnitActiveArtifactSet(_info, *unit);
	_ledger.SubGoods(goods, price);
	return Commit();
}

int ArtifactAnswers::Proc_ReqClearArtifact(int64_t unitUID, int64_t artifactUID, eGOODSTYPE goods, int64_t price)
{
	ArtifactData* artifact = _info.ArtifactList.Look(artifactUID);
	// The named unit must be the wearer, otherwise nothing is taken off or paid.
	if (!artifact || artifact->EquipUnitUID != unitUID)
		return LocalResult::kMissing;
	TakeOff(_info, *artifact);
	_ledger.SubGoods(goods, price);
	return Commit();
}

int ArtifactAnswers::Proc_ReqArtifactDispose(std::span<const ArtifactRef> artifacts)
{
	int gold = 0;
	// A copy: the span may be the very list that shrinks.
	for (const ArtifactRef& listed : std::vector(artifacts.begin(), artifacts.end()))
	{
		// Looked up anew for each entry, so one that is listed twice is gone the second time and
		// pays once.
		ArtifactData* artifact = listed ? _info.ArtifactList.Look(listed->ArtifactUID) : nullptr;
		if (!artifact)
			continue;
		// Asked before TakeOff, which sets EquipUnitUID to 0 and would make a worn artifact look
		// like one to be paid for.
		if (artifact->EquipUnitUID < 1)
			gold += GetArtifactSellPrice(_info, *artifact);
		TakeOff(_info, *artifact);
		_info.ArtifactList.Remove(artifact->ArtifactUID);
	}
	_info.RewardList.clear();
	if (gold > 0)
		_ledger.AddReward(eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD), gold);
	return Commit();
}

int ArtifactAnswers::Proc_ReqArtifactLvUp(int64_t artifactUID, bool isGuaranteed)
{
	const GameConfig& config = _info.GameConfig;
	ArtifactData* artifact = _info.ArtifactList.Look(artifactUID);
	// The level is the index of its rate, so the table's size is the highest level: with 15 rates,
	// levels 0 to 14 can rise and 15 is refused. A negative level turns into a huge size_t and is
	// refused as well.
	if (!artifact || !artifact->TableData || static_cast<size_t>(artifact->Level) >= config.ArtifactsLvUpRateByLevel.size())
		return LocalResult::kMissing;
	// Paid before the draw and at the old level, whatever comes of it.
	_ledger.SubGoods(eGOODSTYPE::GOLD, GetArtifactLevelUpCost(_info, *artifact, artifact->Level, isGuaranteed));
	const int rate = ValueAt(config.ArtifactsLvUpRateByLevel, artifact->Level);
	if (isGuaranteed || _info.Random.Range(0, 100) < rate)
	{
		artifact->Level++;
		_ledger.CheckAchieveClear(eAchieve_CON_TYPE::Ach_ArtiLevelUpByMinGrade, 1, artifact->Grade);
		// From here on Level is the new one, which sets the main option's value and decides
		// whether a sub option grows.
		if (artifact->MainOpt)
			artifact->MainOpt->OptValue = GetArtifactLevelMainOptValue(_info, *artifact, artifact->Level);
		if (const auto step = FindSubOptionStep(_info, artifact->Level))
			GrowSubOption(_info, *artifact, *step);
	}
	return Commit();
}

// Forge and items -----------------------------------------------------------------------------------------------------

int ArtifactAnswers::Proc_ReqProductForge(const ForgeRow* recipe, int charmItemId, int count, bool useCharm)
{
	const ItemReqListRow* cost = recipe ? _info.GameTable->FindItemReqList(recipe->ItemReqID) : nullptr;
	if (!cost || count < 1)
		return LocalResult::kMissing;
	const int createId = useCharm ? recipe->UseCharmPTID : recipe->NormalPTID;
	// Asked before charms and materials are taken, so that nothing is spent on a result that
	// cannot be granted.
	if (!_ledger.CanGrant(eREWARDTYPE::ARTIFACTCREATE, createId))
		return LocalResult::kMissing;
	if (useCharm)
		_ledger.RemoveItem(charmItemId, int64_t{ count } * recipe->ReqCharmCnt);
	_ledger.SubCost(*cost, count);
	_info.RewardList.clear();
	for (int i = 0; i < count; i++)
	{
		_ledger.AddReward(eREWARDTYPE::ARTIFACTCREATE, createId, 1);
		// Takes the last artifact in the list for the one just granted, so it has to follow each
		// AddReward directly.
		_ledger.CheckAchieveClear(eAchieve_CON_TYPE::Ach_ArtiGetForgeByMinGrade, 1, _info.ArtifactList.Items().back()->Grade);
	}
	return Commit();
}

int ArtifactAnswers::Proc_ReqItemFusion(int itemId, int count, int level)
{
	const ItemTbLRow* item = _info.GameTable->FindItemTbL(itemId);
	// An unknown item matches no row, which leaves the cost null and the request refused.
	const ItemReqListRow* cost = _info.GameTable->FindItemReqList(
		[&](const ItemReqListRow& row) { return item && row.Group == item->ItemReqID && row.Level == level; });
	if (!cost || count < 1)
		return LocalResult::kMissing;
	_ledger.SubCost(*cost, count);
	_info.RewardList.clear();
	_ledger.AddReward(eREWARDTYPE::ITEM, itemId, count);
	return Commit();
}

int ArtifactAnswers::Proc_ReqItemUse(int itemId, int count)
{
	const ItemRef item = _info.GetItemData(itemId);
	if (!item || !item->TableData || count < 1 || count > item->Count)
		return LocalResult::kMissing;
	_ledger.RemoveItem(itemId, count);
	// Each one is worth a full load of AP: with a maximum of 120, two of them ask the ledger for
	// 240.
	if (item->TableData->Type == eITEMTYPE::TicketCharge)
		_ledger.AddTicket(eTICKETTYPE::AP, count * GetMaxTicket(_info, eTICKETTYPE::AP));
	return Commit();
}
