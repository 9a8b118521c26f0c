/*
 * Builds the picture's path from pose and icon; without an icon it is empty.
 */
#include "game/rules/PupilPictures.h"

#include "engine/core/Format.h"

std::string GetPupilPicture(std::string_view icon, ePupilPose pose)
{
	return icon.empty() ? std::string() : Format("Icon/Char/{0}/{1}.png", EnumName(pose), icon);
}
