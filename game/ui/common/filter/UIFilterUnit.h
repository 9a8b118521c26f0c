/// One row of a filter: "All" and a chip for each value. It edits a mask in which chip i stands for bit i + 1, and 0 is no
/// filter. Template: Widget/Filter.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/ui/slots/HoldableSlot.h"
#include "schema/UnitEnums.h"

class UIFilterChip : public FUnit
{
	FIELDS(UIFilterChip, kSelSpr, kIconSpr, kLabel)
	OPERATIONS(UIFilterChip, OnClick_Chip)

public:
	void UpdateSlot(std::string_view text, std::string_view sprite, bool isOn, std::function<void()> callback);

private:
	void OnClick_Chip() { Notify(_callback); }

	Object* kSelSpr = nullptr;
	Sprite* kIconSpr = nullptr;
	Label* kLabel = nullptr;
	std::function<void()> _callback;
};

class UIFilterUnit : public FUnit
{
	FIELDS(UIFilterUnit, kFilterGrid, kToggleAll, kToggleList)

public:
	struct Choice
	{
		std::string text; // empty: no chip, but the bit is counted
		std::string sprite = {};
	};
	using Choices = std::vector<Choice>;

	// For the values from 1 on, in the player's language
	static Choices Grades();
	static Choices Rarities();
	static Choices Attributes();
	static Choices Dispositions();
	static Choices Classes();
	static Choices CoreParts();
	static Choices CoreSets();
	static Choices SubOptions();
	static Choices SkillSlots();

	std::function<void(eFilter)> EventCallBack;
	bool isEnable = true; // else taps are ignored

	/// Shows the row, enabled.
	void SetFilter(Choices choices, eFilter filter);
	eFilter Filter() const { return static_cast<eFilter>(_mask); }

private:
	void Refresh();
	void Change(int mask);

	Grid* kFilterGrid = nullptr;
	UIFilterChip* kToggleAll = nullptr;
	std::vector<UIFilterChip*> kToggleList;
	Choices _choices;
	int _mask = 0;
};
