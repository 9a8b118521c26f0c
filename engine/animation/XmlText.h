#pragma once

#include <pugixml.hpp>

#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>

/// A fault in an XML text; the message begins with its line.
class XmlError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

/// Reads an XML text and says where in it something stands, for messages.
class XmlText
{
public:
	/// Throws an XmlError, like everything here.
	explicit XmlText(std::string_view text);

	pugi::xml_node Root() const { return _document.document_element(); }
	[[noreturn]] void Fail(const pugi::xml_node& node, const std::string& problem) const;

	float ReadFloat(const pugi::xml_node& node, const char* attribute, float missing) const;
	bool ReadBool(const pugi::xml_node& node, const char* attribute, bool missing) const;
	/// Complains about every attribute that is not in this list.
	void Allow(const pugi::xml_node& node, std::initializer_list<std::string_view> attributes) const;

private:
	std::string LineAt(std::ptrdiff_t offset) const;

	pugi::xml_document _document;
	std::string_view _text;
};
