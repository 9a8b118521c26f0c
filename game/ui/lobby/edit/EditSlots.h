/// The rows of the lobby edit popup: themes, characters, the numbers over their heads, and their idles.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/screens/FSlot.h"
#include "schema/AnimationEnums.h"

#include <functional>

struct LobbyThemeRow;
struct UnitRow;

class UILobbyThemaListSlot : public FSlot
{
	FIELDS(UILobbyThemaListSlot, kBGTex, kNameLabel, kUnitCountLabel, kLockObj, kSelectObj, kGyroSpr)
	OPERATIONS(UILobbyThemaListSlot, OnClick_Slot)

public:
	/// `chosen` is not called for the theme in use, nor for a locked one, which says what unlocks it.
	void UpdateSlot(const LobbyThemeRow& row, bool isInUse, std::function<void()> chosen);

private:
	void OnClick_Slot();

	Picture* kBGTex = nullptr;
	Label* kNameLabel = nullptr;
	Label* kUnitCountLabel = nullptr;
	Object* kLockObj = nullptr;
	Object* kSelectObj = nullptr;
	Object* kGyroSpr = nullptr;
	const LobbyThemeRow* _tableData = nullptr;
	std::function<void()> _callBack;
};

/// Base of the rows that only tell their owner of a tap.
class UIChoiceSlot : public FSlot
{
	COMPONENT(UIChoiceSlot)
	OPERATIONS(UIChoiceSlot, OnClick_Slot)

public:
	void OnClick_Slot();

protected:
	std::function<void()> _callBack;
};

class UILobbyThemaCharSlot : public UIChoiceSlot
{
	FIELDS(UILobbyThemaCharSlot, kUnitTex, kNumberObj, kNumberLabel, kSelSpr)

public:
	/// A null row is an empty position. Hides the number and the selection.
	void UpdateSlot(const UnitRow* row, std::function<void()> chosen);
	void SetNumber(bool isActive, int num);
	void SetSelectSpr(bool isSelected) { kSelSpr->SetActive(isSelected); }

private:
	Picture* kUnitTex = nullptr;
	Object* kNumberObj = nullptr;
	Label* kNumberLabel = nullptr;
	Object* kSelSpr = nullptr;
};

/// A position's number, which floats `deltaY` above its place in the 3D theme.
class UILobbyEditCharNumSlot : public UIChoiceSlot
{
	FIELDS(UILobbyEditCharNumSlot, kNumLabel)

public:
	void UpdateSlot(int index, bool isSelect, Object& anchor, float deltaY, std::function<void()> chosen);

protected:
	/// The parallax moves the camera.
	void OnLateFrame() override;

private:
	Label* kNumLabel = nullptr;
	Ref<Object> _anchor;
	float _deltaY = 0;
};

class UILobbyEditAnimSlot : public UIChoiceSlot
{
	FIELDS(UILobbyEditAnimSlot, kAnimSpr, kAnimLabel)

public:
	void UpdateSlot(eAnimation animName, bool isSelect, std::function<void()> chosen);

private:
	Sprite* kAnimSpr = nullptr;
	Label* kAnimLabel = nullptr;
};
