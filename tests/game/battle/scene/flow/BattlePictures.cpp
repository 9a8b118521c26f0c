/*
 * Takes pictures of battles for a person to look at, as the tests themselves assert nothing about
 * them. One test shoots each listed stage from two views, the other films a single fight at a
 * steady frame interval.
 */
#include "tests/support/game/BattlePlayer.h"

static int FromEnvironment(const char* name, int missing) { return std::getenv(name) ? std::atoi(std::getenv(name)) : missing; }

TEST(BattlePictures, EveryPlace)
{
	BattlePlayer player;
	for (const int stage : { 101001, 103001, 101003, 102001, 1000001, 501001 })
	{
		player.Start(stage);
		player.WaitForState(eBattleState::TurnStart);
		player.Battle().ForceBattleEnd();
		player.TakePicture("battle-place-" + std::to_string(stage) + "-action");
		player.Battle().View().SetViewType(eDravixViewType::TopView);
		player.TakePicture("battle-place-" + std::to_string(stage) + "-top");
	}
}

// A whole battle as a row of pictures. DRAVIX_STAGE, DRAVIX_LEVEL, DRAVIX_FRAMES (between two) and DRAVIX_TOP_VIEW choose.
TEST(BattlePictures, Film)
{
	BattlePlayer player;
	player.Start(FromEnvironment("DRAVIX_STAGE", 101006),
		{ .level = FromEnvironment("DRAVIX_LEVEL", 20), .speed = 0, .isActionView = FromEnvironment("DRAVIX_TOP_VIEW", 0) == 0 });
	const int interval = FromEnvironment("DRAVIX_FRAMES", 240);
	int frame = 0;
	const auto film = [&] {
		// The counter is already raised when the name is built: with 240, frame 240 gives 241 /
		// 240 = 1, then 1001, then "001". Dropping the leading 1 keeps three digits, so names sort
		// in order.
		if (frame++ % interval == 0)
			player.TakePicture("battle-film-" + std::to_string(1000 + frame / interval).substr(1));
	};
	player.FightToTheEnd(film);
	for (int shot = 0; shot < 3 && !Application::Instance().IsLoadingScene(); shot++)
	{
		player.TakePicture("battle-film-end-" + std::to_string(shot));
		player.Wait(0.55f);
	}
}
