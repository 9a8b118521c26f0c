/// Requests of the mailbox: reading it by pages, taking mails, and having campaign and server mails delivered.
#pragma once

#include "game/requests/Request.h"

#include <cstdint>
#include <vector>

/// The page after the last mail of `MailList`.
Request Send_ReqGetMailList(int viewCount, bool isForce);
/// A mail that offers a choice.
Request Send_ReqMailTakeProduct(uint64_t mailUID, int selectIndex);
Request Send_ReqMailTakeProductList(const std::vector<uint64_t>& mailUIDList);
/// `tidList` are the campaign mails that are due.
Request Send_ReqGuerrillaMailReflash(const std::vector<int>& tidList);
Request Send_ReqSvrRwdMailReflash();
