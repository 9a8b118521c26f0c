/// The school chat: text and emoticons, hearts for the members' event lines, and the reward for giving them.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/widget/InputField.h"
#include "game/screens/FComponent.h"
#include "game/ui/common/FListCustom.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/school/chat/ChatSlots.h"

class UISchoolChatPopup : public FComponent
{
	FIELDS(UISchoolChatPopup, kChatFListCustom, kChatWidget, kEmptyObj, kEmoteFList, kEmoteAnimation, kEmoteRoot, kDayHeartLabel,
		kTotalHeartGauge, kRewardOnSpr, kRewardOffSpr, kInputField, kHeartMoveObj)
	OPERATIONS(UISchoolChatPopup, OnClick_SendBtn, OnClick_Emote, OnClick_HeartGauge, OnClick_MoveHeartChat)

public:
	void InitComponent() override;
	void ReEnable() override;
	void Renewal() override;

protected:
	void OnAwake() override;
	void OnDeactivated() override;

private:
	struct ChatSlotData
	{
		SchoolChatData Data;
		float Height;
	};

	/// Gives the height of the old lines that have dropped out.
	float UpdateChatDataList();
	bool IsAtNewestLine() const;
	void FitListToWidget();
	void ShowEmoticons();
	Task RefreshEveryMinute();

	void OnClick_SendBtn();
	void OnClick_SlotCallback(const SchoolChatEmoticonRow& emoticon, bool isLock);
	void Send(eSchoolChatType type, const std::string& text, int emoticonId);
	void OnClick_Emote();
	Task MoveEmotePanel(bool isOpen);

	void ShowHearts();
	int AccruedHearts() const;
	bool IsHeartRewardDue() const { return _heartAchieve && AccruedHearts() >= _heartAchieve->ClearValue; }
	void OnCallBack_LikeBtn(const SchoolChatData& line);
	void OnClick_HeartGauge();
	void OnClick_MoveHeartChat();

	FListCustom* kChatFListCustom = nullptr;
	Widget* kChatWidget = nullptr; // the area of the list; the emoticon panel's clips resize it
	FList* kEmoteFList = nullptr;
	ClipPlayer* kEmoteAnimation = nullptr;
	Object *kEmptyObj = nullptr, *kEmoteRoot = nullptr, *kHeartMoveObj = nullptr;
	Object *kRewardOnSpr = nullptr, *kRewardOffSpr = nullptr;
	Label* kDayHeartLabel = nullptr;
	UIGaugeUnit* kTotalHeartGauge = nullptr;
	InputField* kInputField = nullptr;

	std::vector<ChatSlotData> _chatDataList;
	eLANGUAGE _measuredIn = eLANGUAGE::KOR;
	std::vector<const SchoolChatEmoticonRow*> _emoticonDataList;
	const AchieveRow* _heartAchieve = nullptr;
	DateTime _lastSendChatTime; // nothing is sent until after it
	bool _bSendChat = false;    // a line is under way
	bool _isMoveFocus = false;  // the next redraw scrolls to the newest line
	TaskSlot _refresh, _emoteMove;
};
