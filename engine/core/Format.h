/// Number and text formats, always in the invariant culture: "." is the decimal point and "," groups thousands.
///
///     Format("{0:D2}:{1:D2}", minutes, seconds)      "07:05"
///     Format("+{0:0.0#}%", 12.25f)                   "+12.25%"
///     FormatNumber(1234567, "#,##0")                 "1,234,567"
///
/// Texts come from tables that translators edit: a broken format throws a FormatError which quotes it.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/EnumNames.h"

#include <concepts>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

class FormatError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

/// One argument of a format. Holds numbers by value and texts by view, so it must not outlive the call.
class FormatValue
{
public:
	enum class eType : uint8_t
	{
		Text,
		Bool,
		Character,
		Signed,
		Unsigned,
		Float,
		Double,
		Date,
		Span,
		Name
	};

	FormatValue(std::string_view text) : _type(eType::Text), _text(text) {}
	FormatValue(const std::string& text) : _type(eType::Text), _text(text) {}
	FormatValue(const char* text) : _type(eType::Text), _text(text ? std::string_view(text) : std::string_view()) {}
	/// A pointer would show as "True"; say which of its values is meant.
	template <class T>
	requires(!std::same_as<std::remove_cv_t<T>, char>) FormatValue(T*)
	= delete;
	FormatValue(bool value) : _type(eType::Bool), _signed(value) {}
	FormatValue(char value) : _type(eType::Character), _signed(value) {}
	template <std::signed_integral T>
	FormatValue(T value) : _type(eType::Signed), _size(sizeof(T)), _signed(value)
	{
	}
	template <std::unsigned_integral T>
	FormatValue(T value) : _type(eType::Unsigned), _size(sizeof(T)), _unsigned(value)
	{
	}
	FormatValue(float value) : _type(eType::Float), _double(value) {}
	FormatValue(double value) : _type(eType::Double), _double(value) {}
	FormatValue(const DateTime& value) : _type(eType::Date), _signed(value.Ticks()) {}
	FormatValue(TimeSpan value) : _type(eType::Span), _signed(value.Ticks()) {}
	/// The member's name, or its number when it has none.
	template <NamedEnum E>
	FormatValue(E value) : _type(eType::Name), _signed(static_cast<int64_t>(value)), _text(EnumName(value))
	{
	}

	/// Appends the value as the format wants it; an empty format is the plain text of the value.
	void AppendTo(std::string& out, std::string_view format) const;

private:
	eType _type;
	uint8_t _size = 8; // bytes of the whole number: "X" shows negative ones in their own width
	union
	{
		int64_t _signed = 0;
		uint64_t _unsigned;
		double _double;
	};
	std::string_view _text;
};

/// Replaces {0}, {1,8}, {2:format} in `text`; {{ and }} stand for single braces.
void FormatTo(std::string& out, std::string_view text, std::span<const FormatValue> values);

template <class... Values>
std::string Format(std::string_view text, const Values&... values)
{
	std::string out;
	if constexpr (sizeof...(Values) == 0)
		FormatTo(out, text, {});
	else
	{
		const FormatValue list[] = { FormatValue(values)... };
		FormatTo(out, text, list);
	}
	return out;
}

/// One number by one format: standard ("D2", "F1", "N0", "X8", "G", "E3") or a pattern ("#,##0.##", "+0", "00").
std::string FormatNumber(const FormatValue& value, std::string_view format);
