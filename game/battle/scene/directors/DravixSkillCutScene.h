/// A skill's full-screen cut-scene. Its template has a timeline, cameras, lights and a backdrop on the three Director
/// layers, placeholders named like "[caster]" for copies of the caster, and slots into which the real targets are moved
/// for each play. However the play ends, the targets are put back.
///
///     cutScene->PlayDirector(targets, group);
///     co_await Until([&] { return !cutScene->IsPlaying(); });
#pragma once

#include "engine/animation/TimelinePlayer.h"
#include "engine/render/Light.h"
#include "game/characters/model/DravixUnit.h"
#include "schema/BattleEnums.h"

#include <map>

class BattleUnit;
struct AppliedGroup;

/// An event of the skill. A hit's number is its index in the list.
struct CutAniEvent
{
	FIELDS(CutAniEvent, AniType, HitAniType, HitPauseFrame, Frame)

	eBehaviour AniType = eBehaviour::Attack;
	int HitAniType = 0; // bits of eAniEvent_HitAniType
	float HitPauseFrame = 0.2f;
	float Frame = 0; // seconds of the timeline
	bool isRun = false;
};

/// An effect that hangs on a bone of a caster's copy.
struct BoneChildEffect
{
	FIELDS(BoneChildEffect, CasterName, BoneName, EffectObject, LocalPos, LocalRot, LocalScale)

	std::string CasterName = "[caster]";
	std::string BoneName;
	Ref<Object> EffectObject;
	Vec3 LocalPos{ 0 };
	Vec3 LocalRot{ 0 };
	Vec3 LocalScale{ 1 };
};

class DravixSkillCutScene : public Component
{
public:
	FIELDS(DravixSkillCutScene, kMainLight, kCutSceneStartTime, kCutSceneEndTime, kIgnoreSnd, kIgnoreEffect, kAniEventList,
		kTargetList, kBoneChildEffectArr, kBGRoot, authoredHeight, targetsFrom, isAmongTargets)

	/// The cut-scene of that skill slot, prepared for the caster; null if it has none.
	static DravixSkillCutScene* Load(BattleUnit& caster, eBattleAction action, eCutSceneType type);
	/// Once; leaves it inactive.
	void Init(eCutSceneType type, BattleUnit& caster);
	/// The group must live until the play is over. With more targets than slots none is shown.
	void PlayDirector(const std::vector<BattleUnit*>& targets, const AppliedGroup& group);
	bool IsPlaying() const { return _end.IsRunning(); }
	/// Ends the play now and puts the targets back. Hits that it has not reached are left to the flow.
	void ResetCutSceneData();
	eCutSceneType CutSceneType() const { return _cutSceneType; }
	/// Lets every camera see the volume "[postprocess]".
	void SetPostprocess() const;

	Optional<Light> kMainLight; // shades the casters' faces
	float kCutSceneStartTime = 0;
	float kCutSceneEndTime = 0; // 0: the timeline's end
	bool kIgnoreSnd = true;     // the battle's own hit sounds and effects are left out meanwhile
	bool kIgnoreEffect = true;
	std::vector<CutAniEvent> kAniEventList;
	std::vector<Object*> kTargetList; // a slot without a target is inactive, with the effects in it
	std::vector<BoneChildEffect> kBoneChildEffectArr;
	Optional<Object> kBGRoot;
	float authoredHeight = 0;    // above 0: the copies are scaled to this height, for casters that come in several sizes
	float targetsFrom = 0;       // seconds of the timeline: from there on its camera keeps all targets whole in the picture
	bool isAmongTargets = false; // and the caster with them

protected:
	void OnLateFrame() override;
	void OnDeactivated() override;

private:
	struct TargetInfo
	{
		Ref<Object> unit;
		Ref<Object> parent;
		int Layer;
		Vec3 OriginPos;
		Quat OriginRot;
		Vec3 OriginScale;
	};

	TimelinePlayer* Player() const { return Owner().Find<TimelinePlayer>(); }
	void InitUnit(const BattleUnit& caster, Object& placeholder);
	void BindingActor();
	void BindTargets(std::vector<BattleUnit*> targets);
	void RestoreTargets();
	Task RunToEnd(const AppliedGroup& group);
	void RunEvents(const AppliedGroup& group);

	bool _init = false;
	eCutSceneType _cutSceneType = eCutSceneType::NONE;
	Ref<DravixUnit> _caster;
	std::map<std::string, Ref<DravixUnit>> kCasterDic; // the copies, by their placeholder's name
	std::vector<TargetInfo> _targetInfoList;
	TaskSlot _end;
};
