/// Checks that know how the game is played: what could not be fought, reached, bought or read is not packed.
///
/// What is odd and works all the same is a warning: other content may mean it so.
#pragma once

#include "tools/packer/FigureCheck.h"
#include "tools/packer/Sheets.h"

#include "engine/scene/Template.h"

struct CheckedContent
{
	const Sheets& sheets;
	const PackedAssets& assets;
	Templates::Source templates;
};

/// How many objects of this name the template itself has, not counting those that it uses. Each fills a place of a list.
std::optional<int> CountPlaces(const CheckedContent& content, const std::string& address, const char* name);

/// Lessons that would be won at once, stand still or never open.
void CheckStages(const CheckedContent& content, Faults& faults);
/// Offers and portals that nobody sees, or from which nothing comes.
void CheckShops(const CheckedContent& content, Faults& faults);
/// Pupils who lack a row or setting in one of the many places where they are shown, and places that lack room for them.
void CheckPupils(const CheckedContent& content, Faults& faults);
/// Texts that speak of values and words which do not exist.
void CheckTexts(const CheckedContent& content, Faults& faults);
