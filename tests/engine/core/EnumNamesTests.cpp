/*
 * Turns enum values into names and back through tables, made either by the ENUM_NAMES macro or by
 * a specialisation of EnumNames written out by hand. Three ways of reading are told apart: one
 * falls back to the value 0, one reports failure, and one throws.
 */
#include "engine/core/EnumNames.h"

#include <gtest/gtest.h>

namespace
{

enum class eTarget
{
	Ally,
	Enemy,
	Self
};

// Has a negative value, a gap, and two names for the value 1, on a type of one byte.
enum class eShop : int8_t
{
	Default = -1,
	Special = 1,
	MarketGold = 1,
	Cash = 4
};

struct Projectile
{
	enum eType
	{
		Forward,
		Bezier = 300
	};
};

} // namespace

// Stands outside the unnamed namespace, as the specialisation below must: a template is
// specialised in a namespace that encloses it.
ENUM_NAMES(eTarget, Ally, Enemy, Self)
ENUM_NAMES(eShop, Default, Special, MarketGold, Cash)

// As the schema generator writes it.
template <>
struct EnumNames<Projectile::eType>
{
	static constexpr EnumEntry kEntries[] = { { "Forward", 0 }, { "Bezier", 300 } };
};

TEST(EnumNames, BothWays)
{
	EXPECT_EQ(EnumFromName<eTarget>("Self"), eTarget::Self);
	EXPECT_EQ(EnumFromName<eTarget>("self"), eTarget::Ally) << "only exact names count; anything else is the value 0";
	EXPECT_EQ(EnumFromName<eTarget>(""), eTarget::Ally);
	EXPECT_EQ(EnumFromName<Projectile::eType>("Bezier"), Projectile::Bezier);
	EXPECT_EQ(EnumText(eTarget::Enemy), "Enemy");
	EXPECT_EQ(EnumText(static_cast<eTarget>(7)), "7");
	// The enum has no fixed type, but 299 fits into the bits that 300 needs, so the cast is valid.
	// It lies in the gap between the two names and is written as a number.
	EXPECT_EQ(EnumText(static_cast<Projectile::eType>(299)), "299");
	EXPECT_EQ(EnumName(static_cast<eTarget>(-1)), "");

	eTarget target = eTarget::Enemy;
	EXPECT_FALSE(TryEnumFromName("Alyl", target));
	// A failed try leaves the variable as it was, unlike EnumFromName, which would give Ally.
	EXPECT_EQ(target, eTarget::Enemy);
	EXPECT_TRUE(TryEnumFromName("Self", target));
	EXPECT_EQ(target, eTarget::Self);
}

TEST(EnumNames, TwoNamesForOneValue)
{
	EXPECT_EQ(EnumFromName<eShop>("Special"), EnumFromName<eShop>("MarketGold"));
	EXPECT_EQ(EnumText(eShop::MarketGold), "Special") << "the first one declared is written";
	EXPECT_EQ(EnumText(eShop::Default), "Default");
	// Both names of the value 1 are kept as members, in the order of declaration.
	EXPECT_EQ(MembersOf<eShop>().size(), 4u);
	EXPECT_EQ(MembersOf<eShop>()[2].name, "MarketGold");
}

TEST(EnumNames, ParserExplainsWhatItWants)
{
	EXPECT_EQ(ParseEnum<eTarget>("Enemy"), eTarget::Enemy);
	EXPECT_EQ(ParseEnum<eShop>("-1"), eShop::Default) << "numbers are taken as the value";
	// A number must fill the whole text, and lists of names are not taken.
	for (const char* text : { "enemy", "", "1x", "Ally, Self" })
		EXPECT_THROW(ParseEnum<eTarget>(text), EnumError) << text;
	try
	{
		ParseEnum<eTarget>("Alyl");
	}
	catch (const EnumError& error)
	{
		// The message lists the names in the order of declaration, so reordering the enum's table
		// changes this text.
		EXPECT_STREQ(error.what(), "Unknown name 'Alyl'. Write one of: Ally, Enemy, Self.");
	}
}
