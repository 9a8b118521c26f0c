/*
 * Two endless tasks on the same store: one repeats a message and a new try to save while the store
 * is behind, the other copies the saves at intervals.
 */
#include "game/core/SaveWatch.h"

#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"

static constexpr float kFirstCopy = 60;
static constexpr float kBetweenCopies = 600;
static constexpr float kUntilReminded = 60; // another system message may have taken the place of this one

Task WatchSaves(Settings& store)
{
	for (;;)
	{
		co_await Until([&store] { return store.IsBehind(); });
		do
		{
			// A new answer for each round: a late press on an earlier message does not count for
			// this one.
			const Answer<> hasRead;
			const std::string text = FLocalizeString::Instance().GetText("Msg_Save_Failed", store.Folder());
			Screens().ShowSystemConfirm(text, [hasRead] { hasRead.Set(); });
			co_await First(hasRead, RealSeconds(kUntilReminded));
		} while (!store.Save());
		Screens().ShowSystemToast(FLocalizeString::Instance().GetText("Msg_Save_Works"));
	}
}

Task KeepCopies(Settings& store)
{
	for (float pause = kFirstCopy;; pause = kBetweenCopies)
	{
		co_await RealSeconds(pause);
		store.KeepCopy();
	}
}
