/*
 * Shows characters outside a battle and lets keys, mouse or touches try out their animations,
 * movements, gaze and victory scene. UnitTestScene prepares tables and settings and then calls the
 * scene's own Load, which places plain models through LoadUnit, or battle units on a BareField
 * through LoadBattleUnit. After that the frame methods read the input and drive what was loaded;
 * as Load may end early, they check their references first. The two classes at the top need no
 * tables and work on whatever their scene holds.
 */
#include "game/battle/scene/developer/ModelTests.h"

#include "engine/core/Log.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "game/battle/scene/directors/DirectorAssets.h"
#include "game/battle/scene/directors/WinDirector.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/characters/Spawn.h"

static constexpr const char* kNeckBone = "Bip001 Neck";

/// By how many degrees, from -180 to 180, the body would have to turn for its neck to face the point.
static float TurnTowards(const Object& body, const Object& neck, const Vec3& point)
{
	// The remainder picks the short way round: with the body at 170 degrees and the point at -170,
	// the difference of -340 becomes a turn of 20.
	return std::remainder(-GetAngle(neck.Position(), point) - ToEuler(body.Rotation()).y, 360.0f);
}

void CharacterTest::OnFrame()
{
	constexpr float kZoomPerPixel = World::kFixedStep * 4;
	constexpr float kPanPerPixel = World::kFixedStep * 0.1f;
	Camera& camera = *Camera::FindMain(GetWorld());
	const std::vector<Touch>& touches = GetWorld().Get<Input>().Touches();
	if (touches.size() >= 2)
	{
		const Vec2 apart = touches[0].position - touches[1].position;
		// Taking the movements off the distance gives the distance of the frame before. Fingers
		// that were 200 pixels apart and are now 180 give +20, which widens the view; spreading
		// them narrows it.
		const float pinch = length(apart - (touches[0].delta - touches[1].delta)) - length(apart);
		camera.fieldOfView = std::clamp(camera.fieldOfView + pinch * kZoomPerPixel, 20.0f, 100.0f);
	}
	else if (touches.size() == 1 && touches[0].phase == eTouchPhase::Moved)
	{
		// The camera moves with the finger's x and against its y, within fixed bounds; its depth
		// stays.
		const Vec3 moved = camera.Owner().Position() + Vec3(touches[0].delta.x, -touches[0].delta.y, 0) * kPanPerPixel;
		camera.Owner().SetPosition({ std::clamp(moved.x, -3.0f, 2.0f), std::clamp(moved.y, 0.2f, 2.0f), moved.z });
	}
}

void CharFaceRotateTest::OnSceneStart()
{
	// What the template names is kept; only empty parts are filled in.
	kTestUnitTrans = kTestUnitTrans ? kTestUnitTrans.Get() : &Owner();
	kUnitSkeletalTrans = kUnitSkeletalTrans ? kUnitSkeletalTrans.Get() : Owner().FindBelow("Bip001 Spine");
	kNeckTrans = kNeckTrans ? kNeckTrans.Get() : Owner().FindBelow(kNeckBone);
	_face = kSkinnedMeshRenderer.Get();
	// Without a face from the template, the first mesh with a left_eyes shape is taken, and later
	// ones are passed over.
	for (SkinnedRenderer* mesh : Owner().FindAllInTree<SkinnedRenderer>())
		if (!_face && mesh->FindBlendShape("left_eyes") >= 0)
			_face = mesh;
	_leftEyeIdx = _face ? _face->FindBlendShape("left_eyes") : -1;
	_rightEyeIdx = _face ? _face->FindBlendShape("right_eyes") : -1;
	if (!kNeckTrans || !kUnitSkeletalTrans || _leftEyeIdx < 0 || _rightEyeIdx < 0)
	{
		Log::Error("The model of " + Owner().Name() + " lacks its neck, its spine or its eye shapes");
		// Switched off, because OnLateFrame would otherwise use -1 as the index of a shape.
		SetEnabled(false);
	}
}

void CharFaceRotateTest::OnLateFrame()
{
	if (!_face || !kNeckTrans || !kUnitSkeletalTrans || !kTestUnitTrans)
		return;
	const float turn = TurnTowards(*kTestUnitTrans, *kNeckTrans, kTargetTrans->Position());
	// The eyes take the turn up to the limit, the neck takes the rest. With a limit of 50, a turn
	// of 70 sets the left shape to 100, the right to 0, and leaves 20 to the neck; a turn of -25
	// sets the right shape to 50 and leaves nothing.
	const float byEyes = std::clamp(turn, -kLimitAngle, kLimitAngle);
	_face->SetBlendShapeWeight(_leftEyeIdx, std::max(0.0f, byEyes * 100 / kLimitAngle));
	_face->SetBlendShapeWeight(_rightEyeIdx, std::max(0.0f, -byEyes * 100 / kLimitAngle));
	// The spine's own yaw is taken off, so that the neck does not add it to the turn.
	kNeckTrans->SetLocalRotation(AxisAngle(kUp, turn - byEyes - ToEuler(kUnitSkeletalTrans->LocalRotation()).y));
}

// Scenes with table rows --------------------------------------------------------------------------------------------------

Task UnitTestScene::Init()
{
	// Scenes that load no units skip the tables and keep the settings as they are.
	if (!HasUnits())
		co_return;
	co_await PrepareDeveloperScene();
	// Has to come before Load, since the settings decide how detailed the models are.
	_settings.emplace();
	co_await Load();
}

void UnitTestScene::OnTeardown()
{
	_settings.reset();
	// DravixMovementTest can leave the scale at 0.2.
	GetWorld().SetTimeScale(1);
}

void UnitTestScene::Place(DravixUnit& unit, const Vec3& position, const Quat& rotation) const
{
	unit.Owner().SetLocalPose(position, rotation, Vec3(1));
	unit.SetShadow();
	unit.SetSDFLight(kMainLight.Get());
}

DravixUnit* UnitTestScene::LoadUnit(int tableId, bool isBoss, int weaponTID) const
{
	const GameTable& tables = *GameInfo::Instance().GameTable;
	DravixUnit* unit = nullptr;
	// The flag alone chooses the table: a boss ID is never looked up among the units, nor the
	// other way round.
	if (const BossRow* boss = isBoss ? tables.FindBoss(tableId) : nullptr)
		unit = CreateDravixUnit(*boss, true);
	else if (const UnitRow* row = isBoss ? nullptr : tables.FindUnit(tableId))
		unit = CreateDravixUnit(*row, weaponTID, true);
	else
		Log::Error("There is no unit " + std::to_string(tableId));
	if (unit == nullptr)
		return nullptr;
	Place(*unit, kStartPos, FromEuler(kStartRot));
	unit->GetAniEvent()->PlayAni(eAnimation::Idle01);
	return unit;
}

TaskOf<BattleUnit*> UnitTestScene::LoadBattleUnit(BareField& field, int tableId, bool isBoss, eBattleUnitType side) const
{
	constexpr int kOtherUnitId = 1000; // a unit does not turn to its own id
	const bool isMain = side == eBattleUnitType::Player;
	BattleUnit* unit = co_await field.Spawn(tableId, isBoss, side, isMain ? 0 : kOtherUnitId);
	if (unit == nullptr)
		Log::Error("There is no unit " + std::to_string(tableId));
	// A unit without AniEvent counts as not loaded, so the callers use GetAniEvent() of what they
	// get without a check.
	if (unit == nullptr || unit->GetAniEvent() == nullptr)
		co_return nullptr;
	const Object& mark = field.GetRoundCenterPos(side);
	Place(*unit, mark.Position(), isMain ? FromEuler(kStartRot) : mark.Rotation());
	// DravixMovementTest starts its movements here and sends the unit back here.
	unit->StartPos = mark.Position();
	unit->SetRenderingLight(0); // these scenes have one light for all
	co_return unit;
}

DravixAniTest::DravixAniTest()
{
	kStartPos = { -12, 0, 0 };
	kStartRot = { 0, 90, 0 };
}

Task DravixAniTest::Load()
{
	// Weapon IDs are built from the unit's: unit 21 with index 3 asks for weapon 2103.
	_battleUnit = LoadUnit(UnitTableID, bIsBoss, UnitWeaponIndex + UnitTableID * 100);
	if (!_battleUnit)
		co_return;
	_battleUnit->Owner().SetName(_battleUnit->GetBundleName());
	_camBoneTr = _battleUnit->GetBoneByName("Bone_cam");
}

void DravixAniTest::OnFrame()
{
	const Input& input = GetWorld().Get<Input>();
	// Comparing with != flips the flag in the frame of the key press and keeps it in all others.
	kIsFollowingCamBone = kIsFollowingCamBone != input.WentDown(eKey::C);
	// Neither key, or both at once, changes nothing.
	if (!_battleUnit || input.WentDown(eKey::Left) == input.WentDown(eKey::Right))
		return;
	AniEvent& animation = *_battleUnit->GetAniEvent();
	const EventTable& states = animation.dicAniEvent();
	if (states.empty())
		return;
	// Going back adds the size less one, as the index is unsigned and must not fall below 0: of 10
	// states, Left leads from 0 to 9, and Right from 9 to 0.
	_state = (_state + (input.WentDown(eKey::Right) ? 1 : states.size() - 1)) % states.size();
	Log::Info(states[_state].info.stateName);
	// A state whose name is not in eAnimation is logged and counted, but not played.
	if (eAnimation state{}; TryEnumFromName(states[_state].info.stateName, state))
		_endAni.Start(EndAniPlay(animation.PlayAni(state)));
}

Task DravixAniTest::EndAniPlay(float delay)
{
	co_await Seconds(delay);
	// Asked again, because the unit may have gone during the wait.
	if (_battleUnit)
		_battleUnit->GetAniEvent()->PlayAni(kEndPlayAni);
}

void DravixAniTest::OnLateFrame()
{
	const bool rides = kIsFollowingCamBone && _camBoneTr;
	// Without a camera bone the fixed view is used, whatever the flag says.
	const Object& view = rides ? *_camBoneTr : *kTopViewTrans;
	Camera::FindMain(GetWorld())
		->Owner()
		.SetLocalPose(view.Position(), view.Rotation() * AxisAngle(kUp, rides ? 180 : 0), Vec3(1));
}

Task DravixMovementTest::Load()
{
	_field.emplace(Owner(), kStartPos, kTargetLoadPos);
	// The target comes first: without it the other unit is not loaded, as every movement is
	// measured from the target.
	_targetUnit = co_await LoadBattleUnit(*_field, TargetUnitTableID, false, eBattleUnitType::Monster);
	if (!_targetUnit)
		co_return;
	_targetUnit->Owner().SetName("TargetObject");
	_battleUnit = co_await LoadBattleUnit(*_field, UnitTableID, bIsBoss, eBattleUnitType::Player);
}

void DravixMovementTest::OnFrame()
{
	if (!_battleUnit || !_targetUnit)
		return;
	const Input& input = GetWorld().Get<Input>();
	if (input.WentDown(eKey::F1))
		GetWorld().SetTimeScale(1);
	if (input.WentDown(eKey::F2))
		GetWorld().SetTimeScale(0.2f);
	const std::vector<const UnitMovement*> movements = _battleUnit->Motion().FindMovement();
	if (input.WentDown(eKey::Space))
		for (const UnitMovement* movement : movements)
			Log::Info(EnumText(movement->kActionType) + ": " + EnumText(movement->kMovementType));
	// The counter runs on and wraps by the remainder: three movements play as 0, 1, 2, 0.
	if (input.WentDown(eKey::Right) && !movements.empty())
		_playing.Start(Play(*movements[_next++ % movements.size()]));
}

// The movement is held by reference over the waits, so it must stay alive until the task ends.
Task DravixMovementTest::Play(const UnitMovement& movement)
{
	const bool goesHome = movement.kMovementType == eMovementType::Move_Back || movement.kMovementType == eMovementType::Tel_Back;
	// Measured in the target's own axes, so the spot turns with the target.
	const Vec3 beforeTarget = _targetUnit->Owner().ToWorld({ movement.TargetToOffset, 0, movement.TargetToDistance });
	// Each movement starts at the end opposite to its goal: one that leads home begins before the
	// target, all others at StartPos.
	_battleUnit->SetPosition(goesHome ? beforeTarget : _battleUnit->StartPos);
	Task move = _battleUnit->Motion().PlayMovement(movement, goesHome ? _battleUnit->StartPos : beforeTarget, _targetUnit);
	co_await move;
	if (movement.kAfterAni != eAnimation::None)
		co_await Pause(_battleUnit->PlayAni(movement.kAfterAni, { .ignoreEvent = true }));
	_battleUnit->PlayIdleAni();
}

Task NeckRotTestScene::Load()
{
	if (!kLookAtTargetObj)
		co_return Log::Error("NeckRotTestScene needs a kLookAtTargetObj or a TestModel");
	_field.emplace(Owner(), kStartPos, kLookAtTargetObj->Position());
	_battleUnit = co_await LoadBattleUnit(*_field, UnitTableID, bIsBoss, eBattleUnitType::Player);
	if (_battleUnit)
		_lookAtUnit = co_await LoadBattleUnit(*_field, UnitTableID, bIsBoss, eBattleUnitType::Monster);
	// Empty if either copy failed, as the second is only loaded after the first.
	if (!_lookAtUnit)
		co_return;
	_lookAtUnit->Owner().SetParent(kLookAtTargetObj.Get());
	// Set after the parent, because the pose is relative to it: zero puts the copy exactly on the
	// target object.
	_lookAtUnit->Owner().SetLocalPose(Vec3(0), FromEuler(Vec3(0)), Vec3(1));
	_battleUnit->Motion().SetNeckTarget(_lookAtUnit.Get());
	_lookAtUnit->Motion().SetNeckTarget(_battleUnit.Get());
	// Runs after both neck targets are set; each unit then looks at the neck bone of the other.
	for (const BattleUnit* unit : _field->GetActiveUnits())
		if (const BattleUnit* target = unit->Motion().NeckTarget())
			unit->GetAniEvent()->SetLookAtIK(true, target->GetAniEvent()->kNeckBoneTr.Get());
}

void NeckRotTestScene::Orbit(const Object& around) const
{
	const Input& input = GetWorld().Get<Input>();
	// The right button wins over the pointer. With 0 the camera does not turn, but it still looks
	// at the centre.
	const float direction = input.FindTouch(Input::kRightButton) ? -1 : input.IsPointerDown() ? 1 : 0;
	const Vec3 center = around.Position() + kViewOffset;
	Object& camera = Camera::FindMain(GetWorld())->Owner();
	camera.SetPosition(center + AxisAngle(kUp, direction * kRotateSpeed * GetWorld().FrameTime()) * (camera.Position() - center));
	camera.LookAt(center);
}

void NeckRotTestScene::OnFrame()
{
	// Does not compete with OnLateFrame for the camera: with a TestModel, HasUnits() is false and
	// no units are loaded.
	if (_battleUnit && _lookAtUnit)
		Orbit(_battleUnit->Owner());
}

void NeckRotTestScene::OnLateFrame()
{
	if (!TestModel)
		return;
	Orbit(*TestModel);
	if (!NeckTr)
		NeckTr = TestModel->FindBelow(kNeckBone);
	if (!NeckTr)
		return;
	const float turn = TurnTowards(*TestModel, *NeckTr, Camera::FindMain(GetWorld())->Owner().Position());
	// With RotSpeed 0.25 and 40 degrees to go, the neck turns 10 degrees in this frame and 7.5 in
	// the next; with 1 it is there at once.
	NeckTr->SetLocalRotation(BlendSpherical(NeckTr->LocalRotation(), AxisAngle(kUp, turn), Clamp01(RotSpeed)));
}

void NeckRotTestScene::RotationFromTarget(const Vec3& euler, const Vec3& target) const
{
	Object& camera = Camera::FindMain(GetWorld())->Owner();
	camera.SetPosition(target - FromEuler(euler) * kForward * glm::distance(Owner().Position(), target));
	camera.LookAt(target);
}

Task DravixWindirectorTest::Load()
{
	constexpr size_t kCompanions = 3;
	_battleUnit = LoadUnit(UnitTableID, bIsBoss);
	if (!_battleUnit)
		co_return;
	// A companion that cannot be loaded is left out, and the next one takes its place in the list.
	for (size_t index = 0; index < std::min(AllyUnitIds.size(), kCompanions); index++)
		if (const DravixUnit* ally = LoadUnit(AllyUnitIds[index], false))
			_allyUnitList.emplace_back(ally->Owner());
	WinDirector* director = CreateDirector<WinDirector>(_battleUnit->GetBundleName() + "/WinDirector/WinDirector.prefab");
	if (director == nullptr)
		director = CreateDirector<WinDirector>("Director/WinDirector.prefab");
	if (director == nullptr)
		co_return Log::Error("There is no victory director");
	// Set last of all that Space needs: a filled _director means that _battleUnit was loaded too.
	_director = director->Owner();
	_director->SetLocalPose(kStartPos, FromEuler(kStartRot), Vec3(1));
	director->Init();
	PlayWinDirector(*director);
}

void DravixWindirectorTest::OnFrame()
{
	if (_director && GetWorld().Get<Input>().WentDown(eKey::Space))
		PlayWinDirector(*_director->Find<WinDirector>());
}

void DravixWindirectorTest::PlayWinDirector(const WinDirector& director)
{
	const std::vector<Object*>& roots = director.kAllyRootTrList;
	// Index 0 is the main unit, index n the companion n - 1. With three roots, a third companion
	// has none and is hidden; the main unit is shown even without a root, where it stands.
	for (size_t index = 0; index <= _allyUnitList.size(); index++)
	{
		Object& figure = index == 0 ? _battleUnit->Owner() : *_allyUnitList[index - 1];
		figure.SetActive(index == 0 || index < roots.size());
		if (index < roots.size())
			figure.SetLocalPose(roots[index]->Position(), roots[index]->Rotation(), Vec3(1));
	}
	_winIdleCr.Start(WaitWinIdle(_battleUnit->GetAniEvent()->PlayAni(eAnimation::Win)));
	// Off and on again before Play, so that a repeat also goes through activation.
	director.Owner().SetActive(false);
	director.Owner().SetActive(true);
	director.Play(kMainLight.Get());
}

Task DravixWindirectorTest::WaitWinIdle(float delay)
{
	co_await Seconds(delay);
	_battleUnit->GetAniEvent()->PlayAni(eAnimation::WinIdle);
}
