/// What keeps screens whole on displays of other shapes than the design's. Edges and corners are the work of the engine's
/// UIAnchor and EdgeAnchor.
#pragma once

#include "engine/task/Task.h"
#include "engine/widget/UIAnchor.h"

#include <string_view>
#include <vector>

/// Moves what is pinned to the sides clear of a camera that stands in the picture, on the phones that have one.
class AnchorCtrlForNotch : public Component
{
public:
	FIELDS(AnchorCtrlForNotch, fitToNotch, blackPanel_L, blackPanel_R, anchorList)

	static bool IsiPhoneX(std::string_view deviceModel);

private:
	void OnCreated() override;
	void OnSceneStart() override;
	Task MoveClear();

	bool fitToNotch = false;
	Object* blackPanel_L = nullptr; // cover what the camera stands in
	Object* blackPanel_R = nullptr;
	std::vector<UIAnchor*> anchorList;
};

/// Makes a background large enough for the screen.
class UIExFullScreenScale : public Component
{
	COMPONENT(UIExFullScreenScale)

public:
	/// 0 where the design's own scale fits.
	static float ScaleFor(float width, float height);

private:
	void OnSceneStart() override;
};
