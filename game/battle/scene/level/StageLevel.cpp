/*
 * Keeps the places of units and cameras on a stage and drives the camera paths of its rounds.
 * OnLoaded collects layouts and paths from the object tree, and Init binds the paths to the rig.
 * HasRounds tells whether there are enough of them and whether each layout has its roots, on which
 * the getters rely. SetAllyUnitPos and SetEnemyUnitPos build the points that GetRoundTransform
 * then hands out.
 */
#include "game/battle/scene/level/StageLevel.h"

#include "game/battle/model/Fighter.h"
#include "game/state/GameInfo.h"

std::optional<PosistionCam> PosistionCamera::GetRandCam(Random& random) const
{
	if (kPosistionList.empty())
		return {};
	const PosistionCam& cam = kPosistionList[static_cast<size_t>(random.Range(0, static_cast<int>(kPosistionList.size())))];
	// The list is local to this object, so the result is turned into world space. The angles go
	// through quaternions, because Euler angles cannot simply be added.
	return PosistionCam{ Owner().ToWorld(cam.kCamPos), ToEuler(Owner().Rotation() * FromEuler(cam.kCamRot)) };
}

// One layout --------------------------------------------------------------------------------------------------------------

void PosistionMgr::OnLoaded() { LeftPosCamList = Owner().FindAllInTree<PosistionCamera>(true); }

/// Half its width along the row, and how far it stands forward.
static Vec2 RoomOf(const Fighter& unit)
{
	// A boss row goes before a unit row; with neither, the unit takes no room.
	if (unit.BossTableData)
		return { unit.BossTableData->PosX, unit.BossTableData->PosZ };
	return unit.UnitTableData ? Vec2(unit.UnitTableData->PosX, unit.UnitTableData->PosZ) : Vec2(0);
}

void PosistionMgr::SetUnitPos(eBattleUnitType side, std::span<const Fighter* const> units)
{
	const bool isAlly = side == eBattleUnitType::Player;
	Object* root = isAlly ? AllyRootTr : EnemyRootTr;
	std::vector<Object*>& points = isAlly ? AllyTransList : EnemyTransList;
	points.clear();
	if (root == nullptr)
		return;
	float x = 0;
	for (size_t k = 0; k < units.size(); k++)
	{
		// Neighbours stand apart by the sum of their half widths: 1, 2 and 1 give places at 0, 3
		// and 6.
		if (k > 0)
			x += RoomOf(*units[k - 1]).x + RoomOf(*units[k]).x;
		points.push_back(&root->AddChild((isAlly ? "Ally_Pos_" : "Enemy_Pos_") + std::to_string(k)));
		points.back()->SetLocalPosition({ x, 0, RoomOf(*units[k]).y });
	}
	// By now x is the last unit's place, so half of it centres the row on the root: 0, 3 and 6
	// become -3, 0 and 3.
	for (Object* point : points)
		point->SetLocalPosition(point->LocalPosition() - Vec3(x / 2, 0, 0));
}

// The level ---------------------------------------------------------------------------------------------------------------

void StageLevel::OnLoaded()
{
	PositionMgrList = Owner().FindAllInTree<PosistionMgr>(true);
	CameraPathList = Owner().FindAllInTree<DravixCameraPath>(true);
}

void StageLevel::Init(DravixCamera& rig, const DravixCameraPath::PoseListener& onRoundPose)
{
	// A path with PlayOnAwake starts flying within this call.
	for (DravixCameraPath* path : CameraPathList)
		path->Init(rig, onRoundPose);
}

bool StageLevel::HasRounds(int rounds) const
{
	const auto isComplete = [](const PosistionMgr* layout) {
		return layout->AllyRootTr && layout->EnemyRootTr && layout->CenterPosTr;
	};
	// There must be one layout more than rounds: 3 rounds need 4 layouts, but only 3 paths and 3
	// durations. The roots are checked on all layouts, even those beyond that number.
	return std::ssize(PositionMgrList) > rounds && std::ssize(CameraPathList) >= rounds &&
		std::ssize(PositionMgrDurList) >= rounds && std::ranges::all_of(PositionMgrList, isComplete);
}

void StageLevel::SetAllyUnitPos(std::span<const Fighter> allies)
{
	std::vector<const Fighter*> row;
	for (const Fighter& ally : allies)
		row.push_back(&ally);
	// Allies get the same row in each layout, whereas the enemies' row depends on the wave.
	for (PosistionMgr* layout : PositionMgrList)
		layout->SetUnitPos(eBattleUnitType::Player, row);
}

void StageLevel::SetEnemyUnitPos(std::span<const Fighter> enemies)
{
	for (PosistionMgr* layout : PositionMgrList)
	{
		std::vector<const Fighter*> row;
		// Enemies without a monster row stand in every layout, the others only in the one of their
		// round. A layout that matches nobody gets an empty row.
		for (const Fighter& enemy : enemies)
			if (!enemy.MonsterTableData || enemy.MonsterTableData->Round == layout->WaveIndex)
				row.push_back(&enemy);
		layout->SetUnitPos(eBattleUnitType::Monster, row);
	}
}

Object& StageLevel::GetRoundTransform(int layout, eBattleUnitType side, int index) const
{
	// An index past the end takes the last point, so with 3 points index 4 gives the third. An
	// empty row falls back to the side's root.
	const PosistionMgr& round = GetLayout(layout);
	const std::vector<Object*>& points = side == eBattleUnitType::Player ? round.AllyTransList : round.EnemyTransList;
	// A unit whose table row is missing leaves a gap in the indices, but none in the row.
	return points.empty() ? GetCenterTransform(layout, side) : *points[std::min(static_cast<size_t>(index), points.size() - 1)];
}

Object& StageLevel::GetCenterTransform(int layout, eBattleUnitType side) const
{
	return side == eBattleUnitType::Player ? *GetLayout(layout).AllyRootTr : *GetLayout(layout).EnemyRootTr;
}

std::optional<PosistionCam> StageLevel::GetCameraPosAndRot(int layout, int position, Random& random) const
{
	const std::vector<PosistionCamera*>& cameras = GetLayout(layout).LeftPosCamList;
	// Positions count from 1, so 1 is the first camera, and 0 or a number past the list gives
	// nothing.
	if (position < 1 || position > std::ssize(cameras))
		return {};
	return cameras[static_cast<size_t>(position - 1)]->GetRandCam(random);
}

void StageLevel::ResetCam() const
{
	// The index has to be set first, since RefreshTransform places the camera from it.
	CameraPathList.at(0)->SetCurPoint(0);
	CameraPathList.at(0)->RefreshTransform();
}

DravixCameraPath& StageLevel::PlayCameraPath(int index, float duration) const
{
	// An index without a path throws here, before anything moves. The path is returned so that the
	// caller can follow or stop the flight.
	DravixCameraPath& path = *CameraPathList.at(static_cast<size_t>(index));
	path.PlayPath(duration);
	return path;
}

void StageLevel::SetCameraPath(int index) const { CameraPathList.at(static_cast<size_t>(index))->SetPath(); }

void StageLevel::StopCameraPath() const
{
	// All paths move the same rig, so none may be left running.
	for (DravixCameraPath* path : CameraPathList)
		path->StopPath();
}

eRoundDirectionType StageLevel::GetRoundAppearType(int roundIndex) const
{
	// Counts from 0 and must not be negative. A round past the list's end, or marked NONE, appears
	// as Idle.
	const bool isGiven = roundIndex < std::ssize(RoundAppearTypeArr) &&
		RoundAppearTypeArr[static_cast<size_t>(roundIndex)] != eRoundDirectionType::NONE;
	return isGiven ? RoundAppearTypeArr[static_cast<size_t>(roundIndex)] : eRoundDirectionType::Idle;
}
