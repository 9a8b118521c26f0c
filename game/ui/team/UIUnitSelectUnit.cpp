#include "game/ui/team/UIUnitSelectUnit.h"

#include "game/base/Formats.h"
#include "game/battle/model/Odds.h"
#include "game/battle/model/TeamAdvice.h"
#include "game/rules/Arena.h"
#include "game/rules/Decks.h"
#include "game/rules/Locks.h"
#include "game/rules/Names.h"
#include "game/screens/BackKey.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/team/LinkSkillPopup.h"
#include "game/ui/unit/UIUnitPopup.h"

#include <climits>
#include <ranges>

void OpenUnitScreen(const UICharListSlot& slot)
{
	if (slot.Unit)
		FManager::Instance().ShowUI<UIUnitPopup>(
			[uid = slot.Unit->UnitUID](UIUnitPopup& screen) { screen.SetData(uid, UIUnitPopup::eTabType::Information); });
}

void UnitListOrder::Connect(int list, FilterData& filter, std::function<void()> changed)
{
	_filterData = &filter;
	kOrderToggle->EventCallBack = [this, changed](int index, SelectEvent cause) {
		if (cause == SelectEvent::Click)
		{
			isDescending = index == FToggle::ON;
			changed();
		}
		return true;
	};
	kFilterToggle->EventCallBack = [this, list, changed](int, SelectEvent cause) {
		if (cause != SelectEvent::Click)
			return true;
		const auto apply = [self = Ref<UnitListOrder>(this), changed](const FilterData& edited) {
			if (!self)
				return;
			self->_filterData->Copy(edited);
			changed();
		};
		FManager::Instance().ShowUI<UISortFilterPopup>([list, current = *_filterData, apply](UISortFilterPopup& popup) {
			popup.SetData(static_cast<UISortFilterPopup::eType>(list), current, apply);
		});
		return false;
	};
}

void UnitListOrder::Refresh()
{
	kOrderToggle->SetToggle(isDescending);
	kFilterToggle->SetToggle(_filterData->IsFiltered());
}

// The picker --------------------------------------------------------------------------------------------------------------

void UIUnitSelectUnit::Connect()
{
	kUnitFList->Connect(
		[this] { return _units.shown.size(); }, [this](UICharListSlot& row, int index) { UpdateUnitList(row, index); });
	kOrder->Connect(static_cast<int>(UISortFilterPopup::eType::BattleDetail_Unit), GameInfo::Notes().BattleUnitFilter,
		[this] { InitUnit(); });
}

void UIUnitSelectUnit::SetData(PlanRef plan, std::function<void(int slot)> unitChangeCallback)
{
	_plan = std::move(plan);
	_unitChangeCallback = std::move(unitChangeCallback);
	_recUnitTIDList = GetRecommendedIds(_plan->recommended, eRecType::Unit);
	_mixBonus = INT_MIN;
	InitUnit();
}

void UIUnitSelectUnit::InitUnit()
{
	RefreshUnit();
	kUnitFList->RefreshAllItem();
}

void UIUnitSelectUnit::RefreshUnit()
{
	const GameInfo& info = GameInfo::Instance();
	_units = ListPickerUnits(info, *_plan, info.BattleUnitFilter, kOrder->isDescending);
	const std::vector<UnitRef> all = _units.shown;
	std::ranges::stable_partition(_units.shown, [&all](const UnitRef& unit) { // spare copies hide those whom one looks for
		return IsCheckTrainedUnit(*unit) || unit == FindBestCopy(all, unit->TableID);
	});
	UpdateUnit();
}

/// Whether the button for automatic teams is worth a tap. A small team that is strong enough is left alone: some lessons want
/// one.
static bool CanBeStronger(const GameInfo& info, const BattlePlan& plan)
{
	if (plan.IsRoguelite() || !IsDeckEquipCheck(&plan.deck))
		return false;
	if (IsDeckComplete(info, plan))
		return HasStrongerTeam(info, plan);
	return IsTooWeak(GetDeckPower(info, &plan.deck), GetStageEnemies(info, plan).power) && CountFreePlaces(info, plan) > 0;
}

void UIUnitSelectUnit::UpdateUnit()
{
	const GameInfo& info = GameInfo::Instance();
	kUnitFList->RefreshNotMoveAllItem();
	kUnitEmptyLabel->SetActive(_units.shown.empty());
	kOrder->Refresh();
	const int owned = static_cast<int>(info.UnitList.size());
	kUnitCountLabel->SetText(GetCurrentMaxString(info, owned, info.UserData.MaxUnitSlot, owned >= info.UserData.MaxUnitSlot));
	const int placed = GetDeckUnitCnt(_plan->deck);
	const bool isComplete = IsDeckComplete(info, *_plan);
	const char* const caption = placed == 0 ? "UI_AutoFill"
		: isComplete                        ? "Deck_Strongest"
											: "Deck_FillRest"; // whoever stands there already stays
	kAutoSetBtn->Owner().FindBelow("Label")->Find<Label>()->SetKey(caption);
	const bool isRated = !_plan->IsRoguelite(); // whose pupils have no power of their own
	if (isRated && isComplete)
	{
		_mixBonus = GetBonusPercent(info, _plan->deck);
		_isGuarded = !LacksDefender(info, _plan->deck);
	}
	kAutoSetBtn->SetEnabled(!isComplete || isRated);
	const bool mayChange = !IsTutorialStep() && _plan->deck != _chosenDeck; // or a guide points elsewhere
	const bool canChange = mayChange && (_plan->deck == _beatenDeck || CanBeStronger(info, *_plan));
	kStrongerObj->SetActive(canChange);
	_search.Cancel();
	if (mayChange && !canChange && isRated && isComplete)
		_search.Start(SeekMatch());
	kSelectClearBtn->SetEnabled(placed > 0);
}

/// Where a battle is doubtful, no more power but other elements may decide.
Task UIUnitSelectUnit::SeekMatch()
{
	const GameInfo& info = GameInfo::Instance();
	if (GetOdds(info, *_plan) < eOdds::Close)
		co_return;
	MatchSearch search(info, *_plan);
	std::optional<bool> isFound;
	while (!isFound)
	{
		co_await NextFrame();
		isFound = search.Try();
	}
	kStrongerObj->SetActive(*isFound);
	if (*isFound)
		_beatenDeck = _plan->deck;
}

static int DispositionOf(const UnitRef& unit)
{
	return unit && unit->TableData ? static_cast<int>(unit->TableData->Disposition) : 0;
}

void UIUnitSelectUnit::UpdateUnitList(UICharListSlot& row, int index)
{
	const GameInfo& info = GameInfo::Instance();
	const UnitRef& unit = _units.shown[static_cast<size_t>(index)];
	row.UpdateSlot_UnitData(index, unit, _plan->battleType);
	row.SetCallBack([this, unit](UICharListSlot&) { OnCallBack_SelUnit(*unit); });
	row.SetPressCallBack(OpenUnitScreen);
	row.SetBan(_units.IsBarred(unit));
	const int slot = _plan->SlotOf(_plan->KeyOf(*unit));
	row.SetSelect(slot != kNoSlot);
	row.SetNumber(slot != kNoSlot, slot + 1);
	row.SetDispositionColor(GetLeaderDispositionColor(info, DispositionOf(_plan->UnitAt(info, 0)), DispositionOf(unit)));
	row.SetRecommend(std::ranges::count(_recUnitTIDList, unit->TableID) > 0);
}

void UIUnitSelectUnit::OnCallBack_SelUnit(const UnitData& unit)
{
	const int before = _mixBonus;
	const bool wasGuarded = _isGuarded;
	const std::optional<int> slot = ToggleDeckUnit(GameInfo::Instance(), *_plan, unit);
	if (!slot)
		return;
	_unitChangeCallback(*slot);
	// Or a stronger pupil would seem to weaken the team for no reason.
	if (_mixBonus < before)
		ShowToast(Text("Deck_BonusFell", ToPercent0(before, true), ToPercent0(_mixBonus, true)));
	else if (wasGuarded && !_isGuarded)
		ShowToast(Text("Deck_Unguarded"));
}

void UIUnitSelectUnit::OnClick_TutorialFirstUnitSelect(int index)
{
	if (index >= 0 && index < std::ssize(_units.shown))
		OnCallBack_SelUnit(*_units.shown[static_cast<size_t>(index)]);
}

/// The members of a bond that worked in the team before. None if as many are bound now.
static std::string NameLostBond(const GameInfo& info, const BattlePlan& plan, const DeckData& before)
{
	BattlePlan old = plan;
	old.deck = before;
	if (CountBound(info, plan) >= CountBound(info, old))
		return "";
	const auto partners = GetRelationPartners(info, plan), oldPartners = GetRelationPartners(info, old);
	for (size_t slot = 0; slot < oldPartners.size(); slot++)
	{
		if (oldPartners[slot].empty() || std::ranges::count(partners, oldPartners[slot]) > 0)
			continue;
		std::vector<std::string> names{ GetRewardName(
			info, eREWARDTYPE::UNIT, old.UnitAt(info, static_cast<int>(slot))->TableID) };
		for (const int id : oldPartners[slot])
			names.push_back(GetRewardName(info, eREWARDTYPE::UNIT, id));
		return Join(names, " · ");
	}
	return "";
}

/// Who has come to stand before a team that nobody shielded. Null if somebody did, or still nobody does.
static const UnitData* FindNewDefender(const GameInfo& info, const BattlePlan& plan, const DeckData& before)
{
	const auto isDefender = [](const UnitData* unit) { return unit->TableData->ClassType == eClassType::Class_DEF; };
	const std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	const auto defender = std::ranges::find_if(team, isDefender);
	return defender == team.end() || std::ranges::any_of(GetDeckUnits(info, before), isDefender) ? nullptr : *defender;
}

/// Then hardly any power is lost, for somebody whom the player has trained.
static bool DoesNoBetter(const GameInfo& info, const BattlePlan& plan, const DeckData& before)
{
	BattlePlan old = plan;
	old.deck = before;
	const Forecast now = GetForecast(info, plan), then = GetForecast(info, old);
	return !IsForDamage(info, plan) && now.wins + now.stars <= then.wins + then.stars;
}

/// Who fights instead of whom, or who leads the same pupils.
static std::string DescribeExchange(const GameInfo& info, const DeckData& deck, const DeckData& other)
{
	std::vector<const UnitData*> come = GetDeckUnits(info, deck), leave = GetDeckUnits(info, other);
	const std::vector<const UnitData*> team = come, others = leave;
	std::erase_if(come, [&others](const UnitData* unit) { return std::ranges::count(others, unit) > 0; });
	std::erase_if(leave, [&team](const UnitData* unit) { return std::ranges::count(team, unit) > 0; });
	if (!come.empty() && !leave.empty())
		return Text("Deck_Exchange", NamesOf(info, come), NamesOf(info, leave)) + "\n";
	return team.front() == others.front() ? "" : Text("Deck_Leads", NamesOf(info, { team.front() })) + "\n";
}

/// What the player may wonder about in the team that was chosen for him.
static std::string ExplainTeam(const GameInfo& info, const BattlePlan& plan, const DeckData& before)
{
	const int most = GetOpenStarLimit(info, plan.Row()), size = GetDeckUnitCnt(plan.deck);
	const bool isStarTooHard = most > 0 && !IsStarWithinReach(info, plan);
	if (isStarTooHard && (size != GetDeckUnitCnt(before) || plan.deck == before))
		return Text("Deck_StarLater", most);
	if (most > 0 && size < GetDeckUnitCnt(before))
		return Text("Deck_ForTheStar", most);
	if (plan.IsArena() && HasArenaBanUnit(info, before)) // which his card shows
		return "";
	const bool isNew = !IsDeckEquipCheck(&before), hasLessPower = GetDeckPower(info, &plan.deck) < GetDeckPower(info, &before);
	if (const auto trials = isNew || hasLessPower ? CompareWithStronger(info, plan, before) : std::nullopt)
		return isNew ? Text("Deck_BestMatch")
					 : DescribeExchange(info, plan.deck, before) + DescribeGain(info, trials->stronger, trials->own);
	if (const std::string bond = NameLostBond(info, plan, before); !bond.empty())
		return Text("Deck_LostBond", bond);
	if (hasLessPower && !DoesNoBetter(info, plan, before))
		return plan.Limits().empty() ? Text("Deck_BetterMatch") : "";
	if (const UnitData* defender = FindNewDefender(info, plan, before); defender && IsDeckEquipCheck(&before))
		return Text("Deck_Defender", Text(defender->TableData->Name));
	const int bonus = GetBonusPercent(info, plan.deck);
	return bonus > GetBonusPercent(info, before) && !ListBeginners(info, plan).empty() ? Text("Deck_ForTheBonus", bonus) : "";
}

/// Somebody who stays at home has more power than somebody in the team.
static bool HasStrongerPupils(const GameInfo& info, const BattlePlan& plan, const std::vector<UnitRef>& candidates)
{
	const std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	const auto power = [&info](const auto& unit) { return unit->GetUnitPower(info); };
	const int least = team.empty() ? 0 : std::ranges::min(team | std::views::transform(power));
	return std::ranges::any_of(candidates, [&](const UnitRef& unit) {
		return std::ranges::count(team, unit->TableID, &UnitData::TableID) == 0 && power(unit) > least;
	});
}

void UIUnitSelectUnit::OnClick_AutoTeamDispose()
{
	const GameInfo& info = GameInfo::Instance();
	const DeckData before = _plan->deck;
	ChooseBestTeam(info, *_plan, _units.eligible);
	_chosenDeck = _plan->deck;
	const std::string reason = ExplainTeam(info, *_plan, before);
	if (!reason.empty())
		ShowToast(reason);
	else if (_plan->deck == before)
		ShowToast(Text(HasStrongerPupils(info, *_plan, _units.eligible) ? "Deck_IsAsGood" : "Deck_IsStrongest"));
	_unitChangeCallback(kNoSlot);
}

void UIUnitSelectUnit::OnClick_SelectClear()
{
	SetDeckUnits(*_plan, {});
	_unitChangeCallback(kNoSlot);
}

void UIUnitSelectUnit::OnClick_RelationBtn()
{
	const auto add = [self = Ref<UIUnitSelectUnit>(this)](const std::vector<UnitRef>& members) {
		if (!self)
			return;
		AddTogether(GameInfo::Instance(), *self->_plan, members);
		self->_unitChangeCallback(kNoSlot);
	};
	FManager::Instance().ShowUI<UIUnitLinkSkillSelectPopup>(
		[plan = _plan, add](UIUnitLinkSkillSelectPopup& popup) { popup.SetData(plan, add); });
}

void UIUnitSelectUnit::OnClick_AddUnitSlot()
{
	const GameInfo& info = GameInfo::Instance();
	if (info.UserData.MaxUnitSlot < info.HaveUnitMaxSlot)
		FManager::Instance().ShowUI<UISlotBuyPopup>([](UISlotBuyPopup& popup) { popup.SetData(eSlotType::UNIT); });
	else
		ShowToast(Text("OnAck_CharSlotMax"));
}
