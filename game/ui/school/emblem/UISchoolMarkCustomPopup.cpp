/*
 * Edits a working copy of an emblem: which picture it carries and how that picture lies behind the
 * mask. OnFrame turns touches, wheel and right button into changes of _center, CustomRot or
 * CustomScale, which end in SetCustomMarkDataPos to be limited, written into the copy and shown.
 * Picking a row goes through ChangeMarkID, which resets the placement first. SetData supplies the
 * copy that InitComponent starts from, and saving hands it to the callback.
 */
#include "game/ui/school/emblem/UISchoolMarkCustomPopup.h"

#include "engine/widget/UIEvents.h"
#include "game/characters/stage/DragScale.h"
#include "game/rules/Pictures.h"
#include "game/screens/Screen.h"
#include "game/ui/common/widgets/Fill.h"

#include <numbers>

static constexpr float kFullTurn = 2 * std::numbers::pi_v<float>;
static constexpr float kMinScale = 0.25f, kMaxScale = 4;
// A notch of the wheel turns by 360 / 36 = 10 degrees, or changes the scale by 0.1.
static constexpr float kScalePerPixel = 0.002f, kScalePerNotch = 0.1f, kTurnPerNotch = kFullTurn / 36;
// Smaller movements count as jitter: a tenth of a pixel, and 360 / 3600 = a tenth of a degree.
static constexpr float kLeastMove = 0.1f, kLeastTurn = kFullTurn / 3600;

// The cross product is positive for a counterclockwise turn where y points up, hence the minus.
// From (1, 0) to (0, -1) gives atan2(-1, 0) = -pi/2, returned as +pi/2.
static float ClockwiseAngle(const Vec2& from, const Vec2& to)
{
	return -std::atan2(from.x * to.y - from.y * to.x, glm::dot(from, to));
}

void UISchoolMarkCustomPopup::SetData(const SchoolMarkData& mark, std::function<void(const SchoolMarkData&)> saved)
{
	_customMarkData = mark;
	_callBack = std::move(saved);
}

void UISchoolMarkCustomPopup::OnAwake()
{
	kBottomTab->EventCallBack = [this](int index, SelectEvent cause) { return OnMainTab(index, cause); };
	// Both lists read the one _selTableList, which OnMainTab refills, so just the list of the
	// current tab may be shown.
	for (FList* list : { kBGFList, kCharFList })
		list->Connect([this] { return _selTableList.size(); },
			[this](UISchoolMarkCustomListSlot& row, int index) {
				const SchoolEmblemRow& picture = *_selTableList[static_cast<size_t>(index)];
				row.UpdateSlot(picture, picture.TableID == _customMarkData.CustomImageID, [this](const SchoolEmblemRow& chosen) {
					ChangeMarkID(chosen.TableID);
					Renewal();
				});
			});
}

void UISchoolMarkCustomPopup::InitComponent()
{
	const TexturePtr mask = LoadTexture(GetMaskingTexture(kEmblemMask));
	_maskSize = mask ? mask->Size() : Vec2(0);
	ShowTexture(kMainTex, "");
	// The texture doubles as the sign that a picture is chosen, which Renewal,
	// SetCustomMarkDataPos and OnFrame test, so one left from an earlier opening has to go.
	kMainTex->SetTexture(nullptr);
	const SchoolEmblemRow* picture = FindEmblem(GameInfo::Instance(), _customMarkData.CustomImageID);
	if (picture)
		ChangeMarkID(picture->TableID);
	// The condition serves as the tab index: 1 for a character, 0 for a background or when no
	// picture was found.
	kBottomTab->SetTab(picture && picture->GroupID == static_cast<int>(eEmblemGroup::Character), SelectEvent::Enable);
	GetWorld().Get<Input>().SetMultiTouch(true);
	_isRefreshScroll = true;
}

/// Not in CloseUI: a notice may close the editor without it.
void UISchoolMarkCustomPopup::OnDeactivated() { GetWorld().Get<Input>().SetMultiTouch(false); }

// A click redraws at once. Any other cause just sets the tab and its rows, and leaves the drawing
// to a later Renewal.
bool UISchoolMarkCustomPopup::OnMainTab(int index, SelectEvent cause)
{
	const eEmblemGroup tab = index == 0 ? eEmblemGroup::BackGround : eEmblemGroup::Character;
	if (cause == SelectEvent::Click && tab == _selTab)
		return false;
	_selTab = tab;
	_selTableList = GetEmblems(GameInfo::Instance(), tab);
	if (cause == SelectEvent::Click)
	{
		_isRefreshScroll = true;
		Renewal();
	}
	return true;
}

void UISchoolMarkCustomPopup::Renewal()
{
	kSchoolMarkSlot->UpdateSlot(_customMarkData);
	kEmptyObj->SetActive(!kMainTex->GetTexture());
	FList* shown = _selTab == eEmblemGroup::Character ? kCharFList : kBGFList;
	for (FList* list : { kBGFList, kCharFList })
		SetActive(list, list == shown);
	// The flag works once: after a tab change the list is refreshed in full, while after a pick it
	// keeps its scroll position.
	if (std::exchange(_isRefreshScroll, false))
		shown->RefreshAllItem();
	else
		shown->RefreshNotMoveAllItem();
}

// `id` must belong to an existing row, because the result of FindEmblem is used unchecked; the
// callers pass ids taken from rows. The picture's size has to be taken before
// SetCustomMarkDataPos, which limits the placement by it.
void UISchoolMarkCustomPopup::ChangeMarkID(int id)
{
	_customMarkData.CustomImageID = id;
	_customMarkData.CustomRot = 0;
	_customMarkData.CustomScale = 1;
	_center = Vec2(0);
	ShowTexture(kMainTex, FindEmblem(GameInfo::Instance(), id)->Icon);
	kMainTex->TakePictureSize();
	SetCustomMarkDataPos();
}

void UISchoolMarkCustomPopup::SetCustomMarkDataPos()
{
	if (!kMainTex->GetTexture())
		return;
	// Half the scaled picture plus half the mask is the distance at which their edges just touch,
	// so the picture can't be lost out of reach. A picture 200 wide at scale 0.5 and a mask 300
	// wide allow (100 + 300) / 2 = 200 to either side. Rotation is not taken into account.
	const Vec2 reach = (_customMarkData.CustomScale * kMainTex->Size() + _maskSize) * 0.5f;
	_center = glm::clamp(_center, -reach, reach);
	SetEmblemCenter(_customMarkData, _center, kMainTex->Size(), _maskSize);
	// CustomRot runs clockwise and the pose's angle counterclockwise, so the sign flips.
	kMainTex->Owner().SetLocalPose(
		{ _center, 0 }, FromEuler({ 0, 0, -ToDegrees(_customMarkData.CustomRot) }), { Vec2(_customMarkData.CustomScale), 1 });
	kSchoolMarkSlot->UpdateSlot(_customMarkData);
}

void UISchoolMarkCustomPopup::OnClick_Save()
{
	Notify(_callBack, _customMarkData);
	CloseUI();
}

// Gestures ------------------------------------------------------------------------------------------------------------

bool UISchoolMarkCustomPopup::IsOnView(const Vec2& pixel) const
{
	return GetWorld().Get<UIEvents>().ObjectAt(pixel) == &kBlockTex->Owner();
}

// Gestures arrive in screen pixels, while _center is in the view's own units.
Vec2 UISchoolMarkCustomPopup::ToView(const Vec2& pixel) const
{
	return GetWorld().Get<UIEvents>().PointOn(kBlockTex->Owner(), pixel);
}

void UISchoolMarkCustomPopup::Rotate(float angle)
{
	float& rotation = _customMarkData.CustomRot;
	// fmod keeps the sign of its first operand, so a negative rest gets a full turn added: 0.1 -
	// 0.3 = -0.2 becomes about 6.08.
	rotation = std::fmod(rotation + angle, kFullTurn);
	if (rotation < 0)
		rotation += kFullTurn;
	SetCustomMarkDataPos();
}

void UISchoolMarkCustomPopup::Scale(float step)
{
	_customMarkData.CustomScale = std::clamp(_customMarkData.CustomScale + step, kMinScale, kMaxScale);
	SetCustomMarkDataPos();
}

void UISchoolMarkCustomPopup::OnFrame()
{
	if (!kMainTex->GetTexture())
		return;
	const Input& input = GetWorld().Get<Input>();
	const Touch *first = nullptr, *second = nullptr;
	// Takes the first two touches whose id is not negative, and ignores further ones.
	for (const Touch& touch : input.Touches())
		if (touch.id >= 0 && !second)
			(first ? second : first) = &touch;
	if (second)
		ReadTwoFingers(*first, *second);
	else if (first)
		ReadOneFinger(*first);
	else
		_bMoveTexture = false;
	ReadMouse(input);
}

void UISchoolMarkCustomPopup::ReadOneFinger(const Touch& touch)
{
	if (touch.phase == eTouchPhase::Began)
	{
		_bMoveTexture = IsOnView(touch.position);
		_posVec = touch.position;
	}
	// _posVec stays put while the move is too small, so a slow drag adds up until it passes the
	// threshold.
	const Vec2 moved = glm::abs(touch.position - _posVec);
	if (!_bMoveTexture || touch.phase != eTouchPhase::Moved || std::max(moved.x, moved.y) <= kLeastMove)
		return;
	_center += ToView(touch.position) - ToView(_posVec); // so that the picture stays under the finger at any resolution
	_posVec = touch.position;
	SetCustomMarkDataPos();
}

void UISchoolMarkCustomPopup::ReadTwoFingers(const Touch& first, const Touch& second)
{
	const auto either = [&](eTouchPhase phase) { return first.phase == phase || second.phase == phase; };
	const Vec2 span = second.position - first.position;
	if (either(eTouchPhase::Began))
	{
		_bMoveTexture = IsOnView(first.position) || IsOnView(second.position);
		_span = span;
	}
	else if (either(eTouchPhase::Moved))
	{
		if (const float angle = ClockwiseAngle(_span, span); _bMoveTexture && std::abs(angle) > kLeastTurn)
			Rotate(angle);
		if (_span != Vec2(0))
			Scale((glm::length(span) - glm::length(_span)) * DragScale(GetWorld()) * kScalePerPixel);
		_span = span;
	}
	// Without this, the first move with one finger left would jump by the distance between the two
	// fingers.
	_posVec = (first.IsDown() ? first : second).position; // where the finger that stays drags on from
}

void UISchoolMarkCustomPopup::ReadMouse(const Input& input)
{
	// Some systems turn the wheel sideways while Shift is held.
	if (const float notches = input.Wheel().y + input.Wheel().x; notches != 0 && IsOnView(input.PointerPosition()))
		input.IsDown(eKey::Shift) ? Rotate(notches * kTurnPerNotch) : Scale(notches * kScalePerNotch);

	// Turns about the picture's middle: the angle lies between the pointer's previous and present
	// position, both seen from _center.
	const Touch* button = input.FindTouch(Input::kRightButton);
	if (button && button->phase == eTouchPhase::Began)
		_isTurning = IsOnView(button->position);
	else if (button && button->phase == eTouchPhase::Moved && _isTurning)
		Rotate(ClockwiseAngle(ToView(button->position - button->delta) - _center, ToView(button->position) - _center));
}
