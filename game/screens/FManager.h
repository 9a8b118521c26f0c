/// Shows, stacks and closes the screens of one scene. Each scene has one, whose class may add what that scene needs.
///
///     Manager().ShowUI<UITrainerPopup>([unit](UITrainerPopup& popup) { popup.SetData(unit); });
///     Manager().ShowUI(eScreen::MailPopup);
///
/// The second form is for tables and the model, which cannot name a class.
/// The function runs once the screen has been loaded, so it takes copies of what it needs.
/// Nobody has to wait for a screen; whoever does awaits what these functions give. While a screen opens or closes, touches
/// do nothing, and however that ends, they work again afterwards.
#pragma once

#include "game/core/SceneParts.h"
#include "game/screens/ScreenInit.h"
#include "game/screens/ScreenStack.h"

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

class Camera;
class UIRoot;

class FManager : public PreparesScene
{
	FIELDS(FManager, kPanelRoot, kPopupRoot)

public:
	/// Of the scene that is open. Throws when it has none.
	static FManager& Instance();
	static FManager* Find() { return _instance.Get(); }

	// Showing and closing --------------------------------------------------------------------------------------------------

	template <class T>
	TaskHandle ShowUI(bool isAnim = true)
	{
		return ShowUI(ClassInfo::Of<T>(), {}, isAnim);
	}
	/// The function gets the screen before it is seen.
	template <class T, class Init>
	requires std::is_class_v<Init> TaskHandle ShowUI(Init init, bool isAnim = true)
	{
		return ShowUI(ClassInfo::Of<T>(), ScreenInit::Of<T>(std::move(init)), isAnim);
	}
	TaskHandle ShowUI(eScreen screen, bool isAnim = true) { return ShowUIWith(screen, {}, isAnim); }
	TaskHandle ShowUIWith(eScreen screen, ScreenInit init, bool isAnim = true);
	template <class Init>
	TaskHandle ShowUIWith(eScreen screen, Init init, bool isAnim = true)
	{
		return ShowUIWith(screen, ScreenInit::Of<FComponent>(std::move(init)), isAnim);
	}

	TaskHandle HideUI(FComponent& screen, bool isAnim = true);
	template <class T>
	void HideUI(bool isAnim = true)
	{
		if (T* screen = GetActiveUI<T>())
			HideUI(*screen, isAnim);
	}
	void HideUI(eScreen screen, bool isAnim = true);
	/// The one on top.
	void HideUI(bool isAnim = true);
	/// A string or a pointer would convert to the bool above, and close the wrong screen.
	void HideUI(const void*, bool = true) = delete;
	/// Closes at once what lies above that screen, and shows that one again. Without it, all close.
	void HideAll(eScreen breakType);
	/// Shows the lobby's main screen: closes what lies above it or, in a battle, changes the scene.
	void ReturnToLobby();

	// What is shown: open screens, whether or not a page hides them --------------------------------------------------------

	template <class T>
	T* GetActiveUI() const
	{
		return static_cast<T*>(_stack.Find(ClassInfo::Of<T>()));
	}
	template <class T>
	bool IsActiveUI() const
	{
		return GetActiveUI<T>() != nullptr;
	}
	/// Null if it is not open.
	FComponent* GetActiveUI(eScreen screen) const;
	bool IsActiveUI(eScreen screen) const { return GetActiveUI(screen) != nullptr; }
	/// By the name of its object, "GuidePopup"; only while it can be seen.
	FComponent* GetActiveUI(std::string_view prefName) const;
	/// The topmost of another class than the given one; none when nothing is open.
	FComponent* GetLastActiveUI(const FComponent* ignoreComp = nullptr) const { return _stack.Top(ignoreComp); }

	// Drawing anew ---------------------------------------------------------------------------------------------------------

	/// Redraws all open screens at the end of the frame. Only for what is no part of the account: when that changes, it is done
	/// anyway.
	void Renewal();

	/// For cut scenes: everything goes out of sight, and comes back as it was.
	void DeactiveAll();
	void SetActiveAll() { _stack.ShowFromTop(nullptr, false); }

	/// Whoever replaces it awaits this one first.
	Task Init() override;
	bool IsInit() const { return _isInit; }
	/// The back key. Only called when nothing else keeps the player from the screens.
	virtual void OnEscape();

	/// Whether something else is going on in which the back key must do nothing, such as a cut scene. Whoever runs one adds its
	/// question here. During the tutorial it does nothing anyway.
	static std::vector<std::function<bool()>>& BackKeyLocks();

	UIRoot* UIKitRoot = nullptr;
	Camera* UIKitCam = nullptr;

protected:
	void OnCreated() override;
	void OnSceneStart() override;
	void OnFrame() override;
	void OnLateFrame() override;
	void OnTeardown() override;

private:
	class Showing;

	TaskHandle ShowUI(const ClassInfo& type, ScreenInit init, bool isAnim);
	Task Show(const ClassInfo& type, ScreenInit init, bool isAnim);
	Task Hide(Ref<FComponent> screen, bool isAnim);
	TaskOf<bool> Run(Ref<FComponent> screen, Task step);
	static bool IsBlocked(const ClassInfo& type);

	bool Register(FComponent& screen);
	FComponent* FindRegistered(const ClassInfo& type) const;
	TaskOf<Ref<FComponent>> Create(const ClassInfo& type);

	Task MakeRoomFor(Ref<FComponent> screen);

	inline static Ref<FManager> _instance;

	Object* kPanelRoot = nullptr;
	Object* kPopupRoot = nullptr;
	std::vector<Ref<FComponent>> _screens; // all that exist, at most one of a class
	ScreenStack _stack;                    // those that are open
	std::set<const ClassInfo*> _creating;
	bool _isInit = false;
};
