/*
 * Shows a chosen text and, at a click, builds a temporary list object below the UI root. Show
 * makes a panel with background, highlight and one item per text; an item's click closes the list
 * and passes its index to SetValue, which updates the label and calls `changed`. While the list is
 * open, OnFrame watches the selected object and closes the list once that is neither the owner nor
 * part of the list. Close also clears the shared reference that keeps other drop-downs from
 * opening theirs.
 */
#include "engine/widget/DropDown.h"

#include "engine/scene/Tween.h"
#include "engine/widget/Image.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/UIRoot.h"
#include "engine/widget/WidgetTweens.h"

#include <algorithm>
#include <cmath>

static Ref<DropDown> open;

/// One clickable text of an open list.
class DropDownItem : public Component, public TouchListener
{
public:
	Ref<DropDown> list;
	Widget* highlight = nullptr;
	int index = 0;

private:
	void OnHover(bool isOver) override
	{
		if (isOver)
			Mark();
	}
	void OnPress(const UITouch& /*touch*/, bool isDown) override
	{
		if (isDown)
			Mark();
	}
	void OnClick(const UITouch& /*touch*/) override
	{
		DropDown* owner = list.Get();
		if (owner == nullptr)
			return;
		// Closed first, so that handlers of `changed` find no list open and can show another.
		owner->Close();
		owner->SetValue(index);
	}
	void Mark()
	{
		highlight->Owner().SetLocalPosition(Owner().LocalPosition());
		highlight->SetAlpha(1);
	}
};

DropDown* DropDown::Open() { return open.Get(); }

void DropDown::OnLoaded()
{
	if (Widget* own = Owner().Find<Widget>())
		own->SetTouchable(true);
	ShowValue();
}

void DropDown::OnActivated() { OnLoaded(); }

void DropDown::SetItems(std::vector<std::string> newItems)
{
	Close();
	items = std::move(newItems);
	// Keeps the value inside the new items without calling `changed`: 4 becomes 2 with three
	// items, and -1 with none.
	value = std::min(value, static_cast<int>(items.size()) - 1);
	ShowValue();
}

void DropDown::SetValue(int index, bool silently)
{
	index = std::clamp(index, -1, static_cast<int>(items.size()) - 1);
	if (index == value)
		return;
	value = index;
	ShowValue();
	if (!silently)
		changed.Run(*this, value);
}

void DropDown::ShowValue()
{
	if (label != nullptr && value >= 0 && value < static_cast<int>(items.size()))
		label->SetText(items[static_cast<std::size_t>(value)]);
}

void DropDown::OnClick(const UITouch& touch)
{
	if (!touch.IsMainButton())
		return;
	if (IsOpen())
		Close();
	else
		Show();
}

/// The modal backdrop: a touch anywhere else closes the list.
void DropDown::OnFrame()
{
	if (!IsOpen())
		return;
	const Object* selected = GetWorld().Get<UIEvents>().Selected();
	if (selected != &Owner() && (selected == nullptr || !selected->IsBelow(*_list)))
		Close();
}

void DropDown::DressItem(Label& item) const
{
	if (label == nullptr)
		return;
	item.SetFont(label->Font());
	item.SetFontSize(label->FontSize());
	item.SetLanguage(label->Language());
}

bool DropDown::OpensUpwards() const
{
	return position == eDropPosition::Above || (position == eDropPosition::Auto && Owner().Position().y < 0);
}

void DropDown::Show()
{
	Widget* own = Owner().Find<Widget>();
	UIRoot* root = Owner().FindAbove<UIRoot>();
	if (!IsActive() || items.empty() || Open() != nullptr || own == nullptr || root == nullptr)
		return;
	// OnFrame closes the list unless the selection is the owner or inside the list, so the owner
	// is selected before it opens.
	GetWorld().Get<UIEvents>().Select(&Owner());

	// A panel of its own above all others: the list must not end where the popup below it does.
	Object& list = root->Owner().AddChild("Drop-down List");
	_list = list;
	open = this;
	Panel& panel = list.Add<Panel>();
	// Highest depth in use: with panels at 0 and 3 the list gets 4.
	int top = 0;
	for (const Panel* other : GetWorld().Get<UIKit>().Panels())
		top = std::max(top, other->Depth());
	panel.SetDepth(top + 1);
	Sprite& background = list.AddChild("Background").Add<Sprite>();
	background.SetSprite(backgroundSprite);
	background.SetTouchable(true); // between the texts it blocks touches
	Sprite& highlight = list.AddChild("Highlight").Add<Sprite>();
	highlight.SetSprite(highlightSprite);
	highlight.SetAlpha(0);

	// First pass: each text takes its natural size, and the largest sets the common cell. Only
	// then can the second loop place the rows.
	std::vector<Label*> texts;
	Vec2 largest(static_cast<float>(own->Width()), 0);
	for (std::size_t i = 0; i < items.size(); ++i)
	{
		Object& object = list.AddChild(items[i]);
		Label& text = object.Add<Label>();
		DressItem(text);
		text.SetText(items[i]);
		text.SetOverflow(eOverflow::ResizeFreely);
		// The cell is at least as wide as the own widget. A text of 100 by 24 with padding 20 and
		// 8 needs 140 by 40.
		largest = glm::max(largest, text.PrintedSize() + itemPadding * 2.0f);
		texts.push_back(&text);
		DropDownItem& item = object.Add<DropDownItem>();
		item.list = this;
		item.highlight = &highlight;
		item.index = static_cast<int>(i);
	}

	const Vec2 cell = glm::ceil(largest);
	const float height = cell.y * static_cast<float>(items.size()) + 2 * itemPadding.y;
	const Bounds bounds = own->BoundsIn(root->Owner());
	const bool upwards = OpensUpwards();
	// The top edge, as the background hangs from its pivot. Three cells of 40 make a height of
	// 136; above a widget whose top is at 50 this gives 192, so the list's bottom is at 56, a gap
	// of 6.
	const float above = upwards ? bounds.highest.y + 6 + height : bounds.lowest.y - 6;
	list.SetLocalPosition(glm::round(Vec3(bounds.Center().x, above, 0)));
	background.SetPivot(ePivot::Top);
	background.SetSize(static_cast<int>(cell.x), static_cast<int>(height));
	highlight.SetSize(static_cast<int>(cell.x - 2 * itemPadding.y), static_cast<int>(cell.y));
	for (std::size_t i = 0; i < texts.size(); ++i)
	{
		texts[i]->SetOverflow(eOverflow::Clamp);
		texts[i]->SetSize(static_cast<int>(cell.x - 2 * itemPadding.x), static_cast<int>(cell.y));
		texts[i]->SetAlign(eTextAlign::Left);
		texts[i]->SetTouchable(true);
		texts[i]->SetTouchMargin(itemPadding.y / 2);
		texts[i]->SetColor(static_cast<int>(i) == value ? highlightColor : itemColor);
		// Middle of row i, counted down from the top: with cell 40 and padding 8 the rows stand at
		// -28, -68 and -108.
		texts[i]->Owner().SetLocalPosition({ 0, -itemPadding.y - cell.y * (static_cast<float>(i) + 0.5f), 0 });
	}
	if (value >= 0)
	{
		highlight.Owner().SetLocalPosition(texts[static_cast<std::size_t>(value)]->Owner().LocalPosition());
		highlight.SetAlpha(1);
	}
	if (isAnimated)
		Animate(panel, upwards);
}

void DropDown::Animate(Panel& panel, bool upwards)
{
	panel.SetAlpha(0);
	TweenAlpha& fade = TweenAlpha::Begin(panel.Owner(), 0.14f, 1);
	fade.ignoreTimeScale = true;
	// Moving needs a running clock, or it would seem to hang.
	const float scale = GetWorld().TimeScale();
	if (scale != 0 && scale < 0.1f)
		return;
	const Vec3 place = panel.Owner().LocalPosition();
	// Starts 14 units nearer to the widget and slides away from it to its place.
	panel.Owner().SetLocalPosition(place + Vec3(0, upwards ? -14 : 14, 0));
	TweenPosition& slide = TweenPosition::Begin(panel.Owner(), 0.18f, place);
	slide.easing = eEasing::EaseOutCubic;
	slide.ignoreTimeScale = true;
}

void DropDown::Close()
{
	// Closing a drop-down that isn't the open one must leave the other's entry alone.
	if (open == this)
		open = nullptr;
	if (Object* list = _list.Get())
		list->Destroy();
	_list = nullptr;
}
