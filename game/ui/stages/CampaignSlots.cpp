/*
 * Fills the episode cards, chapter cards and stage rows of the story and handles the taps on a
 * stage row. Each UpdateSlot works out whether its entry is open and shows the lock from that. The
 * episode and chapter cards hand their taps to the owner's callback, while a stage row opens its
 * popups itself.
 */
#include "game/ui/stages/CampaignSlots.h"

#include "game/base/Formats.h"
#include "game/rules/BookLists.h"
#include "game/rules/Pictures.h"
#include "game/rules/StageChoice.h"
#include "game/rules/StageEnemies.h"
#include "game/rules/StageNames.h"
#include "game/rules/StageProgress.h"
#include "game/ui/battle/info/BattleInfoPopups.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/rewards/UIRewardListPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/stages/StageWidgets.h"

static constexpr float kUnselectedScale = 0.85f;

void UICampaignEpisodeListSlot::UpdateSlot(int index, const StageEpisodeRow& episode, std::function<void(int)> callback)
{
	const GameInfo& info = GameInfo::Instance();
	_index = index;
	_callback = std::move(callback);
	const StageRow* first = GetFirstStageData(info, episode.Episode);
	// An episode is as open as its first stage; one without stages counts as locked and gets the
	// blurred picture.
	const bool isOpen = first && IsCheckStageOpen(info, *first);
	ShowTexture(kMainTex, GetChapterTexture(isOpen ? episode.Img : episode.BlurImg));
	kLockObj->SetActive(!isOpen);
	ShowText(kNumLabel, isOpen ? std::to_string(index + 1) : "");
}

void UICampaignChapterListSlot::UpdateSlot(int index, const StageChapterRow& chapter, bool isSelected, Callback callback)
{
	_index = index;
	_callback = std::move(callback);
	// Kept for the tap, which passes it on so that the owner can explain the lock.
	_isLock = !IsCampaignChapterOpen(GameInfo::Instance(), chapter.Chapter);
	ShowTexture(kMainTex, GetChapterTexture(chapter.Img));
	kChapterLabel->SetText(Text("ChapterName_Tag", chapter.Chapter));
	kNameLabel->SetText(Text(chapter.Name));
	ShowText(kEpisodeLabel.Get(), Text("Recording_EpisodeNumber", chapter.Episode));
	kLockObj->SetActive(_isLock);
	kSelObj->SetActive(isSelected);
	// An unselected card shrinks from 376 x 200 to 319.6 x 170.
	Owner().SetLocalScale(Vec3(isSelected ? 1 : kUnselectedScale));
	SetNotice(false);
}

void UICampaignStageListSlot::UpdateSlot(int index, const StageRow& stage)
{
	const GameInfo& info = GameInfo::Instance();
	_tableData = &stage;
	_isOpen = IsCheckStageOpen(info, stage);
	ShowMainEnemy(stage);
	kStageNumLabel->SetText(Format("{0:00}", stage.Section));
	kNameLabel->SetText(GetLessonName(info, stage));
	kPowerLabel->SetText(Text("RecommendTeamPower") + ": " + ToCount(GetStageBattlePower(info, stage)));
	kStarsUnit->Show(stage);

	const std::vector<const RandomRow*> drops = info.GameTable->FindAllRandom(stage.MainDropID);
	kRewardSlot->SetActive(!drops.empty());
	// Only the first drop is shown, and a tap on it opens the whole list. A stage without drops
	// hides the slot, as there is no front row to read.
	if (!drops.empty())
	{
		kRewardSlot->UpdateSlot_RandomTable(index, *drops.front());
		kRewardSlot->SetCounter(false);
		// Captures the id by value, so the callback does not depend on the stage reference.
		kRewardSlot->SetCallBack([id = stage.ID](UIItemListSlot&) {
			FManager::Instance().ShowUI<UIRewardListPopup>([id](UIRewardListPopup& popup) { popup.SetStageData(id); });
		});
	}
	kShowStoryObj->SetActive(!GetStageStories(stage).empty());
	kLockRoot->SetActive(!_isOpen);
	// The accent needs a stage that is open but not yet cleared.
	for (Object* accent : kNextObjList)
		accent->SetActive(_isOpen && !IsStageClear(info, &stage));
}

void UICampaignStageListSlot::ShowMainEnemy(const StageRow& stage)
{
	const std::vector<const StageMonsterRow*> enemies = GetStageTopMonsterList(GameInfo::Instance(), stage);
	if (enemies.empty())
		return kMainTargetSlot->UpdateNoneSlot(0, false);
	// The first of the top enemies stands for the stage. The callback keeps this pointer, so the
	// row has to outlive the slot's use of it.
	const StageMonsterRow* enemy = enemies.front();
	kMainTargetSlot->UpdateSlot_StageMonster(0, *enemy);
	kMainTargetSlot->SetCallBack([enemy](UICharListSlot&) {
		if (enemy->IsBoss > 0)
			FManager::Instance().ShowUI<UIBossDetailPopup>(
				[enemy](UIBossDetailPopup& popup) { popup.SetData(enemy->MonsterID); });
		else
			FManager::Instance().ShowUI<UIUnitInfoPopup>([enemy](UIUnitInfoPopup& popup) { popup.SetData_Monster(*enemy); });
	});
}

void UICampaignStageListSlot::OnClick_StartBtn()
{
	// Uses the state from the last UpdateSlot; a locked stage answers with a toast.
	if (_isOpen)
		PrepareStage(_tableData->ID);
	else
		ShowToast(Text("OnAck_LockCampaignStage"));
}
