#pragma once

#include "engine/scene/Class.h"
#include "engine/scene/Object.h"

/// The root of all screens. It is scaled so that one unit below it is one unit of the 1280 x 720 design, on every screen:
/// wider ones show more at the sides, narrower ones more above and below.
class UIRoot : public Component
{
	FIELDS(UIRoot, designWidth, designHeight, fitWidth, fitHeight)

public:
	/// The object "UI Root" with a camera that draws the layer "UI".
	static UIRoot& Make(World& world);

	/// Units from the bottom of the screen to its top.
	int ActiveHeight() const { return _activeHeight; }
	/// Units across the screen; halves go to the even neighbour.
	int ActiveWidth() const;

	int designWidth = 1280;
	int designHeight = 720;
	bool fitWidth = true;
	bool fitHeight = true;
	/// After one of the above was changed, or the screen's size.
	void Fit();

private:
	void OnActivated() override;
	void OnDeactivated() override;

	int _activeHeight = 720;
};
