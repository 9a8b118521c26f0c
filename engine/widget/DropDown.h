#pragma once

#include "engine/scene/Call.h"
#include "engine/widget/Label.h"
#include "engine/widget/Panel.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/UIEvents.h"

enum class eDropPosition
{
	Auto, // towards the larger part of the screen
	Above,
	Below,
};
ENUM_NAMES(eDropPosition, Auto, Above, Below)

/// Shows one of several texts; a click opens the list of all of them. Only one such list is open at a time.
class DropDown : public Component, public TouchListener
{
public:
	FIELDS(DropDown, items, value, position, label, changed, backgroundSprite, highlightSprite, itemColor, highlightColor,
		itemPadding, isAnimated)

	int Value() const { return value; }
	/// -1 for none. Calls `changed` unless it is to be silent.
	void SetValue(int index, bool silently = false);
	const std::vector<std::string>& Items() const { return items; }
	void SetItems(std::vector<std::string> newItems);

	CallList changed; // gets the index
	/// Shows the chosen text, and lends its font and size to the items.
	Label* label = nullptr;
	eDropPosition position = eDropPosition::Auto;
	std::string backgroundSprite = "dropdown";
	std::string highlightSprite = "dropdown_highlight";
	Color itemColor{ 0.80f, 0.84f, 0.92f, 1 };
	Color highlightColor{ 1, 1, 1, 1 };
	Vec2 itemPadding{ 20, 8 }; // around each text
	bool isAnimated = true;

	/// Opens the list, if the component is active, there are items and no other list is open.
	virtual void Show();
	void Close();
	bool IsOpen() const { return static_cast<bool>(_list); }
	/// Null while all are closed.
	static DropDown* Open();

protected:
	/// Called for each text of the list before its size is measured.
	virtual void DressItem(Label& item) const;
	void OnLoaded() override;
	void OnActivated() override;
	void OnDeactivated() override { Close(); }
	void OnClick(const UITouch& touch) override;
	void OnFrame() override;

private:
	friend class DropDownItem;
	void ShowValue();
	bool OpensUpwards() const;
	void Animate(Panel& panel, bool upwards);

	std::vector<std::string> items;
	int value = -1;
	Ref<Object> _list;
};
