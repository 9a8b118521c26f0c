/// The screen manager of the lobby scene. Besides its screens it owns the 3D backdrop: the chosen theme with its music, and
/// up to four characters who stand in it. Themes and models are loaded on demand and kept hidden while they are not shown.
#pragma once

#include "engine/render/Camera.h"
#include "game/screens/FManager.h"
#include "game/state/SelectionData.h"
#include "game/ui/common/UIBannerRollingUnit.h"

class DravixUnit;
class LobbyThema;

class LobbyUIManager : public FManager, public MovesToBanner
{
	FIELDS(LobbyUIManager, kLobbyBackgroundCamera, kLobbyUnitCamera, kLobbyCharRoot, kLobbyThemaRoot)

public:
	/// Null in all other scenes.
	static LobbyUIManager* Instance() { return dynamic_cast<LobbyUIManager*>(FManager::Find()); }

	Task Init() override;
	/// Over the bare main screen it asks whether to quit.
	void OnEscape() override;

	// Routing, in LobbyRouting.cpp. A locked destination shows its lock message, and one without a row does nothing.

	void DirectMoveUI(const BannerRow& banner) override;
	void DirectMoveUI(int acquisitionID);
	/// `preset` is a decimal number or empty; see TakesPreset.
	void DirectMoveUI(eScreen screen, std::string_view preset = {});
	/// Whether links can lead there.
	static bool IsDestination(eScreen screen);
	/// Reopens the screens that led to the battle or story that the player comes from, and consumes GameInfo::LobbyOpenUI.
	Task StageToOpenLobby();

	// Theme and characters

	const LobbyThemaData& GetCurrentThemaData() const { return _themaData; }
	/// Null until the first theme has loaded.
	LobbyThema* GetThemaPrefData() const;
	Camera& GetLobbyBGCam() const { return *kLobbyBackgroundCamera; }
	int GetCurrentBGMID() const;
	bool IsLoading() const { return _load.IsRunning(); }

	void ChangeLobbyBG(const LobbyThemaData& changeData);
	void ChangeLobbyUnit(const LobbyThemaData& changeData);
	void ChangeLobbyUnitAnim(size_t slotIndex, eAnimation anim);
	void ChangeLobbyUnitRot(size_t slotIndex, float rot);
	void ChangeThemaGyroEnable() const;
	/// Off while a page covers the lobby, which then costs no drawing.
	void SetActiveBG(bool isActive);
	/// Destroys the models that stand nowhere.
	void ClearNotUseModel();

	/// Null if that unit is not loaded.
	DravixUnit* FindModel(int tid) const;
	/// Of the first occupied slot.
	DravixUnit* GetFirstModel() const;
	eAnimation GetDefaultModelAnim(int tid) const;
	/// Somebody who stands in the lobby steps aside, and comes back.
	void SetPresent(int tid, bool isPresent) const;

protected:
	void OnSceneStart() override;
	void OnFrame() override;

private:
	Task RefreshThema(bool isLobbyInit);
	TaskOf<LobbyThema*> LoadThemaObject(const LobbyThemeRow& row);
	void ShowThema(LobbyThema& thema);
	Task LoadUnit();
	Task SetLobbyCharacter(size_t slotIndex);
	void HideModels() const;

	Ref<Camera> kLobbyBackgroundCamera;
	Ref<Camera> kLobbyUnitCamera;
	Ref<Object> kLobbyCharRoot;
	Ref<Object> kLobbyThemaRoot;

	LobbyThemaData _themaData;
	Ref<LobbyThema> _themaPrefData;
	std::vector<Ref<LobbyThema>> _themaList;
	std::vector<Ref<DravixUnit>> _charModelList;
	TaskSlot _load; // the theme and all characters
};
