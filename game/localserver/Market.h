/// The random market of the offline server.
#pragma once

class GameInfo;
struct StoreRow;

/// A slot of the gold market, whose offer is drawn anew for each period.
bool IsGoldMarketRow(const StoreRow& row);
/// Draws new offers and resets their purchase counts, if the period is over.
void InitRandomMarketStoreList(GameInfo& info);
