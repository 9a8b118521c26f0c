/*
 * Drives the developer scenes as a user would, by loading a scene, pressing keys and stepping
 * frames, then checks the battle state, saved data, unit positions or face and neck pose that
 * result. The helpers wait for a scene to load, and for battles also for a turn, because the
 * objects the tests look up belong to the loaded scene. The arena test builds on itself: its
 * second battle supplies the replay that its third one plays.
 */
#include "tests/support/game/BattlePlayer.h"

#include "engine/asset/Assets.h"
#include "engine/core/Files.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "game/battle/scene/developer/ModelTests.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/core/Host.h"

namespace
{
struct EnvironmentVariable
{
	// Overwrites a value already set, and the destructor removes the variable rather than
	// restoring it. Only the pointer to the name is kept, so the key must outlive this object, as
	// a literal does.
	EnvironmentVariable(const char* key, const char* value) : name(key) { setenv(key, value, 1); }
	~EnvironmentVariable() { unsetenv(name); }
	const char* name;
};

void Press(Player& player, eKey key)
{
	// Both events are queued ahead of the single step, so the key isn't left held for later
	// frames.
	player.GetWorld().Get<Input>().KeyDown(key);
	player.GetWorld().Get<Input>().KeyUp(key);
	player.Step();
}

void Open(Player& player, const char* scene)
{
	Application::Instance().LoadScene(eSceneType::Lobby, scene);
	player.WaitUntil([] { return !Application::Instance().IsLoadingScene(); }, scene);
}

void WaitForATurn(Player& player)
{
	// The manager may not exist yet while polling, hence the check before asking it.
	player.WaitUntil([] { return BattleManager::Find() && BattleManager::Find()->IsWaitingForChoice(); }, "a turn");
}

void OpenBattle(Player& player)
{
	Open(player, "DravixTest");
	WaitForATurn(player);
}

// Folds the angle into -180 to 180, so 330 reads as -30 and can be compared with a negative
// expectation.
float YawOf(const Object& object) { return std::remainder(ToEuler(object.Rotation()).y, 360.0f); }
} // namespace

TEST(DeveloperScenes, ABattleLeavesTheSavedAccountAlone)
{
	BattlePlayer player;
	const size_t units = player.Info().UnitList.size();
	const auto goods = player.Info().UserData.Goods;
	// Saved before the scene opens. The battle later writes 1 to the same key, so finding 2 after
	// the restart shows that the write didn't reach the account's save.
	FSaveData::Instance().SetValue(eSAVETYPE::BATTLE_AUTO, 2);
	OpenBattle(player);
	EXPECT_EQ(player.Battle().BattleType(), eBattleType::QUEST_CAMPAIGN);
	EXPECT_EQ(player.GetWorld().Get<Host>().FrameRate(), 120);
	for (const eKey guide : { eKey::F2, eKey::F3 })
	{
		Press(player, guide);
		player.WaitForText(Text("Guide_1_2_1_Desc"));
		player.Settle();
		player.PressBack();
		player.WaitUntil([&] { return !player.SeesText(Text("Guide_1_2_1_Desc")); }, "the guide to close");
		player.Settle();
	}
	Press(player, eKey::O);
	player.WaitUntil([] { return FManager::Instance().IsActiveUI(eScreen::OptionPopup); }, "the options");
	FSaveData::Instance().SetValue(eSAVETYPE::BATTLE_AUTO, 1); // as the options write
	player.Battle().Speed().AddBattleTimeScale();
	player.Battle().WinLoseCheck(true);
	player.Wait(3);

	player.Restart();
	EXPECT_EQ(player.Info().UnitList.size(), units);
	EXPECT_EQ(player.Info().UserData.Goods, goods);
	EXPECT_FALSE(FSaveData::Instance().HasKey(eSAVETYPE::BATTLE_SPEED));
	EXPECT_EQ(FSaveData::Instance().GetValueToInteger(eSAVETYPE::BATTLE_AUTO, 0), 2);
}

TEST(DeveloperScenes, FightInTheArenaAgainAndWatchItsReplayFile)
{
	BattlePlayer player({ .account = Account() });
	// Has to be set before the scene loads, and stays set until the test ends so that the
	// restarted battles see it too.
	const EnvironmentVariable mode("DRAVIX_MODE", "QUEST_ARENA_BATTLE");
	OpenBattle(player);
	EXPECT_NE(player.Battle().Model().Setup().arena, nullptr);
	player.TakePicture("developer-arena");

	DravixTest& test = *player.GetWorld().FindFirst<DravixTest>();
	// The checks below expect this entry to be left out at level 0: entry 2 moves up to allies[1]
	// but keeps its DeckPos of 2.
	test.AllyUnitInfoList[1].Level = 0;
	test.AllyUnitInfoList[2].Skill2_Level = 2;
	// Of the two sub options, the NONE one with value 5 must be dropped, which is why a single one
	// is expected later.
	test.AllyUnitInfoList[2].Artifacts = { { eArtifactSetType{ 1 }, eArtifactsOptType{ 1 }, 50,
		{ eArtifactsOptType::NONE, eArtifactsOptType{ 2 } }, { 5, 7 } } };
	const auto restart = [&] {
		// Holding the old battle lets the wait see it go away. Checking only for the end of
		// loading could pass before the change of scene has begun.
		const Ref<BattleManager> old = player.Battle();
		Press(player, eKey::F1);
		player.WaitUntil([&] { return !old && !Application::Instance().IsLoadingScene(); }, "the next battle");
	};
	restart();
	WaitForATurn(player);
	// Refers into the current battle's setup, so it must not be used after the next restart.
	const std::vector<Fighter>& allies = player.Battle().Model().Setup().allies;
	ASSERT_EQ(allies.size(), 3u);
	EXPECT_EQ(allies[1].DeckPos, 2);
	EXPECT_EQ(player.Info().GetUnitData(allies[1].BattleUnitID)->SKillList[1].Level, 2);
	ASSERT_EQ(player.Info().ArtifactList.size(), 1u);
	EXPECT_EQ((*player.Info().ArtifactList.begin())->SubOptList.size(), 1u);

	player.Battle().SetAuto();
	player.WaitUntil([&] { return player.Battle().Model().Field().BattleTurn >= 4; }, "some turns");
	ReplayData replay = player.Battle().Model().BattleReplayData();
	replay.ArenaBeforeTier = 1;
	replay.EnemyUnitInfo = *player.Info().ArenaInfoData->MatchTeamInfo;
	replay.AllyUnitInfo.clear();
	// Deck positions count from 0 in the setup but from 1 in the replay, so DeckPos 2 is written
	// as 3.
	for (const Fighter& ally : allies)
		replay.AllyUnitInfo.emplace_back(player.Info(), *player.Info().GetUnitData(ally.BattleUnitID), ally.DeckPos + 1);
	// The data folder is taken as the parent of the cache folder. Finding settings.db there
	// confirms the place before the replay is written.
	const Files data(player.GetWorld().Get<Assets>().Folders().cache.parent_path());
	ASSERT_TRUE(data.Exists("settings.db"));
	data.Write("ReplayData/Arena_1.json", replay.ToJson());
	// Given without folder or extension, and set before the restart that reads it.
	test.ReplayFileName = "Arena_1";
	restart();
	EXPECT_TRUE(player.Battle().IsRePlay());
	player.WaitForState(eBattleState::Action);
	player.TakePicture("developer-replay");
}

TEST(DeveloperScenes, OpenWithoutAFault)
{
	Player player({ .account = Account() });
	for (const char* scene : { "DravixAniTest", "DravixMovementTest", "NeckRotTestScene", "NeckRotModelTest", "CharacterTest",
			 "DravixWindirectorTest" })
	{
		SCOPED_TRACE(scene);
		Open(player, scene);
		for (const eKey key : { eKey::Right, eKey::Space })
			Press(player, key);
		player.Wait(1);
		player.TakePicture(std::string("developer-") + scene);
		EXPECT_NE(player.GetWorld().FindFirst<SkinnedRenderer>(), nullptr);
		// Runs inside the loop so that an error is reported under the scene that caused it.
		CheckErrors();
	}
}

TEST(DeveloperScenes, AMovementLeadsToTheTargetAndTheNextOneHome)
{
	Player player({ .account = Account() });
	Open(player, "DravixMovementTest");
	const std::vector<BattleUnit*> units = player.GetWorld().FindAll<BattleUnit>();
	// The search yields an iterator to a pointer, hence two dereferences. The scene must hold a
	// player unit.
	const BattleUnit& unit = **std::ranges::find_if(units, &BattleUnit::IsPlayer);
	Press(player, eKey::Right);
	player.Wait(2);
	EXPECT_GT(unit.Position().z, 4);
	Press(player, eKey::Right);
	player.Wait(2);
	// Compared exactly: the second movement must end on the origin itself, not just near it.
	EXPECT_EQ(unit.Position(), Vec3(0));
}

TEST(DeveloperScenes, EyesTurnFirstAndThenTheNeck)
{
	Player player({ .account = Account() });
	Open(player, "CharacterTest");
	player.Step();
	const CharFaceRotateTest& test = *player.GetWorld().FindFirst<CharFaceRotateTest>();
	const auto meshes = test.Owner().FindAllInTree<SkinnedRenderer>();
	const SkinnedRenderer& face =
		**std::ranges::find_if(meshes, [](auto* mesh) { return mesh->FindBlendShape("left_eyes") >= 0; });
	// The expected values follow two weight points per degree up to 100, with the neck taking what
	// is left. A target at 25 gives 50 and no neck turn; one at 80 fills the eyes at 50 degrees
	// and leaves 30 for the neck.
	const struct
	{
		float target, left, right, neck;
	} cases[] = { { 25, 50, 0, 0 }, { -25, 0, 50, 0 }, { 80, 100, 0, 30 }, { -80, 0, 100, -30 } };
	for (const auto& each : cases)
	{
		SCOPED_TRACE(each.target);
		test.kTargetTrans->SetPosition(AxisAngle(kUp, each.target) * kForward * 100.0f);
		player.Step();
		EXPECT_NEAR(face.BlendShapeWeight(face.FindBlendShape("left_eyes")), each.left, 1);
		EXPECT_NEAR(face.BlendShapeWeight(face.FindBlendShape("right_eyes")), each.right, 1);
		EXPECT_NEAR(YawOf(*test.kNeckTrans), each.neck, 10); // the idle pose twists the body a little
	}
}

TEST(DeveloperScenes, ABareModelsNeckFollowsTheCamera)
{
	Player player({ .account = Account() });
	Open(player, "NeckRotModelTest");
	const NeckRotTestScene& test = *player.GetWorld().FindFirst<NeckRotTestScene>();
	test.RotationFromTarget({ 0, 120, 0 }, test.kViewOffset);
	player.Step();
	// The view offset is the point the camera circles, so its distance stays 3 whatever the angle.
	EXPECT_NEAR(glm::distance(Camera::FindMain(player.GetWorld())->Owner().Position(), test.kViewOffset), 3, 0.01f);
	EXPECT_NEAR(YawOf(*test.NeckTr), -60, 10);
}
