/*
 * Loads the staged scenes of a battle in advance and plays them when their moment comes: victory
 * scenes, the paths of relation attacks and those of boss skills. Load derives addresses from the
 * units and keeps what it could create in a map by address. The later lookups build the same
 * addresses again, so both ends must go on using the same helpers. A scene that could not be
 * created is simply not in the map, and the lookup gives null. Load therefore has to run before
 * anything is played.
 */
#include "game/battle/scene/flow/BattleDirectors.h"

#include "game/battle/scene/directors/DirectorAssets.h"
#include "game/battle/scene/directors/DravixDirector.h"
#include "game/battle/scene/directors/SkillTimePath.h"
#include "game/battle/scene/directors/WinDirector.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/Bystanders.h"
#include "game/battle/scene/level/DravixBackground.h"
#include "game/battle/scene/level/StageLevel.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/HUDResMgr.h"

// The highest slot number tried for a boss, counted from 1.
static constexpr int kDirectedSlots = 4;
static const std::string kCommonWinAddress = "Director/WinDirector.prefab";

// Relation 7 becomes "RelationSkillPath/Relation_Path_7.prefab", and slot 2 of a boss with table
// id 1203 becomes "RelationSkillPath/B_Path_1203_2.prefab".
static std::string PathAddress(const std::string& name) { return "RelationSkillPath/" + name + ".prefab"; }
static std::string RelationAddress(int relationId) { return PathAddress("Relation_Path_" + std::to_string(relationId)); }
static std::string WinAddress(const BattleUnit& unit) { return unit.GetBundleName() + "/WinDirector/WinDirector.prefab"; }

// An address that is already in the map is skipped, so partners of one relation share a single
// scene that is initialised once. A failed creation is no error and leaves no entry.
template <class Director>
void BattleDirectors::LoadOptional(const std::string& address)
{
	if (Director* director = _byAddress.contains(address) ? nullptr : CreateDirector<Director>(address))
	{
		director->Init();
		_byAddress[address] = director->Owner();
	}
}

// Null in three cases: the address was never stored, its object is gone, or the object has no
// director of the wanted type.
template <class Director>
Director* BattleDirectors::Find(const std::string& address) const
{
	const auto found = _byAddress.find(address);
	return found != _byAddress.end() && found->second ? found->second->template Find<Director>() : nullptr;
}

Task BattleDirectors::Load()
{
	LoadOptional<WinDirector>(kCommonWinAddress);
	for (const BattleUnit* unit : _battle.Units().All())
	{
		const Fighter& fighter = unit->GetFighter();
		if (unit->IsPlayer())
			LoadOptional<WinDirector>(WinAddress(*unit));
		if (unit->IsPlayer() && fighter.RelationSkillPar)
			LoadOptional<RelationTimePath>(RelationAddress(fighter.RelationTableID));
		// Variants of a boss share the paths of the one whose icon they wear.
		for (int slot = 1; fighter.BossTableData != nullptr && slot <= kDirectedSlots; ++slot)
			LoadOptional<SkillTimePath>(PathAddress("B_Path_" + std::to_string(fighter.TableId) + "_" + std::to_string(slot)));
	}
	// These directors already stand in the background's tree. They only need their Init and do not
	// enter the map.
	if (const DravixBackground* background = _battle.BackGroundObj())
	{
		for (DravixRoundDirector* director : background->Owner().FindAllInTree<DravixRoundDirector>(true))
			director->Init();
		for (DravixDirector* director : background->Owner().FindAllInTree<DravixDirector>(true))
			director->Init();
	}
	co_return;
}

// Takes the bare name, such as "B_Path_1203_2"; folder and extension are added here.
SkillTimePath* BattleDirectors::GetBossOnlySkillPath(const std::string& name) const
{
	return Find<SkillTimePath>(PathAddress(name));
}

// The scene lasts as long as the caller holds the returned pointer, and letting go of the last
// copy ends it. Null means that this relation has no path, and then nothing has been changed.
TaskOf<std::shared_ptr<void>> BattleDirectors::PlayRelationPath(int relationId, UnitList partners) const
{
	const Ref<RelationTimePath> path = Find<RelationTimePath>(RelationAddress(relationId));
	if (!path)
		co_return nullptr;
	BattleView& view = _battle.View();
	view.StopCameraEffect();
	for (BattleUnit* ally : _battle.Units().AllyUnitList())
		SetVisible(*ally, std::ranges::count(partners, ally) > 0); // the others would stand before the picture of their attack
	view.Rig().SetSkillPath(true);
	const Object& allies = view.GetRoundCenterPos(eBattleUnitType::Player);
	path->Owner().SetLocalPose(allies.Position(), allies.Rotation(), Vec3(1));
	path->Play(partners);
	// The pointer owns nothing; only its deleter matters. Path and rig are held as Refs because
	// the caller may let go after they are gone. The deleter stops the path and gives the camera
	// back, but does not show the allies hidden above. As it exists before the waits below, a task
	// dropped midway also ends the scene.
	const std::shared_ptr<void> playing(path.Get(), [path, rig = Ref(&view.Rig())](void*) {
		if (!path || !rig)
			return;
		path->Stop();
		rig->SetSkillPath(false);
		rig->SetSkillPathViewType(rig->GetViewType());
	});
	// With a leadIn of 1.5 the timeline jumps to 1.5 and the caller goes on after one frame.
	// Otherwise the caller waits those 1.5 seconds while the close-ups play.
	if (_battle.CutSceneType() == eBattleCutSceneType::SKIP) // on from behind the close-ups
	{
		if (TimelinePlayer* timeline = path->Owner().Find<TimelinePlayer>())
			timeline->SetTime(path->leadIn);
		co_await NextFrame(); // nobody sets off unseen
		co_return playing;
	}
	view.VisibleLight(eBattleLightType::Buff); // the close-ups look the partners in the face
	BattleHud::Tell(&BattleHud::PlayCutScene, true);
	// A shared_ptr runs its deleter even for a null pointer, which a unique_ptr would not. So the
	// HUD learns of the end both when the wait is over and when the task is dropped during it.
	const std::shared_ptr<void> closeUps(nullptr, [](void*) { BattleHud::Tell(&BattleHud::PlayCutScene, false); });
	co_await Seconds(path->leadIn);
	view.VisibleLight(eBattleLightType::Unit);
	co_return playing;
}

// The unit's own scene comes first, then the common one; null only if neither was loaded.
WinDirector* BattleDirectors::FindWinDirector(const BattleUnit& showcase) const
{
	WinDirector* own = Find<WinDirector>(WinAddress(showcase));
	return own != nullptr ? own : Find<WinDirector>(kCommonWinAddress);
}

bool BattleDirectors::HasWinDirector(const BattleUnit& showcase) const { return FindWinDirector(showcase) != nullptr; }

// Call it only if HasWinDirector is true for this unit, as the result of the search is used
// unchecked.
Task BattleDirectors::PlayWinDirector(BattleUnit& showcase) const
{
	const WinDirector& director = *FindWinDirector(showcase);
	std::vector<float> reaches;
	// One reach for each ally except the showcase, in the order of the list. An ally without a
	// scene of its own counts with the reach of the common one, and with 0 if that is missing too.
	for (const BattleUnit* ally : _battle.Units().AllyUnitList())
		if (const WinDirector* own = FindWinDirector(*ally); ally != &showcase)
			reaches.push_back(own != nullptr ? own->kReach : 0);
	director.ArrangeRoots(reaches);
	HUDResMgr::Instance().HideAll(); // the last texts would float over the team
	const Object& anchor = *_battle.Level().WinTr;
	const UnitList allies = _battle.Units().AllyUnitList();
	director.Owner().SetLocalPose(anchor.Position(), anchor.Rotation(), Vec3(1));
	for (BattleUnit* ally : allies)
	{
		// The whole team is switched on, including figures that were inactive until now.
		ally->SetActive(true);
		ally->SetUnitLayer(eLayer::Player);
	}
	director.SetAllyUnitList(showcase, allies);
	showcase.PlayAniEndAni(eAnimation::Win, eAnimation::WinIdle);
	// The scene appears only once it is placed, has its team and the showcase has begun its pose.
	// Play returns the seconds to wait.
	director.Owner().SetActive(true);
	co_await Seconds(director.Play(_battle.View().kWinLight.Get()));
}
