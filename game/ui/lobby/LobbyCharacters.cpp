// The characters that live in the lobby.
#include "game/ui/lobby/LobbyUIManager.h"

#include "game/base/FSaveData.h"
#include "game/characters/Spawn.h"
#include "game/rules/LobbyPlaces.h"
#include "game/ui/lobby/scenery/LobbyThema.h"

static constexpr int kCharacterLightLayer = 1; // a light of their own keeps the theme's tint off their skin

// The id picks one of seven starting points: 1003 % 7 is 2, so that figure starts at 2/7 of its
// clip. Ids with the same remainder start together. A null model, or one without an AniEvent, is
// passed over.
static void PlayIdle(const DravixUnit* model, eAnimation anim)
{
	if (model && model->GetAniEvent())
		// Each begins at another point of the clip, so that nobody breathes in step.
		model->GetAniEvent()->PlayAni(anim, { .crossFade = false, .normalizedTime = static_cast<float>(model->TableId % 7) / 7 });
}

void LobbyUIManager::SetActiveBG(bool isActive)
{
	// Until a theme is loaded there is nothing to switch.
	if (!_themaPrefData || !kLobbyCharRoot || !kLobbyUnitCamera)
		return;
	kLobbyThemaRoot->SetActive(isActive);
	kLobbyCharRoot->SetActive(isActive);
	kLobbyUnitCamera->SetEnabled(isActive);
	// The camera itself stays on, to clear the screen.
	kLobbyBackgroundCamera->hasPostEffects =
		isActive && FSaveData::Instance().GetValueToBoolean(eSAVETYPE::GRAPHIC_LIGHT_EFFECT, true);
	// Goes by the places, not by the loaded models, so a hidden model that no place names is not
	// animated.
	for (const LobbyUnitPosData& place : _themaData.PosList)
		if (const DravixUnit* model = FindModel(place.TID); model && model->GetAniEvent())
			isActive ? PlayIdle(model, place.Anim) : model->GetAniEvent()->StopEffects();
}

// Finds hidden models too, which lets SetLobbyCharacter use them again instead of loading them.
DravixUnit* LobbyUIManager::FindModel(int tid) const
{
	for (const Ref<DravixUnit>& model : _charModelList)
		if (model && model->TableId == tid)
			return model.Get();
	return nullptr;
}

// Only the first occupied place counts. While its model is still loading the result is null, even
// if a later place already has one.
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

// The hidden models stay in `_charModelList` for later use, until ClearNotUseModel destroys them.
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
	// LoadUnit reads the places from `_themaData`, so they are copied first. All models are then
	// hidden, and only those that still have a place are shown again.
	_themaData.Copy(changeData);
	HideModels();
	_load.Start(LoadUnit());
}

Task LobbyUIManager::LoadUnit()
{
	const size_t standing = _themaPrefData ? _themaPrefData->kCharPosList.size() : 0;
	std::vector<Task> loads;
	// The shorter list sets the limit: with three positions in the theme and five places in the
	// data, the last two places stay empty. TID 0 marks a place without a character.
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
		// A model that fails to load leaves its place empty, and does not keep the others from
		// appearing.
		model = co_await CreateDravixUnitAsync(*row, 0, false);
		if (!model)
			co_return;
		model->Owner().SetParentLocally(kLobbyCharRoot.Get());
		// A unit without touch data of its own takes the common setting.
		const cLobbyUnitTouchInfo* touch = info.LobbyUnitTouchInfo.FindUnit(row->ID);
		model->SetFixedBoneZAxis(touch ? touch->FixedZAxis : info.BattleConfig.LobbyTouchFixedZAxis);
		model->SetRenderingLight(kCharacterLightLayer);
		_charModelList.emplace_back(model);
	}
	if (!model)
		co_return;
	// Position, turn and animation are applied to new and reused models alike, as a reused one may
	// have stood elsewhere. The turn and the animation are read after the wait, so changes made
	// meanwhile count.
	model->Owner().SetPosition(_themaPrefData->kCharPosList[slotIndex]->Position());
	model->Owner().SetLocalEuler({ 0, place.Rot, 0 });
	model->SetSDFLight(_themaPrefData->kMainLight);
	model->Owner().SetActive(true);
	PlayIdle(model, place.Anim);
	// The theme projects one shadow for all. Only hidden, the figure's own would come back with its next animation.
	if (auto* shadow = model->Owner().FindInTree<ShadowProjector>(true))
		shadow->SetEnabled(false);
}

void LobbyUIManager::SetPresent(int tid, bool isPresent) const
{
	const auto place = std::ranges::find(_themaData.PosList, tid, &LobbyUnitPosData::TID);
	const DravixUnit* model = place == _themaData.PosList.end() ? nullptr : FindModel(tid);
	if (!model || model->Owner().IsActiveSelf() == isPresent)
		return;
	model->Owner().SetActive(isPresent);
	// With the root hidden no idle is started here; SetActiveBG does so when the lobby is shown
	// again.
	if (isPresent && kLobbyCharRoot->IsActive())
		PlayIdle(model, place->Anim);
}

void LobbyUIManager::ChangeLobbyUnitAnim(size_t slotIndex, eAnimation anim)
{
	LobbyUnitPosData& place = _themaData.PosList.at(slotIndex);
	// Stored even if the model is not there yet: SetLobbyCharacter plays what the place says once
	// it has loaded. A slot outside the list makes `at` throw.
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
	// Whatever is hidden counts as unused, which includes a figure hidden by SetPresent.
	// Destroying it empties its Ref, and the emptied entries are erased afterwards, so the list
	// does not change while it is walked.
	for (const Ref<DravixUnit>& model : _charModelList)
		if (model && !model->Owner().IsActiveSelf())
			model->Owner().DestroyNow();
	std::erase_if(_charModelList, [](const Ref<DravixUnit>& model) { return !model; });
}
