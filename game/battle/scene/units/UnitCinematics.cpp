/*
 * Finds and plays the camera paths and cut-scenes of one unit's skills. Load collects those that
 * exist. SetSkillPath then selects a path by action and variant, UseBossOnlyPath may replace it,
 * and playing, stopping and hiding act on that selection. PlayCutScene does not depend on it and
 * lasts until the director has finished. Objects are held by Ref and the director is looked up at
 * each use, so an empty Ref counts as having none.
 */
#include "game/battle/scene/units/UnitCinematics.h"

#include "game/battle/scene/directors/DravixSkillCutScene.h"
#include "game/battle/scene/directors/SkillTimePath.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/characters/camera/DravixCamera.h"
#include "game/state/GameInfo.h"

static constexpr int kSlotsWithPaths = 4;
static constexpr int kBossSlotsWithPaths = 8;

static std::string PathIdOf(const std::string& aniEvent)
{
	// Takes the text between the first two underscores: "boss_301_x" and "boss_301" both give
	// "301", since without a second underscore the count runs past the end and is cut. Without any
	// underscore npos + 1 wraps to 0, and the whole string is the ID.
	const size_t start = aniEvent.find('_') + 1;
	return aniEvent.substr(start, aniEvent.find('_', start) - start);
}

template <class Director>
static Director* DirectorOn(const Ref<Object>& object)
{
	return object ? object->Find<Director>() : nullptr;
}

Task UnitCinematics::Load()
{
	// Bosses that share their clips share their paths: "boss_301" names them all.
	const BossRow* boss = _unit.GetFighter().BossTableData;
	const std::string id = boss != nullptr ? "B_" + PathIdOf(boss->AniEvent.Str()) : std::to_string(_unit.TableId);
	const std::string stem = _unit.GetBundleName() + "/SkillPath/SPath_" + id + "_";
	// The slots are tried one by one and gaps are skipped. A unit with table ID 12 looks for
	// "SPath_12_1.prefab" to "SPath_12_4.prefab", then for "SPath_12_1_1.prefab" to
	// "SPath_12_4_1.prefab"; a boss has eight slots in the first form.
	const std::pair<const char*, int> forms[] = { { ".prefab", boss != nullptr ? kBossSlotsWithPaths : kSlotsWithPaths },
		{ "_1.prefab", kSlotsWithPaths } };
	for (const auto& [ending, slots] : forms)
		for (int slot = 1; slot <= slots; ++slot)
			if (const SkillTimePath* path = SkillTimePath::Load(stem + std::to_string(slot) + ending))
				_skillTimePathList.push_back(path->Owner());

	for (const BattleUnitSkillParameter& skill : _unit.GetFighter().SkillParList)
	{
		if (!skill.Skill_CutScene || skill.Skill_TableData == nullptr)
			continue;
		const auto type = static_cast<eCutSceneType>(skill.Skill_TableData->SkillCutFlag);
		if (const DravixSkillCutScene* cutScene = DravixSkillCutScene::Load(_unit, skill.ActionType, type))
			_dicSkillCutScene[skill.ActionType] = cutScene->Owner();
	}
	co_return;
}

// Camera paths ----------------------------------------------------------------------------------------------------------

bool UnitCinematics::SetSkillPath(eBattleAction action, bool addPath)
{
	HideSkillPath(); // that of an earlier pass
	// The first match in load order wins, so a path of the plain form goes before one with the
	// "_1" ending.
	for (const Ref<Object>& object : _skillTimePathList)
		if (const auto* path = DirectorOn<SkillTimePath>(object);
			path && path->kActionType == action && path->kAddPath == addPath)
		{
			_curSkillTimePath = object;
			return true;
		}
	return false;
}

void UnitCinematics::UseBossOnlyPath(const BattleUnit& boss, eBattleAction action)
{
	// The number in the name is one above the enum's value: an action of value 2 against boss 301
	// asks for "B_Path_301_3". If the stage has no such path, the current one stays.
	const std::string name = "B_Path_" + std::to_string(boss.TableId) + "_" + std::to_string(static_cast<int>(action) + 1);
	if (const SkillTimePath* path = _unit.Stage().GetBossOnlySkillPath(name))
		_curSkillTimePath = path->Owner();
}

SkillTimePath* UnitCinematics::CurSkillTimePath() const { return DirectorOn<SkillTimePath>(_curSkillTimePath); }

void UnitCinematics::PlaySkillPath(const BattleUnitSkillParameter& skill, BattleUnit& mainTarget) const
{
	SkillTimePath* path = CurSkillTimePath();
	if (path == nullptr)
		return;
	const UnitStage& stage = _unit.Stage();
	if (_unit.IsPlayer() && path->kLookTargetType == eLoockTargetType::AllyAll)
		for (const BattleUnit* ally : stage.GetActiveUnits())
			if (ally->IsPlayer())
				ally->SetUnitLayer(eLayer::Player);
	stage.GetDravixCamera().SetSkillPath(true);
	// A round camera gets two fixed points, the centres of both sides; the other types get the
	// units themselves.
	if (skill.Skill_CameraType == eSkillCameraType::LOOK_ROUND)
		path->PlaySkillPath(stage.GetRoundCenterPos(_unit.UnitType), stage.GetRoundCenterPos(mainTarget.UnitType));
	else
		path->PlaySkillPath(_unit, &mainTarget);
}

void UnitCinematics::StopSkillPath() const
{
	if (SkillTimePath* path = CurSkillTimePath())
		path->Stop();
}

void UnitCinematics::HideSkillPath()
{
	if (SkillTimePath* path = CurSkillTimePath())
		path->Hide();
	_curSkillTimePath = nullptr;
}

// Cut-scenes ------------------------------------------------------------------------------------------------------------

namespace
{
/// Keeps the battle in cut-scene mode. However the wait ends, the play ends with it: it reads the caller's group.
class CutSceneMode
{
public:
	CutSceneMode(UnitStage& stage, DravixSkillCutScene& cutScene) : _stage(stage), _cutScene(cutScene)
	{
		_stage.SetSkillCutScene(true);
	}
	~CutSceneMode()
	{
		// The Ref must be tested first, because the world is reached through the cut-scene. When
		// the scene is changing or the game quits, the stage is left as it is.
		if (!_cutScene || _cutScene->GetWorld().IsChangingScene() || _cutScene->GetWorld().IsQuitting())
			return;
		_cutScene->ResetCutSceneData();
		_stage.SetSkillCutScene(false);
	}
	CutSceneMode(const CutSceneMode&) = delete;
	CutSceneMode& operator=(const CutSceneMode&) = delete;

private:
	UnitStage& _stage;
	Ref<DravixSkillCutScene> _cutScene;
};
} // namespace

TaskOf<eCutSceneType> UnitCinematics::PlayCutScene(const AppliedGroup& group, eBattleAction action)
{
	// For an unknown action the map adds an empty Ref, which DirectorOn turns into null.
	const Ref<DravixSkillCutScene> cutScene = DirectorOn<DravixSkillCutScene>(_dicSkillCutScene[action]);
	if (!cutScene)
		co_return eCutSceneType::NONE;
	std::vector<BattleUnit*> targets;
	// The slots face one way. An ally who gains something from an attack must not stand among the enemies.
	const BattleUnit* mainTarget = _unit.Stage().GetActiveUnit(group.data.MainTargetID);
	// Without an active main target no unit passes the test, and the director gets an empty list.
	for (const int64_t id : group.data.GetTargetList())
		if (BattleUnit* target = _unit.Stage().GetActiveUnit(id);
			target && mainTarget && target->IsPlayer() == mainTarget->IsPlayer())
			targets.push_back(target);

	// Read before the wait, as the cut-scene may be gone when the type is returned.
	const eCutSceneType type = cutScene->CutSceneType();
	// Lives in the coroutine's frame, so its destructor runs after the last frame of play and also
	// when the task is dropped during a wait. The group must outlive that wait.
	const CutSceneMode mode(_unit.Stage(), *cutScene);
	cutScene->PlayDirector(targets, group);
	while (cutScene && cutScene->IsPlaying())
		co_await NextFrame();
	co_return type;
}
