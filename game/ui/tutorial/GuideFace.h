/// The face of the tutorial's guide. It follows her bearing, which the Tutorial sheet chooses as CharAni, and she talks
/// whenever she appears with a new line.
#pragma once

#include "game/characters/model/FaceController.h"

class GuideFace : public FaceController
{
	COMPONENT(GuideFace)

protected:
	void OnActivated() override;
	void OnFrame() override;

private:
	std::string _bearing;
};
