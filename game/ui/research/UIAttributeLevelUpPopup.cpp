/*
 * Shows the stats of one element and raises them, one step at a time or as a planned batch. The
 * selected element and stat drive everything: Renewal draws the summary when no stat is selected
 * and the level-up panel otherwise. Taps change the selection and call Renewal; purchases run as
 * coroutines in _upgrade, await the server's reply and then redraw. Levels, caps and next steps
 * are asked of the rules each time, so the widgets hold no progress of their own.
 */
#include "game/ui/research/UIAttributeLevelUpPopup.h"

#include "game/base/Formats.h"
#include "game/requests/UnitRequests.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/ResearchPlans.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/PupilPictures.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/ReadyButton.h"

// Bonuses are stored in tenths of a percent: 125 becomes 12.5.
static std::string BonusText(int tenths) { return ToPercent(static_cast<float>(tenths) * 0.1f, true); }

// A row has room for two items; an id below 1 marks an unused place and is dropped, so one or no
// cost may remain.
static std::vector<ItemNeed> CostsOf(const UnitAttributeStatRow& row)
{
	std::vector<ItemNeed> costs = { { row.ItemIndex, row.ItemValue }, { row.ItemIndex2, row.ItemValue2 } };
	std::erase_if(costs, [](const ItemNeed& cost) { return cost.id < 1; });
	return costs;
}

void UIAttributeLevelUpPopup::SetPreset(int value)
{
	// Clamping keeps the cast inside the real elements: 0 becomes 1, and anything from _MAX_ up
	// becomes the last element before it.
	SetData(static_cast<eUnitAttributeType>(std::clamp(value, 1, static_cast<int>(eUnitAttributeType::_MAX_) - 1)));
}

void UIAttributeLevelUpPopup::InitData()
{
	_selectAttriType = eUnitAttributeType::Destruction;
	// _MAX_ stands for no stat selected, so the popup starts on the summary.
	_selectOptType = eAttributeOptSlot::_MAX_;
}

Color UIAttributeLevelUpPopup::TypeColor() const
{
	// Elements count from 1 and the colours from 0, hence the shift by one.
	return ClampedValueAt(kGradationColorArr, static_cast<int>(_selectAttriType) - 1);
}

void UIAttributeLevelUpPopup::Renewal()
{
	for (size_t i = 0; i < kAttriBtnArr.size(); i++)
	{
		const auto type = static_cast<eUnitAttributeType>(i + 1);
		kAttriBtnArr[i]->kSelectObj->SetActive(type == _selectAttriType);
		kAttriBtnArr[i]->SetUnit(type, type == _selectAttriType);
		// Each button needs a notice object at the same index; at() throws if the list is shorter.
		kNoticeList.at(i)->SetActive(CanAdvance(GameInfo::Instance(), type));
	}
	kGradationTex->SetColor(TypeColor());
	const GameInfo& info = GameInfo::Instance();
	const std::vector<const UnitRow*> pupils = info.GameTable->FindAllUnit(
		[&](const UnitRow& row) { return row.AttributeType == _selectAttriType && info.IsEnableBookIndex(row.BookIdx); });
	// The last match in table order is shown; without an available pupil of this element the
	// picture name is empty.
	ShowTexture(kPupilTex, pupils.empty() ? "" : GetPupilPicture(pupils.back()->Icon, ePupilPose::Offer));
	kSummaryObj->SetActive(IsShowStat());
	kLevelUpObj->SetActive(!IsShowStat());
	SetAttriStatSlotArr();
	IsShowStat() ? SetStatusUI() : SetLevelUpUI();
}

void UIAttributeLevelUpPopup::SetStatusUI()
{
	const GameInfo& info = GameInfo::Instance();
	const ResearchProgress progress = GetAttributeProgress(info, _selectAttriType);
	kAttriStatIcon->SetSprite(GetUnitAttributeTypeSprName2(static_cast<int>(_selectAttriType)));
	kAttriStatLabel->SetText(Text(EnumText(_selectAttriType)));
	kAttriStatLevelLabel->SetText(Text("GreatHall_TypeLevelDesc2", progress.reached));
	// A plan of one step gets no button, as training all would then be no more than a single
	// level-up.
	kTrainAllBtn->SetActive(PlanEvenTraining(info, _selectAttriType).steps.size() > 1);
	kAttriStatCntLabel->SetText(Format("({0}/{1})", progress.reached, progress.steps));
	FillRows(kAttrStatList, kAttributeSlots, [&](UITwoLabelUnit& row, size_t i) {
		// The row index is cast straight to the stat, so the rows must stand in the order of the
		// enum.
		const auto slot = static_cast<eAttributeOptSlot>(i);
		const int value = GetAttributeStep(info, _selectAttriType, slot).value;
		row.SetLabel(Text(EnumText(slot)), BonusText(value));
		row.Owner().FindBelow("kValue")->Find<Label>()->SetColor(value > 0 ? kIncreaseValueColor : kNormalValueColor);
	});
}

void UIAttributeLevelUpPopup::SetAttriStatSlotArr()
{
	const GameInfo& info = GameInfo::Instance();
	const int cap = GetAttributeLevelCap(info, _selectAttriType);
	FillRows(kAttriStatSlotArr, kAttributeSlots, [&](UIAttributeStatSlot& row, size_t i) {
		const auto slot = static_cast<eAttributeOptSlot>(i);
		const AttributeStep step = GetAttributeStep(info, _selectAttriType, slot);
		row.UpdateSlot(_selectAttriType, slot, step.level, step.maxLevel, cap,
			[this](eUnitAttributeType, eAttributeOptSlot tapped) { SelectSlot(tapped); });
		// With _MAX_ selected no row matches, which clears both the selection and the effect in
		// the summary.
		row.SetSelect(slot == _selectOptType);
		row.SetEffect(slot == _selectOptType && step.next);
	});
}

// There are three cases: a next step exists and shows its value and costs; the stat is complete
// and says so; or the cap holds it back and the missing stats are listed. GetAttributeStep gives a
// null next in the last two, so the level is compared with the maximum to tell them apart.
void UIAttributeLevelUpPopup::SetLevelUpUI()
{
	const GameInfo& info = GameInfo::Instance();
	const int cap = GetAttributeLevelCap(info, _selectAttriType);
	const AttributeStep step = GetAttributeStep(info, _selectAttriType, _selectOptType);
	const bool isComplete = step.level >= step.maxLevel;
	kAttriLevelUpTitleLabel->SetText(Format("{0} {1}", Text(EnumText(_selectOptType)), Text("Lv", step.level)));
	kAttriLevelUpAfterStatSlot->UpdateSlot(_selectAttriType, _selectOptType, step.level, step.maxLevel, cap, {});
	kAttriLevelUpAfterStatSlot->SetEffect(step.next != nullptr);
	kAttriLevelUpAfterStatSlot->SetActive(step.next != nullptr);
	kNextObj->SetActive(step.next != nullptr);
	kValueTable->Reposition();
	kAttriLevelUpBeforeValLabel->SetText(BonusText(step.value));
	kAttriLevelUpAfterValLabel->SetText(step.next ? BonusText(step.next->OptValue) : "");
	kAttriLevelUpAfterValLabel->SetColor(kIncreaseValueColor);
	kAllCompleteDescObj->SetActive(isComplete);
	// Passing 0 also clears the warning and the rows left from an earlier selection.
	ShowMissing(step.next || isComplete ? 0 : cap);
	kMaterialItemRootObj->SetActive(step.next != nullptr);
	kLevelUpBtn->SetActive(step.next != nullptr);
	if (step.next)
		ShowCosts(*step.next);
}

/// What keeps the next step closed: every stat that is still below the cap. Nothing for a cap of 0.
void UIAttributeLevelUpPopup::ShowMissing(int cap)
{
	ShowText(kWarningDescObj, cap > 0 ? Text("GreatHall_TypeUpDesc", Text(EnumText(_selectAttriType)), cap) : "");
	std::vector<std::pair<eAttributeOptSlot, int>> missing;
	for (int i = 0; i < kAttributeSlots; i++)
	{
		const auto slot = static_cast<eAttributeOptSlot>(i);
		const int level = GetAttributeStep(GameInfo::Instance(), _selectAttriType, slot).level;
		// With a cap of 5, a stat at 3 is listed as 3/5 and one at 5 is left out. A cap of 0 lists
		// nothing, since no level is below it.
		if (level < cap)
			missing.emplace_back(slot, level);
	}
	GrowRows(kMissingList, missing.size(), [&](UITwoLabelUnit& row, size_t i) {
		row.SetLabel(Text(EnumText(missing[i].first)), Format("{0}/{1}", missing[i].second, cap));
	});
}

void UIAttributeLevelUpPopup::ShowCosts(const UnitAttributeStatRow& next)
{
	const std::vector<ItemNeed> costs = CostsOf(next);
	ShowReady(*kLevelUpBtn->Find<Button>(), CanPay(GameInfo::Instance(), next));
	FillRows(kMaterialItemSlotArr, costs.size(),
		[&costs](UIItemListSlot& slot, size_t i) { slot.UpdateSlot_NeedCount(costs[i].id, costs[i].count); });
}

void UIAttributeLevelUpPopup::OnClick_Type(int type)
{
	// Upgrade returns to the selection after its waits, for the colour and the redraw, so the
	// element must not change while it runs.
	if (_upgrade.IsRunning())
		return;
	// Checked before the selection is reset, because the reset itself makes IsShowStat true.
	if (!IsShowStat())
		PlayAnimtion("AttributeUpgradeClose");
	_selectAttriType = static_cast<eUnitAttributeType>(type);
	_selectOptType = eAttributeOptSlot::_MAX_;
	Renewal();
}

void UIAttributeLevelUpPopup::SelectSlot(eAttributeOptSlot slot)
{
	// The panel opens only when coming from the summary; tapping another stat while it is open
	// just redraws it. The test has to precede the assignment.
	if (IsShowStat())
		PlayAnimtion("AttributeUpgradeOpen");
	_selectOptType = slot;
	Renewal();
}

void UIAttributeLevelUpPopup::OnClickUpgrade()
{
	const GameInfo& info = GameInfo::Instance();
	const UnitAttributeStatRow* next = GetAttributeStep(info, _selectAttriType, _selectOptType).next;
	// Ignores taps while a request is under way, and stats that are complete or held back by the
	// cap.
	if (_upgrade.IsRunning() || !next)
		return;
	if (!CanPay(info, *next))
		return ShowToast(Text("OnAck_TypeResarchItemLack"));
	_upgrade.Start(Upgrade(next->OptLevel));
}

Task UIAttributeLevelUpPopup::Upgrade(int level)
{
	// Both pips are fetched before the request, while the level being bought is still the next
	// one. The stat serves as an index here, so one must be selected.
	const Ref<Object> slotPip = kAttriStatSlotArr[static_cast<size_t>(_selectOptType)]->GetNextLevelTransform();
	const Ref<Object> panelPip = kAttriLevelUpAfterStatSlot->GetNextLevelTransform();
	const Reply reply =
		co_await Send_ReqUnitAttrStatLv(static_cast<int>(_selectAttriType), static_cast<int>(_selectOptType), level);
	if (!reply)
		co_return;
	const auto flash = [this](UIFlashUnit& effect, const Object* pip) {
		// A pip may be absent, or gone after the wait, and then its flash is left out.
		if (!pip)
			return;
		effect.Owner().SetPosition(pip->Position());
		effect.SetColor(TypeColor());
		effect.Play();
	};
	flash(*kSlotEffect, slotPip.Get());
	flash(*kPanelEffect, panelPip.Get());
	// Lets the flash be seen on the old slots before Renewal redraws them at the new level.
	co_await Seconds(0.3f);
	ShowToast(Text("OnAck_GreatHallSlotLevelUp"));
	Renewal();
}

void UIAttributeLevelUpPopup::OnClick_TrainAll()
{
	const GameInfo& info = GameInfo::Instance();
	const AttributeTraining training = PlanEvenTraining(info, _selectAttriType);
	const std::string question = Text("Attribute_AskAll", training.steps.size()) + "\n\n" + GetPriceList(info, training.items);
	// The answer comes later, so the lambda keeps its own copy of the steps and checks that the
	// popup still exists and that no other upgrade has started meanwhile.
	const auto train = [self = Ref(this), steps = training.steps] {
		if (self && !self->_upgrade.IsRunning())
			self->_upgrade.Start(self->Train(steps));
	};
	AskConfirm(Text("Attribute_TrainAll"), question, train);
}

// Takes the steps by value because the coroutine goes on after its caller has returned; a
// reference could dangle at the first co_await.
Task UIAttributeLevelUpPopup::Train(std::vector<const UnitAttributeStatRow*> steps)
{
	const auto block = CommonUIManager::Instance().HoldBlock(eBlockType::Wait);
	for (const UnitAttributeStatRow* step : steps)
	{
		const Reply reply = co_await Send_ReqUnitAttrStatLv(
			static_cast<int>(step->AttributeType), static_cast<int>(step->GreatHallOptSlot), step->OptLevel);
		// Stops at the first failure but still reaches Renewal, so the steps already bought are
		// shown. If the third of five fails, two remain and no toast appears.
		if (!reply)
			break;
		// Compares pointers, so the toast comes once, after the reply to the final step.
		if (step == steps.back())
			ShowToast(Text("OnAck_GreatHallSlotLevelUp"));
	}
	Renewal();
}
