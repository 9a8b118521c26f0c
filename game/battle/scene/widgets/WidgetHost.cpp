/*
 * Builds widget templates in the application's current load group and sets widgets over points of
 * the 3D world.
 */
#include "game/battle/scene/widgets/WidgetHost.h"

#include "game/base/Application.h"
#include "game/core/ObjectTools.h"
#include "game/screens/UIAssets.h"

Object* CreateWidget(const std::string& address, Object& parent)
{
	return CreateUIObject(address, Application::Instance().ResType(), parent);
}

void PlaceOverWorld(Object& widget, const Vec3& point, const Vec2& shift)
{
	const Camera* camera = Camera::FindMain(widget.GetWorld());
	// With no main camera the widget stays where it was.
	if (camera == nullptr)
		return;
	widget.SetPosition(GetUIPosFrom3DPos(*camera, widget.Layer(), point));
	const Vec3& place = widget.LocalPosition();
	widget.SetLocalPosition({ place.x + shift.x, place.y + shift.y, 0 });
}
