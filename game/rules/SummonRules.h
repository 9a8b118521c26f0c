/// What the portal and recruit screens work out from the tables and the account.
#pragma once

#include "game/state/PortalData.h"
#include "game/state/SelectionData.h"

#include <span>

using PortalRef = std::shared_ptr<PortalData>;

inline constexpr int SUMMON_MIN = 1, SUMMON_MAX = 10;

bool IsPortalOpen(const GameInfo& info, const PortalSummonRow& portal);
/// In the order of the portal screen's list.
std::vector<PortalRef> GetOpenPortals(const GameInfo& info);

struct SummonCost
{
	RewardData price;
	int index = 0; // of the way to pay
};
/// Empty for a portal without a SelectCost row.
std::optional<SummonCost> GetSummonCost(const GameInfo& info, const PortalData& portal, int count);
/// One, or all letters if they are a few, since nobody wants to open each by itself.
int CountSmallSummon(const GameInfo& info, const PortalData& portal);
/// Period, storage, mileage limit and price. Tells the player what is wrong.
bool IsCheckSummon(const GameInfo& info, const PortalData& portal, int count, const RewardData& price);

/// One row of the rate list. Rates are per mille.
struct PortalRateEntry
{
	RewardData reward; // a unit or a weapon
	eRarityType rarity;
	int bookIndex;
	float BaseRate, PickupRate;
	bool IsPickUp;

	float Rate() const { return IsPickUp ? PickupRate : BaseRate; }
};
/// Without a server, whoever is still missing comes more easily than others of his rarity. Pick-ups keep their rates.
bool FavoursMissing(const GameInfo& info, const PortalData& portal);
/// Of one rarity, or of all for NONE. Pick-ups come first.
std::vector<PortalRateEntry> GetRateEntries(const GameInfo& info, const PortalData& portal, eRarityType rarity);
/// The rate of `unit` if the portal's pick-ups were `chosen`.
float GetRateUpRate(const GameInfo& info, const PortalData& portal, std::span<const UnitRow* const> chosen, const UnitRow& unit);
/// Per mille as "7.5%".
std::string ToRateText(float perMille);

/// The new weapons, then those that stand for the mileage of a duplicate.
std::vector<RewardData> GetDrawnWeapons(const PortalResultData& result);
int GetEarnedMileage(const PortalResultData& result);
/// The summons that this device remembers, newest first.
std::vector<PortalLogData> LoadPortalLogs(const GameInfo& info);

/// The product as which the tutorial's summon is bought; null if the table has none.
const StoreRow* FindTutorialGachaStore(const GameInfo& info);
/// Fills PortalResultData with ten units, drawn on the client. The tutorial buys the set that the player accepts.
void StartTutorialGacha(const GameInfo& info);

/// The units that may be recruited from pieces, most pieces first.
std::vector<RecruitUnitData> GetRecruitUnits(const GameInfo& info, bool isOnlyReady);
/// Whoever is missing, but whose pieces are complete.
bool IsReadyToJoin(const GameInfo& info, const UnitRow& unit);
/// Says whose last missing pieces were among the rewards, which the account has already. Empty if nobody's were.
std::string GetJoinNews(const GameInfo& info, std::span<const RewardData> rewards);
