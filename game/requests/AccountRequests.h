/// Requests about the account: its transfer code, linked sign-ins, one-time rewards, push token, birthday and deletion.
#pragma once

#include "game/requests/Request.h"
#include "schema/ItemEnums.h"

#include <string>

struct PktMsgUserPlatformInfo_Piece;

/// Fills `AccountCode`, `AccountPassword` and `PasswordSet` of the user.
Request Send_ReqAccountCode();
Request Send_ReqAccountSetPassword(const std::string& password);
/// Once that is answered: the server does not repeat it.
void KeepAccountPassword(const std::string& password);
/// Unserved offline.
Request Send_ReqAccountDelete();
Request Send_ReqAccountRwdTake(eAccountRwdFlag flag);
/// Fills the user's `AccountLinkList`.
Request Send_ReqLinkAccountList();
/// `updateFlag` replaces a link of the same type.
Request Send_ReqAddLinkAccountAuth(eAccountType type, const std::string& linkID, bool updateFlag);
/// Unserved offline.
Request Send_ReqDelLinkAccountAuth(eAccountType type);
/// Once that is answered.
void ForgetAccountLink(eAccountType type);
/// Finds the account behind a link or a transfer code, and saves its number for the next login.
Request Send_ReqGetUserInfoFromAccountLink(eAccountType type, const std::string& linkid, const std::string& password);
/// Unserved offline.
Request Send_ReqPushNotifiTokenSet(const std::string& token);
Request Send_ReqUserPlatformInfoSet(const PktMsgUserPlatformInfo_Piece& platform);
/// Once that is answered.
void KeepBirthday(uint64_t birthday);
