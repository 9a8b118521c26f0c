/// What the shop's screens work out about a Store row: its offer, contents and terms, and how a purchase is shown.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/task/Task.h"
#include "game/state/RewardData.h"

#include <span>
#include <vector>

class GameInfo;
class Label;
class Picture;
class UIPriceUnit;
struct RandomRow;
struct StoreRow;

using StoreRows = std::vector<const StoreRow*>;
using RandomRows = std::vector<const RandomRow*>;

/// What one purchase gives and costs: the row's own values, or those of its slot in the random market.
struct Offer
{
	RewardData reward;
	int price;
};
Offer GetOffer(const GameInfo& info, const StoreRow& row);
/// How many the counter offers at once: as many as the limit allows and the player can pay for, and one to whoever can't.
int GetMostAtOnce(const GameInfo& info, const StoreRow& row);

/// The rows of a box, the days of a login calendar, or else the reward itself.
std::vector<RewardData> GetContents(const GameInfo& info, const RewardData& reward);
std::vector<RewardData> GetContents(const GameInfo& info, const StoreRow& row);
/// Those of one shelf that are listed now, in the order of the table.
StoreRows GetShelf(const GameInfo& info, eStoreMainType mainType, eStoreSubType subType);
/// Those with the most important banners first.
void SortByBanner(const GameInfo& info, StoreRows& rows);
/// When the first of them restocks or leaves the shelf. Not set if none ever does.
DateTime GetNextChange(const GameInfo& info, std::span<const StoreRow* const> rows);

// Texts; empty where the row has no such term

std::string GetProductName(const GameInfo& info, const StoreRow& row);
/// "2/5 left"
std::string GetLimitText(const GameInfo& info, const StoreRow& row);
/// The time until a periodic limit starts anew.
std::string GetResetText(const GameInfo& info, const StoreRow& row);
/// "New in 3h 5m"
std::string GetTimeToRestock(const DateTime& time);
/// "3h 5m left"
std::string GetTimeLeft(const DateTime& end);

// Drawing

/// For Widget/Chip and its like: the label's parent shows only with a text. A null label is skipped.
void ShowChip(Label* label, std::string_view text);
/// The price that a purchase of so many takes.
void ShowPrice(UIPriceUnit& unit, const StoreRow& row, int count = 1);
/// The picture and the name above a shelf.
void ShowShelfHead(Picture& picture, Label& name, eStoreMainType mainType, eStoreSubType subType);

// Waiting

Task UntilServerTime(DateTime time);
/// The cut-scene in which a box opens.
Task PlayBoxOpening();
/// Shows what the last answer brought as bought, equal rewards merged.
void ShowPurchasedRewards();
/// For after a purchase: the same, unless the answer brought none.
void ShowPurchase();
/// Closes the popups that offer a product, whose terms have changed.
void CloseBuyPopups();
