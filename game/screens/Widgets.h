/// What screens do with widgets again and again.
#pragma once

#include "engine/scene/Call.h"
#include "engine/task/Task.h"
#include "engine/widget/Grid.h"
#include "engine/widget/Label.h"
#include "engine/widget/ScrollView.h"
#include "game/base/FLocalizeString.h"

#include <functional>
#include <string>
#include <string_view>

class Button;

/// The game's text in the player's language: Text("Confirm"), Text("Msg_Lack_Goods", 300).
const std::string& Text(std::string_view key);
template <class First, class... Rest>
std::string Text(std::string_view key, const First& first, const Rest&... rest)
{
	return FLocalizeString::Instance().GetText(key, first, rest...);
}

/// Shows or hides the object of a widget, or of anything else on it. Nothing when there is none.
inline void SetActive(Component* component, bool active)
{
	if (component)
		component->Owner().SetActive(active);
}
/// The label inside a button.
void SetButtonText(const Button& button, std::string_view text);
/// The text of a key; without a key the label is hidden.
void SetLabel_IsNullOrEmpty(Label* label, std::string_view key);

/// Scrolls until that child of the grid is at the top, or as near as the end of the list allows.
void FocusToIndex(ScrollView& view, const Grid& grid, int index, float offsetY = 0);
/// Pins everything anew that is anchored to the screen.
void RefreshUIAnchor(const World& world);

/// Writes a text letter by letter, as if somebody spoke it. Colours and other markup take no time. Stands on a label.
class FLabelTextShow : public Component
{
public:
	FIELDS(FLabelTextShow, kCharSpeed)

	float kCharSpeed = 0.03f; // seconds for each letter
	void SetText(std::string_view text, bool scroll);
	/// All of it now.
	void EndScroll();
	void ResetText();
	bool TextScroll() const { return _showing.IsRunning(); }

private:
	Task Show(std::string text);
	Label& Target() const { return *Owner().Find<Label>(); }

	std::string _text;
	TaskSlot _showing;
};

/// The place of a button among its like, for clicks that say which one it was: click="OnClick_Banner(@FIndex.kIndex)".
class FIndex : public Component
{
public:
	FIELDS(FIndex, kIndex)
	int kIndex = 0;
};

/// Remembers which of several is chosen; its owner may refuse.
class FGroupCheck : public Component
{
public:
	FIELDS(FGroupCheck, kSelectIdx)

	std::function<bool(int select, bool state)> EventCallBack;
	int kSelectIdx = 0;
	void SetTab(int select, bool state)
	{
		if (!EventCallBack || EventCallBack(select, state))
			kSelectIdx = select;
	}
};

/// Pictures with words in them: takes the sprite from the atlas of the player's language, where there is one.
class FLocalizeSprite : public Component
{
	COMPONENT(FLocalizeSprite)

public:
	void OnLocalize();

protected:
	void OnActivated() override;
	void OnDeactivated() override;
};
