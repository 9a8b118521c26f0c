/*
 * Brings up the lobby scene and keeps its backdrop in step with the chosen theme. Init and
 * ChangeLobbyBG both store the choice in `_themaData` and start RefreshThema in the `_load` slot,
 * which hides the characters, swaps the theme, starts the music and loads the characters again.
 * `_themaPrefData` is the theme on show, so it can lag behind the choice while a load runs. Themes
 * once created stay in `_themaList` and are reused.
 */
#include "game/ui/lobby/LobbyUIManager.h"

#include "engine/device/Input.h"
#include "game/base/FSaveData.h"
#include "game/characters/Spawn.h"
#include "game/characters/stage/RenderTargetChar.h"
#include "game/core/AppMgr.h"
#include "game/rules/LobbyPlaces.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/lobby/scenery/LobbyThema.h"
#include "game/ui/shop/IAPManager.h"

// Before the window's shape is taken into account: with a FieldOfViewRatio of 1.2, OnFrame sets
// both cameras to 72.
static constexpr float kFieldOfView = 60;
static constexpr int kDefaultBGM = 1000;

// Start and end ------------------------------------------------------------------------------------------------------

void LobbyUIManager::OnSceneStart()
{
	// Set before the base class starts, so that whatever it starts already finds the lobby as the
	// scene type.
	if (AppMgr::Instance().SceneType != eSceneType::Lobby)
		AppMgr::Instance().SetSceneType(eSceneType::Lobby);
	FManager::OnSceneStart();
}

Task LobbyUIManager::Init()
{
	co_await FManager::Init();
	GetWorld().SetTimeScale(1);
	GetWorld().Get<Input>().SetMultiTouch(false);
	IAPManager::Instance().IAPInit();
	RenderTargetChar::Instance().Init();

	const GameInfo& info = GameInfo::Instance();
	GameInfo::Mutable().RefreshBookReleaseTimeNum();
	_themaData = LoadLobbyPlaces(info);
	// Awaited, unlike in ChangeLobbyBG: the main screen opens only after the backdrop has been
	// dealt with.
	co_await _load.Start(RefreshThema(true));
	co_await IAPManager::Instance().Send_PendingOrder();

	co_await ShowUI<UIMainPopup>();
	if (UIMainPopup* main = GetActiveUI<UIMainPopup>())
		main->CheckLobbyEntry(true);
}

void LobbyUIManager::OnEscape()
{
	UIMainPopup* main = GetActiveUI<UIMainPopup>();
	// Any other screen on top is left to the base class. If no screen is active at all, both sides
	// are null and the quit question follows.
	if (GetLastActiveUI() != main)
		return FManager::OnEscape();
	// While the menu is hidden, the key acts like a tap on the block button; only with the menu
	// shown does it ask about quitting.
	if (main && !main->IsMenuShown())
		return main->OnClick_BlockBtn();
	AskConfirm(Text("LobbyPopupMenu_Btn_GoDesktop"), Text("Popup_GameExit"), [&world = GetWorld()] { world.Quit(); });
}

// The theme ----------------------------------------------------------------------------------------------------------

LobbyThema* LobbyUIManager::GetThemaPrefData() const { return _themaPrefData.Get(); }

int LobbyUIManager::GetCurrentBGMID() const { return _themaData.TableData ? _themaData.TableData->Bgm : kDefaultBGM; }

void LobbyUIManager::ChangeLobbyBG(const LobbyThemaData& changeData)
{
	// Takes effect at once, so GetCurrentThemaData and GetCurrentBGMID already answer for the new
	// theme while the old one is still visible.
	_themaData.Copy(changeData);
	_load.Start(RefreshThema(false));
}

/// The old theme stays until the new one is there, and for good if that cannot be loaded.
Task LobbyUIManager::RefreshThema(bool isLobbyInit)
{
	// Before the first await, so that the characters do not stand in the old theme while the next
	// one loads.
	HideModels();
	if (_themaData.TableData)
		if (LobbyThema* thema = co_await LoadThemaObject(*_themaData.TableData))
			ShowThema(*thema);
	const float fadeIn = isLobbyInit ? GameInfo::Instance().GameConfig.BGM_Play_FadeIn_Time : 0;
	SoundManager::Instance().PlayUIBgmByTIDFadeIn(GetCurrentBGMID(), fadeIn);
	co_await LoadUnit();
}

TaskOf<LobbyThema*> LobbyUIManager::LoadThemaObject(const LobbyThemeRow& row)
{
	for (const Ref<LobbyThema>& loaded : _themaList)
		if (loaded && loaded->ThemaID == row.ID)
			co_return loaded.Get();
	const std::string address = GetThemeAddress(row);
	// Awaited first, so that the creation below finds the figure's assets loaded.
	co_await PreloadFigure(address);
	auto* thema = ResourceMgr::Instance().CreateAsset<LobbyThema>(address, eResourceLoadType::Any, kLobbyThemaRoot.Get());
	if (!thema)
	{
		Log::Error("There is no lobby theme '" + address + "'.");
		co_return nullptr;
	}
	thema->Owner().SetActive(false); // until it is shown, or it would take the old theme's sky for the world's
	// The search at the top compares this id; without it the theme would be created anew each time
	// it is chosen.
	thema->ThemaID = row.ID;
	_themaList.emplace_back(thema);
	co_return thema;
}

void LobbyUIManager::OnFrame()
{
	FManager::OnFrame();
	// Always: the window may change its shape.
	kLobbyBackgroundCamera->fieldOfView = kLobbyUnitCamera->fieldOfView = kFieldOfView * AppMgr::Instance().FieldOfViewRatio;
}

void LobbyUIManager::ShowThema(LobbyThema& thema)
{
	if (_themaPrefData) // first: it puts the camera and the sky back to what it found
		_themaPrefData->Owner().SetActive(false);
	_themaPrefData = thema;
	// Runs while the theme is still inactive, so that it is set up before it appears.
	thema.Init(thema.ThemaID);
	thema.Owner().SetActive(true);
	if (thema.DrawTargetObject)
		thema.DrawTargetObject->target = kLobbyCharRoot;

	Object& camera = kLobbyBackgroundCamera->Owner();
	camera.SetPosition(thema.kCameraTarget->Position());
	camera.SetRotation(thema.kCameraTarget->Rotation());
	camera.SetLocalScale(thema.kCameraTarget->LocalScale());
	ChangeThemaGyroEnable();
}

void LobbyUIManager::ChangeThemaGyroEnable() const
{
	// Themes that do not use the gyro are left alone; for the others the player's saved option
	// decides.
	if (_themaPrefData && _themaData.TableData && _themaData.TableData->UseGyro == 1)
		_themaPrefData->EnableGyro(FSaveData::Instance().GetValueToBoolean(eSAVETYPE::GYRO_ENABLE, true));
}
