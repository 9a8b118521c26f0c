/*
 * Hands a link from one process to another through a file: Leave writes it, and after Watch the
 * running game looks for it every quarter of a second.
 */
#include "game/core/DeepLinks.h"

static constexpr const char* kFile = "link";
static constexpr double kLookSeconds = 0.25;

void DeepLinks::Leave(const Files& data, const std::string& link) { data.Write(kFile, link); }

void DeepLinks::Watch(const std::filesystem::path& data)
{
	// Entered only on the first call; a later one just changes the folder.
	if (!_data)
		_world.Enter(ePhase::Input, *this);
	_data.emplace(data);
	_launchUrl = Take().value_or("");
}

std::optional<std::string> DeepLinks::Take() const
{
	std::optional<std::string> link = _data->Read(kFile);
	// Deleted once read, so that a link is not delivered again at the next look.
	if (link)
		_data->Delete(kFile);
	return link;
}

void DeepLinks::Run(ePhase)
{
	if (_world.RealTime() < _nextLook)
		return;
	_nextLook = _world.RealTime() + kLookSeconds;
	if (const std::optional<std::string> link = Take(); link && onLink)
		onLink(*link);
}
