/// Everything that stands above the screens of all scenes: the input block, waiting signs, messages, the
/// cover while scenes change, and the rings under the player's fingers.
///
/// Made on first use, and kept for the whole run. Code below the screens reaches it through the ScreenPort.
#pragma once

#include "engine/render/Camera.h"
#include "engine/scene/Singleton.h"
#include "game/screens/Overlays.h"
#include "game/screens/SceneOverlays.h"

#include <memory>
#include <string>

class PortalEffect;
struct TutorialRow;
struct UnitRow;
struct UnitWeaponRow;

class CommonUIManager : public MonoSingleton<CommonUIManager>
{
public:
	using Callback = std::function<void()>;

	void ShowNetworkWait();
	void HideNetworkWait();

	void ShowBlock(eBlockType type);
	void HideBlock();
	void SetLockHideBlock(bool isLock);
	/// Blocks for as long as somebody holds what this gives, whatever others show or hide: the safe way for whoever waits.
	[[nodiscard]] std::shared_ptr<void> HoldBlock(eBlockType type = eBlockType::None);
	bool IsBlocked() const;

	void ShowNotify(const std::string& text);
	void ShowSystemToast(const std::string& text);
	void ShowErrorMessage(const std::string& text);

	void ShowSystemConfirm(const std::string& mainText, Callback callBackYes = {});
	void ShowSystemYesNo(const std::string& title, const std::string& mainText, Callback callBackYes, Callback callBackNo);
	void ShowSystemQuit(const std::string& mainText);
	/// Before any texts are there.
	void ShowTitleSystemConfirm(const std::string& mainText, Callback callBackYes);
	void ShowTitleLaunchingOnly(const std::string& mainText, Callback callBackYes, Callback callBackNo);

	float ShowSceneChange(eBattleType battleType);
	void HideSceneChange();

	/// Between two parts of a summoning. Gives its seconds; half-way nothing below it can be seen.
	float ShowTrans(eTransitionType type);
	/// The banner of a summoned unit or weapon. The callback runs once, at a tap or after some seconds.
	void ShowPortalEffect(const UnitRow& unit, bool bNew, Callback callback);
	void ShowWeaponEffect(const UnitWeaponRow& weapon, bool bNew, Callback callback);
	/// Loads the model that the weapon's banner shows.
	Task CreateWeapon(const UnitWeaponRow& weapon);
	void HidePortalEffect();

	/// A ring fills around what is pressed; once it is full, the callback runs.
	void ShowHoldUnit(Object& target, Callback callback);
	void StopHoldUnit();

	/// Buttons and captions over cut scenes.
	void ShowDirectorCommonUI(eDirectorButtonType type);
	void HideDirectorCommonUI();
	void ShowCaption(const std::string& captionKey);
	void HideCaption();
	UIDirectorCommonUnit* DirectorCommonUnit() const { return Unit<UIDirectorCommonUnit>(); }

	/// One step of the tutorial; the callback runs once the player has done it.
	void ShowTutorial(const TutorialRow& row, Callback callback);
	/// Whether the guide's words stand there, also when they have just been read.
	bool IsOnTutorialText(const Vec2& pixel) const;

	bool IsShowCommonUI() const;
	Camera* GetCommonOverlayCamera() const { return _camera; }

	/// Overlays that have to be downloaded first: made after the patch, and gone while the title may change them.
	Task Init_LoadUI();
	void DeleteAll_LoadUI();

protected:
	void OnCreated() override;

private:
	/// None while it has not been downloaded.
	template <class T>
	T* Unit() const
	{
		if (_root)
			for (const Object* child : _root->Children())
				if (T* unit = child->Find<T>())
					return unit;
		return nullptr;
	}
	template <class T>
	Task CreateCommonUI();
	template <class T>
	Task CreateWithPictures();
	void MakeCamera();

	Object* _root = nullptr;
	Camera* _camera = nullptr;
};
