/*
 * Shows one step of the tutorial from its table row: a mask with a hole over the target, the area
 * that takes the tap, the guide and her text. Show sets everything up; OnLateFrame then repeats
 * ShowMask, so that hole, frame and touch area follow the target. A tap ends the step in
 * OnClick_Hide, which calls back whoever asked for it. The target is either a unit in battle,
 * found through BattleTargets, or a widget found by its path in an open screen.
 */
#include "game/screens/UITutorialUnit.h"

#include "engine/animation/AnimationController.h"
#include "engine/core/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/widget/UIEvents.h"
#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/base/UISounds.h"
#include "game/screens/FManager.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"

#include <algorithm>

using enum eTutorialMaskType;

static constexpr double kSecondsToLook = 0.5; // a tap that was meant for what was there before must not end the step

static constexpr float kDark = 0.72f;  // nothing but what is in the hole can be tapped
static constexpr float kShade = 0.32f; // everything can

static constexpr float kAboveActions = 118; // in a battle the guide stands above its buttons
static constexpr float kMargin = 48;        // of the text's box, above and below together

struct Shape
{
	eTutorialMaskType type;
	const char* hole;
	const char* frame;
};
static constexpr Shape kShapes[] = {
	{ Circle, "circle", "btnCircle" },
	{ Square, "square", "btnSquare" },
	{ Hexa, "hexagon", "btnHexagon" },
	{ Dia, "rhombus", "btnRhombus" },
	{ Parallelogram, "parallelogram", "btnParallelogram" },
	{ Parallelogram_s, "parallelogram_s", "btnParallelogram_s" },
	{ Rectangle, "rectangle", "btnRectangle" },
};

// One function for all instances, empty until somebody sets it. Without it a step that aims at a
// unit has no hole.
std::function<std::optional<Vec3>(int, const std::string&)>& UITutorialUnit::BattleTargets()
{
	static std::function<std::optional<Vec3>(int, const std::string&)> find;
	return find;
}

// ShowHole takes its picture from here by mask type, so this has to be done before a step with a
// hole is shown.
Task UITutorialUnit::Init()
{
	for (const Shape& shape : kShapes)
		_holes[shape.type] = co_await ResourceMgr::Instance().LoadAssetAsync<Texture>(
			std::string("UI/UITexture/TutorialMasking/TutorialMasking_") + shape.hole + ".png", eResourceLoadType::Any);
}

void UITutorialUnit::Show(const TutorialRow& row, std::function<void()> callBack)
{
	// Only the address is kept and it is read each frame, so the row must outlive the step.
	_tableData = &row;
	_callBack = std::move(callBack);
	_shownAt = GetWorld().RealTime();
	SetActive(true); // first, so that it has its size
	ShowMask();
	// Puts the guide back at the row's place, even if ShowMask has just moved her aside. The next
	// OnLateFrame moves her again.
	ShowGuide();
	ShowText();
}

void UITutorialUnit::ShowMask()
{
	const auto type = _tableData->Mask;
	const Shape* shape = std::ranges::find(kShapes, type, &Shape::type);
	// A tap anywhere goes on, so the hole merely points at something and the rest stays easier to
	// see.
	const bool onlyPoints = shape != std::end(kShapes) && _tableData->TouchType == eTutorialTouchType::BG_Click;
	kMask->Owner().SetActive(type != None);
	kMask->SetAlpha(onlyPoints ? kShade : kDark);
	const std::optional<Vec2> pixel = shape != std::end(kShapes) ? FindTarget() : std::nullopt;
	const Vec2 screen = GetWorld().Get<Renderer>().ScreenSize();
	// A target outside the screen counts as none: a hole there couldn't be seen or tapped.
	const bool hasHole = pixel && pixel->x > 0 && pixel->y > 0 && pixel->x < screen.x && pixel->y < screen.y;
	kTouchEffect->Owner().SetActive(hasHole);
	if (hasHole)
	{
		kTouchEffect->SetSprite(shape->frame);
		kTouchEffect->SetSize(_tableData->MaskWidth, _tableData->MaskHeight);
		ShowHole(GetWorld().Get<UIEvents>().PointOn(Owner(), *pixel));
	}
	else
		kMask->SetMask(nullptr);
	// Last, as it reads from the frame whether there is a hole, and where.
	ShowTouchArea();
}

// Depth first, in the order of the children. It doesn't look inside an object that matches, nor
// inside one that is switched off.
static void CollectActive(const Object& parent, std::string_view name, std::vector<const Object*>& found)
{
	for (const Object* child : parent.Children())
		if (child->IsActiveSelf() && child->Name() == name)
			found.push_back(child);
		else if (child->IsActiveSelf())
			CollectActive(*child, name, found);
}

/// "kStageFList/0/kStartBtn" may skip objects in between, and "kModeBtnList[2]" is the third active one of that name.
static const Object* FindActive(const Object& root, std::string_view path)
{
	const size_t slash = path.find('/');
	std::string_view name = path.substr(0, slash);
	int index = 0;
	if (const size_t bracket = name.find('['); bracket != name.npos && name.ends_with(']'))
	{
		TryParseInt(name.substr(bracket + 1, name.size() - bracket - 2), index);
		name = name.substr(0, bracket);
	}
	std::vector<const Object*> found;
	CollectActive(root, name, found);
	// Starts at the index and goes on to later matches when the rest of the path isn't found below
	// one. For \"kModeBtnList[2]/kBtn\" the fourth list is tried if the third has no active kBtn.
	for (size_t i = static_cast<size_t>(index); i < found.size(); i++)
		if (const Object* target = slash == path.npos ? found[i] : FindActive(*found[i], path.substr(slash + 1)))
			return target;
	return nullptr;
}

const Object* UITutorialUnit::FindPart(const TutorialRow& row)
{
	const FManager* manager = FManager::Find();
	const FComponent* screen = manager ? manager->GetActiveUI(row.Prep) : nullptr;
	return screen ? FindActive(screen->Owner(), row.PrepObject) : nullptr;
}

std::optional<Vec2> UITutorialUnit::FindTarget() const
{
	// A unit takes precedence over PrepObject. If it can't be found there is no hole, and no
	// widget is tried instead.
	if (_tableData->TargetUnitID > 0)
	{
		const Camera* eye = Camera::FindMain(GetWorld());
		const auto bone = BattleTargets() && eye ? BattleTargets()(_tableData->TargetUnitID, std::string(_tableData->TargetPivot))
												 : std::nullopt;
		if (!bone)
			return {};
		return Vec2(eye->WorldToScreen(*bone + Vec3(0, 0.3f, 0)));
	}
	const Object* target = FindPart(*_tableData);
	const Widget* widget = target ? target->FindInTree<Widget>() : nullptr;
	if (!widget)
		return {};
	return GetWorld().Get<UIEvents>().PixelsOf(*widget).Center();
}

void UITutorialUnit::ShowHole(const Vec2& place)
{
	const Vec2 size(_tableData->MaskWidth, _tableData->MaskHeight);
	kMask->SetMask(_holes[_tableData->Mask], size, place);
	kTouchEffect->Owner().SetLocalPosition({ place, 0 });
	kTouchEffect->Owner().SetActive(true);
	MakeRoom(place);
}

/// What is pointed out may lie elsewhere each day: the guide changes sides rather than stand on it.
void UITutorialUnit::MakeRoom(const Vec2& place) const
{
	constexpr float kHalfGuide = 70, kTall = 500;
	const float halfWidth = static_cast<float>(_tableData->MaskWidth) / 2,
				halfHeight = static_cast<float>(_tableData->MaskHeight) / 2;
	// Her place is taken as the bottom of a figure 500 high and 140 wide.
	const Vec3 at = kCharObj->Owner().LocalPosition();
	const bool isAsHigh = place.y + halfHeight > at.y && place.y - halfHeight < at.y + kTall;
	// With a mask 200 wide at x = -250 and the guide at -300, the distance 50 is below 70 + 100,
	// so she stands on it. At 300 the distance is 550 and she moves there. If both sides are
	// covered she stays.
	const auto covers = [&](float x) { return isAsHigh && std::abs(x - place.x) < kHalfGuide + halfWidth; };
	if (covers(at.x) && !covers(-at.x))
		kCharObj->Owner().SetLocalPosition({ -at.x, at.y, at.z });
}

/// Only the hole, or all of the screen. Without a hole the player must still get on.
void UITutorialUnit::ShowTouchArea()
{
	const auto type = _tableData->TouchType;
	// ShowMask has switched the frame on or off just before. A step that wants its hole tapped but
	// has none falls back to the whole screen.
	const bool isHole = type == eTutorialTouchType::Mask_Click && kTouchEffect->Owner().IsActiveSelf();
	kTouchArea->Owner().SetActive(type != eTutorialTouchType::None);
	kTapToNextObj->SetActive(type != eTutorialTouchType::None && !isHole);
	kTouchArea->Owner().SetLocalPosition(isHole ? kTouchEffect->Owner().LocalPosition() : Vec3(0));
	kTouchArea->SetSize(isHole ? _tableData->MaskWidth : 4000, isHole ? _tableData->MaskHeight : 4000);
}

void UITutorialUnit::ShowGuide()
{
	// Asked before she is switched on: a guide who was hidden starts her animation directly, one
	// already in sight blends into it.
	const bool isNew = !kCharObj->Owner().IsActiveSelf();
	kCharObj->Owner().SetActive(_tableData->CharShow);
	if (!_tableData->CharShow)
		return;
	const FManager* manager = FManager::Find();
	const FComponent* top = manager ? manager->GetLastActiveUI() : nullptr;
	const bool isInBattle = top && top->Screen() == eScreen::DravixPlayPopup;
	// Her height from the layout, kept the first time. Taken anew at each step, it would already
	// hold the 118 added in battle, and she would climb.
	_ground = _ground.value_or(kCharObj->Owner().LocalPosition());
	kCharObj->Owner().SetLocalPosition({ _tableData->CharPosX, _ground->y + (isInBattle ? kAboveActions : 0), _ground->z });
	AnimationController* guide = kCharObj->Controller();
	const std::string_view state = _tableData->CharAni;
	// A state that is already playing isn't started again, so she moves on smoothly from step to
	// step.
	if (guide && isNew)
		guide->Play(state);
	else if (guide && guide->Current().name != state)
		guide->CrossFadeInSeconds(state, 0.2f);
}

void UITutorialUnit::ShowText()
{
	const std::string_view key = _tableData->Desc;
	kMessageBoxObj->Owner().SetActive(!key.empty());
	kMessageBoxObj->Owner().SetLocalPosition({ _tableData->DescPosX, _tableData->DescPosY, 0 });
	const Application& app = Application::Instance();
	const GameConfig& config = GameInfo::Instance().GameConfig;
	const auto& units = app.IsReview ? config.Tutorial_Review_Unit_TableIDList : config.Tutorial_Unit_TableIDList;
	kDescLabel->SetText(FLocalizeString::Instance().GetText_Tutorial(key, app.SceneType, units));
	// Keeps a number from the table within the alignments that exist: -1 becomes 0, and one too
	// large becomes Justified.
	kDescLabel->SetAlign(static_cast<eTextAlign>(std::clamp(_tableData->DescPivot, 0, static_cast<int>(eTextAlign::Justified))));
	// After the text is set, since the label's height depends on it.
	kMessageBoxObj->SetHeight(kDescLabel->Height() + kMargin);
}

/// Enemies move, and so does what is in a list. A target may also come late, or go.
void UITutorialUnit::OnLateFrame()
{
	if (_tableData)
		ShowMask();
}

bool UITutorialUnit::IsOnText(const Vec2& pixel) const
{
	return GetWorld().Get<UIEvents>().PixelsOf(*kMessageBoxObj).Contains(pixel);
}

void UITutorialUnit::OnClick_Hide()
{
	// The tap is dropped, not kept for later: the player has to tap again.
	if (GetWorld().RealTime() - _shownAt < kSecondsToLook)
		return;
	// Before the callback, which may call Show for the next step; done afterwards, this would hide
	// that step.
	SetActive(false);
	UISounds::Instance().PlayUISnd(_tableData->PlaySoundID);
	// Emptied before the call, so that a callback set by a new Show isn't lost and the old one
	// can't run twice.
	if (const auto callBack = std::exchange(_callBack, nullptr))
		callBack();
}
