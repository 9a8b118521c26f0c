/*
 * Prepares the result screen, keeps its costs up to date and handles the ways out. InitComponent
 * takes the outcome from GameInfo and works out the stage, the rewards and the next stage;
 * SetRootUI then chooses the visible blocks and SetBattleUI fills them, so both depend on those
 * members being set. The show itself starts separately, when the opening animation has ended. A
 * new battle goes through Send_StageStart, while leaving goes through GoToLobby, which treats a
 * run of repeated battles differently.
 */
#include "game/ui/result/UIBattleResultPopup.h"

#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/battle/scene/flow/BattleLoader.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/Goods.h"
#include "game/rules/School.h"
#include "game/rules/StageNames.h"
#include "game/rules/Stages.h"
#include "game/screens/Bars.h"
#include "game/state/SchoolData.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/team/BattleLaunch.h"

using enum eBattleType;

static constexpr size_t kRewardPivotCenterCount = 5;

// Layout ------------------------------------------------------------------------------------------------------------------

bool UIBattleResultPopup::IsLesson() const
{
	return _battleType != QUEST_ROGUELITE && _battleType != QUEST_SCHOOL_RAID && _battleType != QUEST_TACTICS_ANALYSIS;
}

void UIBattleResultPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// The old show goes before the flags are reset, since it would set _isFinished for a result
	// that is no longer on the screen.
	_sequence.Cancel();
	_isFinished = _isSkipped = false;
	_battleType = info.BattleOrder.BattleType;
	// A copy, so the screen keeps its figures even if GameInfo receives another result.
	_result = info.BattleResultData;
	_playMultipleIndex = info.BattleOrder.SelectMultipleIndex;
	const BattleManager* battle = BattleManager::Find();
	// The battle itself knows its stage best; without one, the stage chosen in the order is looked
	// up in the table.
	_stage = battle ? battle->Stage() : info.GameTable->FindStage(info.BattleOrder.SelectStageTableId);
	if (!_stage)
		throw std::runtime_error("There is no stage whose result could be shown.");
	const bool isFirst = _result.bStageClear && _result.IsFirstClear;
	// The drops for a first clear are handed over only when this victory was the first. The sorted
	// result then tells through firstVictory how many icons carry that mark.
	_rewards = SortBattleRewards(
		info.RewardList, isFirst ? info.GameTable->FindAllRandom(_stage->FirstDropID) : std::vector<const RandomRow*>());
	// Has to follow the sorting, which reads the rewards. From here on _rewards is the screen's
	// own record of them.
	GameInfo::Notes().RewardList.clear();
	// Null after a loss, during a run and in modes without lessons. The button is hidden then, and
	// it must be, because its handler dereferences the pointer.
	_nextStage = IsLesson() && _result.bStageClear && !info.AutoBattleData.RunAutoBattle ? FindNextStage(info, *_stage) : nullptr;
	if (TopBar* bar = TopBarUnit())
		bar->ChangeTab(static_cast<int>(_battleType), 0);
	SetRootUI();
	SetBattleUI();
}

void UIBattleResultPopup::SetRootUI()
{
	const bool isTactics = _battleType == QUEST_TACTICS_ANALYSIS;
	// Raid and analysis have neither victory nor defeat and show the finish sprite with the total
	// damage. Roguelite does have a verdict but is no lesson, so a victory there shows the win
	// sprite without stars or experience.
	const bool hasVerdict = !isTactics && _battleType != QUEST_SCHOOL_RAID;
	const bool isWon = hasVerdict && _result.bStageClear, isLost = hasVerdict && !_result.bStageClear;
	const bool isChallenge = _battleType == QUEST_CHAL_CAM || _battleType == QUEST_CHAL_DUN;
	const bool hasGains = IsLesson() && isWon;
	Hide(kBlockBtn, kStageBtnsRoot, kBackLobbyObj);
	// These rows stay hidden until PlayResult has counted the experience.
	for (Object* row : kLateObjList)
		row->SetActive(false);
	kWinSpr->SetActive(isWon);
	kLoseSpr->SetActive(isLost);
	kFinishSpr->SetActive(!hasVerdict);
	kWinLineObj->SetActive(isWon && !isChallenge);
	kChallLineObj->SetActive(isWon && isChallenge);
	kLoseLineObj->SetActive(isLost);
	kStageNameRoot->SetActive(!isTactics);
	const bool hasStars = hasGains && _stage->StarType == eStarType::YELLOW_STAR;
	const bool hasChallengeStars = hasGains && _stage->StarType == eStarType::PURPLE_STAR;
	kMissionRoot->SetActive(hasStars);
	kChallStarRoot->SetActive(hasChallengeStars);
	kStageNameRoot->SetLocalPosition(Vec3(hasStars || hasChallengeStars ? 364 : 34, -120, 0)); // below them or the verdict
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
	// The raid was over before its reward time, so the title says so in place of the usual one for
	// the damage.
	const bool isTooLate =
		_battleType == QUEST_SCHOOL_RAID && info.SchoolData->RaidRewardTime > info.ServerData.SchoolRaidEndTime;
	kBossTotalDmgTitle->SetKey(isTooLate ? "Result_TooLate" : "Hud_TotalDamage");
	kBossTotalDmgLabel->SetText(ToCount(battle ? battle->Model().Field().RaidTotalDamage : 0));
	if (_battleType == QUEST_TACTICS_ANALYSIS)
		kTacticsRankSpr->SetSprite(GetTacticsRankBSpr(battle ? battle->Model().Field().TacticsRaidLevel : 1));

	const bool isRepeated = info.AutoBattleData.RunAutoBattle;
	const bool isFree = _battleType == QUEST_TACTICS_ANALYSIS || _battleType == QUEST_ROGUELITE;
	kExitBtn->SetActive(_battleType == QUEST_TACTICS_ANALYSIS);
	kReplayBtn_Noitem->SetActive(isFree && !isRepeated);
	kReplayBtn->SetActive(!isFree && !isRepeated);
	// The price grows with the multiple: a stage that costs 10 takes 30 tickets at a multiple of
	// 3. The next stage below uses its own clamped multiple, the same one that its button sends.
	kReplayTicketUnit->InitTicketUnit(_stage->CostTicket, GetStageCost(info, *_stage) * _playMultipleIndex, true);
	kNextBtn->SetActive(_nextStage != nullptr);
	if (_nextStage)
		kNextTicketUnit->InitTicketUnit(
			_nextStage->CostTicket, GetStageCost(info, *_nextStage) * NextMultiple(*_nextStage), true);
	kBlocks->Reposition();
}

void UIBattleResultPopup::ShowGains()
{
	// Both lists are lit from the same count, as SetRootUI shows at most one of them. With two
	// stars, indexes 0 and 1 are on and the rest are off.
	for (const std::vector<Object*>& stars : { kClearMissionSprList, kChallStarSprList })
		for (size_t i = 0; i < stars.size(); i++)
			stars[i]->SetActive(static_cast<int>(i) < _result.StarCount);
	if (IsLesson() && _result.bStageClear)
	{
		kUserExpRoot->ShowBefore(_result.UserExpData);
		// The rows start from the state before the gain, from which PlayExperience counts up.
		FillRows(kResultUnitList, _result.UnitExpDataList.size(), [this](UIBattleResultUnitSlot& row, size_t i) {
			row.UpdateSlot_Init(static_cast<int>(i), _result.UnitExpDataList[i]);
		});
	}
	UpdateRewardList(_rewards.icons.size());
}

void UIBattleResultPopup::ShowBonus(Label& label, eAccountOptionType type) const
{
	const GameInfo& info = GameInfo::Instance();
	const BattleManager* battle = BattleManager::Find();
	// The bonus depends on the day, so the battle's own time is used where there is a battle, and
	// the current server time otherwise.
	const DateTime day = battle ? BattleLoader::BeginOf(*battle) : GetCurrentServerTime(info);
	const float bonus = GetStageRewardBonus(info, type, *_stage, day);
	ShowText(&label, bonus > 0 ? "+" + GetAccountOptionValueString(EnumName(type), bonus) : "");
}

void UIBattleResultPopup::UpdateRewardList(size_t count)
{
	kGoldLabel->SetText(ToCount(_rewards.gold, true));
	GrowRows(kRewardItemList, count, [this](UIBattleResultItemListSlot& row, size_t i) {
		// The icons of a first victory come at the front of the list: with firstVictory at 2, rows
		// 0 and 1 are marked.
		row.InitSlot(static_cast<int>(i), _rewards.icons[i], i < _rewards.firstVictory);
	});
	kRewardGrid->Reposition();
	// Up to five icons are centred; from the sixth on the list starts at the left. The grid has to
	// be laid out before the bounds are measured again, and the position is reset last, against
	// the new bounds.
	kRewardScollView->contentPivot = count > kRewardPivotCenterCount ? ePivot::Left : ePivot::Center;
	kRewardScollView->InvalidateBounds();
	kRewardScollView->ResetPosition();
}

void UIBattleResultPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const size_t handicaps = info.BattleOrder.SelectChallengeMissionList.size();
	kStageNameLabel->SetText(_battleType == QUEST_SCHOOL_RAID
			? Text("LobbySubMenu_SchoolRaid")
			: GetStageName(info, StageInfoData(info, _stage->ID), static_cast<int>(handicaps)));
	// Remembered for OnFrame, which compares it with the present count; left unchanged, it would
	// cause a redraw each frame after the first difference.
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

// Ways out ----------------------------------------------------------------------------------------------------------------

int UIBattleResultPopup::NextMultiple(const StageRow& next) const
{
	return ClampMultiple(GameInfo::Instance(), next, _playMultipleIndex);
}

void UIBattleResultPopup::Send_StageStart(int stageId, int multiple)
{
	const GameInfo& info = GameInfo::Instance();
	BattlePlan plan = MakeStagePlan(info, stageId, info.BattleOrder.SelectChallengeMissionList);
	plan.multiple = multiple;
	// A roguelite plan fights with the deck as it is stored. If none is stored under that id, the
	// plan keeps the deck it was made with.
	if (const DeckRef stored = info.GetDeckData(plan.deck.DeckID); stored && plan.IsRoguelite())
		plan.deck = *stored;
	const eBattleStartCheckType result = StartTypeChecker(info, plan);
	// May run later, after a confirmation, so it holds its own copy of the plan and a reference
	// that tells whether the popup still exists. A second call during a launch does nothing, so
	// the battle isn't started twice.
	const auto start = [self = Ref<UIBattleResultPopup>(this), plan] {
		if (self && !self->_start.IsRunning())
			self->_start.Start(LaunchBattle(plan, false));
	};
	if (!ConfirmStart(result, start))
		StageRestartFailed(info, plan, result);
}

void UIBattleResultPopup::CloseUI()
{
	// Notes the mode and the stage, so that the lobby can open where the player came from.
	if (const GameInfo& info = GameInfo::Instance(); !info.AutoBattleData.RunAutoBattle) // a run's summary does it
		GameInfo::Notes().SetLobbyOpenUI(_battleType, _stage);
	GoToLobby();
}

void UIBattleResultPopup::OnClick_LobbyBtn()
{
	// Unlike CloseUI, this drops the noted place before leaving.
	GameInfo::Notes().ResetLobbyOpenUI();
	GoToLobby();
}

void UIBattleResultPopup::GoToLobby()
{
	// During a run the loop panel takes over the exit, and the lobby isn't loaded from here.
	if (GameInfo::Instance().AutoBattleData.RunAutoBattle)
		kRepeatLoop->EndRun();
	else
		Application::Instance().LoadScene(eSceneType::Lobby);
}
