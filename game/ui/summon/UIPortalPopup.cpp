/*
 * Runs the gacha screen: it lists the open portals, shows the chosen one and hands out pity
 * rewards. InitComponent reads the list, and Renewal drops closed portals from it, settles
 * _selectData and redraws everything from that. Choosing a portal, coming back to the screen,
 * confirming rate-up units and the closing of a portal all lead to Renewal. OnFrame checks about
 * once a second whether a portal has closed. Handlers that open popups or send requests pass on
 * the portal or item they were started for, as the selection may change meanwhile.
 */
#include "game/ui/summon/UIPortalPopup.h"

#include "engine/core/Settings.h"
#include "game/base/FSaveData.h"
#include "game/requests/PortalRequests.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Portal.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/UnLock.h"
#include "game/screens/Bars.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/rewards/UIRewardSelectPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/result/ResultSlots.h"
#include "game/ui/shop/Shopping.h"
#include "game/ui/summon/GachaPlays.h"
#include "game/ui/summon/PortalInfoPopups.h"

void UIPortalListSlot::UpdateSlot(const PortalData& data, bool isSelect, std::function<void()> callBack)
{
	// Rows are filled again on each refresh, so the callback is replaced along with the pictures.
	_callBack = std::move(callBack);
	kSelectObj->SetActive(isSelect);
	kUnSelectObj->SetActive(!isSelect);
	kBannerSpr->SetSprite(data.ClientTableData->SummonTabImg);
	kBannerLabel->SetText(Text(data.ClientTableData->SummonTabName));
	// An empty text means that there is no time to count down, so the row carries no mark.
	kRemainTimeMark->SetActive(!GetRemainTime_TableID(GameInfo::Instance(), data.TableData->CkTimeID).empty());
	kNoticeObj->SetActive(IsPityRewardDue(GameInfo::Instance(), *data.TableData));
}

// The item's count in the player's stock is the progress, and Value1 is what a full gauge takes.
// With 150 needed, 149 is not full and 150 is. The reward's icon hides its counter.
bool UIPityGaugeUnit::UpdateUnit(
	const ItemTbLRow& item, const std::string& desc, const RewardData& shown, std::function<void()> take)
{
	const int64_t count = GetHaveCount(GameInfo::Instance(), eREWARDTYPE::ITEM, item.ID);
	const bool isFull = count >= item.Value1;
	kPityDescLabel->SetText(desc);
	ShowProgress(*kGaugeUnit, count, item.Value1);
	kGaugeEffectObj->SetActive(isFull);
	kPitySlot->UpdateSlot_RewardData(0, shown);
	kPitySlot->SetCounter(false);
	if (isFull)
		kPitySlot->SetCallBack([take = std::move(take)](UIItemListSlot&) { take(); });
	return isFull;
}

// What is shown ------------------------------------------------------------------------------------------------------

/// The gate that the player has chosen last.
static std::string ChosenKey(const GameInfo& info) { return "ChosenPortal." + std::to_string(info.UserData.UUID); }

void UIPortalPopup::OnAwake()
{
	// Both callbacks read the members at each refresh, so changing _portalDataList or _selectData
	// needs only a refresh, not a new Connect.
	kPortalSlotList->Connect([this] { return _portalDataList.size(); },
		[this](UIPortalListSlot& row, int index) {
			const PortalRef& portal = _portalDataList[static_cast<size_t>(index)];
			// Catches the ID and not the index, because the list shrinks when a portal closes.
			row.UpdateSlot(*portal, portal == _selectData, [this, id = portal->PortalID] { Select(id); });
		});
}

void UIPortalPopup::InitComponent()
{
	// The one place where portals enter the list; Renewal only takes them out.
	_portalDataList = GetOpenPortals(GameInfo::Instance());
	kPortalSlotList->RefreshAllItem();
}

void UIPortalPopup::ReEnable()
{
	FComponent::ReEnable();
	_look.Start(HoldBackTaps(*kTapShield)); // the result's Close button stands in the same place
	Renewal();
}

void UIPortalPopup::Renewal()
{
	// Closed portals must go before the search below, or one of them could be selected again.
	std::erase_if(
		_portalDataList, [](const PortalRef& portal) { return !IsPortalOpen(GameInfo::Instance(), *portal->TableData); });
	auto wanted = std::ranges::find(_portalDataList, _selectPortalId, &PortalData::PortalID);
	if (wanted == _portalDataList.end()) // or his letters would go into another gate than the last time
	{
		const GameInfo& info = GameInfo::Instance();
		// The default of -1 is also what InitData puts into _selectPortalId for "no wish", so a
		// player without a saved choice falls through to the first portal.
		wanted = std::ranges::find(_portalDataList, info.Settings.Store().GetInt(ChosenKey(info), -1), &PortalData::PortalID);
	}
	// Order of preference: the portal asked for, the player's saved choice, the first open one,
	// and null when the list is empty. All the code below the early return relies on it not being
	// null.
	_selectData = wanted != _portalDataList.end() ? *wanted : _portalDataList.empty() ? nullptr : _portalDataList.front();
	// The rows compare themselves with _selectData, so they are refreshed only after it is
	// settled.
	kPortalSlotList->RefreshNotMoveAllItem();
	kPortalObj->SetActive(_selectData != nullptr);
	kNoPortalObj->SetActive(!_selectData);
	if (!_selectData)
		return;

	TopBarUnit()->ChangeTab(_selectData->PortalID, 0);
	ShowPortal(*_selectData);
	ShowRemainTime();
	ShowSecondPity(*_selectData);
	const bool isRewardDue = ShowPity(*_selectData);
	// Comes after the pick-up lines and both gauges have been filled or hidden, since these change
	// what the table has to lay out.
	kInfoTable->Reposition();
	const int few = CountSmallSummon(GameInfo::Instance(), *_selectData);
	kPortalButtonUnit.at(0)->UpdateSlot(_selectData, SUMMON_MIN);
	kPortalButtonUnit.at(1)->UpdateSlot(_selectData, SUMMON_MAX);
	kPortalButtonUnit.at(2)->UpdateSlot(_selectData, few);
	// Has to follow UpdateSlot, which switches the button on again whenever it finds a cost.
	if (few == SUMMON_MIN) // which the first button offers
		kPortalButtonUnit.at(2)->SetActive(false);
	// A full first gauge puts the reward button in place of the summon buttons, so the reward is
	// taken before the next draw. The second gauge has no say in this.
	kPortalButtonObj->SetActive(!isRewardDue);
	kRewardButtonObj->SetActive(isRewardDue);
}

void UIPortalPopup::ShowPortal(const PortalData& portal)
{
	const ClientPortalSummonRow& look = *portal.ClientTableData;
	ShowTexture(kCharTexture, look.SummonBGImg2.Str() + ".png");
	ShowTexture(kBGTexture, look.SummonBGImg1.Str() + ".png");
	kNameFrameSpr->SetSprite(look.NamefrmSpr);
	kPortalNameLabel->SetText(Text(look.SummonName));
	kPortalDescLabel->SetText(Text(look.SummonDesc));
	const int mileage = portal.TableData->FixRewardValue;
	ShowText(kMileageLabel, mileage > 0 && !IsTutorial(GameInfo::Instance()) ? Text("Portal_Summon_MileageDesc", mileage) : "");

	const std::vector<const UnitRow*>& pickUps = portal.PickUpUnitList;
	// Other types ask for 0 lines, even when they have pick-ups; a premium portal shows its own in
	// the slots below.
	FillRows(kPickUpLineList, look.SummonType == ePortalSummonType::PICKUP ? pickUps.size() : 0,
		[&](UIPickUpLineUnit& line, size_t i) { line.UpdateSlot(*pickUps[i]); });
	kPremiumObj->SetActive(look.SummonType == ePortalSummonType::PREMIUM);
	// Places beyond the chosen units get null and appear empty, but a tap on them opens the choice
	// too. With two units chosen, places 0 and 1 are filled. The rate of 0 hides the rate label.
	for (size_t i = 0; i < kPremiumSlotArr.size(); i++)
		kPremiumSlotArr[i]->SetSlot(i < pickUps.size() ? pickUps[i] : nullptr, 0, [this] { OpenRateUpSelect(); });
}

// A portal without a gauge gives false, which keeps the summon buttons on show.
bool UIPortalPopup::ShowPity(const PortalData& portal)
{
	const GameInfo& info = GameInfo::Instance();
	const ItemTbLRow* gauge = FindPityGauge(info, portal);
	kPityUnit->SetActive(gauge != nullptr);
	if (!gauge)
		return false;
	const bool bringsOne = portal.ClientTableData->SummonType == ePortalSummonType::PICKUP;
	// A PICKUP gauge shows the unit that it brings; the others show the gauge item itself.
	const RewardData shown =
		bringsOne ? RewardData(eREWARDTYPE::UNIT, gauge->Value2, 1) : RewardData(eREWARDTYPE::ITEM, gauge->ID, 1);
	return kPityUnit->UpdateUnit(*gauge, DescribePity(info, portal, *gauge), shown, [this] { OnClick_GetPickUpRwdBtn(); });
}

// Unlike the first gauge, this one does not depend on the summon type, only on whether PityItemID2
// is found in the item table. Its reward is an item, named by Value2.
void UIPortalPopup::ShowSecondPity(const PortalData& portal)
{
	const GameInfo& info = GameInfo::Instance();
	const ItemTbLRow* item = info.GameTable->FindItemTbL(portal.TableData->PityItemID2);
	kSecondPityUnit->SetActive(item != nullptr);
	if (item)
		kSecondPityUnit->UpdateUnit(*item, Text("Portal_PickupCommonDesc", GetRewardName(info, eREWARDTYPE::ITEM, item->Value2)),
			{ eREWARDTYPE::ITEM, item->Value2, 1 }, [this, id = item->ID] { TakePityReward(id); });
}

// Needs a selected portal; Renewal and OnFrame both return before this call when there is none.
void UIPortalPopup::ShowRemainTime()
{
	const int period = _selectData->TableData->CkTimeID;
	const std::string left = GetRemainTime_TableID(GameInfo::Instance(), period);
	kRemainTimeObj->SetActive(period > 0 && !left.empty());
	kRemainTimeLabel->SetText(left);
}

void UIPortalPopup::OnFrame()
{
	// Adds up frame times, so the checks below run about once a second and not on each frame.
	_sinceTick += GetWorld().RealFrameTime();
	if (_sinceTick < 1 || !_selectData)
		return;
	_sinceTick = 0;
	const GameInfo& info = GameInfo::Instance();
	const auto isOpen = [&info](const PortalRef& portal) { return IsPortalOpen(info, *portal->TableData); };
	// As long as nothing has closed, only the time text changes, which spares a full redraw every
	// second.
	if (std::ranges::all_of(_portalDataList, isOpen))
		return ShowRemainTime();
	// Asked before Renewal, which moves _selectData to another portal. When some other portal
	// closes, the list is renewed without a message.
	if (!isOpen(_selectData))
		ShowToast(Text("Portal_Closed"));
	Renewal();
}

// What is tapped -----------------------------------------------------------------------------------------------------

void UIPortalPopup::Select(int portalId)
{
	// Also drops taps while an animation plays, so one change of portal finishes before the next
	// begins.
	if (portalId == _selectData->PortalID || IsPlayAnimtion())
		return;
	PlayAnimtion("TAP_PortalPopup");
	// Kept twice: the member decides for this visit, and the stored value, under a key with the
	// player's UUID, decides when no portal is asked for.
	_selectPortalId = portalId;
	const GameInfo& info = GameInfo::Instance();
	info.Settings.Store().SetInt(ChosenKey(info), portalId);
	Renewal();
}

void UIPortalPopup::OnClick_ProbInfoBtn()
{
	Manager().ShowUI<UIPortalRatePopup>([portal = _selectData](UIPortalRatePopup& popup) { popup.SetData(portal); });
}

void UIPortalPopup::OnClick_LogBtn() { Manager().ShowUI<UIPortalReportPopup>(); }

void UIPortalPopup::OnClick_StoreBtn()
{
	Manager().ShowUIWith(eScreen::MarketPopup, [](FComponent& market) {
		// The cast is to a reference, so a screen that does not implement TakesPreset would throw
		// std::bad_cast here.
		dynamic_cast<TakesPreset&>(market).SetPreset(static_cast<int>(eStoreSubType::Market_Mileage));
	});
}

void UIPortalPopup::OpenRateUpSelect()
{
	// The portal is caught by itself, so its pick-ups are brought up to date even if this screen
	// has gone; only the redraw needs the screen.
	const auto confirmed = [self = Ref(this), portal = _selectData] {
		portal->SetPickUpData(GameInfo::Instance());
		if (self)
			self->Renewal();
	};
	Manager().ShowUI<UIPortalRateUpSelectPopup>(
		[portal = _selectData, confirmed](UIPortalRateUpSelectPopup& popup) { popup.SetData(portal, confirmed); });
}

// Serves both gauges. The item is looked up and its count checked again at the tap, as the gauge
// on show may be older than the stock. Then the kind of reward decides whether a unit limit
// applies and whether the player has to choose first.
void UIPortalPopup::TakePityReward(int itemId)
{
	using enum ePortalPityRewardType;
	const GameInfo& info = GameInfo::Instance();
	const ItemTbLRow* item = info.GameTable->FindItemTbL(itemId);
	if (!item || !IsCheckItem(info, itemId, item->Value1, true))
		return;
	const auto kind = static_cast<ePortalPityRewardType>(item->TypeValue);
	// Only the kinds that bring a unit are held to the unit limit; with other kinds the check is
	// skipped.
	if ((kind == UNIT_GACHA || kind == UNIT_FIX || kind == UNIT_SELECT) && !IsCheckLimit(info, eREWARDTYPE::UNIT, 0, 0, true))
		return;
	// Only UNIT_SELECT needs an answer from the player. The other kinds send 0 as the selected ID.
	if (kind != UNIT_SELECT)
	{
		StartTask(SendPityTake(item, 0));
		return;
	}
	// The request waits for the choice, so the screen is tested again then. The row is caught as a
	// plain pointer and must still exist at that time.
	const auto chosen = [self = Ref(this), item](const RewardData& choice) {
		if (self)
			self->StartTask(self->SendPityTake(item, choice.Index));
	};
	Manager().ShowUI<UIRewardSelectPopup>(
		[id = _selectData->PortalID, chosen](UIRewardSelectPopup& popup) { popup.SetData_PortalID(id, chosen); });
}

Task UIPortalPopup::SendPityTake(const ItemTbLRow* item, int selectedId)
{
	std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock();
	const Reply reply = co_await Send_ReqPityRwdTake(item->ID, item->Value1, selectedId);
	// Released by hand as soon as the reply is in, because the coroutine goes on through the show
	// and the popup, and the block would otherwise last until its end.
	block.reset();
	if (!reply)
		co_return;
	co_await ItemPurchaseAsyncTask();
	constexpr float kAfterTheShow = 1.5f; // whoever expects a result taps once more
	// The shield goes up before the popup opens, so the extra tap after the show does not reach
	// the buttons of this screen.
	_look.Start(HoldBackTaps(*kTapShield, kAfterTheShow));
	// Without rewards in the list there is nothing to show, and the popup is left out.
	if (!GameInfo::Instance().RewardList.empty())
		Manager().ShowUI<UIRewardGetPopup>();
}

// Skips the button's checks, price and request. The tutorial's draw has to be set up before the
// play starts.
void UIPortalPopup::OnClick_TutorialSummon()
{
	StartTutorialGacha(GameInfo::Instance());
	PlayGachaUnit(false);
}

// Calls the home button's own handler, so the tutorial leaves the screen in the same way as a tap
// would.
void UIPortalPopup::OnClick_TutorialHomeBtn() { Owner().FindInTree<UIBackHomeUnit>(true)->OnClick_LobbyBtn(); }
