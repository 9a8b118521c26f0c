/// Scenes for looking at a character's model outside a battle: `dravix --scene DravixAniTest`, DravixMovementTest,
/// NeckRotTestScene, NeckRotModelTest, CharacterTest and DravixWindirectorTest. Each scene's template names the units.
#pragma once

#include "engine/render/Light.h"
#include "engine/render/SkinnedRenderer.h"
#include "game/battle/scene/developer/BareField.h"

class UnitMovement;
class WinDirector;

/// Pinching zooms the main camera, dragging pans it.
class CharacterTest : public Component
{
	COMPONENT(CharacterTest)

	void OnFrame() override;
};

/// Turns a model's eyes towards a target, and beyond the limit its neck too. A template cannot name what lies inside a
/// model, so the parts that it leaves empty are looked for below this object.
class CharFaceRotateTest : public Component
{
public:
	FIELDS(CharFaceRotateTest, kSkinnedMeshRenderer, kTestUnitTrans, kUnitSkeletalTrans, kTargetTrans, kNeckTrans, kLimitAngle)

	Optional<SkinnedRenderer> kSkinnedMeshRenderer; // the face
	Optional<Object> kTestUnitTrans;
	Optional<Object> kUnitSkeletalTrans; // the spine, whose twist the neck undoes
	Object* kTargetTrans = nullptr;
	Optional<Object> kNeckTrans;
	float kLimitAngle = 50;

private:
	void OnSceneStart() override;
	void OnLateFrame() override;

	Ref<SkinnedRenderer> _face;
	int _leftEyeIdx = -1;
	int _rightEyeIdx = -1;
};

/// What the scenes with table rows share.
class UnitTestScene : public PreparesScene
{
public:
	FIELDS(UnitTestScene, UnitTableID, bIsBoss, kMainLight, kStartPos, kStartRot)

	Task Init() final;

	int UnitTableID = 0; // 0 loads nothing
	bool bIsBoss = false;
	Optional<Light> kMainLight;
	Vec3 kStartPos{ 0 };
	Vec3 kStartRot{ 0 };

protected:
	/// The tables are there.
	virtual Task Load() = 0;
	virtual bool HasUnits() const { return UnitTableID != 0; }
	void OnTeardown() override;

	// Both give null, with a logged error, without the row or the model.

	DravixUnit* LoadUnit(int tableId, bool isBoss, int weaponTID = 0) const;
	/// The main unit stands for the allies, the other one for the enemies.
	TaskOf<BattleUnit*> LoadBattleUnit(BareField& field, int tableId, bool isBoss, eBattleUnitType side) const;

private:
	void Place(DravixUnit& unit, const Vec3& position, const Quat& rotation) const;

	std::optional<FSaveData> _settings; // stands in for the player's: empty, so that models come in full detail
};

/// Left and Right step through the model's states; C switches between its camera bone and the fixed view.
class DravixAniTest : public UnitTestScene
{
	FIELDS(DravixAniTest, UnitWeaponIndex, kIsFollowingCamBone, kTopViewTrans, kEndPlayAni)

public:
	DravixAniTest();

private:
	Task Load() override;
	void OnFrame() override;
	void OnLateFrame() override;
	Task EndAniPlay(float delay);

	int UnitWeaponIndex = 0;
	bool kIsFollowingCamBone = false;
	Object* kTopViewTrans = nullptr;
	eAnimation kEndPlayAni = eAnimation::Idle01;
	Ref<DravixUnit> _battleUnit;
	Ref<Object> _camBoneTr;
	size_t _state = 0;
	TaskSlot _endAni;
};

/// A battle unit and its target. Space logs the unit's movements and Right plays the next; F1 and F2 set the time scale to 1
/// and 0.2.
class DravixMovementTest : public UnitTestScene
{
	FIELDS(DravixMovementTest, TargetUnitTableID, kTargetLoadPos)

	Task Load() override;
	void OnFrame() override;
	Task Play(const UnitMovement& movement);

	int TargetUnitTableID = 1;
	Vec3 kTargetLoadPos{ 0, 0, 7 };
	std::optional<BareField> _field;
	Ref<BattleUnit> _battleUnit;
	Ref<BattleUnit> _targetUnit;
	size_t _next = 0;
	TaskSlot _playing;
};

/// Two copies of a battle unit turn their heads to each other; or, with a TestModel, that model's neck follows the camera.
/// The mouse buttons orbit the camera.
class NeckRotTestScene : public UnitTestScene
{
public:
	FIELDS(NeckRotTestScene, kRotateSpeed, kViewOffset, kLookAtTargetObj, TestModel, NeckTr, RotSpeed)

	/// Lets the camera look at the target from that direction, as far from it as this object is.
	void RotationFromTarget(const Vec3& euler, const Vec3& target) const;

	float kRotateSpeed = 500;
	Vec3 kViewOffset{ 0 };
	Optional<Object> kLookAtTargetObj; // where the second copy stands
	Ref<Object> TestModel;
	Ref<Object> NeckTr; // empty: the TestModel's neck bone
	float RotSpeed = 1; // the share of the turn that the neck makes in a frame

private:
	bool HasUnits() const override { return !TestModel && UnitTestScene::HasUnits(); }
	Task Load() override;
	void OnFrame() override;
	void OnLateFrame() override;
	void Orbit(const Object& around) const;

	std::optional<BareField> _field;
	Ref<BattleUnit> _battleUnit;
	Ref<BattleUnit> _lookAtUnit;
};

/// The unit's victory director, or the common one, with up to three companions. Space plays it again.
class DravixWindirectorTest : public UnitTestScene
{
	FIELDS(DravixWindirectorTest, AllyUnitIds)

	Task Load() override;
	void OnFrame() override;
	void PlayWinDirector(const WinDirector& director);
	Task WaitWinIdle(float delay);

	std::vector<int> AllyUnitIds;
	Ref<DravixUnit> _battleUnit;
	std::vector<Ref<Object>> _allyUnitList;
	Ref<Object> _director;
	TaskSlot _winIdleCr;
};
