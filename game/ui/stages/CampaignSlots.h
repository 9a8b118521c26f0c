/// The rows of the story: episodes, chapter cards and stages.
#pragma once

#include "game/screens/Screen.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UIItemListSlot.h"
#include "game/ui/stages/StageWidgets.h"

// An episode card in the picker. It reports each tap with its index, locked or not, and leaves the
// decision to the owner.
class UICampaignEpisodeListSlot : public FSlot
{
	FIELDS(UICampaignEpisodeListSlot, kMainTex, kNumLabel, kLockObj)
	OPERATIONS(UICampaignEpisodeListSlot, OnClick_Slot)

public:
	// The index comes back in the callback, and an open card shows it plus one, so index 0 reads
	// 1.
	void UpdateSlot(int index, const StageEpisodeRow& episode, std::function<void(int index)> callback);

private:
	void OnClick_Slot() { Notify(_callback, _index); }

	Picture* kMainTex = nullptr;
	Label* kNumLabel = nullptr;
	Object* kLockObj = nullptr;
	int _index = 0;
	std::function<void(int)> _callback;
};

/// Template: Slot/CampaignChapterListSlot, 376 x 200.
class UICampaignChapterListSlot : public FSlot
{
	FIELDS(UICampaignChapterListSlot, kMainTex, kEpisodeLabel, kChapterLabel, kNameLabel, kSelObj, kLockObj, kNoticeObj)
	OPERATIONS(UICampaignChapterListSlot, OnClickSlot)

public:
	using Callback = std::function<void(int index, bool isLock)>;

	/// Hides the red dot.
	void UpdateSlot(int index, const StageChapterRow& chapter, bool isSelected, Callback callback);
	// Call it after UpdateSlot, which always hides the dot.
	void SetNotice(bool isOn) { kNoticeObj->SetActive(isOn); }

private:
	// A locked card still reports its tap, together with the lock state, so the owner can show why
	// it stays shut.
	void OnClickSlot() { Notify(_callback, _index, _isLock); }

	Picture* kMainTex = nullptr;
	// May be absent from a template, unlike the other labels, which are set directly.
	Optional<Label> kEpisodeLabel;
	Label *kChapterLabel = nullptr, *kNameLabel = nullptr;
	Object *kSelObj = nullptr, *kLockObj = nullptr, *kNoticeObj = nullptr;
	int _index = 0;
	bool _isLock = false;
	Callback _callback;
};

/// Opens the battle preparation, the enemy's card, the drop list and the scenes that were read by itself.
class UICampaignStageListSlot : public FSlot
{
	FIELDS(UICampaignStageListSlot, kMainTargetSlot, kStageNumLabel, kNameLabel, kPowerLabel, kStarsUnit, kRewardSlot, kLockRoot,
		kShowStoryObj, kNextObjList)
	OPERATIONS(UICampaignStageListSlot, OnClick_StartBtn)

public:
	void UpdateSlot(int index, const StageRow& stage);
	// Also called by the tutorial, which presses the button of a row in view.
	void OnClick_StartBtn();

private:
	void ShowMainEnemy(const StageRow& stage);

	UICharListSlot* kMainTargetSlot = nullptr;
	Label *kStageNumLabel = nullptr, *kNameLabel = nullptr, *kPowerLabel = nullptr;
	UIStageStarsUnit* kStarsUnit = nullptr;
	UIItemListSlot* kRewardSlot = nullptr;
	Object *kLockRoot = nullptr, *kShowStoryObj = nullptr;
	std::vector<Object*> kNextObjList; // the accent on the stage to clear next
	// The row last given to UpdateSlot; not owned, so it has to stay alive while the slot can be
	// pressed.
	const StageRow* _tableData = nullptr;
	// Starts false, so a press before the first UpdateSlot only gives a toast and does not touch
	// the null _tableData.
	bool _isOpen = false;
};
