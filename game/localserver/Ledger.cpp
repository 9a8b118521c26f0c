/*
 * Books what the player gains and spends into GameInfo: goods, tickets, items, units, artifacts,
 * mails, experience and mission progress. AddReward is the hub. It sends each reward type to the
 * method that books it and notes the result in RewardList, while packages and random draws come
 * back to it row by row. CanGrant tells beforehand whether a reward can be given.
 * CheckAchieveClear passes an action on to the mission chains, the mission groups and the club's
 * missions, which all decide by Counts whether it matters to them.
 */
#include "game/localserver/Ledger.h"

#include "game/base/Utility.h"
#include "game/localserver/Rows.h"
#include "game/rules/ArtifactDraws.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Levels.h"
#include "game/rules/RandomPicks.h"
#include "game/rules/RankUp.h"
#include "game/rules/UnitSkills.h"
#include "game/state/AchieveData.h"
#include "game/state/BookData.h"
#include "game/state/Cells.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/SchoolData.h"
#include "game/state/ServerTime.h"

// Goods and items -----------------------------------------------------------------------------------------------------

template <class Kind, size_t N>
static int64_t* AmountOf(std::array<int64_t, N>& amounts, Kind kind)
{
	// A negative kind becomes a huge number and is out of range, too. The callers take null as
	// nothing to do, so an unknown kind is ignored without a word.
	return static_cast<size_t>(kind) < N ? &amounts[static_cast<size_t>(kind)] : nullptr;
}

void Ledger::SetGoods(eGOODSTYPE kind, int64_t amount)
{
	if (int64_t* owned = AmountOf(_info.UserData.Goods, kind))
		*owned = amount;
}

void Ledger::AddGoods(eGOODSTYPE kind, int64_t amount)
{
	// A negative amount takes away, and nothing stops at zero here, so whether the player can pay
	// has to be settled before.
	if (int64_t* owned = AmountOf(_info.UserData.Goods, kind))
		*owned += amount;
}

void Ledger::SetTicket(eTICKETTYPE kind, int64_t amount)
{
	if (int64_t* owned = AmountOf(_info.UserData.Ticket, kind))
		*owned = amount;
}

void Ledger::AddTicket(eTICKETTYPE kind, int64_t amount)
{
	if (int64_t* owned = AmountOf(_info.UserData.Ticket, kind))
		*owned += amount;
}

void Ledger::SubTicket(eTICKETTYPE kind, int64_t amount)
{
	// Spending nothing is no action for the missions.
	if (amount == 0)
		return;
	AddTicket(kind, -amount);
	// This is what sets it apart from adding a negative amount: 20 tickets spent move a matching
	// mission by 20.
	CheckAchieveClear(eAchieve_CON_TYPE::Ach_UseTicketByType, static_cast<int>(amount), static_cast<int>(kind));
}

int Ledger::AddItem(int tableId, int count)
{
	// AddReward knows by the -1 that there is nothing to record.
	if (!_info.GameTable->FindItemTbL(tableId))
		return -1;
	ItemData* stack = _info.ItemList.Look(tableId);
	// Only the first of its kind is marked as new; more of the same just raises the count.
	if (!stack)
	{
		stack = &_info.ItemList.Add(ItemData(_info, tableId));
		_nextUID.item++;
		if (_info.GameClientTable->FindGoods(eREWARDTYPE::ITEM, tableId)) // the bag lists it
			AddUnique<int64_t>(_info.NewItemList, tableId);
	}
	stack->Count += count;
	return tableId;
}

void Ledger::RemoveItem(int tableId, int64_t count)
{
	ItemData* stack = _info.ItemList.Look(tableId);
	// A stack that would reach zero or less is removed whole: with 5 owned, taking 5 or 7 both end
	// it, and no empty stack remains. Remove is also called if there is no stack at all.
	if (stack && stack->Count > count)
		stack->Count -= static_cast<int>(count);
	else
		_info.ItemList.Remove(tableId);
}

void Ledger::AddUnitPieceData(int pieceId, int count)
{
	UnitPieceData& pieces = _info.UnitPieceList.FindOrAdd(pieceId);
	// Set on every call, which gives a fresh entry its ID.
	pieces.PieceID = pieceId;
	pieces.Count += count;
}

void Ledger::SubCost(const RewardData& cost)
{
	// A cost of any other type takes nothing.
	if (cost.Type == eREWARDTYPE::ITEM)
		RemoveItem(cost.Index, cost.Value);
	else if (cost.Type == eREWARDTYPE::GOODS)
		SubGoods(static_cast<eGOODSTYPE>(cost.Index), cost.Value);
}

void Ledger::SubCost(const ItemReqListRow& recipe, int multiple)
{
	// Widened before multiplying: 50000 times a cost of 100000 is 5 billion, more than an int
	// holds.
	const int64_t times = multiple;
	SubGoods(recipe.CostType, times * recipe.CostValue);
	RemoveItem(recipe.ItemID1, times * recipe.Count1);
	RemoveItem(recipe.ItemID2, times * recipe.Count2);
	RemoveItem(recipe.ItemID3, times * recipe.Count3);
	RemoveItem(recipe.ItemID4, times * recipe.Count4);
}

// Units, artifacts and the book ---------------------------------------------------------------------------------------

int64_t Ledger::AddUnit(int tableId, int level, int64_t uid)
{
	if (!_info.GameTable->FindUnit(tableId))
		return -1;
	UnitData unit(_info, tableId);
	// A UID given by the caller doesn't move the counter, so it must not be one that the counter
	// will still hand out.
	unit.UnitUID = uid == kNextUID ? _nextUID.unit++ : uid;
	unit.Level = level;
	const int curve = ValueAt(_info.GameConfig.UnitLevelUpIDByGrade, unit.Grade);
	// A level starts at the sum of experience of the row below it, so level 5 takes AccumExp of
	// row 4. AddUnitExp works out the level from Exp alone, and without this a unit made at level
	// 5 would fall back with its next experience.
	if (const LevelUpTbLRow* below = level > 1 ? GetLevelUpTblParam(_info, curve, level - 1) : nullptr)
		unit.Exp = below->AccumExp;

	// Missions, the new mark and the book come first, because the unit is moved into the list at
	// the end and must not be read after that.
	CheckAchieveClear(eAchieve_CON_TYPE::Ach_UnitGetByMinRarity, 1, unit.Rarity);
	AddUnique(_info.NewUnitList, unit.UnitUID);
	AddBookData(eREWARDTYPE::UNIT, tableId);
	return _info.UnitList.Add(std::move(unit)).UnitUID;
}

void Ledger::RemoveUnit(int64_t uid)
{
	UnitData* unit = _info.UnitList.Look(uid);
	if (!unit)
		return;
	// Its artifacts stay with the player and are freed on both sides: the unit's place is emptied,
	// and the artifact forgets its wearer.
	for (int64_t& worn : unit->EquipArtifacts)
		if (ArtifactData* artifact = _info.ArtifactList.Look(std::exchange(worn, 0)))
			artifact->EquipUnitUID = 0;
	// No deck may keep the UID of a unit that is gone.
	for (DeckData& deck : _info.DeckDataList.Mutable())
		for (int place = 0; place < DeckData::kPlaces; place++)
			if (deck.UnitUIDList[static_cast<size_t>(place)] == uid)
				deck.ChangeUnit(place, 0);
	// Last, as `unit` points into this list.
	_info.UnitList.Remove(uid);
}

ArtifactData* Ledger::AddArtifactData(int createId, int64_t uid)
{
	const ArtifactsCreateRow* recipe = _info.GameTable->FindArtifactsCreate(createId);
	// Null for an unknown recipe as well as for one without candidates; the caller has to expect
	// it.
	const ArtifactsRow* row = recipe ? PickOne(_info.Random, GetArtifactCandidates(_info, *recipe)) : nullptr;
	if (!row)
		return nullptr;
	// The row, the rarity and the grade are drawn in this order from the player's generator.
	// Another order would give other artifacts from the same state.
	const int rarity = PickWeighted(_info.Random, NumbersIn(recipe->RarityProb));
	const int grade = PickWeighted(_info.Random, NumbersIn(recipe->GradeProb));
	return &AddArtifactData(row->ID, grade, rarity, uid);
}

ArtifactData& Ledger::AddArtifactData(int tableId, int grade, int rarity, int64_t uid)
{
	// The constructor is given rarity before grade, while this method takes grade before rarity.
	// Both are ints, so the compiler wouldn't notice a mix-up.
	ArtifactData& core =
		_info.ArtifactList.Add(ArtifactData(_info, uid == kNextUID ? _nextUID.artifact++ : uid, tableId, 0, rarity, grade));
	AddUnique(_info.NewCoreList, core.ArtifactUID);
	return core;
}

void Ledger::AddBookData(eREWARDTYPE group, int tableId)
{
	const BookRow* row =
		_info.GameTable->FindBook([=](const BookRow& entry) { return entry.GroupID == group && entry.TableID == tableId; });
	// Rows with order 0 have no page in the book, so nothing is noted for them.
	if (!row || row->Order == 0)
		return;
	// The key is made of the group and the row's Idx, not of the table ID.
	BookData* entry = _info.BookDataList.Look(BookData::KeyOf(group, row->Idx));
	if (!entry)
		entry = &_info.BookDataList.Add(BookData(*row));
	// Sets the flag and learns whether it was set before. A repeated find ends here, so the lists
	// of new entries below get each one just the first time.
	if (std::exchange(entry->Flag, true))
		return;

	if (group == eREWARDTYPE::UNITWEAPON)
		AddUnique<int64_t>(_info.NewBookWeaponList, tableId);
	else if (group == eREWARDTYPE::USERMARK)
		AddUnique<int64_t>(_info.NewBookUserMarkList, tableId);
	else if (group == eREWARDTYPE::UNIT)
	{
		AddUnique<int64_t>(_info.NewBookUnitList, tableId);
		// Some units bring a user mark along, which is announced in a list of its own.
		if (_info.GameTable->FindUserMark(
				[=](const UserMarkRow& mark) { return mark.GroupID == group && mark.TableID == tableId; }))
			AddUnique<int64_t>(_info.NewBookUserMarkCharList, tableId);
		_info.RefreshRelations();
	}
}

// Mails and rewards ---------------------------------------------------------------------------------------------------

/// An artifact as a reward has its grade and rarity in one number, four bits each.
static constexpr int kGradeFactor = 16;

DateTime GetMailEndTime(const GameInfo& info, eREWARDTYPE gift)
{
	constexpr double kDays = 30;
	// A unit waits in the mail without end, anything else for 30 days.
	return gift == eREWARDTYPE::UNIT ? DateTime(DateTime::kMaxTicks) : GetCurrentServerTime(info).AddDays(kDays);
}

void Ledger::AddMailData(eMailType type, int typeValue, eREWARDTYPE productType, int productIndex, int productValue)
{
	MailData& mail = _info.MailList.Add();
	mail.MailUID = static_cast<uint64_t>(_nextUID.mail++);
	mail.MailType = type;
	mail.MailTypeValue = typeValue;
	mail.RemainTime = GetMailEndTime(_info, productType);

	// The artifact is drawn when the mail is written, so the mail already names a certain one. If
	// the recipe yields nothing, the mail keeps the recipe itself with a value of 1.
	if (productType == eREWARDTYPE::ARTIFACTCREATE)
	{
		productValue = 1;
		const ArtifactsCreateRow* recipe = _info.GameTable->FindArtifactsCreate(productIndex);
		if (const ArtifactsRow* row = recipe ? PickOne(_info.Random, GetArtifactListWithCreateTable(_info, *recipe)) : nullptr)
		{
			const int grade = PickInRange(_info.Random, recipe->Grade);
			productType = eREWARDTYPE::ARTIFACT;
			productIndex = row->ID;
			// Grade 3 and rarity 2 make 3 * 16 + 2 = 50. AddReward takes it apart again: 50 / 16
			// is 3, and the lower four bits are 2. Both are drawn from the recipe's ranges here,
			// not by weight as in AddArtifactData.
			productValue = grade * kGradeFactor + PickInRange(_info.Random, recipe->Rarity);
		}
	}
	mail.ProductType = productType;
	mail.ProductIndex = static_cast<uint32_t>(productIndex);
	mail.ProductValue = static_cast<uint32_t>(productValue);
}

void Ledger::AddReward(const RandomRow& row, bool isNew)
{
	AddReward(row.ProductType, row.ProductIndex, row.ProductValue, isNew);
}

void Ledger::AddReward(eREWARDTYPE type, int index, int value, bool isNew)
{
	using enum eREWARDTYPE;
	// -1 stands for nothing given and leaves no record; 0 for something given that has no UID of
	// its own.
	const auto record = [&](int64_t uid) {
		if (uid != -1)
			_info.RewardList.emplace_back(uid, type, index, value, isNew);
	};
	// Records the artifact that came out, not the recipe it was made from.
	const auto recordArtifact = [&](const ArtifactData* artifact) {
		if (artifact)
			_info.RewardList.emplace_back(artifact->ArtifactUID, ARTIFACT, artifact->TableID, 1, isNew);
	};
	switch (type)
	{
	case GOODS:
		AddGoods(static_cast<eGOODSTYPE>(index), value);
		return record(0);
	case TICKET:
		AddTicket(static_cast<eTICKETTYPE>(index), value);
		return record(0);
	case ITEM:
		if (AddItem(index, value) != -1)
			record(0);
		return;
	case UNIT:
		// One unit at level 1, whatever the value says. An unknown ID comes back as -1 and isn't
		// recorded.
		return record(AddUnit(index, 1));
	case UNITFRAGMENT:
		AddUnitPieceData(index, value);
		return record(0);
	case UNITWEAPON:
		AddBookData(type, index);
		return record(0);
	case EMOTICON:
		AddBookData(type, index);
		// Recorded as new with a count of 1, regardless of `isNew` and `value`.
		_info.RewardList.emplace_back(type, index, 1, true);
		return;
	case ARTIFACTCREATE:
		return recordArtifact(AddArtifactData(index));
	case ARTIFACT:
		// The row has to be checked here, since this AddArtifactData takes any table ID as it is.
		// Division binds tighter than &, so the grade is (value / 16) & 15.
		if (CanGrant(type, index))
			recordArtifact(&AddArtifactData(index, value / kGradeFactor & 15, value & 15));
		return;
	case RANDOM:
		// The value is the number of draws, and each draw records itself.
		return Purchase_Random(index, value);
	case PACKAGE:
		// Comes back to this method for each row, so a package must not contain itself, directly
		// or through others.
		for (const RandomRow* row : _info.GameTable->FindAllRandom(index))
			AddReward(*row, isNew);
		return;
	case PASS:
		// Opens a pass the player already has; otherwise nothing happens. Neither case is
		// recorded.
		if (PassData* pass = _info.PassList.Look(index))
			pass->IsPremiumOpen = true;
		return;
	case ACHIEVEINIT:
		return BeginAgain(index, value);
	case SCHOOL:
		return AddSchoolReward(static_cast<eSCHOOLRWDTYPE>(index), value);
	// Nothing is booked for these. They are named instead of left to a default, so that compilers
	// can warn when a new type has no case.
	case NONE:
	case ACCOUNTOPTION:
	case SELECT:
	case USERMARK:
	case ROGUELITECARD:
	case MONTHLY:
	case PICKLISTPACK:
	case SCHCLUBOPTION:
	case GRLLOGIN:
	case C_RELATIONOPTION:
		return;
	}
}

bool Ledger::CanGrant(eREWARDTYPE type, int index) const
{
	using enum eREWARDTYPE;
	const GameTable& tables = *_info.GameTable;
	switch (type)
	{
	case GOODS:
		// The same bounds as in AmountOf, beyond which AddGoods and AddTicket do nothing.
		return index >= 0 && index < UserData::kGoods;
	case TICKET:
		return index >= 0 && index < UserData::kTickets;
	case ITEM:
		return tables.FindItemTbL(index);
	case UNIT:
		return tables.FindUnit(index);
	case ARTIFACT:
		return tables.FindArtifacts(index);
	case ARTIFACTCREATE:
		return tables.FindArtifactsCreate(index) && !GetArtifactCandidates(_info, *tables.FindArtifactsCreate(index)).empty();
	case RANDOM:
	case PACKAGE:
	{
		const auto rows = _info.GameTable->FindAllRandom(index);
		// Every row must be possible, as any of them may be drawn. The test for no rows is needed
		// because all_of is true for an empty list.
		return !rows.empty() &&
			std::ranges::all_of(rows, [this](const RandomRow* row) { return CanGrant(row->ProductType, row->ProductIndex); });
	}
	case PASS:
		return _info.PassList.Look(index);
	case SCHOOL:
		return _info.UserData.IsJoin();
	case UNITFRAGMENT:
	case UNITWEAPON:
	case EMOTICON:
	case ACHIEVEINIT:
		return true;
	case NONE:
	case ACCOUNTOPTION:
	case SELECT:
	case USERMARK:
	case ROGUELITECARD:
	case MONTHLY:
	case PICKLISTPACK:
	case SCHCLUBOPTION:
	case GRLLOGIN:
	case C_RELATIONOPTION:
		break;
	}
	return false;
}

void Ledger::Purchase_Random(int groupId, int count)
{
	const auto rows = _info.GameTable->FindAllRandom(groupId);
	// GetRandomDrop's result is used unchecked, so an empty group must not get that far.
	for (int draw = 0; draw < count && !rows.empty(); draw++)
		AddReward(*GetRandomDrop(_info.Random, rows));
}

void Ledger::AddSchoolReward(eSCHOOLRWDTYPE kind, int value)
{
	if (!_info.UserData.IsJoin())
		return;
	SchoolData& school = *_info.SchoolData;
	// Goods belong to the club alone, while experience counts for the club and for the player's
	// own share in it.
	if (kind == eSCHOOLRWDTYPE::SCHOOL_GOODS)
		school.ManagementGoods += value;
	else if (kind == eSCHOOLRWDTYPE::SCHOOL_EXP)
	{
		school.SchoolExp += value;
		school.SchoolLevel = GetCurrentLevel(_info, _info.GameConfig.SchoolLevelUpGroup, school.SchoolExp);
		if (SchoolMemberData* me = school.MyMemberData(_info))
			me->SchoolExp += value;
	}
}

// Experience and missions ---------------------------------------------------------------------------------------------

static int CappedSum(int exp, int gain, int cap) { return static_cast<int>(std::min<int64_t>(int64_t{ exp } + gain, cap)); }

void Ledger::AddUserExp(int exp)
{
	UserData& user = _info.UserData;
	const int curve = _info.GameConfig.AccountLevelUpGroup, maxLevel = _info.GameConfig.AccountMaxLevel;
	// If level 10 now begins at 5000 and the player has 4800, he goes on from 5000; otherwise the
	// level worked out below could be lower than the one he has.
	const int kept = std::max(user.Exp, GetExpFromLevel(_info, curve, user.Level)); // levels stay, though they may cost more now
	user.Exp = CappedSum(kept, exp, GetMaxExp(_info, curve, maxLevel));
	// Needs the new Exp, so it comes after the sum. One gain may pass several levels, which is why
	// the gifts are asked for with both ends.
	const int before = std::exchange(user.Level, GetCurrentLevel(_info, curve, user.Exp, maxLevel));
	if (user.Level == before)
		return;
	const RankUpGifts gifts = GetRankUpGifts(_info, before, user.Level);
	AddTicket(eTICKETTYPE::AP, gifts.energy);
	// A count rather than an iterator, because the gifts make the vector grow and may move it.
	// They are really booked; just their records are cut off again.
	const auto earned = std::ssize(_info.RewardList);
	for (const RandomRow* gift : gifts.rewards)
		AddReward(*gift);
	_info.RewardList.erase(_info.RewardList.begin() + earned, _info.RewardList.end()); // the level-up names them itself
}

void Ledger::AddUnitExp(UnitData& unit, int exp)
{
	const int curve = ValueAt(_info.GameConfig.UnitLevelUpIDByGrade, unit.Grade);
	unit.Exp = CappedSum(unit.Exp, exp, GetMaxExp(_info, curve));
	const int before = std::exchange(unit.Level, GetCurrentLevel(_info, curve, unit.Exp));
	// Counts the levels gained: from 5 to 8 is 3, and a gain that stays within a level adds 0.
	CheckAchieveClear(eAchieve_CON_TYPE::Ach_UnitLevelUpByMinRarity, unit.Level - before, unit.Rarity);
	CheckAchieveClear(eAchieve_CON_TYPE::Ach_UnitLevelUpByMinGrade, unit.Level - before, unit.Grade);
}

void Ledger::BeginAgain(int groupId, int step)
{
	AchieveStepData* chain = _info.AchieveStepList.Look(groupId);
	if (!chain)
		return;
	int left = 0;
	// Only quests carry a surplus into the new round. Progress of the other chains starts from
	// nothing.
	if (const AchieveRow* card = chain->TableData; card && card->MainType == eAchieveType::Quest)
	{
		int full = 0;
		for (const AchieveRow& row : _info.GameTable->Achieves)
			if (row.GroupID == groupId)
				full = std::max(full, row.ClearValue);
		// With a highest goal of 100, a progress of 130 leaves 30, 80 leaves 0, and 250 leaves
		// 100, as no more than one full round is carried over.
		left = std::clamp(chain->Value - full, 0, full);
	}
	*chain = AchieveStepData(_info, groupId, step);
	// After the assignment above, which replaces the whole entry and its Value.
	chain->Value = left;
}

void Ledger::CheckAchieveClear(eAchieve_CON_TYPE type, int count, int value)
{
	// Finds the chain by its two types and moves the step it stands at. The progress may go beyond
	// the goal, and BeginAgain lives on that surplus.
	const auto advanceChain = [&](eAchieveType mainType, eAchieveSubType subType) {
		if (const AchieveRow* first = FindAchieve(_info, mainType, subType))
		{
			AchieveStepData& step = _info.AddAchieveStepData(first->GroupID);
			CheckAchieveStep(type, step.TableData, step.Value, count, value);
		}
	};
	advanceChain(eAchieveType::Mission, eAchieveSubType::Mission_Step);
	advanceChain(eAchieveType::Mission_Progress, eAchieveSubType::Mission_Progress_Step);
	for (AchieveGroupInfo& group : _info.AchieveGroupInfoList.Mutable()) // homework, passes and events
		for (AchieveGroupData& mission : group.AchieveGroupList)
			if (mission.CurrentValue != AchieveGroupData::kClosed) // counting would open it
				CheckAchieveStep(type, mission.TableData, mission.CurrentValue, count, value);
	advanceChain(eAchieveType::Quest, eAchieveSubType::Quest_Progress);
	// The player's actions reach the club this way. Other members' deeds call CheckClubMissions
	// directly, so they leave his own missions alone.
	CheckClubMissions(type, count, value);
}

void Ledger::CheckClubMissions(eAchieve_CON_TYPE type, int count, int value)
{
	if (!_info.UserData.IsJoin())
		return;
	for (SchoolAchieveGroupData& mission : _info.SchoolData->SchoolAchieveGroupList)
		if (mission.TableData && mission.CurrentValue != AchieveGroupData::kClosed &&
			Counts(type, mission.TableData->CkActionID, value))
			mission.CurrentValue = std::min(mission.CurrentValue + count, mission.TableData->ClearValue);
}

/// Whether an action with this value counts for a condition whose argument is `wanted`.
static bool Matches(eAchieve_CON_TYPE type, int wanted, int value)
{
	using enum eAchieve_CON_TYPE;
	// These need the very value, and those in the next list accept a higher one, too: a unit of
	// rarity 3 counts for a wanted 2 or 3, not for 4. A wanted 0 takes any value. A type in
	// neither list, except the stages below, counts only then.
	static constexpr eAchieve_CON_TYPE kExact[] = { Ach_ClearCampaignByChapter, Ach_ClearDungeonByChapter,
		Ach_ClearDispositionByChapter, Ach_ClearArenaBattleByResult, Ach_UnitGradeUpByGradeValue, Ach_UnitEvolUpByEvolValue,
		Ach_RwdCntByGroupID, Ach_UseTicketByType, Ach_PurchaseByMainType, Ach_GachaByID };
	static constexpr eAchieve_CON_TYPE kAtLeast[] = { Ach_UnitLevelUpByMinRarity, Ach_UnitLevelUpByMinGrade,
		Ach_UnitGradeUpByMinRarity, Ach_UnitSkillUpByMinRarity, Ach_UnitGetByMinRarity, Ach_UnitGetFragUseByMinRarity,
		Ach_ArtiLevelUpByMinGrade, Ach_ArtiGetForgeByMinGrade };
	if (type == Ach_ClearStageByType && wanted != 0) // who wins a storeroom's challenge has cleared it, too
		return IsBOCondiAuraStageMode(static_cast<eBattleType>(value), static_cast<eBattleType>(wanted));
	return wanted == 0 || (std::ranges::count(kExact, type) && value == wanted) ||
		(std::ranges::count(kAtLeast, type) && value >= wanted);
}

bool Ledger::Counts(eAchieve_CON_TYPE type, int actionId, int value) const
{
	const CheckActionRow* action = _info.GameTable->FindCheckAction(actionId);
	// The table has the condition's type as a name, which is turned into the enum first. An
	// unknown action never counts.
	return action && EnumFromName<eAchieve_CON_TYPE>(action->CAType) == type && Matches(type, action->CAIndex, value);
}

void Ledger::CheckAchieveStep(eAchieve_CON_TYPE type, const AchieveRow* row, int& progress, int count, int value) const
{
	// `progress` is the caller's own counter, changed in place and without an upper limit. A
	// missing row means there is nothing to work on.
	if (row && Counts(type, row->CkActionID, value))
		progress += count;
}
