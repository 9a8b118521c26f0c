/*
 * Starts a battle from a described team or a replay, without an account, and keeps its test keys
 * at hand while the battle runs. Init loads the tables, puts in-memory settings in place and
 * applies the environment; StartTestScene then fills GameInfo, through MakeTeam or ReadReplay, and
 * loads the stage scene, which takes its orders from there. The object survives that change of
 * scene, so that F1 can run StartTestScene again, and OnTeardown gives back what Init changed.
 */
#include "game/battle/scene/developer/DravixTest.h"

#include "engine/asset/Assets.h"
#include "engine/core/Files.h"
#include "engine/device/Input.h"
#include "engine/scene/Call.h"
#include "game/base/Application.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/core/Host.h"
#include "game/rules/Artifacts.h"
#include "game/rules/DummyOpponent.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/FComponent.h"
#include "game/screens/FManager.h"
#include "game/services/ContentPorts.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"

#include <sstream>

static constexpr int64_t kFirstUnitUID = 100000; // clear of the monsters' keys, which are their IDs in battle
static constexpr int64_t kFirstArtifactUID = 1000;
static constexpr int kFrameRate = 120;

// The BattleType field is one lower than the mode that runs: ReadEnvironment subtracts one on the
// way in, and MakeTeam adds it back before anything compares modes.
static eBattleType Shifted(eBattleType type, int by) { return static_cast<eBattleType>(static_cast<int>(type) + by); }

Task PrepareDeveloperScene()
{
	GameInfo& info = GameInfo::Mutable();
	SoundManager::Instance().Init();
	if (info.IsLoggedIn())
		info.Release();
	// With stages in the tables the loading has been done, by the title or by an earlier call, so
	// a second call ends here.
	if (!info.GameTable->Stages.empty())
		co_return;
	co_await ResourceMgr::Instance().LoadManifestAsync();
	const bool isLoaded = co_await LoadGameData();
	if (!isLoaded)
		throw std::runtime_error("The tables could not be loaded.");
	co_await CommonUIManager::Instance().Init_LoadUI();
}

const StageMonsterRow& TestEnemyInfo::CreateStageMonsterParam(int monKeyID)
{
	// Cleared first, so that a boss's paths from an earlier call cannot stay. The reference that
	// is returned is to this member: the next call overwrites it, and it lives no longer than this
	// object.
	TableParam = {};
	TableParam.MonKeyID = monKeyID;
	TableParam.Round = RoundIdx;
	TableParam.MonsterID = TableID;
	TableParam.IsBoss = IsBoss ? 1 : 0;
	TableParam.Grade = Grade;
	TableParam.Evol = EvoGrade;
	TableParam.Level = Level;
	if (IsBoss)
	{
		TableParam.BossIntro = IntroPath;
		TableParam.BossDie = DiePath;
	}
	return TableParam;
}

Task DravixTest::Init()
{
	// With a BattleManager present this runs within the battle scene, which needs no more than the
	// mark. _frameRateBefore then stays 0, which tells OnTeardown that there is nothing to
	// restore.
	if (BattleManager* battle = BattleManager::Find())
	{
		battle->IsTestScene = true;
		co_return;
	}
	co_await PrepareDeveloperScene();
	_settings.emplace();
	Host& host = GetWorld().Get<Host>();
	_frameRateBefore = host.FrameRate();
	host.SetFrameRate(kFrameRate);
	// Needs the tables from PrepareDeveloperScene, since DRAVIX_STAGE looks up its row to find the
	// mode.
	ReadEnvironment();
	Owner().KeepAcrossScenes();
	// Started and not awaited, because it first waits until no scene is loading.
	StartTask(StartTestScene());
}

void DravixTest::OnLeaveScene(eSceneType next)
{
	// An object that is kept across scenes has to end itself: it stays for the stage, where its
	// keys work, and goes with any other scene.
	if (next != eSceneType::Stage)
		Owner().Destroy();
}

void DravixTest::OnTeardown()
{
	_settings.reset();
	GetWorld().SetTimeScale(1);
	if (_frameRateBefore > 0 && !GetWorld().IsQuitting())
		GetWorld().Get<Host>().SetFrameRate(_frameRateBefore);
}

// The order decides who wins: DRAVIX_MODE comes after DRAVIX_STAGE and replaces the stage's mode,
// and DRAVIX_LEVEL comes after DRAVIX_TEAM and so reaches the new units too.
void DravixTest::ReadEnvironment()
{
	if (const char* stage = std::getenv("DRAVIX_STAGE"))
	{
		StageTableID = std::atoi(stage);
		if (const StageRow* row = GameInfo::Instance().GameTable->FindStage(StageTableID))
			BattleType = Shifted(row->Type, -1);
	}
	if (const char* name = std::getenv("DRAVIX_MODE"))
	{
		eBattleType mode{};
		if (!TryEnumFromName(name, mode))
			throw std::runtime_error(std::string("There is no mode ") + name + ".");
		BattleType = Shifted(mode, -1);
	}
	if (const char* replay = std::getenv("DRAVIX_REPLAY"))
		ReplayFileName = replay;
	if (const char* team = std::getenv("DRAVIX_TEAM"))
	{
		// A copy, because the list is cleared next. The template must describe at least one unit,
		// or at() throws. With a first unit of level 30, "7,19" gives units 7 and 19 at level 30
		// with its grades, but with default skills and no weapon or artifacts.
		const TestUnitInfo pattern = AllyUnitInfoList.at(0);
		AllyUnitInfoList.clear();
		std::istringstream ids(team);
		for (std::string id; std::getline(ids, id, ',');)
			AllyUnitInfoList.push_back({ std::atoi(id.c_str()), pattern.Level, pattern.Grade, pattern.EvoGrade });
	}
	if (const char* level = std::getenv("DRAVIX_LEVEL"))
		for (TestUnitInfo& unit : AllyUnitInfoList)
			unit.Level = std::atoi(level);
}

Task DravixTest::StartTestScene()
{
	co_await Until([] { return !Application::Instance().IsLoadingScene(); });
	GameInfo& info = GameInfo::Mutable(); // with an account of its own
	info.ClearAccount();
	info.UserData.Level = 1;
	info.UserData.TutorialStep = eTutorialStep::FirstTutorial_End;
	if (ReplayFileName.empty())
		MakeTeam(info);
	else
		ReadReplay(info);
	Application::Instance().LoadScene(eSceneType::Stage);
}

static void Equip(GameInfo& info, UnitData& unit, const std::vector<TestArtifactInfo>& artifacts)
{
	for (size_t slot = 0; slot < std::min(artifacts.size(), unit.EquipArtifacts.size()); slot++)
	{
		const TestArtifactInfo& wanted = artifacts[slot];
		// A slot needs both a set and a main option; otherwise it stays empty, and later artifacts
		// still keep their own slots.
		if (wanted.SetType == eArtifactSetType::NONE || wanted.MainOptType == eArtifactsOptType::NONE)
			continue;
		ArtifactData artifact;
		// The ID counts on over the whole team, since all units share the list: after two
		// artifacts the next one is 1002. Unit and artifact must name each other.
		artifact.ArtifactUID = unit.EquipArtifacts[slot] = kFirstArtifactUID + std::ssize(info.ArtifactList);
		artifact.EquipUnitUID = unit.UnitUID;
		artifact.SetType = wanted.SetType;
		artifact.MainOpt = ArtifactOptData{ wanted.MainOptValue, wanted.MainOptType };
		// Types and values are paired by position; what is left over in the longer list is
		// dropped.
		for (size_t k = 0; k < std::min(wanted.SubOptType.size(), wanted.SubOptValue.size()); k++)
			if (wanted.SubOptType[k] != eArtifactsOptType::NONE)
				artifact.SubOptList.push_back({ wanted.SubOptValue[k], wanted.SubOptType[k] });
		info.ArtifactList.Add(std::move(artifact));
	}
	SetUnitActiveArtifactSet(info, unit);
}

void DravixTest::MakeTeam(GameInfo& info) const
{
	const eBattleType type = Shifted(BattleType, 1);
	const bool isArena = type == eBattleType::QUEST_ARENA_BATTLE;
	// From here on a null stage means the arena, which takes its deck ID from the configuration
	// instead.
	const StageRow* stage = isArena ? nullptr : info.GameTable->FindStage(StageTableID);
	if (!isArena && stage == nullptr)
		throw std::runtime_error("There is no stage " + std::to_string(StageTableID) + ".");
	info.BattleOrder = { .BattleType = type, .SelectStageTableId = StageTableID };
	if (stage != nullptr && stage->StarType == eStarType::PURPLE_STAR)
		info.BattleOrder.SelectChallengeMissionList = ChallengeMissionSlotList;
	if (isArena)
		info.ArenaInfoData->MatchTeamInfo = CreateDummyMatchUserData(info);
	info.SkillPreviewTIDList.clear();

	DeckData deck;
	deck.DeckID = isArena ? info.GameConfig.ArenaAtkDeckID : stage->DeckID;
	for (int place = 0; place < std::min<int>(DeckData::kPlaces, static_cast<int>(AllyUnitInfoList.size())); place++)
	{
		const TestUnitInfo& wanted = AllyUnitInfoList[static_cast<size_t>(place)];
		// A skipped entry leaves a gap: the units after it are not moved up.
		if (wanted.TableID < 1 || wanted.Grade < 1 || wanted.Level < 1)
			continue;
		UnitData unit(info, wanted.TableID);
		// Place 2 gives 100002, so the same table ID may stand in the deck twice. In the roguelite
		// mode the table ID itself is the key, and there it should be in the team once.
		unit.UnitUID = type == eBattleType::QUEST_ROGUELITE ? wanted.TableID : kFirstUnitUID + place;
		unit.Level = wanted.Level;
		unit.Grade = wanted.Grade;
		unit.Evolution = wanted.EvoGrade;
		unit.EquipWeaponTID = wanted.UnitWeaponID;
		const std::array levels{ wanted.Skill1_Level, wanted.Skill2_Level, wanted.Skill3_Level, wanted.Skill4_Level };
		for (size_t k = 0; k < std::min(unit.SKillList.size(), levels.size()); k++)
			unit.SKillList[k] = UnitSkillData(info, unit.SKillList[k].OriginTableID, wanted.UnitWeaponID, levels[k]);
		// Equip writes UnitUID into the artifacts, so the ID must be set before; and the unit must
		// be complete before it is moved into UnitList.
		Equip(info, unit, wanted.Artifacts);
		deck.ChangeUnit(place, unit.UnitUID);
		info.SkillPreviewTIDList.push_back(wanted.TableID);
		info.UnitList.Add(std::move(unit));
	}
	info.DeckDataList.Add(deck);
}

void DravixTest::ReadReplay(GameInfo& info) const
{
	const Files data(GetWorld().Get<Assets>().Folders().cache.parent_path()); // downloads are kept in the data folder
	const std::string file = "ReplayData/" + ReplayFileName + ".json";
	const std::shared_ptr<ReplayData> replay = ReplayData::FromJson(info, data.Read(file).value_or(""));
	if (!replay)
		throw std::runtime_error(data.PathOf(file).string() + " is missing, or is no replay.");
	// Only the file's name decides between arena and tower. It sets the battle type and the field
	// that receives the replay, and the two have to agree.
	const bool isArena = ReplayFileName.find("Arena_") != std::string::npos;
	info.BattleOrder = {
		.BattleType = isArena ? eBattleType::QUEST_ARENA_BATTLE : eBattleType::QUEST_ARENA_TOWER,
		.IsReplay = true,
	};
	(isArena ? info.ArenaReplayData : info.TowerReplayData) = replay;
}

/// By the operation's name: the screens' library lies above this one.
static void ShowStageFailGuide(eScreen guide)
{
	FManager::Instance().ShowUIWith(
		guide, [](FComponent& screen) { CallNearest(screen.Owner(), "SetData", std::string("StageFail")); });
}

void DravixTest::OnFrame()
{
	BattleManager* battle = BattleManager::Find();
	// Keys count only once the battle has its model and no scene is loading, as the lines below
	// use the battle's view and current unit.
	if (battle == nullptr || !battle->HasModel() || Application::Instance().IsLoadingScene())
		return;
	const Input& input = GetWorld().Get<Input>();
	const BattleConfig& config = GameInfo::Instance().BattleConfig;
	// Runs on the fields as they are now; the environment was applied once, in Init.
	if (input.WentDown(eKey::F1))
		StartTask(StartTestScene());
	if (input.WentDown(eKey::F2))
		ShowStageFailGuide(eScreen::GuidePopup);
	if (input.WentDown(eKey::F3))
		ShowStageFailGuide(eScreen::GuideStageFailedPopup);
	if (input.WentDown(eKey::F11))
		battle->View().PlayCamShake(config.Cam_Shake_Type, config.Cam_Shake_Factor.x, config.Cam_Shake_Factor.y);
	if (input.WentDown(eKey::F12))
		battle->View().SetCameraActionUnit(battle->CurrentUnit());
	if (input.WentDown(eKey::O) && battle->CurrentUnit() && battle->GetQuestState() == eBattleState::TurnStart)
		FManager::Instance().ShowUI(eScreen::OptionPopup);
}
