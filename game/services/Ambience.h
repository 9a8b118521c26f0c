/// The quiet sound of a place, for as long as its object is active. Battle backgrounds carry one:
///
///     <object name="Ambience" class="Ambience" file="Sound/Fx/Battle/Ambience/Yard.ogg"/>
///
/// A story's picture has that of its own name: see StorySound.
#pragma once

#include "engine/scene/Class.h"
#include "engine/scene/Object.h"

#include <string>

class Ambience : public Component
{
public:
	FIELDS(Ambience, file)

	std::string file;

protected:
	void OnActivated() override;
	void OnDeactivated() override;
};
