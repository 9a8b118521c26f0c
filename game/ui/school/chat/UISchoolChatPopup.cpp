/*
 * Runs the school chat: it keeps a list of lines with their measured heights, sends text and
 * emoticons, and slides the emoticon panel in and out. Renewal is the centre; it merges the lines
 * in SchoolData with those already measured, fits the list to its area and then either follows the
 * newest line or holds the reader's place. Sending and the panel set _isMoveFocus before they call
 * it, to ask for the scroll to the end. Two tasks, the minute refresh and the panel's movement,
 * are cancelled when the screen is deactivated.
 */
#include "game/ui/school/chat/UISchoolChatPopup.h"

#include "engine/core/Text.h"
#include "engine/widget/Panel.h"
#include "game/base/Utility.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/rules/Words.h"
#include "game/screens/CommonUIManager.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/school/SchoolCommon.h"
#include "game/ui/shop/BuyPopups.h"

using enum eSchoolChatType;

static constexpr const char *kOpenClip = "IN_Emote", *kCloseClip = "OUT_Emote";

// A tap on a line that is not about a unit does nothing.
static void ShowSubject(const SchoolChatData& line)
{
	if (const UnitRow* unit = FindChatEventUnit(GameInfo::Instance(), line))
		FManager::Instance().ShowUI<UIUnitInfoPopup>([unit](UIUnitInfoPopup& card) { card.SetData_UnitTableData(*unit, 1); });
}

void UISchoolChatPopup::OnAwake()
{
	const GameInfo& info = GameInfo::Instance();
	// The list asks for heights by index, so each entry has to be measured before it is stored.
	kChatFListCustom->EventGetItemHeight = [this](int index) { return _chatDataList[static_cast<size_t>(index)].Height; };
	kChatFListCustom->Connect([this] { return _chatDataList.size(); },
		[this](UIChatListSlot& row, int index) {
			const auto like = [this](const SchoolChatData& line) { OnCallBack_LikeBtn(line); };
			row.UpdateSlot(_chatDataList[static_cast<size_t>(index)].Data, like, ShowSubject);
		});
	kEmoteFList->Connect([this] { return _emoticonDataList.size(); },
		[this](UIEmoteListSlot& row, int index) {
			row.UpdateSlot(*_emoticonDataList[static_cast<size_t>(index)],
				[this](const SchoolChatEmoticonRow& emoticon, bool isLock) { OnClick_SlotCallback(emoticon, isLock); });
		});
	// May be null, which IsHeartRewardDue checks before it reads the goal.
	_heartAchieve = info.GameTable->FindAchieve(eAchieveType::School, static_cast<int>(eAchieveSubType::School_HeartRwd));
	LimitToOneLine(*kInputField, info.GameConfig.SchoolChatMaxLength);
}

void UISchoolChatPopup::InitComponent()
{
	kEmoteAnimation->Show(kCloseClip, 1);
	kEmoteRoot->SetActive(false);
	kInputField->SetValue("", true);
	// The lines are cleared before the refresh so that the list finds no rows of the previous
	// visit.
	_chatDataList.clear();
	kChatFListCustom->RefreshAllItem();
	_isMoveFocus = true;
	// A request left over from an earlier visit must not block sending in this one.
	_bSendChat = false;
	_refresh.Start(RefreshEveryMinute());
}

void UISchoolChatPopup::ReEnable()
{
	FComponent::ReEnable();
	// OnDeactivated has cancelled the loop, so it has to be started again here.
	_refresh.Start(RefreshEveryMinute());
}

void UISchoolChatPopup::OnDeactivated()
{
	// The minute loop has no end of its own and stops only through this.
	_refresh.Cancel();
	_emoteMove.Cancel();
}

/// For the "5 min ago" of each line.
Task UISchoolChatPopup::RefreshEveryMinute()
{
	for (;;)
	{
		co_await RealSeconds(60);
		kChatFListCustom->RefreshNotMoveAllItem();
	}
}

// The lines -----------------------------------------------------------------------------------------------------------

void UISchoolChatPopup::Renewal()
{
	// Whoever is at the end follows the conversation; whoever reads older lines keeps them in view.
	const bool follows = std::exchange(_isMoveFocus, false) || IsAtNewestLine();
	// When lines drop out at the top, the rest slide up by their height. A reader of older lines
	// therefore needs the content moved the other way: by -92 for a lost line of 92.
	const float dropped = UpdateChatDataList();
	kEmptyObj->SetActive(_chatDataList.empty());
	FitListToWidget();
	if (!follows && dropped > 0)
		kChatFListCustom->View().MoveBy({ 0, -dropped });
	kChatFListCustom->RefreshNotMoveAllItem();
	if (follows)
		kChatFListCustom->SpringSetFocus(static_cast<int>(_chatDataList.size()) - 1, 1, true);
	ShowEmoticons();
	ShowHearts();
}

bool UISchoolChatPopup::IsAtNewestLine() const
{
	constexpr float kNear = 24;
	const ScrollView& view = kChatFListCustom->View();
	const Vec4 seen = view.GetPanel().FinalClipRegion();
	// The clip region holds a centre and a size, so y - w / 2 is its lower edge. With a centre of
	// 0 and a height of 600, content that ends at -310 counts as the end and content that ends at
	// -400 does not. While the player drags, the list is never pulled along.
	return !view.IsDragging() && view.ContentBounds().lowest.y >= seen.y - seen.w / 2 - kNear;
}

/// A line is measured once: only its hearts ever change, and they take no further room.
float UISchoolChatPopup::UpdateChatDataList()
{
	constexpr float kGap = 20;
	const GameInfo& info = GameInfo::Instance();
	std::vector<ChatSlotData> known = std::exchange(_chatDataList, {});
	// Texts take a different height in another language, so a change discards all measurements,
	// and nothing counts as dropped.
	if (std::exchange(_measuredIn, info.Texts.Language()) != info.Texts.Language())
		known.clear();
	_chatDataList.reserve(info.SchoolData->SchoolChatList.size());
	// This slot is filled only to read the height it returns, so it gets no callbacks.
	UIChatListSlot& ruler = *kChatFListCustom->kRow->Find<UIChatListSlot>();
	float dropped = 0;
	auto next = known.begin(); // both lists are in the same order
	for (const SchoolChatData& line : info.SchoolData->SchoolChatList)
	{
		// The search starts after the last match, so no stored line is used twice.
		const auto same = std::find_if(next, known.end(),
			[&line](const ChatSlotData& old) { return old.Data.ChatUID == line.ChatUID && old.Data.ChatType == line.ChatType; });
		if (same == known.end())
		{
			// A line that shows nothing is not stored and leaves no gap. It is therefore measured
			// again at each update.
			if (const float height = ruler.UpdateSlot(line); height > 0)
				_chatDataList.push_back({ line, height + kGap });
			continue;
		}
		// Stored lines that the search skipped are gone. If A, B and C were known and B, C and D
		// arrive, only the height of A is added, B and C are carried over, and D is measured.
		for (; next != same; ++next)
			dropped += next->Height;
		_chatDataList.push_back(std::move(*next++));
		_chatDataList.back().Data.HeartMemberList = line.HeartMemberList;
	}
	return dropped;
}

void UISchoolChatPopup::FitListToWidget()
{
	Panel& panel = kChatFListCustom->View().GetPanel();
	const Vec4 region = panel.BaseClipRegion();
	const float top = region.y + region.w / 2, height = kChatWidget->Size().y;
	// The upper edge stays where it was. A region with centre 0 and height 600 has its top at 300;
	// fitted to a widget 400 high, its centre moves to 100.
	panel.SetBaseClipRegion({ region.x, top - height / 2, region.z, height });
}

// Sending -------------------------------------------------------------------------------------------------------------

void UISchoolChatPopup::OnClick_SendBtn()
{
	const GameInfo& info = GameInfo::Instance();
	const int longest = info.GameConfig.SchoolChatMaxLength;
	// Trimming comes before the cut, so blanks at the start do not use up the permitted length.
	const std::string text(CutToUtf16(Trim(GetNeutralizeString(kInputField->Value())), longest));
	if (!text.empty() && IsCheckInputWord(info, text, longest, false, true))
		Send(CHAR, text, 0);
}

void UISchoolChatPopup::Send(eSchoolChatType type, const std::string& text, int emoticonId)
{
	const GameInfo& info = GameInfo::Instance();
	const DateTime now = GetCurrentServerTime(info);
	// The stored time is the end of the delay. With a delay of 3 seconds, a reply at 12:00:00
	// stores 12:00:03 and blocks a try at 12:00:02. If the clock then reads 11:59:00, the stored
	// time lies more than one delay ahead and no longer blocks.
	const bool isTooSoon = _lastSendChatTime >= now &&
		_lastSendChatTime <= now.AddSeconds(info.GameConfig.SchoolChatInputDelay); // or the clock has been set back
	if (_bSendChat || isTooSoon)
		return ShowSchoolToast("OnAck_SchoolChatInputDelay");
	_bSendChat = true;
	// The raw value of the field is kept, because the text sent has been trimmed and altered and
	// might not match the start of the field later. For "hello" with " you" added while waiting, "
	// you" remains.
	const std::string typed = type == CHAR ? kInputField->Value() : "";
	Send_ReqSendChatData(type, text, emoticonId).Then(*this, [this, &info, typed](const Reply& reply) {
		// Cleared before the early return, so that a failed request does not block the next one. A
		// failure also leaves the typed text in place and starts no delay.
		_bSendChat = false;
		if (!reply || !IsActive())
			return;
		// What was typed since, or beside an emoticon, has not been sent and stays.
		if (kInputField->Value().starts_with(typed))
			kInputField->SetValue(kInputField->Value().substr(typed.size()), true);
		_lastSendChatTime = GetCurrentServerTime(info).AddSeconds(info.GameConfig.SchoolChatInputDelay);
		_isMoveFocus = true;
		Renewal();
		if (kEmoteRoot->IsActiveSelf())
			_emoteMove.Start(MoveEmotePanel(false));
	});
}

// Emoticons -----------------------------------------------------------------------------------------------------------

void UISchoolChatPopup::ShowEmoticons()
{
	const GameInfo& info = GameInfo::Instance();
	if (!kEmoteRoot->IsActiveSelf())
		return;
	_emoticonDataList = info.GameClientTable->FindAllSchoolChatEmoticon([](const SchoolChatEmoticonRow&) { return true; });
	// False sorts before true, so open emoticons come first, each group by ID: 5 and 20 open with
	// 12 locked gives 5, 20, 12.
	std::ranges::sort(_emoticonDataList, {},
		[&info](const SchoolChatEmoticonRow* row) { return std::pair(IsEmoticonLocked(info, *row), row->ID); });
	kEmoteFList->RefreshNotMoveAllItem();
}

static void OnAck_BuyEnd()
{
	FManager& manager = FManager::Instance();
	CommonUIManager::Instance().HideBlock();
	manager.ShowUI<UIRewardGetPopup>([](UIRewardGetPopup& popup) { popup.SetData("BuyEnd"); });
}

// The lock is the one the slot had when last filled, so a bought emoticon can be sent only after
// ShowEmoticons has filled the slots again.
void UISchoolChatPopup::OnClick_SlotCallback(const SchoolChatEmoticonRow& emoticon, bool isLock)
{
	const GameInfo& info = GameInfo::Instance();
	if (!isLock)
		Send(EMOTICON, "", emoticon.ID);
	else if (const StoreRow* product = FindEmoticonProduct(info, emoticon.ID))
		Manager().ShowUI<UIItemBuyPopup>([product](UIItemBuyPopup& popup) { popup.SetData(*product, OnAck_BuyEnd); });
	else
		ShowSchoolToast("School_Chat_NotForSale");
}

void UISchoolChatPopup::OnClick_Emote()
{
	// During a move the root is active in both directions and cannot tell which way to go next, so
	// taps are ignored until it ends.
	if (!_emoteMove.IsRunning())
		_emoteMove.Start(MoveEmotePanel(!kEmoteRoot->IsActiveSelf()));
}

Task UISchoolChatPopup::MoveEmotePanel(bool isOpen)
{
	// The root must be active first: ShowEmoticons returns at once otherwise, and a closing panel
	// has to stay visible until its clip is over.
	kEmoteRoot->SetActive(true);
	ShowEmoticons();
	kEmoteAnimation->Play(isOpen ? kOpenClip : kCloseClip);
	while (kEmoteAnimation->IsPlaying())
	{
		co_await NextFrame();
		// The clip changes the size of the chat area frame by frame, and the clip region and
		// scroll position have to keep up with it.
		FitListToWidget();
		kChatFListCustom->SpringSetFocus(static_cast<int>(_chatDataList.size()) - 1, 1, true);
	}
	kEmoteRoot->SetActive(isOpen);
	_isMoveFocus = true;
	Renewal();
}
