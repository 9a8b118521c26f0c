/// The ports through which others reach the battle: the scene loader, the characters' event players, and the figures.
#pragma once

#include "game/battle/scene/units/UnitStage.h"
#include "game/characters/BattlePort.h"
#include "game/core/SceneParts.h"

class BattleManager;

// One object serves three interfaces, so each kind of caller sees only its own part of the battle.
// New logic belongs in the part that a call is passed to; here there should be little more than
// the choice of that part and the handling of null.
class BattleBridge final : public BattleLoading, public BattlePort, public UnitStage
{
public:
	explicit BattleBridge(BattleManager& battle);

	// BattleLoading
	void Begin() override;
	// True in the states Init and Load, false in all others.
	bool IsLoading() const override;

	// BattlePort
	void PlayCamShake(const sEvent& event) override;
	// Null if the anchor does not exist at the moment, so check before attaching anything to it.
	Object* FindAnchor(eBattleAnchor anchor, const DravixUnit* unit) override;
	void PlayMapTrigger(const std::string& sceneName, int index) override;
	// Null while there is no HUD.
	Object* ScreenEffectRoot() override;
	void LoadProjectile(const std::string& path, int weaponTID) override;
	void LoadTargetEffects(const std::string& itemText) override;
	float RoundFOV() const override;
	float ActionFOV() const override;

	// UnitStage
	BattleUnit* GetActiveUnit(int64_t battleUnitId) const override;
	// The list is a copy, so a caller may go on looping while units join or leave. The figures in
	// it are not the caller's to delete.
	std::vector<BattleUnit*> GetActiveUnits() const override;
	const Object& GetRoundCenterPos(eBattleUnitType side) const override;
	Vec3 GetRoundCenter() const override;
	void ShowActionData(const AppliedGroup& group, int hit, const HitLook& look) override;
	void ShowProjectile(
		const AppliedGroup& group, int hit, BattleUnit& sender, const sProjectileInfo& projectile, const sEvent& event) override;
	void ShowProjectileSingle(
		const AppliedGroup& group, int hit, BattleUnit& sender, const sProjectileInfo& projectile, const sEvent& event) override;
	void ShowTargetEffect(const AppliedGroup& group, int hit, const std::string& effectName) override;
	void ShowTotalDamage(int damage) override;
	// The sender may be null, the receiver may not.
	void OnRecordShown(BattleUnit& receiver, BattleUnit* sender, const AppliedRecord& applied, const HitLook& look) override;
	DravixCamera& GetDravixCamera() const override;
	void PlayCamShake(eCameraShakeType type, float duration, float amount) override;
	// Returns 0 and moves nothing if the target is null.
	float PlaySkillCameraEffect(
		BattleUnit* target, const Vec3& point, eSkillCameraType type, float delay, bool usePoint, int unitTableId) override;
	// This and the next are tasks only because the interface asks for it: they set the camera and
	// end without waiting.
	Task SetCameraActionUnit(Ref<BattleUnit> unit, bool fade) override;
	Task SetCameraEnemy(Ref<BattleUnit> unit, Ref<BattleUnit> target) override;
	// Null if no path of that name was loaded.
	SkillTimePath* GetBossOnlySkillPath(const std::string& name) const override;
	void SetSkillCutScene(bool playing) override;
	void RefeshTimeScale() override;

private:
	// Not owned. The battle has to outlive the bridge.
	BattleManager& _battle;
};
