/// The layout of a battle map: where the sides stand in each round, and the camera path that opens it.
///
/// Layout 0 is the formation in which the allies are created, layout r + 1 that of round r; camera path r belongs to round r.
/// A side is `Player`, or any other unit type for the enemies. A layout or path that the level lacks throws.
#pragma once

#include "game/battle/scene/level/DravixCameraPath.h"
#include "schema/BattleEnums.h"
#include "schema/StageEnums.h"

#include <span>

class Fighter;
class Random;

struct PosistionCam
{
	FIELDS(PosistionCam, kCamPos, kCamRot)

	Vec3 kCamPos{ 0 }; // in the space of its PosistionCamera
	Vec3 kCamRot{ 0 }; // Euler degrees, likewise
};

/// Stored placements of the action camera for one formation position.
class PosistionCamera : public Component
{
public:
	FIELDS(PosistionCamera, kPosistionList)

	/// One of them, in world space.
	std::optional<PosistionCam> GetRandCam(Random& random) const;

	std::vector<PosistionCam> kPosistionList;
};

/// One layout. Its own rotation is the round's facing.
class PosistionMgr : public Component
{
public:
	FIELDS(PosistionMgr, WaveIndex, CenterPosTr, AllyRootTr, EnemyRootTr)

	/// Builds one side's standing points: a row centred on the root, spaced by the units' widths.
	void SetUnitPos(eBattleUnitType side, std::span<const Fighter* const> units);

	int WaveIndex = 0; // the `Round` of the monster rows that stand here
	Object* CenterPosTr = nullptr;
	Object* AllyRootTr = nullptr;
	Object* EnemyRootTr = nullptr;
	std::vector<PosistionCamera*> LeftPosCamList; // its children of that class, by formation position
	std::vector<Object*> AllyTransList;
	std::vector<Object*> EnemyTransList;

private:
	void OnLoaded() override;
};

class StageLevel : public Component
{
public:
	FIELDS(StageLevel, PositionMgrDurList, WinTr, RoundAppearTypeArr, NextRoundEffectIdxArr)

	/// Hands the rig to every path. `onRoundPose` follows the path that is played.
	void Init(DravixCamera& rig, const DravixCameraPath::PoseListener& onRoundPose);
	/// Whether it has the layouts and paths for so many rounds.
	bool HasRounds(int rounds) const;

	// Standing points

	/// The same row in every layout.
	void SetAllyUnitPos(std::span<const Fighter> allies);
	/// Each monster in the layout of its round, arena opponents in all.
	void SetEnemyUnitPos(std::span<const Fighter> enemies);
	Object& GetRoundTransform(int layout, eBattleUnitType side, int index) const;
	Vec3 GetRoundPos(int layout, eBattleUnitType side, int index) const
	{
		return GetRoundTransform(layout, side, index).Position();
	}
	/// The point's forward direction.
	Vec3 GetRoundRot(int layout, eBattleUnitType side, int index) const
	{
		return GetRoundTransform(layout, side, index).Forward();
	}
	Object& GetCenterTransform(int layout, eBattleUnitType side) const;
	Vec3 GetCenterPos(int layout, eBattleUnitType side) const { return GetCenterTransform(layout, side).Position(); }
	/// Between the sides.
	Object& GetRoundCenter(int layout) const { return *GetLayout(layout).CenterPosTr; }
	PosistionMgr& GetLayout(int layout) const { return *PositionMgrList.at(static_cast<size_t>(layout)); }

	// Cameras

	/// `position` counts from 1; nothing outside the stored ones.
	std::optional<PosistionCam> GetCameraPosAndRot(int layout, int position, Random& random) const;
	/// To the start of the first path.
	void ResetCam() const;
	DravixCameraPath& PlayCameraPath(int index, float duration) const;
	/// To the end of the path's first segment, without motion.
	void SetCameraPath(int index) const;
	void StopCameraPath() const;

	eRoundDirectionType GetRoundAppearType(int roundIndex) const;

	std::vector<PosistionMgr*> PositionMgrList;    // those below it, in order
	std::vector<DravixCameraPath*> CameraPathList; // likewise
	std::vector<float> PositionMgrDurList;         // seconds of each round's camera path
	Object* WinTr = nullptr;                       // where the victory director stands
	std::vector<eRoundDirectionType> RoundAppearTypeArr;
	std::vector<int> NextRoundEffectIdxArr; // entry r - 1 is the HUD's transition into round r

private:
	void OnLoaded() override;
};
