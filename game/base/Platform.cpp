/*
 * Holds the program's one Platform in `current`: CreateStart makes it, Inst hands it out and
 * Release destroys it. The device's system picks a Kind, and the Kind picks the class. References
 * from Inst are good until Release.
 */
#include "game/base/Platform.h"

#include "game/base/Application.h"

#include <stdexcept>

namespace
{

class PlatformsDefault : public Platform
{
public:
	PlatformsDefault(const Device& device, std::function<void()> logOut)
		: Platform(device, Kind::_MAX_), _logOut(std::move(logOut))
	{
	}

	void DoTestAckLogOut() override
	{
		// An empty logOut is allowed; a given one runs before the title is loaded.
		if (_logOut)
			_logOut();
		Application::Instance().LoadScene(eSceneType::Title);
	}

private:
	std::function<void()> _logOut;
};

std::unique_ptr<Platform> current;

Platform::Kind KindOf(eOperatingSystem system)
{
	switch (system)
	{
	case eOperatingSystem::Android:
		return Platform::Kind::AOS;
	case eOperatingSystem::IPhone:
		return Platform::Kind::IOS;
	case eOperatingSystem::Windows:
		return Platform::Kind::WINOS;
	case eOperatingSystem::Other:
		break;
	}
	return Platform::Kind::_MAX_;
}

} // namespace

std::unique_ptr<Platform> Platform::Create(const Device& device, Kind kind, std::function<void()> logOut)
{
	// These kinds use the base class, whose message handlers do nothing, so logOut is dropped.
	if (kind == Kind::AOS || kind == Kind::IOS || kind == Kind::WINOS)
		return std::make_unique<Platform>(device, kind);
	return std::make_unique<PlatformsDefault>(device, std::move(logOut));
}

void Platform::CreateStart(const Device& device, std::function<void()> logOut)
{
	// A second call changes nothing, whatever its device, until Release.
	if (!current)
		current = Create(device, KindOf(device.system), std::move(logOut));
}

Platform& Platform::Inst()
{
	if (!current)
		throw std::logic_error("The platform is asked for before the application has started.");
	return *current;
}

void Platform::Release() { current.reset(); }
