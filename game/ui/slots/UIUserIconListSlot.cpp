/*
 * Fills a profile icon slot either with a player's picture and frame together or with one mark
 * offered as a choice. Both forms of UpdateSlot start with Init, which hides all the widgets, so
 * the steps after it only have to turn on what they need. ShowMark picks the widget from the
 * mark's group.
 */
#include "game/ui/slots/UIUserIconListSlot.h"

#include "game/rules/Pictures.h"
#include "game/rules/UnLock.h"
#include "game/ui/common/widgets/Fill.h"

static constexpr eREWARDTYPE kPictures = eREWARDTYPE::UNIT;
static constexpr eREWARDTYPE kFrames = eREWARDTYPE::USERMARK;

bool IsUserMarkLocked(const GameInfo& info, const UserMarkRow& mark)
{
	// Either failure locks the mark. One with BookIdx 0 does not come from the book, so only its
	// unlock condition counts.
	return !IsCheckUnLock(info, mark.UnLockType, mark.UnLockValue) ||
		(mark.BookIdx >= 1 && !info.CheckBook(mark.GroupID, mark.TableID));
}

static const UserMarkRow* MarkOrDefault(eREWARDTYPE group, int id)
{
	const GameTable& tables = *GameInfo::Instance().GameTable;
	const UserMarkRow* mark = tables.FindUserMark([=](const UserMarkRow& row) { return row.GroupID == group && row.ID == id; });
	// An unknown id falls back to a mark of the same group outside the book. The result may still
	// be null, which ShowMark skips.
	return mark ? mark : tables.FindUserMark([=](const UserMarkRow& row) { return row.GroupID == group && row.BookIdx == 0; });
}

void UIUserIconListSlot::Init(int index, Callback callback)
{
	Index = index;
	_callback = std::move(callback);
	Hide(kFrameTex, kIcoTex, kBeforeObj, kCurrentObj, kLockSpr, kNoticeObj);
}

void UIUserIconListSlot::ShowMark(const UserMarkRow* mark)
{
	if (mark && mark->GroupID == kPictures)
		ShowTexture(kIcoTex, GetUnitIconTexture(mark->Image.View()));
	else if (mark && mark->GroupID == kFrames)
		ShowTexture(kFrameTex, GetUserFrameTexture(mark->Image));
}

void UIUserIconListSlot::UpdateSlot(int index, int charMarkId, int frameMarkId, Callback callback)
{
	Init(index, std::move(callback));
	ShowMark(MarkOrDefault(kPictures, charMarkId));
	ShowMark(MarkOrDefault(kFrames, frameMarkId));
}

void UIUserIconListSlot::UpdateSlot(int index, const UserMarkRow& mark, int selID, Callback callback)
{
	const GameInfo& info = GameInfo::Instance();
	const bool isPicture = mark.GroupID == kPictures;
	// These lists hold TableIDs, unlike the ID comparisons for the marks in use and selected.
	const std::vector<int64_t>& unseen = isPicture ? info.NewBookUserMarkCharList : info.NewBookUserMarkList;
	Init(index, std::move(callback));
	ShowMark(&mark);
	kBeforeObj->SetActive(mark.ID == (isPicture ? info.UserData.UserMainCharID : info.UserData.UserMarkID));
	kCurrentObj->SetActive(mark.ID == selID);
	kLockSpr->SetActive(IsUserMarkLocked(info, mark));
	kNoticeObj->SetActive(mark.BookIdx >= 1 && std::ranges::count(unseen, mark.TableID) > 0);
}
