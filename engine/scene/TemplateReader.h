#pragma once

#include "engine/scene/Call.h"
#include "engine/scene/TemplateJoiner.h"

/// Deserializes the joined files into a Template: finds classes, fields, operations and targets by name. It goes on after a
/// fault, so one run finds them all.
class TemplateReader
{
public:
	explicit TemplateReader(Templates& templates, const Templates::Inspector* inspector = nullptr);

	std::unique_ptr<Template> Read(const std::string& address);
	void ReadData(void* record, std::span<const Field> fields, const std::string& address);
	void Check(const std::string& address);
	std::vector<std::string>& Faults() { return _faults.list; }

private:
	/// A field to write: in which component, by which way, and where it lies in the model.
	struct Slot
	{
		std::int32_t part;  // -1 in data files
		const Field* field; // the outermost one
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
		Slot slot; // of the Call
		TemplateText text;
	};

	Template::Part& PartOf(const Slot& slot) const { return _template->_parts[static_cast<std::size_t>(slot.part)]; }
	void Fault(const TemplateText& place, const std::string& problem) { _faults.Add(place, problem); }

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

	const Templates::Inspector* _inspector;
	TemplateFaults _faults;
	TemplateJoiner _joiner;

	std::unique_ptr<Template> _template;
	std::vector<TemplateText> _places; // of the nodes
	std::vector<std::size_t> _ends;    // the node after the last one below
	std::vector<bool> _bound;
	std::vector<const FieldType*> _records; // nodes that stand for a record
	std::vector<Reference> _references;
	std::vector<PendingCall> _calls;
	bool _isPart = false; // lives inside others: operations may belong to whoever stands above it
};
