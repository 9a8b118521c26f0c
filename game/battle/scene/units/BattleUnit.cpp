/*
 * Builds the figure around a fighter and hands most work to six helpers that are constructed with
 * a reference to it. Set-up binds the model, wires its events to the action and motion helpers,
 * starts the idle pose and then waits for HUD, effects and cinematics to load. From then on the
 * picture follows `shown`, a copy of the fighter's status: SyncStatus and arriving records replace
 * it, and idle pose, death and buff display read it. PlayAni and SetAni both end in Play, which
 * decides whether a state may start at all.
 */
#include "game/battle/scene/units/BattleUnit.h"

#include "game/battle/scene/directors/DravixSkillCutScene.h"
#include "game/battle/scene/units/RecordDisplay.h"
#include "game/battle/scene/units/UnitAction.h"
#include "game/battle/scene/units/UnitAniMatCtrl.h"
#include "game/battle/scene/units/UnitEffects.h"
#include "game/battle/scene/units/UnitLooks.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/battle/scene/units/UnitSounds.h"
#include "game/battle/scene/units/UnitWidgets.h"
#include "game/characters/camera/DravixCamera.h"
#include "game/characters/model/AwayWeapon.h"
#include "game/characters/model/FaceController.h"
#include "game/state/GameInfo.h"

static constexpr int kUnitLightLayer = 1;
// The speed at which FollowPose brings the anchors back up after sleep. On the way down they
// follow the neck directly.
static constexpr float kRise = 4; // metres in a second

// Measured from the unit's own position, so it depends on the pose and not on the ground's height.
// Without a model or a neck bone it is 0, which keeps FollowPose switched off.
static float NeckHeight(const BattleUnit& unit)
{
	const Object* neck = unit.GetAniEvent() ? unit.GetAniEvent()->kNeckBoneTr.Get() : nullptr;
	return neck ? neck->Position().y - unit.Position().y : 0;
}

// Members are built in the order of their declaration, so each helper receives a unit whose
// `shown`, fighter and stage are set, but whose later helpers do not exist yet. Destruction runs
// backwards: the action goes first, while the other helpers are still there.
BattleUnit::BattleUnit(const Fighter& fighter, UnitStage& stage)
	: BattleUnitID(fighter.BattleUnitID), UnitType(fighter.UnitType), DeckPos(fighter.DeckPos), PosIndex(fighter.PosIndex),
	  shown(fighter), _fighter(fighter), _stage(stage), _sounds(std::make_unique<UnitSounds>(*this)),
	  _looks(std::make_unique<UnitLooks>(*this)), _effects(std::make_unique<UnitEffects>(*this)),
	  _widgets(std::make_unique<UnitWidgets>(*this)), _motion(std::make_unique<UnitMotion>(*this)),
	  _action(std::make_unique<UnitAction>(*this))
{
}

// Defined here because the header only declares the helper classes, and unique_ptr needs their
// full types to delete them.
BattleUnit::~BattleUnit() = default;

// Set-up ----------------------------------------------------------------------------------------------------------------

Task BattleUnit::Init()
{
	// The model has to be bound first: InitBattleParts looks up its bones, components and events.
	InitBase(*_fighter.UnitTableData, _fighter.WeaponTID, true);
	co_await InitBattleParts();
}

// Shared with BossUnit, which binds its model in another way before calling it. Nothing is awaited
// until the three loads at the end, so the figure already stands in its idle state while they run.
Task BattleUnit::InitBattleParts()
{
	TableId = _fighter.TableId;
	Level = _fighter.Level;
	Grade = _fighter.Grade;
	Evol = _fighter.Evol;
	UnitAttributeType = _fighter.UnitAttributeType;
	UnitClassType = _fighter.UnitClassType;
	UnitDispositionType = _fighter.UnitDispositionType;
	Owner().SetTag(IsPlayer() ? "Player" : "Enemy");
	if (UnitInfo() == nullptr) // no model: widgets and effects still need their anchors
		Owner().Add<UnitCustomInfo>();
	SetUnitCustomInfo();
	SetAudioSource();
	InitCollider();
	_unitResCtrl = &Owner().GetOrAdd<UnitActionResponseCtrl>();
	_unitResCtrl->InitHitCmpt(*this);
	_motion->LoadMovementComp();
	_aniMatCtrl = Owner().Find<UnitAniMatCtrl>();
	_actionEffectComp = Owner().Find<UnitActionEffectComp>();
	_camBone = GetBoneByName("Bone_cam");
	// A figure without a model skips this wiring. Play later refuses every state for it, because
	// HasAni is false.
	if (AniEvent* model = GetAniEvent())
	{
		model->OnAniEvent = [this](const sEvent& event) { _action->Events().OnAniEvent(event); };
		// A boss gets no handler, so movement that its clips ask for does not reach `_motion`.
		if (!IsBoss)
			model->OnMoveUnit = [this](float seconds, float distance, float) { _motion->PlayAniMoveUnit(seconds, distance); };
		model->SetNeckBone();
		// Taken once, before the idle animation starts, as the reference with which FollowPose
		// compares the sleeping pose.
		_standingNeck = NeckHeight(*this);
		_sounds->SetCommonSound();
	}
	FindEffectBondObject();
	SetRenderingLight(kUnitLightLayer);
	// Has to follow the lookups above: Play consults the material curves, the action effect table
	// and the camera bone.
	PlayIdleAni();

	std::vector<Task> loads;
	loads.push_back(_widgets->LoadHUD());
	loads.push_back(_effects->LoadEffect());
	loads.push_back(_action->Cinematics().Load());
	co_await All(std::move(loads));
}

// Leaves one active collider, the main one, as a trigger. All others in the tree are switched off.
void BattleUnit::InitCollider()
{
	MainCollider().isTrigger = true;
	EnableCollider(true);
	bool hasWeapon = false;
	for (Collider* collider : Owner().FindAllInTree<Collider>(true))
		if (collider != &MainCollider())
		{
			collider->SetEnabled(false);
			// exchange returns the old value. With two extra colliders it gives false for the
			// first and true for the second, so only the first gets an AwayWeapon.
			if (!std::exchange(hasWeapon, true))
				collider->Owner().Add<AwayWeapon>().InitAwayWeapon(
					Owner(), GameInfo::Instance().BattleConfig.AwayWeaponUnitMoveFactor);
		}
	Owner().GetOrAdd<KinematicBody>();
}

// Status and records ----------------------------------------------------------------------------------------------------

Fighter BattleUnit::ShownFighter() const
{
	// Works on a copy, so the real fighter stays ahead of the picture. Only HP, maximum HP, buffs
	// and weak point are taken from `shown`; the other fields keep the fighter's current values.
	Fighter fighter = _fighter;
	fighter.OriginStats[static_cast<size_t>(eBattleStats::HP)] = shown.HP;
	fighter.MaxHp = shown.MaxHp;
	fighter.BuffMgr = shown.BuffMgr;
	fighter.WeakNessPoint = shown.weakPoint;
	return fighter;
}

void BattleUnit::SyncStatus()
{
	// Must be read before `shown` is replaced, because IsDead looks at `shown`. Only a change
	// plays something: from dead to alive Reborn, from alive to dead ShowDeath. An unchanged state
	// just redraws.
	const bool wasDead = IsDead();
	shown = UnitStatus(_fighter);
	if (wasDead && !IsDead())
		Reborn();
	else if (!wasDead && IsDead())
		ShowDeath();
	UpdateBuffHUD();
}

void BattleUnit::ShowActionDataEvent(BattleUnit* sender, const AppliedRecord& applied, const HitLook& look)
{
	ShowRecord(*this, sender, applied, look);
}

// Actions ---------------------------------------------------------------------------------------------------------------

Task BattleUnit::BO_Action(const AppliedGroup& group, bool waitBackMove, bool bCamEffect)
{
	return _action->BO_Action(group, waitBackMove, bCamEffect);
}

Task BattleUnit::BO_RelationSkillAction(const AppliedGroup& group, Ref<BattleUnit> mainTarget, bool bCamEffect)
{
	return _action->BO_RelationSkillAction(group, mainTarget, bCamEffect);
}

bool BattleUnit::IsActing() const { return _action->IsActing(); }

BattleUnit* BattleUnit::GetMainTarget() const
{
	// The group held by the events stands for the action in progress. Without one there is no
	// target id to look up.
	const AppliedGroup* group = _action->Events().Group();
	return group != nullptr ? _stage.GetActiveUnit(group->data.MainTargetID) : nullptr;
}

const std::string& BattleUnit::MapTriggerKeyword() const { return _action->MapTriggerKeyword(); }

SkillTimePath* BattleUnit::CurSkillTimePath() const { return _action->Cinematics().CurSkillTimePath(); }

// Place and motion ------------------------------------------------------------------------------------------------------

void BattleUnit::SetPositionAndRotation(const Vec3& position, const Quat& rotation) const
{
	SetPosition(position);
	SetRotation(rotation);
}

void BattleUnit::LookAtCenterPos(const Vec3& point) const
{
	// The factor (1, 0, 1) removes the height. From the origin, a point at (3, 5, 4) leaves (3, 0,
	// 4), which becomes the direction (0.6, 0, 0.8).
	if (const Vec3 direction = Normalized((point - Position()) * Vec3(1, 0, 1)); direction != Vec3(0))
		SetRotation(direction);
}

void BattleUnit::LookAtOpponents() const
{
	LookAtCenterPos(_stage.GetRoundCenterPos(IsPlayer() ? eBattleUnitType::Monster : eBattleUnitType::Player).Position());
}

Task BattleUnit::RoundMoveUnit(Vec3 targetPos, Vec3 forward, float duration)
{
	return _motion->RoundMoveUnit(targetPos, forward, duration);
}

Task BattleUnit::RoundAppearUnit() { return _motion->RoundAppearUnit(); }

// Animation -------------------------------------------------------------------------------------------------------------

float BattleUnit::PlayAni(eAnimation aniType, const PlayOptions& options)
{
	// A copy, since a cut-scene above the unit may add mutes. It can't lift one: `||` keeps
	// whatever the caller had muted already.
	PlayOptions muted = options;
	// The cut-scene in whose slot it reacts has that blow's sounds and effects already.
	if (const auto* cutScene = Owner().FindAbove<DravixSkillCutScene>())
	{
		muted.ignoreEffect = muted.ignoreEffect || cutScene->kIgnoreEffect;
		muted.ignoreSnd = muted.ignoreSnd || cutScene->kIgnoreSnd;
	}
	const float length = Play(aniType, muted);
	// A refused state ends here, before the common sound, so nothing is heard for a pose that is
	// not seen.
	if (length <= 0)
		return 0;
	if (!muted.ignoreSnd)
		_sounds->PlayCommonSound(aniType);
	return length;
}

// The gate for PlayAni and SetAni. It gives 0 and leaves the model alone if the state is lacking,
// or if a dying figure is asked for anything but Die or DieIdle. HasAni also fails without a
// model, which is why GetAniEvent can be dereferenced further down.
float BattleUnit::Play(eAnimation aniType, PlayOptions options)
{
	// The player would freeze the model on a state that it lacks.
	if (!HasAni(aniType) || (_looks->IsDying() && aniType != eAnimation::Die && aniType != eAnimation::DieIdle))
		return 0;
	if (IsPlayer() && IsActionEffect())
	{
		// Decided anew for each state of an ally: one outside the table passes null and so
		// releases the camera from the bone. While the bone carries the camera there is no
		// cross-fade, as the view would travel through the blend of two poses.
		const bool carriesCamera = _actionEffectComp->IsCameraEffect(_action->CurrentAction(), aniType);
		_stage.GetDravixCamera().SetFollowBone(carriesCamera ? _camBone.Get() : nullptr);
		options.crossFade = options.crossFade && !carriesCamera;
	}
	AniEvent& model = *GetAniEvent();
	// A model still held on a frame is resumed first, or the pause would carry over into the new
	// state.
	if (model.isPauseFrame())
		model.Resume();
	const float length = model.PlayAni(aniType, options);
	if (_aniMatCtrl)
		_aniMatCtrl->PlayAni(model, aniType, length);
	if (FaceController* face = model.AniFace(); face != nullptr && aniType == eAnimation::BuffResponse)
		face->Smile(length);
	return length;
}

eAnimation BattleUnit::GetIdleAnim() const
{
	// Stun outranks sleep when both are present. The buffs come from `shown`, so the pose changes
	// with the picture and not earlier with the fighter.
	if (shown.BuffMgr.HasBuff(eBuffType::Stun))
		return eAnimation::Stun;
	return shown.BuffMgr.HasBuff(eBuffType::Sleep) ? eAnimation::Sleep : eAnimation::Idle01;
}

// Calls Play directly, so a cut-scene's mutes are not applied either. The refusal for dying
// figures still holds.
void BattleUnit::SetAni(eAnimation aniType) { Play(aniType, { .crossFade = false, .duration = 0, .normalizedTime = 1 }); }

void BattleUnit::PlayAniEndAni(eAnimation aniType, eAnimation following) { _unitResCtrl->PlayHitAni(aniType, following); }

bool BattleUnit::IsInAirPose() const
{
	// AirBorneEnd is left out: a figure that is already landing counts as standing on the ground,
	// for ShowDeath too.
	const eAnimation state = CurrentAni();
	return state == eAnimation::AirBorneStart || state == eAnimation::AirBorneIdle || state == eAnimation::AirBorneHit;
}

bool BattleUnit::IsInPushedPose() const
{
	const eAnimation state = CurrentAni();
	return state == eAnimation::KnockBackStart || state == eAnimation::KnockBackIdle || state == eAnimation::KnockBackHit;
}

bool BattleUnit::IsActionEffect() const { return _actionEffectComp && _camBone; }

// Runs in each late frame. With a standing neck at 1.5 and a sleeping one at 0.6, `_sunk` becomes
// 0.9: the HP bar drops by 0.9, and the height of the hit point is multiplied by 1 - 0.9 / 1.5 =
// 0.4. After waking, 0.9 at 4 metres a second is made up in about 0.23 seconds.
void BattleUnit::FollowPose()
{
	const bool isAsleep = CurrentAni() == eAnimation::Sleep;
	// Also keeps a zero standing height out of the division below. Once `_sunk` is back at 0 the
	// anchors are at rest, and awake figures cost nothing more.
	if (_standingNeck <= 0 || (!isAsleep && _sunk == 0))
		return;
	// At its deepest point it stays, or all that floats would nod with the sleeper.
	_sunk =
		isAsleep ? std::max(_sunk, _standingNeck - NeckHeight(*this)) : std::max(_sunk - kRise * GetWorld().FrameTime(), 0.0f);
	// Both places are worked out from the stored rest positions each time, so the offsets do not
	// add up over the frames.
	const UnitCustomInfo& info = *UnitInfo();
	HpBarGo->SetLocalPosition(info.HpBar - kUp * _sunk);
	const Vec3 hit = info.HitPos + kForward * info.BackFactor;
	HitPosGo->SetLocalPosition({ hit.x, hit.y * (1 - _sunk / _standingNeck), hit.z });
}

// Death and looks -------------------------------------------------------------------------------------------------------

void BattleUnit::ShowDeath(float landingFrames)
{
	// In the air the reactions bring the figure down and get Die as the state that follows. On the
	// ground the death starts at once, and `landingFrames` plays no part.
	if (IsInAirPose())
		_unitResCtrl->EndAirBorne(landingFrames, eAnimation::AirBorneEnd, eAnimation::Die);
	else
		PlayAniEndDead(eAnimation::Die);
}

void BattleUnit::PlayAniEndDead(eAnimation aniType) { _looks->PlayAniEndDead(aniType); }
void BattleUnit::PlayDead() { _looks->PlayDead(); }
// Either helper can hold the death: `_looks`, or the reactions while the figure is still falling.
bool BattleUnit::IsDissolveEff() const { return _looks->IsDying() || _unitResCtrl->IsFallingDead(); }

void BattleUnit::Reborn()
{
	// Reactions are cleared first, so that none goes on in the revived figure. `_looks` must
	// follow before PlayAni, because Play refuses the idle state as long as the figure is dying.
	_unitResCtrl->Clear();
	_looks->Reborn();
	SetPosition(StartPos); // it may have fallen where a blow left it
	PlayAni(GetIdleAnim(), { .crossFade = false });
}

void BattleUnit::BattleEnd()
{
	_action->Stop();
	_motion->Stop();
	_unitResCtrl->Clear();
	_unitResCtrl->StopHitAni();
	_looks->StopFade();
	HideAllBuffEffect();
}

void BattleUnit::SetActive(bool active)
{
	// An ally's bar stays visible even when its object is hidden, since IsPlayer alone makes the
	// condition true. An enemy's bar goes and comes with the object.
	Owner().SetActive(active);
	VisibleHpBar(active || IsPlayer());
}

bool BattleUnit::IsDrawn() const
{
	// A layer is a bit number in the mask: layer 9 tests the bit 512. Without a main camera
	// nothing counts as drawn.
	const Camera* camera = Camera::FindMain(GetWorld());
	return camera != nullptr && (camera->cullingMask & LayerMask(1) << Owner().Layer()) != 0;
}

void BattleUnit::SetUnitLayer(eLayer layer) const
{
	// Only these two layers decide about the shadow. With any other layer it stays as it was.
	if (layer == eLayer::Player || layer == eLayer::HideUnit)
		VisibleShadow(layer == eLayer::Player);
	ChangeLayer(Owner(), layer, MaskOf(eLayer::Effect, eLayer::BoneEffect));
}

void BattleUnit::SetUnitBuffEffectLayer(eLayer layer) { _effects->SetUnitBuffEffectLayer(layer); }
void BattleUnit::HideAllBuffEffect() { _effects->HideAllBuffEffect(); }
void BattleUnit::PlayUnitDissolve(float duration) { _looks->PlayUnitDissolve(duration); }
void BattleUnit::SetUnitDissolve(float threshold) const { _looks->SetUnitDissolve(threshold); }
void BattleUnit::SetAniEventAlpha(float alpha) const { _looks->SetAniEventAlpha(alpha); }
void BattleUnit::SetUnitMaterialsAlpha(float alpha) const { _looks->SetUnitMaterialsAlpha(alpha); }

// Widgets ---------------------------------------------------------------------------------------------------------------

void BattleUnit::VisibleHpBar(bool visible) const { _widgets->VisibleHpBar(visible); }
void BattleUnit::VisibleCursor(bool visible, eBattleActionType kind) const { _widgets->VisibleCursor(visible, kind); }
bool BattleUnit::IsVisibleCursor() const { return _widgets->IsVisibleCursor(); }
bool BattleUnit::IsVisibleMarker() const { return _widgets->IsVisibleMarker(); }

void BattleUnit::UpdateBuffHUD()
{
	_effects->UpdateBuffEffects();
	_widgets->Redraw();
}

// The helpers -----------------------------------------------------------------------------------------------------------

UnitAction& BattleUnit::Action() const { return *_action; }
UnitMotion& BattleUnit::Motion() const { return *_motion; }
UnitSounds& BattleUnit::Sounds() const { return *_sounds; }
UnitEffects& BattleUnit::Effects() const { return *_effects; }
UnitWidgets& BattleUnit::Widgets() const { return *_widgets; }
