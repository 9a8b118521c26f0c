/*
 * Directs the battle's picture: the camera rig's pose and field of view, who is visible, the
 * lights and the switch to cut-scenes. Init has to run first, because it finds the rig and records
 * the camera masks that are restored later. SetCameraActionUnits frames a turn, and
 * PlaySkillCameraEffect may then run a glide or a zoom as a task in `_cameraEffect`;
 * StopCameraEffect ends that task and shows hidden enemies again. Cut-scenes and the hiding of
 * enemies both write the culling mask, so the latter leaves it alone while a cut-scene plays.
 */
#include "game/battle/scene/flow/BattleView.h"

#include "game/battle/scene/effects/EffectManager.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/Bystanders.h"
#include "game/battle/scene/flow/PictureFrame.h"
#include "game/battle/scene/level/DravixBackground.h"
#include "game/battle/scene/level/StageLevel.h"
#include "game/battle/scene/units/BossUnit.h"
#include "game/battle/scene/units/UnitAction.h"
#include "game/battle/scene/widgets/HUDResMgr.h"
#include "game/core/AppMgr.h"
#include "game/rules/BattleRules.h"
#include "game/rules/RandomPicks.h"
#include "game/state/GameInfo.h"

using enum eDravixViewType;

static constexpr Vec3 kMainLightEuler{ 4.3f, 13.2f, -3 };
static constexpr Vec3 kUnitShadowEuler{ 62, 71, -3 };
// Half a turn from the unit shadow's yaw, 71 + 180 = 251, so that shadows fall to the opposite
// side under the buff light.
static constexpr Vec3 kBuffShadowEuler{ 62, 251, -3 };
static constexpr float kLiftPerMetre = 0.8f;           // of the action camera's aim, before a tall boss
static constexpr float kRetreatPerMetre = 0.5f;        // share of its distance, so that the pupils stay in view
static constexpr float kRetreatInNarrowWindows = 0.5f; // of what they lack in width
// Up to this height an enemy needs no extra room. RetreatFor uses it as a divisor, HeightAboveView
// as the zero point.
static constexpr float kTallestInView = 2.4f;
static constexpr Vec3 kPupilsHead{ 0, 1.3f, 0 };
static constexpr float kWithNumber = 0.6f; // metres to either side of a pupil
static constexpr float kInRow = 1.5f;      // metres from one's place
static constexpr LayerMask kDirectorLayers = MaskOf(eLayer::Director, eLayer::DirectorPlayer, eLayer::DirectorBackground);

// At least 1, so a smaller ratio leaves the field of view as it is.
static float ScreenRatio() { return std::max(AppMgr::Instance().FieldOfViewRatio, 1.0f); }

/// The last entry serves all positions after it.
static Vec3 OffsetFor(const std::vector<Vec3>& offsets, int posIndex)
{
	// With three offsets, position 4 gives min(4, 2) = 2, the third entry.
	return offsets.empty() ? Vec3(0) : offsets[std::min(static_cast<size_t>(posIndex), offsets.size() - 1)];
}

float BattleView::RetreatFor(const BattleUnit& target)
{
	// A target 3.6 tall gives 3.6 / 2.4 = 1.5, which PlayZoom uses to stand further off. Smaller
	// ones give 1, so the camera does not move closer for them.
	return target.UnitInfo() != nullptr ? std::max(target.UnitInfo()->Height / kTallestInView, 1.0f) : 1;
}

/// Metres by which the round's tallest enemy would reach behind the boss bar in the action view. The fallen count too, so
/// that the camera keeps its place for the whole round.
static float HeightAboveView(const BattleRoster& units)
{
	UnitList enemies = units.ActiveUnitList();
	if (BossUnit* boss = units.FindBoss())
		enemies.push_back(boss); // after its intro that list is still empty
	// Starting from the limit keeps the result from going negative: a tallest enemy of 3.4 gives
	// 1, while one of 2 gives 0. A boss that is in the list twice does no harm to a maximum.
	float tallest = kTallestInView;
	for (const BattleUnit* unit : enemies)
		if (!unit->IsPlayer() && unit->UnitInfo() != nullptr)
			tallest = std::max(tallest, unit->UnitInfo()->Height);
	return tallest - kTallestInView;
}

void BattleView::Init()
{
	World& world = _battle.GetWorld();
	_dravixCamera = world.FindFirst<DravixCamera>();
	if (!_dravixCamera)
		throw std::runtime_error("The battle scene has no DravixCamera.");
	// StopCameraEffect and Zoom use this component without checking for null, so it has to exist
	// before the first shot.
	Rig().Owner().GetOrAdd<Bystanders>();
	// Recorded while the camera is still untouched. PlayDirector and SetEnemiesHidden go back to
	// these values, so taking them later could make a reduced mask permanent.
	_cameraCullMask = Rig().kMainCamera->cullingMask;
	_effectLayers = Rig().kMainCamera->effectLayers;
	kBuffLight = Rig().kBuffLight.Get();
	kWinLight = Rig().kWinLight.Get();
	for (const Ref<Light>& light : { kBuffLight, kWinLight })
		if (light)
			light->Owner().SetActive(false);
	if (const Object* unitLight = world.Find("UnitLight"))
		kMainLight = unitLight->Find<Light>();
	if (kMainLight)
		kMainLight->Owner().SetLocalPose(Vec3(0), FromEuler(kMainLightEuler), Vec3(1));
}

void BattleView::SetRoundInfo(const Vec3& position, const Quat& rotation, float fov)
{
	RoundPos = position;
	RoundRot = rotation;
	// Stored without the ratio, which ApplyFieldOfView multiplies in again: 45 at a ratio of 1.5
	// is kept as 30, and shows as 36 if the ratio later becomes 1.2.
	RoundFOV = fov / ScreenRatio(); // the window may change its shape during the round
}

Object& BattleView::GetRoundCenterPos(eBattleUnitType side) const
{
	return _battle.Level().GetCenterTransform(_battle.Layout(), side);
}

Vec3 BattleView::GetCenterPosByUnitType(eBattleUnitType side, float targetDist) const
{
	const Object& root = GetRoundCenterPos(side);
	return root.Position() + root.Forward() * targetDist;
}

// The action view ---------------------------------------------------------------------------------------------------------

void BattleView::ApplyFieldOfView() const
{
	// Both values are free of the screen's ratio, so it is applied once, here.
	Rig().SetCameraFOV((Rig().GetViewType() == ActionView ? _battle.ActionFOV : RoundFOV) * ScreenRatio());
}

void BattleView::SetViewType(eDravixViewType view)
{
	// The view type goes first, because SetUnitLayer reads it to decide who is visible and which
	// field of view applies.
	Rig().SetViewType(view);
	SetUnitLayer(_battle.CurrentUnit());
}

void BattleView::SetCamEffect()
{
	BattleHud::Tell(&BattleHud::SetCamEffectIcon);
	BattleUnit* unit = _battle.CurrentUnit();
	// In an enemy's turn the camera belongs to the pupil it is aiming at.
	if (unit != nullptr && !unit->IsPlayer())
		unit = unit->GetMainTarget();
	if (unit == nullptr)
		return;
	SetCameraActionUnit(unit);
	Rig().SetCameraTween(Rig().GetViewType() == ActionView);
}

void BattleView::SetCameraActionUnit(BattleUnit* unit)
{
	if (unit != nullptr)
		SetCameraActionUnits({ unit });
}

void BattleView::SetCameraActionUnits(const std::vector<BattleUnit*>& allies)
{
	if (allies.empty())
		return;
	// The ally with the highest PosIndex decides, since the action view hides the allies placed
	// after the framed one. With places 1 and 3 it frames 3, and 1 stays visible.
	BattleUnit* unit = *std::ranges::max_element(allies, {}, &BattleUnit::PosIndex);
	// Stopped before the new pose is set; a running move would overwrite that pose in its next
	// frame.
	StopCameraEffect();
	_displayUnit = unit;
	SetUnitLayer(unit);
	for (BattleUnit* ally : allies)
		ShowUnit(*ally);
	const StageLevel& level = _battle.Level();
	// Stored cameras count places from 1, so PosIndex 0 asks for 1. A stored pose is used as it
	// is, without the calculation below.
	if (const auto stored = level.GetCameraPosAndRot(_battle.Layout(), unit->PosIndex + 1, _random))
	{
		Rig().SetActionViewRotation(FromEuler(stored->kCamRot));
		Rig().SetActionViewPosition(stored->kCamPos);
		return;
	}
	const Vec3 center = OffsetFor(GetBattleConfig().BattleCameraCenterOffset, unit->PosIndex);
	// For an enemy 3.4 tall this is 1: the aim rises by 0.8, and the eye retreats to at least 1.5
	// times its distance.
	const float excess = HeightAboveView(_battle.Units());
	const Vec3 aim =
		GetRoundCenterPos(eBattleUnitType::Monster).ToWorld({ -center.x, center.y + excess * kLiftPerMetre, center.z });
	const Vec3 offset = OffsetFor(GetBattleConfig().BattleCameraOffset, unit->PosIndex);
	const float backFactor = unit->UnitInfo() ? unit->UnitInfo()->BackFactor : 0;
	// It backs away along the line through the pupil's head, who so hides no more of the enemies than from nearby.
	const Vec3 fromHead = Vec3(offset.x * ScreenRatio(), offset.y, offset.z + backFactor) - kPupilsHead;
	// A narrow window shows more of a tall boss, too. Both together would end in the scenery behind the team.
	const float retreat = std::max(1 + excess * kRetreatPerMetre, Blend(1.0f, ScreenRatio(), kRetreatInNarrowWindows));
	// The larger of the two retreats is taken, not their product. With an excess of 1 and a ratio
	// of 1.6 they are 1.5 and 1.3, so the eye stands 1.5 times as far from the head, still on the
	// same line.
	const Vec3 eye = level.GetRoundTransform(_battle.Layout(), eBattleUnitType::Player, unit->PosIndex)
						 .ToWorld(kPupilsHead + fromHead * retreat);
	// The camera supplies what is not replaced below, such as the aspect. Its own pose may still
	// be that of another view.
	Lens lens = Lens::Of(*Rig().kMainCamera);
	lens.position = eye;
	lens.rotation = LookRotation(aim - eye) * AxisAngle(kForward, GetBattleConfig().BattleCameraTweenZRot);
	lens.fieldOfView = _battle.ActionFOV * ScreenRatio();
	std::vector<FramedFigure> row;
	// Measured at their StartPos, so the framing does not depend on who happens to be running at
	// the moment.
	for (const BattleUnit* ally : _battle.Units().AllyUnitList())
		if (!ally->IsDead() && ally->PosIndex <= unit->PosIndex)
			row.push_back(FigureOf(*ally, ally->StartPos));
	for (const BattleUnit* enemy : _battle.Units().ActiveUnitList())
		if (enemy->IsBoss) // the fallen one, too: the camera keeps its place for the whole round
			row.push_back(FigureOf(*enemy, enemy->StartPos));
	Rig().SetActionViewRotation(lens.rotation);
	// StepToFrame corrects the position alone; the rotation stays as computed from the aim.
	Rig().SetActionViewPosition(lens.position + StepToFrame(lens, row));
}

void BattleView::SetCameraEnemy(const BattleUnit& actor, BattleUnit* target)
{
	if (!actor.IsPlayer() && target != nullptr && target->IsPlayer())
		SetCameraActionUnit(target);
}

BattleUnit* BattleView::DisplayUnit() const { return static_cast<BattleUnit*>(_displayUnit.Get()); }

void BattleView::ShowUnit(BattleUnit& unit)
{
	if (unit.IsPlayer())
		SetVisible(unit, true);
}

void BattleView::ShowAllUnit()
{
	for (BattleUnit* ally : _battle.Units().AllyUnitList())
		ShowUnit(*ally);
}

void BattleView::SetPlayerUnitLayer(BattleUnit& target)
{
	// For a pupil at place 1, places 0 and 1 are shown and 2 is hidden. For an enemy all allies
	// are shown.
	for (BattleUnit* ally : _battle.Units().AllyUnitList())
		SetVisible(*ally, !target.IsPlayer() || ally->PosIndex <= target.PosIndex);
}

void BattleView::SetUnitLayer(BattleUnit* target)
{
	if (Rig().GetViewType() != ActionView)
		ShowAllUnit();
	else if (target != nullptr)
		SetPlayerUnitLayer(*target);
	// Needed even when `target` is null, because the field of view depends on the view type and
	// not on the unit.
	ApplyFieldOfView();
}

// Moves -------------------------------------------------------------------------------------------------------------------

float BattleView::PlaySkillCameraEffect(BattleUnit& target, const SkillCameraMove& move)
{
	// Close-ups need a pupil as target and the skill camera effects switched on. Without both, the
	// cases below fall back to a wider view or do nothing.
	const bool isCloseUp = target.IsPlayer() && IsSkillCameraEffect();
	switch (move.type)
	{
	case eSkillCameraType::NONE:
		break;
	case eSkillCameraType::LOOK_TARGET_ZOOM_IN:
	case eSkillCameraType::LOOK_TARGET_ZOOM_CUT:
		// ZOOM_CUT plays even with the effects switched off, ZOOM_IN does not. Neither zooms in on
		// a pupil.
		if (!target.IsPlayer() && (IsSkillCameraEffect() || move.type == eSkillCameraType::LOOK_TARGET_ZOOM_CUT))
			PlayZoom(target, move);
		break;
	case eSkillCameraType::LOOK_FRONT:
		// Unlike the next two cases, this one has no fallback: without a close-up the camera stays
		// where it is.
		return isCloseUp ? PlayGlide(target, move) : 0;
	case eSkillCameraType::LOOK_BACK:
	case eSkillCameraType::LOOK_FRONT_CENTER:
		if (isCloseUp)
			return PlayGlide(target, move);
		[[fallthrough]];
	case eSkillCameraType::LOOK_ROUND:
		LookRound(true);
		break;
	case eSkillCameraType::LOOK_ACTION_UNIT:
		// For a close-up the allies' visibility is left as it was; otherwise all of them are
		// shown.
		LookRound(!isCloseUp);
		break;
	}
	// Glides report their length. A zoom runs on in `_cameraEffect` while the caller gets 0.
	return 0;
}

void BattleView::LookRound(bool showAllies)
{
	// Happens even if the view then stays the same, so a running move ends in either case.
	StopCameraEffect();
	// The temporary view is laid over the action view alone, and never over another temporary one.
	if (Rig().TempViewType != NONE || Rig().GetViewType() != ActionView)
		return;
	Rig().TempViewType = TopView;
	ApplyFieldOfView();
	if (showAllies)
		ShowAllUnit();
}

void BattleView::StopCameraEffect()
{
	// Cancelled before EndShot: a Zoom still waiting for its cut could otherwise start a new shot
	// afterwards.
	_cameraEffect.Cancel();
	SetEnemiesHidden(false);
	if (_dravixCamera)
		Rig().Owner().Find<Bystanders>()->EndShot();
}

void BattleView::EndSkillPaths() const
{
	for (const BattleUnit* unit : _battle.Units().ActiveUnitList())
		unit->Action().Cinematics().HideSkillPath();
}

void BattleView::SetEnemiesHidden(bool hidden)
{
	// A repeated call changes nothing. The flag is recorded even without a camera.
	if (std::exchange(_hidesEnemies, hidden) == hidden || !_dravixCamera)
		return;
	// The mask below takes out the enemies' own layers, but buff effects lie on the Effect layer,
	// so they have to be moved separately.
	for (BattleUnit* unit : _battle.Units().ActiveUnitList())
		if (!unit->IsPlayer() && !unit->IsOnLayer(eLayer::HideUnit))
			unit->SetUnitBuffEffectLayer(hidden ? eLayer::HideUnit : eLayer::Effect);
	// During a cut-scene the mask belongs to PlayDirector; writing it here would replace the
	// director's layers.
	if (_isSkillCutScene)
		return;
	constexpr LayerMask kEnemies = MaskOf(eLayer::Enemy, eLayer::TargetEnemy);
	Rig().kMainCamera->cullingMask = hidden ? LayerMask(_cameraCullMask & ~kEnemies) : _cameraCullMask;
}

float BattleView::PlayGlide(BattleUnit& target, const SkillCameraMove& move)
{
	const BattleConfig& config = GetBattleConfig();
	const bool isFront = move.type == eSkillCameraType::LOOK_FRONT;
	const bool isBack = move.type == eSkillCameraType::LOOK_BACK;
	Vec3 start = isFront ? config.LOOK_FRONT_CAM_START_OFFSET
		: isBack         ? config.LOOK_BACK_CAM_START_OFFSET
						 : config.LOOK_FRONT_CENTER_START_OFFSET;
	Vec3 end = isFront ? config.LOOK_FRONT_CAM_END_OFFSET
		: isBack       ? config.LOOK_BACK_CAM_END_OFFSET
					   : config.LOOK_FRONT_CENTER_END_OFFSET;
	const float duration =
		GetCameraRndData(GameInfo::Instance(), move.type, move.unitTID, start, end, config.SKILL_CAM_EFFECT_DURATION);

	// Front and back glides are relative to the target itself. The centre glide is relative to the
	// middle of its side, whichever member is the target.
	const Object& anchor = isFront || isBack ? target.Owner() : GetRoundCenterPos(target.UnitType);
	// Until here both ends are offsets local to the anchor. What follows, from the aim at the
	// enemies to the framing, needs world positions.
	start = anchor.ToWorld(start);
	end = anchor.ToWorld(end);
	// Half a turn from the anchor's own facing, so the camera looks back at whoever stands there.
	Quat rotation = anchor.Rotation() * AxisAngle(kUp, 180);
	std::optional<Vec3> lookAt;
	if (isBack)
		rotation = LookRotation(GetCenterPosByUnitType(eBattleUnitType::Monster) - start);
	else
	{
		VisibleLight(eBattleLightType::Buff);
		SetVisibleHPHUD(false, eCompareType::Equal, eBattleUnitType::Monster);
		ShowAllUnit(); // seen from the front, nobody is in the way
	}
	if (!isFront && !isBack)
	{
		std::vector<FramedFigure> team;
		for (const BattleUnit* ally : _battle.Units().AllyUnitList())
			if (!ally->IsDead())
			{
				team.push_back(FigureOf(*ally, ally->StartPos));
				// A fixed width takes the place of the figure's own, to leave room for the number
				// beside each pupil.
				team.back().halfWidth = kWithNumber;
			}
		// Each end is corrected by itself, as the step that brings the team into the picture at
		// the start need not be enough at the end.
		for (Vec3* place : { &start, &end })
			*place += StepToFrame({ *place, rotation, _battle.ActionFOV * ScreenRatio(), Rig().kMainCamera->Aspect() }, team);
	}
	if (isFront)
	{
		// Without a neck bone it looks at a point one unit above the target's position. In Move, a
		// `lookAt` takes precedence over the rotations.
		const Object* neck = target.GetAniEvent() ? static_cast<Object*>(target.GetAniEvent()->kNeckBoneTr.Get()) : nullptr;
		lookAt = neck != nullptr ? neck->Position() : target.Position() + kUp;
	}
	_cameraEffect.Start(Move({ start, rotation }, { end, rotation }, duration, lookAt));
	return duration;
}

/// The lens, moved to show the attackers' blow, and also where they are now if they are still on their way.
static Lens Framed(Lens lens, const std::vector<Ref<BattleUnit>>& attackers, bool areOnTheirWay)
{
	std::vector<FramedFigure> figures;
	// Weak references are tested again here, as an attacker may have gone while Zoom was waiting.
	for (const Ref<BattleUnit>& attacker : attackers)
		if (attacker)
		{
			if (areOnTheirWay)
				figures.push_back(FigureOf(*attacker));
			figures.push_back(FigureOf(*attacker, attacker->Action().Destination()));
			for (const BattleUnit* struck : attacker->Action().Struck())
				figures.push_back(FigureOf(*struck));
		}
	lens.position += StepToFrame(lens, figures);
	return lens;
}

/// Lets attackers run from the row's own view until they are nearly there, and then cuts to the blow. Others it follows all the
/// way. Whoever waits meanwhile is in the whole of a shot or not at all.
static Task Zoom(DravixCamera& rig, Lens blow, float travelTime, bool isFromView, std::vector<Ref<BattleUnit>> attackers)
{
	constexpr float kCutAt = 0.6f; // of the way
	constexpr float kPush = 0.3f, kPushSeconds = 0.5f;
	// A run of 1 second is watched for 0.6 seconds before the cut. Attackers who do not start from
	// the view, or need no time, get the cut at once.
	if (isFromView && travelTime > 0)
		co_await Seconds(travelTime * kCutAt);
	// Computed after the wait, so that it takes in the attackers where they are by now and not
	// where they set out.
	Lens first = Framed(blow, attackers, true);
	const Lens last = Framed(blow, attackers, false);
	// The first position lies 0.3 behind along the line of sight, which makes the shot a slow push
	// forward.
	first.position -= blow.rotation * kForward * kPush;
	rig.Owner().Find<Bystanders>()->StartShot({ first, last });
	rig.SetActionViewRotation(blow.rotation);
	// After a cut the push takes 0.5 seconds. Otherwise it lasts as long as the run, but no less:
	// 0.8 stays 0.8, and 0.2 becomes 0.5.
	const float duration = isFromView ? kPushSeconds : std::max(kPushSeconds, travelTime);
	for (float elapsed = 0;; elapsed += rig.GetWorld().FrameTime())
	{
		const float t = Clamp01(elapsed / duration);
		rig.SetActionViewPosition(Blend(first.position, last.position, Ease(eEasing::EaseOutQuad, t)));
		// Tested after the position is set, so the last frame lies exactly on the end point.
		if (t >= 1)
			co_return;
		co_await NextFrame();
	}
}

// Gives the degrees by which to turn `direction` about the vertical, so that a living boss who is
// not struck does not block the view of the blow. 0 means that nothing is in the way.
float BattleView::TurnPastGuardian(const BattleUnit& attacker, const BattleUnit& target, const Vec3& direction) const
{
	constexpr float kCloseBy = 3;                                // metres
	constexpr float kFromField = 25, kFromBlow = 40, kMost = 60; // degrees
	if (glm::distance(attacker.Action().Destination(), target.Position()) > kCloseBy)
		return 0; // whoever shoots would be far outside of the picture
	const Object& field = GetRoundCenterPos(attacker.UnitType);
	// The signed angle from the field's forward axis: 0 straight ahead, positive towards its
	// right.
	const auto angleOf = [&field](const Vec3& way) {
		return ToDegrees(std::atan2(dot(way, field.Right()), dot(way, field.Forward())));
	};
	const std::vector<BattleUnit*> struck = attacker.Action().Struck();
	for (const BattleUnit* guardian : _battle.Units().ActiveUnitList())
	{
		const Vec3 beside = guardian->Position() - target.Position();
		// Passed over are the dead, the target, whoever is struck as well, and a boss further
		// behind the target than half its own width, since it cannot cover the blow.
		if (!guardian->IsBoss || guardian->IsDead() || guardian == &target || std::ranges::count(struck, guardian) > 0 ||
			dot(beside, direction) > FigureOf(*guardian).halfWidth)
			continue;
		// The side of the target on which the boss stands. The view is turned to that same side,
		// and `blow` is counted as positive towards it.
		const float side = dot(beside, field.Right()) > 0 ? 1.0f : -1.0f;
		const float blow = angleOf(target.Position() - attacker.Action().Destination()) * side;
		// With the direction at 10, the blow at 5 and the boss on the right, this is max(10, 45,
		// 25) = 45, so the turn is 45 - 10 = 35. A blow at 30 would ask for 70, is held to 60, and
		// turns by 50.
		const float angle = std::max({ std::abs(angleOf(direction)), blow + kFromBlow, kFromField });
		return side * std::min(angle, kMost) - angleOf(direction);
	}
	return 0;
}

void BattleView::PlayZoom(const BattleUnit& target, const SkillCameraMove& move)
{
	Vec3 zoom{ GetBattleConfig().LOOK_TARGET_ZOOM_IN_FACTOR, GetBattleConfig().LOOK_TARGET_ZOOM_IN_HEIGHT_FACTOR,
		0 }; // distance, height
	Vec3 unused{ 0 };
	GetCameraRndData(GameInfo::Instance(), move.type, move.unitTID, zoom, unused, 0);
	// Zero for both distance and height means no zoom for this move.
	if (zoom.x == 0 && zoom.y == 0)
		return;
	zoom *= RetreatFor(target);
	const Vec3 aim = move.targetVec.value_or(target.Position());
	Vec3 direction = Normalized(aim - Rig().actionView->Position());
	std::vector<Ref<BattleUnit>> attackers;
	// Remains true with no attacker at all. One who has left its place, or is cut off by the
	// picture, makes it false for the whole group.
	bool isFromView = true; // and not from outside of it, or from one enemy to the next
	for (BattleUnit* unit : _battle.Units().ActiveUnitList())
		if (unit->IsPlayer() && unit->Action().IsAway()) // several may attack together
		{
			attackers.emplace_back(unit);
			isFromView &= glm::distance(unit->Position(), unit->StartPos) < kInRow &&
				IsWhole(Lens::Of(*Rig().kMainCamera), FigureOf(*unit));
		}
	const auto distance = [&aim](const Ref<BattleUnit>& unit) { return glm::distance(unit->Action().Destination(), aim); };
	// The attacker who strikes from farthest away decides. If that is someone shooting from beyond
	// 3 metres, TurnPastGuardian gives 0 and the view is not turned for the others either.
	if (const auto farthest = std::ranges::max_element(attackers, {}, distance); farthest != attackers.end())
		direction = AxisAngle(kUp, TurnPastGuardian(**farthest, target, direction)) * direction;
	Lens blow = Lens::Of(*Rig().kMainCamera);
	// `zoom.x` is the distance back from the aim and `zoom.y` the height above it. The rotation
	// follows `direction` and not the aim, so raising the camera does not tilt it.
	blow.position = aim - direction * zoom.x + kUp * zoom.y;
	blow.rotation = LookRotation(direction);
	// The task outlives this call, so it gets the lens by value and takes over the list of
	// attackers.
	_cameraEffect.Start(Zoom(Rig(), blow, move.moveDelay, isFromView, std::move(attackers)));
}

Task BattleView::Move(Pose from, Pose to, float duration, std::optional<Vec3> lookAt)
{
	// By game time, as the figure moves that it follows.
	for (float elapsed = 0;; elapsed += _battle.GetWorld().FrameTime())
	{
		// A duration of 0 jumps straight to the end pose, without a division by zero.
		const float t = duration > 0 ? Clamp01(elapsed / duration) : 1;
		Rig().SetActionViewPosition(Blend(from.position, to.position, t));
		// Aimed anew each frame, as the angle to a fixed point changes while the camera travels.
		if (lookAt)
			Rig().SetActionViewLookAt(*lookAt);
		else
			Rig().SetActionViewRotation(BlendNormalized(from.rotation, to.rotation, t));
		if (t >= 1)
			co_return;
		co_await NextFrame();
	}
}

void BattleView::PlayCamShake(eCameraShakeType type, float duration, float amount) const
{
	// Dropped in the action view, for the overload with a curve as well.
	if (Rig().GetViewType() != ActionView)
		Rig().PlayCamShake(type, duration, amount);
}

void BattleView::PlayCamShake(eCameraShakeType type, const Curve& curve, float duration) const
{
	if (Rig().GetViewType() != ActionView)
		Rig().PlayCamShakeCurve(type, duration, curve);
}

// Cut-scenes --------------------------------------------------------------------------------------------------------------

void BattleView::SetSkillCutScene(bool isPlaying)
{
	// A cut-scene also ends when the scene is torn down.
	if (std::exchange(_isSkillCutScene, isPlaying) == isPlaying || !_dravixCamera)
		return;
	PlayDirector(isPlaying);
	SetVisibleHPHUD(!isPlaying, eCompareType::None, eBattleUnitType::None);
	HUDResMgr::Instance().Show(!isPlaying);
	if (isPlaying)
		HUDResMgr::Instance().HideAll();
	// Once the battle has ended, the HUD is no longer told about cut-scenes.
	if (!_battle.IsGameEnded())
		BattleHud::Tell(&BattleHud::PlayCutScene, isPlaying);
	if (const DravixBackground* background = _battle.BackGroundObj())
	{
		background->SetVisiblePostprocess(!isPlaying);
		background->SetActiveFog(!isPlaying);
	}
	// The start ends here; what follows restores the picture after a cut-scene. The flag is
	// already set, so VisibleLight leaves the main light's state alone.
	if (isPlaying)
		return VisibleLight(eBattleLightType::Unit);
	// Drops a pace that a director may have set through OverrideTimeScale.
	_battle.Speed().RefeshTimeScale();
	VisibleMainLight(true);
	VisibleLight(eBattleLightType::Unit);
	// Puts the top view back to the pose that SetRoundInfo stored.
	Rig().SetTopViewPosition(RoundPos);
	Rig().SetTopViewRotation(RoundRot);
	SetUnitLayer(_battle.CurrentUnit()); // whoever was blessed has been revealed for it
}

void BattleView::PlayDirector(bool on)
{
	Camera& camera = *Rig().kMainCamera;
	// Both masks change together, so that effects outside the director's layers disappear along
	// with the figures.
	camera.cullingMask = on ? kDirectorLayers : _cameraCullMask;
	camera.effectLayers = on ? kDirectorLayers : _effectLayers;
	Rig().SetCameraTween(!on && Rig().GetViewType() == ActionView);
}

// Pupils qualify even when fallen or inactive, whereas an enemy must be alive and active for its
// bar to change.
void BattleView::SetVisibleHPHUD(bool visible, eCompareType compare, eBattleUnitType unitType) const
{
	// Not the active list: that is empty while a round opens.
	for (const BattleUnit* unit : _battle.Units().All())
		if ((unit->IsPlayer() || (!unit->IsDead() && unit->IsActive())) &&
			CompareCheckWithValue(compare, unit->UnitType, unitType))
			unit->VisibleHpBar(visible);
}

// Lights ------------------------------------------------------------------------------------------------------------------

/// Shadows fall to the same side as those of the place. A low sun makes them no longer: they would lie across the others.
static Vec3 UnitShadowEuler(const DravixBackground* place)
{
	Vec3 euler = kUnitShadowEuler;
	if (place && place->kMainLight)
		euler.y = ToEuler(place->kMainLight->Owner().Rotation()).y;
	return euler;
}

// If there is no buff light, a request for it is treated like one for the unit light, and the
// figures keep a light.
void BattleView::VisibleLight(eBattleLightType type) const
{
	// A figure takes one directional light only, so the two take turns.
	const bool isBuff = type == eBattleLightType::Buff && kBuffLight;
	if (kBuffLight)
		kBuffLight->Owner().SetActive(isBuff);
	if (kMainLight && !_isSkillCutScene)
		kMainLight->Owner().SetActive(!isBuff);
	// Inactive figures are passed over, so one that appears later does not have its light set by
	// this call.
	for (const BattleUnit* unit : _battle.Units().All())
		if (unit->IsActive())
		{
			unit->SetSDFLight(isBuff ? kBuffLight.Get() : kMainLight.Get());
			unit->SetShadowRotation(FromEuler(isBuff ? kBuffShadowEuler : UnitShadowEuler(_battle.BackGroundObj())));
		}
}

void BattleView::VisibleMainLight(bool visible) const
{
	if (kMainLight)
		kMainLight->Owner().SetActive(visible);
	if (const DravixBackground* background = _battle.BackGroundObj(); background && background->kMainLight)
		background->kMainLight->Owner().SetActive(visible);
}

void BattleView::RotateMainLight(const Object* target) const
{
	if (!kMainLight)
		return;
	const float yaw = ToEuler(_battle.Level().GetLayout(_battle.Layout()).Owner().Rotation()).y;
	// A layout with a yaw of 90 leaves the light's own angles unchanged. At 180 its yaw becomes
	// 13.2 + 90 = 103.2, so the light keeps its angle to the layout. A target's rotation replaces
	// all of this.
	kMainLight->Owner().SetRotation(target != nullptr ? target->Rotation() : FromEuler(kMainLightEuler + Vec3(0, yaw - 90, 0)));
}
