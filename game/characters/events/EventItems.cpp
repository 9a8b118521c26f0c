#include "game/characters/events/EventItems.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/base/Utility.h"
#include "game/characters/BattlePort.h"
#include "game/characters/events/EffectPlayback.h"
#include "game/characters/model/DravixUnit.h"
#include "game/characters/rendering/EffectComponents.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"

static constexpr std::pair<std::string_view, eBattleAnchor> kBattleAnchors[] = {
	{ "enemy_center", eBattleAnchor::EnemyCenter },
	{ "ally_center", eBattleAnchor::AllyCenter },
	{ "round_center", eBattleAnchor::RoundCenter },
	{ "maintarget_ground", eBattleAnchor::MainTargetGround },
	{ "maintarget_hitpos", eBattleAnchor::MainTargetHitPos },
};
static constexpr Vec3 kOutOfSight{ 0, -1000, 0 };

static const eBattleAnchor* FindBattleAnchor(std::string_view boneName)
{
	for (const auto& [name, anchor] : kBattleAnchors)
		if (EqualsIgnoreCase(name, boneName))
			return &anchor;
	return nullptr;
}

/// A story's characters stand before a camera of their own, which sees nothing of the battle or lobby below.
static eLayer LayerOf(const Component& model)
{
	return model.Owner().Layer() == static_cast<int>(eLayer::VisualNovel) ? eLayer::VisualNovel : eLayer::Effect;
}

// Loading ---------------------------------------------------------------------------------------------------------------

void EventItems::Init()
{
	if (_effRoot)
		return;
	_effRoot = _model.Owner().AddChild("EffRoot");
	_effRoot->SetLayer(LayerOf(_model));
	_effRoot->SetActive(false); // effects leave it to play, so none starts while it is loaded
}

Object* EventItems::Create(const std::string& path, Object& parent)
{
	Object* effect = ResourceMgr::Instance().CreateAsset(path, Application::Instance().ResType(), &parent);
	if (effect != nullptr)
		effect->SetActive(false);
	else if (AddUnique(_missing, path))
		Log::Error("There is no effect '" + path + "' for '" + _model.Owner().Path() + "'.");
	return effect;
}

void EventItems::LoadEffects(sEvent& event, int weaponTID)
{
	if (BattlePort* battle = BattlePort::Find())
	{
		for (const sProjectileInfo& projectile : event.projectiles)
			battle->LoadProjectile(projectile.path, weaponTID);
		for (const sTargetEffect& effect : event.targetEffects)
			battle->LoadTargetEffects(effect.text);
	}
	for (sEffect& effect : event.effects)
	{
		effect.ps = Create(effect.path, *_effRoot);
		if (!effect.ps)
			continue;
		effect.scale = effect.ps->LocalScale();
		ChangeLayer(*effect.ps, LayerOf(_model));
		const bool namesBone = !EqualsIgnoreCase(effect.boneName, "None") && FindBattleAnchor(effect.boneName) == nullptr;
		if (namesBone && BoneOf(effect) == nullptr && AddUnique(_missing, effect.boneName))
			Log::Error("'" + _model.Owner().Path() + "' has no bone '" + effect.boneName + "' for '" + effect.path + "'.");
	}
}

void EventItems::LoadScreenEffects(sEvent& event)
{
	BattlePort* battle = BattlePort::Find();
	if (event.screenEffs.empty() || battle == nullptr || battle->ScreenEffectRoot() == nullptr)
		return;
	for (sScreenEffect& effect : event.screenEffs)
		if ((effect.ps = Create(effect.path, *battle->ScreenEffectRoot())))
			effect.ps->ResetLocalPose();
}

void EventItems::LoadSounds(const std::vector<sSndEffect>& sounds) const
{
	for (const sSndEffect& sound : sounds)
	{
		if (sound.name.empty())
			continue;
		if (DravixUnit* unit = _model.Unit())
			unit->AddAniAudioClip(sound.name, sound.path);
		else
			SoundManager::Instance().AddAudioClipDic(sound.name, sound.path, eAudioMixerType::Master_SE_Battle_Common);
	}
}

void EventItems::Load(EventTable& table, int weaponTID, bool loadEffect)
{
	Init();
	for (sAniState& state : table)
		for (sEvent& event : state.events)
		{
			if (loadEffect)
				LoadEffects(event, weaponTID);
			else
			{
				std::ranges::fill(event.projectiles, sProjectileInfo());
				std::ranges::fill(event.targetEffects, sTargetEffect());
			}
			LoadScreenEffects(event);
			LoadSounds(event.soundEffs);
			LoadSounds(event.ArrVoice);
		}
}

void EventItems::Destroy(EventTable& table)
{
	for (sAniState& state : table)
		for (sEvent& event : state.events)
		{
			for (sEffect& effect : event.effects)
			{
				effect.follow.Stop();
				if (effect.ps)
					effect.ps->DestroyNow();
			}
			for (const sScreenEffect& effect : event.screenEffs)
				if (effect.ps)
					effect.ps->DestroyNow();
		}
}

// Effects ---------------------------------------------------------------------------------------------------------------

Object* EventItems::BoneOf(const sEffect& effect) const
{
	return _model.Unit() != nullptr ? _model.Unit()->GetBoneByName(effect.boneName) : _model.GetBoneByName(effect.boneName);
}

void EventItems::PlayEventParticles(std::vector<sEffect>& effects)
{
	for (sEffect& effect : effects)
	{
		if (!effect.ps || std::exchange(effect.playAtOnce, true))
			continue;
		Object& object = *effect.ps;
		PutAway(effect); // a kept one may still be playing
		ChangeLayer(object, LayerOf(_model));
		if (EffectSyncWeapon* variants = object.Find<EffectSyncWeapon>(); variants != nullptr && _model.Unit() != nullptr)
			variants->Init(_model.Unit()->WeaponTID());
		object.SetParent(nullptr);
		SetEffectSpeed(object, _model.aniSpeed());
		// Placed before it starts: a burst in world space stays where it was emitted.
		Place(effect);
		StartEffect(object);
		if (effect.attach)
			effect.follow = _model.StartRoutine(UpdateParticlePos(effect));
		if (effect.keep)
			effect.cr = _model.GetWorld().Get<EffectTimers>().RegisterStopEff(object, _effRoot.Get());
	}
}

void EventItems::Place(const sEffect& effect) const
{
	if (effect.attach || effect.boneName != "None")
	{
		SetParticlePos(effect, BoneOf(effect));
		return;
	}
	if (_model.Unit() == nullptr)
		return;
	const Object& unit = _model.Unit()->Owner();
	const Quat facing = effect.followParentRot ? unit.Rotation() : Quat();
	effect.ps->SetPosition(unit.Position() + facing * effect.addedPosition);
	effect.ps->SetRotation(FromEuler(ToEuler(facing) + effect.addedRotation));
}

void EventItems::SetParticlePos(const sEffect& effect, const Object* bone) const
{
	Object& object = *effect.ps;
	if (const eBattleAnchor* kind = FindBattleAnchor(effect.boneName))
	{
		BattlePort* battle = BattlePort::Find();
		if (battle == nullptr)
			return;
		if (const Object* anchor = battle->FindAnchor(*kind, _model.Unit()))
		{
			object.SetRotation(anchor->Rotation() * FromEuler(effect.addedRotation));
			object.SetPosition(anchor->ToWorld(effect.addedPosition));
		}
		else if (*kind == eBattleAnchor::MainTargetGround || *kind == eBattleAnchor::MainTargetHitPos)
			object.SetPosition(kOutOfSight);
		return;
	}
	if (_model.Unit() == nullptr)
		return;
	const Object& unit = _model.Unit()->Owner();
	Quat base = effect.followParentRot ? unit.Rotation() : Quat();
	if (bone != nullptr && effect.useBoneRot)
		base = bone->Rotation();
	object.SetPosition((bone != nullptr ? *bone : unit).Position() + unit.Rotation() * effect.addedPosition);
	object.SetRotation(base * FromEuler(effect.addedRotation));
}

/// The record outlives the routine: it is cancelled before the table goes.
Task EventItems::UpdateParticlePos(const sEffect& effect) const
{
	const Ref<Object> bone = BoneOf(effect);
	while (effect.ps && effect.ps->IsActiveSelf())
	{
		SetParticlePos(effect, bone.Get());
		co_await NextFrame();
	}
}

void EventItems::PutAway(sEffect& effect) const
{
	effect.cr.Stop();
	effect.follow.Stop();
	if (!effect.ps || !_effRoot)
		return;
	effect.ps->SetActive(false);
	effect.ps->SetParentLocally(_effRoot.Get());
	effect.ps->SetLocalPose(Vec3(0), Quat(), effect.scale);
}

// Other items -----------------------------------------------------------------------------------------------------------

void EventItems::PlaySound(eSndType type, std::vector<sSndEffect>& sounds) const
{
	if (sounds.empty() || (Application::Instance().SceneType == eSceneType::Lobby && !_model.playsSoundsInLobby))
		return;
	for (sSndEffect& sound : sounds)
	{
		if (sound.name.empty() || std::exchange(sound.playAtOnce, true))
			continue;
		if (DravixUnit* unit = _model.Unit())
			unit->PlayAniSound(type, sound.name);
		else
			SoundManager::Instance().PlaySnd(type, sound.name);
	}
}

void EventItems::PlayScreenEffects(std::vector<sScreenEffect>& effects, float frame, float frameRate) const
{
	for (sScreenEffect& effect : effects)
	{
		if (!effect.ps || std::exchange(effect.playAtOnce, true))
			continue;
		StartEffect(*effect.ps);
		_model.GetWorld().Get<EffectTimers>().RegisterStopEffByDuration(
			*effect.ps, nullptr, Division(effect.hideFrame - frame, frameRate));
	}
}

void EventItems::PlayMapTriggers(std::vector<sMapTrigger>& triggers) const
{
	if (BattlePort* battle = BattlePort::Find())
		for (sMapTrigger& trigger : triggers)
			if (!std::exchange(trigger.playAtOnce, true))
				battle->PlayMapTrigger(trigger.sceneName, trigger.Idx);
}

void EventItems::StopEvent(std::vector<sEvent>& events, eEventStop how) const
{
	const auto rearm = [how](auto& item) { item.playAtOnce &= how == eEventStop::Loop && item.once; };
	for (sEvent& event : events)
	{
		event.startEvent = false;
		for (sEffect& effect : event.effects)
		{
			rearm(effect);
			if (how == eEventStop::Clear || !(effect.keep || effect.playAtOnce))
				PutAway(effect);
		}
		std::ranges::for_each(event.soundEffs, rearm);
		std::ranges::for_each(event.ArrVoice, rearm);
		for (sScreenEffect& effect : event.screenEffs)
		{
			effect.playAtOnce = false;
			if (effect.ps)
				effect.ps->SetActive(false);
		}
		for (sMapTrigger& trigger : event.mapTriggers)
			trigger.playAtOnce = false;
	}
}
