/// Instantiates the templates of the battle's timelines.
#pragma once

#include "engine/scene/Object.h"

class DravixUnit;

/// An inactive instance at the top level of the scene; null, and no error, if there is no such template.
Object* CreateIfPresent(const std::string& address);
void ReportDirectorWithout(const Object& instance, const ClassInfo& type);

/// Null if there is no such template; one without the component is a logged error, too.
template <class T>
T* CreateDirector(const std::string& address)
{
	Object* instance = CreateIfPresent(address);
	if (instance == nullptr)
		return nullptr;
	T* director = instance->Find<T>();
	if (director == nullptr)
		ReportDirectorWithout(*instance, ClassInfo::Of<T>());
	return director;
}

/// Puts the object on the unit's model, which reactions and moves may have carried away from the unit's root.
void StandOnModel(Object& object, const DravixUnit& unit);

/// Lets the main camera fall back onto its rig, which a virtual camera has moved it away from.
void ReturnCameraToRig();
