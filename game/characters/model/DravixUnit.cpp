/*
 * Assembles a character from its table row and then gives access to its bones, shadow and sounds.
 * Set-up normally binds the model, places the anchors, hangs weapon and props and loads the
 * events, in that order, because pieces need the scanned bones and effects may name an anchor.
 * ChangeWeapon repeats only the dressing. The bound AniEvent is shared by these steps, and without
 * it they stop early. Playing sounds and adjusting the shadow rely on components that
 * SetAudioSource and SetShadow provide, and do nothing until those exist.
 */
#include "game/characters/model/DravixUnit.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/base/Utility.h"
#include "game/characters/model/FaceController.h"
#include "game/characters/rendering/FaceShading.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"
#include "game/state/GameInfo.h"

static constexpr LayerMask kShadowCasters = MaskOf(eLayer::Player, eLayer::Enemy, eLayer::TargetPlayer, eLayer::TargetEnemy);
static constexpr Color kShadowColor{ 0.15f, 0.09f, 0.40f, 0.62f }; // like the scenery's: a dark one is grey on pale stone

static const UnitWeaponRow* FindOwnWeapon(const UnitRow& row, int weaponTID)
{
	// A weapon of another unit counts as none, so callers fall back to the row's own model and to
	// prop index 0.
	const UnitWeaponRow* weapon = weaponTID > 0 ? GameInfo::Instance().GameTable->FindUnitWeapon(weaponTID) : nullptr;
	return weapon != nullptr && weapon->UnitID == row.ID ? weapon : nullptr;
}

std::string WeaponStemOf(const UnitRow& row, int weaponTID)
{
	const UnitWeaponRow* weapon = FindOwnWeapon(row, weaponTID);
	return weapon != nullptr ? weapon->AttachModel.Str() : row.Weapon.Str();
}

// Set-up ----------------------------------------------------------------------------------------------------------------

UnitCustomInfo* DravixUnit::UnitInfo() const { return Owner().FindInTree<UnitCustomInfo>(true); }

CostumeUnit* DravixUnit::GetCostumeUnit() const { return _aniEvent ? _aniEvent->Owner().Find<CostumeUnit>() : nullptr; }

bool DravixUnit::BindModel(const std::string& bundleName, const std::string& eventName)
{
	_bundleName = bundleName;
	_aniEvent = Owner().FindInTree<AniEvent>(true);
	if (!_aniEvent)
		return false;
	// Models carry their first weapon for scenes that show them without a unit; here the costume brings it.
	for (const char* hand : { "weapon_R", "weapon_L" })
		if (const Object* node = _aniEvent->Owner().FindBelow(hand); node != nullptr && node->Find<Drawable>() != nullptr)
			node->Find<Drawable>()->SetEnabled(false);
	_aniEvent->Init(bundleName, eventName, this);
	// This scan has to precede Dress, which looks up bones by name to hang the pieces.
	_aniEvent->GetBones();
	return true;
}

void DravixUnit::Dress(const UnitRow& row)
{
	Costume().SetWeaponAttachTableData(_bundleName, WeaponStemOf(row, _weaponTID));
	// The subtraction relies on weapon ids being the unit's id times 100 plus an index: unit 12
	// with weapon 1203 asks for the props of index 3.
	Costume().SetPropAttachObjects(
		_bundleName, row.ID, FindOwnWeapon(row, _weaponTID) != nullptr ? _weaponTID - row.ID * 100 : 0);
	// A second scan, since the pieces just hung were not there for the one in BindModel.
	_aniEvent->GetBones();
	_aniEvent->SetRim();
}

void DravixUnit::InitBase(const UnitRow& row, int weaponTID, bool loadEffect)
{
	_unitTableData = &row;
	_weaponTID = weaponTID;
	_battleEffectType = row.EffTypeInt;
	TableId = row.ID;
	// A test model is not bound here, so it gets no weapon, events or shadow from this function,
	// only the anchor and audio steps.
	const bool isTestModel = std::ranges::count(GameInfo::Instance().GameConfig.TestBookUnitList, row.ID) > 0;
	if (!isTestModel && !BindModel(std::string(GetFolderFromPath(row.Model)), row.AniEvent.Str()))
		return;
	SetUnitCustomInfo(); // before the events: their effects may name an anchor
	SetAudioSource();
	if (isTestModel)
	{
		GetUnitSize();
		return;
	}
	Dress(row);
	_aniEvent->LoadEvent(eResourceLoadType::Lobby, weaponTID, loadEffect);
	GetUnitSize();
	SetShadow();
}

void DravixUnit::InitBoss(const BossRow& row, bool loadEffect)
{
	TableId = row.ID;
	IsBoss = true;
	_battleEffectType = row.EffTypeInt;
	if (!BindModel(std::string(GetFolderFromPath(row.Model)), row.AniEvent.Str()))
		return;
	SetUnitCustomInfo();
	Costume().SetWeaponAttachTableData(_bundleName, row.Weapon);
	_aniEvent->GetBones();
	_aniEvent->SetRim();
	_aniEvent->LoadEvent(Application::Instance().ResType(), 0, loadEffect);
	GetUnitSize();
}

void DravixUnit::ChangeWeapon(const UnitRow& row, int weaponTID)
{
	if (!_aniEvent)
		return;
	_unitTableData = &row;
	_weaponTID = weaponTID;
	TableId = row.ID;
	_aniEvent->RestoreOriginalColor(); // the scan takes new backups
	Dress(row);
	_aniEvent->Rebind();
}

void DravixUnit::SetUnitCustomInfo()
{
	const UnitCustomInfo* info = UnitInfo();
	if (info == nullptr)
		return;
	const auto place = [&](Ref<Object>& anchor, const char* name, const Vec3& position) {
		// An existing anchor is moved rather than added again, so this can run repeatedly and
		// references to the anchor stay valid.
		if (!anchor)
			anchor = Owner().AddChild(name);
		anchor->SetLocalPosition(position);
	};
	place(HpBarGo, "HpBar", info->HpBar);
	// The hit and buff points shift forward by the same distance as SetUnitBackFactor moves the
	// model; the HP bar does not.
	place(HitPosGo, "HitPos", info->HitPos + kForward * info->BackFactor);
	place(BuffEffectGo, "BuffEffect", info->BuffEffect + kForward * info->BackFactor);
	CapsuleCollider& body = MainCollider();
	body.center = { body.center.x, info->OffSet.y, info->BackFactor };
	body.height = info->Height;
	body.radius = info->Width;
}

void DravixUnit::GetUnitSize()
{
	if (!_aniEvent)
		return;
	// Takes half the widest body mesh and leaves weapons out, as a long one would widen the unit.
	// The extent is along the world's x axis, so it depends on pose and facing at the time of the
	// call. The value only grows: bounds 1.2 wide give 0.6, and a configured width of 0.7 then
	// wins.
	for (const Ref<SkinnedRenderer>& mesh : _aniEvent->listSkinnedMesh())
		if (mesh && !ContainsIgnoreCase(mesh->Owner().Name(), "weapon"))
			UnitWidth = std::max(UnitWidth, mesh->WorldBounds().Size().x / 2);
	if (const UnitCustomInfo* info = UnitInfo())
		UnitWidth = std::max(UnitWidth, info->Width);
}

void DravixUnit::SetUnitBackFactor() const
{
	if (const UnitCustomInfo* info = UnitInfo(); info != nullptr && _aniEvent)
		_aniEvent->Owner().SetLocalPosition({ 0, 0, info->BackFactor });
}

// Parts -----------------------------------------------------------------------------------------------------------------

std::vector<AttachObject*> DravixUnit::AttachedPieces() const
{
	const CostumeUnit* costume = GetCostumeUnit();
	return costume != nullptr ? costume->AttachObjList() : std::vector<AttachObject*>();
}

Object* DravixUnit::GetBoneByName(std::string_view name) const
{
	// Anchors are checked first, so they win over a bone of the same name and are found even if no
	// model is bound.
	for (Object* anchor : { HpBarGo.Get(), HitPosGo.Get(), BuffEffectGo.Get() })
		if (anchor != nullptr && EqualsIgnoreCase(anchor->Name(), name))
			return anchor;
	return _aniEvent ? _aniEvent->GetBoneByName(name) : nullptr;
}

// Passing false, or a unit without that bone, leaves the reference empty, which turns off the
// correction in OnLateFrame.
void DravixUnit::SetFixedBoneZAxis(bool fixed) { _fixedTargetBone = fixed ? GetBoneByName("Bip001") : nullptr; }

void DravixUnit::OnLateFrame()
{
	if (_fixedTargetBone)
		_fixedTargetBone->SetLocalPosition(_fixedTargetBone->LocalPosition() * Vec3(1, 1, 0));
}

void DravixUnit::FindEffectBondObject()
{
	// Starts afresh, so objects added later are missing from the list until this runs again. The
	// root is left out below, as switching it off would hide the whole unit.
	_effectBones.clear();
	Owner().Visit([&](Object& object) {
		if (&object != &Owner() && object.Layer() == static_cast<int>(eLayer::BoneEffect))
			_effectBones.push_back(object);
		return true;
	});
}

void DravixUnit::VisibleEffectBone(bool visible) const
{
	for (const Ref<Object>& effect : _effectBones)
		if (effect)
			effect->SetActive(visible);
}

// Light and shadow ------------------------------------------------------------------------------------------------------

void DravixUnit::SetRenderingLight(int lightLayer) const
{
	// The mask of 31 keeps the shift within 32 bits: layer 3 gives 8, and 33 wraps to layer 1,
	// which gives 2.
	for (Drawable* renderer : Owner().FindAllInTree<Drawable>(true))
		renderer->lightLayers = 1u << (lightLayer & 31);
}

void DravixUnit::SetSDFLight(Light* light) const
{
	if (light == nullptr)
		return;
	const auto hasShadowMap = [](const MaterialPtr& material) { return material && material->HasKeyword("_SDFSHADOWMAP"); };
	// This pass gives the component to meshes with such a material; the next one initialises these
	// together with any that the model already carried.
	for (SkinnedRenderer* mesh : Owner().FindAllInTree<SkinnedRenderer>(true))
		if (std::ranges::any_of(mesh->SharedMaterials(), hasShadowMap))
			mesh->Owner().GetOrAdd<SetSDFShadowProperty>();
	for (SetSDFShadowProperty* face : Owner().FindAllInTree<SetSDFShadowProperty>(true))
		face->Init(*light, GetBoneByName("Bip001 Head"));
}

void DravixUnit::SetShadow()
{
	if (!_shadow)
		_shadow = Owner().FindInTree<ShadowProjector>(true);
	// A projector that is already in the tree keeps its own colour; only a new one gets the
	// default.
	if (!_shadow)
	{
		_shadow = Owner().AddChild("ShadowRenderer").Add<ShadowProjector>();
		_shadow->color = kShadowColor;
	}
	_shadow->target = Owner();
	// Replaces the whole mask, so layers granted through AddShadowLayer are lost when SetShadow
	// runs again.
	_shadow->ignoredLayers = ~kShadowCasters.bits;
	VisibleShadow(true);
}

void DravixUnit::VisibleShadow(bool visible) const
{
	if (_shadow)
		_shadow->Owner().SetActive(visible);
}

void DravixUnit::AddShadowLayer(LayerMask layers) const
{
	// The mask lists what is ignored, so clearing bits is what lets these layers cast.
	if (_shadow)
		_shadow->ignoredLayers &= ~layers.bits;
}

void DravixUnit::SetShadowRotation(const Quat& rotation) const
{
	if (_shadow)
		_shadow->euler = ToEuler(rotation);
}

void DravixUnit::SetShadowRenderLayer(int layer) const
{
	if (_shadow)
		_shadow->Owner().SetLayer(layer);
}

void DravixUnit::RefeshCommandBuffer() const
{
	if (_shadow)
		_shadow->MarkDirty();
}

// Sounds ----------------------------------------------------------------------------------------------------------------

void DravixUnit::SetAudioSource()
{
	for (Ref<AudioSource>* source : { &_sourceSE, &_sourceVoice })
		if (!*source)
			*source = Owner().Add<AudioSource>();
}

AudioSource* DravixUnit::GetAudioSrc(eSndType type) const
{
	return type == eSndType::Voice ? _sourceVoice.Get() : type == eSndType::SE ? _sourceSE.Get() : nullptr;
}

// Takes path and callback by value, since the coroutine can outlive the call that starts it.
static Task LoadClip(std::string path, std::function<void(const AudioClipPtr&)> loaded)
{
	const AudioClipPtr clip = co_await ResourceMgr::Instance().LoadAssetAsync<AudioClip>(path, Application::Instance().ResType());
	if (clip == nullptr)
		Log::Error("There is no sound '" + path + "'.");
	else if (loaded)
		loaded(clip);
}

void DravixUnit::LoadAudioClip(std::string path, std::function<void(const AudioClipPtr&)> loaded)
{
	StartTask(LoadClip(std::move(path), std::move(loaded)));
}

void DravixUnit::AddAniAudioClip(const std::string& name, const std::string& path)
{
	const eAudioMixerType mixerType = SoundManager::GetPathToMixerType(path, eAudioMixerType::Master_SE_Battle_Common);
	// The name is claimed before the clip arrives, so a second registration starts no second load.
	// Until then the clip is null and playing the name stays silent.
	if (_aniSounds.try_emplace(name, AniSound{ nullptr, mixerType }).second)
		LoadAudioClip(path, [this, name](const AudioClipPtr& clip) { _aniSounds[name].clip = clip; });
}

AudioSource* DravixUnit::PrepareSource(eSndType type, eAudioMixerType mixerType) const
{
	AudioSource* source = GetAudioSrc(type);
	if (source == nullptr)
		return nullptr;
	const SoundManager& sounds = SoundManager::Instance();
	if (AudioGroup* group = sounds.GetAudioMixer(mixerType))
		source->SetGroup(group);
	source->loop = false;
	source->volume = sounds.GetVolume(type);
	return source;
}

void DravixUnit::PlayAniSound(eSndType type, const std::string& name)
{
	const auto found = _aniSounds.find(name);
	if (found == _aniSounds.end() || found->second.clip == nullptr)
		return;
	const AniSound& sound = found->second;
	if (type == eSndType::Voice && _sourceVoice)
	{
		// Only the voice source is stopped, so effects on the other source play on.
		_sourceVoice->Stop();
		if (FaceController* face = _aniEvent ? _aniEvent->AniFace() : nullptr)
			face->Talk(sound.clip->Length());
	}
	PlayAniSound(type, sound.clip, 0, sound.mixerType);
}

static Task PlayAniDelayedSnd(Ref<AudioSource> source, float delay, AudioClipPtr clip)
{
	co_await Seconds(delay);
	// The source may be destroyed during the wait, so it is checked afterwards.
	if (source)
		source->PlayOnce(clip);
}

void DravixUnit::PlayAniSound(eSndType type, const AudioClipPtr& clip, float delay, eAudioMixerType mixerType)
{
	// Volume and mixer group are set on the shared source at once, even for a delayed clip, so
	// another call during the wait can change them.
	AudioSource* source = PrepareSource(type, mixerType);
	if (source == nullptr || clip == nullptr)
		return;
	if (delay > 0)
		StartRoutine(PlayAniDelayedSnd(source, delay, clip));
	else
		source->PlayOnce(clip);
}

CapsuleCollider& DravixUnit::MainCollider() const { return Owner().GetOrAdd<CapsuleCollider>(); }

// Needs a bound model: callers must have had true from BindModel or have checked _aniEvent
// themselves.
CostumeUnit& DravixUnit::Costume() const { return _aniEvent->Owner().GetOrAdd<CostumeUnit>(); }
