/// A player's profile picture in its frame, or one of the two as a choice. Template: Slot/UserIconListSlot, 96 x 96.
#pragma once

#include "engine/widget/Image.h"
#include "game/ui/slots/HoldableSlot.h"

class GameInfo;
struct UserMarkRow;

/// A mark that comes from the collection book must also be registered there.
bool IsUserMarkLocked(const GameInfo& info, const UserMarkRow& mark);

class UIUserIconListSlot : public FSlot
{
	FIELDS(UIUserIconListSlot, kFrameTex, kIcoTex, kBeforeObj, kCurrentObj, kLockSpr, kNoticeObj)
	OPERATIONS(UIUserIconListSlot, OnClick_Slot)

public:
	using Callback = std::function<void(UIUserIconListSlot&)>;

	int Index = 0;

	/// Unknown ids show the default marks.
	void UpdateSlot(int index, int charMarkId, int frameMarkId, Callback callback = {});
	/// A choice in the profile editor.
	void UpdateSlot(int index, const UserMarkRow& mark, int selID, Callback callback);

private:
	void Init(int index, Callback callback);
	void ShowMark(const UserMarkRow* mark);
	void OnClick_Slot() { Notify(_callback, *this); }

	Picture *kFrameTex = nullptr, *kIcoTex = nullptr;
	Object* kBeforeObj = nullptr;  // in use
	Object* kCurrentObj = nullptr; // selected in the editor
	Object *kLockSpr = nullptr, *kNoticeObj = nullptr;
	Callback _callback;
};
