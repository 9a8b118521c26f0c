/// The stats that a skill's damage scales with, parsed once from its `DmgBase` cell.
#pragma once

#include <string_view>

enum class eDamageTerm
{
	None, // counts 0
	Atk,
	Def,
	Hp, // the maximum
	Spd,
	CostHp, // what was lost
	NowHp
};

struct DamageBase
{
	eDamageTerm main = eDamageTerm::None;       // weighted by an option's third value
	eDamageTerm additional = eDamageTerm::None; // by its second
};

/// "atk" or "[ATK] / [CostHp]": case, spaces and brackets do not count, nor do terms after the second.
DamageBase ReadDamageBase(std::string_view text);
