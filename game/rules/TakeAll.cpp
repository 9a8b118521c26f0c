#include "game/rules/TakeAll.h"

#include "game/rules/Goods.h"
#include "game/state/GameInfo.h"
#include "game/state/MailData.h"
#include "game/state/ServerTime.h"

#include <map>

bool IsExpired(const GameInfo& info, const MailData& mail)
{
	return mail.RemainTime.IsSet() && mail.RemainTime < GetCurrentServerTime(info);
}

std::optional<std::vector<uint64_t>> CollectMailsToTake(const GameInfo& info, std::span<const MailData> mails)
{
	std::vector<uint64_t> uids;
	std::map<std::pair<eREWARDTYPE, int>, int64_t> totals;
	for (const MailData& mail : mails)
	{
		if (IsExpired(info, mail))
			return std::nullopt;
		if (std::ssize(uids) >= info.GameConfig.PageMaxMailCnt)
			break;
		const auto type = static_cast<eREWARDTYPE>(mail.ProductType);
		if (IsRewardBoxType(type))
			continue;
		const auto index = static_cast<int>(mail.ProductIndex);
		const bool takesSlot = type == eREWARDTYPE::UNIT || type == eREWARDTYPE::ARTIFACTCREATE || type == eREWARDTYPE::ARTIFACT;
		const int64_t amount = takesSlot ? mail.ProductValue : (totals[{ type, index }] += mail.ProductValue);
		if (IsCheckLimit(info, type, index, amount, false))
			uids.push_back(mail.MailUID);
	}
	return uids;
}
