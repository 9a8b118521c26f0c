/*
 * Puts layouts, camera paths, backgrounds and moving scenery through their motions in small worlds
 * built by hand, and in one test through battles played by BattlePlayer. A test creates a
 * component, fills in its fields, advances the world in steps of a known length and compares where
 * things ended up. Since Step supplies the time, the frame counts in the loops are the clock from
 * which the expected values follow.
 */
#include "tests/support/game/BattlePlayer.h"

#include "engine/render/LineRenderer.h"
#include "game/battle/scene/level/DravixBackground.h"
#include "game/battle/scene/level/MovingScenery.h"
#include "game/battle/scene/level/StageLevel.h"

TEST(StageLevel, ARowIsSpacedByWidthsAndCentred)
{
	World world;
	PosistionMgr& layout = world.Create("Layout").Add<PosistionMgr>();
	layout.AllyRootTr = &layout.Owner().AddChild("Allies");
	const BattleConfig config;
	UnitRow slim{};
	// PosX works as half a width: neighbours stand 0.5 + 1 = 1.5 apart, so the row spans -2 to 2
	// with its centres at -1.5, 0 and 1.5.
	slim.PosX = 0.5f;
	BossRow wide{};
	wide.PosX = 1;
	wide.PosZ = 2;
	Fighter pupil(config), boss(config);
	pupil.UnitTableData = &slim;
	boss.BossTableData = &wide;
	const Fighter* row[] = { &pupil, &boss, &pupil };

	layout.SetUnitPos(eBattleUnitType::Player, row);
	ASSERT_EQ(layout.AllyTransList.size(), 3u);
	EXPECT_EQ(layout.AllyTransList[0]->Position(), Vec3(-1.5f, 0, 0));
	EXPECT_EQ(layout.AllyTransList[1]->Position(), Vec3(0, 0, 2));
	EXPECT_EQ(layout.AllyTransList[2]->Position(), Vec3(1.5f, 0, 0));
}

TEST(DravixCameraPath, EndsWhereItsLoopSays)
{
	const struct
	{
		const char* name;
		float duration;
		bool loop;
		eDravix_AfterLoop afterLoop;
		// Empty means that the path must still be playing when the frames are used up.
		std::optional<float> endsAt;
	} cases[] = {
		{ "open", 2, false, eDravix_AfterLoop::Continue, 20 },
		{ "no time", 0, false, eDravix_AfterLoop::Continue, 20 },
		{ "once around", 3, true, eDravix_AfterLoop::Stop, 0 },
		{ "for ever, with segments shorter than a frame", 0.01f, true, eDravix_AfterLoop::Continue, {} },
	};
	// A round of 0.01 s is shorter than one frame of about 0.017 s, so the last case makes a
	// single step pass through more than a whole loop.
	for (const auto& test : cases)
	{
		SCOPED_TRACE(test.name);
		World world;
		DravixCameraPath& path = world.Create("Path").Add<DravixCameraPath>();
		path.SelectObj = world.Create("Moved");
		path.Loop = test.loop;
		path.AfterLoop = test.afterLoop;
		for (const float x : { 0.0f, 10.0f, 20.0f })
			path.AddPoint({ .Pos = { x, 0, 0 } });
		path.PlayPath(test.duration);
		for (int frame = 0; frame < 150; frame++)
			world.Step(1.0f / 60);
		EXPECT_EQ(path.IsPlaying(), !test.endsAt);
		if (test.endsAt)
		{
			EXPECT_EQ(path.SelectObj->Position().x, *test.endsAt);
		}
	}
}

TEST(DravixCameraPath, TakesAsLongAtAnyFrameRateAndBattleSpeed)
{
	for (const float framesPerSecond : { 4.0f, 30.0f, 60.0f, 144.0f })
	{
		World world;
		// Were the path bound to the scaled clock, 3 s would pass in 1.25 s of steps and fall
		// outside the tolerance below.
		world.SetTimeScale(2.4f);
		world.Step(1 / framesPerSecond);
		DravixCameraPath& path = world.Create("Path").Add<DravixCameraPath>();
		path.AddPoint({});
		path.AddPoint({ .Pos = { 10, 0, 0 } });
		path.PlayPath(3.7f);
		float frames = 0;
		for (; path.IsPlaying() && frames < 1000; frames++)
			world.Step(1 / framesPerSecond);
		EXPECT_NEAR(frames / framesPerSecond, 3, 2 / framesPerSecond) << framesPerSecond << " frames a second";
	}
}

TEST(DravixBackground, TheFirstBlowFiresItsTriggerOnceAndTheTowerShowsItsFloor)
{
	BattlePlayer player;
	player.Start(101001);
	const Object& yard = player.Battle().BackGroundObj()->Owner();
	const Object& gust = *yard.FindBelow("FirstBlow");
	EXPECT_FALSE(gust.Find<BackgroundTrigger>()->bIsPlay());
	player.FightToTheEnd();
	EXPECT_TRUE(gust.Find<BackgroundTrigger>()->bIsPlay());
	// One child after a whole battle of blows shows that the later ones did not fire the trigger
	// again.
	EXPECT_EQ(gust.FindChild("Crown")->ChildCount(), 1u);

	player.Start(501007);
	EXPECT_EQ(player.Read("Floor/Number"), "07");
}

TEST(DravixBackground, ARoundsEffectSwitchesTheSceneryOfTheNext)
{
	World world;
	DravixBackground& place = world.Create("Place").Add<DravixBackground>();
	Object& shut = world.Create("Shut");
	Object& open = world.Create("Open");
	open.SetActive(false);
	place.RoundEffects = { { .Delay = 1.5f, .Round = 2 } };
	// An object named in both lists has to end up active, so disabling must come before enabling.
	place.RoundObjs = { { .Round = 3, .DisableObjs = { shut, open }, .EnableObjs = { open } } };
	TaskScope tasks;
	for (const int round : { 1, 2 })
		tasks.Start(place.PlayRoundEffects(round));
	const auto wait = [&world](int frames) {
		while (frames-- > 0)
			world.Step(0.1f);
	};
	// 14 steps are 1.4 s, just short of the delay of 1.5 s; three more make 1.7 s.
	wait(14);
	EXPECT_FALSE(open.IsActiveSelf());
	wait(3);
	EXPECT_TRUE(open.IsActiveSelf());
	EXPECT_FALSE(shut.IsActiveSelf());
}

TEST(MovingScenery, ATrainWrapsAroundAndBlocksAreStackedAnew)
{
	World world;
	RollingBackgroundObject& train = world.Create("Train").Add<RollingBackgroundObject>();
	train.kMoveSpeed = 10;
	train.kCheckMeshSize = Vec3(1, 0, 0);
	train.Owner().SetRotation(AxisAngle(kUp, 90)); // it runs across the world's axes
	LoopBlock& lift = world.Create("Lift").Add<LoopBlock>();
	for (const float x : { 0.0f, 10.0f, 20.0f })
	{
		Object& wagon = train.Owner().AddChild("Wagon");
		wagon.SetLocalPosition({ x, 0, 0 });
		LineRenderer& shape = wagon.Add<LineRenderer>();
		// Points in the wagon's own space and a width of zero make it exactly 10 long.
		shape.inWorld = false;
		shape.startWidth = shape.endWidth = 0;
		shape.points = { Vec3(0), Vec3(10, 0, 0) };
		train.kMoveTransArr.push_back(&wagon);
		lift.blocks.push_back(&lift.Owner().AddChild("Block"));
		lift.blocks.back()->SetPosition({ 0, -x, 0 });
	}
	const Object& top = *lift.blocks.front();
	for (int frame = 0; frame < 21; frame++) // 10.5 m, so the first wagon has passed the end
		world.Step(0.05f);
	// The last wagon went from 20 to 30.5, past the train's length of 3 x 10, and came back in at
	// 0.5.
	EXPECT_NEAR(train.kMoveTransArr[2]->LocalPosition().x, 0.5f, 0.01f);
	EXPECT_NEAR(train.kMoveTransArr[0]->LocalPosition().x, 10.5f, 0.01f);
	EXPECT_NEAR(top.Position().y, 10.5f, 0.01f);
	for (int frame = 0; frame < 9; frame++) // 15 m, at which the topmost block goes below the others
		world.Step(0.05f);
	EXPECT_EQ(lift.blocks.back(), &top);
	// The list now holds the old second, the old third and the old top block, so blocks[1] is the
	// lowest of the others.
	EXPECT_NEAR(top.Position().y, lift.blocks[1]->Position().y - lift.blockInterval, 0.01f);
}
