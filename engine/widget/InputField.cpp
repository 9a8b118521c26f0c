/*
 * Keeps an editable UTF-8 text and shows it through a label, with thin pictures for the caret, the
 * selection and the underline of an input method. While the field is focused, OnFrame passes typed
 * text and keys on to Insert, Erase and MoveCaret, which change the value or the selection and
 * then call Show. Three kinds of byte places must not be mixed: those in the value, those in the
 * shown text, where a password has dots and the composition stands at the caret, and those in the
 * label, which starts `_first` bytes into the shown text.
 */
#include "engine/widget/InputField.h"

#include "engine/core/Text.h"
#include "engine/widget/UIKit.h"

#include <algorithm>

// PlaceAt divides by its length in bytes to turn a place among dots into a number of characters.
static constexpr std::string_view kDot = "•";
// The piece doubles until it is wider than the field, so the cost follows the width of the field
// and not the length of the text.
static constexpr std::size_t kPiece = 64; // bytes of a long line that are measured first

void InputField::OnLoaded()
{
	if (Widget* own = Owner().Find<Widget>())
		own->SetTouchable(true);
	if (label != nullptr)
		label->SetPlain(true);
	_caret = _anchor = value.size();
	Show();
}

void InputField::OnActivated() { OnLoaded(); }

void InputField::OnDeactivated()
{
	if (_isFocused)
		DropFocus();
}

void InputField::SetValue(std::string_view text, bool silently)
{
	// Repaired and cut before the comparison: a text that ends up equal to the value leaves the
	// caret alone and calls nobody. This local `next` hides the member of the same name.
	std::string next = ToValidUtf8(text);
	if (limit > 0)
		next = CutToUtf16(next, limit);
	if (next == value)
		return;
	value = std::move(next);
	_caret = _anchor = value.size();
	Show();
	if (!silently)
		changed.Run(*this, value);
}

// Only asks for the selection; the field's own state changes in OnSelect.
void InputField::Focus() { GetWorld().Get<UIEvents>().Select(&Owner()); }

void InputField::DropFocus()
{
	// Clears the selection only if it is this field's, so that hiding one field does not take the
	// focus from another.
	UIEvents& events = GetWorld().Get<UIEvents>();
	if (events.Selected() == &Owner())
		events.Select(nullptr);
	// A field that is being hidden does not hear of it any more, and would go on taking what the player types.
	if (_isFocused)
		OnSelect(false);
}

void InputField::OnSelect(bool isSelected)
{
	_isFocused = isSelected;
	if (Sprite* frame = Owner().Find<Sprite>(); frame != nullptr && !focusedSprite.empty())
	{
		// Remembered at the moment of focus, so a frame sprite that was set since loading comes
		// back afterwards.
		if (isSelected)
			_restSprite = frame->SpriteName();
		frame->SetSprite(isSelected ? focusedSprite : _restSprite);
	}
	_composition.clear();
	_caretSince = GetWorld().RealTime();
	Input& input = GetWorld().Get<Input>();
	if (!isSelected)
	{
		input.StopText();
		// The selection ends with the focus; the caret keeps its place.
		_anchor = _caret;
	}
	else if (const Widget* own = Owner().Find<Widget>())
		input.StartText(GetWorld().Get<UIEvents>().PixelsOf(*own));
	// Must follow the change of `_isFocused`: without focus a scrolled line goes back to its start
	// and the bars turn transparent.
	Show();
}

// Writing ------------------------------------------------------------------------------------------------------------

std::size_t InputField::Before(std::size_t place) const
{
	// Characters are taken from the front only, so it walks from the start and keeps where the
	// last one began. In "aé" with place 3 it notes 0, then 1, and returns 1. Place 0 gives 0.
	std::size_t before = 0;
	for (std::string_view rest(value.data(), place); !rest.empty();)
	{
		before = place - rest.size();
		TakeVisibleCharacter(rest);
	}
	return before;
}

std::size_t InputField::After(std::size_t place) const
{
	// At the end of the value there is nothing to take, and the result is the end again.
	std::string_view rest = std::string_view(value).substr(place);
	if (!rest.empty())
		TakeVisibleCharacter(rest);
	return value.size() - rest.size();
}

void InputField::Select(std::size_t from, std::size_t to)
{
	// Ends beyond the text are clamped, but not moved to the start of a character: callers must
	// pass such places. `from` may be the higher one; the caret goes to `to`.
	_anchor = std::min(from, value.size());
	_caret = std::min(to, value.size());
	Show();
}

std::string InputField::SelectedText() const
{
	const auto [from, to] = Selection();
	return value.substr(from, to - from);
}

void InputField::MoveCaret(std::size_t place, bool extend)
{
	// Not checked: the place must be the start of a character or the end of the value. Keeping the
	// anchor is what extends the selection.
	_caret = place;
	if (!extend)
		_anchor = place;
	_caretSince = GetWorld().RealTime();
	Show();
}

void InputField::Erase(std::size_t from, std::size_t to)
{
	// Needs from <= to, as the difference is unsigned. Backspace at the start and Delete at the
	// end arrive here with an empty range and must not call `changed`.
	if (from == to)
		return;
	value.erase(from, to - from);
	_caret = _anchor = from;
	_caretSince = GetWorld().RealTime();
	Show();
	changed.Run(*this, value);
}

void InputField::Insert(std::string_view text)
{
	// Kept for the comparison at the end: replacing a selected "a" by "a" is no change.
	const std::string before = value;
	const auto [from, to] = Selection();
	// The selection goes first, so that its room counts for the limit again.
	value.erase(from, to - from);
	_caret = from;
	while (!text.empty())
	{
		char32_t typed = TakeCharacter(text);
		// The filter is asked before line breaks are dropped, so it can turn one into a space for
		// a field of one line. It sees the value with the characters inserted so far.
		if (filter)
			typed = filter(value, _caret, typed);
		// In a multiline field "a\r\nb" becomes "a\nb"; otherwise "ab".
		if (typed == '\r' || (typed == '\n' && !multiline) || (IsControl(typed) && typed != '\n'))
			continue;
		std::string character;
		if (typed != 0)
			AppendCharacter(character, typed);
		// An emoji outside the basic plane takes two units: with a limit of 5 and 4 in use, 6 > 5
		// ends the insertion, and the rest of the text is dropped too.
		if (limit > 0 && Utf16Length(value) + Utf16Length(character) > limit)
			break;
		value.insert(_caret, character);
		_caret += character.size();
	}
	_anchor = _caret;
	_caretSince = GetWorld().RealTime();
	Show();
	if (value != before)
		changed.Run(*this, value);
}

void InputField::OnFrame()
{
	if (!_isFocused)
		return;
	const Input& input = GetWorld().Get<Input>();
	if (_composition != input.Composition())
	{
		_composition = input.Composition();
		Show();
	}
	// Insert and the keys run callbacks that may take the focus away, hence the repeated checks of
	// `_isFocused` below.
	if (!input.Typed().empty())
		Insert(input.Typed());
	// While an input method is open, the keys are its own.
	if (_isFocused && _composition.empty())
		ReadKeys();
	// Every frame, as the blinking depends on the time alone.
	if (_isFocused)
		ShowCaret();
}

void InputField::ReadKeys()
{
	const Input& input = GetWorld().Get<Input>();
	const auto pressed = [&](eKey key) { return input.WentDown(key) || input.Repeated(key); };
	const bool extend = input.IsDown(eKey::Shift);
	const auto [from, to] = Selection();
	// Without Shift, an existing selection collapses to its left end, and with the right key to
	// its right end, instead of moving by a character.
	if (pressed(eKey::Left))
		MoveCaret(extend || from == to ? Before(_caret) : from, extend);
	if (pressed(eKey::Right))
		MoveCaret(extend || from == to ? After(_caret) : to, extend);
	// A multiline field keeps `_first` at 0 and no composition is open here, so nothing is added
	// to the label's places. Up adds to y, as y grows upwards.
	for (const eKey key : { eKey::Up, eKey::Down })
		if (multiline && label != nullptr && pressed(key))
			MoveCaret(
				label->PlaceAt(label->CaretAt(_caret) + Vec2(0, key == eKey::Up ? label->LineHeight() : -label->LineHeight())),
				extend);
	if (pressed(eKey::Home))
		MoveCaret(0, extend);
	if (pressed(eKey::End))
		MoveCaret(value.size(), extend);
	// The caret may have moved in this very frame.
	if (const auto [start, end] = Selection(); pressed(eKey::Backspace))
		Erase(start == end ? Before(start) : start, end);
	if (const auto [start, end] = Selection(); pressed(eKey::Delete))
		Erase(start, start == end ? After(end) : end);
	if (input.IsDown(eKey::Control))
		ReadShortcuts();

	// Comes last, since each of these may end the focus or call others; at most one of them
	// happens in a frame.
	if (input.WentDown(eKey::Back))
		DropFocus();
	else if (input.WentDown(eKey::Tab) && next != nullptr)
		next->Focus();
	else if (pressed(eKey::Enter))
	{
		if (multiline)
			Insert("\n");
		else
			submitted.Run(*this, value);
	}
}

void InputField::ReadShortcuts()
{
	const Input& input = GetWorld().Get<Input>();
	UIKit& kit = GetWorld().Get<UIKit>();
	if (input.WentDown(eKey::A))
		SelectAll();
	// Passwords are never copied out.
	if ((input.WentDown(eKey::C) || input.WentDown(eKey::X)) && _anchor != _caret && !password)
	{
		kit.writeClipboard(SelectedText());
		if (input.WentDown(eKey::X))
			Erase(std::min(_anchor, _caret), std::max(_anchor, _caret));
	}
	if (input.WentDown(eKey::V))
		Insert(kit.readClipboard());
}

// Pointing -----------------------------------------------------------------------------------------------------------

std::size_t InputField::PlaceAt(const Vec2& pixel) const
{
	if (label == nullptr)
		return _caret;
	// Callers make sure that no composition is open, as its bytes are not part of the value.
	std::size_t place = _first + label->PlaceAt(GetWorld().Get<UIEvents>().PointOn(label->Owner(), pixel));
	if (!password)
		return std::min(place, value.size());
	// Each dot stands for one character.
	std::string_view rest = value;
	// A dot takes 3 bytes. For the value "aéb", shown place 6 means 2 characters; taking them
	// leaves "b", which gives byte 3.
	for (place /= kDot.size(); place > 0 && !rest.empty(); --place)
		TakeVisibleCharacter(rest);
	return value.size() - rest.size();
}

void InputField::OnPress(const UITouch& touch, bool isDown)
{
	if (isDown && touch.IsMainButton() && _isFocused && _composition.empty())
		MoveCaret(PlaceAt(touch.position), GetWorld().Get<Input>().IsDown(eKey::Shift));
}

void InputField::OnDrag(const UITouch& touch)
{
	// Extends from the anchor that the press has set.
	if (_isFocused && _composition.empty())
		MoveCaret(PlaceAt(touch.position), true);
}

// Showing ------------------------------------------------------------------------------------------------------------

std::string InputField::Shown(std::string_view text) const
{
	if (!password)
		return std::string(text);
	std::string dots;
	// Counts visible characters and not bytes, so that the caret passes one dot for each step of
	// Before or After.
	for (int i = CountVisibleCharacters(text); i > 0; --i)
		dots += kDot;
	return dots;
}

/// The place itself, or the start of the character in whose middle it is.
static std::size_t StartOfCharacter(std::string_view text, std::size_t place)
{
	// Bytes of the form 10xxxxxx continue a UTF-8 character, so it steps back to the byte that
	// begins it.
	while (place > 0 && place < text.size() && (static_cast<unsigned char>(text[place]) & 0xc0) == 0x80)
		--place;
	return place;
}

/// A line longer than the field shows the part around the caret.
void InputField::ScrollTo(const std::string& shown, std::size_t caret)
{
	// The text may have become shorter since the last call.
	_first = std::min(_first, shown.size());
	if (multiline || !_isFocused)
		_first = 0;
	else if (caret < _first)
		_first = caret;
	// A little less than the label's width, which leaves room for the caret bar at the right end.
	const float room = label->Size().x - 4;
	std::string_view visible = std::string_view(shown).substr(_first, std::max(caret, _first) - _first);
	// Only as much as fills the line is measured: somebody may paste a whole book.
	for (std::size_t piece = kPiece; !multiline && piece < visible.size(); piece *= 2)
		if (const std::size_t start = StartOfCharacter(visible, visible.size() - piece);
			label->WidthOf(visible.substr(start)) > room)
			visible.remove_prefix(start);
	// Drops characters on the left until the text up to the caret fits, then moves `_first` to
	// what is left. A caret that is already in view leaves `_first` as it is.
	while (!multiline && visible.size() > 1 && label->WidthOf(visible) > room)
	{
		TakeVisibleCharacter(visible);
		_first = caret - visible.size();
	}
}

void InputField::Show()
{
	if (placeholder != nullptr)
		placeholder->SetAlpha(value.empty() && _composition.empty() ? 1 : 0);
	if (label == nullptr)
		return;
	// The composition is shown at the caret but does not enter the value.
	const std::string before = Shown(std::string_view(value).substr(0, _caret)) + _composition;
	const std::string shown = before + Shown(std::string_view(value).substr(_caret));
	ScrollTo(shown, before.size());

	std::string_view visible = std::string_view(shown).substr(_first);
	const float room = label->Size().x;
	std::size_t end = visible.size();
	// Finds a first cut that is too wide, from the left this time; the loop below refines it.
	for (std::size_t piece = kPiece; !multiline && piece < end; piece *= 2)
		if (const std::size_t cut = StartOfCharacter(visible, piece); label->WidthOf(visible.substr(0, cut)) > room)
			end = cut;
	// Halves while even the half is too wide, then goes back one character at a time, so `end`
	// stays at the start of a character.
	while (!multiline && end > 0 && label->WidthOf(visible.substr(0, end)) > room)
		end = StartOfCharacter(visible, label->WidthOf(visible.substr(0, end / 2)) > room ? end / 2 : end - 1);
	// The bars are placed by measuring the label, so it must have its new text first.
	label->SetText(visible.substr(0, end));
	ShowSelection();
	ShowCaret();
}

Picture& InputField::Bar(const char* name, int depth, const Color& color)
{
	// Made at first use and found by name later. The colour is set again on each call, so callers
	// set the alpha afterwards. Needs a label.
	Object* object = label->Owner().FindChild(name);
	if (object == nullptr)
		object = &label->Owner().AddChild(name);
	Picture& bar = object->GetOrAdd<Picture>();
	bar.SetTexture(Texture::White());
	bar.SetDepth(label->Depth() + depth);
	bar.SetColor(color);
	return bar;
}

void InputField::ShowCaret()
{
	// Lit and dark for 1 / 1.8, about 0.56 seconds each: after 0.3 seconds 0.54 becomes 0, lit;
	// after 0.7 seconds 1.26 becomes 1, dark.
	const bool isLit = _isFocused && static_cast<int>((GetWorld().RealTime() - _caretSince) * 1.8) % 2 == 0;
	if (label == nullptr || (!isLit && label->Owner().FindChild("Caret") == nullptr))
		return;
	Picture& caret = Bar("Caret", 1, caretColor);
	const std::string before = Shown(std::string_view(value).substr(0, _caret)) + _composition;
	// From the shown text to the label's; the minimum keeps the unsigned difference from wrapping
	// when the place has scrolled out.
	const Vec2 place = label->CaretAt(before.size() - std::min(_first, before.size()));
	caret.Owner().SetLocalPosition(glm::round(Vec3(place, 0)));
	caret.SetSize(2, static_cast<int>(static_cast<float>(label->FontSize()) * 1.1f));
	caret.SetAlpha(isLit ? caretColor.a : 0);

	if (_composition.empty() && label->Owner().FindChild("Composition") == nullptr)
		return;
	// What the input method has not decided yet is underlined.
	Picture& line = Bar("Composition", 1, caretColor);
	const std::size_t start = before.size() - _composition.size();
	const Vec2 from = label->CaretAt(start - std::min(_first, start));
	line.SetPivot(ePivot::Left);
	line.Owner().SetLocalPosition(glm::round(Vec3(from.x, from.y - static_cast<float>(label->FontSize()) * 0.55f, 0)));
	// Without a composition both places are the same, and the line gets the width 0.
	line.SetSize(RoundToInt(std::max(place.x - from.x, 0.0f)), 2);
}

void InputField::ShowSelection()
{
	const auto [from, to] = Selection();
	const bool isSelecting = _isFocused && from != to;
	if (!isSelecting && label->Owner().FindChild("Selection") == nullptr)
		return;
	Picture& bar = Bar("Selection", 0, selectionColor);
	bar.SetAlpha(isSelecting ? selectionColor.a : 0);
	const auto placeOf = [&](std::size_t place) {
		// For a password, place 2 of "ab" is byte 6 of the dots; with `_first` at 3 the label is
		// asked for byte 3.
		const std::size_t shown = Shown(std::string_view(value).substr(0, place)).size();
		return label->CaretAt(shown - std::min(_first, shown));
	};
	const Vec2 start = placeOf(from);
	Vec2 end = placeOf(to);
	// Over several lines it covers their whole width.
	if (start.y != end.y)
		end.x = label->LocalRect().Right();
	const float left = start.y != end.y ? label->LocalRect().x : start.x;
	bar.Owner().SetLocalPosition(glm::round(Vec3((left + end.x) / 2, (start.y + end.y) / 2, 0)));
	// CaretAt gives the middle of a line, so the distance between both lines lacks half a line at
	// each end.
	bar.SetSize(RoundToInt(std::abs(end.x - left)),
		RoundToInt(start.y - end.y + static_cast<float>(label->FontSize()) * TextLayout::kLineHeight));
}
