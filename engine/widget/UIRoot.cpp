/*
 * Scales a root so that its active height in design units always fills 2 world units, to match the
 * camera that Make sets up with an orthographic size of 1. Active roots stand in UIKit's list,
 * through which they are fitted again when the screen changes.
 */
#include "engine/widget/UIRoot.h"

#include "engine/render/Camera.h"
#include "engine/scene/World.h"
#include "engine/widget/UIKit.h"

UIRoot& UIRoot::Make(World& world)
{
	Object& object = world.Create("UI Root");
	object.SetLayer(eLayer::UI);
	UIRoot& root = object.Add<UIRoot>();
	Object& eye = world.Create("UI Camera");
	eye.SetLayer(eLayer::UI);
	eye.SetTag("UICamera");
	eye.SetLocalPosition({ 0, 0, -10 });
	Camera& camera = eye.Add<Camera>();
	camera.isOrthographic = true;
	camera.orthographicSize = 1;
	camera.nearClip = 0.1f;
	camera.farClip = 20;
	camera.cullingMask = MaskOf(eLayer::UI);
	camera.clearMode = eClearMode::Depth;
	camera.order = 100;
	return root;
}

int UIRoot::ActiveWidth() const
{
	const Vec2 screen = GetWorld().Get<UIKit>().ScreenSize();
	return RoundToInt(static_cast<float>(_activeHeight) * screen.x / screen.y);
}

void UIRoot::Fit()
{
	const Vec2 screen = GetWorld().Get<UIKit>().ScreenSize();
	const float heightForWidth = static_cast<float>(designWidth) * screen.y / screen.x;
	const float height = static_cast<float>(designHeight);
	// For a 1280 x 720 design, a 1024 x 768 screen needs 1280 * 768 / 1024 = 960 units of height,
	// more than 720, so 960 wins. At 2400 x 1080 it would be 576, so 720 stays. At least 1,
	// because the scale divides by it.
	_activeHeight = std::max(RoundToInt(!fitWidth ? height : fitHeight ? std::max(height, heightForWidth) : heightForWidth), 1);
	Owner().SetLocalScale(Vec3(2.0f / static_cast<float>(_activeHeight)));
}

void UIRoot::OnActivated()
{
	GetWorld().Get<UIKit>()._roots.push_back(this);
	// The screen may have changed while the root was not in the list.
	Fit();
}

void UIRoot::OnDeactivated() { std::erase(GetWorld().Get<UIKit>()._roots, this); }
