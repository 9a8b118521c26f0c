/*
 * Drives the battle camera along timelines during skills. A SkillTimePath first samples its whole
 * timeline to plan the shots, then follows its owner in each late frame, correcting scale, lens
 * and framing after the animation has moved the camera. A RelationTimePath films several partners
 * at once and turns about the fight until they cover each other least. A SkillCamPath instead
 * moves the main camera itself along a curve. Whoever starts one has to end it, as lights, hidden
 * units and the rig's view are changed for the duration.
 */
#include "game/battle/scene/directors/SkillTimePath.h"

#include "engine/core/Text.h"
#include "game/battle/scene/directors/DirectorAssets.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/Bystanders.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitAction.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/characters/BattlePort.h"
#include "game/screens/director/Director.h"

static constexpr float kFarClip = 700;
static constexpr float kEndMargin = 0.1f; // seconds

static BattleView& View() { return BattleManager::Instance().View(); }

static void FitLens(VirtualCamera& camera)
{
	// With an action view of 30 degrees and a screen ratio of 1.2 the camera gets 36. Without a
	// battle port the template's value stays.
	if (const BattlePort* battle = BattlePort::Find())
		camera.fieldOfView = battle->ActionFOV() * ScreenFieldOfViewRatio();
}

static Lens LensOf(const VirtualCamera& camera)
{
	// The aspect is the main camera's, since that one draws what a virtual camera frames.
	return { camera.Owner().Position(), camera.Owner().Rotation(), camera.fieldOfView, View().Rig().kMainCamera->Aspect() };
}

/// Gives its virtual cameras.
static std::vector<VirtualCamera*> PrepareCameraTimeline(const Object& root)
{
	if (TimelinePlayer* player = root.Find<TimelinePlayer>())
	{
		// Holds the last picture until somebody stops or hides the path.
		player->wrap = eTimelineWrap::Hold;
		BindAudioTracks(*player);
	}
	const std::vector<VirtualCamera*> cameras = root.FindAllInTree<VirtualCamera>(true);
	for (VirtualCamera* camera : cameras)
	{
		FitLens(*camera);
		camera->farClip = kFarClip;
	}
	return cameras;
}

/// The blows end before their clip does. Until then the camera keeps those struck last in view.
static void AddStruck(
	std::vector<FramedFigure>& figures, const std::vector<BattleUnit*>& struck, std::vector<Ref<Component>>& last)
{
	// An empty list means that the blow is over, not that nobody matters: the former targets stay
	// until others are struck or the play starts anew.
	if (!struck.empty())
		last.assign(struck.begin(), struck.end());
	for (const Ref<Component>& unit : last)
		if (unit)
			figures.push_back(FigureOf(static_cast<const BattleUnit&>(*unit)));
}

static void RestoreLights()
{
	// Undoes together what a play may have changed. Stop and Hide come here only if the path was
	// playing, so it does not disturb the lights of another one.
	View().SetEnemiesHidden(false);
	View().Rig().Owner().Find<Bystanders>()->EndShot();
	View().VisibleLight(eBattleLightType::Unit);
	View().RotateMainLight(nullptr);
}

// SkillTimePath ---------------------------------------------------------------------------------------------------------

SkillTimePath* SkillTimePath::Load(const std::string& address)
{
	SkillTimePath* path = CreateDirector<SkillTimePath>(address);
	if (path != nullptr)
		path->Init();
	return path;
}

void SkillTimePath::Init()
{
	_cameras = PrepareCameraTimeline(Owner());
	_isPlaying = false;
}

void SkillTimePath::Rewind() const
{
	// Stopping sets the time back, showing puts the cameras into the pose of that time. Needs a
	// player.
	Player()->Stop();
	Player()->Show();
}

void SkillTimePath::ShowFirstCamera(bool show) const
{
	if (!_cameras.empty())
		_cameras.front()->Owner().SetActive(show);
}

void SkillTimePath::PlaySkillPath(BattleUnit& owner, BattleUnit* /*target*/)
{
	_owner = &owner;
	StandOnModel(Owner(), owner);
	if (kLookTargetType == eLoockTargetType::AllyAll)
	{
		// A shot of the whole team starts from the middle of its row, not from whoever acts: with
		// a distance of 4 it stands 4 in front of the centre. This replaces the place given just
		// above.
		const Object& center = View().GetRoundCenterPos(eBattleUnitType::Player);
		Owner().SetPosition(center.Position() + center.Forward() * kCenterAwayDist);
		Owner().SetRotation(center.Rotation());
	}
	// Without a player the path never counts as playing, and then nothing would switch this light
	// back.
	if (kLookTargetType != eLoockTargetType::Enemy && Player() != nullptr)
		View().VisibleLight(eBattleLightType::Buff);
	Start();
	// After Start, which alone decides whether the path plays.
	if (kLookTargetType == eLoockTargetType::AllyAll && owner.IsPlayer() && _isPlaying)
		View().SetEnemiesHidden(true);
}

void SkillTimePath::PlaySkillPath(const Object& from, const Object& to)
{
	// Without an owner there is nobody to follow, so neither shots are planned nor is the distance
	// adapted.
	_owner = nullptr;
	Owner().SetPosition(from.Position());
	Owner().LookAt(to.Position());
	Start();
}

void SkillTimePath::Start()
{
	// A return left over from the last play would otherwise switch this one off midway.
	StopReturnCamera();
	if (Player() == nullptr)
		return;
	View().StopCameraEffect();
	Owner().SetLocalScale(Vec3(1));
	ShowFirstCamera(true);
	_struck.clear();
	// The first plan is made without a turn, because LookPastGuardian measures on it how far to
	// turn.
	_turn = 0;
	PlanShots();
	LookPastGuardian();
	// Planning has left the timeline near its end.
	Rewind();
	View().RotateMainLight(kLightTr.Get());
	_isPlaying = true;
	Owner().SetActive(true);
	Player()->Play();
	if (kEndedViewType == eDravixViewType::TopView)
		_return.Start(HideAtEnd());
}

Task SkillTimePath::HideAtEnd()
{
	// Leaves a little before the end: a timeline of 2 seconds is left at 1.9, and one more step
	// follows.
	while (Player()->Time() + kEndMargin < Player()->Duration())
		co_await FixedStep();
	co_await FixedStep();
	View().Rig().TempViewType = kEndedViewType;
	Hide();
	View().Rig().SetCameraFOV(View().RoundFOV * ScreenFieldOfViewRatio());
}

void SkillTimePath::Stop()
{
	_owner = nullptr;
	// Taken and cleared in one go, so a second Stop changes nothing. Unlike Hide, it leaves the
	// object active, back at the first frame with its first camera off.
	if (!std::exchange(_isPlaying, false))
		return;
	StopReturnCamera();
	ShowFirstCamera(false);
	Rewind();
	// With NONE the rig is left as it is, for whoever takes over the view.
	if (kEndedViewType != eDravixViewType::NONE)
	{
		ReturnCameraToRig();
		View().Rig().SetSkillPathViewType(kEndedViewType);
	}
	RestoreLights();
}

void SkillTimePath::Hide()
{
	_owner = nullptr;
	if (std::exchange(_isPlaying, false))
		RestoreLights();
	// Only a visible path gives the camera back; hiding a hidden one must not end a shake of the
	// rig.
	if (Owner().IsActiveSelf())
		ReturnCameraToRig();
	Owner().SetActive(false);
	View().Rig().SetSkillPath(false);
	StopReturnCamera();
}

void SkillTimePath::ReturnToCamera() { _return.Start(ReturnAfterDuration()); }

Task SkillTimePath::ReturnAfterDuration()
{
	// Without a player the path is put away without a wait.
	co_await Seconds(Player() != nullptr ? Player()->Duration() : 0);
	Stop();
	Owner().SetActive(false);
}

Object* SkillTimePath::GetFirstFrameCamTr(const BattleUnit& owner)
{
	StandOnModel(Owner(), owner);
	if (_cameras.empty() || Player() == nullptr)
		return nullptr;
	Owner().SetActive(true);
	// Puts the timeline into its first frame so that the camera's pose can be read, while the
	// camera itself stays off and does not take over the view. The path remains active afterwards.
	Rewind();
	ShowFirstCamera(false);
	return &_cameras.front()->Owner();
}

void SkillTimePath::OnLateFrame()
{
	if (kFollowOwner && _owner && !_cameras.empty())
	{
		const auto& owner = static_cast<const BattleUnit&>(*_owner);
		// The cut is asked for first and in every frame, even with no shots left, because the
		// question also stores the direction for the next one. At each cut the next planned shot
		// tells the bystanders who would be in the way.
		if (IsCut() && !_shots.empty())
		{
			View().Rig().Owner().Find<Bystanders>()->StartShot(_shots.front());
			_shots.pop_front();
		}
		Follow(owner, owner.Position());
		return;
	}
	KeepDistance();
	for (VirtualCamera* camera : _cameras)
		FitLens(*camera);
}

/// As if the owner stood there. Gives what the first camera sees.
Lens SkillTimePath::Follow(const BattleUnit& owner, const Vec3& place)
{
	// The model may be off the unit's root, and that offset is kept: with the root at 1, the model
	// at 1.2 and a place at 5, the path stands at 5.2.
	StandOnModel(Owner(), owner);
	Owner().SetPosition(Owner().Position() + place - owner.Position());
	// Whoever turns from one enemy to the next would swing the camera into their row.
	if (kLookTargetType == eLoockTargetType::Enemy)
	{
		const Quat ahead = View().GetRoundCenterPos(owner.UnitType).Rotation();
		// Takes half of the unit's turn away from its row, then adds the turn past a guardian: for
		// a unit turned by 40 degrees and a turn of 10 the path looks 30 to the side.
		Owner().SetRotation(AxisAngle(kUp, _turn) * BlendNormalized(ahead, Owner().Rotation(), 0.5f));
	}
	// Scale and lens come before the framing, which measures with both.
	KeepDistance();
	for (VirtualCamera* camera : _cameras)
		FitLens(*camera);
	return KeepInFrame(owner, place);
}

/// Whoever acts, and whoever is struck, are not hidden behind the HUD. Of the team an enemy's shot shows only whom it strikes.
Lens SkillTimePath::KeepInFrame(const BattleUnit& owner, const Vec3& place)
{
	std::vector<FramedFigure> figures{ FigureOf(owner, place) };
	if (owner.IsPlayer())
		AddStruck(figures, owner.Action().Struck(), _struck);
	else
		for (const BattleUnit* pupil : BattleManager::Instance().Units().AllyUnitList())
			if (!pupil->IsDead() && !pupil->IsOnLayer(eLayer::HideUnit))
				figures.push_back(FigureOf(*pupil));
	// Moves the root and not the camera, whose local pose belongs to the timeline. The lens is
	// read again afterwards, so the caller gets the corrected view.
	Owner().SetPosition(Owner().Position() + StepToFrame(LensOf(*_cameras.front()), figures));
	return LensOf(*_cameras.front());
}

/// Whether the timeline has turned its camera at once since the last call. Its start is a cut, too.
bool SkillTimePath::IsCut()
{
	constexpr float kLeastDegrees = 40;
	// The local rotation is compared, so a turn of the owner or of the whole path is no cut. The
	// cosine of 40 degrees is about 0.77: a jump of 50 gives 0.64 and is a cut, one of 30 gives
	// 0.87 and is none.
	const Vec3 before = std::exchange(_direction, _cameras.front()->Owner().LocalRotation() * kForward);
	return dot(before, _direction) < std::cos(ToRadians(kLeastDegrees));
}

/// Looks through the whole timeline, to know before each of its shots who will be in it.
void SkillTimePath::PlanShots()
{
	constexpr float kStep = 0.1f;
	_shots.clear();
	const auto* owner = static_cast<const BattleUnit*>(_owner.Get());
	if (owner == nullptr || !kFollowOwner || _cameras.empty())
		return;
	// A zero direction gives a product of 0, which counts as a cut. Thus the first sample opens a
	// shot, and the list has a last element when lenses are added to it.
	_direction = Vec3(0);
	for (float time = 0; time < Player()->Duration(); time += kStep)
	{
		Player()->SetTime(time);
		Player()->Show();
		if (IsCut())
			_shots.emplace_back();
		// The owner may be filmed where it stands or where it is running to, so both are planned.
		// A shot of one second has about ten samples, hence about twenty lenses.
		for (const Vec3& place : { owner->Position(), owner->Action().Destination() })
			_shots.back().push_back(Follow(*owner, place));
	}
	// Makes the first frame of the real play a cut again, which takes the first shot from the
	// list.
	_direction = Vec3(0);
}

void SkillTimePath::LookPastGuardian()
{
	const auto* owner = static_cast<const BattleUnit*>(_owner.Get());
	const std::vector<BattleUnit*> struck = owner != nullptr ? owner->Action().Struck() : std::vector<BattleUnit*>();
	if (_shots.empty() || struck.empty() || kLookTargetType != eLoockTargetType::Enemy)
		return;
	// The last shot is taken for the one that shows the blow, and the lens in its middle for its
	// direction.
	const std::vector<Lens>& blow = _shots.back();
	_turn = View().TurnPastGuardian(*owner, *struck.front(), blow[blow.size() / 2].rotation * kForward);
	// The turn moves every camera, so the lenses of the first plan no longer hold. Without one
	// they do, and the second pass is spared.
	if (_turn != 0)
		PlanShots();
}

/// For the tallest whom the skill may strike.
static float RetreatFor(const BattleUnit& owner, const BattleUnit& target, eBattleAction action)
{
	float retreat = BattleView::RetreatFor(target);
	// A skill that can change its target must suit whoever is tallest on that side: with 1.1 for
	// the target and 1.4 for another living one it gives 1.4.
	if (const BattleUnitSkillParameter* skill = owner.GetFighter().GetUnitSkillParameter(action);
		skill != nullptr && skill->Skill_ChangeTarget > 0)
		for (const BattleUnit* other : BattleManager::Instance().Units().ActiveUnitList())
			if (other->IsPlayer() == target.IsPlayer() && !other->IsDead())
				retreat = std::max(retreat, BattleView::RetreatFor(*other));
	return retreat;
}

/// A shot towards a tall enemy is taken from further away, one of the unit itself is not.
void SkillTimePath::KeepDistance() const
{
	const auto* owner = static_cast<const BattleUnit*>(_owner.Get());
	const BattleUnit* target = owner != nullptr ? owner->GetMainTarget() : nullptr;
	if (target == nullptr || _cameras.empty())
		return;
	// For skills not aimed at an enemy the camera's own direction decides: only if it looks the
	// target's way does the target's size matter.
	const bool isTowardsTarget = kLookTargetType == eLoockTargetType::Enemy ||
		dot(_cameras.front()->Owner().Forward(), target->Position() - owner->Position()) > 0;
	// Scaling the root lengthens the camera's way from it: at 1.4, a camera 5 away stands 7 away.
	// The 1 is written, too, as the last frame may have left another scale.
	Owner().SetLocalScale(Vec3(isTowardsTarget ? RetreatFor(*owner, *target, kActionType) : 1));
}

// RelationTimePath ------------------------------------------------------------------------------------------------------

void RelationTimePath::Init()
{
	_roots.clear();
	for (const Ref<Object>& root : RootObjs)
	{
		// The second part of the name is the unit's id: "root_1203_a" belongs to unit 1203. Names
		// without a number there are skipped, and of two with the same id the first counts.
		const std::vector<std::string_view> parts = root ? Split(root->Name(), '_') : std::vector<std::string_view>();
		if (int tableID = 0; parts.size() >= 2 && TryParseInt(parts[1], tableID))
			_roots.try_emplace(tableID, root);
	}
	const std::vector<VirtualCamera*> cameras = PrepareCameraTimeline(Owner());
	_field = cameras.empty() ? nullptr : cameras.back();
	if (TimelinePlayer* player = Owner().Find<TimelinePlayer>(); player != nullptr && _field != nullptr)
	{
		// Looks ahead to the last frame to learn where the camera will end, then goes back to the
		// start. The pose is kept local, so it holds wherever the path is placed later.
		player->SetTime(player->Duration());
		player->Show();
		_endPosition = _field->Owner().LocalPosition();
		_endRotation = _field->Owner().LocalRotation();
		player->Stop();
		player->Show();
	}
}

void RelationTimePath::Play(const std::vector<BattleUnit*>& units)
{
	// The path must be placed before this call: later turns all start from this pose.
	_place = Owner().Position();
	_ahead = Owner().Rotation();
	_turn.reset();
	_targetUnitList.assign(units.begin(), units.end());
	_struck.clear();
	for (BattleUnit* unit : units)
	{
		// An unknown unit gets an empty entry here, which the checks below pass over.
		const Ref<Object> root = _roots[unit->TableId];
		if (UnitSyncForward* sync = root ? root->Find<UnitSyncForward>() : nullptr)
			sync->SyncForward(*unit);
		if (TimelinePlayer* player = Owner().Find<TimelinePlayer>(); player != nullptr && root)
			player->Bind(root->Name(), *unit);
	}
	// Frames the partners before the path becomes visible, so that its first picture is right
	// already.
	OnLateFrame();
	Owner().SetActive(true);
}

void RelationTimePath::Stop()
{
	_targetUnitList.clear();
	if (Owner().IsActiveSelf())
		ReturnCameraToRig();
	Owner().SetActive(false);
}

void RelationTimePath::Turn(float degrees)
{
	constexpr float kToFight = 3; // metres, from the middle of the team
	const Quat turn = AxisAngle(kUp, degrees);
	const Vec3 ahead = _ahead * kForward * kToFight;
	// Turns about a point 3 metres ahead, which stays in place. At 180 degrees the path stands 6
	// metres ahead and looks back. Since it starts from the stored pose, repeated calls do not add
	// up.
	Owner().SetPosition(_place + ahead - turn * ahead);
	Owner().SetRotation(turn * _ahead);
}

/// The least turn at which those who stay in their row stand before nobody, or else before as few as possible.
float RelationTimePath::FindFreeSight(const std::vector<FramedFigure>& staying, const std::vector<FramedFigure>& figures)
{
	constexpr float kStep = 6, kMost = 60; // degrees
	constexpr float kWeapon = 0.2f;        // metres, beside whoever holds it
	float best = 0;
	std::ptrdiff_t leastCovered = PTRDIFF_MAX;
	// Tries 0, 6, -6, 12, -12 and so on up to 60 and -60, thus from small turns to large ones.
	for (float turn = 0; std::abs(turn) <= kMost; turn = turn > 0 ? -turn : kStep - turn)
	{
		Turn(turn);
		Lens lens = LensOf(*_field);
		// Judged by the camera's last pose, not its present one, and after the same step that will
		// later keep the figures in the picture.
		lens.position = Owner().Position() + Owner().Rotation() * _endPosition;
		lens.rotation = Owner().Rotation() * _endRotation;
		lens.position += StepToFrame(lens, figures);
		std::ptrdiff_t covered = 0;
		for (FramedFigure front : staying)
		{
			// The figure is a copy, so the margin does not grow from one turn to the next.
			front.halfWidth += kWeapon;
			covered += std::ranges::count_if(figures, [&](const FramedFigure& other) { return Covers(lens, front, other); });
		}
		// Only a real gain replaces the best, so among equal turns the smallest wins.
		if (covered < leastCovered)
		{
			leastCovered = covered;
			best = turn;
		}
	}
	// The path is still turned to the last try; the caller has to apply the result.
	return best;
}

/// The partners, and whomever they strike, are hidden neither behind the HUD nor behind each other.
void RelationTimePath::KeepInFrame()
{
	constexpr float kHat = 0.2f; // metres, for whoever stays close to the camera
	std::vector<FramedFigure> figures, fight, staying;
	std::vector<BattleUnit*> struck;
	for (const Ref<Component>& partner : _targetUnitList)
		if (const auto* unit = static_cast<const BattleUnit*>(partner.Get()))
		{
			figures.push_back(FigureOf(*unit));
			figures.back().height += kHat;
			// The picture follows the partners where they are, whereas the free sight is judged
			// where they will strike. Whoever has no way to go counts as staying, and may stand
			// before the others.
			fight.push_back(FigureOf(*unit, unit->Action().Destination()));
			if (unit->Action().Destination() == unit->Position())
				staying.push_back(fight.back());
			// Partners may strike the same target, which must count once.
			for (BattleUnit* target : unit->Action().Struck())
				if (std::ranges::count(struck, target) == 0)
					struck.push_back(target);
		}
	AddStruck(figures, struck, _struck);
	// Chosen once for a play, in the first frame that knows who is struck, and then kept, so the
	// camera does not swing during the blows.
	if (!_turn && !struck.empty())
	{
		for (const BattleUnit* target : struck)
			fight.push_back(FigureOf(*target));
		_turn = FindFreeSight(staying, fight);
	}
	// Sets the path back to its stored pose before the step is added; otherwise the steps of all
	// frames would pile up.
	Turn(_turn.value_or(0));
	Owner().SetPosition(Owner().Position() + StepToFrame(LensOf(*_field), figures));
}

void RelationTimePath::OnLateFrame()
{
	if (_field != nullptr)
		KeepInFrame();
	// The partners' roots follow their models after the framing has moved the path, which might
	// have carried them along.
	for (const Ref<Component>& partner : _targetUnitList)
		if (const auto* unit = static_cast<const BattleUnit*>(partner.Get()); unit != nullptr && _roots[unit->TableId])
			StandOnModel(*_roots[unit->TableId], *unit);
}

// SkillCamPath ----------------------------------------------------------------------------------------------------------

void SkillCamPath::Init(BattleUnit& owner)
{
	_owner = owner.Owner();
	ResetCam();
}

bool SkillCamPath::IsPlaySkillPath(eBattleAction action) const
{
	return std::ranges::count(CamTypeList, action, &SkillCamType::actionType) > 0;
}

bool SkillCamPath::PlaySkillPath(eBattleAction action)
{
	std::vector<std::size_t> entries;
	for (std::size_t i = 0; i < CamTypeList.size(); ++i)
		if (CamTypeList[i].actionType == action)
			entries.push_back(i);
	// Without an entry for the action, a move that is still running goes on.
	if (entries.empty())
		return false;
	// With several entries for one action, chance decides: if they are at 1 and 4, either may be
	// played.
	_selIndex = entries[static_cast<std::size_t>(_random.Range(0, static_cast<int>(entries.size())))];
	_follow.Start(Follow(CamTypeList[_selIndex]));
	return true;
}

void SkillCamPath::ResetCam()
{
	StopFollowCamera();
	_isPlaying = false;
}

Task SkillCamPath::Follow(SkillCamType move)
{
	_isPlaying = true;
	bool follows = true; // the first frame always does
	// A following move has no end of its own and runs until it is stopped; any other runs for its
	// duration.
	for (float elapsed = 0; elapsed <= move.Duration || move.FollowCam; elapsed += GetWorld().FrameTime())
	{
		// Without FollowCam the path is put on the owner in the first frame only, and stays there
		// while the owner moves on.
		if (std::exchange(follows, move.FollowCam) && _owner)
		{
			Owner().SetPosition(_owner->Position());
			Owner().SetForward(_owner->Forward());
		}
		if (const Camera* camera = Camera::FindMain(GetWorld()); camera != nullptr && move.camPath)
		{
			// Half a second into a move of 2 seconds reads the curve at 0.25. From the duration on
			// the share is 1, which also keeps a duration of 0 from being divided by.
			const float share = elapsed < move.Duration ? move.Curve.At(elapsed / move.Duration) : 1;
			camera->Owner().SetPosition(move.camPath->PositionAt(share));
			camera->Owner().SetRotation(move.camPath->RotationAt(share));
		}
		co_await NextFrame();
	}
	// Without the reset flag the move still counts as playing after its end, until ResetCam is
	// called.
	_isPlaying = !move.ResetCamFlag;
}
