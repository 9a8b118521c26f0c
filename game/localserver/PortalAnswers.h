/// Offline summons, pity rewards and recruiting from pieces.
#pragma once

#include "game/localserver/Answers.h"

struct PortalSummonRow;
struct UnitRow;
struct UnitWeaponRow;

/// A rarity by the portal's rates, then any of its units alike. Null if the portal has none of that rarity.
const UnitRow* DrawPortalUnit(const GameInfo& info, const PortalSummonRow& portal);
const UnitWeaponRow* DrawPortalWeapon(const GameInfo& info, const PortalSummonRow& portal);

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
	/// Grants all draws or, if the portal has nothing of a rarity that was drawn, none.
	template <class Row>
	bool Summon(const PortalSummonRow& portal, int count, const Row* (*draw)(const GameInfo&, const PortalSummonRow&));
	void Grant(const UnitRow& unit);
	void Grant(const UnitWeaponRow& weapon);
};
