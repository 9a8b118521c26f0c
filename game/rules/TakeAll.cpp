/*
 * Picks the mails to take together by adding up what they bring and leaving those that would not
 * fit, but gives up on the whole collection when it meets an expired one.
 */
#include "game/rules/TakeAll.h"

#include "game/rules/Goods.h"
#include "game/state/GameInfo.h"
#include "game/state/MailData.h"
#include "game/state/ServerTime.h"

#include <map>

bool IsExpired(const GameInfo& info, const MailData& mail)
{
	// A mail without a RemainTime does not expire.
	return mail.RemainTime.IsSet() && mail.RemainTime < GetCurrentServerTime(info);
}

std::optional<MailsToTake> CollectMailsToTake(const GameInfo& info, std::span<const MailData> mails)
{
	MailsToTake taken;
	std::map<std::pair<eREWARDTYPE, int>, int64_t> totals;
	for (const MailData& mail : mails)
	{
		if (IsExpired(info, mail))
			return std::nullopt;
		if (std::ssize(taken.uids) >= info.GameConfig.PageMaxMailCnt)
			break;
		const auto type = static_cast<eREWARDTYPE>(mail.ProductType);
		if (IsRewardBoxType(type))
			continue;
		const auto index = static_cast<int>(mail.ProductIndex);
		const bool isCore = type == eREWARDTYPE::ARTIFACTCREATE || type == eREWARDTYPE::ARTIFACT;
		const bool takesSlot = isCore || type == eREWARDTYPE::UNIT; // one, whatever its value says
		// Both artifact types share one total, and each mail with a unit or artifact adds 1: two
		// artifact mails with a value of 5 need 2 places. Other goods add their values by type and
		// index.
		int64_t& total = totals[takesSlot ? std::pair(isCore ? eREWARDTYPE::ARTIFACT : type, 0) : std::pair(type, index)];
		total += takesSlot ? 1 : mail.ProductValue;
		const bool fits = takesSlot ? GetHaveCount(info, type, index) + total <= GetLimitCount(info, type, index)
									: IsCheckLimit(info, type, index, total, false);
		if (fits)
			taken.uids.push_back(mail.MailUID);
		taken.leavesForLackOfRoom |= !fits;
	}
	return taken;
}
