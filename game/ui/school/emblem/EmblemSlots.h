/// The school emblem (mark) as a widget, and the rows that offer its frames and pictures.
#pragma once

#include "engine/widget/Image.h"
#include "game/state/SchoolData.h"
#include "game/ui/slots/HoldableSlot.h"

struct SchoolEmblemRow;

enum class eEmblemGroup
{
	Frame = 1,
	BackGround,
	Character,
};

/// The mask through which the custom picture is seen, in UI/Mask.
inline constexpr std::string_view kEmblemMask = "Mask3";

const SchoolEmblemRow* FindEmblem(const GameInfo& info, int tableId);
std::vector<const SchoolEmblemRow*> GetEmblems(const GameInfo& info, eEmblemGroup group);

/// An emblem stores where the mask starts within the squared picture, as a share of its side. `center` is the middle of the
/// picture as seen from the middle of the mask, in the mask's pixels. Both read the emblem's scale.
void SetEmblemCenter(SchoolMarkData& mark, const Vec2& center, const Vec2& picture, const Vec2& mask);
Vec2 GetEmblemCenter(const SchoolMarkData& mark, const Vec2& picture, const Vec2& mask);

/// A frame with the custom picture masked into it. Template: Slot/School/Mark, 256 x 256.
class UISchoolMarkListSlot : public FSlot
{
	FIELDS(UISchoolMarkListSlot, kFrameTex, kGroundObj, kCustomMarkTex)

public:
	/// An unknown frame shows the default one, and an unknown picture none.
	void UpdateSlot(const SchoolMarkData& mark);

private:
	Picture *kFrameTex = nullptr, *kCustomMarkTex = nullptr;
	Object* kGroundObj = nullptr; // covers the frame's own motif
};

/// Template: Slot/School/MarkPresetSlot.
class UISchoolMarkPresetSlot : public FSlot
{
	FIELDS(UISchoolMarkPresetSlot, kMarkSlot, kSelSpr)
	OPERATIONS(UISchoolMarkPresetSlot, OnClick_Slot)

public:
	void UpdateSlot(int index, const SchoolMarkData& mark, bool isSelected, std::function<void(int)> callBack);

private:
	void OnClick_Slot() { Notify(_callBack, _index); }

	UISchoolMarkListSlot* kMarkSlot = nullptr;
	Object* kSelSpr = nullptr;
	int _index = 0;
	std::function<void(int)> _callBack;
};

/// Template: Slot/School/MarkCustomListSlot.
class UISchoolMarkCustomListSlot : public FSlot
{
	FIELDS(UISchoolMarkCustomListSlot, kMainTex, kSelectObj)
	OPERATIONS(UISchoolMarkCustomListSlot, OnClick_Slot)

public:
	void UpdateSlot(const SchoolEmblemRow& row, bool isSelected, std::function<void(const SchoolEmblemRow&)> callBack);

private:
	void OnClick_Slot() { Notify(_callBack, *_tableData); }

	Picture* kMainTex = nullptr;
	Object* kSelectObj = nullptr;
	const SchoolEmblemRow* _tableData = nullptr;
	std::function<void(const SchoolEmblemRow&)> _callBack;
};
