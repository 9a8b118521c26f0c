/// Offline summons, pity rewards and recruiting from pieces.
#pragma once

#include "game/localserver/Answers.h"
#include "schema/UnitEnums.h"

#include <array>

class Random;
struct PortalSummonRow;
struct UnitWeaponRow;

/// Draws from a portal by the rates that its list shows, with its pick-ups and the player's wishes.
class PortalDraws
{
public:
	PortalDraws(const GameInfo& info, const PortalSummonRow& portal);
	/// Leaves out whom the player has met, in each rarity of which somebody is missing.
	void PreferMissing(const GameInfo& info);
	/// Rows of units or weapons; 0 for each whose rarity the portal has nothing of. Each draw follows the rates, but those of one
	/// rarity are spread over everybody who has it: of ten friends, six would otherwise be the same now and then. Half of the
	/// rarities are spread, too: every eleventh ten would otherwise bring only the commonest.
	std::vector<int> Next(int count) const;

private:
	int At(eRarityType rarity, float mark) const;

	Random& _random;
	std::array<int, 5> _rarities;
	struct Chance
	{
		int id;
		eRarityType rarity;
		float rate;
	};
	std::vector<Chance> _chances;
};

class PortalAnswers : protected Answers
{
public:
	explicit PortalAnswers(const Answers& shared) : Answers(shared) {}

	/// Fills GameInfo::PortalResultData, which the caller has reset.
	int Proc_ReqPortalSummon(int portalId, int count, int selectCostIndex);
	int Proc_Send_ReqGetPityUnitList() { return LocalResult::kSuccess; }
	int Proc_Send_ReqSetPityUnitList(int portalId, std::span<const int> unitIds);
	int Proc_Send_ReqPityRwdTake(int pityItemId, int selectedUnitId);
	int Proc_ReqPortalDefrag(int pieceId);

private:
	void GrantUnit(int unitId);
	void Grant(const UnitWeaponRow& weapon);
};
