/*
 * Runs the tower's main window: loads the season's state, draws the floors and the selected
 * floor's ranking or boss, and starts battles. WaitShowCheck has to finish before InitComponent,
 * as it fills the stage list and the season flags that the opening steps then use up. Later taps
 * change the selection or ask for a scroll, fetch a ranking if needed, and end in Renewal, which
 * redraws from GameInfo. The list starts with the top floor, so indexes and floor numbers run in
 * opposite directions.
 */
#include "game/ui/tower/UITowerPopup.h"

#include "engine/core/Random.h"
#include "game/base/Formats.h"
#include "game/requests/TowerRequests.h"
#include "game/rules/BattleStart.h"
#include "game/rules/StageChoice.h"
#include "game/rules/TimeTexts.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/tower/TowerPopups.h"
#include "game/ui/tutorial/Tutorial.h"

// Rankings are requested and looked up by floor number, and 0 is the number for all floors
// together.
static constexpr int kWholeTower = 0;
static constexpr int kRankingFreshSeconds = 3;
static constexpr float kIdleCrossFade = 0.15f;

// Once all 50 floors are passed this is 51, which has no row. IndexOfFloor then uses its fallback
// and RankingOf returns null.
static int ChallengeFloor() { return GameInfo::Instance().TowerData->Floor + 1; }

/// Null for a floor without one. The top floor's is that of the whole tower.
static const std::vector<TowerRankingData>* RankingOf(int floor)
{
	const GameInfo& info = GameInfo::Instance();
	return floor < kTopFloor ? info.TowerData->GetRankingList(info, floor) : nullptr;
}

// Opening ------------------------------------------------------------------------------------------------------------------

void UITowerPopup::OnAwake()
{
	kFloorFList->Connect([this] { return _stageList.size(); },
		[this](UITowerFloorListSlot& row, int index) {
			// The selection and progress are read whenever a row is drawn, so refreshing the list
			// is enough to move the selection mark.
			row.UpdateSlot(index, _floorIndex, GameInfo::Instance().TowerData->Floor, *_stageList[static_cast<size_t>(index)],
				[this](int tapped) { OnCallBack_FloorSlot(tapped); });
		});
}

Task UITowerPopup::WaitShowCheck()
{
	const bool isUpToDate = co_await CatchUp();
	if (!isUpToDate)
		co_return GiveUpOpening(*this);
	const GameInfo& info = GameInfo::Instance();
	_stageList = GetChapterStages(info, eBattleType::QUEST_ARENA_TOWER, info.ServerData.TowerChapter);
	std::erase_if(_stageList, [](const StageRow* row) { return row->Section > kTopFloor; });
	// Puts the top floor at index 0, which the row layout and IndexOfFloor's fallback of 0 count
	// on. The stages have to arrive in ascending order for this.
	std::ranges::reverse(_stageList);
	co_await BossStagePopup::WaitShowCheck();
	// The callback can be called after this window is gone, hence the Ref that is tested before
	// use.
	LobbyUnitManager::Instance().SetTouchCallback([self = Ref<UITowerPopup>(*this)] {
		if (self)
			self->_talk.Start(self->Talk());
	});
}

TaskOf<bool> UITowerPopup::CatchUp()
{
	const GameInfo& info = GameInfo::Instance();
	const TowerData& tower = *info.TowerData;
	// A season that began while the last opening failed is still to be announced.
	if (!_isNewSeason || info.RewardList.empty())
	{
		// These are noted before the reset, which can change both. If a ranking request fails
		// after a reset, the next attempt skips this block, or the old season's floor would be
		// overwritten by the new one's.
		_isNewSeason = false;
		_isFirstTutorial = !tower.UserEndTime.IsSet();
		_prevFloor = tower.Floor;
	}
	if (info.ServerData.TowerSeasonEndTime != tower.UserEndTime ||
		info.ServerData.TowerNextSeasonStartTime < GetCurrentServerTime(info))
	{
		const Reply reset = co_await Send_ReqTowerReset();
		if (!reset)
			co_return false;
		// Rewards left by the reset are the sign that there is a season's end to announce. The
		// previous rank is read only now, after the reply.
		_isNewSeason = !info.RewardList.empty();
		_prevRank = tower.TowerPrevRank;
	}
	const bool hasWhole = co_await GetRankingList(kWholeTower);
	if (!hasWhole)
		co_return false;
	const bool hasFloor = co_await GetRankingList(ChallengeFloor());
	co_return hasFloor;
}

TaskOf<bool> UITowerPopup::GetRankingList(int floor)
{
	const GameInfo& info = GameInfo::Instance();
	const std::vector<TowerRankingData>* ranking = RankingOf(floor);
	// Having no ranking to fetch counts as success. An empty list is asked for every time; one
	// with entries is reused for 3 seconds after the last successful request, whichever floor that
	// was for.
	if (!ranking || (!ranking->empty() && GetCurrentServerTime(info) <= _rankingUpdateTime))
		co_return true;
	const Reply reply = co_await Send_ReqTowerRankingList(floor);
	if (reply)
		_rankingUpdateTime = GetCurrentServerTime(info).AddSeconds(kRankingFreshSeconds);
	co_return static_cast<bool>(reply);
}

void UITowerPopup::InitComponent()
{
	// Selected() needs at least one row from here on.
	if (_stageList.empty())
		throw std::runtime_error("This season's tower has no floors.");
	_isRefreshScroll = true;
	_curTouchStringIdx = -1;
	CancelTouchAction();
	// The exchange comes first, so the flag is cleared even when the announcement is skipped
	// because the tutorial is due.
	if (!std::exchange(_isNewSeason, false) || _isFirstTutorial)
		return;
	GameInfo::Notes().ResetLobbyOpenUI(); // the next floor was one of the last season
	Manager().ShowUI<UITowerNewSeasonPopup>(
		[rank = _prevRank, floor = _prevFloor](UITowerNewSeasonPopup& popup) { popup.SetData(rank, floor); });
}

void UITowerPopup::OnOpenAniEnd()
{
	const GameInfo& info = GameInfo::Instance();
	if (std::exchange(_isFirstTutorial, false))
		PlayTutorial(eTutorialStep::Contents_51201);
	if (info.LobbyOpenUI != eMoveToUI::Tower_NextFloor)
		return;
	// The request is cleared before it is acted on, so it works once. OnClick_Ready opens the
	// selected floor, so Renewal must have selected the floor to challenge by now.
	GameInfo::Notes().ResetLobbyOpenUI();
	OnClick_Ready();
}

// Drawing ------------------------------------------------------------------------------------------------------------------

int UITowerPopup::IndexOfFloor(int floor, int otherwise) const
{
	return IndexWhere(
		_stageList, [floor](const StageRow* row) { return row->Section == floor; }, otherwise);
}

void UITowerPopup::Renewal()
{
	// The selection must be set before the rows are refreshed, since they read it. With 12 floors
	// passed and 50 rows, floor 13 is at index 37; with all passed, the fallback 0 selects the top
	// floor.
	if (_isRefreshScroll)
		_floorIndex = IndexOfFloor(ChallengeFloor(), 0);
	kFloorFList->RefreshNotMoveAllItem();
	// Clearing the flag here leaves the scroll position alone in later redraws, such as after a
	// tap on a floor.
	if (std::exchange(_isRefreshScroll, false))
		kFloorFList->SpringSetFocus(_floorIndex, 0.5f, true);
	ShowProgress();
	ShowRankingOrBoss(Selected().Section);
	kReadyBtnLabel->SetText(Text("Tower_BattleDetail", Selected().Section));
}

void UITowerPopup::ShowProgress()
{
	const GameInfo& info = GameInfo::Instance();
	const TowerData& tower = *info.TowerData;
	// The cast keeps the fraction, so 25 floors give 0.5; integer division would give 0 until the
	// last floor.
	kProgressGaugeUnit->InitGaugeUnit(static_cast<float>(tower.Floor) / kTopFloor);
	kProgressLabel->SetText(Text("Tower_MyFloor", tower.Floor));
	const auto buffs = info.GameTable->FindAllTowerEffect([](const TowerEffectRow&) { return true; });
	FillRows(kProgressRewardSlotList, buffs.size(),
		[&](UITowerFloorBuffSlot& slot, size_t i) { slot.UpdateSlot(*buffs[i], tower.Floor); });

	kViewObj->SetActive(tower.ViewCount > 0);
	kViewCountLabel->SetText(Text("DailyQuest_ClearCnt", tower.ViewCount));
	// Widened before multiplying, so the product cannot overflow an int. At a cost of 25 and a
	// rate of 0.5, 3 views make 75, then 37.5, shown as 37.
	const int64_t paid = static_cast<int64_t>(tower.ViewCount) * info.GameConfig.TowerReplayCost;
	kViewGoldLabel->SetText(ToCount(static_cast<int64_t>(info.GameConfig.TowerReplayCostRate * static_cast<float>(paid))));
	kRemainTimeLabel->SetText(
		Text("Tower_SeasonEndTime", GetRemainTime(info, eTimeFormatStyle::MaxMinute, info.ServerData.TowerSeasonEndTime, false)));
}

void UITowerPopup::ShowRankingOrBoss(int floor)
{
	const GameInfo& info = GameInfo::Instance();
	const std::vector<TowerRankingData>* ranking = RankingOf(floor);
	const BossRow* boss = nullptr;
	kRankingObj->SetActive(ranking != nullptr);
	if (ranking)
	{
		kRankingLabel->SetText(Text("Tower_MiniRankingPopup", floor));
		FillRows(kRankingSlotList, ranking->size(),
			[&](UITowerRankingListSlot& row, size_t i) { row.UpdateSlot(static_cast<int>(i), (*ranking)[i]); });
		kRankingNoneObj->SetActive(ranking->empty());
	}
	else
	{
		const std::vector<int>& bossFloors = info.GameConfig.TowerFloorRankList;
		// Finds the next boss at or above the floor, which needs the list in ascending order. With
		// 10, 20 and 30 listed, floor 13 leads to 20 and floor 31 to the top floor.
		const auto next = std::ranges::find_if(bossFloors, [floor](int bossFloor) { return bossFloor >= floor; });
		_bossFloor = next == bossFloors.end() ? kTopFloor : *next;
		if (const int index = IndexOfFloor(_bossFloor, -1); index >= 0)
			boss = GetStageBoss(info, _stageList[static_cast<size_t>(index)]);
	}
	// The exchange returns the old boss. If it differs, the talk is stopped, because its line
	// belongs to the boss that leaves.
	if (std::exchange(_bossData, boss) != boss)
		CancelTouchAction();
	ShowBoss(boss, { .light = LightStatus::Tower, .forceRefresh = false });
}

// Buttons ------------------------------------------------------------------------------------------------------------------

void UITowerPopup::OnCallBack_FloorSlot(int index)
{
	const GameInfo& info = GameInfo::Instance();
	if (index == _floorIndex)
		return;
	if (!IsCheckTowerStageEnter(info, *_stageList[static_cast<size_t>(index)]))
		return ShowToast(Text("OnAck_TowerNoEntryFloor", ChallengeFloor()));
	// Set before the task starts, as both its argument and the redraw go by the selection.
	_floorIndex = index;
	StartTask(RedrawWithRanking(Selected().Section));
}

void UITowerPopup::OnClick_MoveTopFloor()
{
	// Renewal will move the selection, so the ranking is fetched for the floor it is going to
	// select, not for the current one.
	_isRefreshScroll = true;
	StartTask(RedrawWithRanking(ChallengeFloor()));
}

/// Also without the ranking: the ready button must name the floor that it leads to.
Task UITowerPopup::RedrawWithRanking(int floor)
{
	co_await GetRankingList(floor);
	Renewal();
}

Task UITowerPopup::OpenRanking()
{
	const bool isFresh = co_await GetRankingList(kWholeTower);
	if (!isFresh)
		co_return;
	// Looked up only after the wait, since the reply may have replaced the list.
	if (!RankingOf(kWholeTower) || RankingOf(kWholeTower)->empty())
		co_return ShowToast(Text("Tower_RankNoneMsg"));
	Renewal();
	Manager().ShowUI(eScreen::TowerRankingPopup);
}

Task UITowerPopup::OpenTowerBattle()
{
	const GameInfo& info = GameInfo::Instance();
	// Refers to the table row, not to the selection, so a tap on another floor during the wait
	// does not change the stage.
	const StageRow& stage = Selected();
	if (!IsCheckTowerTimeOver(info) || !IsCheckTowerStageEnter(info, stage))
		co_return;
	const TaskHandle opening = PrepareStage(stage.ID);
	co_await opening;
	// PrepareStage may end without its window open, and then there is nothing to lay the
	// restrictions over.
	if (!stage.LimitType.empty() && Manager().IsActiveUI(eScreen::BattleDetailPopup))
		ShowTowerBattleInfo(stage.ID);
}

// The boss -----------------------------------------------------------------------------------------------------------------

Task UITowerPopup::Talk()
{
	const GameInfo& info = GameInfo::Instance();
	kCharTalkUnit->Hide();
	const cTowerTouchInfo* touch = _bossData ? info.TowerTouchInfo.FindBoss(_bossData->ID) : nullptr;
	if (!touch)
		co_return;
	if (touch->TouchAni != eAnimation::None)
		LobbyUnitManager::Instance().ChangeUnitAnimation(touch->TouchAni, eAnimation::Idle01);
	else
		LobbyUnitManager::Instance().PlayAnimation(eAnimation::Idle01, { .duration = kIdleCrossFade });

	// The boss speaks differently until the player has passed its floor.
	const std::vector<std::string>& lines = info.TowerData->Floor < _bossFloor ? touch->BeforeStringList : touch->AfterStringList;
	const int count = static_cast<int>(lines.size());
	if (count == 0)
		co_return;
	// Any line but the last one said.
	const bool avoidsLast = count > 1 && _curTouchStringIdx >= 0 && _curTouchStringIdx < count;
	// Range leaves out its upper bound. With 4 lines and 2 said last, adding 1 to 3 gives 3, 0 or
	// 1, never 2. An index beyond the current list, possible after a switch to a shorter one,
	// falls back to a free choice.
	_curTouchStringIdx = avoidsLast ? (_curTouchStringIdx + info.Random.Range(1, count)) % count : info.Random.Range(0, count);
	kCharTalkUnit->Show(_bossData->Name, lines[static_cast<size_t>(_curTouchStringIdx)], 0);
	co_await RealSeconds(info.GameConfig.LobbyCharMinVoiceTime);
	kCharTalkUnit->Hide();
}

void UITowerPopup::CancelTouchAction()
{
	// A cancelled talk does not reach its own final Hide, so the bubble is hidden here.
	_talk.Cancel();
	kCharTalkUnit->Hide();
}
