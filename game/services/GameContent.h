/// Lets every part of the engine load its files through Assets, and says how each type of asset is read. Asking the world
/// for it is enough: `world.Get<GameContent>()`.
#pragma once

#include "engine/asset/Assets.h"
#include "engine/scene/Template.h"

class GameContent : public Service
{
public:
	explicit GameContent(World& world);

	/// After a new catalog: templates are read anew.
	void Drop() { _templates.Drop(); }

private:
	Templates _templates;
};
