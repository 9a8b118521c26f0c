/// The face of the tutorial's guide. It follows her bearing, which the Tutorial sheet chooses as CharAni, and she talks
/// whenever she appears with a new line. If she also stands in the lobby, she isn't there meanwhile.
#pragma once

#include "game/characters/model/FaceController.h"

class GuideFace : public FaceController
{
	FIELDS(GuideFace, unitId)

protected:
	void OnActivated() override;
	void OnDeactivated() override;
	void OnFrame() override;

private:
	int unitId = 0;
	std::string _bearing;
};
