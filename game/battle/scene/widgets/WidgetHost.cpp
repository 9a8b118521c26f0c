#include "game/battle/scene/widgets/WidgetHost.h"

#include "game/base/Application.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/core/ObjectTools.h"
#include "game/screens/UIAssets.h"

Object* CreateWidget(const std::string& address, Object& parent)
{
	return CreateUIObject(address, Application::Instance().ResType(), parent);
}

void PlaceOverWorld(Object& widget, const Vec3& point, const Vec2& shift)
{
	const Camera* camera = Camera::FindMain(widget.GetWorld());
	if (camera == nullptr)
		return;
	widget.SetPosition(GetUIPosFrom3DPos(*camera, widget.Layer(), point));
	const Vec3& place = widget.LocalPosition();
	widget.SetLocalPosition({ place.x + shift.x, place.y + shift.y, 0 });
}

Vec2 PlaceOnScreen(const Object& widget, const Vec3& point)
{
	constexpr Vec2 kBehindCamera{ 4000 };
	const Camera* camera = Camera::FindMain(widget.GetWorld());
	const Camera* screen = Camera::FindForLayer(widget.GetWorld(), widget.Layer());
	const Vec3 view = camera != nullptr ? camera->WorldToViewport(point) : Vec3(0);
	return screen != nullptr && view.z > 0 ? Vec2(widget.Parent()->ToLocal(screen->ViewportToWorld(view))) : kBehindCamera;
}

std::optional<Rect> HeadOnScreen(const BattleUnit& unit, const Object& widget)
{
	constexpr float kHeight = 0.4f, kSlimness = 0.9f; // metres above the neck
	const AniEvent* model = unit.GetAniEvent();
	if (!unit.IsPlayer() || unit.IsDead() || !unit.IsDrawn() || model == nullptr || !model->kNeckBoneTr)
		return std::nullopt;
	const Vec3 neck = model->kNeckBoneTr->Position();
	const Vec2 chin = PlaceOnScreen(widget, neck);
	const float height = std::abs(PlaceOnScreen(widget, neck + kUp * kHeight).y - chin.y);
	return Rect{ chin.x - height * kSlimness / 2, chin.y, height * kSlimness, height };
}
