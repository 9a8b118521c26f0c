/*
 * Lets the player pick a picture and a frame for the icon, previews the pair and sends both in one
 * request. InitComponent copies the stored ids into _charID and _frameID, a tap in a list changes
 * only those copies, and Save compares them with UserData to decide whether to send. Both lists
 * read the same _showList, which ShowList fills for the current tab, so refreshes go through
 * ShownList. While the popup is open OnFrame feeds the two SeenMarks, and CloseUI applies them to
 * the lists of new marks.
 */
#include "game/ui/lobby/profile/UIUserProfileEditPopup.h"

#include "game/requests/UserRequests.h"
#include "game/rules/Pictures.h"
#include "game/screens/Screen.h"
#include "game/ui/common/CloseEdited.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/profile/UserMarks.h"

void UIUserFrameListSlot::UpdateSlot(const UserMarkRow& frame, int pictureId, bool isSelected, std::function<void()> callback)
{
	const GameInfo& info = GameInfo::Instance();
	const std::string lock = GetUserMarkLockText(info, frame);
	_callback = std::move(callback);
	ShowTexture(kFaceTex, GetUserMarkFace(info, pictureId));
	ShowTexture(kFrameTex, GetUserFrameTexture(frame.Image));
	ShowText(kNameLabel, Text(frame.Desc));
	ShowText(kLockLabel, lock);
	kTextTable->Reposition();
	// A mark with BookIdx below 1 gets no badge, even if its TableID is in the list.
	kNoticeObj->SetActive(frame.BookIdx >= 1 && std::ranges::count(info.NewBookUserMarkList, frame.TableID) > 0);
	kLockObj->SetActive(!lock.empty());
	// Compares with the stored frame, not with the choice: after a tap on another frame, kUsedObj
	// and kSelectObj sit on different rows until the choice is saved.
	kUsedObj->SetActive(frame.ID == info.UserData.UserMarkID);
	kSelectObj->SetActive(isSelected);
}

void UIUserProfileEditPopup::OnAwake()
{
	kEditFList->Connect([this] { return _showList.size(); },
		[this](UIUserIconListSlot& row, int index) {
			// The tap callback keeps the row pointer and not the index, since _showList is
			// replaced when the tab changes.
			const UserMarkRow* mark = _showList[static_cast<size_t>(index)];
			row.UpdateSlot(index, *mark, _charID, [this, mark](UIUserIconListSlot&) { OnCallBack_Slot(*mark); });
		});
	kFrameFList->Connect([this] { return _showList.size(); },
		[this](UIUserFrameListSlot& row, int index) {
			const UserMarkRow* mark = _showList[static_cast<size_t>(index)];
			row.UpdateSlot(*mark, _charID, mark->ID == _frameID, [this, mark] { OnCallBack_Slot(*mark); });
		});
	kEditTab->EventCallBack = [this](int index, SelectEvent cause) {
		// A click on the open tab, or a selection with another cause, leaves the list alone;
		// InitComponent therefore calls ShowList itself after SetTab.
		if (const auto type = static_cast<eEditType>(index); cause == SelectEvent::Click && type != _editType)
			ShowList(type);
		return true;
	};
}

void UIUserProfileEditPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	_charID = info.UserData.UserMainCharID;
	_frameID = info.UserData.UserMarkID;
	kCharNotice->SetActive(HasNews(info.NewBookUserMarkCharList));
	kFrameNotice->SetActive(HasNews(info.NewBookUserMarkList));
	kEditTab->SetTab(static_cast<int>(eEditType::CHAR));
	ShowList(eEditType::CHAR);
}

void UIUserProfileEditPopup::ShowList(eEditType type)
{
	_editType = type;
	// Both _editType and _showList must be set before the refresh, as ShownList and the row
	// callbacks read them.
	_showList = GetVisibleUserMarks(GameInfo::Instance(), type == eEditType::FRAME ? eREWARDTYPE::USERMARK : eREWARDTYPE::UNIT);
	SetActive(kEditFList, type == eEditType::CHAR);
	SetActive(kFrameFList, type == eEditType::FRAME);
	ShownList().RefreshAllItem();
}

void UIUserProfileEditPopup::Renewal()
{
	// Drawn from the unsaved choice, so the preview can differ from the icon on the profile.
	kCurIconSlot->UpdateSlot(0, _charID, _frameID, {});
	kPortraitTex->SetPath(GetUserMarkPortrait(GameInfo::Instance(), _charID, ePupilPose::Full));
	ShownList().RefreshNotMoveAllItem();
}

void UIUserProfileEditPopup::OnCallBack_Slot(const UserMarkRow& mark)
{
	const GameInfo& info = GameInfo::Instance();
	// A locked mark only explains itself; the earlier choice stays.
	if (const std::string lock = GetUserMarkLockText(info, mark); !lock.empty())
		return ShowToast(lock);
	ChosenID() = mark.ID;
	Renewal();
}

bool UIUserProfileEditPopup::HasChanges() const
{
	const UserData& user = GameInfo::Instance().UserData;
	return _charID != user.UserMainCharID || _frameID != user.UserMarkID;
}

Task UIUserProfileEditPopup::Save()
{
	// Without changes no request is sent and the popup just closes. After a failed reply it stays
	// open with the choice intact. CloseUI evaluates HasChanges again, then against what UserData
	// holds after the reply.
	if (HasChanges())
	{
		const Reply reply = co_await Send_ReqUserSetMark(_charID, _frameID);
		if (!reply)
			co_return;
		ShowToast(Text("UserMark_ChangeSave"));
	}
	CloseUI();
}

void UIUserProfileEditPopup::OnFrame()
{
	const GameInfo& info = GameInfo::Instance();
	// Each tab has its own SeenMarks, because pictures and frames have separate lists of new
	// marks. Those lists hold TableID, not the ID that is saved.
	const bool isFrames = _editType == eEditType::FRAME;
	(isFrames ? _seenFrames : _seenChars)
		.Look(ShownList(), isFrames ? info.NewBookUserMarkList : info.NewBookUserMarkCharList,
			[this](int i) { return _showList[static_cast<size_t>(i)]->TableID; });
}

void UIUserProfileEditPopup::CloseUI()
{
	// Builds a test for ids of marks visible in one group. The list is captured by value, so it is
	// gathered once and not for each id. Both TakeFrom calls come before the Renewal, so a screen
	// that works out its notice there, as the profile does, reads the lists after this step.
	const auto isListed = [](eREWARDTYPE group) {
		return [marks = GetVisibleUserMarks(GameInfo::Instance(), group)](
				   int64_t id) { return std::ranges::count(marks, id, &UserMarkRow::TableID) > 0; };
	};
	_seenFrames.TakeFrom(GameInfo::Notes().NewBookUserMarkList, isListed(eREWARDTYPE::USERMARK));
	_seenChars.TakeFrom(GameInfo::Notes().NewBookUserMarkCharList, isListed(eREWARDTYPE::UNIT));
	Manager().Renewal();
	CloseEdited(*this, HasChanges());
}
