/*
 * Turns a joined tree of elements into a Template, or into a plain record for data files. One walk
 * over the tree appends nodes and parts to flat arrays and writes simple values straight into each
 * part's model, while references and calls are queued, because they may name objects that come
 * later. After the walk the queues become wires, k fields are bound by name, and names that
 * nothing bound are reported. The arrays _places, _ends, _bound and _records run parallel to the
 * nodes. Read does not clear them or the queues, so each Read needs a fresh reader. Problems go to
 * _faults, and a Template is returned only while that list is empty.
 */
#include "engine/scene/TemplateReader.h"

#include "engine/core/Suggest.h"
#include "engine/core/Text.h"
#include "engine/scene/Object.h"

#include <algorithm>
#include <cctype>
#include <cstring>
#include <map>

using Strings = std::vector<std::string>;

// The map is made on the first call, so a registration that runs during static initialization of
// another source file finds it ready. The transparent std::less<> allows a lookup by string_view
// without building a string.
static std::map<std::string, Strings, std::less<>>& Elements()
{
	// "object" is known from the start and brings no components of its own.
	static std::map<std::string, Strings, std::less<>> elements{ { "object", {} } };
	return elements;
}

TemplateElement::TemplateElement(std::string_view element, std::initializer_list<std::string_view> classes)
{
	// Assignment through the index operator means that a second registration of the same name
	// replaces the first.
	Elements()[std::string(element)] = Strings(classes.begin(), classes.end());
}

namespace
{
struct DataEntry
{
	// A function rather than a span, so the fields are asked for when a file is checked and not at
	// registration.
	std::span<const Field> (*fields)();
	// A shared_ptr<void> keeps the deleter it was created with, so the record can be destroyed
	// here without its type being known.
	std::shared_ptr<void> (*make)();
};
} // namespace

static std::map<std::string, DataEntry, std::less<>>& DataClasses()
{
	static std::map<std::string, DataEntry, std::less<>> classes;
	return classes;
}

DataClass::DataClass(std::string_view name, std::span<const Field> (*fields)(), std::shared_ptr<void> (*make)())
{
	DataClasses()[std::string(name)] = { fields, make };
}

template <class Map>
static Strings KeysOf(const Map& map)
{
	Strings keys;
	for (const auto& [key, value] : map)
		keys.push_back(key);
	return keys;
}

static void AddNames(Strings& names, std::span<const Field> fields)
{
	for (const Field& field : fields)
		names.push_back(field.name);
}

/// A name like kTitleLabel: the field of that name binds itself to the object.
static bool IsBinding(std::string_view name)
{
	// The size test guards name[1]. The cast is needed because isupper is undefined for negative
	// char values. "kTitle" passes, "k" and "kind" do not.
	return name.size() > 1 && name[0] == 'k' && std::isupper(static_cast<unsigned char>(name[1])) != 0;
}

// Steps describe the way from the component to a value. While the last step has not entered a
// list, offsets simply add up: a record at 16 with a field at 8 gives one step of 24. A list
// element lies in other memory, so a field inside it needs a step of its own. There must already
// be at least one step.
TemplateReader::Slot TemplateReader::Slot::Inside(const Field& inner) const
{
	Slot slot = *this;
	if (slot.steps.back().list == nullptr)
		slot.steps.back().offset += static_cast<std::uint32_t>(inner.offset);
	else
		slot.steps.push_back({ static_cast<std::uint32_t>(inner.offset) });
	// Memory and steps have to lead to the same place: memory serves for writing into the model
	// now, the steps go into the wires.
	slot.memory = inner.In(memory);
	return slot;
}

// The list must already have its final size, because the address of the element is taken here and
// a later resize could move it.
TemplateReader::Slot TemplateReader::Slot::At(const FieldType& list, std::size_t index) const
{
	Slot slot = *this;
	// A step holds one list index. For a list within a list the inner index therefore goes into a
	// new step.
	if (slot.steps.back().list != nullptr)
		slot.steps.emplace_back();
	slot.steps.back().list = &list;
	slot.steps.back().index = static_cast<std::uint32_t>(index);
	slot.memory = list.at(memory, index);
	return slot;
}

// The header declares _faults before _joiner, so it is already constructed when the joiner
// receives it. Keep that order.
TemplateReader::TemplateReader(Templates& templates, const Templates::Inspector* inspector)
	: _inspector(inspector), _joiner(templates, _faults)
{
}

// Objects and components ---------------------------------------------------------------------------------------------

std::unique_ptr<Template> TemplateReader::Read(const std::string& address)
{
	_template = std::make_unique<Template>();
	TemplateNode root;
	if (!_joiner.Join(address, root))
		return nullptr;
	if (_joiner.NeedsParameters())
	{
		Fault(root.place, "This template needs parameters. Use it inside another one, or give each <param> a default.");
		return nullptr;
	}
	// The mark is read and then removed, since ReadObject would otherwise look for a component
	// field called "part" and report it as unknown.
	_isPart = root.Get("part") == "true";
	std::erase_if(root.attributes, [](const TemplateText& attribute) { return attribute.name == "part"; });
	// A parent of -1 marks the root, and every climb through the parents ends on it.
	ReadObject(root, -1);
	// From here on all nodes and parts exist, so names can point forwards as well as backwards.
	// The queued slots still hold good although _parts has grown: a model is held by pointer and
	// does not move with its part. References also mark their targets as bound, which
	// ReportUnbound relies on.
	for (const Reference& reference : _references)
		Resolve(reference);
	for (const PendingCall& pending : _calls)
		Resolve(pending);
	// Records first: what stands inside of one is not looked for from outside.
	for (const bool records : { true, false })
		for (std::size_t part = 0; part < _template->_parts.size(); ++part)
			BindFields(part, records);
	// In a part, a k name may be meant for a component of whatever it is later placed in, so it is
	// no fault there.
	if (!_isPart)
		ReportUnbound();
	// One fault anywhere is enough to return null, even if the rest was read.
	return _faults.list.empty() ? std::move(_template) : nullptr;
}

// An object is stored before its children, so everything below it forms one unbroken range that
// ends at _ends. For A with the children B and D, and C inside B, the order is A0 B1 C2 D3 and the
// ends are 4, 3, 3, 4.
void TemplateReader::ReadObject(TemplateNode& node, std::int32_t parent)
{
	_joiner.ApplyStyle(node);
	const std::size_t index = _template->_nodes.size();
	const std::size_t firstPart = _template->_parts.size();
	// This reference holds only until a child is appended to _nodes, which may move them all.
	// Later code goes through the index instead.
	Template::Node& object = _template->_nodes.emplace_back();
	object.parent = parent;
	object.firstPart = static_cast<std::uint32_t>(firstPart);
	object.name = node.place.name;
	// These four arrays must grow together with _nodes, as they are read with the same index.
	_places.push_back(node.place);
	// A placeholder: the true end is known only after the children have been read.
	_ends.push_back(0);
	_bound.push_back(false);
	_records.push_back(nullptr);

	// An unknown element still becomes an object, just without the components of a tag, so its
	// classes, attributes and children are checked too.
	const auto element = Elements().find(node.place.name);
	if (element == Elements().end())
		Fault(node.place,
			"Unknown element <" + node.place.name + ">. " + Suggest(node.place.name, KeysOf(Elements()), "There are: "));
	else
		for (const std::string& name : element->second)
			AddPart(node.place, name);
	// These components come after those of the element. As ReadField takes the first part that has
	// the field, the element's own components win when both have one of the same name.
	if (const TemplateText* classes = node.Find("class"))
		for (const std::string_view name : Split(classes->value, ' '))
			if (!name.empty())
				AddPart(*classes, name);

	// The range is closed before any <component> child is read. Attributes and <field> children of
	// the object therefore reach only the components from its tag and its class attribute.
	const std::size_t endPart = _template->_parts.size();
	for (const TemplateText& attribute : node.attributes)
	{
		// These names belong to the object and are not passed on. A component field that is called
		// "scale", say, has to be set in a <field> or <component> element.
		static constexpr std::string_view ownNames[] = { "name", "class", "active", "layer", "tag", "pos", "rot", "scale" };
		if (std::find(std::begin(ownNames), std::end(ownNames), attribute.name) != std::end(ownNames))
			ReadObjectAttribute(_template->_nodes[index], attribute);
		else
			ReadField(firstPart, endPart, attribute, nullptr);
	}
	for (const TemplateNode& child : node.children)
	{
		if (child.place.name == "field")
			ReadField(firstPart, endPart, child.place, &child);
		else if (child.place.name == "component")
		{
			const TemplateText* type = child.Find("class");
			// AddPart adds nothing when it fails, so the size tells whether there is a part to
			// read into.
			const std::size_t part = _template->_parts.size();
			AddPart(type != nullptr ? *type : child.place, child.Get("class"));
			if (_template->_parts.size() > part)
				ReadPart(part, child);
		}
	}
	// Child objects wait until all components of this object are in place. AddPart gives a part to
	// the newest node, and EndOfParts expects the parts of a node to lie side by side, so mixing
	// the two loops would break both.
	for (TemplateNode& child : node.children)
		if (child.place.name != "field" && child.place.name != "component")
			ReadObject(child, static_cast<std::int32_t>(index));
	_ends[index] = _template->_nodes.size();
}

void TemplateReader::ReadObjectAttribute(Template::Node& object, const TemplateText& text)
{
	// Counts separators to choose between the short and the full forms: "5" gives 0, "1,2" gives 1
	// and "1,2,3" gives 2.
	const auto count = [&] {
		return std::count_if(text.value.begin(), text.value.end(), [](char c) { return c == ' ' || c == ','; });
	};
	// The leading :: is needed because the member ReadField hides the free functions of that name.
	// Whatever they throw becomes a fault at this attribute, and reading goes on.
	try
	{
		if (text.name == "name")
			object.name = text.value;
		else if (text.name == "active")
			::ReadField(object.active, text.value);
		else if (text.name == "layer")
			object.layer = ParseLayer(text.value);
		else if (text.name == "tag")
			object.tag = text.value;
		else if (text.name == "pos" && count() < 2)
		{
			// The flat form leaves z at 0: "3,4" becomes (3, 4, 0).
			Vec2 flat;
			::ReadField(flat, text.value);
			object.position = Vec3(flat, 0);
		}
		else if (text.name == "pos")
			::ReadField(object.position, text.value);
		else if (text.name == "rot" && count() == 0)
		{
			// A single number is a turn around z: "90" becomes the angles (0, 0, 90).
			float turn = 0;
			::ReadField(turn, text.value);
			object.rotation = FromEuler({ 0, 0, turn });
		}
		else if (text.name == "rot")
			::ReadField(object.rotation, text.value);
		else if (text.name == "scale" && count() == 0)
		{
			// A single number scales all three axes alike.
			float size = 1;
			::ReadField(size, text.value);
			object.scale = Vec3(size);
		}
		else if (text.name == "scale" && count() == 1)
		{
			// Two numbers keep z at 1 and not at 0, which would flatten the object: "2,3" becomes
			// (2, 3, 1).
			Vec2 flat;
			::ReadField(flat, text.value);
			object.scale = Vec3(flat, 1);
		}
		else if (text.name == "scale")
			::ReadField(object.scale, text.value);
		// A value that throws never gets here, so hasPose tells that at least one of the three was
		// read.
		object.hasPose |= text.name == "pos" || text.name == "rot" || text.name == "scale";
	}
	catch (const std::exception& error)
	{
		Fault(text, "Wrong value for '" + text.name + "': " + error.what());
	}
}

void TemplateReader::AddPart(const TemplateText& place, std::string_view className)
{
	const ClassInfo* type = ClassInfo::Find(className);
	if (type == nullptr)
	{
		Strings known;
		for (const ClassInfo* other : ClassInfo::All())
			known.push_back(other->Name());
		Fault(place, "Unknown class '" + std::string(className) + "'. " + Suggest(className, known, "There are: "));
		return;
	}
	// The model is an instance of the component that takes the values from the file. Classes that
	// cannot be created without arguments give null.
	std::unique_ptr<Component> model = type->Create();
	if (model == nullptr)
	{
		Fault(place, "No template can make a " + type->Name() + ": it is abstract, or its constructor takes arguments.");
		return;
	}
	// The owner is the node appended last, so this has to be called before any child object is
	// read.
	_template->_parts.push_back({ type, std::move(model), {}, static_cast<std::uint32_t>(_template->_nodes.size() - 1) });
}

void TemplateReader::ReadPart(std::size_t part, const TemplateNode& node)
{
	for (const TemplateText& attribute : node.attributes)
	{
		// "enabled" switches the part itself, unless the class has a field of that name, which
		// then gets the value. As a switch, only the exact text "false" turns it off.
		if (attribute.name == "enabled" && _template->_parts[part].type->FindField("enabled") == nullptr)
			_template->_parts[part].enabled = attribute.value != "false";
		else if (attribute.name != "class")
			ReadField(part, part + 1, attribute, nullptr);
	}
	for (const TemplateNode& child : node.children)
	{
		if (child.place.name == "field")
			ReadField(part, part + 1, child.place, &child);
		else
			Fault(child.place, "A <component> has no objects inside. Put <" + child.place.name + "> beside it.");
	}
}

std::string TemplateReader::NamesOfParts(std::size_t first, std::size_t end) const
{
	Strings names;
	for (std::size_t i = first; i < end; ++i)
		names.push_back(_template->_parts[i].type->Name());
	return names.empty() ? "an object without components" : Join(names, " or ");
}

// With an element the field name comes from its "name" attribute, without one it is the name of
// the attribute itself. Only the first part that has the field is written, even if later ones have
// it too.
void TemplateReader::ReadField(std::size_t firstPart, std::size_t endPart, const TemplateText& text, const TemplateNode* element)
{
	const std::string name(element != nullptr ? element->Get("name") : std::string_view(text.name));
	for (std::size_t i = firstPart; i < endPart; ++i)
	{
		Template::Part& part = _template->_parts[i];
		const Field* field = part.type->FindField(name);
		if (field == nullptr)
			continue;
		// Noted before the value is read, so a wrong value counts as written as well and
		// BindFields does not add a second fault. It also means that kTitle="" keeps the field
		// from being bound by name.
		part.written.push_back(field);
		const Slot slot{ static_cast<std::int32_t>(i), field, { { static_cast<std::uint32_t>(field->offset) } },
			field->In(part.model.get()) };
		if (element != nullptr)
			ReadElement(*field->type, slot, *element);
		else
			ReadText(*field->type, slot, text);
		return;
	}
	// OwnFields leaves out inherited fields, so the suggestions are gathered along the whole chain
	// of bases.
	Strings known;
	for (std::size_t i = firstPart; i < endPart; ++i)
		for (const ClassInfo* type = _template->_parts[i].type; type != nullptr; type = type->Base())
			AddNames(known, type->OwnFields());
	Fault(text, "Unknown field '" + name + "' in " + NamesOfParts(firstPart, endPart) + ". " + Suggest(name, known));
}

// Values -------------------------------------------------------------------------------------------------------------

void TemplateReader::ReadText(const FieldType& type, const Slot& slot, const TemplateText& text)
{
	// Data files use part -1, which must not reach PartOf, as it would index outside of the parts.
	const std::string owner = slot.part >= 0 ? " in " + PartOf(slot).type->Name() : std::string();
	try
	{
		switch (type.kind)
		{
		case eFieldKind::Object:
		case eFieldKind::Component:
			// An empty text is a valid way to point to nothing: no reference is queued and the
			// field keeps what the model has.
			if (slot.part < 0)
				Fault(text, "A data file cannot point to objects.");
			else if (!text.value.empty())
				_references.push_back({ slot, &type, text });
			return;
		case eFieldKind::Calls:
			if (slot.part < 0)
				Fault(text, "A data file cannot call operations.");
			else
				ReadCalls(slot, text);
			return;
		case eFieldKind::List:
		{
			// Blank text makes an empty list. "a, b" makes the two items "a" and "b". An item that
			// contains a comma itself needs the form with <item> elements.
			std::vector<std::string_view> items;
			if (!Trim(text.value).empty())
				items = Split(text.value, ',');
			type.resize(slot.memory, items.size());
			for (std::size_t i = 0; i < items.size(); ++i)
			{
				// The copy keeps the name and place of the whole attribute, so a fault in one item
				// still points to where it was written.
				TemplateText item = text;
				item.value = Trim(items[i]);
				ReadText(*type.element, slot.At(type, i), item);
			}
			return;
		}
		case eFieldKind::Record:
			Fault(text,
				"'" + text.name + "'" + owner + " is a record. Write <field name=\"" + text.name + "\" .../> with its fields.");
			return;
		case eFieldKind::None:
		case eFieldKind::Bool:
		case eFieldKind::Int:
		case eFieldKind::Float:
		case eFieldKind::Text:
		case eFieldKind::Enum:
		case eFieldKind::Value:
			// Texts may begin with a dollar: prices do.
			type.read(slot.memory, type.kind == eFieldKind::Text ? text.value : _joiner.FromTheme(text.value));
			break;
		}
		// The inspector runs only after the value could be read, and sees the text as it stands in
		// the file, before FromTheme. For a list this happens once per item, with the outermost
		// field. Data files are left out, having no component class to pass.
		if (_inspector != nullptr && *_inspector && slot.part >= 0)
			if (const std::string complaint = (*_inspector)(*PartOf(slot).type, *slot.field, text.value); !complaint.empty())
				Fault(text, complaint);
	}
	catch (const std::exception& error)
	{
		Fault(text, "Wrong value for '" + text.name + "'" + owner + ": " + error.what());
	}
}

void TemplateReader::ReadElement(const FieldType& type, const Slot& slot, const TemplateNode& element)
{
	if (type.kind == eFieldKind::Record)
	{
		ReadRecord(type.fields(), element.Get("name").empty() ? "this item" : element.Get("name"), slot, element);
		return;
	}
	// A "value" attribute sends a list on to ReadText and its commas. Otherwise the children are
	// the items, and without any the list becomes empty.
	if (type.kind == eFieldKind::List && element.Find("value") == nullptr)
	{
		// Gathered first, because the list needs its final size before the address of any element
		// is taken.
		std::vector<const TemplateNode*> items;
		for (const TemplateNode& child : element.children)
		{
			if (child.place.name == "item")
				items.push_back(&child);
			else
				Fault(child.place, "A list has <item> elements inside, not <" + child.place.name + ">.");
		}
		type.resize(slot.memory, items.size());
		// Going through ReadElement again lets an item be a record or another list.
		for (std::size_t i = 0; i < items.size(); ++i)
			ReadElement(*type.element, slot.At(type, i), *items[i]);
		return;
	}
	// The copy brings the place for fault messages, while name and value come from the attributes
	// of the element.
	TemplateText text = element.place;
	text.name = element.Get("name");
	if (const TemplateText* value = element.Find("value"))
		text.value = value->value;
	ReadText(type, slot, text);
}

void TemplateReader::ReadRecord(
	std::span<const Field> fields, std::string_view owner, const Slot& slot, const TemplateNode& element)
{
	const auto find = [&](const TemplateText& place, std::string_view name) -> const Field* {
		for (const Field& field : fields)
			if (field.name == name)
				return &field;
		Strings known;
		AddNames(known, fields);
		Fault(place, "Unknown field '" + std::string(name) + "' in " + std::string(owner) + ". " + Suggest(name, known));
		return nullptr;
	};
	// In an <item> no attribute is reserved: name="x" there sets the field "name" of the record.
	const bool isItem = element.place.name == "item";
	for (const TemplateText& attribute : element.attributes)
	{
		// A <field> says with "name" which one it is, a <data> with "class" what it holds.
		if (!isItem && (attribute.name == "name" || attribute.name == "class"))
			continue;
		if (const Field* field = find(attribute, attribute.name))
			ReadText(*field->type, slot.Inside(*field), attribute);
	}
	for (const TemplateNode& child : element.children)
	{
		if (child.place.name != "field")
			Fault(child.place, "Here stand <field> elements, not <" + child.place.name + ">.");
		else if (const Field* field = find(child.place, child.Get("name")))
			ReadElement(*field->type, slot.Inside(*field), child);
	}
}

// Only cuts the text into calls, as in "Add(1); Close". What they mean is settled in Resolve, when
// every object that a source may name exists.
void TemplateReader::ReadCalls(const Slot& slot, const TemplateText& text)
{
	// Relies on the list of calls being the first reflected field of CallList.
	const Field& calls = CallList::ReflectedFields()[0];
	const Slot list = slot.Inside(calls);
	const std::vector<std::string_view> pieces = Split(text.value, ';');
	// The list is sized once and up front, since the queued slots keep addresses of its elements
	// until they are resolved.
	calls.type->resize(list.memory, pieces.size());
	for (std::size_t i = 0; i < pieces.size(); ++i)
	{
		TemplateText call = text;
		call.value = Trim(pieces[i]);
		_calls.push_back({ list.At(*calls.type, i), std::move(call) });
	}
}

// Writes straight into the caller's record, so a fault can leave it partly filled. The slot starts
// with one empty step, because Inside and At look at the last step.
void TemplateReader::ReadData(void* record, std::span<const Field> fields, const std::string& address)
{
	const std::shared_ptr<const Templates::File> file = _joiner.Open(address);
	if (file == nullptr)
		return;
	if (file->root.place.name != "data")
		Fault(file->root.place, "This is no data file: it begins with <" + file->root.place.name + "> and not with <data>.");
	else
		ReadRecord(fields, "this data", Slot{ -1, nullptr, { {} }, record }, file->root);
}

void TemplateReader::Check(const std::string& address)
{
	const std::shared_ptr<const Templates::File> file = _joiner.Open(address);
	if (file == nullptr)
		return;
	if (file->root.place.name == "data")
	{
		const std::string_view name = file->root.Get("class");
		const auto found = DataClasses().find(name);
		// The record that make() returns is a temporary which lives until ReadData is done. Only
		// the faults are of interest here.
		if (found == DataClasses().end())
			Fault(file->root.place,
				"Unknown data class '" + std::string(name) + "'. " + Suggest(name, KeysOf(DataClasses()), "There are: "));
		else
			ReadData(found->second.make().get(), found->second.fields(), address);
		return;
	}
	// One that needs parameters is checked wherever it is used.
	for (const TemplateNode& child : file->root.children)
		if (child.place.name == "param" && child.Find("default") == nullptr)
			return;
	// The template is thrown away, and what was found stays in _faults.
	Read(address);
}

// Names that stand for each other ------------------------------------------------------------------------------------

std::size_t TemplateReader::EndOfParts(std::size_t node) const
{
	// Parts lie in the order of their nodes, so a node's parts end where the next node's begin.
	// With firstPart 0, 2, 2 and three parts in all, node 1 has none and node 2 has the last.
	return node + 1 < _template->_nodes.size() ? _template->_nodes[node + 1].firstPart : _template->_parts.size();
}

/// Looks below the object first, then below its parent, and so on: the nearest one is meant.
std::int32_t TemplateReader::FindNode(std::size_t from, std::string_view path) const
{
	const std::vector<Template::Node>& nodes = _template->_nodes;
	const std::vector<std::string_view> names = Split(path, '/');
	// Compares from the last name upwards, so "Panel/Title" means a Title whose direct parent is a
	// Panel. That parent may lie outside of the range being searched.
	const auto matches = [&](std::int32_t node) {
		for (std::size_t i = names.size(); i-- > 0; node = nodes[static_cast<std::size_t>(node)].parent)
			if (node < 0 || nodes[static_cast<std::size_t>(node)].name != names[i])
				return false;
		return true;
	};
	// A single dot means the object that holds the component.
	if (path == ".")
		return static_cast<std::int32_t>(from);
	// Each range begins with the scope object itself, and within a range the first match in file
	// order wins. Every wider range contains the narrower one before it.
	for (std::int32_t scope = static_cast<std::int32_t>(from); scope >= 0; scope = nodes[static_cast<std::size_t>(scope)].parent)
		for (std::size_t node = static_cast<std::size_t>(scope); node < _ends[static_cast<std::size_t>(scope)]; ++node)
			if (matches(static_cast<std::int32_t>(node)))
				return static_cast<std::int32_t>(node);
	return -1;
}

// A null type accepts any component, and so gives the first one of the object.
std::int32_t TemplateReader::FindPart(std::size_t node, const ClassInfo* type) const
{
	for (std::size_t i = _template->_nodes[node].firstPart; i < EndOfParts(node); ++i)
		if (type == nullptr || _template->_parts[i].type->IsA(*type))
			return static_cast<std::int32_t>(i);
	return -1;
}

// The target is an index into the nodes for Object fields and into the parts otherwise. The type
// stored with the wire tells which. Slots of data files must not come here, as their part is -1.
void TemplateReader::AddWire(const Slot& slot, const FieldType& type, std::size_t target)
{
	_template->_wires.push_back({ static_cast<std::uint32_t>(slot.part), slot.steps, &type, static_cast<std::uint32_t>(target) });
}

void TemplateReader::Resolve(const Reference& reference)
{
	const Template::Part& part = PartOf(reference.slot);
	const std::string field = "'" + reference.text.name + "' in " + part.type->Name();
	const std::int32_t node = FindNode(part.node, reference.text.value);
	if (node < 0)
	{
		Strings known;
		for (const Template::Node& other : _template->_nodes)
			known.push_back(other.name);
		Fault(reference.text,
			field + " points to '" + reference.text.value + "', and there is none. " +
				Suggest(reference.text.value, known, "There are: "));
		return;
	}
	const std::size_t target = static_cast<std::size_t>(node);
	// Marked even if the wanted component turns out to be missing, so that one mistake is not
	// reported again as an unbound name.
	_bound[target] = true;
	if (reference.type->kind == eFieldKind::Object)
	{
		AddWire(reference.slot, *reference.type, target);
		return;
	}
	const ClassInfo* wanted = reference.type->target();
	if (const std::int32_t found = FindPart(target, wanted); found >= 0)
		AddWire(reference.slot, *reference.type, static_cast<std::size_t>(found));
	else
		Fault(reference.text,
			field + " needs a " + (wanted != nullptr ? wanted->Name() : "component") + ", and '" + reference.text.value +
				"' is " + NamesOfParts(_template->_nodes[target].firstPart, EndOfParts(target)) + ".");
}

void TemplateReader::Resolve(const PendingCall& pending)
{
	// The cast holds because ReadCalls queues only slots of elements in a list of calls.
	Call& call = *static_cast<Call*>(pending.slot.memory);
	const std::string_view text = pending.text.value;
	// Without a bracket find gives npos, which min turns into the length, so the whole text is the
	// name. "Add(10)" has its bracket at 3 and 7 characters, which leaves 7 - 3 - 2 = 2 for the
	// argument "10".
	const std::size_t open = std::min(text.find('('), text.size());
	call._name = Trim(text.substr(0, open));
	std::string_view argument;
	if (open < text.size())
	{
		if (text.back() != ')')
		{
			Fault(pending.text, "'" + std::string(text) + "' has no closing bracket. Write OnClick_Step(10).");
			return;
		}
		argument = Trim(text.substr(open + 1, text.size() - open - 2));
	}
	// The argument keeps its @ here, and the code below takes that as the sign that there is no
	// constant to read.
	if (argument.starts_with('@'))
		ResolveSource(call, pending, argument.substr(1));
	// The quotes are optional around a text. Blanks were trimmed before this, so those inside the
	// quotes stay.
	if (argument.size() > 1 && argument.front() == '\'' && argument.back() == '\'')
		argument = argument.substr(1, argument.size() - 2);

	Strings known;
	const std::vector<Template::Node>& nodes = _template->_nodes;
	const std::int32_t first = static_cast<std::int32_t>(PartOf(pending.slot).node);
	// Climbs from the component's own object to the root, and the first component with such an
	// operation gets the call. The names passed on the way serve as suggestions.
	for (std::int32_t node = first; node >= 0; node = nodes[static_cast<std::size_t>(node)].parent)
		for (std::size_t i = nodes[static_cast<std::size_t>(node)].firstPart; i < EndOfParts(static_cast<std::size_t>(node)); ++i)
		{
			const ClassInfo& type = *_template->_parts[i].type;
			for (const ClassInfo* info = &type; info != nullptr; info = info->Base())
				for (const Operation& operation : info->OwnOperations())
					known.push_back(operation.name);
			const Operation* operation = type.FindOperation(call._name);
			if (operation == nullptr)
				continue;
			call._operation = operation;
			// The order of the reflected fields of Call matters: the first takes the target, the
			// second the source.
			const Field& target = Call::ReflectedFields()[0];
			AddWire(pending.slot.Inside(target), *target.type, i);
			if (argument.empty() || argument.front() == '@')
				return;
			if (operation->takes == nullptr)
			{
				Fault(pending.text, "'" + call._name + "' in " + type.Name() + " takes no argument. Leave out the brackets.");
				return;
			}
			try
			{
				// The reader writes through an untyped pointer, so it needs storage that fits the
				// kind. Text and Value have their own objects, the others share eight zeroed
				// bytes. A kind that needs more must get its own branch.
				std::string value;
				Argument any;
				std::int64_t number = 0;
				void* place = &number;
				if (operation->takes->kind == eFieldKind::Text)
					place = &value;
				else if (operation->takes->kind == eFieldKind::Value)
					place = &any;
				operation->takes->read(place, argument);
				call._constant = operation->takes->argument(place);
			}
			catch (const std::exception& error)
			{
				Fault(pending.text, "Wrong argument for '" + call._name + "' in " + type.Name() + ": " + error.what());
			}
			return;
		}

	// A part may be placed below a component that has the operation. The call then keeps its name
	// without a target wire, and the argument is read without knowing what the operation takes.
	if (!_isPart)
		Fault(
			pending.text, "Unknown operation '" + call._name + "'. " + Suggest(call._name, known, "The components above have: "));
	else if (!argument.empty() && argument.front() != '@')
		::ReadField(call._constant, argument);
}

/// "FIndex.value": of that component on the same object or the nearest above. "Row:FIndex.value": on that object.
void TemplateReader::ResolveSource(Call& call, const PendingCall& pending, std::string_view source)
{
	// In "Row:FIndex.value" the colon is at 3 and the dot at 10, so the class name is the 10 - 3 -
	// 1 = 6 characters after the colon.
	const std::size_t dot = source.rfind('.');
	const std::size_t colon = source.find(':');
	const std::size_t from = PartOf(pending.slot).node;
	std::int32_t node = static_cast<std::int32_t>(from);
	std::string_view className = source.substr(0, dot);
	if (colon != std::string_view::npos)
	{
		node = FindNode(from, source.substr(0, colon));
		className = source.substr(colon + 1, dot - colon - 1);
	}
	const ClassInfo* type = ClassInfo::Find(className);
	// Without a dot there is no field name, and the null field leads to the fault below.
	const Field* field = type != nullptr && dot != std::string_view::npos ? type->FindField(source.substr(dot + 1)) : nullptr;
	std::int32_t part = -1;
	// Without a colon the search climbs from object to object. With one, only the named object is
	// tried: node becomes -1 after the first round.
	while (field != nullptr && node >= 0 && part < 0)
	{
		part = FindPart(static_cast<std::size_t>(node), type);
		node = colon == std::string_view::npos ? _template->_nodes[static_cast<std::size_t>(node)].parent : -1;
	}
	// A part is found only when there is a field, so testing part first keeps the null field from
	// being used.
	if (part < 0 || field->type->argument == nullptr)
	{
		Fault(pending.text,
			"'@" + std::string(source) +
				"' is no flag, number or text of a component here. Write @Class.field or @Object:Class.field.");
		return;
	}
	// The wire below leads only to the component, so the call itself has to remember which of its
	// fields to read.
	call._sourceField = field;
	const Field& target = Call::ReflectedFields()[1];
	AddWire(pending.slot.Inside(target), *target.type, static_cast<std::size_t>(part));
}

// Looks through lists and nested records, so a record counts as soon as anything within it can
// point to an object or component.
static bool PointsSomewhere(std::span<const Field> fields)
{
	return std::any_of(fields.begin(), fields.end(), [](const Field& field) {
		const FieldType& type = field.type->element != nullptr ? *field.type->element : *field.type;
		return type.pointee != nullptr || (type.kind == eFieldKind::Record && PointsSomewhere(type.fields()));
	});
}

void TemplateReader::BindFields(std::size_t index, bool records)
{
	Template::Part& part = _template->_parts[index];
	for (const ClassInfo* type = part.type; type != nullptr; type = type->Base())
		for (const Field& field : type->OwnFields())
		{
			const FieldType& inner = field.type->element != nullptr ? *field.type->element : *field.type;
			// Each call handles either records or everything else, so that Read can run the two
			// kinds one after the other over all parts.
			if (!IsBinding(field.name) || (inner.kind == eFieldKind::Record) != records)
				continue;
			// A field that the file has set itself is not bound by name. The comparison is by
			// address, so FindField and OwnFields must hand out the same Field objects.
			if (std::find(part.written.begin(), part.written.end(), &field) != part.written.end())
				continue;
			const Slot slot{ static_cast<std::int32_t>(index), &field, { { static_cast<std::uint32_t>(field.offset) } },
				field.In(part.model.get()) };
			Bind(*field.type, slot, part.node, field.name, *part.type);
		}
}

void TemplateReader::Bind(
	const FieldType& type, const Slot& slot, std::size_t scope, std::string_view name, const ClassInfo& owner)
{
	const bool isList = type.kind == eFieldKind::List;
	const FieldType& inner = isList ? *type.element : type;
	if (inner.pointee == nullptr && !(inner.kind == eFieldKind::Record && PointsSomewhere(inner.fields())))
		return; // a plain value that only begins with k

	std::vector<std::size_t> nodes = Claim(scope, name);
	if (nodes.empty())
	{
		// Such a field may stay empty, so a missing object is no fault.
		if (inner.mayBeNone)
			return;
		Strings known;
		for (std::size_t node = scope + 1; node < _ends[scope]; ++node)
			if (IsBinding(_template->_nodes[node].name))
				known.push_back(_template->_nodes[node].name);
		Fault(_places[scope],
			owner.Name() + " needs an object '" + std::string(name) + "' below it. " + Suggest(name, known, "Below it are: "));
		return;
	}
	if (isList)
	{
		// A list takes every match, one element each. Resizing changes the model, so the outermost
		// field is noted as written, once, even when the list lies within a record.
		type.resize(slot.memory, nodes.size());
		std::vector<const Field*>& written = PartOf(slot).written;
		if (std::find(written.begin(), written.end(), slot.field) == written.end())
			written.push_back(slot.field);
	}
	else
		nodes.erase(nodes.begin() + 1, nodes.end());
	for (std::size_t i = 0; i < nodes.size(); ++i)
	{
		const std::size_t node = nodes[i];
		const Slot place = isList ? slot.At(type, i) : slot;
		_bound[node] = true;
		if (inner.kind == eFieldKind::Object)
			AddWire(place, inner, node);
		else if (inner.kind == eFieldKind::Record)
		{
			// From now on Claims treats this node as the owner of the record's field names, which
			// stops searches from further out.
			_records[node] = &inner;
			// The node becomes the scope for the fields of its record. Three objects kRows with a
			// kLabel below each thus give three records, each with its own label.
			for (const Field& field : inner.fields())
				if (IsBinding(field.name))
					Bind(*field.type, place.Inside(field), node, field.name, owner);
		}
		else if (const std::int32_t part = FindPart(node, inner.target()); part >= 0)
			AddWire(place, inner, static_cast<std::size_t>(part));
		else
			Fault(_places[node],
				"'" + std::string(name) + "' in " + owner.Name() + " must be a " +
					(inner.target() != nullptr ? inner.target()->Name() : "component") + ", and this is " +
					NamesOfParts(_template->_nodes[node].firstPart, EndOfParts(node)) + ".");
	}
}

/// Whether what is below that node belongs to a nearer owner of the name.
bool TemplateReader::Claims(std::size_t node, std::string_view name) const
{
	if (const FieldType* record = _records[node])
		for (const Field& field : record->fields())
			if (field.name == name)
				return true;
	for (std::size_t i = _template->_nodes[node].firstPart; i < EndOfParts(node); ++i)
		if (_template->_parts[i].type->FindField(name) != nullptr)
			return true;
	return false;
}

// Searches below the scope and not the scope itself. A node that claims the name can still be
// found, but the walk then jumps over everything below it: if node 1 claims it and ends at 4, node
// 4 comes next.
std::vector<std::size_t> TemplateReader::Claim(std::size_t scope, std::string_view name)
{
	std::vector<std::size_t> found;
	for (std::size_t node = scope + 1; node < _ends[scope];)
	{
		if (_template->_nodes[node].name == name)
			found.push_back(node);
		node = Claims(node, name) ? _ends[node] : node + 1;
	}
	return found;
}

void TemplateReader::ReportUnbound()
{
	const std::vector<Template::Node>& nodes = _template->_nodes;
	// Starts at 1 because the root has nothing above it that could bind it.
	for (std::size_t node = 1; node < nodes.size(); ++node)
	{
		if (_bound[node] || !IsBinding(nodes[node].name))
			continue;
		Strings known;
		std::string owners;
		bool isTwice = false;
		for (std::int32_t above = nodes[node].parent; above >= 0; above = nodes[static_cast<std::size_t>(above)].parent)
			for (std::size_t i = nodes[static_cast<std::size_t>(above)].firstPart;
				 i < EndOfParts(static_cast<std::size_t>(above)); ++i)
			{
				// A field of this name above means that the name is known but this object was left
				// over, which calls for another message than a name nobody has.
				isTwice |= _template->_parts[i].type->FindField(nodes[node].name) != nullptr;
				owners += (owners.empty() ? "" : ", ") + _template->_parts[i].type->Name();
				for (const ClassInfo* type = _template->_parts[i].type; type != nullptr; type = type->Base())
					for (const Field& field : type->OwnFields())
						if (IsBinding(field.name))
							known.push_back(field.name);
			}
		if (isTwice)
			Fault(_places[node],
				"There are several '" + nodes[node].name + "', and only the first is bound. Give this one another name.");
		else
			Fault(_places[node],
				"Nothing binds '" + nodes[node].name + "': no component above (" + (owners.empty() ? "there is none" : owners) +
					") has such a field. " + Suggest(nodes[node].name, known, "The fields are: "));
	}
}
