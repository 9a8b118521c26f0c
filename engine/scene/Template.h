#pragma once

#include "engine/scene/Class.h"

#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// A template, or prefab, is a tree of objects in an XML file:
//
//	<object name="GuidePopup" class="UIGuidePopup" open="IN_Popup">
//	  <use template="Frame/Popup" title="Guide_Title"/>
//	  <label name="kDescLabel" pos="0 120" size="640 80" style="body"/>
//	  <button name="CloseBtn" style="close" click="OnClick_CloseBtn"/>
//	</object>
//
// docs/engine.md explains the form. A template with any fault gives one message with file, line and cure, and no object.

class TemplateError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

/// Makes an element name stand for an object with certain components. Written beside the component:
///	static const TemplateElement label("label", { "Label" });
class TemplateElement
{
public:
	TemplateElement(std::string_view element, std::initializer_list<std::string_view> classes);
};

/// A prefab that has been read: all names are looked up and all values parsed, so it builds fast, any number of times.
class Template
{
public:
	/// Below a parent, or at the top level of the open scene. When it returns, the hooks have run if the parent is active.
	/// The root's name ends in "(Clone)", like that of every copy.
	Object& Build(World& world, Object* parent = nullptr) const;

private:
	friend class TemplateReader;

	struct Node
	{
		std::string name;
		std::string tag;
		std::int32_t parent = -1;
		std::int32_t layer = -1; // that of the parent
		bool active = true;
		bool hasPose = false;
		Vec3 position{ 0 };
		Quat rotation{ 1, 0, 0, 0 };
		Vec3 scale{ 1 };
		std::uint32_t firstPart = 0; // its components: from here up to the next node's
	};
	/// One component, with the values that the file gives it in a model that is never part of a scene.
	struct Part
	{
		const ClassInfo* type;
		std::unique_ptr<Component> model;
		std::vector<const Field*> written;
		std::uint32_t node;
		bool enabled = true;
	};
	/// One step from a component to a field, or from a list to something inside one of its elements.
	struct Step
	{
		std::uint32_t offset = 0;
		const FieldType* list = nullptr; // then go on in its element `index`
		std::uint32_t index = 0;
	};
	/// A field that points to another object or component of the template.
	struct Wire
	{
		std::uint32_t part;
		std::vector<Step> steps;
		const FieldType* type;
		std::uint32_t target; // index of a node for fields that point to objects, else of a part
	};

	std::vector<Node> _nodes; // parents first
	std::vector<Part> _parts; // in the order of the nodes
	std::vector<Wire> _wires;
};

/// A record that is deserialized from content files, such as the tuning values of the game. Written in the record's body, after
/// FIELDS:
///	inline static const DataClass _data = DataClass::Of<Config>("Config");
class DataClass
{
public:
	template <class T>
	static DataClass Of(std::string_view name)
	{
		return DataClass(name, &T::ReflectedFields, []() -> std::shared_ptr<void> { return std::make_shared<T>(); });
	}

private:
	friend class TemplateReader;
	DataClass(std::string_view name, std::span<const Field> (*fields)(), std::shared_ptr<void> (*make)());
};

/// Reads templates and data files, and keeps what it has read. Where the text comes from is handed in.
class Templates
{
public:
	/// Gives the text of a file; nullopt where there is no such file.
	using Source = std::function<std::optional<std::string>(const std::string& address)>;
	/// Looks at a value that is well formed, and gives a complaint with its cure, or nothing: for names of sprites, texts
	/// and other things that only the caller knows.
	using Inspector = std::function<std::string(const ClassInfo& type, const Field& field, std::string_view value)>;

	/// The theme is a file with styles: <theme><label style="body" font="Main" fontSize="22"/></theme>
	explicit Templates(Source source, std::string theme = "Theme.xml");
	~Templates();

	/// By address, "Popup/Guide" for the file Popup/Guide.prefab. Throws a TemplateError.
	std::shared_ptr<const Template> Get(const std::string& address);
	Object& Create(const std::string& address, World& world, Object* parent = nullptr);

	/// Writes the fields that a data file names, and leaves the others as they are. Throws a TemplateError.
	///	<data waitTime="0.5"> <field name="steps"><item time="1"/></field> </data>
	template <class T>
	void ReadData(T& record, const std::string& address)
	{
		T read = record; // a file with a fault changes nothing
		ReadFields(&read, T::ReflectedFields(), address);
		record = std::move(read);
	}

	/// All faults of a template or data file, without building anything. A data file names its record here:
	/// <data class="Config" ...>
	std::vector<std::string> Check(const std::string& address, const Inspector& inspector = nullptr);

	/// Forgets everything: the next Get reads the files again. Templates that somebody holds live on.
	void Drop();

private:
	friend class TemplateJoiner;
	friend class TemplateReader;
	struct File;

	void ReadFields(void* record, std::span<const Field> fields, const std::string& address);
	/// Null when there is no such file.
	std::shared_ptr<const File> Open(const std::string& address);

	Source _source;
	std::string _theme;
	std::unordered_map<std::string, std::shared_ptr<const File>> _files;
	std::unordered_map<std::string, std::shared_ptr<const Template>> _templates;
};
