/*
 * Edits the run's settings directly in the shared `AutoBattleData`, while the count stays in the
 * popup until StartRun. InitComponent resets that data, the click handlers change it, and
 * SetAutoBattleData redraws the numbers and buttons after a change. OnClick_Start checks tickets,
 * plan and waiting units before StartRun writes the count and sends the start. A failed start puts
 * the earlier data back.
 */
#include "game/ui/autobattle/UIAutoBattleDetailPopup.h"

#include "game/base/FSaveData.h"
#include "game/base/Formats.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/Goods.h"
#include "game/rules/Levels.h"
#include "game/rules/RepeatRules.h"
#include "game/rules/Stages.h"
#include "game/rules/Store.h"
#include "game/ui/autobattle/UIAutoBattleUnitSelectPopup.h"
#include "game/ui/shop/UIShopPopup.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UIItemListSlot.h"
#include "game/ui/team/BattleLaunch.h"

static constexpr int kFullTab = 0, kSemiTab = 1;
static constexpr int kLargeStep = 10;

static AutoBattleData& Run() { return GameInfo::Notes().AutoBattleData; }

void UIAutoBattleDetailPopup::OnAwake()
{
	kUnitFList->Connect([] { return Run().WaitUnitDataList.size(); },
		[this](UICharListSlot& row, int index) {
			// A null entry is an unused waiting place. It gets an empty row, which opens the unit
			// selection on a click just like a filled one.
			if (const UnitRef& unit = Run().WaitUnitDataList[static_cast<size_t>(index)])
				row.UpdateSlot_UnitData(index, unit);
			else
				row.UpdateNoneSlot(index, true);
			row.SetCallBack([this](UICharListSlot&) { OnCallback_ClickUnit(); });
		});
	kTicketUseToggle->EventCallBack = [this](int index, SelectEvent cause) {
		if (cause != SelectEvent::Enable)
		{
			Run().IsUseTicket = index == FToggle::ON;
			// Zero steps leave the choice to StepRunCount: the limit depends on ticket use, so the
			// count has to be fitted to the new one.
			SetCount(0);
		}
		return true;
	};
}

void UIAutoBattleDetailPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	Run().Reset();
	// Starts at the smallest run, a single battle at the chosen multiple. The next line relies on
	// this value to see whether the tickets suffice.
	_autoBattleCount = _plan->multiple;
	kTicketUseToggle->SetToggle(CountTickets(info, eTICKETTYPE::AUTO_BATTLE) >= _autoBattleCount);
	const int mode =
		info.Settings.GetValueToInteger(eSAVETYPE::REPEATED_BATTLE_AUTO_MODE, static_cast<int>(eBattleAutoType::FULL));
	// Any stored value other than SEMI selects the full tab.
	kAutoModeToggle->SetTab(mode == static_cast<int>(eBattleAutoType::SEMI) ? kSemiTab : kFullTab);
	kUnitFList->RefreshAllItem();
}

void UIAutoBattleDetailPopup::Renewal()
{
	const float bonus = GetAutoBattleOptionValue(GameInfo::Instance(), eAccountOptionType::AOUp_Stage_UnitExp);
	// The option is a fraction: 0.15 is shown as 15. Rounding keeps a float slightly below a whole
	// percent from losing one.
	kEffectDescLabel->SetText(Text("AUTO_BATTLE_DESCRIPTION", std::lround(bonus * 100)));
	kUnitFList->RefreshNotMoveAllItem();
	SetAutoBattleData();
}

void UIAutoBattleDetailPopup::ReEnable()
{
	// Refreshes without InitComponent, which would reset the choices made so far.
	FComponent::ReEnable();
	Renewal();
}

int UIAutoBattleDetailPopup::Limit() const { return GetRunCountLimit(GameInfo::Instance(), _plan->multiple, Run().IsUseTicket); }

void UIAutoBattleDetailPopup::SetCount(int steps)
{
	_autoBattleCount = StepRunCount(_autoBattleCount, steps, _plan->multiple, Limit());
	SetAutoBattleData();
}

void UIAutoBattleDetailPopup::SetAutoBattleData()
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow& stage = *_plan->Row();
	const int multiple = _plan->multiple, cost = GetStageCost(info, stage);
	kMaxLVCheckSpr->SetActive(Run().IsStopMaxLV);
	kTicketUseEff->SetActive(Run().IsUseTicket);
	ShowAPItem();
	kRemainAutoBattleCountLabel->SetText(
		Format("{0}/{1}", CountTickets(info, eTICKETTYPE::AUTO_BATTLE), GetMaxTicket(info, eTICKETTYPE::AUTO_BATTLE)));
	kRemainCountPlusBtn->SetActive(!HasMonthlyPass(info) && HasProducts(info, eStoreSubType::Shop_Monthly));
	kAutoBattleCountLabel->SetText(ToCount(_autoBattleCount));
	kTotalCostGoodsUnit->InitTicketUseUnit(static_cast<int>(stage.CostTicket), cost * _autoBattleCount);
	kCostGoodsUnit->InitTicketUnit(static_cast<int>(stage.CostTicket), cost * multiple, true);

	// Such a stage is limited by the passes held for it instead of by Limit().
	const bool needsPasses = Run().IsUseTicket && stage.CostTicket != eTICKETTYPE::AP; // which no item refills
	const int64_t limit = needsPasses ? CountTickets(info, stage.CostTicket) : Limit();
	const auto showStep = [&](Button& button, int steps) {
		SetButtonText(button, ToCount(steps * multiple, true));
		// Both plus buttons need room for just one more multiple, and both minus buttons need more
		// than one. With a multiple of 3 and a limit of 10, a count of 6 enables plus, since 9
		// fits; at 9 it is disabled, since 12 does not. At 3 minus is disabled. The large buttons
		// may thus offer more than fits, and SetCount passes the bounds on to StepRunCount.
		button.SetEnabled(steps > 0 ? _autoBattleCount + multiple <= limit : _autoBattleCount > multiple);
	};
	showStep(*kAutoBattlePlusBtn, 1);
	showStep(*kAutoBattlePlusMultBtn, kLargeStep);
	showStep(*kAutoBattleMinusBtn, -1);
	showStep(*kAutoBattleMinusMultBtn, -kLargeStep);
}

void UIAutoBattleDetailPopup::ShowAPItem()
{
	const GameInfo& info = GameInfo::Instance();
	// Stages that cost another ticket get no item, which hides the whole block and skips the rest.
	const ItemTbLRow* item = _plan->Row()->CostTicket == eTICKETTYPE::AP ? FindAPItem(info) : nullptr;
	kAPRoot->SetActive(item != nullptr);
	if (!item)
		return;
	for (Object* part : { kAPCheckSpr, kAPItemUseLabel, kAPEffectObj })
		part->SetActive(Run().IsUseAPItem);
	kAPItemNoneUseLabel->SetActive(!Run().IsUseAPItem);
	const auto held = static_cast<int>(GetHaveCount(info, eREWARDTYPE::ITEM, item->ID));
	kAPItemListSlot->UpdateSlot(0, eREWARDTYPE::ITEM, item->ID, held);
	kAPItemListSlot->SetCounter(false);
	kAPItemListSlot->SetCallBack([this](UIItemListSlot&) { OnClick_APCheck(); });
	kAPItemListSlot->SetPressCallBack([](UIItemListSlot& slot) { slot.OpenItemInfoPopup(); });
	kRemainAPLabel->SetText(Text("HaveCnt", held));
}

void UIAutoBattleDetailPopup::OnClick_MaxLVCheck()
{
	Run().IsStopMaxLV = !Run().IsStopMaxLV;
	SetAutoBattleData();
}

void UIAutoBattleDetailPopup::OnClick_APCheck()
{
	Run().IsUseAPItem = !Run().IsUseAPItem;
	SetAutoBattleData();
}

void UIAutoBattleDetailPopup::OnClick_MonthlyShopBtn()
{
	Manager().ShowUI<UIShopPopup>([](UIShopPopup& shop) { shop.SetData(eStoreSubType::Shop_Monthly); });
}

void UIAutoBattleDetailPopup::OnCallback_ClickUnit()
{
	// Holds a Ref and tests it, because this popup may be gone by the time the other one closes.
	const auto closed = [self = Ref<UIAutoBattleDetailPopup>(this)] {
		if (!self)
			return;
		// A long press there leads to the unit screen, where units are used up.
		const GameInfo& info = GameInfo::Instance();
		CheckEnableAllyUnit(info, *self->_plan);
		// Looks each unit up again by its UID, so one that no longer exists becomes an empty place
		// before the rows are redrawn.
		for (UnitRef& waiting : Run().WaitUnitDataList)
			waiting = waiting ? info.GetUnitData(waiting->UnitUID) : nullptr;
		self->Renewal();
	};
	Manager().ShowUI<UIAutoBattleUnitSelectPopup>(
		[plan = _plan, closed](UIAutoBattleUnitSelectPopup& popup) { popup.SetData(plan, closed); });
}

void UIAutoBattleDetailPopup::OnClick_Start()
{
	const GameInfo& info = GameInfo::Instance();
	if (Run().IsUseTicket && !IsCheckTicket(info, eTICKETTYPE::AUTO_BATTLE, _autoBattleCount, true))
		return;
	const eBattleStartCheckType result = StartTypeChecker(info, *_plan);
	// Checked again at the start, since a unit may have been chosen under other conditions. The
	// first one that may not be fielded stops the start.
	for (const UnitRef& waiting : Run().WaitUnitDataList)
		if (waiting && !MayField(info, *_plan, *waiting, true))
			return;
	// May run later, after the player has confirmed. By then the popup can be closed or a start
	// under way, so both are tested again to prevent a second run.
	const auto start = [self = Ref<UIAutoBattleDetailPopup>(this)] {
		if (self && !self->_start.IsRunning() && !Run().RunAutoBattle)
			self->_start.Start(self->StartRun());
	};
	if (!ConfirmStart(result, start))
		StageStartFailed(info, *_plan, result);
}

Task UIAutoBattleDetailPopup::StartRun()
{
	const GameInfo& info = GameInfo::Instance();
	// A full copy, taken before the count and StartBattle change anything, so that a refused start
	// can be undone completely.
	const AutoBattleData before = Run();
	BattlePlan plan = *_plan;
	// Read before the await, while the tab still shows what the player chose. It is saved only if
	// the start succeeds.
	const eBattleAutoType mode = kAutoModeToggle->kSelectTab == kSemiTab ? eBattleAutoType::SEMI : eBattleAutoType::FULL;
	Run().AutoBattleCount = _autoBattleCount;
	Run().StartBattle(info, plan.maxCount, plan.deck);
	TaskOf<bool> start = SendBattleStart(std::move(plan), Run().IsUseTicket);
	const bool hasStarted = co_await start;
	if (hasStarted)
		info.Settings.SetValue(eSAVETYPE::REPEATED_BATTLE_AUTO_MODE, static_cast<int>(mode));
	else
		Run() = before; // or the next ordinary battle would count as a run
}
