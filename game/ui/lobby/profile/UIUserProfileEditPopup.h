/// The editor of the player's icon: one picture and one frame, saved together.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/slots/UIUserIconListSlot.h"

struct UserMarkRow;

class UIUserProfileEditPopup : public FComponent
{
	FIELDS(UIUserProfileEditPopup, kEditFList, kEditTab, kCurIconSlot, kPortraitTex, kCharNotice, kFrameNotice)
	OPERATIONS(UIUserProfileEditPopup, OnClick_Save)

public:
	void InitComponent() override;
	void Renewal() override;
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	enum class eEditType
	{
		CHAR,
		FRAME,
	};

	int& ChosenID() { return _editType == eEditType::FRAME ? _frameID : _charID; }
	void ShowList(eEditType type);
	void OnCallBack_Slot(const UserMarkRow& mark);
	bool HasChanges() const;
	void OnClick_Save() { _saving.Start(Save()); }
	Task Save();

	FList* kEditFList = nullptr;
	FTab* kEditTab = nullptr;
	UIUserIconListSlot* kCurIconSlot = nullptr;
	Picture* kPortraitTex = nullptr;
	Object* kCharNotice = nullptr;
	Object* kFrameNotice = nullptr;
	eEditType _editType = eEditType::CHAR;
	std::vector<const UserMarkRow*> _showList;
	int _charID = 0;
	int _frameID = 0;
	TaskSlot _saving;
};
