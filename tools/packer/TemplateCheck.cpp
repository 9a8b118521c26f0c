/*
 * Goes through the prefabs among the sources and reports fields whose value names a sprite,
 * picture, file or text that the content does not have. CheckTemplates builds one Templates over
 * the reader from TemplatesOf and hands it Inspect as a callback, which looks up the field in a
 * table and the value in the matching set of KnownContent. The sets must therefore be filled
 * before the check runs, and the sources must be sorted by path, because the reader finds them by
 * binary search.
 */
#include "tools/packer/TemplateCheck.h"

#include "engine/core/Suggest.h"
#include "engine/core/Text.h"

#include <algorithm>

#include <pugixml.hpp>

namespace
{

/// Fields that hold names which only the content knows.
struct NamedField
{
	const char* type;
	const char* field;
	const char* what;
	std::set<std::string, std::less<>> KnownContent::*names;
};

const NamedField kNamedFields[] = {
	{ "Sprite", "sprite", "sprite", &KnownContent::sprites },
	{ "Button", "pressedSprite", "sprite", &KnownContent::sprites },
	{ "Button", "disabledSprite", "sprite", &KnownContent::sprites },
	{ "Picture", "path", "picture", &KnownContent::pictures },
	{ "MaskedPicture", "mask", "picture", &KnownContent::pictures },
	{ "SpriteRenderer", "picture", "picture", &KnownContent::pictures },
	{ "MeshRenderer", "picture", "picture", &KnownContent::pictures },
	{ "ParticleSystem", "picture", "picture", &KnownContent::pictures },
	{ "FigureView", "model", "file", &KnownContent::files },
	{ "FigureView", "states", "file", &KnownContent::files },
	{ "ClipPlayer", "files", "file", &KnownContent::files },
	{ "AnimationController", "files", "file", &KnownContent::files },
	{ "AnimationController", "states", "file", &KnownContent::files },
	{ "TimelinePlayer", "file", "file", &KnownContent::files },
	{ "AudioSource", "file", "file", &KnownContent::files },
	{ "Ambience", "file", "file", &KnownContent::files },
	{ "VideoPlayer", "file", "file", &KnownContent::files },
	{ "Label", "key", "text", &KnownContent::texts },
	{ "FComponent", "kStrName", "text", &KnownContent::texts },
};

std::string Inspect(const KnownContent& known, const ClassInfo& type, const Field& field, std::string_view value)
{
	// A row also covers the classes derived from its type, since IsA is asked. A type that
	// ClassInfo does not find is passed over rather than dereferenced.
	const auto named = std::find_if(std::begin(kNamedFields), std::end(kNamedFields), [&](const NamedField& each) {
		const ClassInfo* owner = ClassInfo::Find(each.type);
		return owner != nullptr && type.IsA(*owner) && std::string_view(field.name) == each.field;
	});
	if (named == std::end(kNamedFields) || value.empty())
		return {};
	const auto& names = known.*named->names;
	// Compared by address, so this asks which set it is, not what it holds. Files go their own way
	// because one value can list several, parted by spaces, and because HasFile accepts a missing
	// ending.
	if (&names == &known.files)
	{
		for (const std::string_view file : Split(value, ' '))
			if (!file.empty() && !known.HasFile(file))
				return "There is no file '" + std::string(file) + "'.";
		return {};
	}
	// With no texts at all, a key passes unchecked; sprites and pictures pass when missesPictures
	// is set.
	if (names.contains(value) || (&names == &known.texts ? names.empty() : known.missesPictures))
		return {};
	return std::string("There is no ") + named->what + " '" + std::string(value) + "'. " +
		Suggest(value, { names.begin(), names.end() });
}

} // namespace

bool KnownContent::HasFile(std::string_view address) const
{
	// Searching from "ui/map." skips "ui/map-big.png", which sorts between "ui/map" and
	// "ui/map.png". The first hit is then "ui/map.png", which matches once its ending is gone.
	const auto next = files.lower_bound(std::string(address) + ".");
	return files.contains(address) || (next != files.end() && WithoutEnding(*next) == address);
}

void KnownContent::AddAtlas(std::string_view index)
{
	pugi::xml_document document;
	document.load_buffer(index.data(), index.size());
	for (const pugi::xml_node sprite : document.child("atlas").children("sprite"))
		sprites.insert(sprite.attribute("name").value());
}

Templates::Source TemplatesOf(const std::vector<SourceFile>& sources)
{
	// Captures the vector by reference, so the vector must outlive the returned reader. An address
	// without an exact match gives nullopt.
	return [&sources](const std::string& address) -> std::optional<std::string> {
		const auto file = std::lower_bound(
			sources.begin(), sources.end(), address, [](const SourceFile& a, const std::string& b) { return a.path < b; });
		return file != sources.end() && file->path == address ? std::optional(file->Read()) : std::nullopt;
	};
}

void CheckTemplates(const std::vector<SourceFile>& sources, const KnownContent& known, Faults& faults)
{
	Templates templates(TemplatesOf(sources));
	for (const SourceFile& source : sources)
		if (source.path.ends_with(".prefab"))
			for (const std::string& fault :
				templates.Check(source.path, [&](const auto&... what) { return Inspect(known, what...); }))
				faults.Add(fault);
}

std::string ClassList()
{
	std::string list;
	for (const ClassInfo* type : ClassInfo::All())
	{
		list += "\n" + type->Name();
		// The kind is written as its number, so a field that changes kind alters the list even
		// when its name stays.
		for (const Field& field : type->OwnFields())
			list += std::string(" ") + field.name + ":" + std::to_string(static_cast<int>(field.type->kind));
		for (const Operation& operation : type->OwnOperations())
			list += std::string(" ") + operation.name + "()";
	}
	return list;
}
