#pragma once

#include "engine/scene/Template.h"

/// One value in a file, and where it stands.
struct TemplateText
{
	std::string name;
	std::string value;
	const std::string* file = nullptr;
	int line = 0;
};

/// An element of a file, as read.
struct TemplateNode
{
	TemplateText place; // its tag, and the text between its tags
	std::vector<TemplateText> attributes;
	std::vector<TemplateNode> children;

	const TemplateText* Find(std::string_view name) const;
	/// The value, or nothing.
	std::string_view Get(std::string_view name) const;
	void Set(const TemplateText& attribute);
};

struct Templates::File
{
	std::string name;
	TemplateNode root;
	std::string syntaxFault; // then there is no root
};

/// What is wrong with the files, one line for each fault.
class TemplateFaults
{
public:
	void Add(const TemplateText& place, const std::string& problem);
	void Add(std::string text);

	std::vector<std::string> list;
};

/// Joins the files that use each other to one tree, fills in their parameters, and puts in the styles of the theme.
class TemplateJoiner
{
public:
	TemplateJoiner(Templates& templates, TemplateFaults& faults) : _templates(templates), _faults(faults) {}

	/// Null when there is no such file, or no tree in it. The user is the element that asks for it, if any.
	std::shared_ptr<const Templates::File> Open(const std::string& address, const TemplateText* user = nullptr);
	bool Join(const std::string& address, TemplateNode& joined) { return Join(address, nullptr, {}, joined); }
	/// The outermost file has parameters without a default.
	bool NeedsParameters() const { return _needsParameters; }
	void ApplyStyle(TemplateNode& node);
	/// "$accent" stands for a value of the theme: <value name="accent" is="D6F54A"/>. Other texts stay as they are.
	std::string FromTheme(const std::string& value);

private:
	using Parameters = std::vector<TemplateText>;

	bool Join(const std::string& address, const TemplateNode* user, const Parameters& outer, TemplateNode& joined);
	Parameters ReadParameters(const TemplateNode& root, const TemplateNode* user);
	bool Expand(const TemplateNode& from, const Parameters& parameters, TemplateNode& to);
	/// Writes the parameters into the text, and gives the last of them, if any.
	const TemplateText* Substitute(TemplateText& text, const Parameters& parameters);
	/// Counts what the joined tree takes. False from the moment that it is too deep or too large.
	bool Spend(const TemplateText& place, std::size_t bytes);

	Templates& _templates;
	TemplateFaults& _faults;
	std::vector<std::shared_ptr<const Templates::File>> _files; // everything read here: places point into them
	std::vector<std::string> _joining;
	int _depth = 0;
	std::size_t _spent = 0;
	bool _isOverLimit = false;
	bool _needsParameters = false;
};
