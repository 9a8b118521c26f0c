/*
 * Draws the roads of weekday research and buys steps on them. A road unit lays out one button for
 * each level and passes taps on through its callback; the detail unit looks up the selected level,
 * prices the whole way to it and sends the requests. Init must come before Refresh, because
 * Refresh reads the weekday and road stored there. The reached level is read anew from GameInfo on
 * each redraw, not kept in the widgets.
 */
#include "game/ui/research/DispositionUnits.h"

#include "game/requests/UnitRequests.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/ResearchPlans.h"
#include "game/rules/UnitStats.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/UIEffects.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/OptionRows.h"
#include "game/ui/common/widgets/ReadyButton.h"

void UIDispositionStepUnit::UpdateSlot(int level, int reached, bool isSelect, std::function<void()> callback)
{
	_callback = std::move(callback);
	kLevelLabel->SetText(std::to_string(level));
	kCompSpr->SetActive(reached >= level);
	kRoadCompSpr->SetActive(reached >= level);
	// Exactly one step can be the next: with 3 reached it is step 4, while steps 1 to 3 show as
	// complete.
	kNextSpr->SetActive(level == reached + 1);
	// The selection tween starts only if the mark was off, so redrawing a step that is already
	// selected does not replay it.
	if (!isSelect)
		kSelSpr->SetActive(false);
	else if (!kSelSpr->IsActive())
		TweenerPlay(*kSelSpr);
}

Task UIDispositionStepUnit::PlayLVUpEffect()
{
	// The mark goes off first and comes back after the flash, together with the completion sprite.
	kSelSpr->SetActive(false);
	TweenerPlay(*kRoadCompSpr);
	kEffect->Play();
	co_await Seconds(0.5f);
	kSelSpr->SetActive(true);
	kCompSpr->SetActive(true);
	co_await Seconds(0.2f); // whoever goes on quickly taps once a second
}

void UIDispositionRoadUnit::Init(eUnitDispositionType type, eDispositionOptSlot optType, Callback btnCallback)
{
	_type = type;
	_optType = optType;
	_btnCallback = std::move(btnCallback);
}

void UIDispositionRoadUnit::Refresh(int selLevel)
{
	const GameInfo& info = GameInfo::Instance();
	const int reached = info.GetDispLevel(_type, _optType);
	GrowRows(kBtnObjArr, static_cast<size_t>(GetRoadLength(info, _type, _optType)), [&](UIDispositionStepUnit& step, size_t i) {
		// Rows count from 0 and levels from 1. With the default spacing of 112, level 1 sits at
		// 112 and level 3 at 336.
		const int level = static_cast<int>(i) + 1;
		step.Owner().SetLocalPosition(Vec3(GetRoadBtnPosX(level), 0, 0));
		step.UpdateSlot(level, reached, level == selLevel, [this, level] { Notify(_btnCallback, _optType, level); });
	});
}

Task UIDispositionRoadUnit::PlayLVUpEffect(int level)
{
	// Level 0 or -1 wraps round to a huge unsigned number, so this one comparison rejects levels
	// that are too low as well as too high.
	if (const size_t place = static_cast<size_t>(level) - 1; place < kBtnObjArr.size())
		co_await kBtnObjArr[place]->PlayLVUpEffect();
}

void UIDispositionTotalUnit::SetUnit(eUnitDispositionType type, eDispositionOptSlot optType)
{
	const GameInfo& info = GameInfo::Instance();
	const std::vector<ArtifactOptData> options = GetDispositionAllStats(info, static_cast<int>(type), static_cast<int>(optType));
	kLevelLabel->SetText(Text("Lv", info.GetDispLevel(type, optType)));
	ShowOptions(kStatList, options);
	kNoneObj->SetActive(options.empty());
}

void UIDispositionDetailUnit::SetUnit(
	eUnitDispositionType type, eDispositionOptSlot optType, int selLevel, std::function<void(int)> levelUpCallBack)
{
	const GameInfo& info = GameInfo::Instance();
	const int level = info.GetDispLevel(type, optType);
	_levelUpCallBack = std::move(levelUpCallBack);
	// The row stays null if the table has no such level, as with -1; the way is then empty.
	_tableData = info.GameTable->FindUnitDispositionStat([&](const UnitDispositionStatRow& row) {
		return row.Disposition == type && row.DispositionSlot == optType && row.SlotLevel == selLevel;
	});
	const auto way = _tableData ? GetWayTo(info, *_tableData) : std::vector<const UnitDispositionStatRow*>();
	_wayCost = GetWayCost(info, way);

	const std::string road = GetDispositionOptTypeName(info, optType);
	// With level 3 reached, selecting 6 names the way from 4 to 6, while selecting 4 uses the text
	// for a single step.
	kNameLabel->SetText(selLevel > level + 1 ? Text("Disposition_UpgradeWay", road, level + 1, selLevel)
											 : Text("Disposition_UpgradeDetailDesc", road, selLevel));
	kOptSlotSpr->SetSprite(GetDispositionOptTypeSprName(optType));
	ShowOptions(kApplyEffectList, GetDispositionStats(way));

	const bool isForSale = _wayCost.has_value();
	kMaxUpLabel->SetActive(level >= selLevel);
	kMaterialObj->SetActive(isForSale);
	::SetActive(kUpgradeBtn, isForSale);
	// Everything below dereferences _wayCost, so a way without a price must leave here, with its
	// button already hidden.
	if (!isForSale)
		return;
	ShowReady(*kUpgradeBtn, IsCheckReqItem(info, *_wayCost, 1, false));
	const std::array<ItemNeed, 4> needs = GetItemNeeds(*_wayCost);
	FillRows(kMaterialItemList, needs.size(), [&needs](UIItemListSlot& slot, size_t i) {
		// There are four needs in a fixed array; those with no item id hide their slot.
		slot.SetActive(needs[i].id > 0);
		slot.UpdateSlot_NeedCount(needs[i].id, needs[i].count);
	});
	kPriceUnit->UpdateSlot(eREWARDTYPE::GOODS, static_cast<int>(_wayCost->CostType), _wayCost->CostValue);
}

// Relies on SetUnit having found a row and a price, which holds while the button is shown.
Task UIDispositionDetailUnit::OnClick_LevelUp()
{
	const GameInfo& info = GameInfo::Instance();
	if (!IsCheckReqItem(info, *_wayCost, 1, true))
		co_return;
	// Held as a local of the coroutine, so the block lasts across all requests and ends on every
	// way out.
	const auto block = CommonUIManager::Instance().HoldBlock();
	// Weekday, road and last level are copied before the first co_await, so a later SetUnit cannot
	// redirect the remaining steps.
	const eUnitDispositionType type = _tableData->Disposition;
	const eDispositionOptSlot road = _tableData->DispositionSlot;
	// With level 3 reached and 6 selected, this sends 4, 5 and 6 in turn and reports 3 steps to
	// the callback.
	const int first = info.GetDispLevel(type, road) + 1, last = _tableData->SlotLevel;
	for (int step = first; step <= last; step++)
	{
		const Reply reply = co_await Send_ReqUnitDispoStatLv(static_cast<int>(type), static_cast<int>(road), step);
		if (!reply)
			co_return;
	}
	Notify(_levelUpCallBack, last - first + 1);
}
