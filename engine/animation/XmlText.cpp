/*
 * Parses a text with pugixml and reads typed attributes from its nodes, turning faults into an
 * XmlError that begins with the line. The text is kept as a view to count lines in, so the
 * caller's buffer has to outlive the object.
 */
#include "engine/animation/XmlText.h"

#include "engine/scene/FieldType.h"

#include <algorithm>
#include <cmath>

XmlText::XmlText(std::string_view text) : _text(text)
{
	const pugi::xml_parse_result result = _document.load_buffer(text.data(), text.size());
	if (!result)
		throw XmlError(LineAt(result.offset) + result.description() + ".");
}

std::string XmlText::LineAt(std::ptrdiff_t offset) const
{
	// An offset below 0 counts as the start and one past the end as the end, so a message can
	// always be made.
	const std::size_t end = std::min(static_cast<std::size_t>(std::max<std::ptrdiff_t>(offset, 0)), _text.size());
	std::string line = "line ";
	line += std::to_string(1 + std::count(_text.begin(), _text.begin() + static_cast<std::ptrdiff_t>(end), '\n'));
	return line += ": ";
}

void XmlText::Fail(const pugi::xml_node& node, const std::string& problem) const
{
	throw XmlError(LineAt(node.offset_debug()) + problem);
}

template <class T>
static T ReadAttribute(const XmlText& text, const pugi::xml_node& node, const char* name, T value)
{
	const pugi::xml_attribute attribute = node.attribute(name);
	if (!attribute)
		return value;
	// What ReadField throws knows neither line nor attribute, so both are added here.
	try
	{
		ReadField(value, attribute.value());
	}
	catch (const std::exception& error)
	{
		text.Fail(node, std::string(name) + ": " + error.what());
	}
	return value;
}

float XmlText::ReadFloat(const pugi::xml_node& node, const char* attribute, float missing) const
{
	const float value = ReadAttribute(*this, node, attribute, missing);
	// Infinity and NaN are refused, even when they come from `missing`.
	if (!std::isfinite(value))
		Fail(node, std::string(attribute).append(" is no number."));
	return value;
}

bool XmlText::ReadBool(const pugi::xml_node& node, const char* attribute, bool missing) const
{
	return ReadAttribute(*this, node, attribute, missing);
}

void XmlText::Allow(const pugi::xml_node& node, std::initializer_list<std::string_view> attributes) const
{
	// Stops at the first unknown name. Without this a misspelt attribute would pass for a missing
	// one and silently take its default.
	for (const pugi::xml_attribute& attribute : node.attributes())
		if (std::find(attributes.begin(), attributes.end(), attribute.name()) == attributes.end())
		{
			std::string known;
			for (const std::string_view name : attributes)
				known.append(known.empty() ? "" : ", ").append(name);
			Fail(node,
				std::string("<").append(node.name()).append("> knows no '").append(attribute.name()).append("'. It has: ") +
					known + ".");
		}
}
