/// The player: name, level, goods and tickets, profile, and how far the account has come.
#pragma once

#include "engine/core/DateTime.h"
#include "schema/AppEnums.h"
#include "schema/ProgressEnums.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class GameInfo;
class SaveForm;
struct PktMsgGoods;
struct PktMsgGoodsAll;
struct PktMsgTicket;
struct PktMsgUser;
struct PktMsgUserPlatformInfo;
struct PktMsgUserStoreSudden;

/// An account elsewhere that signs in to this one.
struct AccountLinkData
{
	eAccountType Type = eAccountType::DEFAULT;
	std::string LinkID;
};

class UserData
{
public:
	static constexpr int kGoods = 5;
	static constexpr int kTickets = 8;

	int PlatformType = 0;
	std::string PlatformID;
	std::string PID;
	int64_t UUID = 0;
	std::string NickName;
	int Level = 0;
	int Exp = 0;
	int MaxUnitSlot = 0;
	int MaxArtifactSlot = 0;
	std::array<int64_t, kGoods> Goods{};    // by eGOODSTYPE
	std::array<int64_t, kTickets> Ticket{}; // by eTICKETTYPE
	int64_t HardCash = 0;
	int UserMarkID = 0;
	int UserMainCharID = 0;
	std::string UserComment;
	int LoginTotalCount = 0;
	int LoginContinuityCount = 0;
	std::array<DateTime, kTickets> TicketRemainTime; // when the next one comes back
	int LoginBonusGroupID = 0;
	int LoginBonusGroupCnt = 0;
	DateTime LoginBonusRecentDate;
	uint64_t AccountRwdFlag = 0; // rewards taken
	std::string AccountCode;     // moves the account to another device
	std::string AccountPassword; // of that code, as its digest
	bool PasswordSet = false;
	std::vector<AccountLinkData> AccountLinkList;
	int64_t SchoolUID = 0;
	eTutorialStep TutorialStep = eTutorialStep::Start;
	DateTime MakeTime;
	std::vector<int> GllaMails;   // campaign mails received
	std::vector<int> SvrRwdMails; // server mails received
	int SuddenPackageTID = 0;
	DateTime SuddenPackageBuyEndTime;
	DateTime SuddenPackageNextTime;
	uint64_t Birthday = 0; // 19991231; 0 when not told

	bool IsJoin() const { return SchoolUID > 0; }
	bool HasAgeVerification() const { return Birthday != 0; }

	void SetPktData(const GameInfo& info, const PktMsgUser& user);
	// Goods and tickets that this version does not know are skipped
	void SetPktMsgGoodsAll(const PktMsgGoodsAll& goods);
	void SetPktMsgGoods(const PktMsgGoods& goods);
	void SetPktMsgTickets(const PktMsgTicket& tickets);
	void SetPktMsgSuddenPackage(const PktMsgUserStoreSudden& offer);
	void SetPktPlatformInfo(const PktMsgUserPlatformInfo& platform);
	void Keep(SaveForm& form);
};
