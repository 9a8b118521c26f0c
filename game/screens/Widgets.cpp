/*
 * Helpers that fill, scroll and re-anchor widgets, and two components that change what a label or
 * a sprite shows. The letter-by-letter label keeps its full text, so its running task can be
 * cancelled and the rest put up at once. The localized sprite listens for changes of language only
 * while it is active, and then picks its atlas anew.
 */
#include "game/screens/Widgets.h"

#include "engine/core/Text.h"
#include "engine/widget/Button.h"
#include "engine/widget/Image.h"
#include "engine/widget/UIAnchor.h"
#include "engine/widget/UIKit.h"

#include <algorithm>

const std::string& Text(std::string_view key) { return FLocalizeString::Instance().GetText(key); }

void SetButtonText(const Button& button, std::string_view text)
{
	if (Label* label = button.Owner().FindInTree<Label>(true))
		label->SetText(text);
}

void SetLabel_IsNullOrEmpty(Label* label, std::string_view key)
{
	SetActive(label, !key.empty());
	if (label)
		label->SetText(key.empty() ? std::string_view() : std::string_view(Text(key)));
}

void FocusToIndex(ScrollView& view, const Grid& grid, int index, float offsetY)
{
	const Object* child = grid.ChildAt(index);
	if (!child || !view.CanMoveVertically())
		return;
	Panel& panel = view.GetPanel();
	const float soft = panel.ClipSoftness().y;
	const float content = view.ContentBounds().Size().y;
	const float half = panel.ViewSize().y / 2;
	const float place = std::abs(child->LocalPosition().y);
	// Distance from the top of the list to the middle of the view. With a view 600 high, content
	// 2000, softness 10 and no offset, a child at 500 gives min(790, 1710) = 790. One at 1900
	// would give 2190 and is held at 1710, the end of the list.
	const float y = std::min(half + place - soft - offsetY, content - half + soft - offsetY);
	const Vec2 rest = Vec2(view.Owner().LocalPosition()) + panel.ClipOffset();
	panel.ScrollTo({ rest.x, rest.y + y });
	view.RestrictWithinBounds(true);
}

void RefreshUIAnchor(const World& world)
{
	for (UIAnchor* anchor : world.FindAll<UIAnchor>())
		anchor->Update_Resize();
}

// Letter by letter ---------------------------------------------------------------------------------------------------

void FLabelTextShow::SetText(std::string_view text, bool scroll)
{
	_text = text;
	if (scroll)
		_showing.Start(Show(_text));
	else
		EndScroll();
}

// Takes its own copy, because the task outlives the call and `left` points into the text.
Task FLabelTextShow::Show(std::string text)
{
	Target().SetText({});
	for (std::string_view left = text; !left.empty();)
	{
		co_await Seconds(kCharSpeed);
		// Markup takes no time; a bracket that nobody closes is a letter like any other.
		while (left.starts_with('[') && left.find(']') != std::string_view::npos)
			left.remove_prefix(left.find(']') + 1);
		if (!left.empty())
			TakeVisibleCharacter(left);
		// Cut by what is left, so markup already passed comes along: of "[ff0000]Hi" the first
		// round shows "[ff0000]H".
		Target().SetText(std::string_view(text).substr(0, text.size() - left.size()));
	}
}

void FLabelTextShow::EndScroll()
{
	// Cancelled first, or the task would later write a shorter text over the full one.
	_showing.Cancel();
	Target().SetText(_text);
}

void FLabelTextShow::ResetText()
{
	_showing.Cancel();
	Target().SetText({});
}

// Pictures with words ------------------------------------------------------------------------------------------------

void FLocalizeSprite::OnActivated()
{
	// The language may have changed while this was inactive and not listening.
	OnLocalize();
	GetWorld().Get<UIKit>().onTextsChanged.Add(*this, [this] { OnLocalize(); });
}

void FLocalizeSprite::OnDeactivated() { GetWorld().Get<UIKit>().onTextsChanged.Remove(*this); }

void FLocalizeSprite::OnLocalize()
{
	Sprite* sprite = Owner().Find<Sprite>();
	if (!sprite)
		return;
	const std::string atlas = FLocalizeString::Instance().GetAtlasName(sprite->AtlasName());
	if (GetWorld().Get<UIKit>().FindAtlas(atlas))
		sprite->SetAtlas(atlas);
}
