/// Scenes for looking at a character's model outside a battle: `dravix --scene DravixAniTest`, DravixMovementTest,
/// NeckRotTestScene, CharacterTest and DravixWindirectorTest. Each scene's template names the units.
#pragma once

#include "engine/render/Light.h"
#include "game/core/SceneParts.h"
#include "schema/AnimationEnums.h"

class DravixUnit;
class WinDirector;

/// Pinching zooms the main camera, dragging pans it.
class CharacterTest : public Component
{
	COMPONENT(CharacterTest)

	void OnFrame() override;
};

/// Turns the eyes of the model below it towards a target, and beyond the limit its neck too.
class CharFaceRotateTest : public Component
{
	FIELDS(CharFaceRotateTest, kTargetTrans, kLimitAngle)

	void OnLateFrame() override;

	Object* kTargetTrans = nullptr;
	float kLimitAngle = 50;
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
	/// The tables are there, and the main unit stands.
	virtual void OnUnitLoaded(DravixUnit& unit) = 0;
	virtual int WeaponTID() const { return 0; }
	/// Null, with a logged error, without its row or model.
	DravixUnit* LoadUnit(int tableId, bool isBoss, const Vec3& position, const Vec3& euler) const;
	DravixUnit* MainUnit() const;

private:
	Ref<Component> _battleUnit;
};

/// Left and Right step through the model's states; C switches between its camera bone and the fixed view.
class DravixAniTest : public UnitTestScene
{
	FIELDS(DravixAniTest, UnitWeaponIndex, kIsFollowingCamBone, kTopViewTrans, kEndPlayAni)

	void OnUnitLoaded(DravixUnit& unit) override;
	int WeaponTID() const override { return UnitWeaponIndex + UnitTableID * 100; }
	void OnFrame() override;
	void OnLateFrame() override;
	Task EndAniPlay(float delay);

	int UnitWeaponIndex = 0;
	bool kIsFollowingCamBone = false;
	Object* kTopViewTrans = nullptr;
	eAnimation kEndPlayAni = eAnimation::Idle01;
	Ref<Object> _camBoneTr;
	size_t _state = 0;
	TaskSlot _endAni;
};

/// A unit and its target. Space logs the unit's movements; F1 and F2 set the time scale to 1 and 0.2.
class DravixMovementTest : public UnitTestScene
{
	FIELDS(DravixMovementTest, TargetUnitTableID, kTargetLoadPos)

	void OnUnitLoaded(DravixUnit& unit) override;
	void OnFrame() override;
	void OnTeardown() override { GetWorld().SetTimeScale(1); }

	int TargetUnitTableID = 1;
	Vec3 kTargetLoadPos{ 0, 0, 7 };
};

/// Two copies of a unit turn their heads to each other. The mouse buttons orbit the camera.
class NeckRotTestScene : public UnitTestScene
{
	FIELDS(NeckRotTestScene, kRotateSpeed, kViewOffset, kLookAtTargetObj)

	void OnUnitLoaded(DravixUnit& unit) override;
	void OnFrame() override;

	float kRotateSpeed = 500;
	Vec3 kViewOffset{ 0 };
	Object* kLookAtTargetObj = nullptr;
};

/// The unit's victory director, or the common one, with up to three companions. Space plays it again.
class DravixWindirectorTest : public UnitTestScene
{
	FIELDS(DravixWindirectorTest, AllyUnitIds)

	void OnUnitLoaded(DravixUnit& unit) override;
	void OnFrame() override;
	void PlayWinDirector(const WinDirector& director);
	Task WaitWinIdle(float delay);

	std::vector<int> AllyUnitIds;
	std::vector<Ref<Object>> _allyUnitList;
	Ref<Object> _director;
	TaskSlot _winIdleCr;
};
