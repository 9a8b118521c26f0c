/*
 * Runs the weekday dungeons: a week of chapter cards, then one chapter's stages drawn as a zigzag
 * path. A tap on a card goes through EnterOnBonusDay and opens the path with the chapter's number,
 * which SetData must supply before InitComponent loads the stages. On the path, a tap on a node
 * changes the selection, and the redraw brings the details, drops and goals in line with it. Both
 * popups redraw when they are enabled again.
 */
#include "game/ui/stages/DispositionPopups.h"

#include "game/base/Formats.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Notices.h"
#include "game/rules/Pictures.h"
#include "game/rules/StageChoice.h"
#include "game/rules/StageDrops.h"
#include "game/rules/StageEnemies.h"
#include "game/rules/StageNames.h"
#include "game/rules/StageProgress.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/UnLock.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/slots/UIItemListSlot.h"

static constexpr eBattleType kMode = eBattleType::QUEST_DISPOSITION;
static constexpr std::string_view kRoads = "DispositionLevelUpPopup";
static constexpr float kCardLift = 15;
static constexpr float kNodeLift = 80;

void UIDispositionChapterSlot::UpdateSlot(const StageChapterRow& chapter, std::function<void(const StageChapterRow&)> callback)
{
	const GameInfo& info = GameInfo::Instance();
	_tableData = &chapter;
	_callBack = std::move(callback);
	const bool isToday = IsTodayOnDayOFWeek(info, chapter.DayBitFlag);
	ShowTexture(kMainTex, GetChapterTexture(chapter.Img));
	kNameLabel->SetText(Text(chapter.Name));
	kLockObj->SetActive(!isToday);
	kEffObj->SetActive(isToday);
	// The dot needs both today's dungeon and at least one ticket in hand.
	kNoticeObj->SetActive(isToday && GetHaveCount(info, eREWARDTYPE::TICKET, static_cast<int>(eTICKETTYPE::DISPOSITION)) > 0);
	kWeekdayLabel->SetText(GetWeekdayNames(info, chapter.DayBitFlag));
	ShowText(kDayLabel, isToday ? GetBonusTimeLeft() : "");
	// On other days the name is built from the chapter number: chapter 2 gives
	// "ico_DisPosition_Off_2".
	kChapterSpr->SetSprite(
		isToday ? GetIcoDispositionSprName(chapter.Chapter) : Format("ico_DisPosition_Off_{0}", chapter.Chapter));
	const Vec3 place = Owner().LocalPosition();
	// Sets the height outright instead of adding to it, so repeated updates do not make the card
	// drift. Today's card stands at 15 and the others at -15, while x and z stay as they were.
	Owner().SetLocalPosition({ place.x, isToday ? kCardLift : -kCardLift, place.z });
	kTotalStarLabel->SetText(GetCurrentMaxString(
		info, GetStageStarCount(info, kMode, chapter.Chapter), GetMaxStageStarCount(info, kMode, chapter.Chapter)));
}

void UIDispositionStageListSlot::UpdateSlot(
	int index, const StageRow& stage, const Place& place, std::function<void(int)> callback)
{
	_idx = index;
	_isOpen = IsCheckStageOpen(GameInfo::Instance(), stage);
	_onClickCallback = std::move(callback);
	kStageNameLabel->SetText(std::to_string(stage.Section));
	kDispositionSprite->SetSprite(GetUnitDispositionSprName_Slot(stage.Chapter));
	kStarsUnit->Show(stage);
	kLockRoot->SetActive(!_isOpen);
	kOpacityWidget->SetAlpha(_isOpen ? 1 : 0.4f);
	kSelectObj->SetActive(place.isSelected);
	// The tweens restart only for a fresh selection; a plain redraw of the selected node leaves
	// them alone.
	if (place.isSelected && place.isNewSelection)
	{
		kTopTween->Restart();
		kBottomTween->Restart();
	}
	// Odd sections sit at 0 and even ones at 80. Only the low nodes draw lines, to both
	// neighbours, so no link is drawn twice. With four stages, node 1 draws to the right, node 3
	// to both sides, and nodes 2 and 4 draw none.
	const bool isLow = stage.Section % 2 == 1;
	kSlotTrans->SetLocalPosition({ 0, isLow ? 0 : kNodeLift, 0 });
	kLeftLineObj->SetActive(isLow && stage.Section > 1);
	kRightLineObj->SetActive(isLow && !place.isLast);
}

void UIDispositionStageListSlot::OnClickSlot()
{
	// A locked node ignores the tap without a message.
	if (_isOpen)
		Notify(_onClickCallback, _idx);
}

// The week -----------------------------------------------------------------------------------------------------------------

void UIDispositionDungeonPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const std::vector<const StageChapterRow*> chapters = GetChapters(info, kMode);
	FillRows(kChapterSlotList, chapters.size(), [&](UIDispositionChapterSlot& card, size_t i) {
		card.UpdateSlot(*chapters[i], [this](const StageChapterRow& chapter) { OpenChapter(chapter); });
	});

	std::vector<std::string> today;
	int stars = 0;
	for (const StageChapterRow* chapter : chapters)
	{
		// Stars are added up over all the chapters, while only today's names go into the
		// description. Several chapters can share a day, hence the list.
		stars += GetStageStarCount(info, kMode, chapter->Chapter);
		if (IsTodayOnDayOFWeek(info, chapter->DayBitFlag))
			today.push_back(info.Texts.GetColoredText(eTextColor::Text_Yellow, Text(chapter->Name)));
	}
	kDescLabel->SetText(Text("Disposition_DailyDesc", ListNames(info, today)));
	kRoadNoticeObj->SetActive(IsShowRoadNotice(info));
	kRoadLockObj->SetActive(!IsCheckContentOpen(info, kRoads, false));

	std::vector<const AchieveRow*> boxes =
		info.GameTable->FindAllAchieve([](const AchieveRow& row) { return row.MainType == eAchieveType::Disposition_Progress; });
	// Sorted by slot so that the last box supplies the full length of the star bar. Without boxes
	// that length is 0.
	std::ranges::stable_sort(boxes, {}, &AchieveRow::AchieveSlot);
	kStarRewards->Show(stars, boxes.empty() ? 0 : boxes.back()->ClearValue, boxes);
}

void UIDispositionDungeonPopup::ReEnable()
{
	// Stars and tickets may have changed while another screen was in front, so the cards are
	// filled again.
	FComponent::ReEnable();
	Renewal();
}

void UIDispositionDungeonPopup::OpenChapter(const StageChapterRow& chapter)
{
	// The inner lambdas copy the chapter's number and hold no reference to the row, so they work
	// whenever they are run.
	EnterOnBonusDay(*this, chapter, [number = chapter.Chapter] {
		FManager::Instance().ShowUI<UIDispositionStageListPopup>(
			[number](UIDispositionStageListPopup& list) { list.SetData(number); });
	});
}

void UIDispositionDungeonPopup::OnClick_DispositionEnforce()
{
	if (IsCheckContentOpen(GameInfo::Instance(), kRoads, true))
		Manager().ShowUI(eScreen::DispositionLevelUpPopup);
}

// The path -----------------------------------------------------------------------------------------------------------------

void UIDispositionStageListPopup::OnAwake()
{
	kStageFList->Connect([this] { return _stageList.size(); },
		[this](UIDispositionStageListSlot& node, int index) {
			// The flags are read at draw time, so _isChangeSelect must keep its value until the
			// list has been refreshed. With five stages, index 4 is the last.
			node.UpdateSlot(index, *_stageList[static_cast<size_t>(index)],
				{ .isSelected = index == _selIndex,
					.isLast = index + 1 == std::ssize(_stageList),
					.isNewSelection = _isChangeSelect },
				[this](int tapped) { OnClickStageSlotkCallback(tapped); });
		});
	kRewardFList->Connect([this] { return _rewardInfoList.size(); },
		[this](UIItemListSlot& slot, int index) {
			slot.UpdateSlot_RewardInfo(index, _rewardInfoList[static_cast<size_t>(index)], false);
		});
}

void UIDispositionStageListPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	_stageList = GetChapterStages(info, kMode, _selChapter);
	_stageChapterTable = info.GameClientTable->FindStageChapter(kMode, _selChapter);
	// Stops here because Renewal uses the chapter row and the selected stage without further
	// checks.
	if (!_stageChapterTable || _stageList.empty())
		throw std::runtime_error("There is no weekday dungeon " + std::to_string(_selChapter) + ".");
	const StageRow* focus = GetOpeningStage(info, kMode, info.LastDispositionStageTableID, _selChapter);
	// Rows are compared by address, so the opening stage has to be the same table row that the
	// list holds.
	_selIndex = IndexWhere(_stageList, [focus](const StageRow* row) { return row == focus; });
	// Makes the first Renewal both play the selection tweens and scroll to the selected node.
	_isChangeSelect = _isRefreshScroll = true;

	const Color color = GetDispositionColor(info, _selChapter);
	ShowTexture(kChapterTex, GetChapterTexture(_stageChapterTable->Img));
	kChapterNameLabel->SetEffectColor(color);
	// The target colour has to be in place before the tween restarts.
	kBGTween->toBottom = color;
	kBGTween->Restart();
}

void UIDispositionStageListPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow& stage = Selected();
	kChapterNameLabel->SetText(Text(_stageChapterTable->Name));
	kStageLabel->SetText(Text("StageName_Tag", stage.Section));
	kPowerLabel->SetText(Text("RecommendTeamPower") + ": " + ToCount(GetStageBattlePower(info, stage)));
	// Filled before the refresh, because the reward list reads this vector as it draws.
	_rewardInfoList = GetStageDropList(info, stage);
	Refresh(*kRewardFList);
	SetMissionList(stage);
	kStageFList->RefreshNotMoveAllItem();
	if (_isRefreshScroll)
		kStageFList->SpringSetFocus(_selIndex, 0, true);
	// Cleared only after the nodes are drawn. A later redraw, such as the one from ReEnable, then
	// neither replays the tweens nor moves the path.
	_isChangeSelect = _isRefreshScroll = false;
}

void UIDispositionStageListPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UIDispositionStageListPopup::SetMissionList(const StageRow& stage)
{
	const GameInfo& info = GameInfo::Instance();
	const std::vector<std::string> goals = GetStarGoals(info, stage);
	FillRows(kMissionSlotList, goals.size(), [&](UIBattleDetailMissionSlot& row, size_t i) {
		// Goals light up in order by the number of stars: with two stars, goals 0 and 1 are lit
		// and goal 2 is not.
		row.UpdateSlot(static_cast<int>(i) < GetStageStars(info, stage), goals[i]);
	});
}

void UIDispositionStageListPopup::OnClickStageSlotkCallback(int index)
{
	// A second tap on the selected node changes nothing and plays no animation.
	if (index == _selIndex)
		return;
	_selIndex = index;
	// Asks for the selection tweens but not for scrolling, as the tapped node is already in view.
	_isChangeSelect = true;
	RenewalFromStart();
	PlayAnimtion("TAP_DispositionStageListPopup");
}

void UIDispositionStageListPopup::OnClickStartBtn()
{
	// Checked here as well as on the nodes, because the stage selected on opening never went
	// through a node's tap.
	if (IsCheckStageOpen(GameInfo::Instance(), Selected()))
		PrepareStage(Selected().ID);
}
