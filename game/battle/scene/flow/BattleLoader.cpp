/*
 * Builds everything a battle needs before its first round. Load makes the model first, because
 * level, background, music and teams are all read from its setup; then comes the level, which
 * gives the figures their places, and after it figures, background and marker load side by side.
 * What is essential throws, which the manager turns into an aborted battle, while a missing
 * background or marker is passed over. At the end the battle is marked as loaded and moves on to
 * its rounds.
 */
#include "game/battle/scene/flow/BattleLoader.h"

#include "engine/core/Log.h"
#include "engine/render/Drawable.h"
#include "game/battle/scene/effects/EffectManager.h"
#include "game/battle/scene/flow/BattleBridge.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/BattleTutorial.h"
#include "game/battle/scene/level/DravixBackground.h"
#include "game/battle/scene/level/StageLevel.h"
#include "game/battle/scene/units/BossUnit.h"
#include "game/battle/scene/units/UnitSpawn.h"
#include "game/battle/scene/widgets/HUDResMgr.h"
#include "game/characters/Spawn.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

static constexpr eResourceLoadType kGroup = eResourceLoadType::Game;
static constexpr int kFiguresLightLayer = 1; // they have lights of their own, so that faces keep their colour

/// Compiles the shaders and uploads the textures of all that is loaded, hidden or not, so that no blow stutters.
static void WarmUp(World& world)
{
	std::vector<MaterialPtr> materials;
	for (const Drawable* drawable : world.FindAll<Drawable>(true))
		std::ranges::copy(drawable->SharedMaterials(), std::back_inserter(materials));
	world.Get<Renderer>().WarmUp(materials);
}

// Meaningful only once Load has begun; before that it is a default DateTime.
DateTime BattleLoader::BeginOf(const BattleManager& battle) { return battle._loader->_begin; }

Task BattleLoader::Load()
{
	// Taken before the first wait, so that a slow load does not shift it.
	_begin = GetCurrentServerTime(GameInfo::Instance());
	CreateModel();
	const BattleSetup& setup = _battle.Model().Setup();
	// If the setup has an arena row, it decides level, background and music; otherwise the stage
	// row does.
	const std::string level(setup.arena ? setup.arena->LevelPB : setup.stage->LevelPB);
	const std::string background(setup.arena ? setup.arena->BackgroundScene : setup.stage->BackgroundScene);
	const std::string music = "Sound/" + std::string(setup.arena ? setup.arena->BGM : setup.stage->BGM);

	// Awaited alone, because CreateUnit asks the level for positions.
	co_await CreateStageLevelAsync(level);
	co_await EffectManager::Instance().LoadEffs();
	HUDResMgr::Instance().Load();
	// These finish in no fixed order, so none may rely on another. The fighters are passed by
	// reference into the model's setup, which must therefore stay in place until all are done.
	std::vector<Task> loads;
	for (const auto* team : { &setup.allies, &setup.enemies })
		for (const Fighter& fighter : *team)
			loads.push_back(CreateUnit(fighter));
	loads.push_back(CreateBackgroundAsync(background));
	loads.push_back(CreateEffectAsync());
	co_await All(std::move(loads));
	co_await ResourceMgr::Instance().LoadAssetAsync<AudioClip>(music, kGroup);
	// Has to follow the figures, since it loads only for those that exist.
	co_await _battle.Directors().Load();

	_battle.Level().ResetCam();
	WarmUp(_battle.GetWorld());
	// Set before the state changes: until then WinLoseCheck and PauseGoToLobby do nothing.
	_isLoaded = true;
	// Must stay last, as the new state starts its step in the slot that this one still occupies.
	_battle.SetQuestState(eBattleState::CreateRound);
}

void BattleLoader::CreateModel() const
{
	const GameInfo& info = GameInfo::Instance();
	// A tutorial prescribes its own team; without one the list is empty.
	BattleSetup setup = MakeBattleSetup(info, BattleTutorial::Find() ? BattleTutorial::Find()->Team() : std::vector<int>());
	if (!setup.IsPlayable())
		throw std::runtime_error("The battle has no stage or no team.");
	_battle._seed = info.Random.Next();
	_battle._model = std::make_unique<BattleModel>(std::move(setup), _battle._seed);
}

Task BattleLoader::CreateStageLevelAsync(std::string name) const
{
	const std::string address = "BackGround/DravixLevel/" + name + ".prefab";
	StageLevel* level = co_await ResourceMgr::Instance().CreateAssetAsync<StageLevel>(address, kGroup);
	// The level needs a layout for the last round too, or later figures would have no place.
	if (level == nullptr || !level->HasRounds(_battle.GetLastRound()))
		throw std::runtime_error(address + " is missing, or has too few rounds.");
	_battle._level = level;
	level->Init(_battle.View().Rig(), std::bind_front(&BattleView::SetRoundInfo, &_battle.View()));
	// Both teams' places are set here, before CreateUnit reads them.
	level->SetAllyUnitPos(_battle.Model().Setup().allies);
	level->SetEnemyUnitPos(_battle.Model().Setup().enemies);
}

Task BattleLoader::CreateBackgroundAsync(std::string name) const
{
	const std::string address = "BackGround/DravixBackGround/" + name + ".prefab";
	// Preloaded first, so that the direct creation below need not wait for the asset.
	co_await PreloadFigure(address);
	DravixBackground* background = ResourceMgr::Instance().CreateAsset<DravixBackground>(address, kGroup);
	if (background == nullptr)
		co_return Log::Error("Battle: the background " + address + " is missing");
	_battle._background = background;
	// Only the tower passes its section; other types pass 0.
	background->Init(GameInfo::Instance(), _battle.BattleType() == eBattleType::QUEST_ARENA_TOWER ? _battle.Stage()->Section : 0);
}

Task BattleLoader::CreateEffectAsync() const
{
	const std::string address = "UI/Effect/Prefab/UI_EFF_AutoPick.prefab";
	Object* marker = co_await ResourceMgr::Instance().CreateAssetAsync(address, kGroup);
	if (marker == nullptr)
		co_return;
	marker->SetName("AutoPick");
	marker->SetActive(false);
	// The picker receives the marker hidden.
	_battle.Picker().SetAutoPickObj(&marker->Add<AutoPickUnit>());
}

// A monster's name carries its round, an ally's does not: position 1 gives Ally_1, or in round 2
// Enemy_2_1 and Boss_2_1.
static std::string ObjectName(const Fighter& fighter, int round)
{
	if (fighter.IsPlayer())
		return "Ally_" + std::to_string(fighter.PosIndex);
	return (fighter.IsBoss ? "Boss_" : "Enemy_") + std::to_string(round) + "_" + std::to_string(fighter.PosIndex);
}

Task BattleLoader::CreateUnit(const Fighter& fighter) const
{
	BattleUnit* unit = co_await CreateBattleUnitAsync(fighter, *_battle._bridge);
	const StageLevel& level = _battle.Level();
	// Allies count as round 0, and a monster without a table row as round 1.
	const int round = fighter.IsPlayer() ? 0 : fighter.MonsterTableData ? fighter.MonsterTableData->Round : 1;
	// A round beyond the last uses the last layout, but the name keeps the real number. With 2 as
	// the last round, a monster of round 3 stands in layout 2 and is called Enemy_3_0 at position
	// 0.
	const int layout = std::clamp(round, 0, _battle.GetLastRound());
	unit->Owner().SetName(ObjectName(fighter, round));
	unit->SetStartPos(level.GetRoundPos(layout, fighter.UnitType, fighter.PosIndex));
	// Each figure faces the centre of the opposing side in the same layout.
	unit->LookAtCenterPos(level.GetCenterPos(layout, fighter.IsPlayer() ? eBattleUnitType::Monster : eBattleUnitType::Player));
	unit->SetShadow();
	unit->SetRenderingLight(kFiguresLightLayer);
	unit->SetSDFLight(_battle.View().kMainLight.Get());
	unit->SetUnitBackFactor();
	if (const Object* bone = unit->GetBoneByName("Bone_Weapon_Effect"))
		for (Object* effect : bone->Children())
			ChangeLayer(*effect, eLayer::BoneEffect);
	unit->FindEffectBondObject();
	if (const auto* boss = dynamic_cast<BossUnit*>(unit); boss != nullptr && boss->HasDie())
		_battle.Speed().SetTimeSlowStage(false);
	// Added last, so that whoever goes through the units meets only figures that are fully set up.
	_battle.Units().Add(fighter, *unit);
}
