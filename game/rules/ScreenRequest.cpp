#include "game/rules/ScreenRequest.h"

static eScreen ScreenOf(eScreen screen) { return screen; }
static eScreen ScreenOf(const auto& request) { return request.screen; }

eScreen ScreenRequest::Screen() const
{
	return std::visit([](const auto& request) { return ScreenOf(request); }, *this);
}
