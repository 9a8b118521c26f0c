#include "game/ui/result/UIBattleResultPopup.h"

#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/base/UISounds.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/Levels.h"
#include "game/rules/School.h"
#include "game/rules/StageNames.h"
#include "game/rules/Stages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/framework/Bars.h"
#include "game/ui/lobby/profile/UIUserRankUpPopup.h"
#include "game/ui/result/UIGuideStageFailedPopup.h"
#include "game/ui/team/BattleLaunch.h"
#include "game/ui/tutorial/Tutorial.h"

using enum eBattleType;

static constexpr int kResultSound = 21, kStarSound = 69, kUserExpSound = 71, kButtonsSound = 75;
static constexpr float kUserExpSeconds = 1, kUnitExpSeconds = 1.5f, kBreath = 0.1f;
static constexpr size_t kRewardPivotCenterCount = 5;

// The account's experience ------------------------------------------------------------------------------------------------

void ResultUserExpPanel::Show(const ExpData& gain, int level, int exp)
{
	const GameInfo& info = GameInfo::Instance();
	const bool isMax = level >= info.GameConfig.AccountMaxLevel;
	kUserLevelLabel->SetText(Text("RankNow", level));
	kUserLevelUpObj->SetActive(level > gain.BeforeLv);
	kUserExpUpGauge->SetFillAmount(isMax ? 1 : GetAccountLevelExpGauge(info, level, exp));
	kUserExpGauge->SetFillAmount(isMax ? 1 : level > gain.BeforeLv ? 0 : GetAccountLevelExpGauge(info, level, gain.BeforeExp));
	kUserGetExpLabel->SetText(isMax ? Text("ArtifactsCreate_BtnCntMax") : ToCount(exp - gain.BeforeExp, true));
}

void ResultUserExpPanel::ShowBefore(const ExpData& gain)
{
	Show(gain, gain.BeforeLv, gain.BeforeExp);
	if (gain.BeforeLv < GameInfo::Instance().GameConfig.AccountMaxLevel)
		kUserGetExpLabel->SetText("");
}

Task ResultUserExpPanel::CountUp(ExpData gain, std::function<bool()> isSkipped)
{
	const GameInfo& info = GameInfo::Instance();
	if (gain.BeforeExp < gain.AfterExp)
		UISounds::Instance().PlayUISnd(kUserExpSound);
	for (float elapsed = 0; elapsed < kUserExpSeconds && !isSkipped(); elapsed += GetWorld().FrameTime())
	{
		const int exp =
			gain.BeforeExp + TruncateToInt(elapsed / kUserExpSeconds * static_cast<float>(gain.AfterExp - gain.BeforeExp));
		const int level =
			std::max(gain.BeforeLv, std::min(GetCurrentLevel(info, info.GameConfig.AccountLevelUpGroup, exp), gain.AfterLv));
		if (level >= info.GameConfig.AccountMaxLevel)
			break;
		Show(gain, level, exp);
		co_await NextFrame();
	}
	Show(gain, gain.AfterLv, gain.AfterExp);
	kUserExpGauge->SetFillAmount(kUserExpUpGauge->FillAmount());
}

// Layout ------------------------------------------------------------------------------------------------------------------

bool UIBattleResultPopup::IsLesson() const
{
	return _battleType != QUEST_ROGUELITE && _battleType != QUEST_SCHOOL_RAID && _battleType != QUEST_TACTICS_ANALYSIS;
}

void UIBattleResultPopup::InitComponent()
{
	GameInfo& info = GameInfo::Instance();
	_sequence.Cancel();
	_isFinished = _isSkipped = false;
	_rewards = SortBattleRewards(info.RewardList);
	info.RewardList.clear();
	_battleType = info.BattleType;
	_result = info.BattleResultData;
	_playMultipleIndex = info.SelectMultipleIndex;
	const BattleManager* battle = BattleManager::Find();
	_stage = battle ? battle->Stage() : info.GameTable->FindStage(info.SelectStageTableId);
	if (!_stage)
		throw std::runtime_error("There is no stage whose result could be shown.");
	_nextStage = IsLesson() && _result.bStageClear && !info.AutoBattleData.RunAutoBattle ? FindNextStage(info, *_stage) : nullptr;
	if (TopBar* bar = TopBarUnit())
		bar->ChangeTab(static_cast<int>(_battleType), 0);
	SetRootUI();
	SetBattleUI();
}

void UIBattleResultPopup::SetRootUI()
{
	const bool isTactics = _battleType == QUEST_TACTICS_ANALYSIS;
	const bool hasVerdict = !isTactics && _battleType != QUEST_SCHOOL_RAID;
	const bool isWon = hasVerdict && _result.bStageClear, isLost = hasVerdict && !_result.bStageClear;
	const bool isChallenge = _battleType == QUEST_CHAL_CAM || _battleType == QUEST_CHAL_DUN;
	const bool hasGains = IsLesson() && isWon;
	Hide(kBlockBtn, kStageBtnsRoot, kBackLobbyObj, kGoldObj);
	kWinSpr->SetActive(isWon);
	kLoseSpr->SetActive(isLost);
	kFinishSpr->SetActive(!hasVerdict);
	kWinLineObj->SetActive(isWon && !isChallenge);
	kChallLineObj->SetActive(isWon && isChallenge);
	kLoseLineObj->SetActive(isLost);
	kStageNameRoot->SetActive(!isTactics);
	kMissionRoot->SetActive(hasGains && _stage->StarType == eStarType::YELLOW_STAR);
	kChallStarRoot->SetActive(hasGains && _stage->StarType == eStarType::PURPLE_STAR);
	kUserExpRoot->SetActive(hasGains);
	kUnitExpRoot->SetActive(hasGains);
	kBossTotalDmgRoot->SetActive(!hasVerdict);
	kTacticsRankRoot->SetActive(isTactics);
	kRewardRoot->SetActive(!_rewards.icons.empty());
	kGoldObjRoot->SetActive(_rewards.gold > 0);
}

void UIBattleResultPopup::SetBattleUI()
{
	const GameInfo& info = GameInfo::Instance();
	for (UIGuerrillaCampaignUnit* badge : kGuerrillaCampaignUnits)
		badge->SetStageUnit(static_cast<int>(_stage->Type));
	ShowBonus(*kUnitExpBonusLabel, eAccountOptionType::AOUp_Stage_UnitExp);
	ShowBonus(*kGoldBonusLabel, eAccountOptionType::AOUp_Stage_Gold);
	ShowGains();

	const BattleManager* battle = BattleManager::Find();
	kBossTotalDmgLabel->SetText(ToCount(battle ? battle->Model().Field().RaidTotalDamage : 0, true));
	if (_battleType == QUEST_TACTICS_ANALYSIS)
		kTacticsRankSpr->SetSprite(GetTacticsRankBSpr(battle ? battle->Model().Field().TacticsRaidLevel : 1));

	const bool isRepeated = info.AutoBattleData.RunAutoBattle;
	const bool isFree = _battleType == QUEST_TACTICS_ANALYSIS || _battleType == QUEST_ROGUELITE;
	kExitBtn->SetActive(!_nextStage && !isRepeated);
	kReplayBtn_Noitem->SetActive(isFree && !isRepeated);
	kReplayBtn->SetActive(!isFree && !isRepeated);
	kReplayTicketUnit->InitTicketUnit(_stage->CostTicket, GetStageCost(info, *_stage) * _playMultipleIndex, true);
	kNextBtn->SetActive(_nextStage != nullptr);
	if (_nextStage)
		kNextTicketUnit->InitTicketUnit(
			_nextStage->CostTicket, GetStageCost(info, *_nextStage) * NextMultiple(*_nextStage), true);
	kBlocks->Reposition();
}

void UIBattleResultPopup::ShowGains()
{
	for (const std::vector<Object*>& stars : { kClearMissionSprList, kChallStarSprList })
		for (size_t i = 0; i < stars.size(); i++)
			stars[i]->SetActive(static_cast<int>(i) < _result.StarCount);
	if (IsLesson() && _result.bStageClear)
	{
		kUserExpRoot->ShowBefore(_result.UserExpData);
		FillRows(kResultUnitList, _result.UnitExpDataList.size(), [this](UIBattleResultUnitSlot& row, size_t i) {
			row.UpdateSlot_Init(static_cast<int>(i), _result.UnitExpDataList[i]);
		});
	}
	UpdateRewardList(_rewards.icons.size());
}

void UIBattleResultPopup::ShowBonus(Label& label, eAccountOptionType type) const
{
	const float bonus = GetStageRewardBonus(GameInfo::Instance(), type, *_stage);
	ShowText(&label, bonus > 0 ? "+" + GetAccountOptionValueString(EnumName(type), bonus) : "");
}

void UIBattleResultPopup::UpdateRewardList(size_t count)
{
	kGoldLabel->SetText(ToCount(_rewards.gold, true));
	GrowRows(kRewardItemList, count,
		[this](UIBattleResultItemListSlot& row, size_t i) { row.InitSlot(static_cast<int>(i), _rewards.icons[i]); });
	kRewardGrid->Reposition();
	kRewardScollView->contentPivot = count > kRewardPivotCenterCount ? ePivot::Left : ePivot::Center;
	kRewardScollView->InvalidateBounds();
	kRewardScollView->ResetPosition();
}

void UIBattleResultPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	kStageNameLabel->SetText(_battleType == QUEST_SCHOOL_RAID
			? Text("LobbySubMenu_SchoolRaid")
			: GetStageName(info, StageInfoData(info, _stage->ID), static_cast<int>(info.SelectChallengeMissionList.size())));
	_shownTickets = CountTickets(info, _stage->CostTicket);
	kReplayTicketUnit->SetCount(true);
	if (_nextStage)
		kNextTicketUnit->SetCount(true);
	kRepeatLoop->SetAutoBattleUI();
}

/// Tickets come back by themselves, and are bought in popups that leave this screen as it is.
void UIBattleResultPopup::OnFrame()
{
	if (_stage && CountTickets(GameInfo::Instance(), _stage->CostTicket) != _shownTickets)
		Renewal();
}

// The show ----------------------------------------------------------------------------------------------------------------

void UIBattleResultPopup::PlayStarSound(eStarType type, int index) const
{
	if (_result.bStageClear && _stage->StarType == type && index < _result.StarCount)
		UISounds::Instance().PlayUISnd(kStarSound);
}

void UIBattleResultPopup::OnClick_SkipBtn()
{
	_isSkipped = true;
	kBlockBtn->SetActive(false);
}

Task UIBattleResultPopup::PlayResult()
{
	const GameInfo& info = GameInfo::Instance();
	const bool isLost = IsLesson() && !_result.bStageClear;
	kBlockBtn->SetActive(true);
	if (IsLesson() && _result.bStageClear)
		co_await PlayExperience();
	kGoldObj->SetActive(true);
	Task reveal = RevealRewards(kRewardItemList, [this] { return _isSkipped; });
	co_await reveal;
	kBlockBtn->SetActive(false);
	if (isLost && _battleType != QUEST_TUTORIAL)
	{
		const TaskHandle advice =
			Manager().ShowUI<UIGuideStageFailedPopup>([](UIGuideStageFailedPopup& popup) { popup.SetData("StageFail"); });
		co_await advice; // so that a run's stop message opens above it
	}

	const bool isRepeated = info.AutoBattleData.RunAutoBattle;
	kBackLobbyObj->SetActive(true);
	const bool hasOpened = IsLesson() && !isLost && !isRepeated && !info.ContentsOpenList.empty();
	if (!hasOpened || !PlayTutorial(eTutorialStep::Contents_Open_GoToLobby))
		ShowButtons();
	_isFinished = true;
	if (isRepeated)
		kRepeatLoop->CheckCanStartAuto(isLost);
}

Task UIBattleResultPopup::PlayExperience()
{
	UISounds::Instance().PlayUISnd(kResultSound);
	Task counting = kUserExpRoot->CountUp(_result.UserExpData, [this] { return _isSkipped; });
	co_await counting;
	if (_result.UserExpData.BeforeLv < _result.UserExpData.AfterLv)
		co_await ShowRankUp();

	const std::span rows(kResultUnitList.data(), std::min(kResultUnitList.size(), _result.UnitExpDataList.size()));
	if (!_isSkipped)
	{
		co_await RealSeconds(kBreath);
		const auto running = std::make_shared<size_t>(rows.size());
		for (UIBattleResultUnitSlot* row : rows)
			row->StartLevelUpAsyncTask(kUnitExpSeconds, [running] { --*running; });
		co_await Until([&] { return *running == 0 || _isSkipped; });
	}
	for (UIBattleResultUnitSlot* row : rows)
		row->StopLevelupAsyncTask();
	if (!_isSkipped)
		co_await RealSeconds(kBreath);
}

Task UIBattleResultPopup::ShowRankUp()
{
	GameInfo& info = GameInfo::Instance();
	const ExpData gain = _result.UserExpData;
	QueueRankUpNotices(info, gain.BeforeLv, gain.AfterLv);
	if (info.AutoBattleData.RunAutoBattle)
		co_return;
	const TaskHandle opening =
		Manager().ShowUI<UIUserRankUpPopup>([gain](UIUserRankUpPopup& popup) { popup.SetData(gain.BeforeLv, gain.AfterLv); });
	co_await opening;
	co_await Until([this] { return !Manager().IsActiveUI<UIUserRankUpPopup>(); });
}

void UIBattleResultPopup::ShowButtons()
{
	SetActive(kStageBtnsRoot, true);
	kStageBtnsRoot->Reposition();
	UISounds::Instance().PlayUISnd(kButtonsSound);
}

// Ways out ----------------------------------------------------------------------------------------------------------------

int UIBattleResultPopup::NextMultiple(const StageRow& next) const
{
	return ClampMultiple(GameInfo::Instance(), next, _playMultipleIndex);
}

void UIBattleResultPopup::Send_StageStart(int stageId, int multiple)
{
	const GameInfo& info = GameInfo::Instance();
	BattlePlan plan = MakeStagePlan(info, stageId, info.SelectChallengeMissionList);
	plan.multiple = multiple;
	if (const DeckRef stored = info.GetDeckData(plan.deck.DeckID); stored && plan.IsRoguelite())
		plan.deck = *stored;
	const eBattleStartCheckType result = StartTypeChecker(info, plan);
	const auto start = [self = Ref<UIBattleResultPopup>(this), plan] {
		if (self && !self->_start.IsRunning())
			self->_start.Start(LaunchBattle(plan, false));
	};
	if (!ConfirmStart(info, result, start))
		StageRestartFailed(info, plan, result);
}

void UIBattleResultPopup::CloseUI()
{
	if (GameInfo& info = GameInfo::Instance(); !info.AutoBattleData.RunAutoBattle) // a run's summary does it
		info.SetLobbyOpenUI(_battleType, _stage);
	GoToLobby();
}

void UIBattleResultPopup::OnClick_LobbyBtn()
{
	GameInfo::Instance().ResetLobbyOpenUI();
	GoToLobby();
}

void UIBattleResultPopup::GoToLobby()
{
	if (GameInfo::Instance().AutoBattleData.RunAutoBattle)
		kRepeatLoop->EndRun();
	else
		Application::Instance().LoadScene(eSceneType::Lobby, "Lobby");
}
