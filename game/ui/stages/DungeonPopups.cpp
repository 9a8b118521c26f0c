/*
 * Draws the dungeon chapter cards, and for one chapter its stages with enemy, stars, drops and
 * challenge mode. A tap on a card passes the bonus-day check and opens the stage list with the
 * chapter's number. InitComponent then chooses the section and mode to start with, and Renewal
 * derives the rest of the view from chapter, section and mode. Taps on a stage or a mode tab
 * change those fields and redraw. Renewal may turn a wish for challenge mode back to normal, so
 * code that depends on the mode has to run after it.
 */
#include "game/ui/stages/DungeonPopups.h"

#include "engine/core/Random.h"
#include "game/rules/Achievements.h"
#include "game/rules/Notices.h"
#include "game/rules/Pictures.h"
#include "game/rules/StageChoice.h"
#include "game/rules/StageNames.h"
#include "game/rules/StageProgress.h"
#include "game/state/ProgressData.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"

using enum eBattleType;

static constexpr int kFirstMixedChapter = 5; // from here on a card previews any drop of a stage, not its first
static constexpr int kNormalStars = 3;
static constexpr int kChallengeStars = 9;

void UIDungeonChapterListSlot::UpdateSlot(const StageChapterRow& chapter, std::function<void(const StageChapterRow&)> callback)
{
	const GameInfo& info = GameInfo::Instance();
	_tableData = &chapter;
	_callBack = std::move(callback);
	ShowTexture(kMainTex, GetChapterTexture(chapter.Img));
	kNameLabel->SetText(Text(chapter.Name));
	// A flag of 0 names no day, so such a chapter gets no bonus mark, whatever the day check would
	// answer for 0.
	kDayObj->SetActive(chapter.DayBitFlag != 0 && IsTodayOnDayOFWeek(info, chapter.DayBitFlag));
	kDayLabel->SetText(GetBonusTimeLeft());

	const std::vector<const StageRow*> stages = GetChapterStages(info, QUEST_DUNGEON, chapter.Chapter);
	FillRows(kRewardSlotList, stages.size(), [&](UIItemListSlot& slot, size_t i) {
		const std::vector<const RandomRow*> drops = info.GameTable->FindAllRandom(stages[i]->MainDropID);
		// A stage without drops hides its own slot, so the other stages keep their places. The
		// return also keeps the pick below away from an empty list.
		if (drops.empty())
			return slot.SetActive(false);
		// Chapter 4 shows drop 0. Chapter 5 with three drops asks for Range(0, 3) and relies on
		// the upper bound being left out, so it shows drop 0, 1 or 2. The draw is repeated on each
		// update, so the preview can change.
		const int pick = chapter.Chapter < kFirstMixedChapter ? 0 : info.Random.Range(0, static_cast<int>(drops.size()));
		slot.UpdateSlot_RandomTable(static_cast<int>(i), *drops[static_cast<size_t>(pick)]);
		slot.SetCounter(false);
	});
	kNoticeObj->SetActive(IsShowDungeonNotice(info, chapter.Chapter));
	kGuerrillaCampaignUnit->SetStageUnit(static_cast<int>(QUEST_DUNGEON));
}

void UIDungeonStageListSlot::UpdateSlot(const StageRow& stage, bool isSelected, std::function<void(int)> callback)
{
	const GameInfo& info = GameInfo::Instance();
	_tableData = &stage;
	_callBack = std::move(callback);
	// Kept for OnClick_Slot, so a tap is judged by the same answer that drew the lock.
	_isOpen = IsCheckStageOpen(info, stage);
	kNameLabel->SetText(GetDungeonDifficultyString(info, stage.Section));
	kLockObj->SetActive(!_isOpen);
	kSelObj->SetActive(isSelected);
	// The plain icon is for open stages that are not selected. A locked stage that is selected
	// shows both the lock and the selection mark.
	kIconObj->SetActive(!isSelected && _isOpen);
	kNormalStarObj->SetActive(stage.Type != QUEST_CHAL_DUN);
	kChallengeStarObj->SetActive(stage.Type == QUEST_CHAL_DUN);
	// Both labels are filled, but the stage's type decides which star object is visible: 2 stars
	// read 2/3 on a normal stage and 2/9 on a challenge.
	kNormalStarLabel->SetText(Format("{0}/{1}", GetStageStars(info, stage), kNormalStars));
	kChallengeStarLabel->SetText(Format("{0}/{1}", GetStageStars(info, stage), kChallengeStars));
}

void UIDungeonStageListSlot::OnClick_Slot()
{
	// Reports the section rather than the row, because the popup looks its stage up by section and
	// mode.
	if (_isOpen)
		Notify(_callBack, _tableData->Section);
}

// The chapters -------------------------------------------------------------------------------------------------------------

void UIDungeonChapterPopup::Renewal()
{
	const std::vector<const StageChapterRow*> chapters = GetChapters(GameInfo::Instance(), QUEST_DUNGEON);
	GrowRows(kChapterSlotList, chapters.size(), [&](UIDungeonChapterListSlot& card, size_t i) {
		// The row comes in as an argument at the tap. The callback must not capture `chapters`,
		// which is gone once Renewal returns.
		card.UpdateSlot(*chapters[i], [this](const StageChapterRow& chapter) { OpenChapter(chapter); });
	});
	kGrid->Reposition();
}

void UIDungeonChapterPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UIDungeonChapterPopup::OpenChapter(const StageChapterRow& chapter)
{
	// Copies the number, because the action may wait for the player's answer to the bonus-day
	// question.
	EnterOnBonusDay(*this, chapter, [number = chapter.Chapter] {
		FManager::Instance().ShowUI<UIDungeonStageListPopup>([number](UIDungeonStageListPopup& list) { list.SetData(number); });
	});
}

// The stages ---------------------------------------------------------------------------------------------------------------

void UIDungeonStageListPopup::OnAwake()
{
	// The list asks for its size and rows later, when it draws, so both lambdas read the member.
	// Renewal has to replace the data first and refresh the list afterwards.
	kRewardFList->Connect([this] { return _rewardDataList.size(); },
		[this](UIItemListSlot& slot, int index) {
			slot.UpdateSlot_RewardInfo(index, _rewardDataList[static_cast<size_t>(index)], false);
		});
	kModeTabs->Connect([this](bool isChallenge) { OnCallBack_ChallangeToggle(isChallenge); });
}

void UIDungeonStageListPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// The opening stage gives both section and mode. Without one the page starts at section 1 in
	// normal mode.
	const StageRow* focus = GetOpeningStage(info, QUEST_DUNGEON, info.LastDungeonStageTableID, _selChapter);
	_selSection = focus ? focus->Section : 1;
	_isChallMode = focus && focus->Type == QUEST_CHAL_DUN;
	_isRefreshBG = true;
}

void UIDungeonStageListPopup::ReEnable()
{
	// Set before the base call, because BossStagePopup::ReEnable runs Renewal, which uses up the
	// flag.
	_isRefreshBG = true;
	BossStagePopup::ReEnable();
}

const StageRow* UIDungeonStageListPopup::FindSelected(eBattleType type) const
{
	return GameInfo::Instance().GameTable->FindStage(type, _selChapter, _selSection);
}

void UIDungeonStageListPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const StageChapterRow* chapter = info.GameClientTable->FindStageChapter(QUEST_DUNGEON, _selChapter);
	ShowText(kChapterNameLabel, chapter ? Text(chapter->Name) : "");
	const StageRow* challenge = FindSelected(QUEST_CHAL_DUN);
	// The challenge of the same section decides whether the mode is possible. If there is none,
	// the request is already false and normal mode results. The returned mode has to be stored
	// before anything below reads it.
	_isChallMode = kModeTabs->Show(challenge ? FindGate(info, *challenge) : nullptr, challenge && _isChallMode,
		IsCheckAchieveProgressReward(info, eAchieveType::Dungeon_Chal_Progress, _selChapter));
	const eBattleType type = _isChallMode ? QUEST_CHAL_DUN : QUEST_DUNGEON;
	_selectStage = FindSelected(type);
	// The exchange clears the flag, so later redraws don't jump the animation. It has to follow
	// the mode decision, because ModeClip reads _isChallMode.
	if (std::exchange(_isRefreshBG, false))
		SetAnimationLastKey(ModeClip());

	// A monster takes precedence over a boss. With neither, the null boss empties the stage and
	// hides the info card.
	if (const MainEnemy enemy = GetMainEnemy(info, _selectStage); enemy.monster)
	{
		ShowMonster(*enemy.monster);
		kBossInfo->Show(*enemy.monster);
	}
	else
	{
		ShowBoss(enemy.boss, { .forceRefresh = false });
		kBossInfo->Show(enemy.boss);
	}

	const std::vector<const StageRow*> stages = GetChapterStages(info, type, _selChapter);
	GrowRows(kStageSlotList, stages.size(), [&](UIDungeonStageListSlot& slot, size_t i) {
		// The selected row is recognised by its address, so both lookups have to hand out the same
		// row objects, not copies.
		slot.UpdateSlot(*stages[i], stages[i] == _selectStage, [this](int section) { OnCallBack_StageSlot(section); });
	});
	kStageGrid->Reposition();
	kStarRewards->ShowChapter(
		type, _isChallMode ? eAchieveType::Dungeon_Chal_Progress : eAchieveType::Dungeon_Progress, _selChapter);

	_rewardDataList = _selectStage ? GetDungeonDrops(info, *_selectStage) : std::vector<RewardInfoData>();
	Refresh(*kRewardFList);
	kReadyBtn->SetActive(_selectStage && !_isChallMode);
	// Needs no check for a stage: the mode is a challenge only if the challenge row was found
	// above, and _selectStage is then that row.
	kChallReadyBtn->SetActive(_isChallMode);
}

void UIDungeonStageListPopup::OnCallBack_StageSlot(int section)
{
	if (section == _selSection)
		return;
	_selSection = section;
	_isRefreshBG = true; // a stage whose challenge is locked falls back to normal mode
	RenewalFromStart();
	PlayAnimtion("TAP_DungeonStageListPopup");
}

void UIDungeonStageListPopup::OnCallBack_ChallangeToggle(bool isChallenge)
{
	_isChallMode = isChallenge;
	RenewalFromStart();
	// Played after the redraw, so the clip matches the mode in force and not the one asked for.
	PlayAnimtion(ModeClip());
}

void UIDungeonStageListPopup::OnClick_Ready()
{
	if (_isChallMode)
		PrepareChallenge(*_selectStage, {});
	else
		PrepareStage(_selectStage->ID);
}
