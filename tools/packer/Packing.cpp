/*
 * Reads the packing list from XML into rules and answers, for a path, which of them applies. Read
 * sorts the lines by kind into separate lists, in the order of the document, and reports a bad
 * line without giving up on the others. The questions asked afterwards change nothing: they go
 * through FitsAny to Fits. As "copy" lines have a list of their own, Find can still give a copied
 * address its destination.
 */
#include "tools/packer/Packing.h"

#include "engine/core/Suggest.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <map>

#include <pugixml.hpp>

namespace
{

// Blank pieces are dropped, so "a, ,b" split at ',' gives "a" and "b", and an absent attribute
// gives an empty list.
std::vector<std::string> Pieces(std::string_view text, char separator)
{
	std::vector<std::string> pieces;
	ForEachPiece(text, separator, [&](std::string_view piece) {
		if (!Trim(piece).empty())
			pieces.emplace_back(Trim(piece));
	});
	return pieces;
}

bool FitsAny(const std::vector<std::string>& patterns, std::string_view path)
{
	return std::any_of(
		patterns.begin(), patterns.end(), [&](const std::string& pattern) { return Packing::Fits(pattern, path); });
}

} // namespace

Packing Packing::Read(std::string_view xml, const std::string& file, Faults& faults)
{
	Packing packing;
	pugi::xml_document document;
	const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
	const auto placeOf = [&](const pugi::xml_node& node) { return Place{ file, Faults::LineAt(xml, node.offset_debug()) }; };
	if (!result)
	{
		faults.Add({ file, Faults::LineAt(xml, result.offset) },
			std::string(result.description()) + ". Close what is open before this place.");
		return packing;
	}
	static const std::map<std::string, eDestination, std::less<>> kDestinations = { { "bundle", eDestination::Bundle },
		{ "builtin", eDestination::BuiltIn }, { "named", eDestination::Named }, { "plain", eDestination::Plain },
		{ "served", eDestination::Served } };
	for (const pugi::xml_node node : document.child("packing").children())
	{
		const std::string_view kind = node.name();
		const std::vector<std::string> files = Pieces(node.attribute("files").value(), ' ');
		const std::vector<std::string> labels = Pieces(node.attribute("labels").value(), ',');
		// Loose text between the elements is a node too, though one without attributes.
		if (node.type() != pugi::node_element)
			continue;
		// A line of a known kind is still stored below; without patterns it fits no path.
		if (kind != "labels" && files.empty())
			faults.Add(placeOf(node), "This line fits nothing. Give it files=\"Folder/**\".");
		if (kind == "labels")
			for (std::string& label : Pieces(node.attribute("names").value(), ','))
				packing._labels.push_back(std::move(label));
		else if (kind == "copy" || kind == "ignore")
		{
			std::vector<std::string>& list = kind == "copy" ? packing._copied : packing._ignored;
			list.insert(list.end(), files.begin(), files.end());
		}
		else if (kind == "picture")
		{
			PictureRule rule{ 0, 0, node.attribute("color").as_string("#ffffff"), files };
			if (const pugi::xml_attribute size = node.attribute("size"))
			{
				const std::vector<std::string> sides = Pieces(size.value(), ' ');
				if (sides.size() != 2 || !TryParseInt(sides[0], rule.width) || !TryParseInt(sides[1], rule.height))
					faults.Add(placeOf(node),
						"'" + std::string(size.value()) + "' is no size. Write width and height, such as \"128 128\".");
			}
			packing._pictures.push_back(std::move(rule));
		}
		else if (const auto destination = kDestinations.find(kind); destination == kDestinations.end())
			faults.Add(placeOf(node),
				"There is no '" + std::string(kind) + "' in a packing list. " +
					Suggest(kind, { "bundle", "builtin", "copy", "ignore", "labels", "named", "picture", "plain", "served" }));
		else
		{
			const std::string name = node.attribute("name").value();
			if (name.empty() && (kind == "bundle" || kind == "named"))
				faults.Add(placeOf(node), "This bundle has no name. Give it name=\"…\".");
			packing._rules.push_back({ destination->second, name, labels, files, node.attribute("split").as_bool() });
		}
	}
	return packing;
}

bool Packing::IsIgnored(std::string_view file) const { return FitsAny(_ignored, file); }
bool Packing::IsCopied(std::string_view address) const { return FitsAny(_copied, address); }

// The pointer leads into _rules, so it is good only while this Packing lives unchanged.
const PackingRule* Packing::Find(std::string_view address) const
{
	const auto rule =
		std::find_if(_rules.begin(), _rules.end(), [&](const PackingRule& each) { return FitsAny(each.files, address); });
	return rule != _rules.end() ? &*rule : nullptr;
}

// A file that no rule fits gets the default rule: the drawing's own size, on white.
PictureRule Packing::PictureFor(std::string_view file) const
{
	const auto rule =
		std::find_if(_pictures.begin(), _pictures.end(), [&](const PictureRule& each) { return FitsAny(each.files, file); });
	return rule != _pictures.end() ? *rule : PictureRule();
}

bool Packing::Fits(std::string_view pattern, std::string_view path)
{
	if (pattern.empty())
		return path.empty();
	if (pattern.front() != '*')
		return !path.empty() && pattern.front() == path.front() && Fits(pattern.substr(1), path.substr(1));
	const bool everywhere = pattern.starts_with("**");
	pattern.remove_prefix(everywhere ? 2 : 1);
	for (size_t taken = 0;; ++taken)
	{
		if (Fits(pattern, path.substr(taken)))
			return true;
		// Asked after the try, so that a star may take the path up to its end or up to a '/', and
		// substr does not start beyond the end.
		if (taken == path.size() || (!everywhere && path[taken] == '/'))
			return false;
	}
}
