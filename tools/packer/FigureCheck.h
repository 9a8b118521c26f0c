/// Checks the figures that Unit and Boss rows name: their templates, event files and weapons exist, so does everything
/// that their frame events play, and each skill's clip has as many hit events as its row has hits. With too few, the
/// battle shows no blow for the remaining damage; with too many, blows that do nothing.
#pragma once

#include "tools/packer/Faults.h"

#include <functional>
#include <string>

struct GameTable;

struct PackedAssets
{
	std::function<bool(const std::string& address)> has;
	std::function<std::string(const std::string& address)> read;
};

void CheckFigures(const GameTable& table, const PackedAssets& assets, Faults& faults);
