#include "tests/support/game/BattlePlayer.h"

#include "game/battle/scene/level/DravixBackground.h"
#include "game/battle/scene/level/StageLevel.h"

TEST(StageLevel, ARowIsSpacedByWidthsAndCentred)
{
	World world;
	PosistionMgr& layout = world.Create("Layout").Add<PosistionMgr>();
	layout.AllyRootTr = &layout.Owner().AddChild("Allies");
	const BattleConfig config;
	UnitRow slim{};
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
		std::optional<float> endsAt;
	} cases[] = {
		{ "open", 2, false, eDravix_AfterLoop::Continue, 20 },
		{ "no time", 0, false, eDravix_AfterLoop::Continue, 20 },
		{ "once around", 3, true, eDravix_AfterLoop::Stop, 0 },
		{ "for ever, with segments shorter than a frame", 0.01f, true, eDravix_AfterLoop::Continue, {} },
	};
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
	EXPECT_EQ(gust.FindChild("Crown")->ChildCount(), 1u);

	player.Start(501007);
	EXPECT_EQ(player.Read("Floor/Number"), "07");
}
