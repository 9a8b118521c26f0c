/*
 * Shows how an arena or tower battle ended and leads on from there. InitData reads the kind of
 * battle from the scene, InitComponent takes the rewards and fills the screen with its buttons
 * hidden, and PlayResult runs once the opening animation ends: score, rewards, buttons, then a
 * change of tier. A tap to skip only sets a flag, which the running sequence looks at. Replays use
 * the same path with the recorded scores, and without rewards.
 */
#include "game/ui/arena/UIArenaSchoolBattleResultPopup.h"

#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/base/UISounds.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/Goods.h"
#include "game/rules/Pictures.h"
#include "game/screens/Bars.h"
#include "game/state/ReplayData.h"
#include "game/ui/arena/ArenaMatching.h"
#include "game/ui/arena/ArenaPopups.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/team/BattleLaunch.h"

static constexpr float kCountSeconds = 1;
static constexpr size_t kRewardPivotCenterCnt = 5; // more begin at the left, and scroll
static constexpr int kButtonsSound = 75;

// The score ----------------------------------------------------------------------------------------------------------------

void UIArenaScoreUnit::Begin(const ArenaResultData& result)
{
	const GameInfo& info = GameInfo::Instance();
	_result = result;
	// The tier before the battle comes from the result if it names one, else from the score; the
	// one after it always follows from the score. Count dereferences _before, hence the check
	// below.
	_before = GetArenaTierOrByScore(info, result.BeforeTier, result.BeforeScore);
	_after = GetCurrentArenaTierData(info, result.AfterScore);
	if (!_before)
		throw std::runtime_error("The arena has no tiers.");
	const Color color = GetHexColor(result.bWinLose ? "52B9F5" : "FF9065");
	kAddScoreLabel->SetColor(color);
	kCurScoreLabel->SetColor(color);
	::SetActive(kScoreUpGauge, IsRising());
	::SetActive(kScoreDownGauge, !IsRising());
	// Puts the gauge and score at their starting values. It also writes a gain of zero, which the
	// next line wipes until the counting begins.
	Count(0);
	kAddScoreLabel->SetText("");
}

void UIArenaScoreUnit::Count(float share)
{
	const GameInfo& info = GameInfo::Instance();
	const auto start = static_cast<float>(_result.BeforeScore);
	// Going from 1000 to 1040, a share of 0.5 gives 1020 and a gain of 20. The gauge uses the
	// exact value and moves smoothly, while the labels show whole points.
	const float exact = start + share * (static_cast<float>(_result.AfterScore) - start);
	const auto score = static_cast<int>(exact);
	// At the start the tier is the one held before the battle, which need not be the one the score
	// alone would give. After that it follows the counted score, so the gauge changes tier on the
	// way.
	const ArenaPvPRow& tier = share > 0 ? *GetCurrentArenaTierData(info, score) : *_before;
	// Both values are measured in the tier now shown. Rising from 0.6 to 0.8, the gauge stays at
	// 0.6 and the bar behind it reaches 0.8; falling from 0.6 to 0.4, the gauge shrinks to 0.4 and
	// the bar stays at 0.6.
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
	// Also brings a skipped count to its end. After a gain Count leaves the gauge at the old value
	// with the bar showing the rest, so once the bars are hidden the gauge is drawn again at the
	// final one.
	Count(1);
	Hide(kScoreUpGauge, kScoreDownGauge);
	ShowGauge(*_after, GetTierProgress(GameInfo::Instance(), *_after, static_cast<float>(_result.AfterScore)));
}

void UIArenaScoreUnit::ShowGauge(const ArenaPvPRow& tier, float value)
{
	// Without a next tier there is no goal to show, and the gauge is full whatever the value.
	if (const ArenaPvPRow* next = GetNextArenaTier(GameInfo::Instance(), tier))
		kScoreGaugeUnit->InitGaugeUnit(value, ToCount(next->ReqScore));
	else
		kScoreGaugeUnit->InitGaugeUnit(1);
}

TaskHandle UIArenaScoreUnit::AnnounceTier() const
{
	// An empty handle means there is nothing to announce: the tier is the same, or the score does
	// not decide it.
	if (_before == _after || !DoesScoreDecideTier(GameInfo::Instance(), _result.BeforeScore, _result.AfterScore))
		return {};
	return FManager::Instance().ShowUI<UIArenaTierUpDownPopup>(
		[before = _before, after = _after, from = _result.BeforeScore, to = _result.AfterScore](
			UIArenaTierUpDownPopup& popup) { popup.SetTierData(*before, *after, from, to); });
}

// The screen ---------------------------------------------------------------------------------------------------------------

void UIArenaSchoolBattleResultPopup::InitData()
{
	// Without a battle in the scene this falls back to an arena result with floor 0.
	const BattleManager* battle = BattleManager::Find();
	_isReplay = battle && battle->IsRePlay();
	_battleStage = battle ? battle->Stage() : nullptr;
	SetData(battle && battle->BattleType() == eBattleType::QUEST_ARENA_TOWER, _battleStage ? _battleStage->Section : 0);
}

/// A replay outlives the session in which its result came.
ArenaResultData UIArenaSchoolBattleResultPopup::ArenaResult() const
{
	const GameInfo& info = GameInfo::Instance();
	// Works on a copy, so the recorded values of a replay do not overwrite the result in GameInfo.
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

void UIArenaSchoolBattleResultPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// Takes the rewards out of the shared notes, so that no later screen shows them again. A
	// replay then drops them.
	_rewardList = std::exchange(GameInfo::Notes().RewardList, {});
	if (_isReplay)
		_rewardList.clear();
	_onClickSkip = false;
	// The ways on stay hidden until ShowButtons, after the score and the rewards.
	Hide(kBlockBtn, kArenaBtnRoot, kTowerBtnRoot, kBackLobbyObj, kReplayBtnRoot);
	TopBarUnit()->ChangeTab(static_cast<int>(_isTower ? eBattleType::QUEST_ARENA_TOWER : eBattleType::QUEST_ARENA_BATTLE), 0);

	const bool hasWon = _isTower ? info.TowerResultData.bWinLose : ArenaResult().bWinLose;
	kResultList.at(0)->SetActive(hasWon);
	kResultList.at(1)->SetActive(!hasWon);
	kTowerRoot->SetActive(_isTower);
	kArenaScoreRoot->SetActive(!_isTower);
	if (_isTower)
	{
		const StageRow* stage = TowerStage();
		// Rewards stand for a cleared floor here. The next one is offered unless the stage is
		// known and names no successor.
		_isTowerNextFloor = !_rewardList.empty() && (!stage || stage->NextStage > 0);
		kTowerFloorLabel->SetText(Format("{0:00}F", stage && stage->Section > 0 ? stage->Section : _towerFloor));
		kTowerClearTurnRoot->SetActive(hasWon && info.TowerResultData.ClearTurn > 0);
		kTowerClearTurnLabel->SetText(std::to_string(info.TowerResultData.ClearTurn));
	}
	else
		kArenaScoreRoot->Begin(ArenaResult());
	kMatchingBtn->SetActive(!_isReplay);
	kTowerReplayBtn->SetActive(!_isReplay);
	UpdateRewardList();
}

void UIArenaSchoolBattleResultPopup::Renewal()
{
	kTowerReplayBtnLabel->SetText(Text(_isTowerNextFloor ? "IngameButton_3" : "IngameButton_1"));
}

void UIArenaSchoolBattleResultPopup::UpdateRewardList()
{
	kRewardRoot->SetActive(!_rewardList.empty());
	kNoRewardObj->SetActive(_rewardList.empty() && !_isReplay);
	GrowRows(kRewardItemList, _rewardList.size(),
		[this](UIBattleResultItemListSlot& slot, size_t i) { slot.InitSlot(static_cast<int>(i), _rewardList[i]); });
	// The items are placed first, then the old bounds are dropped, and only then is the position
	// reset, as it depends on both the bounds and the pivot. Five rewards are centred; six begin
	// at the left.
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
		// Counts by frame time and not by frames, so the length is the same at any frame rate.
		// With frames of 0.4 seconds the sum runs 0.4, 0.8, 1.2, and the last is capped at a share
		// of 1.
		for (float elapsed = 0; elapsed < kCountSeconds && !_onClickSkip;)
		{
			elapsed += GetWorld().FrameTime();
			kArenaScoreRoot->Count(std::min(elapsed / kCountSeconds, 1.0f));
			co_await NextFrame();
		}
		kArenaScoreRoot->Finish();
	}
	if (!_rewardList.empty())
	{
		// The skip flag is passed as a question and not as a value, because the tap can come while
		// the rewards are being revealed.
		Task reveal = RevealRewards(kRewardItemList, [this] { return _onClickSkip; });
		co_await reveal;
	}
	ShowButtons();
	if (!_isTower)
		co_await kArenaScoreRoot->AnnounceTier();
	Task look = HoldBackTaps(*kBlockBtn);
	co_await look;
}

void UIArenaSchoolBattleResultPopup::ShowButtons()
{
	// A replay does not offer itself again, and an arena battle offers one only if its recording
	// is there.
	kReplayBtnRoot->SetActive(!_isTower && !_isReplay && GameInfo::Instance().ArenaReplayData);
	(_isTower ? kTowerBtnRoot : kArenaBtnRoot)->SetActive(true);
	kBackLobbyObj->SetActive(true);
	UISounds::Instance().PlayUISnd(kButtonsSound);
}

void UIArenaSchoolBattleResultPopup::OnClick_SkipBtn() { _onClickSkip = true; }

// The ways on --------------------------------------------------------------------------------------------------------------

void UIArenaSchoolBattleResultPopup::CloseUI()
{
	// A destination already planned wins over the return to the tower or the arena.
	const eMoveToUI planned = GameInfo::Instance().LobbyOpenUI;
	GoToLobby(planned != eMoveToUI::NONE ? planned : _isTower ? eMoveToUI::Tower : eMoveToUI::Arena);
}

void UIArenaSchoolBattleResultPopup::GoToLobby(eMoveToUI screen)
{
	ScreenNotes& notes = GameInfo::Notes();
	// During an auto battle the destination is only noted, and the summary of the run is shown
	// before the player leaves.
	if (!notes.AutoBattleData.RunAutoBattle)
		return notes.MoveToLobby(screen);
	notes.SetLobbyOpenUI(screen);
	Manager().ShowUI(eScreen::AutoBattleResultPopup);
}

void UIArenaSchoolBattleResultPopup::OnClick_LobbyBtn() { GameInfo::Notes().MoveToLobby(); }

void UIArenaSchoolBattleResultPopup::OnClick_ReplayBtn() { ShowArenaReplay(); }

void UIArenaSchoolBattleResultPopup::OnClick_TowerReplayBtn()
{
	if (_isTowerNextFloor)
		GoToLobby(eMoveToUI::Tower_NextFloor);
	else
		RetryFloor();
}

void UIArenaSchoolBattleResultPopup::RetryFloor()
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow* stage = TowerStage();
	if (!stage)
		return;
	const BattlePlan plan = MakeStagePlan(info, stage->ID);
	const eBattleStartCheckType check = StartTypeChecker(info, plan);
	// The plan is copied into the callback, since the launch can come after this method has
	// returned. If ConfirmStart refuses, the reason in `check` goes to StageRestartFailed.
	if (!ConfirmStart(check, [plan] { FManager::Instance().StartTask(LaunchBattle(plan, false)); }))
		StageRestartFailed(info, plan, check);
}
