#pragma once

#include "engine/scene/Call.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "engine/widget/UIEvents.h"

#include <algorithm>

/// Which keys a phone offers.
enum class eKeyboard
{
	Text,
	Ascii,
	NumbersAndSigns,
	Address,
	Numbers,
	Phone,
	Name,
	Email,
};
ENUM_NAMES(eKeyboard, Text, Ascii, NumbersAndSigns, Address, Numbers, Phone, Name, Email)

/// A line or a page that the player writes: with a caret, a selection, the clipboard, and an input method for the languages
/// that need one.
class InputField : public Component, public TouchListener
{
	FIELDS(InputField, label, placeholder, value, limit, password, multiline, keyboard, changed, submitted, next, caretColor,
		selectionColor, focusedSprite)

public:
	const std::string& Value() const { return value; }
	/// Cut to the limit. Calls `changed` unless it is to be silent.
	void SetValue(std::string_view text, bool silently = false);

	Label* label = nullptr;       // shows the text; aligned to the left it scrolls with the caret
	Label* placeholder = nullptr; // seen while there is no text
	int limit = 0;                // in UTF-16 units; 0: none
	bool password = false;        // shows dots
	bool multiline = false;
	eKeyboard keyboard = eKeyboard::Text;
	InputField* next = nullptr; // gets the keys after the tabulator
	CallList changed;
	CallList submitted; // the enter key
	Color caretColor{ 0.36f, 0.78f, 1, 1 };
	Color selectionColor{ 0.36f, 0.78f, 1, 0.3f };
	std::string focusedSprite; // of its frame, while it has the keys; empty: the same

	/// Asked for each typed character, and each line break of a pasted text; gives the one to take instead, or 0 to refuse it.
	/// `place` counts bytes.
	std::function<char32_t(const std::string& text, std::size_t place, char32_t typed)> filter;

	bool IsFocused() const { return _isFocused; }
	void Focus();
	void DropFocus();

	std::size_t Caret() const { return _caret; }
	void Select(std::size_t from, std::size_t to);
	void SelectAll() { Select(0, value.size()); }
	std::string SelectedText() const;

private:
	void OnLoaded() override;
	void OnActivated() override;
	void OnDeactivated() override;
	void OnFrame() override;
	void OnPress(const UITouch& touch, bool isDown) override;
	void OnDoubleClick(const UITouch& /*touch*/) override { SelectAll(); }
	bool WantsDrag(const UITouch& /*touch*/) override { return _isFocused; }
	void OnDrag(const UITouch& touch) override;
	void OnSelect(bool isSelected) override;

	/// From the lower end to the higher.
	std::pair<std::size_t, std::size_t> Selection() const { return std::minmax({ _anchor, _caret }); }
	void Insert(std::string_view text);
	void Erase(std::size_t from, std::size_t to);
	void ReadKeys();
	void ReadShortcuts();
	void MoveCaret(std::size_t place, bool extend);
	std::size_t Before(std::size_t place) const;
	std::size_t After(std::size_t place) const;
	std::size_t PlaceAt(const Vec2& pixel) const;

	void Show();
	void ShowCaret();
	void ShowSelection();
	std::string Shown(std::string_view text) const;
	void ScrollTo(const std::string& shown, std::size_t caret);
	Picture& Bar(const char* name, int depth, const Color& color);

	std::string value;
	std::string _restSprite;
	std::string _composition; // not yet decided by the input method
	std::size_t _caret = 0;   // bytes of the value
	std::size_t _anchor = 0;  // where the selection began
	std::size_t _first = 0;   // bytes of the shown text that have left it on the left
	bool _isFocused = false;
	double _caretSince = 0; // it stays lit while the player types
};
