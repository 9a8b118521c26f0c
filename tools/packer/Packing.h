/// The packing list, "packing.xml" in the content folder: which contents go where. In each kind of line "files" holds one
/// or more patterns; "*" stands for anything within a folder, "**" for anything at all. The first line that fits counts.
///
///     <packing>
///       <bundle name="UIIcon" labels="UIIcon, UIIcon_AOS" files="Icon/**"/>   downloaded, by one of its labels
///       <bundle name="Model" split="true" files="Model/**"/>                  a bundle for each, where they are large
///       <labels names="Temp_AOS"/>                                            known, though nothing carries them
///       <builtin files="System/** Font/**"/>                                  comes with the game
///       <copy files="Theme.xml Sound/UI/**"/>                                 comes with the game, and goes on to the next lines
///       <ignore files="theme/**"/>                                            made into something else already
///       <named name="system" files="table/**"/>                               a bundle that is asked for by its name
///       <plain files="LastArena.json"/>                                       comes with the game as a file
///       <served files="Tables/**"/>                                           lies on the patch server as a file
///       <picture size="128 128" color="#ffffff" files="Icon/**.svg"/>         how drawings become pixels
///     </packing>
#pragma once

#include "tools/packer/Faults.h"

#include <string>
#include <string_view>
#include <vector>

enum class eDestination
{
	Bundle,
	BuiltIn,
	Named,
	Plain,
	Served
};

struct PackingRule
{
	eDestination destination = eDestination::Bundle;
	std::string name;
	std::vector<std::string> labels;
	std::vector<std::string> files;
	bool isSplit = false; // each asset gets a bundle of its own
};

struct PictureRule
{
	int width = 0, height = 0;     // 0: as the drawing says itself
	std::string color = "#ffffff"; // of everything that the drawing leaves to its surroundings
	std::vector<std::string> files;
};

class Packing
{
public:
	static Packing Read(std::string_view xml, const std::string& file, Faults& faults);

	bool IsIgnored(std::string_view file) const;
	/// Whether it comes with the game as well, wherever else it goes.
	bool IsCopied(std::string_view address) const;
	/// None when no line fits.
	const PackingRule* Find(std::string_view address) const;
	PictureRule PictureFor(std::string_view file) const;
	/// Labels that are known even without any content.
	const std::vector<std::string>& Labels() const { return _labels; }

	static bool Fits(std::string_view pattern, std::string_view path);

private:
	std::vector<PackingRule> _rules;
	std::vector<PictureRule> _pictures;
	std::vector<std::string> _labels, _copied, _ignored;
};
