/*
 * Takes the player's data from server messages and moves it to and from the save. Each setter
 * overwrites only the fields that its message covers, so they leave each other's fields alone.
 * Keep goes through one list of names in both directions, and the form decides whether a field is
 * read or written.
 */
#include "game/state/UserData.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Text.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/ShopRecords.h"
#include "game/protocol/ValueRecords.h"
#include "game/rules/Names.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"
#include "game/state/ServerTime.h"

// Goods, tickets, the sudden package and the birthday are not touched here, as they have setters
// of their own.
void UserData::SetPktData(const GameInfo& info, const PktMsgUser& user)
{
	NickName = user.nick_;
	UserComment = user.comment_;
	Level = user.expLv_.lv_;
	Exp = static_cast<int>(user.expLv_.exp_);
	LoginBonusRecentDate = TimeParse(user.lastLgnRwdTM_.tm_);
	LoginTotalCount = user.GetTotalLgnCnt();
	LoginContinuityCount = user.GetConLgnCnt();
	LoginBonusGroupID = user.GetLgnRwdID();
	LoginBonusGroupCnt = user.GetLgnRwdStep();
	UUID = static_cast<int64_t>(user.uuid_);
	MaxUnitSlot = user.unitSCnt_;
	MaxArtifactSlot = user.atftSCnt_;
	// The two marks are of different kinds: the second is looked up as a user mark and the first
	// as a unit.
	UserMarkID = GetUserMarkID(info, eREWARDTYPE::USERMARK, user.GetMark2());
	UserMainCharID = GetUserMarkID(info, eREWARDTYPE::UNIT, user.GetMark1());
	SchoolUID = user.clubID_;
	TutorialStep = static_cast<eTutorialStep>(user.tutoVal_);
	AccountRwdFlag = user.rwdFlag_;
	MakeTime = TimeParse(user.makeTime_.tm_);
	// Both mail lists are replaced, not extended, so taking the same message twice leaves no
	// duplicates.
	GllaMails.assign(user.gllaMails_.tids_.begin(), user.gllaMails_.tids_.end());
	SvrRwdMails.assign(user.svrRwdMails_.tids_.begin(), user.svrRwdMails_.tids_.end());
}

void UserData::SetPktMsgGoodsAll(const PktMsgGoodsAll& goods)
{
	std::copy(goods.vals_.begin(), goods.vals_.end(), Goods.begin());
}

// Values are new totals, not differences. Types that the message does not name keep what they had.
void UserData::SetPktMsgGoods(const PktMsgGoods& goods)
{
	for (const PktMsgGoods::Piece& piece : goods.infos_)
		if (const auto type = static_cast<size_t>(piece.type_); type < Goods.size())
			Goods[type] = piece.val_;
}

void UserData::SetPktMsgTickets(const PktMsgTicket& tickets)
{
	for (const PktMsgTicket::Piece& piece : tickets.infos_)
	{
		const size_t type = piece.base_.idx_;
		// Count and time share this index, so a type past the last of the eight must be skipped
		// before either is written.
		if (type >= Ticket.size())
			continue;
		Ticket[type] = piece.base_.cnt_;
		TicketRemainTime[type] = TimeParse(piece.refTM_);
	}
}

void UserData::SetPktMsgSuddenPackage(const PktMsgUserStoreSudden& offer)
{
	SuddenPackageTID = static_cast<int>(offer.tid_);
	SuddenPackageBuyEndTime = TimeParse(offer.buyEndTM_.tm_);
	SuddenPackageNextTime = TimeParse(offer.nextTM_.tm_);
}

void UserData::SetPktPlatformInfo(const PktMsgUserPlatformInfo& platform)
{
	// Only the first record counts. Without one the birthday becomes 0, and HasAgeVerification
	// then returns false.
	Birthday = platform.infos_.empty() ? 0 : platform.infos_.front().birthday_;
}

// MakeTime, the mail lists and the account links are not among these fields, so loading leaves
// them as they are.
void UserData::Keep(SaveForm& form)
{
	form.Number("UserData_PlatformType", PlatformType);
	form.Text("UserData_PlatformID", PlatformID);
	form.Text("UserData_PID", PID);
	form.Text("UserData_NickName", NickName);
	form.Number("UserData_UUID", UUID);
	form.Number("UserData_Level", Level);
	form.Number("UserData_Exp", Exp);
	form.Number("UserData_MaxUnitSlot", MaxUnitSlot);
	form.Number("UserData_MaxArtifactSlot", MaxArtifactSlot);
	for (size_t type = 0; type < Goods.size(); type++)
		form.Amount(Format("UserData_Goods{0}", type), Goods[type]);
	for (size_t type = 0; type < Ticket.size(); type++)
		form.Number(Format("UserData_Ticket_{0}", type), Ticket[type]);
	// These names are built from the ticket type's name, while the counts above use its number.
	// Renaming an enumerator therefore changes the name in the save.
	for (size_t type = 0; type < TicketRemainTime.size(); type++)
		form.Time(Format("UserData_{0}_RemainTime", EnumName(static_cast<eTICKETTYPE>(type))), TicketRemainTime[type]);
	form.Amount("UserData_HardCash", HardCash);
	form.Text("UserData_UserComment", UserComment);
	form.Number("UserData_UserMarkID", UserMarkID);
	form.Number("UserData_UserMainCharID", UserMainCharID);
	form.Number("UserData_LoginTotalCount", LoginTotalCount);
	form.Number("UserData_LoginContinuityCount", LoginContinuityCount);
	form.Number("UserData_LoginBonusGroupID", LoginBonusGroupID);
	form.Number("UserData_LoginBonusGroupCnt", LoginBonusGroupCnt);
	form.Time("UserData_LoginBonusRecentDate", LoginBonusRecentDate);
	form.Number("UserData_SchoolUID", SchoolUID);
	form.Number("UserData_AccountRwdFlag", AccountRwdFlag);
	form.Number("UserData_SuddenPackageTID", SuddenPackageTID);
	form.Time("UserData_SuddenPackageBuyEndTime", SuddenPackageBuyEndTime);
	form.Time("UserData_SuddenPackageNextTime", SuddenPackageNextTime);

	// Goes through text in both directions. When saving, the number is written and read back
	// unchanged, such as 19991231. When loading, the form puts the saved text in place, and text
	// that is no number gives 0, the value for a birthday not told.
	std::string birthday = std::to_string(Birthday);
	form.Text("UserData_Birthday", birthday);
	if (!TryParseUnsignedLong(birthday, Birthday))
		Birthday = 0;
	// The offline server writes each step at once, so that nobody repeats the tutorial after a crash.
	if (form.IsLoading())
		form.Number("UserData_TutorialStep", TutorialStep);
}
