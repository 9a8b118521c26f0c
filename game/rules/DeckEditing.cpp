#include "game/rules/DeckEditing.h"

#include "engine/core/Format.h"
#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/Arena.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Decks.h"
#include "game/rules/StageChoice.h"
#include "game/rules/UnitLists.h"
#include "game/rules/UnitSkills.h"
#include "game/state/UnitStatSheet.h"

#include <cmath>

static constexpr int kTutorialUnits[] = { 49, 54 }; // the lesson taps the first two of the list

bool MayField(const GameInfo& info, const BattlePlan& plan, const UnitData& unit, bool showFail)
{
	if (!plan.IsArena())
		return IsCheckStageLimitSelect(info, unit, plan.Limits(), showFail);
	if (!IsArenaBanFlag(info) || !IsArenaBanUnit(info, unit.TableID))
		return true;
	if (showFail)
		Screens().ShowToast(info.Texts.GetText("Deck_Error_BanCharacter_Select"));
	return false;
}

bool MayField(const GameInfo& info, const BattlePlan& plan)
{
	return !(plan.IsArena() && HasArenaBanUnit(info, plan.deck)) &&
		IsCheckStageLimitStartDeck(info, plan.deck, plan.Limits(), false);
}

std::vector<int> GetRecommendedIds(const std::vector<const StageCharRecRow*>& advice, eRecType kind)
{
	const auto row = std::ranges::find(advice, kind, &StageCharRecRow::Type);
	return row == advice.end() ? std::vector<int>() : ParseUnitIds((*row)->Char);
}

std::string GetAdviceKey(const BattlePlan& plan, eRecType kind, size_t place)
{
	return Format("StageCharRec_{0}_{1}_{2}", plan.recommended.at(0)->StringID, static_cast<int>(kind), place);
}

bool HasAdviceLeft(const GameInfo& info, const BattlePlan& plan)
{
	if (!plan.recommended.empty() &&
		(!GetRecommendedIds(plan.recommended, eRecType::Team).empty() || GetMainEnemy(info, plan.Row()).boss))
		return true;
	const std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	return std::ranges::any_of(GetRecommendedIds(plan.recommended, eRecType::Unit),
		[&team](int id) { return std::ranges::count(team, id, &UnitData::TableID) == 0; });
}

PickerList ListPickerUnits(const GameInfo& info, const BattlePlan& plan, const FilterData& filter, bool isDescending)
{
	std::vector<UnitRef> sorted = FilterUnitList(info.UnitList.Items(), filter);
	SortUnitList(info, static_cast<eUnitSortType>(filter.SortType), sorted, !isDescending);

	PickerList list;
	for (const int id : GetRecommendedIds(plan.recommended, eRecType::Unit))
		if (const UnitRef best = FindBestCopy(sorted, id))
		{
			list.eligible.push_back(best);
			std::erase(sorted, best);
		}
	for (const UnitRef& unit : sorted)
		(MayField(info, plan, *unit) ? list.eligible : list.barred).push_back(unit);

	list.shown = list.eligible;
	list.shown.insert(list.shown.end(), list.barred.begin(), list.barred.end());
	if (info.UserData.TutorialStep <= eTutorialStep::Lobby_11003)
	{
		auto front = list.shown.begin();
		for (const int id : kTutorialUnits)
			if (const auto found =
					std::find_if(front, list.shown.end(), [id](const UnitRef& unit) { return unit->TableID == id; });
				found != list.shown.end())
				std::rotate(front++, found, found + 1);
	}
	return list;
}

/// The first slot that holds this character, or kNoSlot.
static int FindCharacter(const GameInfo& info, const BattlePlan& plan, int tableId)
{
	for (int slot = 0; slot < DeckData::kPlaces; slot++)
		if (const UnitRef unit = plan.UnitAt(info, slot); unit && unit->TableID == tableId)
			return slot;
	return kNoSlot;
}

static int FindFreeSlot(const BattlePlan& plan)
{
	const int slot = plan.SlotOf(0);
	return slot < plan.maxCount ? slot : kNoSlot;
}

std::optional<int> ToggleDeckUnit(const GameInfo& info, BattlePlan& plan, const UnitData& unit)
{
	if (const int held = plan.SlotOf(plan.KeyOf(unit)); held != kNoSlot)
	{
		plan.deck.ChangeUnit(held, 0);
		return kNoSlot;
	}
	if (!MayField(info, plan, unit, true))
		return std::nullopt;
	const int slot = FindFreeSlot(plan);
	if (slot == kNoSlot || FindCharacter(info, plan, unit.TableID) != kNoSlot)
	{
		Screens().ShowToast(info.Texts.GetText(slot == kNoSlot ? "OnAck_TeamSetNotice" : "OnAck_DuplicateCharSet"));
		return std::nullopt;
	}
	plan.deck.ChangeUnit(slot, plan.KeyOf(unit));
	return slot;
}

void SwapDeckUnits(DeckData& deck, int slot, int other)
{
	const auto a = static_cast<size_t>(slot), b = static_cast<size_t>(other);
	std::swap(deck.UnitUIDList.at(a), deck.UnitUIDList.at(b));
	std::swap(deck.DeckAutoSkill.UnitAutoSkillList.at(a), deck.DeckAutoSkill.UnitAutoSkillList.at(b));
}

void ReplaceTeam(DeckData& deck, const std::array<int64_t, DeckData::kPlaces>& units)
{
	const DeckData before = deck;
	for (size_t place = 0; place < units.size(); place++)
	{
		deck.ChangeUnit(static_cast<int>(place), units[place]);
		const auto held = std::ranges::find(before.UnitUIDList, units[place]);
		if (units[place] > 0 && held != before.UnitUIDList.end())
			deck.DeckAutoSkill.UnitAutoSkillList.at(place) =
				before.DeckAutoSkill.UnitAutoSkillList.at(static_cast<size_t>(held - before.UnitUIDList.begin()));
	}
}

void AddDeckUnits(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& units)
{
	for (const UnitRef& unit : units)
		if (const int slot = FindFreeSlot(plan); slot != kNoSlot && FindCharacter(info, plan, unit->TableID) == kNoSlot)
			plan.deck.ChangeUnit(slot, plan.KeyOf(*unit));
	if (!IsDeckEquipCheck(&plan.deck))
		Screens().ShowToast(info.Texts.GetText("UnitSell_FilterSetEmpty"));
}

static bool IsAmong(const std::vector<UnitRef>& units, int tableId)
{
	return std::ranges::count(units, tableId, [](const UnitRef& unit) { return unit->TableID; }) > 0;
}

void AddTogether(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& friends)
{
	std::vector<const UnitData*> others = GetDeckUnits(info, plan.deck);
	std::erase_if(others, [&friends](const UnitData* unit) { return IsAmong(friends, unit->TableID); });
	const auto partners = GetRelationPartners(info, plan);
	std::ranges::sort(others, {}, [&](const UnitData* unit) {
		const auto slot = static_cast<size_t>(plan.SlotOf(plan.KeyOf(*unit)));
		return std::pair(!partners[slot].empty(), unit->GetUnitPower(info));
	});
	const auto leaving = std::max<std::ptrdiff_t>(std::ssize(others) + std::ssize(friends) - plan.maxCount, 0);
	for (const UnitData* unit : std::span(others).first(static_cast<size_t>(leaving)))
		plan.deck.ChangeUnit(plan.SlotOf(plan.KeyOf(*unit)), 0);
	AddDeckUnits(info, plan, friends);
}

/// Adds the first candidates with which the whole team meets the limits. Gives false, and no more units, if there are none.
static bool Complete(
	std::vector<const UnitData*>& team, size_t size, std::span<const UnitRef> candidates, const StageLimits& limits)
{
	if (!CanMeetStageLimits(team, size - team.size(), limits))
		return false;
	if (team.size() == size)
		return true;
	for (size_t next = 0; next < candidates.size(); next++)
	{
		team.push_back(candidates[next].get());
		if (Complete(team, size, candidates.subspan(next + 1), limits))
			return true;
		team.pop_back();
	}
	return false;
}

/// What makes a pupil worth more in one battle than his power alone.
struct Advantages
{
	std::vector<eUnitAttributeType> enemies;
	std::vector<int> advised;
	int enemyLevel = 0;
};

static Advantages AdvantagesIn(const GameInfo& info, const BattlePlan& plan)
{
	return { GetEnemyAttributes(info, plan), GetRecommendedIds(plan.recommended, eRecType::Unit), GetEnemyLevel(info, plan) };
}

/// What teams are worth in one battle: their power, and a little more of it where their elements have the advantage, or where
/// they are advised. That outweighs some training, but makes no beginner strong.
class TeamWorth
{
public:
	TeamWorth(const GameInfo& info, Advantages advantages) : _info(info), _sheet(info), _advantages(std::move(advantages)) {}

	float Of(std::span<const UnitData* const> team)
	{
		float worth = 0;
		std::vector<const UnitRow*> rows;
		for (const UnitData* unit : team)
			if (unit && unit->TableData)
			{
				worth += OfUnit(*unit);
				rows.push_back(unit->TableData);
			}
		return worth * (1 + GetTeamBonus(_info, rows));
	}

private:
	float OfUnit(const UnitData& unit)
	{
		const auto [known, isNew] = _units.try_emplace(&unit);
		if (isNew)
			known->second = static_cast<float>(_sheet.PowerOf(unit)) * ElementRate(unit.TableData->AttributeType) *
				(std::ranges::count(_advantages.advised, unit.TableID) > 0 ? kAdviceRate : 1) * TrainingRate(unit.Level);
		return known->second;
	}
	/// Whoever is far below half the enemies' level falls before he has done much. A few levels are no matter.
	float TrainingRate(int level) const
	{
		constexpr float kLeast = 0.1f;
		constexpr int kFew = 10;
		const int needed = _advantages.enemyLevel / 2 - kFew;
		return level >= needed ? 1 : std::max(kLeast, static_cast<float>(level) / static_cast<float>(needed));
	}
	float DamageRate(eUnitAttributeType own, eUnitAttributeType other) const
	{
		const UnitAttributeRow* row = _info.GameTable->FindUnitAttribute(
			[=](const UnitAttributeRow& each) { return each.MyAttributeType == own && each.OtherAttributeType == other; });
		return row && row->AttrAccRate != 0 ? row->AttrAtkDmgRate * row->AttrAccRate : 1;
	}
	/// An advantage counts when one strikes and when one is struck. In battles it decides only between teams that are about
	/// equal.
	float ElementRate(eUnitAttributeType own) const
	{
		constexpr float kElementWeight = 0.1f;
		float sum = 0;
		for (const eUnitAttributeType enemy : _advantages.enemies)
			sum += std::pow(DamageRate(own, enemy) / DamageRate(enemy, own), kElementWeight);
		return _advantages.enemies.empty() ? 1 : sum / static_cast<float>(_advantages.enemies.size());
	}

	static constexpr float kAdviceRate = 1.2f;

	const GameInfo& _info;
	UnitStatSheet _sheet;
	Advantages _advantages;
	std::map<const UnitData*, float> _units;
};

/// Lets others in with whom the team is worth more. The first `staying` keep their places.
static void SeekWorth(const GameInfo& info, const BattlePlan& plan, const Advantages& advantages,
	std::vector<const UnitData*>& team, size_t staying, std::span<const UnitRef> candidates)
{
	TeamWorth worth(info, advantages);
	float best = worth.Of(team);
	while (true)
	{
		// The best exchange of all: the first that gains something may shut out one that gains more.
		size_t bestPlace = team.size();
		const UnitData* newcomer = nullptr;
		for (size_t place = staying; place < team.size(); place++)
		{
			const UnitData* const leaving = team[place];
			for (const UnitRef& other : candidates)
			{
				if (std::ranges::count(team, other.get()) > 0)
					continue;
				team[place] = other.get();
				if (const float now = worth.Of(team); now > best && CanMeetStageLimits(team, 0, plan.Limits()))
				{
					best = now;
					bestPlace = place;
					newcomer = other.get();
				}
				team[place] = leaving;
			}
		}
		if (!newcomer)
			return;
		team[bestPlace] = newcomer;
	}
}

bool ChooseLeader(const GameInfo& info, BattlePlan& plan)
{
	int best = kNoSlot, most = 0;
	for (int slot = 0; slot < plan.maxCount; slot++)
	{
		BattlePlan other = plan;
		SwapDeckUnits(other.deck, 0, slot);
		if (const int power = GetLeaderSkill(info, other) ? other.UnitAt(info, 0)->GetUnitPower(info) : 0; power > most)
		{
			best = slot;
			most = power;
		}
	}
	if (best > 0)
		SwapDeckUnits(plan.deck, 0, best);
	return best != kNoSlot;
}

std::vector<UnitRef> ListTrainedUnits(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<UnitRef> units = ListPickerUnits(info, plan, {}, true).eligible;
	std::vector<int> levels;
	for (const UnitRef& unit : units)
		if (unit == FindBestCopy(units, unit->TableID))
			levels.push_back(unit->Level);
	const auto places = static_cast<size_t>(plan.maxCount);
	if (levels.size() < places)
		return units;
	std::ranges::sort(levels, std::greater());
	std::erase_if(units, [&](const UnitRef& unit) { return IsBeginner(info, *unit, levels[places - 1]); });
	return units;
}

/// Adds the best of the candidates until the team has that size.
static void FillUpTo(
	const GameInfo& info, BattlePlan& plan, int size, const std::vector<UnitRef>& candidates, const Advantages& advantages)
{
	std::vector<const UnitData*> team;
	for (int slot = 0; slot < plan.maxCount; slot++)
		if (const UnitRef unit = plan.UnitAt(info, slot))
			team.push_back(unit.get());
	const size_t held = team.size();
	std::vector<UnitRef> fitting;
	for (const UnitRef& unit : candidates)
		// A recommended unit is a candidate even where it may not fight.
		if (MayField(info, plan, *unit) && FindCharacter(info, plan, unit->TableID) == kNoSlot &&
			std::ranges::none_of(fitting, [&](const UnitRef& other) { return other->TableID == unit->TableID; }))
			fitting.push_back(unit);

	// If not even all of them together meet the limits, a search through every team would only take long.
	std::vector<const UnitData*> everybody = team;
	for (const UnitRef& unit : fitting)
		everybody.push_back(unit.get());
	const size_t full = std::min(static_cast<size_t>(size), held + fitting.size());
	if (CanMeetStageLimits(everybody, 0, plan.Limits()) && Complete(team, full, fitting, plan.Limits()))
	{
		SeekWorth(info, plan, advantages, team, held, fitting);
		std::erase_if(fitting, [&](const UnitRef& unit) { return std::ranges::count(team, unit.get()) == 0; });
	}
	fitting.resize(std::min(fitting.size(), full - held));
	AddDeckUnits(info, plan, fitting);
	if (held == 0)
		ChooseLeader(info, plan);
}

/// Whoever suits the enemies, if that has power enough: elements alone don't make up for less than the lesson suggests.
void FillForStar(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates)
{
	const int size = GetOpenStarLimit(info, plan.Row());
	BattlePlan suitable = plan;
	FillUpTo(info, suitable, size, candidates, AdvantagesIn(info, plan));
	if (GetDeckPower(info, &suitable.deck) >= GetStageEnemies(info, plan).power)
		plan.deck = suitable.deck;
	else
		FillUpTo(info, plan, size, candidates, {});
}

void AutoFillDeck(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates)
{
	if (FindFreeSlot(plan) == kNoSlot)
		Screens().ShowToast(info.Texts.GetText("OnAck_TeamSetNotice"));
	else
		FillUpTo(info, plan, plan.maxCount, candidates, AdvantagesIn(info, plan));
}

/// Whether it is just as large as a star wants it that is still missing.
static bool IsSmallForStar(const GameInfo& info, const BattlePlan& plan)
{
	const int most = GetOpenStarLimit(info, plan.Row());
	return most > 0 && GetDeckUnitCnt(plan.deck) == most;
}

bool IsDeckComplete(const GameInfo& info, const BattlePlan& plan)
{
	const int most = GetOpenStarLimit(info, plan.Row());
	return FindFreeSlot(plan) == kNoSlot || (most > 0 && GetDeckUnitCnt(plan.deck) >= most);
}

int CountFreePlaces(const GameInfo& info, const BattlePlan& plan)
{
	if (IsDeckComplete(info, plan))
		return 0;
	BattlePlan filled = plan;
	AutoFillDeck(info, filled, ListPickerUnits(info, plan, {}, true).eligible);
	return GetDeckUnitCnt(filled.deck) - GetDeckUnitCnt(plan.deck);
}

void FillAnew(const GameInfo& info, BattlePlan& plan) { FillAnew(info, plan, ListPickerUnits(info, plan, {}, true).eligible); }

void FillAnew(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates)
{
	const bool staysSmall = IsSmallForStar(info, plan);
	SetDeckUnits(plan, {});
	if (staysSmall)
		FillForStar(info, plan, candidates);
	else
		FillUpTo(info, plan, plan.maxCount, candidates, AdvantagesIn(info, plan));
}

int CountBound(const GameInfo& info, const BattlePlan& plan)
{
	const auto partners = GetRelationPartners(info, plan);
	return static_cast<int>(std::ranges::count_if(partners, [](const std::vector<int>& others) { return !others.empty(); }));
}

bool BenchesTheTrained(const GameInfo& info, const BattlePlan& plan, const BattlePlan& other)
{
	const std::vector<const UnitData*> before = GetDeckUnits(info, plan.deck), after = GetDeckUnits(info, other.deck);
	int trained = 0;
	for (const UnitData* unit : before)
		if (std::ranges::count(after, unit) == 0)
			trained = std::max(trained, unit->Level);
	return std::ranges::any_of(
		after, [&](const UnitData* unit) { return std::ranges::count(before, unit) == 0 && IsBeginner(info, *unit, trained); });
}

bool IsBetterTeam(const GameInfo& info, const BattlePlan& plan, const BattlePlan& other)
{
	constexpr float kNoticed = 1.02f; // less is no reason to exchange anybody
	constexpr float kWorthABond = 1.05f, kWorthTheTraining = 1.2f;
	const float least = BenchesTheTrained(info, plan, other) ? kWorthTheTraining
		: CountBound(info, other) < CountBound(info, plan)   ? kWorthABond
															 : kNoticed;
	TeamWorth worth(info, AdvantagesIn(info, plan));
	return worth.Of(GetDeckUnits(info, other.deck)) > worth.Of(GetDeckUnits(info, plan.deck)) * least;
}

bool HasFallenBehind(const GameInfo& info, const BattlePlan& plan)
{
	BattlePlan other = plan;
	return StrengthenDeck(info, other);
}

bool StrengthenDeck(const GameInfo& info, BattlePlan& plan)
{
	BattlePlan other = plan;
	FillAnew(info, other);
	const bool isAllowed = MayField(info, plan);
	if (isAllowed && !IsBetterTeam(info, plan, other))
		return !plan.UnitAt(info, 0) && ChooseLeader(info, plan);
	const UnitRef leader = plan.UnitAt(info, 0);
	const int place = leader && GetLeaderSkill(info, plan) ? other.SlotOf(plan.KeyOf(*leader)) : kNoSlot;
	if (place > 0)
		SwapDeckUnits(other.deck, 0, place); // he leads on
	ReplaceTeam(plan.deck, other.deck.UnitUIDList);
	return true;
}

void SetDeckUnits(BattlePlan& plan, const std::vector<UnitRef>& units)
{
	const int count = std::min(plan.maxCount, static_cast<int>(units.size()));
	for (int slot = 0; slot < DeckData::kPlaces; slot++)
		plan.deck.ChangeUnit(slot, slot < count ? plan.KeyOf(*units[static_cast<size_t>(slot)]) : 0);
}

// Bonuses -----------------------------------------------------------------------------------------------------------------

TypeBonus GetTypeBonus(const GameInfo& info, const BattlePlan& plan)
{
	std::map<eUnitAttributeType, int> counts;
	int members = 0;
	for (int slot = 0; slot < DeckData::kPlaces; slot++)
		if (const UnitRef unit = plan.UnitAt(info, slot); unit && unit->TableData)
		{
			counts[unit->TableData->AttributeType]++;
			members++;
		}
	if (members > 0 && members >= plan.maxCount && std::ssize(counts) == members)
		return { "UnitType_5_All", 4 };
	TypeBonus bonus;
	for (const auto& [type, count] : counts)
	{
		if (type != eUnitAttributeType::Balance && count >= plan.maxCount)
			bonus = { Format("UnitType_{0}_All", static_cast<int>(type)), 4, type };
		else if (type == eUnitAttributeType::Balance && count >= 2)
			bonus = { count >= 3 ? "UnitType_4_3" : "UnitType_4_2", std::min(count, 3), type };
	}
	return bonus;
}

const UnitSkillRow* GetLeaderSkill(const GameInfo& info, const BattlePlan& plan)
{
	const UnitRef leader = plan.IsRoguelite() ? nullptr : plan.UnitAt(info, 0);
	if (!leader || !leader->TableData || !GetAuraSkillActive(info, leader->TableData->SkillAuraID, plan.battleType))
		return nullptr;
	return leader->GetAuraSkill(info);
}

std::array<std::vector<int>, DeckData::kPlaces> GetRelationPartners(const GameInfo& info, const BattlePlan& plan)
{
	std::array<std::vector<int>, DeckData::kPlaces> partners;
	for (const UnitRelationRow& relation : info.GameTable->UnitRelations)
	{
		const std::vector<int> members = ParseUnitIds(relation.UnitList);
		const auto isMissing = [&](int id) { return FindCharacter(info, plan, id) == kNoSlot; };
		if (plan.IsRoguelite() || !info.IsEnableBookIndex(relation.Order) || std::ranges::any_of(members, isMissing))
			continue;
		for (const int id : members)
		{
			std::vector<int>& others = partners[static_cast<size_t>(FindCharacter(info, plan, id))] = members;
			std::erase(others, id);
		}
	}
	return partners;
}

// Relations to choose from --------------------------------------------------------------------------------------------------

bool RelationChoice::IsUsable() const
{
	return std::ranges::all_of(unitActiveTypeList, [](eRelationActiveType type) { return type == eRelationActiveType::Actve; });
}

std::vector<RelationChoice> ListRelationChoices(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<UnitRef> usable = info.UnitList.Items();
	std::erase_if(usable, [&](const UnitRef& unit) { return !MayField(info, plan, *unit); });
	SortUnitList(info, eUnitSortType::BattlePower, usable, false);

	std::vector<RelationChoice> choices;
	for (const UnitRelationRow& row : info.GameTable->UnitRelations)
	{
		if (!info.IsEnableBookIndex(row.Order))
			continue;
		RelationChoice& choice = choices.emplace_back();
		choice.tableID = row.ID;
		choice.skillID = row.RelationSkill;
		for (const int id : ParseUnitIds(row.UnitList))
		{
			using enum eRelationActiveType;
			const auto copy = std::ranges::find(usable, id, &UnitData::TableID);
			const bool isUsable = copy != usable.end();
			const UnitRef held = isUsable ? *copy : FindBestCopy(info.UnitList.Items(), id);
			choice.unitList.push_back(held ? held : std::make_shared<UnitData>(info, id));
			choice.unitActiveTypeList.push_back(isUsable ? Actve : held ? DeActive : NotHeld);
		}
	}
	return choices;
}

bool CheckEnableSelectBtn(const GameInfo& info, const BattlePlan& plan, const RelationChoice& relation)
{
	const auto isMissing = [&](const UnitRef& member) { return FindCharacter(info, plan, member->TableID) == kNoSlot; };
	return std::ranges::any_of(relation.unitList, isMissing) && std::ssize(relation.unitList) <= plan.maxCount;
}
