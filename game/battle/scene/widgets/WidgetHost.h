/// Where the figures' widgets live: the battle HUD implements this port while it is open. Without a HUD there are no widgets.
#pragma once

#include "engine/core/Math.h"
#include "game/base/Port.h"

#include <string>

class BattleUnit;
class Object;
class UIHpBar;

class WidgetHost : public Port<WidgetHost>
{
public:
	virtual Object& HpBarRoot() = 0;
	virtual Object& CursorRoot() = 0;
	virtual Object& MarkerRoot() = 0;
	/// The parent of the pools of floating texts.
	virtual Object& TextRoot() = 0;
	/// Shown, but not bound yet. Null if there is none for that position, or it has an owner.
	virtual UIHpBar* GetAllyHpBar(int posIndex) = 0;
	/// Set up for the battle's mode, but neither bound nor shown yet: all bosses share it.
	virtual UIHpBar& TakeBossHpBar(BattleUnit& boss) = 0;

protected:
	~WidgetHost() = default;
};

/// An instance of that template, still inactive. Null, and a logged error, if it is missing.
Object* CreateWidget(const std::string& address, Object& parent);
/// Puts a widget over a point of the world as the main camera sees it, moved by `shift` in design units. What is out of view
/// is parked far off the screen.
void PlaceOverWorld(Object& widget, const Vec3& point, const Vec2& shift = Vec2(0));
