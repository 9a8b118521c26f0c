/// Compiles the writers' story scripts (Story/*.story, see docs/story.md) into the packed records that the game reads.
#pragma once

#include "tools/packer/Converter.h"

#include <functional>

struct KnownContent;

/// What a script may name. An empty function checks nothing.
struct StoryWorld
{
	std::function<bool(const std::string& address)> hasFile;
	std::function<bool(int group)> hasTerm;
};

struct StorySource
{
	std::string path;
	std::string text;
};

/// The packed scripts by address: Story/Relation_1.story gives Relation_1.txt. Speakers and faces hold for all scripts.
std::map<std::string, std::string> CompileStories(
	const std::vector<StorySource>& sources, const StoryWorld& world, Faults& faults);

/// Compiles them once more, now that all addresses are known. `tables` is the folder of all tables, or empty.
void CheckStories(
	const std::vector<SourceFile>& sources, const KnownContent& known, const std::filesystem::path& tables, Faults& faults);
