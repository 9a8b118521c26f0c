/// The offline server's calendar, the one place that knows what is due: tickets, homework, the tactics period, passes, and the
/// seasons of the arena, the tower and the club's raid.
///
/// It is asked at login, once a second while the game runs, and before every save. So whatever has a time begins anew in a
/// running game, after a restart, after a night's sleep and after a month away. What a season pays waits until the player
/// opens its page, which shows the result; a pass has no such page, and sends its rewards by mail.
#pragma once

class GameInfo;
class Ledger;
class LocalAccount;
struct PassRow;

/// True if anything has changed.
bool RenewWhatIsDue(GameInfo& info, LocalAccount& account, Ledger& ledger);

/// A new season of the pass: no experience, no premium track, fresh missions.
void BeginPass(GameInfo& info, const PassRow& row);
/// The next boss of the club's raid, until midnight.
void BeginSchoolRaid(GameInfo& info);
