/*
 * Draws the start area of the preparation screen from the shared plan and turns its taps into
 * requests. SetStartButton is the one full redraw; it also stores the ticket count and daily bonus
 * it has drawn, which OnFrame compares with the current ones to see whether a new redraw is due.
 * Starts and instant clears pass through StartTypeChecker and ConfirmStart, which receives the
 * action as a callback. The requests go through Run, so one is in flight at a time. SetData has to
 * come before SetStartButton and the taps, which read _plan unchecked.
 */
#include "game/requests/ArenaRequests.h"
#include "game/requests/StageRequests.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/Arena.h"
#include "game/rules/BattleStart.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Stages.h"
#include "game/rules/Store.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"
#include "game/ui/autobattle/UIAutoBattleDetailPopup.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/result/UIBattleSkipResultPopup.h"
#include "game/ui/shop/UIShopPopup.h"
#include "game/ui/team/BattleLaunch.h"
#include "game/ui/team/TeamPanels.h"
#include "game/ui/team/UIBattleDetailPopup.h"

using enum eBattleType;

static constexpr float kMaxRankDescSeconds = 1.5f;

static std::string Colored(eTextColor color, const FormatValue& value)
{
	return FLocalizeString::Instance().GetColoredText(color, value);
}

// Null is allowed and gives false, for plans without a stage row. The bonus is looked up for the
// current server time, so the answer can change while the screen is open.
static bool IsCheapToday(const GameInfo& info, const StageRow* stage)
{
	return stage &&
		GetStageBonusAccountOptionValue(info, eAccountOptionType::AODn_Stage_APCost, *stage, GetCurrentServerTime(info)) > 0;
}

static void OpenAutoBattle(const PlanRef& plan)
{
	FManager::Instance().ShowUI<UIAutoBattleDetailPopup>([plan](UIAutoBattleDetailPopup& popup) { popup.SetData(plan); });
}

void BattleStartPanel::Connect(Events events)
{
	_events = std::move(events);
	kMaxRankSearchToggle->EventCallBack = [this](int index, SelectEvent cause) {
		// A selection with another cause than a click leaves the flag, the hint and the price
		// alone.
		if (cause == SelectEvent::Click)
		{
			// The flag has to be set first, as both the hint and the rematch price are picked from
			// it.
			_maxRankSearchFlag = index == FToggle::ON;
			_maxRankDesc.Start(ShowMaxRankDesc());
			SetStartButton();
		}
		return true;
	};
}

void BattleStartPanel::SetData(PlanRef plan)
{
	_plan = std::move(plan);
	// Arena plans take over the choice kept in GameInfo, all others start with it off.
	// ShowArenaStart may still clear it.
	_maxRankSearchFlag = _plan->IsArena() && GameInfo::Instance().IsFindArenaRankerOnly;
	kMaxRankSearchToggle->SetToggle(_maxRankSearchFlag);
}

// Drawing -----------------------------------------------------------------------------------------------------------------

void BattleStartPanel::SetStartButton()
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow* stage = _plan->Row();
	const eBattleType type = _plan->battleType;
	const bool isFree = type == QUEST_ROGUELITE || type == QUEST_TACTICS_ANALYSIS;
	// Every mode with a stage row that is not excluded here counts as paid: QUEST_CAMPAIGN gets
	// kStageStartBtn, QUEST_ROGUELITE only kNoCostStartBtn, and the tower its own root.
	const bool isPaid = stage && !isFree && type != QUEST_ARENA_TOWER;
	const bool isDefence = _plan->setting == eBattleSettingType::ARENA_DEFENCE;
	// Null for the defence team as well as outside the arena, so a tier below also means that an
	// opponent can be fought.
	const ArenaPvPRow* tier = _plan->IsArena() && !isDefence ? GetCurrentArenaTier(info) : nullptr;

	kStageStartBtn->SetActive(isPaid);
	kNoCostStartBtn->SetActive(isFree);
	kTowerBtnRoot->SetActive(type == QUEST_ARENA_TOWER);
	kArenaSaveBtn->SetActive(isDefence);
	kArenaStartBtn->SetActive(tier != nullptr);
	// Has to be set before ShowArenaStart, which reads this button's active state to decide on the
	// rankers toggle.
	kArenaRematchingBtn->SetActive(tier && _plan->setting == eBattleSettingType::ARENA_ATTACK);
	// Stored on each redraw, or OnFrame would go on seeing a difference and redraw on every frame.
	_shownTickets = HeldTickets();
	if (isPaid)
		ShowStageStart(*stage);
	else
		Hide(kMultipleSetRoot, kAutoBattleBtn, kBattleSkipBtn, kMonthlyShopBtn);
	if (tier)
		ShowArenaStart(*tier);
	else
		kMaxRankSearchToggle->SetActive(false);
	// The tower's label depends on the floor in TowerData: with Floor 5, section 6 shows
	// Tower_BattleStart and section 5 Tower_RetryBattleStart.
	if (type == QUEST_ARENA_TOWER)
		kTowerStartLabel->SetText(
			Text(info.TowerData->Floor < stage->Section ? "Tower_BattleStart" : "Tower_RetryBattleStart", stage->Section));

	_isCheapToday = IsCheapToday(info, stage);
	kTodayDungeonObj->SetActive(_isCheapToday);
	// Switched off first, so a mark from the previous plan does not stay. The day's cost bonus
	// takes precedence over it.
	kGuerrillaCampaignUnit->SetActive(false);
	if (stage && !_isCheapToday && (stage->UnitExp > 0 || stage->GoodsValue > 0)) // or there is nothing to raise
		kGuerrillaCampaignUnit->SetStageUnit(static_cast<int>(type));
}

void BattleStartPanel::ShowStageStart(const StageRow& stage)
{
	const GameInfo& info = GameInfo::Instance();
	const int multiple = _plan->multiple;
	// One run's cost times the multiple: 10 at a multiple of 3 gives 30. The instant clear's label
	// turns red by the same total.
	const int cost = GetStageCost(info, stage) * multiple;
	kCostGoodsUnit->InitTicketUseUnit(static_cast<int>(stage.CostTicket), multiple, true);
	kTotalCostGoodsUnit->InitTicketUnit(static_cast<int>(stage.CostTicket), cost, true);
	kMultipleSetRoot->SetActive(IsStageMultiple(info, stage));
	kMultiplePlusBtn->SetEnabled(multiple < GetStageMultipleMax(info, stage));
	kMultipleMinusBtn->SetEnabled(multiple > 1);

	// Only QUEST_DISPOSITION has this button. The modes listed in OnClick_AutoBattleBtn reach the
	// instant clear through the auto battle button instead.
	const bool isInstant = stage.Type == QUEST_DISPOSITION && IsStageSkip(info, stage);
	kBattleSkipBtn->SetActive(isInstant);
	kBattleSkipLabel->SetText(
		Colored(CountTickets(info, stage.CostTicket) >= cost ? eTextColor::Text_White : eTextColor::Text_Red,
			Text("INSTANT_CLEAR_Name")));

	// A raid is fought by a request of its own, which no run can repeat.
	const bool canRepeat = !isInstant && stage.Type != QUEST_SCHOOL_RAID;
	const int64_t tickets = CountTickets(info, eTICKETTYPE::AUTO_BATTLE);
	kAutoBattleBtn->SetActive(canRepeat);
	// The count appears only if it covers the multiple: 2 tickets show a green 2 at a multiple of
	// 2, but the plain name at 3.
	kAutoBattleLabel->SetText(
		tickets < multiple ? Text("AUTO_BATTLE_NAME") : Text("AUTO_BATTLE_COUNT", Colored(eTextColor::Text_Green, tickets)));
	// Offered only while tickets are short, the player has no monthly pass and the shop has
	// products of that kind.
	kMonthlyShopBtn->SetActive(
		canRepeat && tickets < multiple && !HasMonthlyPass(info) && HasProducts(info, eStoreSubType::Shop_Monthly));
}

void BattleStartPanel::ShowArenaStart(const ArenaPvPRow& tier)
{
	const GameInfo& info = GameInfo::Instance();
	const GameConfig& config = info.GameConfig;
	const bool hasRankers =
		tier.TierID >= config.ArenaMaxTier && std::ssize(info.ArenaInfoData->ArenaRankingList) >= config.ArenaRankerUserCount;
	// Cleared, not just hidden with the toggle, or a rematch would be priced and sent by a choice
	// the player can no longer see.
	_maxRankSearchFlag = _maxRankSearchFlag && hasRankers;
	kMaxRankSearchToggle->SetActive(hasRankers && kArenaRematchingBtn->IsActiveSelf());
	// This price has to be picked in the same way as in OnClick_RematchBtn, which checks the goods
	// against it.
	kArenaRematchGoodsUnit->InitGoodsUnit(static_cast<int>(tier.MatchPriceType),
		_maxRankSearchFlag ? config.ArenaMaxTierMatchPrice : tier.MatchPriceValue, true, _maxRankSearchFlag);
	kArenaStartGoodsUnit->InitTicketUseUnit(static_cast<int>(tier.CostTicketType), tier.CostTicketCnt);
}

int64_t BattleStartPanel::HeldTickets() const
{
	// Gives 0 without a plan or a stage row, so OnFrame can ask before SetData has been called.
	return _plan && _plan->Row() ? CountTickets(GameInfo::Instance(), _plan->Row()->CostTicket) : 0;
}

/// Tickets come back by themselves, and are bought in popups that leave this screen as it is. Midnight takes the day's bonus.
void BattleStartPanel::OnFrame()
{
	constexpr double kSecondsToLook = 0.8; // the button that leads here stands in the same place, and may be tapped twice
	// Checked each frame, so the button comes back by itself: activated at 10.0, it answers once
	// the clock is past 10.8.
	kArenaRematchingBtn->Find<Button>()->SetEnabled(GetWorld().RealTime() - _shownAt > kSecondsToLook);
	const GameInfo& info = GameInfo::Instance();
	const StageRow* stage = _plan ? _plan->Row() : nullptr;
	if (HeldTickets() != _shownTickets || IsCheapToday(info, stage) != _isCheapToday)
		SetStartButton();
}

Task BattleStartPanel::ShowMaxRankDesc()
{
	kMaxRankSearchDescLabel->SetText(
		Text(_maxRankSearchFlag ? "Arena_Matching_HighTierOnly_On" : "Arena_Matching_HighTierOnly_Off"));
	kMaxRankSearchDesc->SetActive(true);
	co_await Seconds(kMaxRankDescSeconds);
	kMaxRankSearchDesc->SetActive(false);
}

// Stages ------------------------------------------------------------------------------------------------------------------

void BattleStartPanel::Run(Task requests)
{
	// Start, instant clear, rematch and defence save share this slot, so a tap on one has no
	// effect while another waits for its reply.
	if (!_requests.IsRunning())
		_requests.Start(std::move(requests));
}

void BattleStartPanel::ChangeMultiple(int step)
{
	// The multiple lives in the plan, from which the costs, the ticket comparison and the requests
	// take it.
	_plan->multiple = ClampMultiple(GameInfo::Instance(), *_plan->Row(), _plan->multiple + step);
	SetStartButton();
}

void BattleStartPanel::OnClick_StartBtn()
{
	const GameInfo& info = GameInfo::Instance();
	if (_plan->IsArena() && !IsCheckArenaSeason(info))
		return;
	const eBattleStartCheckType result = StartTypeChecker(info, *_plan);
	// The callback may run after a popup has been answered, when the panel may be gone, so it
	// tests a Ref. It passes the plan as it stands then, by value, so later changes on the screen
	// do not reach a running start.
	const auto start = [self = Ref<BattleStartPanel>(this)] {
		if (self)
			self->Run(LaunchBattle(*self->_plan, false));
	};
	// A warning is no failure: ConfirmStart then asks the player itself, and StageStartFailed
	// stays out of it.
	if (!ConfirmStart(result, start))
		StageStartFailed(info, *_plan, result);
}

void BattleStartPanel::OnClick_AutoBattleBtn()
{
	const GameInfo& info = GameInfo::Instance();
	const eBattleType type = _plan->battleType;
	// In these four modes a skippable stage is cleared at once if the tickets cover the multiple:
	// at 3, three tickets lead to BattleSkip, two to the popup.
	const bool takesTickets = type == QUEST_CAMPAIGN || type == QUEST_DUNGEON || type == QUEST_CHAL_CAM || type == QUEST_CHAL_DUN;
	if (takesTickets && IsStageSkip(info, *_plan->Row()) && CountTickets(info, eTICKETTYPE::AUTO_BATTLE) >= _plan->multiple)
		BattleSkip(true);
	else
		OpenAutoBattle(_plan);
}

void BattleStartPanel::BattleSkip(bool usesAutoTicket)
{
	const GameInfo& info = GameInfo::Instance();
	const eBattleStartCheckType result = StartTypeChecker(info, *_plan);
	const auto ask = [self = Ref<BattleStartPanel>(this), usesAutoTicket] {
		if (self)
			self->AskInstantClear(usesAutoTicket);
	};
	if (!ConfirmStart(result, ask))
		StageStartFailed(info, *_plan, result);
}

void BattleStartPanel::AskInstantClear(bool usesAutoTicket)
{
	const auto clear = [self = Ref<BattleStartPanel>(this), usesAutoTicket] {
		if (self)
			self->Run(self->InstantClear(usesAutoTicket));
	};
	// The second button is more than a refusal: it opens repeated battles for the same plan. Its
	// callback holds the plan and does not need the panel.
	FManager::Instance().ShowUI<UIMessagePopup>([clear, plan = _plan](UIMessagePopup& popup) {
		popup.SetData(Text("NoticeTitle"), Text("INSTANT_CLEAR_Confirm"));
		popup.SetYesNoButton(Text("Confirm"), Text("AUTO_BATTLE_NAME"), clear, [plan] { OpenAutoBattle(plan); });
	});
}

Task BattleStartPanel::InstantClear(bool usesAutoTicket)
{
	TaskOf<bool> requests = SendInstantClear(*_plan, usesAutoTicket);
	const bool isCleared = co_await requests;
	if (!isCleared)
		co_return;
	const auto closed = [self = Ref<BattleStartPanel>(this)] {
		if (self)
			self->_events.cleared();
	};
	FManager::Instance().ShowUI<UIBattleSkipResultPopup>([closed](UIBattleSkipResultPopup& popup) { popup.SetData(closed); });
}

void BattleStartPanel::OnClick_MonthlyShopBtn()
{
	FManager::Instance().ShowUI<UIShopPopup>([](UIShopPopup& shop) { shop.SetData(eStoreSubType::Shop_Monthly); });
}

// The arena ---------------------------------------------------------------------------------------------------------------

void BattleStartPanel::OnClick_RematchBtn()
{
	const GameInfo& info = GameInfo::Instance();
	// Dereferenced without a test, since SetStartButton shows the rematch button only when there
	// is a tier.
	const ArenaPvPRow& tier = *GetCurrentArenaTier(info);
	if (IsCheckArenaSeason(info) &&
		IsCheckGoods(
			info, tier.MatchPriceType, _maxRankSearchFlag ? info.GameConfig.ArenaMaxTierMatchPrice : tier.MatchPriceValue, true))
		Run(Rematch());
}

Task BattleStartPanel::Rematch()
{
	const Reply found = co_await Send_ReqArenaEnemySearch(nullptr, _maxRankSearchFlag);
	if (found)
		_events.rematched();
}

void BattleStartPanel::OnClick_ArenaSaveBtn()
{
	const GameInfo& info = GameInfo::Instance();
	// A true result is what stops the save.
	if (CheckDeckFilled(info, _plan->deck))
		return;
	if (HasArenaBanUnit(info, _plan->deck))
		return ShowMessage(Text("NoticeTitle"), Text("OnAck_DefenceBanCharSave"));
	Run(SaveDefence());
}

Task BattleStartPanel::SaveDefence()
{
	const Reply saved = co_await Send_ReqSetUnitDeck(_plan->deck);
	if (!saved)
		co_return;
	ShowToast(Text("UserMark_ChangeSave"));
	FManager::Instance().Renewal();
}
