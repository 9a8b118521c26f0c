// Each screen is played twice by the same taps. The second time the account changes all the while, and nobody may notice.
#include "Sweep.h"

#include "engine/core/Text.h"
#include "game/screens/UIAssets.h"
#include "game/state/AccountChanges.h"
#include "game/state/ServerTime.h"
#include "tests/support/game/Redraw.h"

#include <gtest/gtest.h>

static Task ChangeAccount()
{
	constexpr int kFrames = 4;
	for (int frame = 1;; frame++)
	{
		co_await NextFrame();
		accountChanges += frame % kFrames == 0;
	}
}

/// What moves by itself stands elsewhere when a tap has waited a frame longer.
static Sight WithoutMoments(Sight sight)
{
	for (auto& [path, state] : sight)
		for (size_t sign = state.find('%'); sign != std::string::npos; sign = state.find('%'))
			state.erase(state.rfind(' ', sign), sign - state.rfind(' ', sign) + 1);
	return sight;
}

static Sight Play(const ScreenVisit& visit, bool isRestless)
{
	Player player{ { .account = Account::Seasoned(), .scene = visit.scene } };
	player.Info().UserData.SuddenPackageNextTime = GetTomorrowTime(GetCurrentServerTime(player.Info()));
	if (visit.prepare)
		visit.prepare(player);
	if (isRestless)
		FManager::Instance().StartTask(ChangeAccount());
	const auto shown = [&visit] { return FManager::Instance().GetActiveUI(Replace(visit.type->Name(), "UI", "")); };
	if (!shown())
		visit.show();
	player.WaitUntil([&] { return shown() != nullptr; }, "the screen to open");
	player.Settle();
	if (visit.use)
		visit.use(player);
	return shown() ? WithoutMoments(UseAndLook(player, *shown())) : Sight();
}

class Restless : public testing::TestWithParam<ScreenVisit>
{
};

TEST_P(Restless, AccountDisturbsNobody)
{
	const Sight still = Play(GetParam(), false);
	for (const std::string& flaw : Compare(still, Play(GetParam(), true)))
		ADD_FAILURE() << flaw;
}

/// To play them all takes eight cores for minutes, so every fourth has to do unless all are asked for.
static std::vector<ScreenVisit> ChosenVisits()
{
	const size_t step = std::getenv("DRAVIX_RESTLESS") ? 1 : 4;
	std::vector<ScreenVisit> chosen;
	for (size_t at = 0; const ScreenVisit& visit : AllVisits())
		if (at++ % step == 0)
			chosen.push_back(visit);
	return chosen;
}

INSTANTIATE_TEST_SUITE_P(, Restless, testing::ValuesIn(ChosenVisits()), [](const auto& test) { return NameOf(test.param); });
