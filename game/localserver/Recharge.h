/// Ticket regeneration of the offline server: AP and arena tickets over time, the daily ones at midnight.
#pragma once

class GameInfo;

/// Credits what has come back by now, never above GetMaxTicket, and keeps UserData::TicketRemainTime at the next refill.
/// True if a count has changed.
bool RechargeTickets(GameInfo& info);
