/// Checks all templates against the classes that are part of this program: unknown classes, fields, operations, sprites
/// and files. The packer links every library that has components, so it knows what the game knows.
#pragma once

#include "tools/packer/Converter.h"

#include "engine/scene/Template.h"

#include <set>
#include <string>
#include <vector>

/// What templates may name.
struct KnownContent
{
	std::set<std::string, std::less<>> files; // all addresses
	std::set<std::string, std::less<>> pictures;
	std::set<std::string, std::less<>> sprites;
	bool missesPictures = false;              // some have a fault of their own, so nobody is blamed for naming them
	std::set<std::string, std::less<>> texts; // keys; none: the content has no table of texts

	/// The ending may be left out, as it may when an asset is loaded.
	bool HasFile(std::string_view address) const;
	/// Takes in the sprites of an atlas's index.
	void AddAtlas(std::string_view index);
};

/// Reads templates from the content folders.
Templates::Source TemplatesOf(const std::vector<SourceFile>& sources);
void CheckTemplates(const std::vector<SourceFile>& sources, const KnownContent& known, Faults& faults);

/// Changes with every class, field and operation.
std::string ClassList();
