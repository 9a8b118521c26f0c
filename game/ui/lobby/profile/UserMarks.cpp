/*
 * Decides which marks the player gets to see, why one cannot be chosen, and which images stand for
 * a picture. Visibility and lock are separate questions: a listed mark can still return a lock
 * text. Both image getters go through PictureOrDefault, so they fall back to the same mark.
 */
#include "game/ui/lobby/profile/UserMarks.h"

#include "game/base/FLocalizeString.h"
#include "game/rules/Names.h"
#include "game/rules/UnLock.h"
#include "game/state/GameInfo.h"
#include "game/ui/slots/UIUserIconListSlot.h"

static bool IsVisible(const GameInfo& info, const UserMarkRow& mark)
{
	// The first rule that applies decides alone: a mark with PreVisible 5 and an unlock condition
	// is judged by book index 5, whatever the condition says.
	if (mark.PreVisible != -1)
		return info.IsEnableBookIndex(mark.PreVisible);
	if (!mark.UnLockType.empty())
		return IsCheckUnLock(info, mark.UnLockType, mark.UnLockValue);
	return mark.BookIdx < 1 || info.CheckBook(mark.GroupID, mark.TableID); // the default mark is in no book
}

std::vector<const UserMarkRow*> GetVisibleUserMarks(const GameInfo& info, eREWARDTYPE group)
{
	return info.GameTable->FindAllUserMark(
		[&](const UserMarkRow& mark) { return mark.GroupID == group && IsVisible(info, mark); });
}

std::string GetUserMarkLockText(const GameInfo& info, const UserMarkRow& mark)
{
	// When both tests fail, the text of the unlock condition wins.
	if (!IsCheckUnLock(info, mark.UnLockType, mark.UnLockValue))
		return GetUnLockString(info, mark.UnLockType, mark.UnLockValue, true);
	if (IsUserMarkLocked(info, mark))
		return info.Texts.GetText("UserMark_Error_SelectLock", info.Texts.GetText(mark.Desc));
	return {};
}

static const UserMarkRow* PictureOrDefault(const GameInfo& info, int markId)
{
	const UserMarkRow* mark = info.GameTable->FindUserMark(markId);
	// The id of a frame counts as no picture too. The default may also be missing, hence the null
	// checks in both callers, which then return an empty path.
	if (!mark || mark->GroupID != eREWARDTYPE::UNIT)
		mark = info.GameTable->FindUserMark(GetUserMarkID(info, eREWARDTYPE::UNIT, 0));
	return mark;
}

std::string GetUserMarkPortrait(const GameInfo& info, int markId, ePupilPose pose)
{
	const UserMarkRow* mark = PictureOrDefault(info, markId);
	return mark ? GetPupilPicture(mark->Image, pose) : std::string();
}

std::string GetUserMarkFace(const GameInfo& info, int markId)
{
	const UserMarkRow* mark = PictureOrDefault(info, markId);
	return mark ? GetUnitIconTexture(mark->Image.View()) : std::string();
}
