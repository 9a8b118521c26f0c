/*
 * Runs the arena's main screen and the rows of its defence log. Before the screen appears, CatchUp
 * brings the player's record, the season and the ranking up to date, and a failed request calls
 * the opening off. Renewal then redraws everything from GameInfo, and it runs again on return to
 * the screen and after the ranker toggle. Attack and revenge share the checks in CanAttack and end
 * in PrepareArena. The log rows collect and take revenge by themselves, through tasks and replies
 * tied to FManager and not to the row.
 */
#include "game/ui/arena/UIArenaPopup.h"

#include "game/base/Formats.h"
#include "game/requests/ArenaRequests.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Store.h"
#include "game/rules/TimeTexts.h"
#include "game/screens/ShowUntilClosed.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"
#include "game/ui/arena/ArenaMatching.h"
#include "game/ui/arena/ArenaPopups.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/shop/UIMarketPopup.h"
#include "game/ui/tutorial/Tutorial.h"

static constexpr int kRevengeTargetGone = 112012; // SVR_ARENA_RVG_ERR_INVALID_TARGET
static constexpr float kHintSeconds = 1.5f;

// The order of the checks matters: the tier is tested for null before its ticket cost is read, and
// the first failure stops the rest. A true result therefore also promises callers that
// GetCurrentArenaTier found a row.
static bool CanAttack(const GameInfo& info)
{
	const ArenaPvPRow* tier = GetCurrentArenaTier(info);
	return tier && IsCheckArenaSeason(info) &&
		IsCheckArenaDefTeam(info, [] { PrepareArena(eBattleSettingType::ARENA_DEFENCE); }) &&
		IsCheckTicket(info, tier->CostTicketType, tier->CostTicketCnt, true);
}

// The defence log ----------------------------------------------------------------------------------------------------------

/// At stake in a rematch.
static int PointsForWin(const GameInfo& info, const ArenaBattleLogInfoData& record)
{
	return GetArenaResultScore(info, true, static_cast<float>(record.UserInfoData.UserArenaScore));
}

/// All records without a rematch go in one tap; the others one by one, with a question.
static std::vector<ArenaBattleLogInfoData> ListCollectedWith(const GameInfo& info, const ArenaBattleLogInfoData& record)
{
	// Such a record is collected alone, because collecting it gives up the rematch.
	if (MayAskForRematch(info, record))
		return { record };
	std::vector<ArenaBattleLogInfoData> records = info.ArenaInfoData->ArenaLogDataList;
	// What remains keeps the order of the log, so every row that belongs to the group computes the
	// same first record. UpdateSlot relies on this to choose the one row that shows the button.
	std::erase_if(records, [&info](const ArenaBattleLogInfoData& other) { return MayAskForRematch(info, other); });
	return records;
}

void UIArenaDefenceListSlot::UpdateSlot(const ArenaBattleLogInfoData& record)
{
	const GameInfo& info = GameInfo::Instance();
	const ArenaMatchUserInfoData& attacker = record.UserInfoData;
	// The buttons act on this copy later, so it has to change together with what the row shows.
	_data = record;
	ShowPlayer(attacker);
	kWinObj->SetActive(attacker.bWinFlag);
	kLoseObj->SetActive(!attacker.bWinFlag);
	kScoreLabel->SetText(ToCount(attacker.UserArenaScore));
	kTeamPowerLabel->SetText(Text("TeamPower", ToCount(attacker.MatchTeamPow)));
	// A change of 12 reads "+12" and one of -8 reads "-8", as the number brings its own minus.
	// Zero leaves the label empty.
	kMinusMedal->SetText(record.ScoreFlag == 0 ? "" : Format("{0}{1}", record.ScoreFlag > 0 ? "+" : "", record.ScoreFlag));
	kRevengeObj->SetActive(MayAskForRematch(info, record));
	kRevengeTimeLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxMinute, record.RevengeTime, true));

	const std::vector<ArenaBattleLogInfoData> collected = ListCollectedWith(info, record);
	kCollectBtn->SetActive(!collected.empty() &&
		collected.front().SlotIdx == record.SlotIdx); // on each of them it would seem to pay so much for each
	kCollectLabel->SetKey(collected.size() > 1 ? "Mail_AllGet" : "Mail_Get");
	const auto tierOf = [&info](const ArenaMatchUserInfoData& player) {
		return GetArenaTierOrByScore(info, player.UserArenaTierID, player.UserArenaScore);
	};
	const ArenaPvPRow* tier = tierOf(attacker);
	if (!tier)
		return;
	int64_t sum = 0;
	// The goods unit shows a single currency, so only records paying in the same one as this row's
	// tier are added. Three of them paying 10, 10 and 20 show 40.
	for (const ArenaBattleLogInfoData& other : collected)
		if (const ArenaPvPRow* paying = tierOf(other.UserInfoData); paying && paying->FightMoneyType == tier->FightMoneyType)
			sum += paying->FightMoneyValue;
	kGoodsUnit->InitGoodsUnit(static_cast<int>(tier->FightMoneyType), sum);
}

// Takes the records by value, because the coroutine goes on after the caller's list is gone. One
// request covers all of them, identified by SlotIdx. The reward popup appears only if the request
// succeeded and left something in RewardList.
static Task Collect(std::vector<ArenaBattleLogInfoData> records)
{
	std::vector<int> slots;
	for (const ArenaBattleLogInfoData& record : records)
		slots.push_back(record.SlotIdx);
	const Reply reply = co_await Send_ReqArenaDefRecDelete(slots);
	const GameInfo& info = GameInfo::Instance();
	if (!reply || info.RewardList.empty())
		co_return;
	co_await ShowUntilClosed<UIRewardGetPopup>();
	// After a group has been collected, whatever is still in the log was held back for its
	// rematch, and the toast explains why it stays. A record collected alone gives no such hint.
	if (slots.size() > 1 && !info.ArenaInfoData->ArenaLogDataList.empty())
		ShowToast(Text("Arena_RematchesLeft"));
}

void UIArenaDefenceListSlot::OnClick_DeleteRec()
{
	const GameInfo& info = GameInfo::Instance();
	if (MayAskForRematch(info, _data)) // which goes with its record
		return AskLoss(Text("NoticeTitle"), Text("Arena_Ask_NoRematch", PointsForWin(info, _data)),
			[record = _data] { FManager::Instance().StartTask(Collect({ record })); });
	FManager::Instance().StartTask(Collect(ListCollectedWith(info, _data)));
}

// On success the reply leads straight to the revenge preparation. Of the failures, only the
// vanished target gets a message here.
static void OnAck_Revenge(const Reply& reply)
{
	if (reply)
		PrepareArena(eBattleSettingType::ARENA_REVENGE);
	else if (reply.result == kRevengeTargetGone)
		ShowTimeOutMessage(GameInfo::Instance());
}

void UIArenaDefenceListSlot::OnClick_Revenge()
{
	const GameInfo& info = GameInfo::Instance();
	// The row may have been drawn while time was still left, so the deadline is compared again at
	// the tap.
	if (_data.RevengeTime < GetCurrentServerTime(info))
		return ShowTimeOutMessage(info);
	// The question holds a copy of the record, as the row can be given another one before the
	// player answers. Passing a record makes this search a revenge; the normal search passes null.
	if (CanAttack(info))
		AskLoss(Text("NoticeTitle"), Text("ArenaDefenceFail_Revenge_Desc", PointsForWin(info, _data)),
			[record = _data] { Send_ReqArenaEnemySearch(&record, false).Then(FManager::Instance(), OnAck_Revenge); });
}

// Opening ------------------------------------------------------------------------------------------------------------------

void UIArenaPopup::OnAwake()
{
	// The list reads _logList whenever it draws a row, so ShowDefence replaces the vector first
	// and refreshes the list afterwards.
	kLogFList->Connect([this] { return _logList.size(); },
		[this](UIArenaDefenceListSlot& row, int index) { row.UpdateSlot(_logList[static_cast<size_t>(index)]); });
	kRankerToggle->EventCallBack = [this](int index, SelectEvent cause) {
		// Only the player's click counts. ShowSearch also sets this toggle, from within Renewal,
		// and reacting to that would start Renewal again.
		if (cause == SelectEvent::Click)
			OnCallBack_MaxRankSearchToggle(index == FToggle::ON);
		return true;
	};
}

Task UIArenaPopup::WaitShowCheck()
{
	// The screen waits here for all the requests, so InitComponent and Renewal can count on the
	// data they bring.
	const bool isUpToDate = co_await CatchUp();
	if (!isUpToDate)
		GiveUpOpening(*this);
}

// Sends up to three requests in a fixed order, each only if needed: the player's record, the start
// of a season, and the ranking. The first two stop the chain when they fail. The values of the old
// season have to be saved between them, after the record is current and before the season request
// can replace it.
TaskOf<bool> UIArenaPopup::CatchUp()
{
	const GameInfo& info = GameInfo::Instance();
	const ArenaInfoData& arena = *info.ArenaInfoData;
	if (!arena.IsSendSyncPkt)
	{
		const Reply record = co_await Send_ReqGetArenaUserInfo();
		if (!record)
			co_return false;
	}
	// A season that began while the last opening failed is still to be announced.
	if (!_isNewSeason || info.RewardList.empty())
	{
		// Skipped while an announcement is pending and its rewards are still there, so that a
		// second attempt does not overwrite the old season's score, tier and rank with the new
		// ones.
		_isNewSeason = false;
		// NONE marks a player without an earlier season; InitComponent then announces nothing and
		// OnOpenAniEnd plays the tutorial.
		_isFirstTutorial = arena.GetArenaState(info) == eArenaState::NONE;
		_beforeScore = arena.Score;
		_beforeTier = arena.Tier;
		_beforeRank = arena.SeasonRank;
	}
	// A season start is due if the player's record belongs to a season with another end time, or
	// if the next season's start has already passed.
	if (info.ServerData.ArenaSeasonEndTime != arena.UserEndTime ||
		info.ServerData.ArenaNextSeasonStartTime < GetCurrentServerTime(info))
	{
		const Reply season = co_await Send_ReqArenaSeasonStart();
		if (!season)
			co_return false;
		// Rewards in the reply are the sign that a season was closed for this player; without them
		// there is nothing to announce.
		_isNewSeason = !info.RewardList.empty();
	}
	if (!arena.ArenaRankingList.empty())
		co_return true;
	const Reply ranking = co_await Send_ReqGetArenaRankingList();
	// An unserved ranking request does not keep the arena shut, unlike the two requests before it.
	// OnClick_TopRankBtn accepts the same two outcomes.
	co_return ranking.end == eRequestEnd::Answered || ranking.end == eRequestEnd::Unserved;
}

void UIArenaPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// The exchange comes first in the condition, so the flag is cleared even when the tutorial
	// suppresses the popup, and one season is announced only once.
	if (std::exchange(_isNewSeason, false) && !_isFirstTutorial)
	{
		// Drops a planned jump into matching; otherwise OnOpenAniEnd would start a search on top
		// of the season popup.
		GameInfo::Notes().ResetLobbyOpenUI();
		Manager().ShowUI<UIArenaNewSeasonPopup>([score = _beforeScore, tier = _beforeTier, rank = _beforeRank](
													UIArenaNewSeasonPopup& popup) { popup.SetData(score, tier, rank); });
	}
	_maxRankSearchFlag = info.IsFindArenaRankerOnly;
	kHintObj->SetActive(false);
}

void UIArenaPopup::OnOpenAniEnd()
{
	const GameInfo& info = GameInfo::Instance();
	if (_isFirstTutorial)
		PlayTutorial(eTutorialStep::Contents_51001);
	if (info.LobbyOpenUI != eMoveToUI::ArenaMatching)
		return;
	// Cleared before the search, so that the next opening of the arena does not begin another one
	// by itself.
	GameInfo::Notes().ResetLobbyOpenUI();
	OnClick_FindBattleUser();
}

void UIArenaPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UIArenaPopup::OnDeactivated()
{
	// A cancelled hint never reaches its own last line, so the object has to be hidden here.
	_hint.Cancel();
	kHintObj->SetActive(false);
}

// Drawing ------------------------------------------------------------------------------------------------------------------

void UIArenaPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	kSeasonEndLabel->SetText(
		Text("ArenaSeasonFinTime", GetRemainTime(info, eTimeFormatStyle::MaxMinute, info.ServerData.ArenaSeasonEndTime, true)));
	kReplayBtn->SetActive(info.ArenaReplayData != nullptr);
	ShowDefence();
	ShowBans();
	// Without a tier row the record and the search keep their last state, since both need the
	// row's values.
	if (const ArenaPvPRow* tier = GetCurrentArenaTier(info))
	{
		ShowRecord(*tier);
		ShowSearch(*tier);
	}
}

void UIArenaPopup::ShowRecord(const ArenaPvPRow& tier)
{
	const GameInfo& info = GameInfo::Instance();
	const ArenaInfoData& arena = *info.ArenaInfoData;
	ShowArenaTier(*kTierSpr, *kTierLabel, tier);
	// The highest tier has no next one, and both ends of the gauge then stay without a number.
	const ArenaPvPRow* next = GetNextArenaTier(info, tier);
	ShowText(kNextScoreLabel, next ? ToCount(next->ReqScore) : "");
	ShowText(kFromScoreLabel, next ? ToCount(tier.ReqScore) : ""); // where the gauge begins
	kScoreGaugeUnit->InitGaugeUnit(GetTierProgress(info, tier, static_cast<float>(arena.Score)), ToCount(arena.Score));
	kHpStatsLabel->SetText(GetTierBonusText(tier));
	kAtkStatsLabel->SetText(GetTierBonusText(tier));
	kTopRankObj->SetActive(arena.TopRankCount > 0);
	kTopRankLabel->SetText(Text("DailyQuest_ClearCnt", arena.TopRankCount));
}

void UIArenaPopup::ShowDefence()
{
	const GameInfo& info = GameInfo::Instance();
	const DeckData deck = GetDeckListByMaxCnt(info, info.GameConfig.ArenaDefDeckID, info.GameConfig.ArenaPvPUnitCnt);
	kDefPowerLabel->SetText(ToCount(GetDefencePower(info)));
	ShowArenaDeck(kDefUnitList, deck, static_cast<size_t>(info.GameConfig.ArenaPvPUnitCnt));
	// A tap on a defender opens the preparation of the whole team, not the card of the single unit
	// as in other players' rows.
	for (UICharListSlot* slot : kDefUnitList)
		slot->SetCallBack([this](UICharListSlot&) { OnClick_DefenceTeam(); });
	_logList = info.ArenaInfoData->ArenaLogDataList;
	const bool hasTeam = GetDeckUnitCnt(deck) > 0;
	// The two notices exclude each other: an empty log means either no attacks yet or no team to
	// attack. With entries in the log both are hidden.
	kEmptyObj->SetActive(_logList.empty() && hasTeam);
	kNoTeamObj->SetActive(_logList.empty() && !hasTeam);
	kLogCountLabel->SetText(Text("ArenaDefenceLog", static_cast<int>(_logList.size()), info.GameConfig.ArenaDefRecordMaxCnt));
	Refresh(*kLogFList);
}

void UIArenaPopup::ShowBans()
{
	const GameInfo& info = GameInfo::Instance();
	const std::vector<int>& banned = info.ServerData.BanUnitIDList;
	kBanRoot->SetActive(IsArenaBanFlag(info));
	kBanLabel->SetText(Text(banned.empty() ? "RTArena_Global_Ban_None" : "RTArena_Global_Ban"));
	FillRows(kBanSlotList, banned.size(), [&](UICharListSlot& slot, size_t i) {
		// A banned ID that the unit table does not know hides its slot. The later units keep their
		// places, so a gap remains.
		const UnitRow* unit = info.GameTable->FindUnit(banned[i]);
		if (!unit)
			return slot.SetActive(false);
		slot.UpdateSlot(static_cast<int>(i), unit);
		slot.SetGradeUnit(static_cast<int>(unit->Rarity), 0);
		slot.SetCallBack([unit](UICharListSlot&) {
			FManager::Instance().ShowUI<UIUnitInfoPopup>(
				[unit](UIUnitInfoPopup& popup) { popup.SetData_UnitTableData(*unit, 1); });
		});
	});
}

void UIArenaPopup::ShowSearch(const ArenaPvPRow& tier)
{
	const bool isOffered = CanSearchRankersOnly(GameInfo::Instance(), tier);
	// Has to precede the price below, which depends on the flag. Once the option is not offered,
	// the flag stays off even if a later redraw offers it again.
	_maxRankSearchFlag = _maxRankSearchFlag && isOffered;
	kRankerObj->SetActive(isOffered);
	kRankerToggle->SetToggle(_maxRankSearchFlag);
	kGoodsUnit->InitGoodsUnit(static_cast<int>(tier.MatchPriceType), SearchPrice(tier), true, _maxRankSearchFlag);
}

int UIArenaPopup::SearchPrice(const ArenaPvPRow& tier) const
{
	const GameInfo& info = GameInfo::Instance();
	// An open match wins over everything and costs nothing. Otherwise the ranker search has one
	// price from the configuration, and the normal search takes that of the tier.
	return info.ArenaInfoData->IsMatchOpen ? 0 // the rival still waits
		: _maxRankSearchFlag               ? info.GameConfig.ArenaMaxTierMatchPrice
										   : tier.MatchPriceValue;
}

// Buttons ------------------------------------------------------------------------------------------------------------------

void UIArenaPopup::OnCallBack_MaxRankSearchToggle(bool isOn)
{
	// Set before the next two calls, because the text of the hint and the price drawn by Renewal
	// both read it.
	_maxRankSearchFlag = isOn;
	_hint.Start(ShowHint());
	Renewal();
}

Task UIArenaPopup::ShowHint()
{
	kHintLabel->SetText(Text(_maxRankSearchFlag ? "Arena_Matching_HighTierOnly_On" : "Arena_Matching_HighTierOnly_Off"));
	kHintObj->SetActive(true);
	co_await Seconds(kHintSeconds);
	kHintObj->SetActive(false);
}

void UIArenaPopup::OnClick_FindBattleUser()
{
	const GameInfo& info = GameInfo::Instance();
	const ArenaPvPRow* tier = GetCurrentArenaTier(info);
	// CanAttack must stay on the left: it fails when there is no tier, and only then is the
	// dereference of `tier` skipped.
	if (!CanAttack(info) || !IsCheckGoods(info, tier->MatchPriceType, SearchPrice(*tier), true))
		return;
	// An opponent found earlier is still open, so the player goes on to the preparation without a
	// new search request.
	if (info.ArenaInfoData->IsMatchOpen)
	{
		PrepareArena(eBattleSettingType::ARENA_ATTACK);
		return;
	}
	Send_ReqArenaEnemySearch(nullptr, _maxRankSearchFlag).Then(*this, [this](const Reply& reply) {
		if (reply)
			Manager().ShowUI<UIArenaMatchingWaitPopup>(
				[](UIArenaMatchingWaitPopup& popup) { popup.SetData([] { PrepareArena(eBattleSettingType::ARENA_ATTACK); }); });
	});
}

void UIArenaPopup::OnClick_TopRankBtn()
{
	// Asks for the list at every tap, while CatchUp does so only when it is empty. If the request
	// is unserved, the list already held is used.
	Send_ReqGetArenaRankingList().Then(*this, [this](const Reply& reply) {
		const GameInfo& info = GameInfo::Instance();
		if (!reply && reply.end != eRequestEnd::Unserved)
			return;
		if (GetTopTierRanking(info).empty())
			ShowToast(Text("Arena_Msg_RankNone"));
		else
			Manager().ShowUI(eScreen::ArenaRankingPopup);
	});
}

void UIArenaPopup::OnClick_MedalShop()
{
	Manager().ShowUI<UIMarketPopup>([](UIMarketPopup& market) { market.SetData(eStoreSubType::Market_Medal); });
}

void UIArenaPopup::OnClick_Replay() { ShowArenaReplay(); }

void UIArenaPopup::OnClick_DefenceTeam() { PrepareArena(eBattleSettingType::ARENA_DEFENCE); }
