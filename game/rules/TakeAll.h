/// Which mails "take all" collects.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

class GameInfo;
struct MailData;

/// One without an end stays for good.
bool IsExpired(const GameInfo& info, const MailData& mail);

struct MailsToTake
{
	std::vector<uint64_t> uids;
	bool leavesForLackOfRoom = false;
};
/// At most one page. Leaves out boxes, and what would pass a holding limit or the storage's size together with the mails
/// before it. Null if a mail has expired: the list is stale then.
std::optional<MailsToTake> CollectMailsToTake(const GameInfo& info, std::span<const MailData> mails);
