#include "game/ui/lobby/LobbyUIManager.h"

#include "engine/device/Input.h"
#include "game/base/FSaveData.h"
#include "game/characters/Spawn.h"
#include "game/characters/stage/RenderTargetChar.h"
#include "game/core/AppMgr.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/lobby/LobbyPlaces.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/lobby/scenery/LobbyThema.h"
#include "game/ui/shop/IAPManager.h"

static constexpr float kFieldOfView = 60;
static constexpr int kDefaultBGM = 1000;
static constexpr int kCharacterLightLayer = 1; // a light of their own keeps the theme's tint off their skin

static void PlayIdle(const DravixUnit* model, eAnimation anim)
{
	if (model && model->GetAniEvent())
		// Each begins at another point of the clip, so that nobody breathes in step.
		model->GetAniEvent()->PlayAni(anim, { .crossFade = false, .normalizedTime = static_cast<float>(model->TableId % 7) / 7 });
}

// Start and end ------------------------------------------------------------------------------------------------------

void LobbyUIManager::OnSceneStart()
{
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

	GameInfo& info = GameInfo::Instance();
	info.RefreshBookReleaseTimeNum();
	_themaData = LoadLobbyPlaces(info);
	co_await _load.Start(RefreshThema(true));
	co_await IAPManager::Instance().Send_PendingOrder();

	co_await ShowUI<UIMainPopup>();
	if (UIMainPopup* main = GetActiveUI<UIMainPopup>())
		main->CheckLobbyEntry(true);
}

void LobbyUIManager::OnEscape()
{
	if (GetLastActiveUI() != GetActiveUI<UIMainPopup>())
		return FManager::OnEscape();
	ShowUI<UIMessagePopup>([&world = GetWorld()](UIMessagePopup& popup) {
		popup.SetData(Text("LobbyPopupMenu_Btn_GoDesktop"), Text("Popup_GameExit"));
		popup.SetYesNoButton(Text("Confirm"), Text("Cancel"), [&world] { world.Quit(); });
	});
}

// The theme ----------------------------------------------------------------------------------------------------------

LobbyThema* LobbyUIManager::GetThemaPrefData() const { return _themaPrefData.Get(); }

int LobbyUIManager::GetCurrentBGMID() const { return _themaData.TableData ? _themaData.TableData->Bgm : kDefaultBGM; }

void LobbyUIManager::ChangeLobbyBG(const LobbyThemaData& changeData)
{
	_themaData.Copy(changeData);
	_load.Start(RefreshThema(false));
}

/// The old theme stays until the new one is there, and for good if that cannot be loaded.
Task LobbyUIManager::RefreshThema(bool isLobbyInit)
{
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
	co_await PreloadFigure(address);
	auto* thema = ResourceMgr::Instance().CreateAsset<LobbyThema>(address, eResourceLoadType::Any, kLobbyThemaRoot.Get());
	if (!thema)
	{
		Log::Error("There is no lobby theme '" + address + "'.");
		co_return nullptr;
	}
	thema->ThemaID = row.ID;
	_themaList.emplace_back(thema);
	co_return thema;
}

void LobbyUIManager::ShowThema(LobbyThema& thema)
{
	if (_themaPrefData) // first: it puts the camera and the sky back to what it found
		_themaPrefData->Owner().SetActive(false);
	_themaPrefData = thema;
	thema.Init(thema.ThemaID);
	thema.Owner().SetActive(true);
	if (thema.DrawTargetObject)
		thema.DrawTargetObject->target = kLobbyCharRoot;

	kLobbyBackgroundCamera->fieldOfView = kLobbyUnitCamera->fieldOfView = kFieldOfView * AppMgr::Instance().FieldOfViewRatio;
	Object& camera = kLobbyBackgroundCamera->Owner();
	camera.SetPosition(thema.kCameraTarget->Position());
	camera.SetRotation(thema.kCameraTarget->Rotation());
	camera.SetLocalScale(thema.kCameraTarget->LocalScale());
	ChangeThemaGyroEnable();
}

void LobbyUIManager::ChangeThemaGyroEnable() const
{
	if (_themaPrefData && _themaData.TableData && _themaData.TableData->UseGyro == 1)
		_themaPrefData->EnableGyro(FSaveData::Instance().GetValueToBoolean(eSAVETYPE::GYRO_ENABLE, true));
}

void LobbyUIManager::SetActiveBG(bool isActive)
{
	if (!_themaPrefData || !kLobbyCharRoot || !kLobbyUnitCamera)
		return;
	kLobbyThemaRoot->SetActive(isActive);
	kLobbyCharRoot->SetActive(isActive);
	kLobbyUnitCamera->SetEnabled(isActive);
	kLobbyBackgroundCamera->hasPostEffects = isActive; // it stays on, to clear the screen
	for (const LobbyUnitPosData& place : _themaData.PosList)
		if (const DravixUnit* model = FindModel(place.TID); model && model->GetAniEvent())
			isActive ? PlayIdle(model, place.Anim) : model->GetAniEvent()->StopEffects();
}

// Characters ---------------------------------------------------------------------------------------------------------

DravixUnit* LobbyUIManager::FindModel(int tid) const
{
	for (const Ref<DravixUnit>& model : _charModelList)
		if (model && model->TableId == tid)
			return model.Get();
	return nullptr;
}

DravixUnit* LobbyUIManager::GetFirstModel() const
{
	for (const LobbyUnitPosData& place : _themaData.PosList)
		if (place.TID != 0)
			return FindModel(place.TID);
	return nullptr;
}

eAnimation LobbyUIManager::GetDefaultModelAnim(int tid) const
{
	const int position = FindPosition(_themaData, tid);
	return position < 0 ? eAnimation::LobbyIdle01 : _themaData.PosList[position].Anim;
}

void LobbyUIManager::HideModels() const
{
	for (const Ref<DravixUnit>& model : _charModelList)
		SetActive(model.Get(), false);
}

void LobbyUIManager::ChangeLobbyUnit(const LobbyThemaData& changeData)
{
	// A theme that is still loading would be cancelled with the old characters.
	if (!_themaPrefData || _themaPrefData->ThemaID != changeData.ThemaID)
		return ChangeLobbyBG(changeData);
	_themaData.Copy(changeData);
	HideModels();
	_load.Start(LoadUnit());
}

Task LobbyUIManager::LoadUnit()
{
	const size_t standing = _themaPrefData ? _themaPrefData->kCharPosList.size() : 0;
	std::vector<Task> loads;
	for (size_t slot = 0; slot < std::min(standing, _themaData.PosList.size()); ++slot)
		if (_themaData.PosList[slot].TID != 0)
			loads.push_back(SetLobbyCharacter(slot));
	co_await All(std::move(loads));
}

Task LobbyUIManager::SetLobbyCharacter(size_t slotIndex)
{
	const GameInfo& info = GameInfo::Instance();
	const LobbyUnitPosData& place = _themaData.PosList[slotIndex]; // may be turned while the model loads
	DravixUnit* model = FindModel(place.TID);
	if (const UnitRow* row = info.GameTable->FindUnit(place.TID); row && !model)
	{
		model = co_await CreateDravixUnitAsync(*row, 0, false);
		if (!model)
			co_return;
		model->Owner().SetParentLocally(kLobbyCharRoot.Get());
		const cLobbyUnitTouchInfo* touch = info.LobbyUnitTouchInfo.FindUnit(row->ID);
		model->SetFixedBoneZAxis(touch ? touch->FixedZAxis : info.BattleConfig.LobbyTouchFixedZAxis);
		model->SetRenderingLight(kCharacterLightLayer);
		_charModelList.emplace_back(model);
	}
	if (!model)
		co_return;
	model->Owner().SetPosition(_themaPrefData->kCharPosList[slotIndex]->Position());
	model->Owner().SetLocalEuler({ 0, place.Rot, 0 });
	model->SetSDFLight(_themaPrefData->kMainLight);
	model->Owner().SetActive(true);
	PlayIdle(model, place.Anim);
	// The theme projects one shadow for all. Only hidden, the figure's own would come back with its next animation.
	if (auto* shadow = model->Owner().FindInTree<ShadowProjector>(true))
		shadow->SetEnabled(false);
}

void LobbyUIManager::ChangeLobbyUnitAnim(size_t slotIndex, eAnimation anim)
{
	LobbyUnitPosData& place = _themaData.PosList.at(slotIndex);
	place.Anim = anim;
	PlayIdle(FindModel(place.TID), anim);
}

void LobbyUIManager::ChangeLobbyUnitRot(size_t slotIndex, float rot)
{
	LobbyUnitPosData& place = _themaData.PosList.at(slotIndex);
	place.Rot = rot;
	if (const DravixUnit* model = FindModel(place.TID))
		model->Owner().SetLocalEuler({ 0, rot, 0 });
}

void LobbyUIManager::ClearNotUseModel()
{
	for (const Ref<DravixUnit>& model : _charModelList)
		if (model && !model->Owner().IsActiveSelf())
			model->Owner().DestroyNow();
	std::erase_if(_charModelList, [](const Ref<DravixUnit>& model) { return !model; });
}
