/*
 * Builds the path of a pupil's picture, with the Full pose where NewestOf finds nothing for the
 * wanted one; an empty icon gives an empty path.
 */
#include "game/screens/PupilPictures.h"

#include "engine/core/Format.h"
#include "game/services/AddressableMgr.h"

static std::string PathOf(std::string_view icon, ePupilPose pose)
{
	return Format("Icon/Char/{0}/{1}.png", EnumName(pose), icon);
}

std::string GetPupilPicture(std::string_view icon, ePupilPose pose)
{
	if (icon.empty())
		return {};
	std::string path = PathOf(icon, pose);
	return AddressableMgr::Instance().NewestOf(path).empty() ? PathOf(icon, ePupilPose::Full) : path;
}
