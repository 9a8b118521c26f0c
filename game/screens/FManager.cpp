#include "game/screens/FManager.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "engine/task/Fault.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/UIRoot.h"
#include "game/base/Application.h"
#include "game/rules/UnLock.h"
#include "game/screens/BackKey.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/ScreenOpened.h"
#include "game/screens/UIAssets.h"
#include "game/screens/Widgets.h"
#include "game/state/GameInfo.h"

#include <algorithm>
#include <stdexcept>

/// The longest that a screen may keep the player waiting for what it needs.
static constexpr float kLongestWait = 30;

FManager& FManager::Instance()
{
	if (FManager* manager = Find())
		return *manager;
	throw std::logic_error("The scene '" + World::Current().SceneName() + "' has no manager of screens.");
}

// Life ---------------------------------------------------------------------------------------------------------------

void FManager::OnCreated()
{
	if (!_instance)
		_instance = this;
	if (!kPanelRoot)
		kPanelRoot = &Owner().AddChild("kPanelRoot");
	if (!kPopupRoot)
		kPopupRoot = &Owner().AddChild("kPopupRoot");
	GetWorld().Get<UIKit>().onTextsChanged.Add(*this, [this] { Renewal(); });
}

/// Whoever changes to a scene prepares its manager; only the very first scene has nobody who does.
void FManager::OnSceneStart()
{
	const Application& app = Application::Instance();
	if (app.BeforeSceneType == eSceneType::None && !app.IsLoadingScene() && !_isInit)
		StartTask(Init());
}

void FManager::OnTeardown()
{
	if (_instance == this)
		_instance = nullptr;
}

Task FManager::Init()
{
	_isInit = false;
	UIKitRoot = Owner().FindAbove<UIRoot>();
	UIKitCam = Camera::FindForLayer(GetWorld(), Owner().Layer());

	CommonUIManager& overlays = CommonUIManager::Instance();
	overlays.SetLockHideBlock(false); // a lock belongs to the scene that is gone
	if (Application::Instance().SceneType == eSceneType::Title)
		overlays.DeleteAll_LoadUI();
	else
		co_await overlays.Init_LoadUI();

	for (FComponent* screen : Owner().FindAllInTree<FComponent>(true))
		if (!FindRegistered(screen->Class()))
		{
			screen->Owner().SetActive(false);
			Register(*screen);
		}
	_stack.Clear();
	_isInit = true;
}

// The register -------------------------------------------------------------------------------------------------------

static const ClassInfo* ClassOf(eScreen screen)
{
	const ClassInfo* type = ClassInfo::Find("UI" + EnumText(screen));
	return type && type->IsA(ClassInfo::Of<FComponent>()) ? type : nullptr;
}

/// One that cannot be set up is of no use, and must not keep the others from being there.
bool FManager::Register(FComponent& screen)
{
	try
	{
		screen.CreateUI();
		_screens.emplace_back(screen);
		return true;
	}
	catch (...)
	{
		LogFault("Making the screen", &screen, std::current_exception());
		screen.Owner().DestroyNow();
		return false;
	}
}

FComponent* FManager::FindRegistered(const ClassInfo& type) const
{
	for (const Ref<FComponent>& screen : _screens)
		if (screen && &screen->Class() == &type)
			return screen.Get();
	return nullptr;
}

/// The template of UIGuidePopup is "GuidePopup".
TaskOf<Ref<FComponent>> FManager::Create(const ClassInfo& type)
{
	const std::string address = "UI/Prefab/Popup/" + Replace(type.Name(), "UI", "");
	const auto from = co_await LoadUITemplate(address, Application::Instance().ResType());
	if (!from)
	{
		Log::Error("There is no template '" + address + "' for " + type.Name() + ".");
		co_return nullptr;
	}
	Object& made = BuildHidden(*from, address, *kPopupRoot);
	FComponent* screen = made.Find<FComponent>();
	if (!screen || &screen->Class() != &type)
	{
		made.DestroyNow();
		throw std::runtime_error("The template '" + address + "' has to name the class " + type.Name() + ".");
	}
	if (screen->UIType == eUIType::Panel)
		made.SetParentLocally(kPanelRoot);
	co_return Register(*screen) ? screen : nullptr;
}

// Showing ------------------------------------------------------------------------------------------------------------

/// What is under way while a screen opens. However that ends, touches work again; and a screen that could not be filled
/// closes, rather than stand over the others half finished or unseen.
class FManager::Showing
{
public:
	Showing(FManager& manager, const ClassInfo& type)
		: _manager(manager), _type(type), _block(CommonUIManager::Instance().HoldBlock())
	{
	}
	~Showing()
	{
		if (!_manager)
			return;
		if (_isCreating)
			_manager->_creating.erase(&_type);
		if (screen && isNew)
		{
			_manager->_stack.Drop(*screen);
			screen->Owner().SetActive(false);
		}
	}
	Showing(const Showing&) = delete;
	Showing& operator=(const Showing&) = delete;

	/// False when somebody else is making that screen already.
	bool BeginCreating() { return _isCreating = _manager->_creating.insert(&_type).second; }
	void EndCreating() { _isCreating = _manager->_creating.erase(&_type) == 0; }
	void Unblock() { _block.reset(); }

	Ref<FComponent> screen;
	bool isNew = false; // on the stack, and not yet filled

private:
	Ref<FManager> _manager;
	const ClassInfo& _type;
	std::shared_ptr<void> _block;
	bool _isCreating = false;
};

TaskHandle FManager::ShowUI(const ClassInfo& type, ScreenInit init, bool isAnim)
{
	return StartTask(Show(type, std::move(init), isAnim));
}

TaskHandle FManager::ShowUIWith(eScreen screen, ScreenInit init, bool isAnim)
{
	if (const ClassInfo* type = ClassOf(screen))
		return ShowUI(*type, std::move(init), isAnim);
	Log::Error("There is no screen 'UI" + EnumText(screen) + "'.");
	return {};
}

Task FManager::Show(const ClassInfo& type, ScreenInit init, bool isAnim)
{
	Showing showing(*this, type);
	if (IsBlocked(type))
	{
		CommonUIManager::Instance().HideNetworkWait();
		CommonUIManager::Instance().ShowSystemToast(Text("UnLock_OpenCond_Lock"));
		co_return;
	}
	Ref<FComponent>& screen = showing.screen;
	screen = FindRegistered(type);
	if (!screen)
	{
		if (!showing.BeginCreating())
			co_return;
		screen = co_await Create(type);
		showing.EndCreating();
	}
	if (!screen)
		co_return;

	co_await MakeRoomFor(screen);
	if (!screen)
		co_return;
	if (!_stack.Has(*screen))
	{
		_stack.Push(*screen);
		showing.isNew = true;
	}
	screen->BeginFilling();
	screen->InitData();
	init(*screen);
	if (!co_await Run(screen, screen->WaitShowCheck()) || !_stack.Has(*screen))
		co_return;
	screen->Owner().SetActive(true);
	screen->InitComponent();
	screen->Redraw();
	showing.isNew = false;
	if (screen->kIgnoreShowAnimBlock)
		showing.Unblock();

	// Any of these steps may have closed it again.
	if (!_stack.Has(*screen))
		co_return;
	if (!co_await Run(screen, screen->ShowAnimation(true, isAnim)) && screen)
		screen->ReEnable();
	if (!screen || !_stack.Has(*screen))
		co_return;
	if (screen->UIType == eUIType::Panel)
		_stack.HideBelow(*screen);
	screen->OnOpenAniEnd();
	if (ScreenOpened() && screen && _stack.Has(*screen))
		ScreenOpened()(screen->Screen());
}

std::function<void(eScreen)>& ScreenOpened()
{
	static std::function<void(eScreen)> tell;
	return tell;
}

/// A step runs as a task of its screen, and ends with it. False when it did not come to its end.
TaskOf<bool> FManager::Run(Ref<FComponent> screen, Task step)
{
	const TaskHandle running = screen->StartTask(std::move(step));
	// In two halves: while the whole program stands still, one frame may be longer than the longest wait.
	for (int half = 0; half < 2 && running.IsRunning(); half++)
		co_await First(Until([&running] { return !running.IsRunning(); }), RealSeconds(kLongestWait / 2));
	if (running.IsRunning())
	{
		Log::Error(screen->Class().Name() + " has waited too long for what it needs.");
		running.Stop();
	}
	co_return screen&& running.End() == eTaskEnd::Done;
}

bool FManager::IsBlocked(const ClassInfo& type)
{
	const std::vector<std::string>& blocked = Application::Instance().IgnoreUIList;
	return std::find(blocked.begin(), blocked.end(), type.Name()) != blocked.end();
}

/// A page that is open already keeps its place, and all above it close. A window is closed, to come back on top.
Task FManager::MakeRoomFor(Ref<FComponent> screen)
{
	if (!_stack.Has(*screen))
		co_return;
	if (screen->UIType == eUIType::Popup)
	{
		co_await Hide(screen, false);
		co_return;
	}
	for (const Ref<FComponent>& above : _stack.FromTop())
	{
		if (above == screen)
			break;
		if (above)
			co_await Hide(above, false);
	}
}

// Closing ------------------------------------------------------------------------------------------------------------

TaskHandle FManager::HideUI(FComponent& screen, bool isAnim) { return StartTask(Hide(screen, isAnim)); }

void FManager::HideUI(eScreen screen, bool isAnim)
{
	if (FComponent* open = GetActiveUI(screen))
		HideUI(*open, isAnim);
}

void FManager::HideUI(bool isAnim)
{
	if (FComponent* top = GetLastActiveUI())
		HideUI(*top, isAnim);
}

Task FManager::Hide(Ref<FComponent> screen, bool isAnim)
{
	const std::shared_ptr<void> block = screen->kIgnoreShowAnimBlock ? nullptr : CommonUIManager::Instance().HoldBlock();
	_stack.Drop(*screen);
	if (screen->UIType == eUIType::Panel)
		_stack.ShowFromTop(screen.Get(), true);
	_stack.SpreadDepths();
	co_await Run(screen, screen->ShowAnimation(false, isAnim));
	// It may have been opened again meanwhile.
	if (screen && !_stack.Has(*screen))
		screen->Owner().SetActive(false);
}

void FManager::HideAll(eScreen breakType)
{
	for (const Ref<FComponent>& screen : _stack.FromTop())
	{
		if (!screen)
			continue;
		if (breakType != eScreen::None && screen->Screen() == breakType)
		{
			screen->Owner().SetActive(true);
			screen->ReEnable();
			return;
		}
		_stack.Drop(*screen);
		screen->Owner().SetActive(false);
	}
}

void FManager::ReturnToLobby()
{
	if (Application::Instance().SceneType == eSceneType::Stage)
		GameInfo::Notes().MoveToLobby();
	else
		HideAll(eScreen::MainPopup);
}

// All at once --------------------------------------------------------------------------------------------------------

FComponent* FManager::GetActiveUI(eScreen screen) const
{
	const ClassInfo* type = ClassOf(screen);
	return type ? _stack.Find(*type) : nullptr;
}

FComponent* FManager::GetActiveUI(std::string_view prefName) const
{
	for (const Ref<FComponent>& screen : _screens)
		if (screen && screen->Owner().IsActiveSelf() && screen->Owner().Name() == prefName)
			return screen.Get();
	return nullptr;
}

void FManager::Renewal()
{
	for (const Ref<FComponent>& screen : _stack.FromBottom())
		if (screen)
			screen->MarkStale();
}

/// Once a frame, however many answers have come. A page that another one hides is redrawn when it is seen again. While a scene
/// loads, the account may be gone already.
void FManager::OnLateFrame()
{
	if (!_isInit || Application::Instance().IsLoadingScene())
		return;
	for (const Ref<FComponent>& screen : _stack.FromBottom())
		if (screen && screen->Owner().IsActive() && screen->IsStale())
			screen->Redraw();
}

void FManager::DeactiveAll()
{
	for (const Ref<FComponent>& screen : _stack.FromBottom())
		if (screen)
			screen->Owner().SetActive(false);
}

// The back key -------------------------------------------------------------------------------------------------------

std::vector<std::function<bool()>>& FManager::BackKeyLocks()
{
	static std::vector<std::function<bool()>> locks;
	return locks;
}

bool IsBackKeyLocked()
{
	const auto& locks = FManager::BackKeyLocks();
	return std::ranges::any_of(locks, [](const auto& isLocked) { return isLocked(); }) ||
		CommonUIManager::Instance().IsShowCommonUI();
}

bool IsTutorialStep()
{
	const GameInfo& info = GameInfo::Instance();
	return info.IsLoggedIn() && IsTutorial(info) && Application::Instance().SceneType == eSceneType::Lobby &&
		!FManager::Instance().IsActiveUI(eScreen::StoryPopup);
}

void FManager::OnFrame()
{
	const Input& input = GetWorld().Get<Input>();
	if (!_isInit || !input.WentDown(eKey::Back) || !GetLastActiveUI() || IsTutorialStep())
		return;
	// The key ends the typing first: a form must not close over what was written.
	if (input.WantsText())
		return;
	if (!IsBackKeyLocked())
		OnEscape();
}

void FManager::OnEscape()
{
	if (FComponent* top = GetLastActiveUI(); top && !top->IsPlayAnimtion() && top->IsBackButton())
		top->CloseUI();
}
