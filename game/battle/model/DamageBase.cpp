/*
 * Turns a `DmgBase` cell into one or two terms by cutting it at the slash and matching each piece
 * against a fixed word list.
 */
#include "game/battle/model/DamageBase.h"

#include "engine/core/Text.h"

#include <string>

static eDamageTerm ReadTerm(std::string_view text)
{
	static constexpr std::pair<std::string_view, eDamageTerm> kWords[] = { { "atk", eDamageTerm::Atk },
		{ "def", eDamageTerm::Def }, { "hp", eDamageTerm::Hp }, { "spd", eDamageTerm::Spd }, { "costhp", eDamageTerm::CostHp },
		{ "nowhp", eDamageTerm::NowHp } };
	// Without a slash, substr takes the whole text. For "atk/def/hp" the second call gets "def/hp"
	// and keeps "def".
	std::string word(text.substr(0, text.find('/')));
	std::erase_if(word, [](char c) { return c == ' ' || c == '[' || c == ']'; });
	for (const auto& [name, term] : kWords)
		if (EqualsIgnoreCase(word, name))
			return term;
	return eDamageTerm::None;
}

DamageBase ReadDamageBase(std::string_view text)
{
	const size_t slash = text.find('/');
	return { ReadTerm(text), slash == std::string_view::npos ? eDamageTerm::None : ReadTerm(text.substr(slash + 1)) };
}
