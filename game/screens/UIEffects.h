/// Small movements and effects that screens play again and again.
#pragma once

#include "engine/scene/Tween.h"
#include "schema/AppEnums.h"

#include <string>

/// Shows the object and starts all tweens on it and below it anew. Gives the longest of their times.
inline float TweenerPlay(Object& object)
{
	object.SetActive(true);
	return RestartTweens(object);
}
/// Only the tween of one kind on the object itself: TweenerThisPlay<TweenScale>(object). 0 when it has none.
template <class T>
float TweenerThisPlay(Object& object)
{
	T* tween = object.Find<T>();
	if (!tween)
		return 0;
	tween->Restart();
	return tween->duration;
}

// Effects below a parent, still switched off

/// "Effect/UI/NAME", turned as it was made. None when there is no such effect.
Object* CreateUIEffect(const std::string& effectName, Object& parent);
/// Any effect by its address, turned as the parent is.
Object* CreateParticle(const std::string& address, Object& parent);
/// A copy of one that a layout holds ready.
Object& CreateParticle(const Object& original, Object& parent);

/// From the start.
void PlayParticle(Object& object);
void StopParticle(Object& object);
