/// Deep links: addresses in the game's own URL scheme, by which a browser hands something back to the game.
///
/// A desktop starts the program once more for such a link. That copy leaves it in the data folder and ends; the running one
/// finds it there.
#pragma once

#include "engine/core/Files.h"
#include "engine/scene/World.h"

#include <functional>
#include <optional>
#include <string>

class DeepLinks : public Service
{
public:
	explicit DeepLinks(World& world) : _world(world) {}

	static void Leave(const Files& data, const std::string& link);
	/// From now on, links that are left there reach `onLink`. One that waits already is the launch URL.
	void Watch(const std::filesystem::path& data);
	const std::string& LaunchUrl() const { return _launchUrl; }

	std::function<void(const std::string& link)> onLink;

	void Run(ePhase phase) override;

private:
	std::optional<std::string> Take() const;

	World& _world;
	std::optional<Files> _data;
	std::string _launchUrl;
	double _nextLook = 0;
};
