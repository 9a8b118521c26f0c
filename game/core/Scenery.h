/// Base of the root of a 3D scenery that brings its own sky: colours, ambient light and fog.
#pragma once

#include "engine/render/Renderer.h"

#include <optional>

class Scenery : public Component
{
	FIELDS(Scenery, skyTop, skyHorizon, skyBottom, ambient, fog, fogStart, fogEnd)

protected:
	void ShowSky();
	/// Gives back the sky that was there before ShowSky.
	void RestoreSky();

	float fogEnd = 0; // 0: no fog

private:
	Color skyTop = Sky().top;
	Color skyHorizon = Sky().horizon;
	Color skyBottom = Sky().bottom;
	Color ambient = Sky().ambient;
	Color fog = Sky().fog;
	float fogStart = 0;
	std::optional<Sky> _skyBefore;
};
