/// The editor of the player's icon: one picture and one frame, saved together.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/common/SeenMarks.h"
#include "game/ui/slots/UIUserIconListSlot.h"

// Declares the popup in which the icon is edited, and the row it uses for frames. A tap on a frame
// runs from the row's OnClick_Slot through the callback given to UpdateSlot to OnCallBack_Slot,
// which writes to the field that ChosenID picks. _editType selects both that field and the visible
// list, so it must match what _showList holds. Nothing is sent until OnClick_Save starts the Save
// task.
struct UserMarkRow;

/// A frame around the chosen picture, with what unlocks it.
class UIUserFrameListSlot : public FSlot
{
	FIELDS(
		UIUserFrameListSlot, kFaceTex, kFrameTex, kNameLabel, kLockLabel, kTextTable, kNoticeObj, kLockObj, kUsedObj, kSelectObj)
	OPERATIONS(UIUserFrameListSlot, OnClick_Slot)

public:
	// `pictureId` is drawn with the frame, so the row shows the combination. The callback replaces
	// that of the previous update.
	void UpdateSlot(const UserMarkRow& frame, int pictureId, bool isSelected, std::function<void()> callback);

private:
	void OnClick_Slot() { Notify(_callback); }

	Picture *kFaceTex = nullptr, *kFrameTex = nullptr;
	Label *kNameLabel = nullptr, *kLockLabel = nullptr;
	Table* kTextTable = nullptr;
	Object *kNoticeObj = nullptr, *kLockObj = nullptr, *kUsedObj = nullptr, *kSelectObj = nullptr;
	std::function<void()> _callback;
};

class UIUserProfileEditPopup : public FComponent
{
	FIELDS(UIUserProfileEditPopup, kEditFList, kFrameFList, kEditTab, kCurIconSlot, kPortraitTex, kCharNotice, kFrameNotice)
	OPERATIONS(UIUserProfileEditPopup, OnClick_Save)

public:
	void InitComponent() override;
	void Renewal() override;
	void CloseUI() override;

protected:
	void OnAwake() override;
	void OnFrame() override;

private:
	// The values double as indexes of kEditTab, cast both ways, so their order must match the
	// tabs.
	enum class eEditType
	{
		CHAR,
		FRAME,
	};

	int& ChosenID() { return _editType == eEditType::FRAME ? _frameID : _charID; }
	void ShowList(eEditType type);
	FList& ShownList() { return _editType == eEditType::FRAME ? *kFrameFList : *kEditFList; }
	void OnCallBack_Slot(const UserMarkRow& mark);
	bool HasChanges() const;
	void OnClick_Save() { _saving.Start(Save()); }
	Task Save();

	FList *kEditFList = nullptr, *kFrameFList = nullptr;
	FTab* kEditTab = nullptr;
	UIUserIconListSlot* kCurIconSlot = nullptr;
	Picture* kPortraitTex = nullptr;
	Object* kCharNotice = nullptr;
	Object* kFrameNotice = nullptr;
	eEditType _editType = eEditType::CHAR;
	// Marks of the current tab only; row indexes of the shown list point into it.
	std::vector<const UserMarkRow*> _showList;
	SeenMarks _seenChars, _seenFrames;
	// Both hold UserMarkRow::ID and stay local until Save succeeds.
	int _charID = 0;
	int _frameID = 0;
	TaskSlot _saving;
};
