/*
 * Splits a text at its commas and reads the parts as numbers; too few parts give a default, and
 * surplus ones are ignored.
 */
#include "game/base/VectorText.h"

#include "engine/core/Text.h"

Vec3 ChangeStringToVector3(std::string_view text)
{
	const auto parts = Split(text, ',');
	return parts.size() < 3 ? Vec3(0) : Vec3(ParseFloat(parts[0]), ParseFloat(parts[1]), ParseFloat(parts[2]));
}

Color ChangeStringToColor(std::string_view text)
{
	const auto parts = Split(text, ',');
	if (parts.size() < 3)
		return { 1, 1, 1, 1 };
	// "1,0.5,0" has no fourth part and becomes opaque.
	return { ParseFloat(parts[0]), ParseFloat(parts[1]), ParseFloat(parts[2]), parts.size() > 3 ? ParseFloat(parts[3]) : 1.0f };
}
