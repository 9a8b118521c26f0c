/// The emblem editor: picks a picture and drags, rotates and scales it within the emblem's mask.
///
/// One finger or the left button drags. Two fingers pinch and twist; a mouse scales with the wheel, and rotates with the right
/// button or with Shift and the wheel.
#pragma once

#include "engine/device/Input.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/school/emblem/EmblemSlots.h"

class UISchoolMarkCustomPopup : public FComponent
{
	FIELDS(UISchoolMarkCustomPopup, kSchoolMarkSlot, kMainTex, kBlockTex, kBottomTab, kBGFList, kCharFList, kEmptyObj)
	OPERATIONS(UISchoolMarkCustomPopup, OnClick_Save)

public:
	/// Edits a copy, which only Save hands back.
	void SetData(const SchoolMarkData& mark, std::function<void(const SchoolMarkData&)> saved);

	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;
	void OnFrame() override;
	void OnDeactivated() override;

private:
	bool OnMainTab(int index, SelectEvent cause);
	void ChangeMarkID(int id);
	void OnClick_Save();

	void ReadOneFinger(const Touch& touch);
	void ReadTwoFingers(const Touch& first, const Touch& second);
	void ReadMouse(const Input& input);
	bool IsOnView(const Vec2& pixel) const;
	Vec2 ToView(const Vec2& pixel) const;
	/// Clockwise, in radians.
	void Rotate(float angle);
	void Scale(float step);
	/// Writes the placement into the emblem, and shows both.
	void SetCustomMarkDataPos();

	UISchoolMarkListSlot* kSchoolMarkSlot = nullptr;
	Picture* kMainTex = nullptr;
	Picture* kBlockTex = nullptr; // darkens all but the mask's shape, and takes the touches
	FTab* kBottomTab = nullptr;
	FList *kBGFList = nullptr, *kCharFList = nullptr;
	Object* kEmptyObj = nullptr;

	SchoolMarkData _customMarkData;
	std::function<void(const SchoolMarkData&)> _callBack;
	eEmblemGroup _selTab = eEmblemGroup::BackGround;
	std::vector<const SchoolEmblemRow*> _selTableList;
	bool _isRefreshScroll = false;
	Vec2 _maskSize{ 0 };
	Vec2 _center{ 0 };
	bool _bMoveTexture = false; // the gesture began on the editing area
	bool _isTurning = false;    // with the right button
	Vec2 _posVec{ 0 };          // of the dragging finger, in pixels
	Vec2 _span{ 0 };            // from the first finger to the second
};
