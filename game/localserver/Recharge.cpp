#include "game/localserver/Recharge.h"

#include "game/rules/Levels.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

#include <algorithm>

/// The timer is unset while the ticket is full, so that waiting with a full stock earns nothing.
static void Regenerate(int64_t& held, int64_t most, DateTime& next, DateTime now, int minutes)
{
	const DateTime latest = now.AddMinutes(minutes); // also bounds the wait after the clock was set back
	if (next == DateTime() || next > latest)
		next = latest;
	for (; held < most && next <= now; next = next.AddMinutes(minutes))
		held++;
	if (held >= most)
		next = {};
}

bool RechargeTickets(GameInfo& info)
{
	UserData& user = info.UserData;
	const auto before = user.Ticket;
	const DateTime now = GetCurrentServerTime(info);
	for (const GoodsRow& row : info.GameTable->Goodss)
	{
		const auto kind = static_cast<size_t>(row.ProductIndex);
		if (row.ProductType != eREWARDTYPE::TICKET || kind >= user.Ticket.size())
			continue;
		const auto most = [&] { return GetMaxTicket(info, static_cast<eTICKETTYPE>(kind)); };
		DateTime& next = user.TicketRemainTime[kind];
		if (row.ChargeType == eTicketChargeType::REGEN && row.ChargeValue > 0)
			Regenerate(user.Ticket[kind], most(), next, now, row.ChargeValue);
		else if (row.ChargeType == eTicketChargeType::DAILY)
		{
			if (next <= now)
			{
				user.Ticket[kind] = std::max(user.Ticket[kind], most());
				next = GetTomorrowTime(info);
			}
			next = std::min(next, GetTomorrowTime(info)); // the clock may have been set back
		}
	}
	return user.Ticket != before;
}
