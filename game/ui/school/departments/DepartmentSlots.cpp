/*
 * Draws the rows of the department screens from table rows and saved game state, and starts the
 * actions of a work slot. In UISchoolDepartmentSlot, UpdateSlot settles the level and calls
 * Refresh, which finds the work of that level before SetRewardSlot and SetState read it. While
 * work is in progress, RefreshTimer repeats SetState alone. UISchoolPlanningSlot has no such
 * states: it hands the units of a saved deck to its seats and lamps. Both kinds of slot open the
 * same popup, and line-ups are edited there, not here.
 */
#include "game/ui/school/departments/DepartmentSlots.h"

#include "engine/widget/WidgetTweens.h"
#include "game/base/Formats.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/rules/ByIndex.h"
#include "game/rules/DepartmentLineUp.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/Rewards.h"
#include "game/rules/School.h"
#include "game/rules/TimeTexts.h"
#include "game/screens/Screen.h"
#include "game/state/Cells.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/rewards/UIRewardListPopup.h"
#include "game/ui/common/rewards/UIRewardUnitExpPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/school/SchoolCommon.h"
#include "game/ui/school/departments/UISchoolDepartmentDetailPopup.h"
#include "game/ui/shop/BuyPopups.h"
#include "game/ui/team/UIUnitSelectUnit.h"

using enum eDepartmentState;

void UIDepartmentCondiUnit::UpdateSlot(const DepartmentConditionData& data)
{
	using enum eDepartmentCondiType;
	// Kept because SetSelect treats a rarity differently, so UpdateSlot has to run before
	// SetSelect.
	_type = data.Type;
	kRoot->SetActive(_type == Use_Disposition || _type == Use_Attribute || _type == Use_Rare);
	// A row can be filled again for another condition. The check mark and both colours go back to
	// plain first, or the tint of an earlier rarity or a dimmed label would stay.
	kCheck->SetActive(false);
	kLabel->SetColor(normalColor);
	kIconSpr->SetColor({});
	if (_type == Use_Rare)
	{
		kLabel->SetText(Text(EnumName(static_cast<eRarityType>(data.Value))));
		kIconSpr->SetSprite("diamond");
		// Rarity values count from 1 and the colour list from 0, so rarity 1 takes entry 0.
		kIconSpr->SetColor(ValueAt(GameInfo::Instance().GameConfig.UnitRarityTypeColor, data.Value - 1));
	}
	else if (_type == Use_Attribute)
	{
		kLabel->SetText(Text(EnumName(static_cast<eUnitAttributeType>(data.Value))));
		kIconSpr->SetSprite(GetUnitAttributeTypeSprName_Slot(data.Value));
	}
	else if (_type == Use_Disposition)
	{
		// The value 0 has a text of its own and is not looked up as an enum name.
		kLabel->SetText(Text(data.Value == 0 ? "Filter_ALL" : EnumName(static_cast<eUnitDispositionType>(data.Value))));
		kIconSpr->SetSprite(GetUnitDispositionSprName(data.Value));
	}
}

void UIDepartmentCondiUnit::SetSelect(bool isSelect)
{
	kLabel->SetColor(isSelect ? normalColor : dimdColor);
	// The icon of a rarity keeps its colour even when the condition is not met, because that
	// colour is what tells the rarities apart; only its label is dimmed.
	if (_type != eDepartmentCondiType::Use_Rare)
		kIconSpr->SetColor(isSelect ? Color() : dimdColor);
	kCheck->SetActive(isSelect);
}

// Seats ---------------------------------------------------------------------------------------------------------------

static void Seat(UICharListSlot& seat, int index, const UnitRef& unit, UICharListSlot::OnClickSlotCallBack callBack)
{
	// An empty seat gets the callback as well, so a tap on it can open the line-up.
	if (unit)
		seat.UpdateSlot_UnitData(index, unit);
	else
		seat.UpdateNoneSlot(index, true);
	seat.SetCallBack(std::move(callBack));
}

static Color GetEffectColor(eUnitAttributeType attribute)
{
	static constexpr std::string_view kColors[] = { "E26161", "BCD970", "55B5E7", "E089EC" };
	// Element 1 becomes place 0 and element 4 place 3. Element 0 wraps round to the largest
	// size_t, fails the bounds test below and gets the default colour, so one comparison covers
	// both ends.
	const auto place = static_cast<size_t>(attribute) - 1;
	return place < std::size(kColors) ? GetHexColor(kColors[place]) : Color();
}

void UIDepartmentUnitSlot::UpdateSlot(int index, const UnitRef& unit, UICharListSlot::OnClickSlotCallBack callBack)
{
	Seat(*kCharSlot, index, unit, std::move(callBack));
	kCharSlot->SetActive(true);
	// Clears what an earlier UpdateSlot_Planning may have left on this seat; that method turns the
	// lock or the glow on again after this call.
	Hide(kLockObj, kEffectSpr);
}

void UIDepartmentUnitSlot::UpdateSlot_Planning(
	int index, int totalLevel, int reqLevel, const UnitRef& unit, UICharListSlot::OnClickSlotCallBack callBack)
{
	UpdateSlot(index, unit, std::move(callBack));
	// A total equal to the requirement opens the seat: with a requirement of 10, a total of 9
	// locks it and 10 does not. A locked seat hides its unit, even if one was passed in.
	if (totalLevel < reqLevel)
	{
		kLockLabel->SetText(Text("Lv", reqLevel));
		kLockObj->SetActive(true);
		kCharSlot->SetActive(false);
	}
	else if (unit)
	{
		kEffectSpr->SetColor(GetEffectColor(unit->TableData->AttributeType));
		::SetActive(kEffectSpr, true);
		RestartTweens(kEffectSpr->Owner());
	}
}

// The result of Find is used at once, so the template of the seat has to carry a TweenScale.
void UIDepartmentUnitSlot::PlayTween() { Owner().Find<TweenScale>()->Restart(); }

void UIAttributeLampsUnit::UpdateUnit(std::span<const UnitRef> units)
{
	for (size_t i = 0; i < kAttrEffList.size(); i++)
	{
		// Lamp 0 belongs to element 1, so the order of both lists has to follow the element
		// values. The loop runs over kAttrEffList, and kAttrLockList needs at least as many
		// entries.
		const bool isLit = HasAttribute(units, static_cast<eUnitAttributeType>(i + 1));
		kAttrEffList[i]->SetActive(isLit);
		kAttrLockList[i]->SetActive(!isLit);
	}
}

// Work slots ----------------------------------------------------------------------------------------------------------

Task EndDepartmentWork(std::vector<DepartmentSlotData> slots)
{
	// The slots are taken by value, so they live in the coroutine and outlast the caller's list
	// while the reply is awaited. A failed reply ends the task with nothing shown.
	const Reply reply = co_await Send_ReqDepartmentSlotEnd(slots);
	if (!reply)
		co_return;
	FManager& manager = FManager::Instance();
	// Without experience to show there is no popup to wait for, and the rewards come at once.
	if (GameInfo::Instance().ExpList.empty())
		co_return ShowGrantedRewards();
	const auto fill = [](UIRewardUnitExpPopup& popup) { popup.SetData("School_PlayResultDesc", {}); };
	// The popup has to be up before the wait below starts. Otherwise the wait would find it
	// inactive, end immediately, and the rewards would appear together with the experience.
	co_await manager.ShowUI<UIRewardUnitExpPopup>(fill);
	co_await Until([&manager] { return !manager.IsActiveUI<UIRewardUnitExpPopup>(); });
	ShowGrantedRewards();
}

void UISchoolDepartmentSlot::UpdateSlot(
	int index, const DepartmentData& department, const SchoolDepartmentSlotRow& row, bool isFromStart)
{
	const GameInfo& info = GameInfo::Instance();
	_index = index;
	_data = department;
	_slotTableData = &row;
	_slotData = info.DepartmentSlotList.Find(row.ID);
	const auto* last = _slotData ? info.GameTable->FindSchoolDepartmentPlay(_slotData->DepartmentPlayID) : nullptr;
	// The chosen level survives only if the same work was last done and the slot was waiting
	// before and still is. Any other case goes back to the level of the last work, or to the
	// department's level if there is none. On a fresh slot _state is Lock, so the first call also
	// takes this branch.
	if (isFromStart || last != _lastPlay || _state != Wait || GetDepartmentState(info, _slotData.get()) != Wait)
		_selLevel = last ? last->DepartmentLv : department.Level;
	// Stored after the comparison above, which needs the value of the previous call.
	_lastPlay = last;
	Refresh();
}

void UISchoolDepartmentSlot::Refresh()
{
	const GameInfo& info = GameInfo::Instance();
	// The plus and minus handlers change the level without a test and rely on this clamp. In a
	// department of level 3, a choice of 4 becomes 3 and 0 becomes 1; a department of level 0
	// still gives 1.
	_selLevel = std::max(std::min(_selLevel, _data.Level), 1);
	// Slots are numbered from 1 in this lookup, while _index starts at 0.
	_playTableData = FindDepartmentPlay(info, _data.DepartmentType, _index + 1, _selLevel);
	if (!_playTableData)
	{
		// Returning here keeps SetRewardSlot and SetState from using a null _playTableData.
		SetActive(false);
		return Log::Error(Format("The department slot {0} has no work of level {1}.", _slotTableData->ID, _selLevel));
	}
	kTitleLabel->SetText(Text(_slotTableData->Name));
	const std::vector<DepartmentConditionData> conditions = GetDepartmentCondiList(*_playTableData);
	FillRows(kCondiUnitList, conditions.size(), [&](UIDepartmentCondiUnit& unit, size_t i) { unit.UpdateSlot(conditions[i]); });
	// A locked slot has no saved data and shows only empty seats.
	const std::vector<UnitRef> units = _slotData ? GetOwnedUnits(info, _slotData->UIDList) : std::vector<UnitRef>();
	FillRows(kCharSlotList, static_cast<size_t>(_playTableData->ReqNum), [&](UICharListSlot& seat, size_t i) {
		// The number of seats comes from the chosen level, not from the saved line-up: with two
		// units and ReqNum 3, the third seat is empty. The state is read at the time of the tap,
		// so one callback serves both a waiting slot, which opens the line-up, and a busy one,
		// which opens the unit's screen.
		Seat(seat, static_cast<int>(i), i < units.size() ? units[i] : nullptr,
			[this](const UICharListSlot& tapped) { _state == Wait ? OnClick_TeamSet() : OpenUnitScreen(tapped); });
	});
	SetRewardSlot();
	SetState();
}

void UISchoolDepartmentSlot::SetRewardSlot()
{
	const GameInfo& info = GameInfo::Instance();
	const SchoolDepartmentPlayRow& play = *_playTableData;
	const int exp = GetDepartmentUnitExp(info, play);
	// The number of rows that experience takes before the rewards, 1 or 0.
	const size_t first = exp >= 1 ? 1 : 0;

	std::vector<RewardInfoData> rewards;
	// A box is spread out into the entries it can give, while a plain reward makes one entry and
	// NONE makes none.
	if (IsRewardBoxType(play.RewardType))
		rewards = GetRewardInfoList(info.GameTable->FindAllRandom(play.RewardIndex), eREWARDTYPE::RANDOM);
	else if (play.RewardType != eREWARDTYPE::NONE)
		rewards.emplace_back(static_cast<int>(play.RewardType), play.RewardIndex, play.RewardValue);

	// With experience, row 0 shows it and row 1 shows rewards[0]; without it, row 0 shows
	// rewards[0].
	FillRows(kRewardSlotList, first + rewards.size(), [&](UIItemListSlot& slot, size_t i) {
		if (i < first)
			slot.UpdateSlot_FixSprite(eSpriteIcon::UnitExp, ToCount(exp), 0);
		else
			slot.UpdateSlot_RewardInfo(static_cast<int>(i), rewards[i - first], false);
	});
	// The button appears only when the entries outnumber the rows, for example five entries on
	// four rows, so that the rest can still be looked up.
	kRewardInfoBtn->SetActive(kRewardSlotList.size() < first + rewards.size());
}

void UISchoolDepartmentSlot::SetState()
{
	const GameInfo& info = GameInfo::Instance();
	// The state is worked out anew on each call, and everything below follows from it; no other
	// method assigns _state.
	_state = GetDepartmentState(info, _slotData.get());
	kTeamSetBtn->SetActive(_state == Wait);
	kTimeBtnRoot->SetActive(_state == Wait);
	kCancelBtn->SetActive(_state == Progress);
	kReciveBtn->SetActive(_state == Complete);
	kLockObj->SetActive(_state == Lock);
	// These match the clamp in Refresh: at level 1 there is nothing lower, and at the department's
	// level nothing higher.
	kMinusBtn->SetEnabled(_selLevel > 1);
	kPlusBtn->SetEnabled(_selLevel < _data.Level);
	if (_state == Lock)
		ShowLock();

	kTimeLabel->Owner().Find<TweenAlpha>()->SetEnabled(_state == Progress);
	kTimeLabel->SetColor(_state == Progress ? progressColor : _state == Complete ? completeColor : normalColor);
	// Only work in progress has an end time to count down to. A waiting or locked slot shows how
	// long the chosen work takes.
	if (_state == Progress)
		kTimeLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxSeconds, _slotData->EndTime, true));
	else
		kTimeLabel->SetText(_state == Complete ? "00:00:00" : GetFixTimeString(info, _playTableData->Time));
}

const ItemReqListRow* UISchoolDepartmentSlot::OpeningCost() const
{
	// Null if the table has no row for the slot's group; ShowLock tests for that.
	return GameInfo::Instance().GameTable->FindItemReqList(
		[this](const ItemReqListRow& row) { return row.Group == _slotTableData->ItemReqID; });
}

void UISchoolDepartmentSlot::ShowLock()
{
	const GameInfo& info = GameInfo::Instance();
	const ItemReqListRow* cost = OpeningCost();
	// Both a price and the required department level are needed. If either is missing, the level
	// requirement is shown in place of the button.
	const bool canOpen = cost && _data.Level >= _slotTableData->ReqDepartmentLv;
	kOpenBtn->SetActive(canOpen);
	::SetActive(kReqLevelLabel, !canOpen);
	kReqLevelLabel->SetText(
		Text("School_ReqGroupLevel", GetDepartmentSlotName(info, _data.DepartmentType), _slotTableData->ReqDepartmentLv));
	if (canOpen)
		kOpenGoodsUnit->InitGoodsUnit(static_cast<int>(cost->CostType), cost->CostValue, true);
}

void UISchoolDepartmentSlot::RefreshTimer()
{
	// The other states show no running time, and a slot hidden by Refresh is skipped. Running all
	// of SetState, rather than rewriting the label, also swaps the buttons once the work is
	// complete.
	if (IsActive() && _state == Progress)
		SetState();
}

void UISchoolDepartmentSlot::OnClick_TeamSet()
{
	// The lambda takes the two row pointers by value, so the popup's data does not depend on this
	// slot or on a later change of level.
	if (_state == Wait)
		FManager::Instance().ShowUI<UISchoolDepartmentDetailPopup>(
			[slot = _slotTableData, play = _playTableData](UISchoolDepartmentDetailPopup& page) { page.SetData(*slot, *play); });
}

void UISchoolDepartmentSlot::OnClick_RewardInfo()
{
	const RewardData box(_playTableData->RewardType, _playTableData->RewardIndex, _playTableData->RewardValue);
	FManager::Instance().ShowUI<UIRewardListPopup>([box](UIRewardListPopup& popup) { popup.SetRandomTableData(box); });
}

void UISchoolDepartmentSlot::OnClick_OpenBtn()
{
	const GameInfo& info = GameInfo::Instance();
	// Dereferenced without a test: ShowLock shows the button only when a price was found.
	const ItemReqListRow& cost = *OpeningCost();
	// Ends before the question is asked if the goods do not suffice.
	if (!IsCheckGoods(info, cost.CostType, cost.CostValue, true))
		return;
	const std::string question = Text("School_DepartmentSlotOpen", GetDepartmentSlotName(info, _data.DepartmentType));
	const RewardData price(eREWARDTYPE::GOODS, static_cast<int>(cost.CostType), cost.CostValue);
	FManager::Instance().ShowUI<UIBuyConfirmPopup>([question, price, row = _slotTableData](UIBuyConfirmPopup& popup) {
		popup.SetData(question, price, [row] { Send_ReqDepartmentSlotOpen(*row); });
	});
}

void UISchoolDepartmentSlot::OnClick_Cancel()
{
	const GameInfo& info = GameInfo::Instance();
	const std::string warning = info.Texts.GetColoredText(eTextColor::Text_Red, Text("School_PlayCancelDesc2"));
	// The slot may be gone by the time the player answers, so the answer goes through a reference
	// that is tested first. Cancelling and collecting send the same request, which is why this
	// ends in OnClick_Recive.
	AskLoss(Text("NoticeTitle"), Text("School_PlayCancelDec") + "\n\n[c]" + warning + "[/c]", [self = Ref(this)] {
		if (self)
			self->OnClick_Recive();
	});
}

void UISchoolDepartmentSlot::OnClick_Recive()
{
	// The task gets a copy of the slot's data, so a later UpdateSlot cannot change what is being
	// ended.
	if (_slotData)
		_ending.Start(EndDepartmentWork({ *_slotData }));
}

// Cheering decks ------------------------------------------------------------------------------------------------------

const std::string& GetCheeringStatName(int optSlot) { return Text(EnumName(static_cast<eDepartmentOptStatsType>(optSlot))); }

void UISchoolPlanningSlot::UpdateSlot(const SchoolCheeringSlotRow& row, int totalLevel)
{
	const GameInfo& info = GameInfo::Instance();
	kNameLabel->SetText(GetCheeringStatName(row.OptSlot));
	kIconSpr->SetSprite(GetDepartmentOptSlotSprName(static_cast<eDepartmentOptStatsType>(row.OptSlot)));
	const std::vector<int> levels = NumbersIn(row.ReqTotalDepartmentLv);
	const DeckRef deck = info.GetDeckData(row.DeckID);
	// A deck that was never saved gives no units, and its seats are drawn empty.
	const std::vector<UnitRef> units = deck ? GetOwnedUnits(info, deck->UnitUIDList) : std::vector<UnitRef>();
	// The row is held by reference in the callbacks of the seats, so it has to outlive them; a
	// table row does, a temporary would not.
	const auto edit = [&row](UICharListSlot&) {
		FManager::Instance().ShowUI<UISchoolDepartmentDetailPopup>(
			[&row](UISchoolDepartmentDetailPopup& page) { page.SetData(row); });
	};
	// One seat for each number in ReqTotalDepartmentLv. With 5, 10 and 20 and a total of 12, the
	// first two seats are open and the third is locked.
	FillRows(kUnitSlotList, levels.size(), [&](UIDepartmentUnitSlot& seat, size_t i) {
		seat.UpdateSlot_Planning(static_cast<int>(i), totalLevel, levels[i], i < units.size() ? units[i] : nullptr, edit);
	});
	kLamps->UpdateUnit(units);
}
