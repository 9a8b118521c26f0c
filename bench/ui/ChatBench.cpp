// A full school chat that receives 20 lines a second, without a renderer. A frame may take 2 ms, and the memory must stay level.
#include "game/ui/school/chat/UISchoolChatPopup.h"
#include "tests/support/game/LivelySchool.h"
#include "tests/support/game/Player.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

static void BusyChatFrame(benchmark::State& state)
{
	constexpr float kLinesPerSecond = 20;
	Player player({ .account = Account::Seasoned() });
	GameInfo& info = player.Info();
	JoinLivelySchool(info);
	UISchoolChatPopup& chat = player.Open<UISchoolChatPopup>();
	int count = 0;
	float due = 0;
	const auto frame = [&] {
		for (due += kLinesPerSecond * Player::kFrame; due >= 1; due--, count++)
		{
			std::string text = "Line " + std::to_string(count);
			for (int word = 0; word < count % 12; word++)
				text += " pudding";
			const bool isEvent = count % 5 == 0;
			Say(info, kVice + count % 5, isEvent ? eSchoolChatType::CLUB_EVENT : eSchoolChatType::CHAR, text, isEvent);
			info.SchoolData->SortSchoolChat(info); // and the redraw, as a notice does
			chat.Renewal();
		}
		player.Step();
	};
	while (count < 300)
		frame();
	const auto before = static_cast<double>(mallinfo2().uordblks);
	for (auto _ : state)
		frame();
	state.counters["lines"] = static_cast<double>(info.SchoolData->SchoolChatList.size());
	state.counters["grownKiB"] = (static_cast<double>(mallinfo2().uordblks) - before) / 1024;
}
BENCHMARK(BusyChatFrame)->Iterations(1800)->Unit(benchmark::kMillisecond);
