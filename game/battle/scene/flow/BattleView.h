/// The battle's camera direction and lighting: where the action view stands, which allies are hidden from it, skill camera
/// moves, shakes, the switch into a cut-scene, and which light shades the faces.
#pragma once

#include "engine/core/Random.h"
#include "game/characters/camera/DravixCamera.h"
#include "schema/BattleEnums.h"
#include "schema/StageEnums.h"
#include "schema/UnitEnums.h"

class BattleManager;
class BattleUnit;

struct SkillCameraMove
{
	eSkillCameraType type = eSkillCameraType::NONE;
	std::optional<Vec3> targetVec = {}; // zooms: aims here instead of at the unit
	float moveDelay = 0;                // zooms: their duration
	int unitTID = -1;                   // selects rows of the table CameraRnd
};

class BattleView
{
public:
	explicit BattleView(BattleManager& battle) : _battle(battle) {}

	/// Finds the scene's camera rig and lights. Throws without a rig.
	void Init();
	DravixCamera& Rig() const { return *_dravixCamera; }

	// The round's top view ---------------------------------------------------------------------------------------------------

	void SetRoundInfo(const Vec3& position, const Quat& rotation, float fov);
	Vec3 RoundPos{ 0 };
	Quat RoundRot{ 1, 0, 0, 0 };
	float RoundFOV = 45;

	/// The root of that side in the round on screen.
	Object& GetRoundCenterPos(eBattleUnitType side) const;
	/// `targetDist` in front of that root.
	Vec3 GetCenterPosByUnitType(eBattleUnitType side, float targetDist = 0) const;

	// The action view --------------------------------------------------------------------------------------------------------

	/// Whether the player has chosen the action view; a temporary view does not count.
	bool IsSkillCameraEffect() const { return Rig().ViewType == eDravixViewType::ActionView; }
	/// The HUD's camera button.
	void SetViewType(eDravixViewType view);
	/// Re-applies the camera for the acting unit, or for an enemy's target, and refreshes the HUD's camera icon.
	void SetCamEffect();
	/// Puts the action view behind an ally's standing point, where the settings' offsets say. It steps aside only for pupils who
	/// would stand behind the HUD. Null does nothing.
	void SetCameraActionUnit(BattleUnit* unit);
	/// The same for the last of them in the row. None does nothing.
	void SetCameraActionUnits(const std::vector<BattleUnit*>& allies);
	/// The same for the ally whom an enemy attacks; nothing for other pairs.
	void SetCameraEnemy(const BattleUnit& actor, BattleUnit* target);
	/// The unit that the action view was last placed for.
	BattleUnit* DisplayUnit() const;

	/// Hides the allies who stand after `target` in the row, between it and the action camera. Shows all for an enemy.
	void SetPlayerUnitLayer(BattleUnit& target);
	/// That in the action view; in the top view shows everybody. Sets the field of view.
	void SetUnitLayer(BattleUnit* target);
	/// Brings an ally back that the action view has hidden.
	void ShowUnit(BattleUnit& unit);
	void ShowAllUnit();

	// Moves ------------------------------------------------------------------------------------------------------------------

	/// Gives the move's seconds for the kinds that the actor waits for, else 0.
	float PlaySkillCameraEffect(BattleUnit& target, const SkillCameraMove& move);
	/// Of all attackers: the camera does not wait for the last one's way back.
	void EndSkillPaths() const;
	bool IsCameraEffect() const { return _cameraEffect.IsRunning(); }
	void StopCameraEffect();
	/// For views of the pupils from where the enemies stand: a guardian may fill the picture. Any other view ends it.
	void SetEnemiesHidden(bool hidden);
	/// How many times as far from that enemy a close camera must stay for its head not to be cut off; 1 for most.
	static float RetreatFor(const BattleUnit& target);
	/// Degrees by which a camera that looks in that direction has to turn about a blow, for a guardian who has no part in it to
	/// stand behind his helper. Else he would fill the picture or be missing in it.
	float TurnPastGuardian(const BattleUnit& attacker, const BattleUnit& target, const Vec3& direction) const;
	/// Not in the action view.
	void PlayCamShake(eCameraShakeType type, float duration, float amount) const;
	void PlayCamShake(eCameraShakeType type, const Curve& curve, float duration) const;

	// Cut-scenes -------------------------------------------------------------------------------------------------------------

	/// Hides or restores HUD, bars, floating texts, post effects and all but the Director layers.
	void SetSkillCutScene(bool isPlaying);
	/// While on, the main camera draws only the three Director layers.
	void PlayDirector(bool on);
	/// For the bars of all allies and of living enemies whose type compares so with `unitType`.
	void SetVisibleHPHUD(bool visible, eCompareType compare, eBattleUnitType unitType) const;

	// Lights -----------------------------------------------------------------------------------------------------------------

	Ref<Light> kMainLight;
	Ref<Light> kBuffLight; // rides on the rig, for views from the front
	Ref<Light> kWinLight;

	/// Makes it the face light of every unit of the round, and turns their shadows.
	void VisibleLight(eBattleLightType type) const;
	/// With the background's.
	void VisibleMainLight(bool visible) const;
	/// Like `target`; for null, to the round's facing.
	void RotateMainLight(const Object* target) const;

private:
	struct Pose
	{
		Vec3 position;
		Quat rotation;
	};

	void LookRound(bool showAllies);
	float PlayGlide(BattleUnit& target, const SkillCameraMove& move);
	void PlayZoom(const BattleUnit& target, const SkillCameraMove& move);
	Task Move(Pose from, Pose to, float duration, std::optional<Vec3> lookAt);
	void ApplyFieldOfView() const;

	BattleManager& _battle;
	Ref<DravixCamera> _dravixCamera;
	Ref<Component> _displayUnit;
	LayerMask _cameraCullMask = kAllLayers;
	LayerMask _effectLayers = kAllLayers;
	bool _isSkillCutScene = false;
	bool _hidesEnemies = false;
	Random _random = Random::FromDevice(); // never the model's generator
	TaskSlot _cameraEffect;
};
