/// The large pictures of a pupil. Whoever shows one chooses it by the occasion, so that nobody poses alike on every screen.
#pragma once

#include "engine/core/EnumNames.h"

#include <string>
#include <string_view>

enum class ePupilPose
{
	Full,    // ready to fight; puddings, dummies and guardians have only this one
	Cheer,   // a victory or a great moment, with the weapon raised
	Glad,    // a gain of every day, without the weapon
	Rest,    // off duty, without the weapon
	Offer,   // presents what lies on the open hand, or beside it
	Greet,   // waves, without the weapon
	Think,   // ponders, a hand at the chin
	Arrival, // against the light, to be tinted
};
ENUM_NAMES(ePupilPose, Full, Cheer, Glad, Rest, Offer, Greet, Think, Arrival)

/// By the `Icon` of the unit's row. Whoever has no picture for the occasion is shown ready to fight.
std::string GetPupilPicture(std::string_view icon, ePupilPose pose);
