/// Compiles the writers' story scripts (Story/*.story, see docs/story.md) into the packed records that the game reads.
#pragma once

#include "tools/packer/Converter.h"

#include <functional>

struct KnownContent;
struct PackedAssets;
class Sheets;

/// What a script may name. An empty function checks nothing.
struct StoryWorld
{
	std::function<bool(const std::string& address)> hasFile;
	std::function<bool(int group)> hasTerm;
	std::function<std::vector<std::string>(const std::string& figure)> marksOf; // for CHAR_EMOTION; none if unknown
};

struct StorySource
{
	std::string path;
	std::string text;
};

/// The packed scripts by address: Story/Relation_1.story gives Relation_1.txt. Speakers and faces hold for all scripts.
std::map<std::string, std::string> CompileStories(
	const std::vector<StorySource>& sources, const StoryWorld& world, Faults& faults);

/// Compiles them once more, now that all addresses are known. `sheets` is null for a content without tables.
void CheckStories(const std::vector<SourceFile>& sources, const KnownContent& known, const Sheets* sheets,
	const PackedAssets& assets, Faults& faults);
