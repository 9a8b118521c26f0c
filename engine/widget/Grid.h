#pragma once

#include "engine/widget/Signal.h"
#include "engine/widget/Widget.h"

/// Base of layout groups, which arrange the children of their object: now, when it is asked to, or in the layout phase of the
/// frame. It lays out once when it is first shown. Hidden children take no place.
class Arrangement : public Component
{
public:
	FIELDS(Arrangement, withHidden, pivot)
	OPERATIONS(Arrangement, Reposition)

	void Reposition();
	/// Marks the layout as dirty: it is done in this frame, once.
	void RepositionLater();

	/// Those that take a place, in their order.
	std::vector<Object*> ShownChildren() const;
	/// Null beyond the last.
	Object* ChildAt(int index) const;

	bool withHidden = false;        // hidden children keep their places
	ePivot pivot = ePivot::TopLeft; // of the whole block, at the object's position
	Signal<> onRepositioned;

protected:
	virtual void Arrange(const std::vector<Object*>& children) = 0;
	void OnActivated() override;
	/// Moves a child to x and y and leaves its z alone.
	static void Place(Object& child, const Vec2& position);

private:
	bool _isWaiting = false;
	bool _wasShown = false;
};

enum class eArrangement
{
	Horizontal, // row by row
	Vertical,   // column by column
};
ENUM_NAMES(eArrangement, Horizontal, Vertical)

/// Equal cells.
class Grid : public Arrangement
{
	FIELDS(Grid, cell, arrangement, perLine)

public:
	Vec2 cell{ 100, 100 };
	eArrangement arrangement = eArrangement::Horizontal;
	int perLine = 0; // 0: all in one line

private:
	void Arrange(const std::vector<Object*>& children) override;
};

/// Rows of children with sizes of their own: each column is as wide as its widest child, each row as high as its highest.
class Table : public Arrangement
{
	FIELDS(Table, columns, padding, cellPivot, upwards)

public:
	int columns = 1;                    // 0: all in one row
	Vec2 padding{ 0 };                  // between cells
	ePivot cellPivot = ePivot::TopLeft; // where a child stands in a cell that is larger
	bool upwards = false;               // further rows stand above the first

private:
	void Arrange(const std::vector<Object*>& children) override;
};
