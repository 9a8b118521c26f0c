/*
 * Turns a template and the templates it uses into one tree of elements. Join opens a file and
 * collects its parameters, Expand copies the elements and fills the parameters in, and a use
 * element leads from Expand back into Join. This recursion shares the chain of files, the depth
 * and the size spent, which stop it when it is endless or too large. Faults are collected and the
 * work goes on where it can, but FromTheme throws.
 */
#include "engine/scene/TemplateJoiner.h"

#include "engine/core/Suggest.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <cctype>

const TemplateText* TemplateNode::Find(std::string_view name) const
{
	for (const TemplateText& attribute : attributes)
		if (attribute.name == name)
			return &attribute;
	return nullptr;
}

std::string_view TemplateNode::Get(std::string_view name) const
{
	const TemplateText* found = Find(name);
	return found != nullptr ? std::string_view(found->value) : std::string_view();
}

void TemplateNode::Set(const TemplateText& attribute)
{
	if (const TemplateText* found = Find(attribute.name))
		attributes[static_cast<std::size_t>(found - attributes.data())] = attribute;
	else
		attributes.push_back(attribute);
}

void TemplateFaults::Add(const TemplateText& place, const std::string& problem)
{
	Add((place.file != nullptr ? *place.file + ":" + std::to_string(place.line) + ": " : "") + problem);
}

void TemplateFaults::Add(std::string text)
{
	// The same file may be used many times.
	if (std::find(list.begin(), list.end(), text) == list.end())
		list.push_back(std::move(text));
}

std::shared_ptr<const Templates::File> TemplateJoiner::Open(const std::string& address, const TemplateText* user)
{
	std::shared_ptr<const Templates::File> file = _templates.Open(address);
	if (file == nullptr)
		_faults.Add(user != nullptr ? *user : TemplateText(),
			"There is no template '" + address + "'. Check the address: it is the path of the file without its ending.");
	else if (!file->syntaxFault.empty())
	{
		_faults.Add(file->syntaxFault);
		return nullptr;
	}
	if (file != nullptr)
		_files.push_back(file);
	return file;
}

bool TemplateJoiner::Join(const std::string& address, const TemplateNode* user, const Parameters& outer, TemplateNode& joined)
{
	const std::shared_ptr<const Templates::File> file = Open(address, user != nullptr ? &user->place : nullptr);
	if (file == nullptr)
		return false;
	// Only files still being expanded count: if A uses B and B uses A, the list holds A and B when
	// A comes up again. The outermost call finds the list empty, so user is not null in here.
	if (std::find(_joining.begin(), _joining.end(), file->name) != _joining.end())
	{
		_faults.Add(
			user->place, "Endless inclusion: " + ::Join(_joining, " uses ") + " uses " + file->name + ". Take one of them out.");
		return false;
	}
	const Parameters parameters = ReadParameters(file->root, user);
	_joining.push_back(file->name);
	const bool complete = Expand(file->root, parameters, joined);
	// Taken off before the user's children are expanded below, so a use of Box may hold another
	// use of Box as its child without counting as endless.
	_joining.pop_back();
	if (!complete || user == nullptr)
		return complete && !_isOverLimit;

	std::erase_if(joined.attributes, [](const TemplateText& attribute) { return attribute.name == "part"; });
	// What the user gives to a declared parameter has gone into the braces already. The other
	// attributes, apart from template, land on the root and replace those of the same name.
	for (const TemplateText& attribute : user->attributes)
		if (attribute.name != "template" && std::none_of(parameters.begin(), parameters.end(), [&](const TemplateText& known) {
				return known.name == attribute.name;
			}))
			joined.Set(attribute);
	// These children were written in the user's file, so they see the outer parameters and not
	// those of the file being used.
	for (const TemplateNode& child : user->children)
		if (TemplateNode expanded; Expand(child, outer, expanded))
			joined.children.push_back(std::move(expanded));
	return true;
}

TemplateJoiner::Parameters TemplateJoiner::ReadParameters(const TemplateNode& root, const TemplateNode* user)
{
	Parameters parameters;
	for (const TemplateNode& child : root.children)
	{
		if (child.place.name != "param")
			continue;
		TemplateText parameter = child.place;
		parameter.name = child.Get("name");
		// The user's attribute wins over the default. File and line follow the value, so a wrong
		// one is reported where it was written.
		const TemplateText* given = user != nullptr ? user->Find(parameter.name) : nullptr;
		if (given == nullptr)
			given = child.Find("default");
		if (given != nullptr)
		{
			parameter.value = given->value;
			parameter.file = given->file;
			parameter.line = given->line;
		}
		else if (user != nullptr)
			_faults.Add(user->place,
				"'" + parameter.name + "' is missing: " + *child.place.file + " needs it. Write " + parameter.name + "=\"...\".");
		else
			_needsParameters = true;
		parameters.push_back(std::move(parameter));
	}
	return parameters;
}

bool TemplateJoiner::Expand(const TemplateNode& from, const Parameters& parameters, TemplateNode& to)
{
	struct Deeper
	{
		int& depth;
		~Deeper() { --depth; }
	} const deeper{ ++_depth };
	std::size_t bytes = sizeof(TemplateNode) + from.place.value.size();
	for (const TemplateText& attribute : from.attributes)
		bytes += sizeof(TemplateText) + attribute.name.size() + attribute.value.size();
	// Counted before anything is copied. Once the limit is passed, each further call fails here,
	// so the recursion unwinds quickly.
	if (!Spend(from.place, bytes))
		return false;

	TemplateNode node;
	node.place = from.place;
	node.attributes = from.attributes;
	Substitute(node.place, parameters);
	for (TemplateText& attribute : node.attributes)
		if (const TemplateText* given = Substitute(attribute, parameters)) // a wrong word is a fault of the file that gave it
		{
			attribute.file = given->file;
			attribute.line = given->line;
		}
	if (from.place.name == "use")
	{
		// Left as they are: Join expands them later with these same parameters, and doing it here
		// too would replace braces twice.
		node.children = from.children;
		if (node.Find("template") == nullptr)
		{
			_faults.Add(node.place, "Which template? Write <use template=\"Frame/Popup\"/>.");
			return false;
		}
		return Join(std::string(node.Get("template")), &node, parameters, to);
	}
	// A child that fails is left out, yet this element still succeeds. That is why the outermost
	// Join also looks at the limit before it reports success.
	for (const TemplateNode& child : from.children)
		if (TemplateNode expanded; child.place.name != "param" && Expand(child, parameters, expanded))
			node.children.push_back(std::move(expanded));
	to = std::move(node);
	return true;
}

bool TemplateJoiner::Spend(const TemplateText& place, std::size_t bytes)
{
	// Each file is limited by itself, but files that use each other multiply.
	constexpr int kDeepest = 256;
	constexpr std::size_t kLargest = 32 << 20;
	_spent += bytes;
	// A depth of 256 still passes and 257 does not. Only the first breach adds a fault, and the
	// sum is never set back, so it covers all that one joiner does.
	if (!_isOverLimit && (_depth > kDeepest || _spent > kLargest))
	{
		_isOverLimit = true;
		_faults.Add(place,
			"With all that it uses, " + _joining.front() + " is too " + (_depth > kDeepest ? "deep" : "large") +
				". Use fewer templates in it.");
	}
	return !_isOverLimit;
}

const TemplateText* TemplateJoiner::Substitute(TemplateText& text, const Parameters& parameters)
{
	const TemplateText* given = nullptr;
	std::size_t open = 0;
	while ((open = text.value.find('{', open)) != std::string::npos)
	{
		const std::size_t close = text.value.find('}', open);
		// Format texts have numbers in their braces: those stay.
		if (close == std::string::npos || open + 1 >= text.value.size() ||
			std::isalpha(static_cast<unsigned char>(text.value[open + 1])) == 0)
		{
			++open;
			continue;
		}
		const std::string name = text.value.substr(open + 1, close - open - 1);
		const auto found = std::find_if(
			parameters.begin(), parameters.end(), [&](const TemplateText& parameter) { return parameter.name == name; });
		if (found == parameters.end())
		{
			std::vector<std::string> known;
			for (const TemplateText& parameter : parameters)
				known.push_back(parameter.name);
			_faults.Add(text,
				"Unknown parameter '" + name + "'. " + Suggest(name, known, "There are: ") + " Declare more with <param name=\"" +
					name + "\"/>.");
			open = close;
			continue;
		}
		if (!Spend(text, found->value.size()))
			return nullptr;
		text.value.replace(open, close - open + 1, found->value);
		// Goes on behind the inserted value, so braces inside it are not replaced again. With
		// "Bob" for name, "Hi {name}!" has open 3 and close 8; six characters give way to three,
		// and the search resumes at 6.
		open += found->value.size();
		given = &*found;
	}
	return given;
}

void TemplateJoiner::ApplyStyle(TemplateNode& node)
{
	const TemplateText* style = node.Find("style");
	// Opened directly first, because a missing theme is a fault only for an element that names a
	// style. The second Open reports a syntax fault and keeps the file alive for the attributes
	// copied from it.
	const std::shared_ptr<const Templates::File> theme = _templates.Open(_templates._theme);
	if (theme == nullptr)
	{
		if (style != nullptr)
			_faults.Add(*style, "There are no styles: the theme " + _templates._theme + " is missing.");
		return;
	}
	if (Open(_templates._theme) == nullptr)
		return;
	const TemplateNode* named = nullptr;
	const TemplateNode* common = nullptr; // for all elements of this kind
	std::vector<std::string> known;
	for (const TemplateNode& entry : theme->root.children)
	{
		if (entry.place.name != node.place.name)
			continue;
		const TemplateText* name = entry.Find("style");
		if (name == nullptr)
			common = &entry;
		else if (style != nullptr && name->value == style->value)
			named = &entry;
		if (name != nullptr)
			known.push_back(name->value);
	}
	if (style != nullptr && named == nullptr)
		_faults.Add(*style,
			"Unknown style '" + style->value + "' for <" + node.place.name + ">. " + Suggest(style->value, known, "There are: "));
	// An attribute already present is not added again, so the element's own come first, then the
	// named style, then the common one: a label with fontSize 30 keeps it against 22 in its style.
	// Adding may move the attributes, so the style pointer must not be read from here on.
	for (const TemplateNode* entry : { named, common })
		if (entry != nullptr)
			for (const TemplateText& attribute : entry->attributes)
				if (node.Find(attribute.name) == nullptr)
					node.attributes.push_back(attribute);
	std::erase_if(node.attributes, [](const TemplateText& attribute) { return attribute.name == "style"; });
}

std::string TemplateJoiner::FromTheme(const std::string& value)
{
	if (!value.starts_with('$'))
		return value;
	const std::string name = value.substr(1);
	std::vector<std::string> known;
	if (const std::shared_ptr<const Templates::File> theme = _templates.Open(_templates._theme))
		for (const TemplateNode& entry : theme->root.children)
			if (entry.place.name == "value")
			{
				known.emplace_back(entry.Get("name"));
				if (known.back() == name)
					return std::string(entry.Get("is"));
			}
	// A missing theme ends here too, with no names to suggest. The bare value carries no file and
	// line, so the fault is thrown and not added to the list.
	throw std::runtime_error("The theme has no value '" + name + "'. " + Suggest(name, known, "There are: "));
}
