/*
 * Builds a weapon from its pieces under one root per controller and turns that root with drags.
 * Init selects the entry, InitWeaponPrefab fills it, and CreateWeapons adds the pieces once all
 * their templates have been awaited; OnFrame then acts on the current entry only. Init has to come
 * first, since without a current controller InitWeaponPrefab does nothing. The entries sit in a
 * list because _current and the running loads keep their addresses.
 */
#include "game/characters/stage/WeaponPrefabManager.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/base/Utility.h"
#include "game/characters/Spawn.h"
#include "game/characters/rendering/RendererWidgets.h"
#include "game/characters/stage/DragScale.h"
#include "game/characters/stage/LobbyUnitManager.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"

void WeaponPrefabManager::OnCreated()
{
	MonoSingleton::OnCreated();
	if (!IsDuplicate())
		KeepAcrossScenes();
}

void WeaponPrefabManager::OnLeaveScene(eSceneType)
{
	for (Entry& entry : _entries)
		entry.load.Cancel();
	ClearLoadPathList();
}

void WeaponPrefabManager::Init(WeaponPrefabController& controller)
{
	if (Object* shown = WeaponObj())
		shown->SetActive(false);
	// This may remove the very entry that _current points to, so _current has to be set again
	// right after.
	_entries.remove_if([](const Entry& entry) { return !entry.controller; });
	const auto found = std::ranges::find_if(_entries, [&](const Entry& entry) { return entry.controller == &controller; });
	_current = found != _entries.end() ? &*found : &_entries.emplace_back();
	_current->controller = controller;
	controller.SetColliderEnable(controller.Rotate);
	_onTouch = nullptr;
}

TaskHandle WeaponPrefabManager::InitWeaponPrefab(const UnitWeaponRow& row)
{
	if (_current == nullptr || !_current->controller)
		return {};
	Entry& entry = *_current;
	// A root without pieces does not count as shown: its load may still be running or may have
	// failed, so it is started anew.
	if (entry.root && entry.weaponID == row.ID && entry.root->ChildCount() > 0)
	{
		RefreshWeapon(entry);
		return {};
	}
	// Cancelled before the root is replaced. After its wait the old task tests only entry.root, so
	// it would find the new root there and add the former weapon's pieces to it.
	entry.load.Cancel();
	if (entry.root)
		entry.root->DestroyNow();
	const GameInfo& game = GameInfo::Instance();
	const cWeaponPrefabInfo* info = game.WeaponPrefabInfo.FindWeapon(row.WeaponType);
	const UnitRow* unit = game.GameTable->FindUnit(row.UnitID);
	if (info == nullptr || unit == nullptr)
	{
		Log::Error("The weapon " + std::to_string(row.ID) + " has no display settings or no unit.");
		return {};
	}
	entry.weaponID = row.ID;
	entry.info = *info;
	entry.root = entry.controller->Root().AddChild("Root Obj");
	RefreshWeapon(entry);
	LobbyUnitManager::Instance().SetLobbyUnitLightRot(info->LightRot);
	return entry.load.Start(
		CreateWeapons(entry, std::string(GetFolderFromPath(unit->Model)), std::string(GetFolderFromPath(row.AttachModel))));
}

/// The entry owns this task, so it outlives every wait.
Task WeaponPrefabManager::CreateWeapons(Entry& entry, std::string bundleName, std::string stem)
{
	const bool reduced = !UsesFullModels() && GameInfo::Instance().GameConfig.TestMode;
	std::vector<std::pair<std::string, cWeaponModelInfo>> pieces;
	std::vector<Task> loads;
	for (const cWeaponModelInfo& piece : entry.info.ModelInfoList)
	{
		const std::string path = WeaponPath(bundleName, stem, piece.ModelType);
		const std::string address = FindModelTemplate(path, reduced);
		if (address.empty())
		{
			Log::Error("There is no weapon piece '" + path + ".prefab'.");
			continue;
		}
		// Asked before the preload starts, because afterwards this address could not be told from
		// one that was loaded already.
		if (LoadedPaths::IsNew(path))
			_loadedPaths.Add(address);
		pieces.emplace_back(address, piece);
		loads.push_back(PreloadFigure(address));
	}
	co_await All(std::move(loads));
	// The root may have been destroyed during the wait.
	if (!entry.root)
		co_return;
	for (const auto& [address, piece] : pieces)
	{
		Object* model = ResourceMgr::Instance().CreateAsset(address, Application::Instance().ResType(), entry.root.Get());
		if (model == nullptr)
			continue;
		if (AttachObject* attached = model->Find<AttachObject>())
		{
			attached->Prepare();
			attached->EnableCloth(false);
		}
		model->SetLocalPose(piece.Position, FromEuler(piece.Rotation), Vec3(piece.Scale));
		ChangeLayer(*model, eLayer::UI);
		for (Drawable* renderer : model->FindAllInTree<Drawable>(true))
		{
			renderer->Owner().SetActive(true);
			renderer->lightLayers = 1u << kStageLightLayer;
		}
		AddRendererWidgets(*model, entry.controller->Depth);
	}
}

void WeaponPrefabManager::RefreshWeapon(Entry& entry)
{
	if (!entry.root)
		return;
	entry.controller->Root().SetLocalPose(Vec3(0), Quat(), Vec3(GameInfo::Instance().GameConfig.LobbyUnitScale));
	// The identity rotation also undoes what drags have turned. The lobby scale sits on the
	// parent, so it applies to RootPos as well.
	entry.root->SetLocalPose(entry.info.RootPos, Quat(), Vec3(1));
	entry.root->SetActive(true);
}

void WeaponPrefabManager::RefreshController()
{
	if (_current == nullptr || !_current->controller)
		return;
	LobbyUnitManager::Instance().SetLobbyUnitLightRot(_current->info.LightRot);
	_current->controller->SetActive(true);
}

void WeaponPrefabManager::DestroyWeapon()
{
	if (Object* shown = WeaponObj())
		shown->DestroyNow();
	// The newest entry is the one made last, not the one used last, because Init re-uses an entry
	// without moving it. With A, B and C made in that order and A current again, destroying A
	// shows C.
	_entries.remove_if([&](const Entry& entry) { return &entry == _current || !entry.controller; });
	_current = _entries.empty() ? nullptr : &_entries.back();
	_onTouch = nullptr;
	if (_current != nullptr)
		RefreshWeapon(*_current);
}

void WeaponPrefabManager::OnFrame()
{
	Object* weapon = WeaponObj();
	if (weapon == nullptr || !weapon->IsActive() || !_current->controller->Rotate)
		return;
	const std::vector<Touch> touches = StageTouches(GetWorld());
	// Only the first touch counts, and a turn needs a press that began on the controller. A finger
	// that slides onto it from outside turns nothing.
	if (touches.empty() || !touches[0].IsDown())
		_isDragging = false;
	else if (touches[0].phase == eTouchPhase::Began)
	{
		_isDragging = _current->controller->IsHit(touches[0].position);
		// Called through a copy, because the callback may itself call Init or DestroyWeapon, and
		// both clear _onTouch.
		if (const std::function<void()> touched = _onTouch; _isDragging && touched)
			touched();
	}
	else if (_isDragging)
		weapon->Turn(kUp, -touches[0].delta.x * DragScale(GetWorld()) * kTurnPerPixel);
}
