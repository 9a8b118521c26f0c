/*
 * Lays a scenery's own colours and fog over the renderer's sky, and puts the former sky back.
 */
#include "game/core/Scenery.h"

void Scenery::ShowSky()
{
	Sky& sky = GetWorld().Get<Renderer>().sky;
	// Kept once: a second ShowSky would otherwise store the scenery's own sky as the former one.
	if (!_skyBefore)
		_skyBefore = sky;
	sky.top = skyTop;
	sky.horizon = skyHorizon;
	sky.bottom = skyBottom;
	sky.ambient = ambient;
	sky.fog = fog;
	sky.fogStart = fogStart;
	sky.fogEnd = fogEnd;
}

void Scenery::RestoreSky()
{
	if (_skyBefore)
		GetWorld().Get<Renderer>().sky = *_skyBefore;
	_skyBefore.reset();
}
