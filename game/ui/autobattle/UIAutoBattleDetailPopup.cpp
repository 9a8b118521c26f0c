#include "game/ui/autobattle/UIAutoBattleDetailPopup.h"

#include "engine/widget/UIKit.h"
#include "game/base/FSaveData.h"
#include "game/base/Formats.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/BattleStart.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Growth.h"
#include "game/rules/Levels.h"
#include "game/rules/Names.h"
#include "game/rules/RepeatRules.h"
#include "game/rules/Stages.h"
#include "game/rules/Store.h"
#include "game/ui/autobattle/RunSteps.h"
#include "game/ui/autobattle/TeamBeforeRun.h"
#include "game/ui/autobattle/UIAutoBattleUnitSelectPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/shop/UIShopPopup.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UIItemListSlot.h"
#include "game/ui/team/BattleLaunch.h"

static constexpr int kFullTab = 0, kSemiTab = 1;
static constexpr int kLargeStep = 10;

static constexpr std::string_view kSavesSlips = "RepeatSavesSlips";

static AutoBattleData& Run() { return GameInfo::Notes().AutoBattleData; }

/// Who waits, and one free place for the next: twenty empty ones would fill the window.
static std::vector<UnitRef> ListBench()
{
	const auto& places = Run().WaitUnitDataList;
	std::vector<UnitRef> bench;
	std::ranges::copy_if(places, std::back_inserter(bench), [](const UnitRef& unit) { return unit != nullptr; });
	if (bench.size() < places.size())
		bench.push_back(nullptr);
	return bench;
}

bool UIAutoBattleDetailPopup::SavesSlips(const GameInfo& info) { return info.Settings.Store().GetInt(kSavesSlips, 0) != 0; }

void UIAutoBattleDetailPopup::OnAwake()
{
	kUnitFList->Connect([] { return ListBench().size(); },
		[this](UICharListSlot& row, int index) {
			if (const UnitRef unit = ListBench()[static_cast<size_t>(index)])
				row.UpdateSlot_UnitData(index, unit);
			else
				row.UpdateNoneSlot(index, true);
			row.SetCallBack([this](UICharListSlot&) { OnCallback_ClickUnit(); });
		});
	kTicketUseToggle->EventCallBack = [this](int index, SelectEvent cause) {
		if (cause != SelectEvent::Enable)
		{
			Run().IsUseTicket = index == FToggle::ON;
			SetCount(0);
		}
		if (cause == SelectEvent::Click)
			GameInfo::Instance().Settings.Store().SetInt(kSavesSlips, index != FToggle::ON);
		return true;
	};
	kAutoModeToggle->EventCallBack = [this](int, SelectEvent cause) {
		if (cause == SelectEvent::Click)
			Renewal();
		return true;
	};
}

void UIAutoBattleDetailPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	Run().Reset();
	SaveWaitList(info, *_plan, RecallWaitList(info, *_plan));
	_autoBattleCount = _plan->multiple;
	kTicketUseToggle->SetToggle(!SavesSlips(info) && CountTickets(info, eTICKETTYPE::AUTO_BATTLE) >= _autoBattleCount);
	const int mode =
		info.Settings.GetValueToInteger(eSAVETYPE::REPEATED_BATTLE_AUTO_MODE, static_cast<int>(eBattleAutoType::FULL));
	kAutoModeToggle->SetTab(mode == static_cast<int>(eBattleAutoType::SEMI) ? kSemiTab : kFullTab);
	kUnitFList->RefreshAllItem();
}

std::string UIAutoBattleDetailPopup::DescribeSlips(const GameInfo& info)
{
	const float bonus = GetAutoBattleOptionValue(info, eAccountOptionType::AOUp_Stage_UnitExp);
	return Text("AUTO_BATTLE_DESCRIPTION", std::lround(bonus * 100));
}

void UIAutoBattleDetailPopup::Renewal()
{
	kUnitFList->RefreshNotMoveAllItem();
	const std::string warning = WhyNobodyLearns(), hint = warning.empty() ? WhoLearnsFasterByItems() : "";
	kNobodyLearnsObj->SetActive(!warning.empty() || !hint.empty());
	kNobodyLearnsLabel->SetText(warning + hint);
	kNobodyLearnsLabel->SetColor(GetWorld().Get<UIKit>().ThemeColor(warning.empty() ? "text" : "bad"));
	SetCount(0); // energy may have been spent or won since
}

std::string UIAutoBattleDetailPopup::WhyNobodyLearns() const
{
	const GameInfo& info = GameInfo::Instance();
	if (IsDoneAtOnce(info, *_plan->Row(), Mode()) && !IsUnitExpLost(info, LetOthersLearn(info, *_plan), Run()))
		return "";
	if (!IsUnitExpLost(info, *_plan, Run()))
	{
		const UnitRef waiting = FindTooWeakOnBench(info, *_plan, Run());
		return waiting ? Text("Repeat_StaysOnBench", Text(waiting->TableData->Name)) : "";
	}
	const bool canBenchGrow = std::ranges::any_of(Run().WaitUnitDataList,
		[&info](const UnitRef& unit) { return unit && unit->Level < GetUnitLevelCap(info, unit->Grade); });
	return Text(canBenchGrow ? "Repeat_BenchTooWeak" : "Repeat_NobodyLearns");
}

/// Energy is dear for levels that the bag would give at one tap.
std::string UIAutoBattleDetailPopup::WhoLearnsFasterByItems() const
{
	constexpr int kManyLevels = 10;
	const GameInfo& info = GameInfo::Instance();
	std::vector<const UnitData*> team = GetDeckUnits(info, _plan->deck);
	std::ranges::stable_sort(team, {}, &UnitData::Level); // who needs it most
	for (const UnitData* unit : team)
		if (const int level = GetLevelFromItems(info, info.GetUnitData(unit->UnitUID)); level >= unit->Level + kManyLevels)
			return Text("Repeat_BagIsFaster", Text(unit->TableData->Name), level);
	return {};
}

void UIAutoBattleDetailPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

int UIAutoBattleDetailPopup::Limit() const { return GetRunCountLimit(GameInfo::Instance(), *_plan->Row(), _plan->multiple); }

void UIAutoBattleDetailPopup::SetCount(int steps)
{
	_autoBattleCount = StepRunCount(_autoBattleCount, steps, _plan->multiple, Limit());
	SetAutoBattleData();
}

void UIAutoBattleDetailPopup::SetAutoBattleData()
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow& stage = *_plan->Row();
	const int multiple = _plan->multiple, cost = GetStageCost(info, stage), limit = Limit();
	kPaceLabel->SetText(Text(IsDoneAtOnce(info, stage, Mode()) ? "Repeat_AtOnce" : "Repeat_AtOnce_How"));
	kMaxLVCheckSpr->SetActive(Run().IsStopMaxLV);
	kTicketUseEff->SetActive(Run().IsUseTicket);
	const auto slips = static_cast<int>(CountTickets(info, eTICKETTYPE::AUTO_BATTLE)) / multiple * multiple;
	const bool runOut = Run().IsUseTicket && slips < _autoBattleCount;
	kEffectDescLabel->SetText(DescribeSlips(info) +
		(runOut ? "\n" + Text(multiple > 1 ? "Repeat_SlipsLastBundled" : "Repeat_SlipsLast", slips, multiple) : ""));
	ShowAPItem();
	kRemainAutoBattleCountLabel->SetText(
		Format("{0}/{1}", CountTickets(info, eTICKETTYPE::AUTO_BATTLE), GetMaxTicket(info, eTICKETTYPE::AUTO_BATTLE)));
	kRemainCountPlusBtn->SetActive(!HasMonthlyPass(info) && HasProducts(info, eStoreSubType::Shop_Monthly));
	kAutoBattleCountLabel->SetText(ToCount(_autoBattleCount));
	const bool isRefilled = stage.CostTicket == eTICKETTYPE::AP && Run().IsUseAPItem && _autoBattleCount <= limit;
	kCostGoodsUnit->InitTicketUnit(static_cast<int>(stage.CostTicket), cost * _autoBattleCount, !isRefilled);
	const int64_t left = CountTickets(info, stage.CostTicket) - static_cast<int64_t>(cost) * _autoBattleCount;
	ShowText(kCostLeftLabel, left < 0 ? "" : Text("Repeat_Left", GetTicketName(info, stage.CostTicket), ToCount(left)));

	const auto showStep = [&](Button& button, int steps) {
		SetButtonText(button, ToCount(steps * multiple, true));
		button.SetEnabled(steps > 0 ? _autoBattleCount + multiple <= limit : _autoBattleCount > multiple);
	};
	showStep(*kAutoBattlePlusBtn, 1);
	showStep(*kAutoBattlePlusMultBtn, kLargeStep);
	showStep(*kAutoBattleMinusBtn, -1);
	showStep(*kAutoBattleMinusMultBtn, -kLargeStep);
}

eBattleAutoType UIAutoBattleDetailPopup::Mode() const
{
	return kAutoModeToggle->kSelectTab == kSemiTab ? eBattleAutoType::SEMI : eBattleAutoType::FULL;
}

void UIAutoBattleDetailPopup::ShowAPItem()
{
	const GameInfo& info = GameInfo::Instance();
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
	SetCount(0);
}

void UIAutoBattleDetailPopup::OnClick_MonthlyShopBtn()
{
	Manager().ShowUI<UIShopPopup>([](UIShopPopup& shop) { shop.SetData(eStoreSubType::Shop_Monthly); });
}

void UIAutoBattleDetailPopup::OnCallback_ClickUnit()
{
	const auto closed = [self = Ref<UIAutoBattleDetailPopup>(this)] {
		if (!self)
			return;
		// A long press there leads to the unit screen, where units are used up.
		const GameInfo& info = GameInfo::Instance();
		CheckEnableAllyUnit(info, *self->_plan);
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
	if (Run().IsUseTicket && !IsCheckTicket(info, eTICKETTYPE::AUTO_BATTLE, _plan->multiple, true))
		return;
	eBattleStartCheckType result = StartTypeChecker(info, *_plan);
	if (result == eBattleStartCheckType::Fail_NeedTicket && _autoBattleCount <= Limit()) // AP items pay for the first battle, too
		result = CheckBonusDay(info, *_plan->Row());
	for (const UnitRef& waiting : Run().WaitUnitDataList)
		if (waiting && !MayField(info, *_plan, *waiting, true))
			return;
	const auto start = [self = Ref<UIAutoBattleDetailPopup>(this)] {
		if (self && !self->_start.IsRunning() && !Run().RunAutoBattle)
			self->_start.Start(self->StartRun());
	};
	if (!ConfirmStart(*_plan, result, start))
		StageStartFailed(info, *_plan, result);
}

Task UIAutoBattleDetailPopup::StartRun()
{
	const GameInfo& info = GameInfo::Instance();
	const AutoBattleData before = Run();
	BattlePlan plan = *_plan;
	TaskOf<std::shared_ptr<void>> story = PlayOpeningStory(plan);
	const std::shared_ptr<void> cover = co_await story;
	const eBattleAutoType mode = Mode();
	Run().AutoBattleCount = _autoBattleCount;
	RememberTeam(plan.deck);
	RememberSharedTeams(plan);
	RememberBattle(GameInfo::Notes(), plan); // who steps in depends on the lesson
	Run().StartBattle(info, plan.maxCount, plan.deck);
	TaskOf<bool> payment = PayAPItems();
	bool hasStarted = co_await payment;
	if (hasStarted)
	{
		TaskOf<bool> start = IsDoneAtOnce(info, *plan.Row(), mode) ? FinishAtOnce(std::move(plan))
																   : SendBattleStart(std::move(plan), Run().IsUseTicket);
		hasStarted = co_await start;
	}
	if (hasStarted)
		info.Settings.SetValue(eSAVETYPE::REPEATED_BATTLE_AUTO_MODE, static_cast<int>(mode));
	else
		Run() = before; // or the next ordinary battle would count as a run
}
