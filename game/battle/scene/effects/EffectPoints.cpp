/*
 * Resolves places on a unit or on its side of the battlefield to world positions, falling back
 * from bone to anchor and from the battle's mark to the unit itself.
 */
#include "game/battle/scene/effects/EffectPoints.h"

#include "game/characters/BattlePort.h"
#include "game/characters/model/DravixUnit.h"

static const Object* SideMarkOf(const DravixUnit& unit)
{
	BattlePort* battle = BattlePort::Find();
	return battle != nullptr ? battle->FindAnchor(eBattleAnchor::AllyCenter, &unit) : nullptr;
}

std::optional<Vec3> PointOn(const DravixUnit& unit, std::string_view name)
{
	const Object* point = unit.GetBoneByName(name);
	return point != nullptr ? std::optional(point->Position()) : std::nullopt;
}

std::optional<Vec3> HeadOf(const DravixUnit& unit)
{
	const std::optional<Vec3> head = PointOn(unit, "Bip001 Head");
	return head ? head : PointOn(unit, "HitPos");
}

Vec3 SideCenterOf(const DravixUnit& unit)
{
	const Object* mark = SideMarkOf(unit);
	return (mark != nullptr ? *mark : unit.Owner()).Position();
}

// Outside a battle both marks are null, so any two units count as being on the same side.
bool AreOnSameSide(const DravixUnit& a, const DravixUnit& b) { return SideMarkOf(a) == SideMarkOf(b); }
