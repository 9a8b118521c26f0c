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

/// At most one page. Leaves out boxes, and what would pass a holding limit together with the mails before it.
/// Null if a mail has expired: the list is stale then.
std::optional<std::vector<uint64_t>> CollectMailsToTake(const GameInfo& info, std::span<const MailData> mails);
