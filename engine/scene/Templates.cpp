/*
 * Turns addresses into parsed element trees and finished templates, and caches both. Open fetches
 * the text from the source, has pugixml parse it in place and lets TreeCopier build a tree in
 * which names and values know their line. Faults in the text are stored with the file and not
 * thrown. Get, ReadFields and Check each work through a TemplateReader of their own, which gathers
 * faults: the first two throw the first fault, Check returns the list.
 */
#include "engine/scene/TemplateReader.h"

#include <pugixml.hpp>

#include <algorithm>
#include <cstring>

Templates::Templates(Source source, std::string theme) : _source(std::move(source)), _theme(std::move(theme)) {}

Templates::~Templates() = default;

// Only a dot behind the last slash counts as an ending: "v1.2/tank" becomes "v1.2/tank.prefab",
// while "units/tank.scene" stays as it is.
static std::string FileOf(const std::string& address)
{
	const std::size_t slash = address.rfind('/');
	const bool hasEnding = address.find('.', slash == std::string::npos ? 0 : slash) != std::string::npos;
	return hasEnding ? address : address + ".prefab";
}

namespace
{
/// Copies the parsed tree, and notes for each piece in which line it stood. The parser lets some mistakes pass that would
/// silently lose a part of the file: those are complained about here.
class TreeCopier
{
public:
	TreeCopier(const std::string& file, const std::string& text) : _file(file), _text(text)
	{
		// Has to happen before the parser runs: parsing in place writes into this same text, and
		// line ends could be lost or moved.
		for (std::size_t i = 0; i < text.size(); ++i)
			if (text[i] == '\n')
				_lineEnds.push_back(i);
	}

	int LineAt(std::ptrdiff_t offset) const
	{
		return static_cast<int>(
				   std::lower_bound(_lineEnds.begin(), _lineEnds.end(), static_cast<std::size_t>(offset)) - _lineEnds.begin()) +
			1;
	}

	TemplateNode Copy(const pugi::xml_document& document)
	{
		const pugi::xml_node root = document.document_element();
		for (pugi::xml_node other = root.next_sibling(); other; other = other.next_sibling())
			if (other.type() == pugi::node_element)
				Complain(other.name(), "A file has one outermost element. Put <" + std::string(other.name()) + "> inside of it.");
		return Copy(root, 1);
	}
	/// The first complaint, if any.
	const std::string& Fault() const { return _fault; }

private:
	TemplateNode Copy(const pugi::xml_node& from, int depth)
	{
		constexpr int kDeepest = 200; // everything that walks a tree calls itself, so its depth has to end somewhere
		TemplateNode node;
		node.place = At(from.name(), from.child_value());
		for (const pugi::xml_attribute& attribute : from.attributes())
		{
			if (node.Find(attribute.name()) != nullptr)
				Complain(attribute.name(), "'" + std::string(attribute.name()) + "' stands here twice. Leave one out.");
			// An attribute that stands twice is still added after the complaint, so the tree keeps
			// both.
			node.attributes.push_back(At(attribute.name(), attribute.value()));
		}
		if (depth == kDeepest)
		{
			Complain(from.name(), "More than " + std::to_string(kDeepest) + " elements stand inside each other. Take some out.");
			return node;
		}
		for (const pugi::xml_node& child : from.children())
			if (child.type() == pugi::node_element)
				node.children.push_back(Copy(child, depth + 1));
		return node;
	}

	// The place must point into the parsed text, as its distance from the start gives the line.
	// Later complaints are dropped, so the order of the walk decides which one is reported.
	void Complain(const char* place, const std::string& problem)
	{
		if (_fault.empty())
			_fault = _file + ":" + std::to_string(LineAt(place - _text.data())) + ": " + problem;
	}

	// Names still stand in the text that was parsed, so their place gives the line.
	TemplateText At(const char* name, const char* value) const { return { name, value, &_file, LineAt(name - _text.data()) }; }

	const std::string& _file;
	const std::string& _text;
	std::vector<std::size_t> _lineEnds;
	std::string _fault;
};
} // namespace

std::shared_ptr<const Templates::File> Templates::Open(const std::string& address)
{
	std::string name = FileOf(address);
	// Looked up by the completed name, so "tank" and "tank.prefab" share one entry. A file that
	// the source doesn't have is not remembered, and the next call asks for it again.
	if (const auto found = _files.find(name); found != _files.end())
		return found->second;
	std::optional<std::string> text = _source(name);
	if (!text)
		return nullptr;

	const auto file = std::make_shared<File>();
	file->name = name;
	// Takes file->name and not the local name, because each TemplateText keeps its address and the
	// string must live as long as the tree.
	TreeCopier copier(file->name, *text);
	pugi::xml_document document;
	const pugi::xml_parse_result result =
		document.load_buffer_inplace(text->data(), text->size(), pugi::parse_default, pugi::encoding_utf8);
	if (!result)
		file->syntaxFault = name + ":" + std::to_string(copier.LineAt(result.offset)) + ": " + result.description() +
			". Look for a tag, a quote or a bracket that is not closed before this place.";
	else
	{
		file->root = copier.Copy(document);
		file->syntaxFault = copier.Fault();
	}
	// Files with a fault are cached, too, so they are not parsed again before Drop.
	return _files[name] = file;
}

std::shared_ptr<const Template> Templates::Get(const std::string& address)
{
	// An entry that holds null counts as not read yet. The reference is written to after Read, so
	// _templates must not be emptied in between.
	std::shared_ptr<const Template>& place = _templates[address];
	if (place != nullptr)
		return place;
	TemplateReader reader(*this);
	std::unique_ptr<Template> made = reader.Read(address);
	if (made == nullptr)
	{
		_templates.erase(address);
		// Relies on the reader having noted at least one fault whenever it returns null.
		throw TemplateError(reader.Faults().front());
	}
	return place = std::move(made);
}

Object& Templates::Create(const std::string& address, World& world, Object* parent)
{
	// Held here: a hook may drop the cache.
	const std::shared_ptr<const Template> made = Get(address);
	return made->Build(world, parent);
}

void Templates::ReadFields(void* record, std::span<const Field> fields, const std::string& address)
{
	TemplateReader reader(*this);
	reader.ReadData(record, fields, address);
	if (!reader.Faults().empty())
		throw TemplateError(reader.Faults().front());
}

std::vector<std::string> Templates::Check(const std::string& address, const Inspector& inspector)
{
	TemplateReader reader(*this, &inspector);
	reader.Check(address);
	return std::move(reader.Faults());
}

// Whoever still holds a shared pointer keeps that file or template; the next Open asks the source
// again.
void Templates::Drop()
{
	_files.clear();
	_templates.clear();
}
