/// A small game whose numbers can be worked out by hand, and a player in it.
///
/// Statistics of a row count half at level 1 and whole at level 10 of the only grade. Element 1, weekday 1 and class 1 are
/// trained; the rest is as a new account has it.
#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/state/GameInfo.h"
#include "tests/support/model/NullPorts.h"

struct SamplePlayer
{
	ManualClock clock{ DateTime(2025, 3, 1, 12) };
	Random random{ 7 };
	FSaveData settings;
	FLocalizeString texts;
	TestApplication app;
	NullScreens screens;
	RecordingStore store;
	NullConnection connection;
	GameInfo info{ { clock, random, settings, texts } };

	SamplePlayer();
	~SamplePlayer();

	UnitData& AddUnit(int64_t uid, int tableId, int level = 1);
};
