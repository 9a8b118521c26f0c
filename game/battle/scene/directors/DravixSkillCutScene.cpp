/*
 * Plays a skill's cut-scene with copies of the caster and the real targets. Load finds the
 * template, and Init fills its placeholders with copies and binds them to the tracks. PlayDirector
 * then lends the targets to the slots, and a task fires the listed events by the timeline's time
 * until its end or a skip. ResetCutSceneData closes the play and gives the targets back, from the
 * poses noted when they were taken.
 */
#include "game/battle/scene/directors/DravixSkillCutScene.h"

#include "engine/animation/VirtualCamera.h"
#include "engine/core/Text.h"
#include "engine/widget/Button.h"
#include "engine/widget/UIEvents.h"
#include "game/battle/scene/directors/DirectorAssets.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/PictureFrame.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitAction.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/characters/Spawn.h"
#include "game/characters/rendering/FaceShading.h"
#include "game/screens/director/Director.h"
#include "game/services/SoundManager.h"
#include "game/state/GameInfo.h"

static constexpr LayerMask kOwnLayers = MaskOf(eLayer::DirectorPlayer, eLayer::DirectorBackground);
static constexpr LayerMask kDirectorLayers = kOwnLayers | MaskOf(eLayer::Director);
static constexpr unsigned kSceneryAndUnitLight = 3;
static constexpr float kSlotRadius = 0.5f; // a wider target stands further back, or the caster would run into it

// Preparation -----------------------------------------------------------------------------------------------------------

DravixSkillCutScene* DravixSkillCutScene::Load(BattleUnit& caster, eBattleAction action, eCutSceneType type)
{
	// The slot's number in the file name is one above the action's value: for unit 101 and an
	// action of value 0 it is "drt_quest_cutscene_101_1.prefab". The common folder is tried first,
	// then the caster's own bundle.
	const std::string file =
		"drt_quest_cutscene_" + std::to_string(caster.TableId) + "_" + std::to_string(static_cast<int>(action) + 1) + ".prefab";
	auto* cutScene = CreateDirector<DravixSkillCutScene>("Director/" + file);
	if (cutScene == nullptr)
		cutScene = CreateDirector<DravixSkillCutScene>(caster.GetBundleName() + "/Cutscene/Prefab/" + file);
	if (cutScene != nullptr)
		cutScene->Init(type, caster);
	return cutScene;
}

void DravixSkillCutScene::Init(eCutSceneType type, BattleUnit& caster)
{
	if (std::exchange(_init, true))
		return;
	_cutSceneType = type;
	_caster = &caster;
	Owner().SetActive(false);
	Owner().GetOrAdd<RenderFrontHairShadowMaskFeature>(); // faces fill the picture
	ChangeLayer(Owner(), eLayer::Director, kOwnLayers);
	if (kBGRoot)
		ChangeLayer(*kBGRoot, eLayer::DirectorBackground);
	// Any child whose name contains "caster" is a placeholder, so "[caster2]" gets a copy of its
	// own. Of two with the same name only the first is filled, because the name is the key by
	// which tracks and effects find the copy.
	for (Object* child : std::vector(Owner().Children()))
		if (child->Name().find("caster") != std::string::npos && !kCasterDic.contains(child->Name()))
			InitUnit(caster, *child);
	// After the placeholders, because the tracks are bound to the copies made there.
	if (Player() != nullptr)
		BindingActor();
	for (Light* light : Owner().FindAllInTree<Light>(true))
	{
		light->lightLayers = kSceneryAndUnitLight;
		light->cullingMask = kDirectorLayers;
	}
}

/// A figure of its own rather than a clone: it must share neither the caster's tint and dissolve nor its components.
static DravixUnit* CopyOf(const BattleUnit& caster)
{
	if (caster.GetAniEvent() == nullptr) // its model is missing, which has been reported
		return nullptr;
	if (const BossRow* boss = caster.GetFighter().BossTableData)
		return CreateDravixUnit(*boss);
	return caster.UnitTableData() != nullptr ? CreateDravixUnit(*caster.UnitTableData(), caster.WeaponTID(), false) : nullptr;
}

void DravixSkillCutScene::InitUnit(const BattleUnit& caster, Object& placeholder)
{
	// Destroyed at once and from the back, so the count falls with each step and the loop ends.
	while (placeholder.ChildCount() > 0)
		placeholder.Child(placeholder.ChildCount() - 1).DestroyNow();
	DravixUnit* copy = CopyOf(caster);
	if (copy == nullptr)
		return;
	kCasterDic[placeholder.Name()] = copy;
	Object& root = copy->Owner();
	root.SetParentLocally(&placeholder);
	root.ResetLocalPose();
	// Brings the copy to the height for which the shots were set: with an authored height of 1.5,
	// a caster of 3 is scaled by 0.5. At 0 the copy keeps its size.
	if (const UnitCustomInfo* info = copy->UnitInfo(); info != nullptr && authoredHeight > 0)
		root.SetLocalScale(Vec3(authoredHeight / info->Height));
	ChangeLayer(root, eLayer::DirectorPlayer);
	copy->MainCollider().SetEnabled(false);
	copy->AddShadowLayer(kDirectorLayers);
	copy->SetSDFLight(kMainLight.Get());
	for (HeadTowards* head : root.FindAllInTree<HeadTowards>(true))
		head->Init(&root);

	// An entry is taken only by the copy whose placeholder it names. The effect itself is moved,
	// not cloned, so one effect object serves one bone. The local pose is set after the new
	// parent, since it counts from the bone.
	for (const BoneChildEffect& effect : kBoneChildEffectArr)
		if (Object* bone = root.FindBelow(effect.BoneName);
			bone && effect.EffectObject && effect.CasterName == placeholder.Name())
		{
			effect.EffectObject->SetParentLocally(bone);
			effect.EffectObject->SetLocalPose(effect.LocalPos, FromEuler(effect.LocalRot), effect.LocalScale);
		}
}

/// The piece for a track such as "weapon_r2".
static AttachObject* FindWeapon(const std::vector<AttachObject*>& pieces, std::string_view track)
{
	static constexpr std::string_view kSlots[] = { "_o", "_l", "_r", "_o2", "_l2", "_r2", "_o3", "_l3", "_r3" };
	constexpr std::string_view prefix = "weapon";
	// What follows "weapon" must be exactly one of the slots: "weapon_r2" leaves "_r2", while
	// "weapon" alone or "weapon_x" finds nothing.
	if (!track.starts_with(prefix) || std::ranges::count(kSlots, track.substr(prefix.size())) == 0)
		return nullptr;
	const std::string_view slot = track.substr(prefix.size());
	// The ending comes first: every weapon's name contains an "o" and an "r".
	for (AttachObject* piece : pieces)
		if (ToLower(piece->GetModelName()).ends_with(slot))
			return piece;
	// Only if no model name ends with the slot: then "r2", without its underscore, may stand
	// anywhere in the object's name.
	for (AttachObject* piece : pieces)
		if (ContainsIgnoreCase(piece->Owner().Name(), slot.substr(1)))
			return piece;
	return nullptr;
}

void DravixSkillCutScene::BindingActor()
{
	// The track "Caster" is lowered and looks for "[caster]". The keys are not lowered, so a
	// placeholder must be written in lower case to be found.
	const auto copyNamed = [this](const std::string& name) {
		const auto copy = kCasterDic.find("[" + name + "]");
		return copy != kCasterDic.end() ? copy->second.Get() : nullptr;
	};
	for (const TimelinePlayer::Output& output : Player()->Outputs())
	{
		const std::string name = ToLower(output.track);
		if (DravixUnit* copy = copyNamed(name))
		{
			AnimationController* animator = copy->GetAniEvent() != nullptr ? copy->GetAniEvent()->Ani() : nullptr;
			// An animation track needs the object that holds the animator, which lies on the
			// model; other kinds of track move or switch the copy as a whole.
			Player()->Bind(output.track, output.kind == "animation" && animator != nullptr ? animator->Owner() : copy->Owner());
		}
		else if (const DravixUnit* first = copyNamed("caster"))
			if (const AttachObject* weapon = FindWeapon(first->Owner().FindAllInTree<AttachObject>(true), name))
				Player()->Bind(output.track, weapon->Owner());
	}
	BindAudioTracks(*Player());
}

void DravixSkillCutScene::SetPostprocess() const
{
	if (Object* volume = Owner().FindChild("[postprocess]"))
		ChangeLayer(*volume, eLayer::Default);
}

// Playing ---------------------------------------------------------------------------------------------------------------

void DravixSkillCutScene::BindTargets(std::vector<BattleUnit*> targets)
{
	// A caster who blesses the whole team is on stage already, as its copy.
	std::erase_if(targets, [this](const BattleUnit* target) { return target == nullptr || target == _caster.Get(); });
	if (targets.size() > kTargetList.size())
		targets.clear();
	// Runs after the list may have been emptied, so with too many targets every slot goes dark.
	for (std::size_t i = 0; i < kTargetList.size(); ++i)
		kTargetList[i]->SetActive(i < targets.size());
	for (std::size_t i = 0; i < targets.size(); ++i)
	{
		if (targets[i]->IsActing()) // still braking after the way back, which would end on her place in the row
		{
			// Must come before the pose is noted below. Otherwise the play would later put her
			// back to where she was braking, with nothing left to carry her home.
			targets[i]->Action().Stop();
			targets[i]->Motion().Stop();
			targets[i]->SetPosition(targets[i]->StartPos);
			targets[i]->LookAtOpponents();
			targets[i]->PlayIdleAni();
		}
		Object& unit = targets[i]->Owner();
		// Noted before the unit is moved, as the next lines overwrite its parent, pose and layer.
		// Position and rotation are the world's, the scale is local to the old parent.
		_targetInfoList.push_back({ unit, unit.Parent(), unit.Layer(), unit.Position(), unit.Rotation(), unit.LocalScale() });
		const UnitCustomInfo* info = targets[i]->UnitInfo();
		unit.SetParentLocally(kTargetList[i]);
		// A target 0.8 wide stands 0.3 behind its slot; up to a width of 0.5 it stands on the slot
		// itself.
		unit.SetLocalPose(-kForward * (info != nullptr ? std::max(info->Width - kSlotRadius, 0.0f) : 0), Quat(), Vec3(1));
		ChangeLayer(unit, eLayer::Director, kOwnLayers);
		targets[i]->AddShadowLayer(kDirectorLayers);
	}
}

void DravixSkillCutScene::RestoreTargets()
{
	// The list is emptied as it is taken, so a second call moves nobody. A unit that is gone by
	// now is skipped.
	for (const TargetInfo& info : std::exchange(_targetInfoList, {}))
		if (Object* unit = info.unit.Get())
		{
			// The parent comes first: the noted scale is relative to it.
			unit->SetParent(info.parent.Get());
			unit->SetPosition(info.OriginPos);
			unit->SetRotation(info.OriginRot);
			unit->SetLocalScale(info.OriginScale);
			ChangeLayer(*unit, info.Layer);
		}
}

void DravixSkillCutScene::PlayDirector(const std::vector<BattleUnit*>& targets, const AppliedGroup& group)
{
	// The old play gives its targets back before new ones are noted; otherwise a slot would be
	// recorded as their home.
	if (IsPlaying())
		ResetCutSceneData();
	if (Player() == nullptr || !_caster)
		return;
	// Lets the events fire again, since one cut-scene may be played several times.
	for (CutAniEvent& event : kAniEventList)
		event.isRun = false;
	// Active first: a target that was moved under an inactive root would lose its routines.
	Owner().SetActive(true);
	BindTargets(targets);
	for (const auto& [name, copy] : kCasterDic)
		if (AniEvent* model = copy ? copy->GetAniEvent() : nullptr)
			model->PlayAni(eAnimation::BattleIdle, { .crossFade = false, .ignoreEvent = true }); // draws its weapon
	BattleManager& battle = BattleManager::Instance();
	battle.Speed().OverrideTimeScale(1);
	battle.View().VisibleMainLight(false);
	Player()->Stop();
	Player()->SetTime(kCutSceneStartTime);
	Player()->Show();
	Player()->Play();
	// Started after the player, because the task ends as soon as it finds the player not playing.
	_end.Start(RunToEnd(group));
}

/// Not on the pause button, nor on the screen that it opens.
static bool IsTapped(World& world)
{
	const Input& input = world.Get<Input>();
	if (!input.PointerWentDown() || BattleManager::Instance().Speed().IsPaused())
		return false;
	const Object* touched = world.Get<UIEvents>().ObjectAt(input.PointerPosition());
	return touched == nullptr || touched->Find<Button>() == nullptr;
}

Task DravixSkillCutScene::RunToEnd(const AppliedGroup& group)
{
	// An end time of 4 in a timeline of 6 seconds ends at 4; 9 or 0 ends at 6.
	const float end = kCutSceneEndTime > 0 ? std::min(kCutSceneEndTime, Player()->Duration()) : Player()->Duration();
	const float skipFrom = GameInfo::Instance().BattleConfig.CutSceneSkip;
	// Frames, not fixed steps: a tap is seen in one frame only, and that frame may have no step.
	while (Player()->IsPlaying() && _caster)
	{
		const float time = Player()->Time();
		// A tap before the skip is allowed is lost, not remembered. The battle's skip setting is
		// read anew each frame, so it takes effect as soon as that time is reached.
		const bool wantsSkip = IsTapped(GetWorld()) || BattleManager::Instance().CutSceneType() == eBattleCutSceneType::SKIP;
		if (wantsSkip && time >= skipFrom)
			break;
		// Between the two exits on purpose: a skip leaves out the events due in this frame, which
		// the flow then handles, while at the regular end those due up to now still fire.
		RunEvents(group);
		if (time >= end)
			break;
		co_await NextFrame();
	}
	// Reached by every way out of the loop, also when the caster is gone.
	ResetCutSceneData();
}

void DravixSkillCutScene::RunEvents(const AppliedGroup& group)
{
	for (std::size_t i = 0; i < kAniEventList.size(); ++i)
	{
		CutAniEvent& event = kAniEventList[i];
		// The time is tested first, so an event is marked only once it is due. One at 1.5 is
		// passed over at 1.48, fires at 1.52 and is skipped from then on. After a long frame
		// several may fire together, in the list's order.
		if (event.Frame > Player()->Time() || std::exchange(event.isRun, true))
			continue;
		if (event.AniType != eBehaviour::EquipWeapon && event.AniType != eBehaviour::ReleaseWeapon)
		{
			const HitLook look{ static_cast<eAniEvent_HitAniType>(event.HitAniType), event.HitPauseFrame };
			// The index counts the weapon events as well, so inserting one of them shifts the
			// numbers of the hits behind it.
			static_cast<BattleUnit&>(*_caster).Stage().ShowActionData(group, static_cast<int>(i), look);
			continue;
		}
		for (const auto& [name, copy] : kCasterDic)
			if (const CostumeUnit* costume = copy ? copy->GetCostumeUnit() : nullptr)
				costume->HoldAttachObject(event.AniType == eBehaviour::EquipWeapon);
	}
}

void DravixSkillCutScene::ResetCutSceneData()
{
	// Before the root is switched off, or the targets would become inactive with it. It also
	// stands before the early return, so that targets are given back even if the root is inactive
	// already.
	RestoreTargets();
	if (!Owner().IsActiveSelf())
		return;
	SoundManager::Instance().StopSnd(eSndType::Voice, eAudioMixerType::NONE);
	SoundManager::Instance().StopSnd(eSndType::SE, eAudioMixerType::NONE);
	// This leads to OnDeactivated, which cancels the task and so makes IsPlaying false. When the
	// task itself calls here, this method is its last step.
	Owner().SetActive(false);
	ReturnCameraToRig();
}

/// The shots are set for one target of a pupil's size; how many there are, and how tall, only the battle knows.
void DravixSkillCutScene::OnLateFrame()
{
	constexpr Margins kCovered{ .left = 48, .right = 210, .bottom = 24, .top = 40 }; // on the right by the total damage
	if (!IsPlaying() || Player()->Time() < targetsFrom)
		return;
	const VirtualCamera* camera = Owner().FindInTree<VirtualCamera>();
	if (camera == nullptr)
		return;
	std::vector<FramedFigure> figures;
	// Measured at the slot rather than at the unit, so a target that staggers does not drag the
	// camera along.
	for (const TargetInfo& info : _targetInfoList)
		if (const Object* unit = info.unit.Get())
			figures.push_back(FigureOf(*unit->Find<BattleUnit>(), unit->Parent()->Position()));
	// The copies stand at their placeholders, and are as tall as the authored height if they were
	// scaled to it.
	if (isAmongTargets)
		for (const auto& [name, copy] : kCasterDic)
			if (const UnitCustomInfo* info = copy ? copy->UnitInfo() : nullptr)
				figures.push_back({ Owner().FindChild(name)->Position(), authoredHeight > 0 ? authoredHeight : info->Height,
					info->Width, false });
	const Lens lens{ camera->Owner().Position(), camera->Owner().Rotation(), camera->fieldOfView,
		BattleManager::Instance().View().Rig().kMainCamera->Aspect() };
	camera->Owner().SetPosition(lens.position + StepToFrame(lens, figures, kCovered));
}

// IsPlaying asks this task, so cancelling it is what ends the play for those who wait.
void DravixSkillCutScene::OnDeactivated() { _end.Cancel(); }
