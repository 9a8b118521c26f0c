#include "game/rules/Growth.h"

#include "game/rules/ByIndex.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Levels.h"
#include "game/rules/Precious.h"
#include "game/rules/StageProgress.h"
#include "game/rules/UnitLists.h"
#include "game/rules/UnitStats.h"
#include "game/rules/UnitValues.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"
#include "game/state/UnitStatSheet.h"

#include <algorithm>
#include <set>

int GetUnitLevelCap(const GameInfo& info, int grade) { return ValueAt(info.GameConfig.UnitMaxLevelByGrade, grade); }

int GetUnitLevelGroup(const GameInfo& info, const UnitData& unit)
{
	return ValueAt(info.GameConfig.UnitLevelUpIDByGrade, unit.Grade);
}

UnitSkillData GetOwnSkill(const GameInfo& info, const UnitData& unit, int skillIndex)
{
	const UnitSkillData skill = ValueAt(unit.SKillList, skillIndex);
	return skill.TableID > 0 ? UnitSkillData(info, skill.OriginTableID, 0, skill.Level) : UnitSkillData();
}

static int CountLevelsLeft(const GameInfo& info, const UnitData& unit, int skillIndex)
{
	const UnitSkillData skill = GetOwnSkill(info, unit, skillIndex);
	return skill.TableData && skill.IsUnlocked(unit.Evolution) ? std::max(skill.MaxLevel - skill.Level, 0) : 0;
}

int CountSkillLevelsLeft(const GameInfo& info, const UnitData& unit)
{
	int left = 0;
	for (int i = 0; i < static_cast<int>(unit.SKillList.size()); i++)
		left += CountLevelsLeft(info, unit, i);
	return left;
}

int FindOpenSkill(const GameInfo& info, const UnitData& unit)
{
	constexpr int kGreatest = 2;
	if (CountLevelsLeft(info, unit, kGreatest) > 0)
		return kGreatest;
	for (int i = 0; i < static_cast<int>(unit.SKillList.size()); i++)
		if (CountLevelsLeft(info, unit, i) > 0)
			return i;
	return 0;
}

int GetMaterialCount(std::span<const MaterialSlotData> materials)
{
	int count = 0;
	for (const MaterialSlotData& material : materials)
		count += material.SelCount;
	return count;
}

bool IsLockedMaterial(const GameInfo& info, const MaterialSlotData& material)
{
	return material.unitData && material.unitData->LockState(info) != eUnitLockFlag::None;
}

// Previews -----------------------------------------------------------------------------------------------------------

static void PreviewLevel(const GameInfo& info, GrowthPreview& preview)
{
	const GameConfig& config = info.GameConfig;
	UnitData& unit = preview.after;
	if (unit.Level >= GetUnitLevelCap(info, unit.Grade))
	{
		preview.obstacle = unit.Grade < config.UnitMaxGrade ? "Level_Up_LevelLimit" : "Level_Up_Limit";
		return;
	}
	preview.isOpen = true;
	preview.isReady = !preview.materials.empty();
	int64_t exp = unit.Exp;
	for (const MaterialSlotData& material : preview.materials)
	{
		exp += GetUnitMaterialExp(info, material, static_cast<int>(unit.TableData->AttributeType));
		preview.gold +=
			ValueAt(config.UnitLevelUpCostByGrade, material.unitData ? material.unitData->Grade : 0) * material.SelCount;
	}
	const int group = GetUnitLevelGroup(info, unit);
	unit.Exp = static_cast<int>(std::min<int64_t>(exp, GetMaxExp(info, group)));
	unit.Level = std::max(unit.Level, GetCurrentLevel(info, group, unit.Exp));
}

static void PreviewGrade(const GameInfo& info, GrowthPreview& preview)
{
	const GameConfig& config = info.GameConfig;
	UnitData& unit = preview.after;
	if (unit.Grade >= config.UnitMaxGrade)
	{
		preview.obstacle = "Grade_Up_MaxGrade";
		return;
	}
	preview.isOpen = unit.Level >= GetUnitLevelCap(info, unit.Grade);
	if (preview.isOpen)
	{
		preview.gold = ValueAt(config.UnitGradeUpCostByGrade, unit.Grade);
		preview.pieceLimit = ValueAt(config.UnitGradeUpMatCntByGrade, unit.Grade);
		preview.isReady = GetMaterialCount(preview.materials) >= preview.pieceLimit;
	}
	else
		preview.obstacle = "Grade_Up_MaxLv";
	unit.Grade++;
	unit.Level = 1;
	unit.Exp = 0;
}

static void PreviewEvolution(const GameInfo& info, GrowthPreview& preview)
{
	UnitData& unit = preview.after;
	const UnitRow& row = *unit.TableData;
	preview.materials.clear();
	if (row.EvolStatID < 1 || unit.Evolution >= info.GameConfig.UnitMaxGrade)
	{
		preview.obstacle = row.EvolStatID < 1 ? "Evo_Up_Unable_Unit" : "Evo_Up_EvoLimit";
		return;
	}
	const int evolution = unit.Evolution++;
	if (evolution >= unit.Grade)
	{
		preview.obstacle = "Evo_Up_Limit";
		return;
	}
	preview.recipe = info.GameTable->FindItemReqList(
		[&](const ItemReqListRow& recipe) { return recipe.Group == row.EvolReqID && recipe.Level == evolution; });
	if (!preview.recipe)
	{
		preview.obstacle = "Evo_Up_Unable_Unit";
		return;
	}
	preview.isOpen = preview.isReady = true;
	preview.gold = preview.recipe->CostValue;
	preview.materials.emplace_back(info, preview.recipe->ItemID1, preview.recipe->Count1);
	preview.materials.emplace_back(info, preview.recipe->ItemID2, preview.recipe->Count2);
}

static void PreviewSkill(const GameInfo& info, int skillIndex, GrowthPreview& preview)
{
	UnitData& unit = preview.after;
	const UnitSkillData skill = GetOwnSkill(info, unit, skillIndex);
	preview.isOpen = skill.TableData && skill.Level < skill.MaxLevel && skill.IsUnlocked(unit.Evolution);
	if (!preview.isOpen)
		return;
	const int pieces = GetMaterialCount(preview.materials);
	preview.pieceLimit = skill.MaxLevel - skill.Level;
	preview.isReady = pieces > 0;
	preview.gold = pieces * ValueAt(info.GameConfig.UnitSkillUpCostByRarity, static_cast<int>(unit.TableData->Rarity));
	unit.SKillList[static_cast<size_t>(skillIndex)].Level += pieces;
}

GrowthPreview PreviewGrowth(const GameInfo& info, const GrowthStep& step, std::span<const MaterialSlotData> chosen)
{
	GrowthPreview preview;
	preview.after = *step.unit;
	preview.materials.assign(chosen.begin(), chosen.end());
	switch (step.kind)
	{
	case eGrowth::Level:
		PreviewLevel(info, preview);
		break;
	case eGrowth::Grade:
		PreviewGrade(info, preview);
		break;
	case eGrowth::Evolution:
		PreviewEvolution(info, preview);
		break;
	case eGrowth::Skill:
		PreviewSkill(info, step.skillIndex, preview);
		break;
	}
	return preview;
}

bool CanPay(const GameInfo& info, const GrowthPreview& preview)
{
	const auto isThere = [](const MaterialSlotData& material) { return material.SelCount <= material.HaveCount; };
	return preview.isReady && std::ranges::all_of(preview.materials, isThere) &&
		preview.gold <= GetHaveCount(info, eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD));
}

bool CanAwaken(const GameInfo& info, const UnitRef& unit)
{
	const GrowthPreview preview = PreviewGrowth(info, { eGrowth::Evolution, unit }, {});
	return preview.isOpen && CanPay(info, preview);
}

std::vector<StatChange> GetStatChanges(const GameInfo& info, const UnitData& before, const UnitData& after)
{
	std::vector<eBattleStats> stats = { eBattleStats::HP, eBattleStats::ATK, eBattleStats::DEF };
	if (after.Evolution > before.Evolution)
		stats = GetEvoUpStats(info, after.TableData->EvolStatID, after.Evolution);
	UnitStatSheet sheet(info);
	const BattleStats now = sheet.Of(before).Total(), then = sheet.Of(after).Total();
	std::vector<StatChange> changes;
	for (const eBattleStats stat : stats)
		changes.push_back({ stat, StatOf(now, stat), StatOf(then, stat) });
	return changes;
}

/// As far as its first fill with items alone would take the unit.
static int GetLevelFromItems(const GameInfo& info, const UnitRef& unit)
{
	const GrowthStep step{ eGrowth::Level, unit };
	MaterialChoice choice;
	choice.Rebuild(info, step, {}, SIZE_MAX);
	if (choice.ListedCount() == 0 || !choice.Listed(0).itemData) // they come first
		return unit->Level;
	choice.AutoFill(info, true);
	return PreviewGrowth(info, step, choice.Chosen()).after.Level;
}

CatchUp FindCatchUp(const GameInfo& info, const UnitData& before, const UnitData& after)
{
	UnitStatSheet sheet(info);
	const int power = sheet.PowerOf(before);
	UnitData unit = after;
	while (sheet.PowerOf(unit) <= power)
		if (++unit.Level > GetUnitLevelCap(info, unit.Grade))
			return {};
	return { unit.Level, GetLevelFromItems(info, std::make_shared<UnitData>(after)) >= unit.Level };
}

eUnitUse UseFor(eGrowth kind)
{
	return kind == eGrowth::Grade ? eUnitUse::Grade : kind == eGrowth::Skill ? eUnitUse::Skill : eUnitUse::Level;
}

std::vector<UnitRef> UnitsAmong(std::span<const MaterialSlotData> materials)
{
	std::vector<UnitRef> units;
	for (const MaterialSlotData& material : materials)
		if (material.unitData)
			units.push_back(material.unitData);
	return units;
}

/// A book that a rarer unit could use.
static bool IsTooRare(const GrowthStep& step, const MaterialSlotData& material)
{
	return step.kind == eGrowth::Skill && material.itemData &&
		material.itemData->TableData->Rarity > step.unit->TableData->Rarity;
}

std::string_view GetGrowthWarning(const GameInfo& info, const GrowthStep& step, std::span<const MaterialSlotData> chosen)
{
	if (HasPrecious(info, UnitsAmong(chosen), UseFor(step.kind)))
		return "Popup_UnitMaterialUse";
	const bool takesRareBook = std::ranges::any_of(chosen, [&step](const MaterialSlotData& one) { return IsTooRare(step, one); });
	return takesRareBook ? "Popup_Skillbook_ConfirmUse" : "";
}

std::vector<MissedThing> FindMissedMaterials(
	const GameInfo& info, const GrowthStep& step, std::span<const MaterialSlotData> chosen)
{
	std::vector<MissedThing> missed = FindMissedUnits(info, UnitsAmong(chosen), UseFor(step.kind));
	for (const MaterialSlotData& material : chosen)
		if (IsTooRare(step, material))
			missed.push_back({ RewardData(eREWARDTYPE::ITEM, material.TID, material.SelCount), eMissed::Precious });
	return missed;
}

// Candidates ---------------------------------------------------------------------------------------------------------

static bool IsCandidate(const GrowthStep& step, const ItemTbLRow& item)
{
	switch (step.kind)
	{
	case eGrowth::Level:
		return item.Type == eITEMTYPE::Exp_Material;
	case eGrowth::Grade:
		return item.Type == eITEMTYPE::Grade_Material && item.TypeValue == step.unit->Grade;
	case eGrowth::Skill:
		return item.Type == eITEMTYPE::Skill_Material && item.TypeValue >= static_cast<int>(step.unit->TableData->Rarity);
	case eGrowth::Evolution:
		break;
	}
	return false;
}

const ItemTbLRow* FindMaterialItem(const GameInfo& info, const GrowthStep& step)
{
	return info.GameTable->FindItemTbL([&step](const ItemTbLRow& item) { return IsCandidate(step, item); });
}

static bool IsCandidate(const GrowthStep& step, const UnitData& other)
{
	if (other.UnitUID == step.unit->UnitUID || !other.TableData)
		return false;
	return step.kind == eGrowth::Level || (step.kind == eGrowth::Grade && other.Grade == step.unit->Grade) ||
		(step.kind == eGrowth::Skill && other.TableID == step.unit->TableID);
}

/// The cheapest first, locked units last.
static std::vector<MaterialSlotData> ListCandidates(const GameInfo& info, const GrowthStep& step)
{
	std::vector<ItemRef> items;
	for (const ItemRef& item : info.ItemList)
		if (item->TableData && item->Count > 0 && IsCandidate(step, *item->TableData))
			items.push_back(item);
	std::ranges::stable_sort(items, {}, [&step](const ItemRef& item) {
		if (step.kind == eGrowth::Skill)
			return static_cast<int>(item->TableData->Rarity);
		return item->TableData->TypeValue == static_cast<int>(step.unit->TableData->AttributeType) ? 0 : 1;
	});

	std::vector<UnitRef> units;
	for (const UnitRef& unit : info.UnitList)
		if (IsCandidate(step, *unit))
			units.push_back(unit);
	SortUnitList(info, eUnitSortType::Grade, units, true);
	std::ranges::stable_partition(units, [&info](const UnitRef& unit) { return unit->LockState(info) == eUnitLockFlag::None; });

	std::vector<MaterialSlotData> candidates;
	candidates.reserve(items.size() + units.size());
	for (const ItemRef& item : items)
		candidates.emplace_back(item);
	for (const UnitRef& unit : units)
		candidates.emplace_back(unit);
	return candidates;
}

// The choice ---------------------------------------------------------------------------------------------------------

/// Compare alone would take an item for a unit with the same table id.
static auto SameAs(const MaterialSlotData& material)
{
	return [&material](const MaterialSlotData& other) { return other.Type == material.Type && other.Compare(material); };
}

void MaterialChoice::Rebuild(const GameInfo& info, GrowthStep step, const FilterData& filter, size_t slotCount)
{
	_step = std::move(step);
	_maxSlotCount = slotCount;
	_materialList = ListCandidates(info, _step);
	_filteredMaterialList.clear();
	const auto isFriend = [&](const MaterialSlotData& material) { // who is no study material beside a textbook
		return material.unitData && _step.kind == eGrowth::Level && IsLastOfKind(info, *material.unitData);
	};
	const bool hidesFriends = !std::ranges::all_of(_materialList, isFriend);
	for (size_t i = 0; i < _materialList.size(); i++)
		if (const UnitRef& unit = _materialList[i].unitData; !(hidesFriends && isFriend(_materialList[i])) &&
			(!unit || _step.kind == eGrowth::Skill || CheckUnitFilter(*unit, filter)))
			_filteredMaterialList.push_back(i);

	for (const MaterialSlotData& earlier : std::exchange(_selMaterialList, {}))
		for (int piece = 0; piece < earlier.SelCount; piece++)
			AddMaterial(info, earlier);
}

void MaterialChoice::SetAside(const std::map<int, int>& items)
{
	for (MaterialSlotData& material : _materialList)
		if (const auto kept = items.find(material.TID); material.itemData && kept != items.end())
			material.HaveCount -= kept->second;
}

MaterialSlotData MaterialChoice::Listed(size_t index) const
{
	MaterialSlotData material = _materialList[_filteredMaterialList[index]];
	material.SelCount = ChosenCountOf(material);
	return material;
}

std::vector<UnitRef> MaterialChoice::ListMissed(const GameInfo& info) const
{
	return OfferUnits(info, UnitsAmong(_materialList), UnitsAmong(_selMaterialList), UseFor(_step.kind)).missed;
}

std::vector<UnitRef> MaterialChoice::ListGradePupils(const GameInfo& info) const
{
	std::vector<UnitRef> pupils = UnitsAmong(_materialList);
	const std::vector<UnitRef> missed = ListMissed(info), chosen = UnitsAmong(_selMaterialList);
	std::erase_if(pupils, [&](const UnitRef& unit) {
		const bool isMissed = std::ranges::count(missed, unit) > 0 && std::ranges::count(chosen, unit) == 0;
		return isMissed || unit->LockState(info) != eUnitLockFlag::None;
	});
	return pupils;
}

int MaterialChoice::CountShortage(const GameInfo& info) const
{
	if (_step.kind != eGrowth::Grade)
		return 0;
	int shortage = PreviewGrowth(info, _step, {}).pieceLimit - static_cast<int>(ListGradePupils(info).size());
	for (const MaterialSlotData& material : _materialList)
		shortage -= material.itemData ? material.HaveCount : 0;
	return std::max(shortage, 0);
}

int MaterialChoice::ChosenCountOf(const MaterialSlotData& material) const
{
	int count = 0;
	for (const MaterialSlotData& chosen : _selMaterialList)
		count += SameAs(material)(chosen) ? chosen.SelCount : 0;
	return count;
}

bool MaterialChoice::WantsMore(const GameInfo& info) const
{
	const GrowthPreview preview = PreviewGrowth(info, _step, _selMaterialList);
	if (!preview.isOpen)
		return false;
	if (_step.kind == eGrowth::Level)
		return preview.after.Level < _levelWanted && preview.after.Exp < GetMaxExp(info, GetUnitLevelGroup(info, preview.after));
	return GetMaterialCount(_selMaterialList) < preview.pieceLimit;
}

std::optional<size_t> MaterialChoice::AddMaterial(const GameInfo& info, const MaterialSlotData& material)
{
	const auto candidate = std::ranges::find_if(_materialList, SameAs(material));
	return candidate != _materialList.end() ? Take(info, *candidate) : std::nullopt;
}

std::optional<size_t> MaterialChoice::Take(const GameInfo& info, const MaterialSlotData& candidate, int count)
{
	// A grade-up shows each piece in a slot of its own.
	const auto stack =
		_step.kind == eGrowth::Grade ? _selMaterialList.end() : std::ranges::find_if(_selMaterialList, SameAs(candidate));
	const auto place = static_cast<size_t>(stack - _selMaterialList.begin());
	const int left = candidate.HaveCount - ChosenCountOf(candidate);
	if (place >= _maxSlotCount || left < 1 || IsLockedMaterial(info, candidate) || !WantsMore(info))
		return std::nullopt;
	if (stack == _selMaterialList.end())
		_selMaterialList.push_back(candidate.Clone());
	else
		stack->AddCount();
	_selMaterialList[place].SelCount += std::min(count, left) - 1;
	return place;
}

void MaterialChoice::RemoveItems()
{
	std::erase_if(_selMaterialList, [](const MaterialSlotData& chosen) { return chosen.itemData != nullptr; });
}

void MaterialChoice::RemoveMaterial(const MaterialSlotData& material)
{
	const auto chosen = std::ranges::find_if(_selMaterialList, SameAs(material));
	if (chosen == _selMaterialList.end())
		return;
	chosen->SubtractCount();
	if (chosen->SelCount < 1)
		_selMaterialList.erase(chosen);
}

/// One piece stays, so that the price says what is lacking. A grade-up costs the same however many pieces are chosen yet.
bool MaterialChoice::CanPay(const GameInfo& info) const
{
	return _step.kind == eGrowth::Grade || GetMaterialCount(_selMaterialList) < 2 ||
		PreviewGrowth(info, _step, _selMaterialList).gold <=
		GetHaveCount(info, eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD));
}

/// The experience that one piece gives him.
static int ExpOf(const GameInfo& info, const GrowthStep& step, const MaterialSlotData& piece)
{
	return GetUnitMaterialExp(info, piece, static_cast<int>(step.unit->TableData->AttributeType), 1);
}

int64_t MaterialChoice::GetMissingExp(const GameInfo& info) const
{
	const int group = GetUnitLevelGroup(info, *_step.unit);
	const bool goesToTheCap = _levelWanted >= GetUnitLevelCap(info, _step.unit->Grade);
	int64_t missing = (goesToTheCap ? GetMaxExp(info, group) : GetExpFromLevel(info, group, _levelWanted)) - _step.unit->Exp;
	for (const MaterialSlotData& chosen : _selMaterialList)
		missing -= int64_t{ chosen.SelCount } * ExpOf(info, _step, chosen);
	return missing;
}

int MaterialChoice::CountUsedWhole(const GameInfo& info, const MaterialSlotData& piece) const
{
	return _step.kind == eGrowth::Level ? static_cast<int>(GetMissingExp(info) / std::max(ExpOf(info, _step, piece), 1)) : 1;
}

bool MaterialChoice::TakeItems(const GameInfo& info, bool isRare)
{
	std::vector<MaterialSlotData> items;
	for (const size_t index : _filteredMaterialList)
		if (const MaterialSlotData& candidate = _materialList[index]; candidate.itemData && IsTooRare(_step, candidate) == isRare)
			items.push_back(candidate);
	auto favourites = items.end(); // of others, who would get more out of them
	if (_step.kind == eGrowth::Level)
	{
		const auto taste = [this](const MaterialSlotData& item) {
			const int attribute = item.itemData->TableData->TypeValue;
			return attribute == static_cast<int>(_step.unit->TableData->AttributeType) ? 0 : attribute == 0 ? 1 : 2;
		};
		std::ranges::stable_sort(
			items, {}, [&](const MaterialSlotData& item) { return std::pair(taste(item), ExpOf(info, _step, item)); });
		favourites = std::ranges::find(items, 2, taste);
	}
	return TakeItems(info, std::span(items.begin(), favourites)) && TakeItems(info, std::span(favourites, items.end()));
}

bool MaterialChoice::TakeItems(const GameInfo& info, std::span<MaterialSlotData> items)
{
	const auto take = [&](const MaterialSlotData& item, bool isWhole) {
		const auto count = [&] { return isWhole ? CountUsedWhole(info, item) : 1; };
		bool isPaid = true;
		while (isPaid && count() > 0 && Take(info, item, count()))
			for (; !CanPay(info); isPaid = false)
				RemoveMaterial(item);
		return isPaid;
	};
	const bool isPaid = std::ranges::all_of(items, [&](const MaterialSlotData& item) { return take(item, true); });
	// The smallest piece that is left closes the gap.
	std::ranges::stable_sort(items, {}, [&](const MaterialSlotData& item) { return ExpOf(info, _step, item); });
	return isPaid && std::ranges::all_of(items, [&](const MaterialSlotData& item) { return take(item, false); });
}

void MaterialChoice::DropSuperfluous(const GameInfo& info, const std::vector<MaterialSlotData>& kept)
{
	if (_step.kind != eGrowth::Level || WantsMore(info))
		return;
	std::vector<MaterialSlotData> added = _selMaterialList;
	std::ranges::stable_sort(added, std::greater(), [&](const MaterialSlotData& piece) { return ExpOf(info, _step, piece); });
	for (const MaterialSlotData& piece : added)
	{
		const auto before = std::ranges::find_if(kept, SameAs(piece));
		for (int count = piece.SelCount - (before != kept.end() ? before->SelCount : 0); count > 0; count--)
		{
			const std::vector<MaterialSlotData> enough = _selMaterialList;
			RemoveMaterial(piece);
			if (!WantsMore(info))
				continue;
			_selMaterialList = enough;
			break;
		}
	}
}

void MaterialChoice::TakeUnits(const GameInfo& info, bool takesItems, bool takesPupils)
{
	// Whoever would rather use items has run out of them: his pupils go only if nothing else could need them.
	const eUnitUse use = takesItems && _step.kind == eGrowth::Level ? eUnitUse::Sale : UseFor(_step.kind);
	std::vector<UnitRef> listed;
	std::set<int> kept;
	for (const size_t index : _filteredMaterialList)
	{
		const UnitRef& unit = _materialList[index].unitData;
		if (!unit)
			continue;
		// Puddings have no better use, but whoever would rather use items has grown fond of the first one.
		const bool isSpare = unit->TableData->Rarity == eRarityType::Rarity_Common && !kept.insert(unit->TableID).second;
		if (takesPupils || isSpare)
			listed.push_back(unit);
	}
	for (const UnitRef& unit : OfferUnits(info, listed, UnitsAmong(_selMaterialList), use).spare)
	{
		if (!Take(info, MaterialSlotData(unit)))
			return;
		if (!CanPay(info))
			return RemoveMaterial(MaterialSlotData(unit));
	}
}

/// Of its enemies without those that tower above the rest, like a guardian.
static int LevelOf(const GameInfo& info, const StageRow& lesson)
{
	const std::vector<const StageMonsterRow*> enemies = info.GameTable->FindAllStageMonster(lesson.ID);
	return enemies.empty() ? 0 : (*std::ranges::min_element(enemies, {}, &StageMonsterRow::Level))->Level;
}

/// How far one tap raises a unit.
static int LevelToFillTo(const GameInfo& info, const UnitData& unit)
{
	const StageRow* lesson = info.GameTable->FindStage(
		[&info](const StageRow& stage) { return stage.Type == eBattleType::QUEST_CAMPAIGN && !IsStageClear(info, &stage); });
	if (!lesson)
		return INT_MAX;
	int level = std::max((unit.Level + 12) / 10 * 10, LevelOf(info, *lesson));
	bool hasMates = false, canMatesGrow = false;
	for (const DeckRef& deck : info.DeckDataList)
	{
		std::vector<int> levels;
		for (const UnitData* mate : GetDeckUnits(info, *deck))
			if (mate->UnitUID != unit.UnitUID)
			{
				hasMates = true;
				canMatesGrow |= mate->Level < GetUnitLevelCap(info, mate->Grade);
				levels.push_back(mate->Level);
			}
		// One who is far ahead is no measure: to follow him costs what all the others need.
		std::ranges::sort(levels, std::greater());
		if (!levels.empty())
			level = std::max(level, levels[levels.size() > 2 ? 1 : 0]);
	}
	return hasMates && !canMatesGrow ? INT_MAX : level;
}

void MaterialChoice::ReplaceWasted(const GameInfo& info)
{
	if (_step.kind != eGrowth::Level || _selMaterialList.empty())
		return;
	const auto expOf = [&](const MaterialSlotData& piece) { return ExpOf(info, _step, piece); };
	const MaterialSlotData largest = std::ranges::max(_selMaterialList, {}, expOf);
	const int64_t wasted = -GetMissingExp(info), gap = expOf(largest) - wasted;
	for (const size_t index : _filteredMaterialList)
	{
		const MaterialSlotData& other = _materialList[index];
		const int exp = expOf(other);
		if (!other.itemData || !largest.itemData || IsTooRare(_step, other) || exp < 1 || gap < 1)
			continue;
		const int64_t count = (gap + exp - 1) / exp;
		if (count > other.HaveCount - ChosenCountOf(other) || count * exp - gap >= wasted)
			continue;
		RemoveMaterial(largest);
		if (!Take(info, other, static_cast<int>(count)))
			Take(info, largest);
		return;
	}
}

bool MaterialChoice::AutoFill(const GameInfo& info, bool takesItems)
{
	if (_step.kind == eGrowth::Level)
		_levelWanted = LevelToFillTo(info, *_step.unit);
	constexpr int kNearlyThere = 3; // nobody wants to tap again for a last level or two
	if (PreviewGrowth(info, _step, _selMaterialList).after.Level >= _levelWanted ||
		_levelWanted > GetUnitLevelCap(info, _step.unit->Grade) - kNearlyThere)
		_levelWanted = INT_MAX;
	const std::vector<MaterialSlotData> before = _selMaterialList;
	if (_step.kind == eGrowth::Skill) // a spare copy is good for nothing better, but a book for many
		TakeUnits(info, takesItems, true);
	const bool isPaid = !takesItems || TakeItems(info, false);
	const auto isItem = [](const MaterialSlotData& material) { return material.itemData != nullptr; };
	const bool hasItems = std::ranges::any_of(_materialList, isItem);
	const bool hasBetterUses = _step.kind == eGrowth::Level && takesItems && hasItems; // for pupils than a level
	if (isPaid && WantsMore(info)) // else items are left, and nobody has to go
		TakeUnits(info, takesItems, !hasBetterUses);
	if (takesItems && _selMaterialList.empty())
		TakeItems(info, true);
	DropSuperfluous(info, before);
	ReplaceWasted(info);
	_levelWanted = INT_MAX;
	return GetMaterialCount(_selMaterialList) > GetMaterialCount(before);
}
