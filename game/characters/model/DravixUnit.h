/// The base of every 3D character: battle units, lobby and story characters, and plain display figures. Spawn.h builds
/// the tree and adds the component; one of the Init functions then binds it.
///
///     root          this component, body collider, audio sources
///       model       AniEvent, UnitCustomInfo, CostumeUnit, FaceController; below it the bones
///       HpBar, HitPos, BuffEffect, ShadowRenderer
///
/// A model that could not be loaded leaves GetAniEvent(), UnitInfo() and the anchors null; the rest is safe to call.
#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/render/Light.h"
#include "engine/render/ShadowProjector.h"
#include "engine/scene/Physics.h"
#include "game/characters/events/AniEvent.h"
#include "game/characters/model/CostumeUnit.h"
#include "game/characters/model/UnitCustomInfo.h"

#include <array>

struct BossRow;
struct UnitRow;

/// The weapon model that a unit holds: the equipped weapon's if it is one of its own, else the row's.
std::string WeaponStemOf(const UnitRow& row, int weaponTID);

class DravixUnit : public Component
{
public:
	// Set-up

	/// Everything, from a unit row that must outlive the unit. `loadEffect` also instantiates the events' effects.
	virtual void InitBase(const UnitRow& row, int weaponTID, bool loadEffect);
	/// Events, weapon and anchors of a boss. Shadow and audio are the caller's choice, from the steps below.
	void InitBoss(const BossRow& row, bool loadEffect);
	/// Swaps weapon and props on a unit that is set up already. Its colours are restored first.
	void ChangeWeapon(const UnitRow& row, int weaponTID);

	/// Anchors and collider, from the model's UnitCustomInfo.
	void SetUnitCustomInfo();
	/// Measures UnitWidth.
	void GetUnitSize();
	virtual void SetShadow();
	void SetAudioSource();
	/// Moves the model forward by its BackFactor.
	void SetUnitBackFactor() const;

	/// The row's `Model` up to its first "/".
	const std::string& GetBundleName() const { return _bundleName; }
	/// Selects the unit's hit effects in the effect table.
	int GetBattleEffectType() const { return _battleEffectType; }

	// Parts

	AniEvent* GetAniEvent() const { return _aniEvent.Get(); }
	CostumeUnit* GetCostumeUnit() const;
	/// Weapons and other attached pieces, without props.
	std::vector<AttachObject*> AttachedPieces() const;
	UnitCustomInfo* UnitInfo() const;
	CapsuleCollider& MainCollider() const;
	/// Null for bosses and story characters.
	const UnitRow* UnitTableData() const { return _unitTableData; }
	int WeaponTID() const { return _weaponTID; }

	/// One of the three anchors or a bone, ignoring case; null if there is none.
	Object* GetBoneByName(std::string_view name) const;
	Ref<Object> HpBarGo;
	Ref<Object> HitPosGo;
	Ref<Object> BuffEffectGo;

	/// Keeps "Bip001" at local z 0, so that a run stays on the spot. A subclass that replaces OnLateFrame loses it.
	void SetFixedBoneZAxis(bool fixed);
	bool GetFixedBoneZAxis() const { return static_cast<bool>(_fixedTargetBone); }
	/// Collects the objects on the layer BoneEffect, which VisibleEffectBone switches.
	void FindEffectBondObject();
	void VisibleEffectBone(bool visible) const;

	// Light and shadow

	/// Only lights of that layer shine on it from now on.
	void SetRenderingLight(int lightLayer) const;
	/// The light that shades the face.
	void SetSDFLight(Light* light) const;
	void VisibleShadow(bool visible) const;
	void AddShadowLayer(LayerMask layers) const;
	void SetShadowRotation(const Quat& rotation) const;
	void SetShadowRenderLayer(int layer) const;
	/// Has the shadow redrawn.
	void RefeshCommandBuffer() const;

	// Sounds

	/// Registers a name once and loads its clip in the background.
	void AddAniAudioClip(const std::string& name, const std::string& path);
	/// Calls back unless the clip is missing or the unit has gone.
	void LoadAudioClip(std::string path, std::function<void(const AudioClipPtr&)> loaded);
	/// Effects overlap; a voice cuts the previous one and moves the mouth.
	void PlayAniSound(eSndType type, const std::string& name);
	void PlayAniSound(eSndType type, const AudioClipPtr& clip, float delay, eAudioMixerType mixerType);
	/// Null for other types than SE and Voice.
	AudioSource* GetAudioSrc(eSndType type) const;

	// What the battle writes and reads

	using Stats = std::array<int32_t, 9>; // by eBattleStats
	Stats OriginStats{};
	Stats AddStats{};
	Stats BattleStats{};
	int Level = 1;
	int MaxHp = 0;
	int Grade = 0;
	int Evol = 0;
	int TableId = 0;
	bool IsBoss = false;
	eUnitAttributeType UnitAttributeType = eUnitAttributeType::NONE;
	eClassType UnitClassType = eClassType::NONE;
	eUnitDispositionType UnitDispositionType = eUnitDispositionType::NONE;
	float UnitWidth = 0;   // half the width of the body, at least the collider's radius
	std::string AssetPath; // of the model template that was loaded, full or reduced

protected:
	/// Finds the AniEvent, assigns its controller and scans the model. False without one.
	bool BindModel(const std::string& bundleName, const std::string& eventName);
	CostumeUnit& Costume() const;
	ShadowProjector* Shadow() const { return _shadow.Get(); }

	void OnCreated() override { MainCollider(); }
	void OnLateFrame() override;

private:
	struct AniSound
	{
		AudioClipPtr clip;
		eAudioMixerType mixerType;
	};

	void Dress(const UnitRow& row);
	AudioSource* PrepareSource(eSndType type, eAudioMixerType mixerType) const;

	Ref<AniEvent> _aniEvent;
	const UnitRow* _unitTableData = nullptr;
	std::string _bundleName;
	int _weaponTID = 0;
	int _battleEffectType = 0;
	Ref<ShadowProjector> _shadow;
	Ref<AudioSource> _sourceSE;
	Ref<AudioSource> _sourceVoice;
	std::map<std::string, AniSound> _aniSounds;
	std::vector<Ref<Object>> _effectBones;
	Ref<Object> _fixedTargetBone;
};
