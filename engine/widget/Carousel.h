#pragma once

#include "engine/widget/ScrollView.h"

/// Snap scrolling: a list comes to rest only with one of its children in the middle: the one where the drag would have ended.
/// Stands on the object whose children are the items, below the scroll view.
class CenterOnChild : public Component
{
	FIELDS(CenterOnChild, strength, centered)

public:
	float strength = 8;
	CallList centered; // another child is in the middle now; gets its index among the shown children

	int CenteredIndex() const;
	void CenterOn(Object& child, bool isInstant = false);
	/// On the child that is nearest to the middle.
	void Recenter();

private:
	void OnActivated() override;
	void OnDeactivated() override;
	Vec2 MiddleOf(const Object& child) const;
	Vec2 MiddleOfView() const;
	ScrollView& View() const { return *Owner().FindAbove<ScrollView>(); }

	Ref<Object> _centered;
};

/// A virtualized, endless list: items that leave the view on one side are recycled on the other, with another index. Its children
/// are all equally long and stand along the scroll view's direction.
class WrapContent : public Component
{
	FIELDS(WrapContent, itemSize, first, last)

public:
	int itemSize = 100;
	int first = 0; // lowest and highest index; both 0: no limits
	int last = 0;
	/// Fills a child for an index.
	std::function<void(Object& child, int index)> fill;

	/// All children side by side from index 0 on.
	void Restart();

private:
	void OnSceneStart() override;
	void OnActivated() override;
	void OnDeactivated() override;
	void Wrap();
	void FillChild(Object& child, int index);
	int IndexOf(const Object& child) const;
};
