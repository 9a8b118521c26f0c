#include "game/ui/arena/UIArenaSchoolBattleResultPopup.h"

#include "engine/device/Input.h"
#include "engine/widget/UIKit.h"
#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/base/UISounds.h"
#include "game/battle/model/Odds.h"
#include "game/battle/model/TeamAdvice.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/requests/ArenaRequests.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Goods.h"
#include "game/rules/Pictures.h"
#include "game/rules/Rewards.h"
#include "game/screens/Bars.h"
#include "game/screens/CommonUIManager.h"
#include "game/state/ReplayData.h"
#include "game/state/TowerData.h"
#include "game/ui/arena/ArenaMatching.h"
#include "game/ui/arena/ArenaPopups.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/stages/StageWidgets.h"
#include "game/ui/team/BattleLaunch.h"

#include <cmath>

static constexpr float kCountSeconds = 1, kSecondsToStop = 3, kSecondsToRead = 8;
static constexpr size_t kRewardPivotCenterCnt = 5; // more begin at the left, and scroll
static constexpr int kButtonsSound = 75;

// The score ----------------------------------------------------------------------------------------------------------------

void UIArenaScoreUnit::Begin(const ArenaResultData& result)
{
	const GameInfo& info = GameInfo::Instance();
	_result = result;
	_before = GetArenaTierOrByScore(info, result.BeforeTier, result.BeforeScore);
	_after = GetCurrentArenaTierData(info, result.AfterScore);
	if (!_before)
		throw std::runtime_error("The arena has no tiers.");
	const Color color = GetHexColor(result.bWinLose ? "52B9F5" : "FF9065");
	kAddScoreLabel->SetColor(color);
	kCurScoreLabel->SetColor(color);
	::SetActive(kScoreUpGauge, IsRising());
	::SetActive(kScoreDownGauge, !IsRising());
	Count(0);
	kAddScoreLabel->SetText("");
}

void UIArenaScoreUnit::Count(float share)
{
	const GameInfo& info = GameInfo::Instance();
	const auto start = static_cast<float>(_result.BeforeScore);
	const float exact = start + share * (static_cast<float>(_result.AfterScore) - start);
	const auto score = static_cast<int>(exact);
	const ArenaPvPRow& tier = share > 0 ? *GetCurrentArenaTierData(info, score) : *_before;
	const float now = GetTierProgress(info, tier, exact);
	const float atStart = GetTierProgress(info, tier, start); // 0 or 1 in any tier but the first
	// The moving bar lies behind the gauge, which shows the part that stays.
	ShowGauge(tier, std::min(now, atStart));
	(IsRising() ? kScoreUpGauge : kScoreDownGauge)->SetFillAmount(std::max(now, atStart));
	ShowArenaTier(*kTierSpr, *kTierLabel, DoesScoreDecideTier(info, _result.BeforeScore, _result.AfterScore) ? tier : *_before);
	kAddScoreLabel->SetText(ToCount(score - _result.BeforeScore, true));
	kCurScoreLabel->SetText(ToCount(score));
}

void UIArenaScoreUnit::Finish()
{
	Count(1);
	Hide(kScoreUpGauge, kScoreDownGauge);
	ShowGauge(*_after, GetTierProgress(GameInfo::Instance(), *_after, static_cast<float>(_result.AfterScore)));
}

void UIArenaScoreUnit::ShowGauge(const ArenaPvPRow& tier, float value)
{
	if (const ArenaPvPRow* next = GetNextArenaTier(GameInfo::Instance(), tier))
		kScoreGaugeUnit->InitGaugeUnit(value, ToCount(next->ReqScore));
	else
		kScoreGaugeUnit->InitGaugeUnit(1);
}

TaskHandle UIArenaScoreUnit::AnnounceTier() const
{
	if (_before == _after || !DoesScoreDecideTier(GameInfo::Instance(), _result.BeforeScore, _result.AfterScore))
		return {};
	return FManager::Instance().ShowUI<UIArenaTierUpDownPopup>(
		[before = _before, after = _after, from = _result.BeforeScore, to = _result.AfterScore](
			UIArenaTierUpDownPopup& popup) { popup.SetTierData(*before, *after, from, to); });
}

// The screen ---------------------------------------------------------------------------------------------------------------

void UIArenaSchoolBattleResultPopup::InitData()
{
	const BattleManager* battle = BattleManager::Find();
	_isReplay = battle && battle->IsRePlay();
	_battleStage = battle ? battle->Stage() : nullptr;
	SetData(battle && battle->BattleType() == eBattleType::QUEST_ARENA_TOWER, _battleStage ? _battleStage->Section : 0);
}

/// A replay outlives the session in which its result came.
ArenaResultData UIArenaSchoolBattleResultPopup::ArenaResult() const
{
	const GameInfo& info = GameInfo::Instance();
	ArenaResultData result = *info.ArenaResultData;
	if (const ReplayData* replay = info.ArenaReplayData.get(); replay && _isReplay)
	{
		result.bWinLose = replay->IsWinFlag;
		result.BeforeTier = replay->ArenaBeforeTier;
		result.BeforeScore = replay->ArenaBeforeScore;
		result.AfterScore = replay->ArenaAfterScore;
	}
	return result;
}

/// The result of a defeat names no stage, and a battle that outlasts the season leaves that of an earlier one.
const StageRow* UIArenaSchoolBattleResultPopup::TowerStage() const
{
	const GameInfo& info = GameInfo::Instance();
	return _battleStage ? _battleStage : info.GameTable->FindStage(info.TowerResultData.StageID);
}

std::string UIArenaSchoolBattleResultPopup::DescribeNewBonus(const StageRow* floor) const
{
	const GameInfo& info = GameInfo::Instance();
	const TowerEffectRow* bonus = floor && !_rewardList.empty()
		? info.GameTable->FindTowerEffect([floor](const TowerEffectRow& row) { return row.NeedFloor == floor->Section; })
		: nullptr;
	const AccountOptionRow* option = bonus ? info.GameTable->FindAccountOption(bonus->AOTID) : nullptr;
	return option ? Text("Tower_NewBonus", GetAccountOptionDesc(info, *option, bonus->AOValue)) : "";
}

/// Whether another match can be looked for and fought now.
static bool IsNextMatchOpen(const GameInfo& info)
{
	const ArenaPvPRow* tier = GetCurrentArenaTier(info);
	return tier && info.ArenaInfoData->GetArenaState(info) == eArenaState::NOW &&
		IsCheckTicket(info, tier->CostTicketType, tier->CostTicketCnt, false) &&
		IsCheckGoods(info, tier->MatchPriceType, tier->MatchPriceValue, false);
}

/// What would help, or that nothing was wrong with the team.
static std::string ExplainDefeat(const GameInfo& info, const BattlePlan& plan)
{
	const std::string badLuck = DescribeBadLuck(plan);
	return badLuck.empty() ? GetTeamAdvice(info, plan).text : badLuck;
}

std::string UIArenaSchoolBattleResultPopup::DescribeNoRewards(bool hasWon) const
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow* floor = _isTower ? TowerStage() : nullptr;
	if (hasWon || _isReplay || (_isTower ? !floor : !info.ArenaInfoData->MatchTeamInfo))
		return Text("Arena_NoRewards");
	const std::string reason =
		ExplainDefeat(info, floor ? MakeStagePlan(info, floor->ID) : MakeArenaPlan(info, eBattleSettingType::ARENA_ATTACK));
	const bool endsRun = !_isTower && IsOnAuto() && GetRunAnswer(info, BattleType()) == true && IsNextMatchOpen(info);
	return endsRun ? reason + "\n" + Text("Arena_RunLost") : reason;
}

void UIArenaSchoolBattleResultPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	_rewardList = std::exchange(GameInfo::Notes().RewardList, {});
	if (_isReplay)
		_rewardList.clear();
	_onClickSkip = _hasNextRival = false;
	_secondsToGoOn = 0;
	Hide(kBlockBtn, kArenaBtnRoot, kTowerBtnRoot, kBackLobbyObj, kReplayBtnRoot);
	TopBarUnit()->ChangeTab(static_cast<int>(_isTower ? eBattleType::QUEST_ARENA_TOWER : eBattleType::QUEST_ARENA_BATTLE), 0);

	const bool hasWon = _isTower ? info.TowerResultData.bWinLose : ArenaResult().bWinLose;
	kResultList.at(0)->SetActive(hasWon);
	kResultList.at(1)->SetActive(!hasWon);
	kTowerRoot->SetActive(_isTower);
	kArenaScoreRoot->SetActive(!_isTower);
	ShowText(kNewBonusLabel, "");
	if (_isTower)
	{
		const StageRow* stage = TowerStage();
		_isTowerNextFloor = !_rewardList.empty() && (!stage || stage->NextStage > 0);
		kTowerFloorLabel->SetText(Format("{0:00}F", stage && stage->Section > 0 ? stage->Section : _towerFloor));
		kTowerClearTurnRoot->SetActive(hasWon && info.TowerResultData.ClearTurn > 0);
		kTowerClearTurnLabel->SetText(std::to_string(info.TowerResultData.ClearTurn));
		const std::string bonus = DescribeNewBonus(stage), halt = DescribeHalt();
		ShowText(kNewBonusLabel, bonus + (bonus.empty() || halt.empty() ? "" : "\n") + halt);
		kNewBonusLabel->SetColor(GetWorld().Get<UIKit>().ThemeColor(halt.empty() ? "good" : "close"));
	}
	else
		kArenaScoreRoot->Begin(ArenaResult());
	kMatchingBtn->SetActive(!_isReplay);
	kTowerReplayBtn->SetActive(!_isReplay);
	AddUpRun();
	UpdateRewardList();
	if (kNoRewardObj->IsActiveSelf())
		kNoRewardLabel->SetText(DescribeNoRewards(hasWon));
	if (!hasWon && !_isReplay && GetRunAnswer(info, BattleType()) == true) // he may want to see the next rival first
		ForgetRunAnswer(info, BattleType());
}

void UIArenaSchoolBattleResultPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	kMatchingBtnLabel->SetKey("Arena_NextMatch");
	kTowerReplayBtnLabel->SetText(_hasNextRival
			? Text("Arena_NextMatch")
			: GetOnwardText(_isTowerNextFloor ? "IngameButton_3" : "IngameButton_1", !_isTower || FindNextFight().has_value()));
	const ArenaPvPRow* tier = GetCurrentArenaTier(info);
	if (tier && IsCheckTicket(info, tier->CostTicketType, tier->CostTicketCnt, false))
		kNextPrice->InitGoodsUnit(static_cast<int>(tier->MatchPriceType), tier->MatchPriceValue, true);
	else if (tier) // what keeps him from the next match
		kNextPrice->InitTicketUnit(static_cast<int>(tier->CostTicketType), tier->CostTicketCnt, true);
}

void UIArenaSchoolBattleResultPopup::AddUpRun()
{
	ScreenNotes& notes = GameInfo::Notes();
	if (!notes.IsArenaRun)
	{
		notes.RunMatches = 0;
		notes.RunRewards.clear();
	}
	if (!_rewardList.empty())
	{
		notes.RunMatches++;
		notes.RunRewards.insert(notes.RunRewards.end(), _rewardList.begin(), _rewardList.end());
		_rewardList = notes.RunRewards = GetMergeRewardList(notes.RunRewards);
	}
	kRewardHeading->FindInTree<Label>(true)->SetText(
		notes.RunMatches > 1 ? Text("Run_Rewards", notes.RunMatches) : Text("UI_Rewards"));
}

void UIArenaSchoolBattleResultPopup::UpdateRewardList()
{
	kRewardRoot->SetActive(!_rewardList.empty());
	kNoRewardObj->SetActive(_rewardList.empty() && !_isReplay);
	GrowRows(kRewardItemList, _rewardList.size(),
		[this](UIBattleResultItemListSlot& slot, size_t i) { slot.InitSlot(static_cast<int>(i), _rewardList[i]); });
	kRewardGrid->Reposition();
	kRewardScrollView->contentPivot = _rewardList.size() > kRewardPivotCenterCnt ? ePivot::Left : ePivot::Center;
	kRewardScrollView->InvalidateBounds();
	kRewardScrollView->ResetPosition();
}

Task UIArenaSchoolBattleResultPopup::PlayResult()
{
	kBlockBtn->SetActive(true);
	if (!_isTower)
	{
		for (float elapsed = 0; elapsed < kCountSeconds && !_onClickSkip && !_isReplay;) // whose points came long ago
		{
			elapsed += GetWorld().FrameTime();
			kArenaScoreRoot->Count(std::min(elapsed / kCountSeconds, 1.0f));
			co_await NextFrame();
		}
		kArenaScoreRoot->Finish();
	}
	if (!_rewardList.empty())
	{
		Task reveal = RevealRewards(kRewardItemList, [this] { return _onClickSkip; });
		co_await reveal;
	}
	ShowButtons();
	if (!_isTower && !_isReplay)
	{
		co_await kArenaScoreRoot->AnnounceTier();
		Task pause = LetTierPass();
		co_await pause;
	}
	Task look = HoldBackTaps(*kBlockBtn);
	co_await look;
	_secondsToGoOn = !GoesOnByItself() ? 0 : kNewBonusLabel->IsActive() ? kSecondsToRead : kSecondsToStop;
}

/// A promotion doesn't end the run, whether or not the player sees it.
Task UIArenaSchoolBattleResultPopup::LetTierPass()
{
	if (!GoesOnByItself())
		co_return;
	const auto isRead = [] { return !FManager::Find() || !FManager::Find()->IsActiveUI<UIArenaTierUpDownPopup>(); };
	co_await First(RealSeconds(kSecondsToStop), Until(isRead));
	Manager().HideUI<UIArenaTierUpDownPopup>();
}

void UIArenaSchoolBattleResultPopup::OnFrame()
{
	const bool isTapped = GetWorld().Get<Input>().PointerWentDown();
	_wasTapped |= isTapped;
	if (_secondsToGoOn <= 0)
		return;
	const bool isSearch = !_isTower && !_hasNextRival;
	const bool isStopped = isTapped || Manager().GetLastActiveUI() != this;
	_secondsToGoOn = isStopped ? 0 : _secondsToGoOn - GetWorld().FrameTime();
	if (isStopped)
		return Renewal();
	if (_secondsToGoOn <= 0)
		return isSearch ? OnClick_MatchingBtn() : OnClick_TowerReplayBtn();
	const std::string onward = Text(_isTower ? "IngameButton_3" : "Arena_NextMatch");
	Label& label = isSearch ? *kMatchingBtnLabel : *kTowerReplayBtnLabel;
	label.SetText(Format("{0} · {1}{2}", onward, std::ceil(_secondsToGoOn), Text("Sec")));
}

void UIArenaSchoolBattleResultPopup::ShowButtons()
{
	kReplayBtnRoot->SetActive(!_isTower && !_isReplay && GameInfo::Instance().ArenaReplayData);
	(_isTower ? kTowerBtnRoot : kArenaBtnRoot)->SetActive(true);
	kBackLobbyObj->SetActive(true);
	UISounds::Instance().PlayUISnd(kButtonsSound);
}

void UIArenaSchoolBattleResultPopup::OnClick_SkipBtn() { _onClickSkip = true; }

// The ways on --------------------------------------------------------------------------------------------------------------

void UIArenaSchoolBattleResultPopup::CloseUI()
{
	if (kBlockBtn->IsActiveSelf())
		return OnClick_SkipBtn();
	const eMoveToUI planned = GameInfo::Instance().LobbyOpenUI;
	GoToLobby(planned != eMoveToUI::NONE ? planned : _isTower ? eMoveToUI::Tower : eMoveToUI::Arena);
}

void UIArenaSchoolBattleResultPopup::GoToLobby(eMoveToUI screen)
{
	_secondsToGoOn = 0; // the back key is no tap
	ScreenNotes& notes = GameInfo::Notes();
	notes.IsArenaRun = false;
	if (!notes.AutoBattleData.RunAutoBattle)
		return notes.MoveToLobby(screen);
	notes.SetLobbyOpenUI(screen);
	Manager().ShowUI(eScreen::AutoBattleResultPopup);
}

void UIArenaSchoolBattleResultPopup::OnClick_LobbyBtn() { GameInfo::Notes().MoveToLobby(); }

void UIArenaSchoolBattleResultPopup::OnClick_ReplayBtn() { ShowArenaReplay(); }

/// With either answer the next one comes. Whoever leaves the question stays here.
void UIArenaSchoolBattleResultPopup::AskAboutRun(const std::string& question, void (UIArenaSchoolBattleResultPopup::*goOn)())
{
	const auto answer = [self = Ref(this), goOn](bool isRun) {
		if (!self)
			return;
		SetRunAnswer(GameInfo::Instance(), self->BattleType(), isRun);
		((*self).*goOn)();
	};
	Manager().ShowUI<UIMessagePopup>([=](UIMessagePopup& popup) {
		popup.SetData(Text("NoticeTitle"), question);
		popup.SetYesNoButton(
			Text("Run_GoOn"), Text("Run_JustOne"), std::bind_front(answer, true), std::bind_front(answer, false));
	});
}

void UIArenaSchoolBattleResultPopup::OnClick_MatchingBtn()
{
	const GameInfo& info = GameInfo::Instance();
	const std::optional<bool> isRun = IsOnAuto() && IsNextMatchOpen(info) ? GetRunAnswer(info, BattleType()) : false;
	if (isRun)
		return *isRun ? static_cast<void>(StartTask(MeetNextRival())) : GoToLobby(eMoveToUI::ArenaMatching);
	const ArenaPvPRow& tier = *GetCurrentArenaTier(info);
	AskAboutRun(Text("Arena_AskRun", tier.CostTicketCnt, ToCount(tier.MatchPriceValue)),
		&UIArenaSchoolBattleResultPopup::OnClick_MatchingBtn);
}

void UIArenaSchoolBattleResultPopup::OnClick_TowerReplayBtn()
{
	const bool mayRun = _isTowerNextFloor && IsOnAuto() && FindReadyFloor();
	if (mayRun && !GetRunAnswer(GameInfo::Instance(), BattleType()))
		return AskAboutRun(Text("Tower_AskRun"), &UIArenaSchoolBattleResultPopup::OnClick_TowerReplayBtn);
	GameInfo::Notes().IsArenaRun = true;
	if (_hasNextRival)
		return FightOn(MakeArenaPlan(GameInfo::Instance(), eBattleSettingType::ARENA_ATTACK));
	if (const std::optional<BattlePlan> next = FindNextFight())
		FightOn(*next);
	else
		GoToLobby(eMoveToUI::Tower_NextFloor);
}

/// Whether the team that has won may meet the floor above without another look at it.
static bool IsReadyFor(const BattlePlan& next)
{
	const GameInfo& info = GameInfo::Instance();
	return info.TowerData->GetTowerState(info) == eArenaState::NOW && // or a new season has begun below
		IsCheckStageLimitStartDeck(info, next.deck, next.Limits(), false) && !IsWorthALook(info, next);
}

std::optional<BattlePlan> UIArenaSchoolBattleResultPopup::FindReadyFloor() const
{
	const StageRow* last = TowerStage();
	if (!last)
		return std::nullopt;
	BattlePlan next = MakeStagePlan(GameInfo::Instance(), last->NextStage);
	return IsReadyFor(next) ? std::optional(std::move(next)) : std::nullopt;
}

std::optional<BattlePlan> UIArenaSchoolBattleResultPopup::FindNextFight() const
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow* stage = TowerStage();
	if (_isTowerNextFloor || !stage)
		return FindReadyFloor();
	BattlePlan again = MakeStagePlan(info, stage->ID);
	const bool isBadLuck = info.TowerResultData.bWinLose || GetOdds(info, again) <= eOdds::Costly; // else another team should go
	return isBadLuck ? std::optional(std::move(again)) : std::nullopt;
}

bool UIArenaSchoolBattleResultPopup::IsOnAuto() const
{
	const BattleManager* battle = BattleManager::Find();
	return battle && !battle->IsRePlay() && battle->AutoType() != eBattleAutoType::NONE;
}

bool UIArenaSchoolBattleResultPopup::GoesOnByItself() const
{
	const GameInfo& info = GameInfo::Instance();
	if (!IsOnAuto() || BattleManager::Instance().HasEndedRun())
		return false;
	return GetRunAnswer(info, BattleType()) == true &&
		(_isTower ? info.IsArenaRun && _isTowerNextFloor && FindReadyFloor() : ArenaResult().bWinLose && IsNextMatchOpen(info));
}

std::string UIArenaSchoolBattleResultPopup::DescribeHalt() const
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow* last = TowerStage();
	if (!IsOnAuto() || !_isTowerNextFloor || !last || FindReadyFloor())
		return {};
	const BattlePlan next = MakeStagePlan(info, last->NextStage);
	const std::string reason = GetReasonToPrepare(info, next);
	if (!reason.empty())
		return reason;
	const bool isAllowed = IsCheckStageLimitStartDeck(info, next.deck, next.Limits(), false);
	const std::string words = isAllowed ? DescribeOdds(GetForecast(info, next)) : Text("OnAck_TowerRestrictionsFailed");
	return Format("{0}: {1}", Text("IngameButton_3"), words);
}

void UIArenaSchoolBattleResultPopup::ShowNextRival(const ArenaMatchUserInfoData& rival)
{
	const GameInfo& info = GameInfo::Instance();
	const auto score = static_cast<float>(rival.UserArenaScore);
	const Forecast forecast = GetForecast(info, MakeArenaPlan(info, eBattleSettingType::ARENA_ATTACK));
	if (!rival.EnemyInfoList.empty())
		if (const UnitRow* leader = info.GameTable->FindUnit(rival.EnemyInfoList.front().UnitTableID))
			ShowTexture(kNoRewardTex, GetUnitFullTexture(leader->Icon));
	kNoRewardLabel->SetText(
		Format("{0}\n{1}\n{2}\n+{3} / -{4}", rival.UserNickName, Text("TeamPower", ToCount(rival.MatchTeamPow)),
			DescribeOdds(forecast), GetArenaResultScore(info, true, score), GetArenaResultScore(info, false, score)));
	Hide(kRewardRoot, kArenaBtnRoot);
	kNoRewardObj->SetActive(true);
	kTowerBtnRoot->SetActive(true);
	_hasNextRival = true;
	Renewal();
}

/// Gives whether the team on Auto will most likely beat him.
static TaskOf<bool> FindEasyRival()
{
	constexpr int kLikely = 80; // of a hundred; whoever may well lose points wants a closer look
	const GameInfo& info = GameInfo::Instance();
	const BattleManager* battle = BattleManager::Find();
	if (!battle || battle->AutoType() == eBattleAutoType::NONE || !IsNextMatchOpen(info))
		co_return false;
	const auto block = CommonUIManager::Instance().HoldBlock();
	const Reply found = co_await Send_ReqArenaEnemySearch(nullptr, false);
	const BattlePlan next = MakeArenaPlan(info, eBattleSettingType::ARENA_ATTACK);
	const bool isEasy = found && GetForecast(info, next).wins >= kLikely;
	co_return isEasy;
}

Task UIArenaSchoolBattleResultPopup::MeetNextRival()
{
	_wasTapped = false;
	TaskOf<bool> search = FindEasyRival();
	const bool isEasy = co_await search;
	if (!isEasy)
		co_return GoToLobby(eMoveToUI::ArenaMatching); // where he who has been found still waits
	ShowNextRival(*GameInfo::Instance().ArenaInfoData->MatchTeamInfo);
	Task look = HoldBackTaps(*kBlockBtn); // the button that starts the match stands in the same place
	co_await look;
	_secondsToGoOn = _wasTapped ? 0 : kSecondsToStop;
}

void UIArenaSchoolBattleResultPopup::FightOn(const BattlePlan& plan)
{
	const eBattleStartCheckType check = StartTypeChecker(GameInfo::Instance(), plan);
	if (!ConfirmStart(plan, check, [plan] { FManager::Instance().StartTask(LaunchBattle(plan, false)); }))
		StageRestartFailed(GameInfo::Instance(), plan, check);
}
