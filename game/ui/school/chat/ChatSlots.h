/// The rows of the school chat: lines, the members who gave a heart, and the emoticon picker.
#pragma once

#include "engine/widget/Grid.h"
#include "game/state/SchoolData.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/slots/UIUserIconListSlot.h"

struct SchoolChatEmoticonRow;
struct StoreRow;

using ChatCallBack = std::function<void(const SchoolChatData&)>;

bool HasHeartOf(const SchoolChatData& line, int64_t userUID);
bool IsEmoticonLocked(const GameInfo& info, const SchoolChatEmoticonRow& row);
/// Null if it is not sold.
const StoreRow* FindEmoticonProduct(const GameInfo& info, int emoticonId);
/// The unit that an event line is about; null for all other lines.
const UnitRow* FindChatEventUnit(const GameInfo& info, const SchoolChatData& line);
/// Empty for an event that this client does not know.
std::string GetChatEventText(const GameInfo& info, const SchoolChatData& line);

/// The round portrait of a member who gave a heart. Template: Slot/School/HeartSlot.
class UISchoolHeartListSlot : public FSlot
{
	FIELDS(UISchoolHeartListSlot, kMarkTex)

public:
	void UpdateSlot(const SchoolChatMemberData& member);

private:
	Picture* kMarkTex = nullptr;
};

/// A member's message. It hangs down from its object, and grows away from the portrait. Template: Slot/School/ChatUnit.
class UIChatUnit : public FUnit
{
	FIELDS(UIChatUnit, kIconListSlot, kNameLabel, kClassLabel, kDateLabel, kDescLabel, kDescBGSpr, kEmoticon, kLikeRoot,
		kLikeGrid, kLikeOnSpr, kNoLikeSpr, kHeartMemberSlotList, direction)
	OPERATIONS(UIChatUnit, OnClick_LikeBtn, OnClick_Chat)

public:
	void SetData(const SchoolChatData& data, ChatCallBack like, ChatCallBack click);
	float Height() const { return _height; }

private:
	void ShowHeader();
	/// Both give the depth to which they reach.
	float ShowBubble(const std::string& text);
	float ShowHearts(float top);
	void OnClick_LikeBtn() { Notify(_likeCallBack, SchoolChatData(_data)); }
	void OnClick_Chat() { Notify(_chatCallBack, SchoolChatData(_data)); }

	UIUserIconListSlot* kIconListSlot = nullptr;
	Label *kNameLabel = nullptr, *kClassLabel = nullptr, *kDateLabel = nullptr, *kDescLabel = nullptr;
	Sprite* kDescBGSpr = nullptr;
	Picture* kEmoticon = nullptr;
	Object *kLikeRoot = nullptr, *kLikeOnSpr = nullptr, *kNoLikeSpr = nullptr;
	Grid* kLikeGrid = nullptr;
	std::vector<UISchoolHeartListSlot*> kHeartMemberSlotList;
	float direction = 1; // -1 where the portrait is at the right

	SchoolChatData _data;
	ChatCallBack _likeCallBack, _chatCallBack;
	float _height = 0;
};

/// One line of the chat, centred on its object. Template: Slot/School/ChatListSlot.
class UIChatListSlot : public FSlot
{
	FIELDS(UIChatListSlot, kContent, kMyChatUnit, kOtherChatUnit, kSystemLabel)

public:
	/// Gives its height; 0 if the line shows nothing.
	float UpdateSlot(const SchoolChatData& data, ChatCallBack like = {}, ChatCallBack click = {});

private:
	Object* kContent = nullptr;
	UIChatUnit *kMyChatUnit = nullptr, *kOtherChatUnit = nullptr;
	Label* kSystemLabel = nullptr;
};

class UIEmoteListSlot : public FSlot
{
	FIELDS(UIEmoteListSlot, kIconTex, kLockObj, kGoodsUnit)
	OPERATIONS(UIEmoteListSlot, OnClick_ItemSlot)

public:
	using CallBack = std::function<void(const SchoolChatEmoticonRow&, bool isLock)>;
	void UpdateSlot(const SchoolChatEmoticonRow& row, CallBack callback);

private:
	void OnClick_ItemSlot() { Notify(_callback, *_data, _isLock); }

	Picture* kIconTex = nullptr;
	Object* kLockObj = nullptr;
	UIGoodsUnit* kGoodsUnit = nullptr;
	const SchoolChatEmoticonRow* _data = nullptr;
	CallBack _callback;
	bool _isLock = false;
};
