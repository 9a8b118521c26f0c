/*
 * Keeps the overlays below one root object that survives scene changes, and forwards calls to
 * them. OnCreated builds the root from its template; Init_LoadUI adds six overlays from templates
 * of their own, and DeleteAll_LoadUI takes those six away again. No pointers to overlays are
 * stored here: the calls look theirs up below _root through Unit, so an overlay may come and go
 * between two calls. While it is not there, a call does nothing, a callback handed over does not
 * run, and a length comes back as 0.
 */
#include "game/screens/CommonUIManager.h"

#include "engine/core/Text.h"
#include "engine/widget/UIEvents.h"
#include "game/screens/FSound.h"
#include "game/screens/PortalEffect.h"
#include "game/screens/UIAssets.h"
#include "game/screens/UITutorialUnit.h"
#include "game/screens/Widgets.h"
#include "game/services/ResourceMgr.h"

using enum eResourceLoadType;

void CommonUIManager::OnCreated()
{
	MonoSingleton::OnCreated();
	// A second manager has to stop here, before it adds another camera and another click listener,
	// which would play each click sound twice.
	if (IsDuplicate())
		return;
	KeepAcrossScenes();
	MakeCamera();
	GetWorld().Get<UIEvents>().onClicked.Add(*this, [](const Object& clicked) { FSound::PlayClickOn(clicked); });
	const auto root = ResourceMgr::Instance().LoadResourceFromCache<Template>("Title/CommonUIRoot");
	// Unit finds nothing without a root, so no block, waiting sign or message could be shown, not
	// even one about the failure. Hence the throw instead of going on.
	if (!root)
		throw std::runtime_error("The template 'Title/CommonUIRoot' is missing: the game's files are incomplete.");
	_root = &root->Build(GetWorld(), &Owner());
}

/// Draws after all cameras of all scenes.
void CommonUIManager::MakeCamera()
{
	Object& eye = Owner().AddChild("Overlay Camera");
	// Looking from z -10 with a far clip of 20, the camera reaches z 10, so overlays near 0 lie in
	// the middle of its range.
	eye.SetLocalPosition({ 0, 0, -10 });
	_camera = &eye.Add<Camera>();
	_camera->isOrthographic = true;
	_camera->orthographicSize = 1;
	_camera->farClip = 20;
	_camera->cullingMask = MaskOf(eLayer::Overlay);
	// Clears the depth but keeps the colours: the scene stays visible around the overlays, and
	// nothing in it can hide them by being nearer.
	_camera->clearMode = eClearMode::Depth;
	_camera->order = 1000;
}

// Waiting ------------------------------------------------------------------------------------------------------------

void CommonUIManager::ShowNetworkWait()
{
	if (auto* unit = Unit<UIWaitUnit>())
		unit->Show();
}

void CommonUIManager::HideNetworkWait()
{
	if (auto* unit = Unit<UIWaitUnit>())
		unit->Hide();
}

void CommonUIManager::ShowBlock(eBlockType type)
{
	if (auto* unit = Unit<UIBlockUnit>())
		unit->Show(type);
}

void CommonUIManager::HideBlock()
{
	if (auto* unit = Unit<UIBlockUnit>())
		unit->Hide();
}

void CommonUIManager::SetLockHideBlock(bool isLock)
{
	if (auto* unit = Unit<UIBlockUnit>())
		unit->SetHideLock(isLock);
}

// The caller has to keep the result, as the block lasts no longer than the last copy of it. Null
// means that there is no block unit, and then nothing is blocked.
std::shared_ptr<void> CommonUIManager::HoldBlock(eBlockType type)
{
	auto* unit = Unit<UIBlockUnit>();
	return unit ? unit->Hold(type) : nullptr;
}

bool CommonUIManager::IsBlocked() const
{
	const auto* unit = Unit<UIBlockUnit>();
	return unit && unit->Owner().IsActiveSelf();
}

// Messages -----------------------------------------------------------------------------------------------------------

void CommonUIManager::ShowNotify(const std::string& text)
{
	if (auto* unit = Unit<UINotifyUnit>())
		unit->Show(text);
}

void CommonUIManager::ShowSystemToast(const std::string& text)
{
	if (auto* unit = Unit<UISystemMessageToastUnit>())
		unit->Show(text);
}

void CommonUIManager::ShowErrorMessage(const std::string& text)
{
	// The first error stays until it is closed. Others that come meanwhile are dropped, not
	// queued, so a row of failures with one cause does not replace the text being read.
	if (auto* unit = Unit<UIErrorMessageUnit>(); unit && !unit->Owner().IsActiveSelf())
		unit->Show(text);
}

void CommonUIManager::ShowSystemConfirm(const std::string& mainText, Callback callBackYes)
{
	if (auto* unit = Unit<UISystemMessageUnit>())
		unit->ShowConfirm(Text("NoticeTitle"), mainText, Text("Confirm"), std::move(callBackYes));
}

void CommonUIManager::ShowTitleSystemConfirm(const std::string& mainText, Callback callBackYes)
{
	// Fixed words instead of the keys that ShowSystemConfirm looks up, so this works while Text
	// has nothing to give.
	if (auto* unit = Unit<UISystemMessageUnit>())
		unit->ShowConfirm("Notice", mainText, "Confirm", std::move(callBackYes));
}

void CommonUIManager::ShowSystemQuit(const std::string& mainText)
{
	// Capturing `this` is fine here: the message unit that holds the callback lives below this
	// manager's own object.
	if (auto* unit = Unit<UISystemMessageUnit>())
		unit->ShowConfirm(Text("NoticeTitle"), mainText, Text("LobbyPopupMenu_Btn_GoDesktop"), [this] { GetWorld().Quit(); });
}

void CommonUIManager::ShowSystemYesNo(
	const std::string& title, const std::string& mainText, Callback callBackYes, Callback callBackNo)
{
	if (auto* unit = Unit<UISystemMessageUnit>())
		unit->ShowYesNo(title, mainText, Text("Confirm"), Text("Cancel"), std::move(callBackYes), std::move(callBackNo));
}

void CommonUIManager::ShowTitleLaunchingOnly(const std::string& mainText, Callback callBackYes, Callback callBackNo)
{
	// The callbacks follow the order of the buttons: callBackYes belongs to the notices,
	// callBackNo to the download.
	if (auto* unit = Unit<UISystemMessageUnit>())
		unit->ShowYesNo(Text("NoticeTitle"), mainText, Text("Btn_GoToNotices"), Text("Btn_PreDownloadResources"),
			std::move(callBackYes), std::move(callBackNo));
}

// Overlays that are downloaded ---------------------------------------------------------------------------------------

float CommonUIManager::ShowSceneChange(eBattleType battleType)
{
	auto* unit = Unit<UISceneChangeUnit>();
	return unit ? unit->Show(battleType) : 0;
}

void CommonUIManager::HideSceneChange()
{
	if (auto* unit = Unit<UISceneChangeUnit>())
		unit->Hide();
}

float CommonUIManager::ShowTrans(eTransitionType type)
{
	auto* unit = Unit<UITransitionUnit>();
	// With 0 for a missing unit, a caller that waits for the length goes straight on.
	return unit ? unit->Show(type) : 0;
}

void CommonUIManager::ShowPortalEffect(const UnitRow& unit, bool bNew, Callback callback)
{
	if (auto* banner = Unit<PortalEffect>())
		banner->ShowGachaEffect(unit, bNew, std::move(callback));
}

void CommonUIManager::ShowWeaponEffect(const UnitWeaponRow& weapon, bool bNew, Callback callback)
{
	if (auto* banner = Unit<PortalEffect>())
		banner->ShowWeaponEffect(weapon, bNew, std::move(callback));
}

// The task keeps a reference to the row while it waits, so the row has to outlive it.
Task CommonUIManager::CreateWeapon(const UnitWeaponRow& weapon)
{
	if (auto* banner = Unit<PortalEffect>())
		co_await banner->CreateWeapon(weapon);
}

void CommonUIManager::HidePortalEffect()
{
	if (auto* banner = Unit<PortalEffect>())
		banner->Hide();
}

void CommonUIManager::ShowHoldUnit(Object& target, Callback callback)
{
	if (auto* unit = Unit<UITouchHoldUnit>())
		unit->Play(target, std::move(callback));
}

void CommonUIManager::StopHoldUnit()
{
	if (auto* unit = Unit<UITouchHoldUnit>())
		unit->Stop();
}

void CommonUIManager::ShowDirectorCommonUI(eDirectorButtonType type)
{
	if (auto* unit = Unit<UIDirectorCommonUnit>())
		unit->Show(type);
}

void CommonUIManager::HideDirectorCommonUI()
{
	if (auto* unit = Unit<UIDirectorCommonUnit>())
		unit->SetActive(false);
}

void CommonUIManager::ShowCaption(const std::string& captionKey)
{
	if (auto* unit = Unit<UIDirectorCommonUnit>())
		unit->ShowCaption(captionKey);
}

void CommonUIManager::HideCaption()
{
	if (auto* unit = Unit<UIDirectorCommonUnit>())
		unit->HideCaption();
}

void CommonUIManager::ShowTutorial(const TutorialRow& row, Callback callback)
{
	if (auto* unit = Unit<UITutorialUnit>())
		unit->Show(row, std::move(callback));
}

bool CommonUIManager::IsOnTutorialText(const Vec2& pixel) const
{
	const auto* unit = Unit<UITutorialUnit>();
	return unit && unit->IsOnText(pixel);
}

// The last part of a template's address: "UITransitionUnit" gives "TransitionUnit". PortalEffect
// has neither the prefix nor the ending, so its name is written out. Renaming an overlay class
// therefore also changes the template that is looked for.
template <class T>
static std::string TemplateNameOf()
{
	if constexpr (std::is_same_v<T, PortalEffect>)
		return "PortalEffectUnit";
	else
		return Replace(ClassInfo::Of<T>().Name(), "UI", "");
}

template <class T>
Task CommonUIManager::CreateCommonUI()
{
	// Calling this again for an overlay that exists costs nothing, so Init_LoadUI can be repeated.
	if (!_root || Unit<T>())
		co_return;
	const std::string address = "UI/Prefab/Unit/" + TemplateNameOf<T>();
	// Asked a second time because the load may take several frames, in which another task can have
	// built the same overlay. Without this there would be two, and Unit would find just the first.
	if (const auto from = co_await LoadUITemplate(address, Any); from && !Unit<T>())
		BuildHidden(*from, address, *_root);
}

template <class T>
Task CommonUIManager::CreateWithPictures()
{
	// Has to be asked here as well: CreateCommonUI would return quietly for an existing overlay,
	// and Init would then run on it again.
	if (Unit<T>())
		co_return;
	co_await CreateCommonUI<T>();
	// Looked up afresh, since the load may have failed and left nothing to initialise.
	if (T* unit = Unit<T>())
		co_await unit->StartTask(unit->Init());
}

Task CommonUIManager::Init_LoadUI()
{
	// Each by itself: one that is broken must not keep the others away, nor the scene from opening. All at once, since the
	// player waits for them.
	const TaskHandle units[] = {
		StartTask(CreateCommonUI<UITransitionUnit>()),
		StartTask(CreateCommonUI<UITouchHoldUnit>()),
		StartTask(CreateCommonUI<PortalEffect>()),
		StartTask(CreateCommonUI<UIDirectorCommonUnit>()),
		StartTask(CreateWithPictures<UISceneChangeUnit>()),
		StartTask(CreateWithPictures<UITutorialUnit>()),
	};
	// All six are running by now, so waiting for them in turn takes as long as the slowest: loads
	// of 1 and 3 seconds take 3, not 4.
	for (const TaskHandle& unit : units)
		co_await unit;
}

void CommonUIManager::DeleteAll_LoadUI()
{
	// Destroyed at once, not at the end of the frame, so that a following Init_LoadUI no longer
	// finds the old ones and builds anew. The list has to match the one in Init_LoadUI: an overlay
	// left out here would survive with its old template.
	const auto drop = [](const FUnit* unit) {
		if (unit)
			unit->Owner().DestroyNow();
	};
	drop(Unit<UITransitionUnit>());
	drop(Unit<UITouchHoldUnit>());
	drop(Unit<UISceneChangeUnit>());
	drop(Unit<PortalEffect>());
	drop(Unit<UIDirectorCommonUnit>());
	drop(Unit<UITutorialUnit>());
}

bool CommonUIManager::IsShowCommonUI() const
{
	// UINotifyUnit and UISystemMessageToastUnit are not in this list, so a notice or toast on show
	// does not count. An overlay that should count has to be added by hand.
	const FUnit* units[] = { Unit<UIWaitUnit>(), Unit<UIBlockUnit>(), Unit<UISystemMessageUnit>(), Unit<UIErrorMessageUnit>(),
		Unit<UITransitionUnit>(), Unit<UITouchHoldUnit>(), Unit<UISceneChangeUnit>(), Unit<PortalEffect>(),
		Unit<UIDirectorCommonUnit>(), Unit<UITutorialUnit>() };
	for (const FUnit* unit : units)
		if (unit && unit->Owner().IsActiveSelf())
			return true;
	return false;
}
