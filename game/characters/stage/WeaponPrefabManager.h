/// The weapon stage: shows all pieces of one weapon between the widgets of a screen, where a drag turns them.
///
///     <touch name="kWeaponController" class="WeaponPrefabController" size="520 520" Depth="10"/>
///
///     stage.Init(*kWeaponController);   stage.InitWeaponPrefab(row);   ...   stage.DestroyWeapon();
///
/// Every controller has an entry. One is current, and the others' weapons are hidden.
#pragma once

#include "engine/scene/Singleton.h"
#include "game/characters/stage/StageParts.h"
#include "game/core/SceneParts.h"
#include "game/tables/DisplayInfo.h"

#include <list>

struct UnitWeaponRow;

class WeaponPrefabController : public StageController
{
public:
	FIELDS(WeaponPrefabController, WeaponRoot, Rotate)

	Object& Root() { return PivotOr(WeaponRoot, "WeaponRoot"); }

	bool Rotate = true;

private:
	Ref<Object> WeaponRoot;
};

class WeaponPrefabManager : public MonoSingleton<WeaponPrefabManager>, public LeavesScene
{
	COMPONENT(WeaponPrefabManager)

public:
	/// Hides the weapon that is shown, makes the controller's entry current and clears the touch callback.
	void Init(WeaponPrefabController& controller);
	/// The handle may be awaited or dropped; it ends when the pieces that could be loaded stand, or the load is replaced.
	TaskHandle InitWeaponPrefab(const UnitWeaponRow& row);
	/// Activates the current controller and turns the stage light for its weapon.
	void RefreshController();
	/// Removes the current entry; the newest remaining one is shown again.
	void DestroyWeapon();
	/// The parent of the pieces; null without a weapon.
	Object* WeaponObj() const { return _current != nullptr ? _current->root.Get() : nullptr; }

	void SetTouchCallback(std::function<void()> callback) { _onTouch = std::move(callback); }
	void ReleaseAllAssets() { _loadedPaths.ReleaseAll(); }
	void ClearLoadPathList() { _loadedPaths.Forget(); }

protected:
	void OnCreated() override;
	void OnFrame() override;
	void OnLeaveScene(eSceneType next) override;

private:
	struct Entry
	{
		Ref<WeaponPrefabController> controller;
		int weaponID = 0;
		cWeaponPrefabInfo info;
		Ref<Object> root;
		TaskSlot load;
	};

	Task CreateWeapons(Entry& entry, std::string bundleName, std::string stem);
	static void RefreshWeapon(Entry& entry);

	std::list<Entry> _entries;
	Entry* _current = nullptr;
	LoadedPaths _loadedPaths;
	std::function<void()> _onTouch;
	bool _isDragging = false;
};
