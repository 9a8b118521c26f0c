/// A battlefield without a battle: battle units stand and move on it, but there are no records, and the camera is left alone.
#pragma once

#include "game/battle/scene/developer/DravixTest.h"
#include "game/battle/scene/units/BattleUnit.h"

#include <deque>

class BareField final : public UnitStage
{
public:
	/// Its marks become children of `root`. It must outlive its units' tasks.
	BareField(Object& root, const Vec3& allies, const Vec3& enemies);

	/// Null without its row. Bosses are enemies, whatever `side` says.
	TaskOf<BattleUnit*> Spawn(int tableId, bool isBoss, eBattleUnitType side, int battleUnitId);

	BattleUnit* GetActiveUnit(int64_t battleUnitId) const override;
	std::vector<BattleUnit*> GetActiveUnits() const override;
	const Object& GetRoundCenterPos(eBattleUnitType side) const override;
	Vec3 GetRoundCenter() const override { return (_allyMark.Position() + _enemyMark.Position()) / 2.0f; }
	DravixCamera& GetDravixCamera() const override { return _rig; }

private:
	void ShowActionData(const AppliedGroup&, int, const HitLook&) override {}
	void ShowProjectile(const AppliedGroup&, int, BattleUnit&, const sProjectileInfo&, const sEvent&) override {}
	void ShowProjectileSingle(const AppliedGroup&, int, BattleUnit&, const sProjectileInfo&, const sEvent&) override {}
	void ShowTargetEffect(const AppliedGroup&, int, const std::string&) override {}
	void ShowTotalDamage(int) override {}
	void OnRecordShown(BattleUnit&, BattleUnit*, const AppliedRecord&, const HitLook&) override {}
	void PlayCamShake(eCameraShakeType, float, float) override {}
	float PlaySkillCameraEffect(BattleUnit*, const Vec3&, eSkillCameraType, float, bool, int) override { return 0; }
	Task SetCameraActionUnit(Ref<BattleUnit>, bool) override { co_return; }
	Task SetCameraEnemy(Ref<BattleUnit>, Ref<BattleUnit>) override { co_return; }
	SkillTimePath* GetBossOnlySkillPath(const std::string&) const override { return nullptr; }
	void SetSkillCutScene(bool) override {}
	void RefeshTimeScale() override {}

	Object& _allyMark;
	Object& _enemyMark;
	DravixCamera& _rig; // never active
	std::deque<TestEnemyInfo> _records;
	std::deque<Fighter> _fighters;
	std::vector<Ref<BattleUnit>> _units;
};
