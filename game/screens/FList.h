/// A list of any length. It has as many rows as can be seen, and fills them anew while the player scrolls: 10,000 items cost
/// no more than 100.
///
///     <list name="kMailList" pos="0 -40" clipSize="700 360">
///       <use template="Slot/MailSlot" name="kRow"/>
///     </list>
///
///     kMailList->Connect([this] { return _mails.size(); }, [this](UIMailSlot& row, int i) { row.UpdateSlot(_mails[i]); });
///     kMailList->RefreshAllItem();
///
/// Rows stand side by side where the list is wide enough. Sideways lists fill column by column.
#pragma once

#include "engine/widget/ScrollView.h"
#include "engine/widget/TouchArea.h"
#include "game/screens/FSlot.h"

#include <functional>
#include <vector>

class FList : public Component
{
public:
	FIELDS(FList, kRow, itemSize, padding, extraLines, bottomFixing, bottomBlank, upArrow, downArrow, arrowImmediate)
	OPERATIONS(FList, OnClick_MoveFirst, OnClick_MoveLast)

	// What the template says -----------------------------------------------------------------------------------------------

	Object* kRow = nullptr;    // what all rows are copies of
	Vec2 itemSize{ 0 };        // of one row; none: that of kRow
	Vec2 padding{ 0 };         // between rows
	int extraLines = 3;        // beyond those that fit
	bool bottomFixing = false; // reaches down to the end of the screen, whatever its shape
	int bottomBlank = 0;       // and leaves so much free there
	Object* upArrow = nullptr; // seen while there is more that way; a click goes to that end
	Object* downArrow = nullptr;
	bool arrowImmediate = false;

	// Data -----------------------------------------------------------------------------------------------------------------

	using CountItems = std::function<size_t()>;
	/// Once, in OnAwake. `fill` gets the row's own component and the index of the item.
	template <class Fill>
	void Connect(CountItems count, Fill fill)
	{
		ConnectRows(std::move(count), Adapt(std::move(fill), &Fill::operator()));
	}
	int TotalItemCount() const { return _count ? static_cast<int>(_count()) : 0; }

	/// Other data: from the start.
	void RefreshAllItem();
	/// The same data with other contents: the player stays where he is.
	void RefreshNotMoveAllItem();
	/// Scrolls until that item is seen: at the start of the view, or for a ratio of 1 at its end.
	void SpringSetFocus(int index, float ratio = 0, bool isImmediate = false);
	void OnClick_MoveFirst() { SpringSetFocus(0, 0, arrowImmediate); }
	void OnClick_MoveLast() { SpringSetFocus(TotalItemCount() - 1, 0, arrowImmediate); }
	bool IsScroll() const { return ContentsSize() > ViewSize(); }

	/// The row that shows an item now; none while it is out of sight.
	Object* FindRow(int index) const;
	ScrollView& View() const { return *Owner().Find<ScrollView>(); }

protected:
	void OnActivated() override;
	void OnDeactivated() override;
	void OnLateFrame() override;

	// Lines run across the way of scrolling. A list whose lines differ in size replaces these.
	virtual float StartOf(int line) const { return static_cast<float>(line) * _cell[_axis]; }
	virtual int LineAt(float place) const { return static_cast<int>(place / _cell[_axis]); }
	virtual float SmallestLine() const { return _cell[_axis]; }
	virtual void MeasureLines() {}
	virtual int ItemsPerLine(int fitting) const { return fitting; }

	int LineCount() const { return (TotalItemCount() + _perLine - 1) / _perLine; }

private:
	using FillRow = std::function<void(Object& row, int index)>;
	struct Row
	{
		Object* object;
		int index = -1;
	};

	template <class Fill, class Slot, class Index>
	static FillRow Adapt(Fill fill, void (Fill::*)(Slot&, Index) const)
	{
		return [fill = std::move(fill)](Object& row, int index) {
			if (Slot* slot = row.Find<Slot>())
				fill(*slot, index);
		};
	}
	void ConnectRows(CountItems count, FillRow fill);
	void Build();
	void StretchToBottom();
	void UpdateExtent();
	void ShowRows(bool isAnew);
	void Show(Row& row, int index);
	void UpdateArrows();

	Panel& GetPanel() const { return View().GetPanel(); }
	float ViewSize() const { return GetPanel().ViewSize()[_axis]; }
	float ContentsSize() const { return StartOf(LineCount()); }
	/// How far the content has moved, from 0 at the start.
	float Scrolled() const;
	Vec2 PlaceOf(int index) const;

	CountItems _count;
	FillRow _fill;
	int _axis = 1; // 0: sideways
	int _perLine = 1;
	Vec2 _cell{ 1 };
	Vec2 _screen{ 0 };            // for which the rows were made
	std::vector<Row> _rows;       // item i is always shown by row i modulo their number
	TouchArea* _extent = nullptr; // as large as all rows would be: the view scrolls over it, and fingers find it between rows
};
