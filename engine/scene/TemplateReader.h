#pragma once

#include "engine/scene/Call.h"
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
	TemplateText place;	// its tag, and the text between its tags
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
	std::string syntaxFault;	// then there is no root
};

/// Turns files into a Template: joins the used ones, puts styles in, finds classes, fields, operations and targets by
/// name. It goes on after a fault, so one run finds them all.
class TemplateReader
{
public:
	explicit TemplateReader(Templates& templates, const Templates::Inspector* inspector = nullptr);

	std::unique_ptr<Template> Read(const std::string& address);
	void ReadData(void* record, std::span<const Field> fields, const std::string& address);
	void Check(const std::string& address);
	std::vector<std::string>& Faults() { return _faults; }

private:
	using Parameters = std::vector<TemplateText>;

	/// A field to write: in which component, by which way, and where it lies in the model.
	struct Slot
	{
		std::int32_t part;	// -1 in data files
		const Field* field;	// the outermost one
		std::vector<Template::Step> steps;
		void* memory;

		Slot Inside(const Field& inner) const;
		Slot At(const FieldType& list, std::size_t index) const;
	};
	struct Reference
	{
		Slot slot;
		const FieldType* type;
		TemplateText text;
	};
	struct PendingCall
	{
		Slot slot;	// of the Call
		TemplateText text;
	};

	void Fault(const TemplateText& place, const std::string& problem);

	// Joining files
	std::shared_ptr<const Templates::File> Open(const std::string& address, const TemplateText* user);
	bool Join(const std::string& address, const TemplateNode* user, const Parameters& outer, TemplateNode& joined);
	Parameters ReadParameters(const TemplateNode& root, const TemplateNode* user);
	bool Expand(const TemplateNode& from, const Parameters& parameters, TemplateNode& to);
	void Substitute(TemplateText& text, const Parameters& parameters);
	void ApplyStyle(TemplateNode& node);
	/// "$accent" stands for a value of the theme: <value name="accent" is="D6F54A"/>. Other texts stay as they are.
	std::string FromTheme(const std::string& value);

	// Objects and components
	void ReadObject(TemplateNode& node, std::int32_t parent);
	void ReadObjectAttribute(Template::Node& object, const TemplateText& text);
	void AddPart(const TemplateText& place, std::string_view className);
	void ReadPart(std::size_t part, const TemplateNode& node);
	/// Writes the field of that name in the first of the parts that has it.
	void ReadField(std::size_t firstPart, std::size_t endPart, const TemplateText& text, const TemplateNode* element);

	// Values
	void ReadText(const FieldType& type, const Slot& slot, const TemplateText& text);
	void ReadElement(const FieldType& type, const Slot& slot, const TemplateNode& element);
	void ReadRecord(std::span<const ::Field> fields, std::string_view owner, const Slot& slot, const TemplateNode& element);
	void ReadCalls(const Slot& slot, const TemplateText& text);

	// Names that stand for each other
	std::int32_t FindNode(std::size_t from, std::string_view path) const;
	std::int32_t FindPart(std::size_t node, const ClassInfo* type) const;
	void Resolve(const Reference& reference);
	void Resolve(const PendingCall& pending);
	void ResolveSource(Call& call, const PendingCall& pending, std::string_view source);
	void AddWire(const Slot& slot, const FieldType& type, std::size_t target);
	void BindFields(std::size_t part, bool records);
	void Bind(const FieldType& type, const Slot& slot, std::size_t scope, std::string_view name, const ClassInfo& owner);
	std::vector<std::size_t> Claim(std::size_t scope, std::string_view name);
	bool Claims(std::size_t node, std::string_view name) const;
	void ReportUnbound();
	std::size_t EndOfParts(std::size_t node) const;
	std::string NamesOfParts(std::size_t first, std::size_t end) const;

	Templates& _templates;
	const Templates::Inspector* _inspector;
	std::vector<std::string> _faults;
	std::vector<std::shared_ptr<const Templates::File>> _files;	// everything read here: places point into them
	std::vector<std::string> _joining;

	std::unique_ptr<Template> _template;
	std::vector<TemplateText> _places;	// of the nodes
	std::vector<std::size_t> _ends;		// the node after the last one below
	std::vector<bool> _bound;
	std::vector<const FieldType*> _records;	// nodes that stand for a record
	std::vector<Reference> _references;
	std::vector<PendingCall> _calls;
	bool _needsParameters = false;
	bool _isPart = false;	// lives inside others: operations may belong to whoever stands above it
};
