#include "game/battle/scene/developer/ModelTests.h"

#include "engine/core/Log.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/SkinnedRenderer.h"
#include "game/battle/scene/developer/DravixTest.h"
#include "game/battle/scene/directors/DirectorAssets.h"
#include "game/battle/scene/directors/WinDirector.h"
#include "game/characters/Spawn.h"
#include "game/characters/model/UnitMovement.h"
#include "game/state/GameInfo.h"

void CharacterTest::OnFrame()
{
	constexpr float kZoomPerPixel = World::kFixedStep * 4;
	constexpr float kPanPerPixel = World::kFixedStep * 0.1f;
	Camera& camera = *Camera::FindMain(GetWorld());
	const std::vector<Touch>& touches = GetWorld().Get<Input>().Touches();
	if (touches.size() >= 2)
	{
		const Vec2 apart = touches[0].position - touches[1].position;
		const float pinch = length(apart - (touches[0].delta - touches[1].delta)) - length(apart);
		camera.fieldOfView = std::clamp(camera.fieldOfView + pinch * kZoomPerPixel, 20.0f, 100.0f);
	}
	else if (touches.size() == 1 && touches[0].phase == eTouchPhase::Moved)
	{
		const Vec3 moved = camera.Owner().Position() + Vec3(touches[0].delta.x, -touches[0].delta.y, 0) * kPanPerPixel;
		camera.Owner().SetPosition({ std::clamp(moved.x, -3.0f, 2.0f), std::clamp(moved.y, 0.2f, 2.0f), moved.z });
	}
}

void CharFaceRotateTest::OnLateFrame()
{
	Object* neck = Owner().FindBelow("Bip001 Neck");
	if (neck == nullptr)
		return;
	const Vec3 way = Owner().ToLocal(kTargetTrans->Position());
	const float turn = ToDegrees(std::atan2(way.x, way.z));
	const float byEyes = std::clamp(turn, -kLimitAngle, kLimitAngle);
	for (SkinnedRenderer* face : Owner().FindAllInTree<SkinnedRenderer>())
		for (const auto& [shape, side] : { std::pair{ "left_eyes", 1.0f }, std::pair{ "right_eyes", -1.0f } })
			if (const int index = face->FindBlendShape(shape); index >= 0)
				face->SetBlendShapeWeight(index, std::max(0.0f, side * byEyes * 100 / kLimitAngle));
	neck->SetRotation(AxisAngle(kUp, turn - byEyes) * neck->Rotation());
}

// Scenes with table rows --------------------------------------------------------------------------------------------------

Task UnitTestScene::Init()
{
	if (UnitTableID == 0)
		co_return;
	co_await PrepareDeveloperScene();
	_battleUnit = LoadUnit(UnitTableID, bIsBoss, kStartPos, kStartRot);
	if (_battleUnit)
		OnUnitLoaded(*MainUnit());
}

DravixUnit* UnitTestScene::MainUnit() const { return static_cast<DravixUnit*>(_battleUnit.Get()); }

DravixUnit* UnitTestScene::LoadUnit(int tableId, bool isBoss, const Vec3& position, const Vec3& euler) const
{
	const GameTable& tables = *GameInfo::Instance().GameTable;
	DravixUnit* unit = nullptr;
	if (const BossRow* boss = isBoss ? tables.FindBoss(tableId) : nullptr)
		unit = CreateDravixUnit(*boss, true);
	else if (const UnitRow* row = isBoss ? nullptr : tables.FindUnit(tableId))
		unit = CreateDravixUnit(*row, WeaponTID(), true);
	else
		Log::Error("There is no unit " + std::to_string(tableId));
	if (unit == nullptr)
		return nullptr;
	unit->Owner().SetLocalPose(position, FromEuler(euler), Vec3(1));
	unit->SetShadow();
	unit->SetSDFLight(kMainLight.Get());
	unit->GetAniEvent()->PlayAni(eAnimation::Idle01);
	return unit;
}

void DravixAniTest::OnUnitLoaded(DravixUnit& unit)
{
	unit.Owner().SetName(unit.GetBundleName());
	_camBoneTr = unit.GetBoneByName("Bone_cam");
}

void DravixAniTest::OnFrame()
{
	const Input& input = GetWorld().Get<Input>();
	kIsFollowingCamBone = kIsFollowingCamBone != input.WentDown(eKey::C);
	if (!MainUnit() || input.WentDown(eKey::Left) == input.WentDown(eKey::Right))
		return;
	AniEvent& animation = *MainUnit()->GetAniEvent();
	const EventTable& states = animation.dicAniEvent();
	if (states.empty())
		return;
	_state = (_state + (input.WentDown(eKey::Right) ? 1 : states.size() - 1)) % states.size();
	Log::Info(states[_state].info.stateName);
	if (eAnimation state{}; TryEnumFromName(states[_state].info.stateName, state))
		_endAni.Start(EndAniPlay(animation.PlayAni(state)));
}

Task DravixAniTest::EndAniPlay(float delay)
{
	co_await Seconds(delay);
	if (MainUnit())
		MainUnit()->GetAniEvent()->PlayAni(kEndPlayAni);
}

void DravixAniTest::OnLateFrame()
{
	const bool rides = kIsFollowingCamBone && _camBoneTr;
	const Object& view = rides ? *_camBoneTr : *kTopViewTrans;
	Camera::FindMain(GetWorld())
		->Owner()
		.SetLocalPose(view.Position(), view.Rotation() * AxisAngle(kUp, rides ? 180 : 0), Vec3(1));
}

void DravixMovementTest::OnUnitLoaded(DravixUnit&)
{
	if (const DravixUnit* target = LoadUnit(TargetUnitTableID, false, kTargetLoadPos, { 0, 180, 0 }))
		target->Owner().SetName("TargetObject");
}

void DravixMovementTest::OnFrame()
{
	const Input& input = GetWorld().Get<Input>();
	if (input.WentDown(eKey::F1))
		GetWorld().SetTimeScale(1);
	if (input.WentDown(eKey::F2))
		GetWorld().SetTimeScale(0.2f);
	if (input.WentDown(eKey::Space) && MainUnit())
		for (const UnitMovement* movement : MainUnit()->Owner().FindAllInTree<UnitMovement>())
			Log::Info(EnumText(movement->kMovementType));
}

void NeckRotTestScene::OnUnitLoaded(DravixUnit& unit)
{
	const DravixUnit* other = LoadUnit(UnitTableID, bIsBoss, kLookAtTargetObj->Position(), ToEuler(kLookAtTargetObj->Rotation()));
	if (other == nullptr)
		return;
	unit.GetAniEvent()->SetNeckBone();
	other->GetAniEvent()->SetNeckBone();
	unit.GetAniEvent()->SetLookAtIK(true, other->GetAniEvent()->kNeckBoneTr.Get());
	other->GetAniEvent()->SetLookAtIK(true, unit.GetAniEvent()->kNeckBoneTr.Get());
}

void NeckRotTestScene::OnFrame()
{
	const Input& input = GetWorld().Get<Input>();
	const float direction = input.FindTouch(Input::kRightButton) ? -1 : input.IsPointerDown() ? 1 : 0;
	const Vec3 center = kStartPos + kViewOffset;
	Object& camera = Camera::FindMain(GetWorld())->Owner();
	camera.SetPosition(center + AxisAngle(kUp, direction * kRotateSpeed * GetWorld().FrameTime()) * (camera.Position() - center));
	camera.LookAt(center);
}

void DravixWindirectorTest::OnUnitLoaded(DravixUnit& unit)
{
	constexpr size_t kCompanions = 3;
	for (size_t index = 0; index < std::min(AllyUnitIds.size(), kCompanions); index++)
		if (const DravixUnit* ally = LoadUnit(AllyUnitIds[index], false, kStartPos, kStartRot))
			_allyUnitList.emplace_back(ally->Owner());
	WinDirector* director = CreateDirector<WinDirector>(unit.GetBundleName() + "/WinDirector/WinDirector.prefab");
	if (director == nullptr)
		director = CreateDirector<WinDirector>("Director/WinDirector.prefab");
	if (director == nullptr)
		return Log::Error("There is no victory director");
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
	for (size_t index = 0; index <= _allyUnitList.size(); index++)
	{
		Object& figure = index == 0 ? MainUnit()->Owner() : *_allyUnitList[index - 1];
		figure.SetActive(index == 0 || index < roots.size());
		if (index < roots.size())
			figure.SetLocalPose(roots[index]->Position(), roots[index]->Rotation(), Vec3(1));
	}
	_winIdleCr.Start(WaitWinIdle(MainUnit()->GetAniEvent()->PlayAni(eAnimation::Win)));
	director.Owner().SetActive(false);
	director.Owner().SetActive(true);
	director.Play(kMainLight.Get());
}

Task DravixWindirectorTest::WaitWinIdle(float delay)
{
	co_await Seconds(delay);
	MainUnit()->GetAniEvent()->PlayAni(eAnimation::WinIdle);
}
