// Stories made up by chance: whatever a group does side by side, the story goes on by itself.
// DRAVIX_STORIES=1000 tries more of them.
#include "Monkey.h"
#include "engine/core/Random.h"
#include "game/ui/story/UIStoryPopup.h"
#include "tests/support/game/Player.h"
#include "tests/support/game/Scripts.h"

#include <gtest/gtest.h>

static const std::string kNames[] = { "kai", "momo" };

template <std::size_t Count>
static const std::string& OneOf(Random& random, const std::string (&all)[Count])
{
	// The upper bound itself is never drawn, so the index stays within the array.
	return all[static_cast<std::size_t>(random.Range(0, static_cast<int>(Count)))];
}

static Line MakeUpMember(Random& random)
{
	// Entries with {0} get one of the two names; the others stay as they are.
	static const std::string kMembers[] = { "CHAR_FACE_LOAD||{0}|FaceSmile 100", "CHAR_FADE|0|{0}|||FADE_OUT",
		"CHAR_FADE|1|{0}|||FADE_IN", "CHAR_SHAKE|1|{0}", "CHAR_SHAKE_ON|1|{0}", "CHAR_SHAKE_OFF||{0}", "MOVE_TO|1|{0}",
		"CHAR_ROT|90|{0}", "CHAR_SCALE|1.2|{0}", "CHAR_SET|-1|{0}|Idle01|FaceSmile 100||LEFT", "SHAKE_BG|1|ALL", "SHAKE_BG|1|BG",
		"LIGHT_ROT||0,90,0", "LIGHT_ROT||0,10,0", "BG_LOAD||COLOR|Story/Background/Tower||1,1,1",
		"BG_LOAD||CHANGE|Story/Background/Yard||CROSS", "BG_LOAD||ROTATE|Story/Background/Tower||NONE|0,0,0",
		"BG_LOAD||MOVE|Story/Background/Yard||LEFT_RIGHT|0,0,0", "EYE_EFFECT||ONCE", "TALK_IN", "TALK_OUT", "DELAY" };
	const float time = random.Float(0, 1);
	// The last value is 0 or 1, as the upper bound is left out.
	return { Replace(OneOf(random, kMembers), "{0}", OneOf(random, kNames)), time, random.Range(0, 2) };
}

static std::vector<Line> MakeUpStory(Random& random)
{
	constexpr int kGroups = 4, kMostMembers = 4;
	std::vector<Line> lines{ { "CHAR_LOAD||kai|106_kai/106_kai" }, { "CHAR_LOAD||momo|109_momo/109_momo" }, { "SHOW" } };
	for (int group = 0; group < kGroups; ++group)
	{
		// Both characters are set up again before each group, because members of the one before
		// may have faded, turned or scaled them.
		lines.insert(lines.end(), { { "CHAR_SET|1|kai|Idle01" }, { "CHAR_SET|-1|momo|Idle01" }, { "GROUP_START" } });
		// One to four members, so a group is never empty.
		for (int member = random.Range(1, kMostMembers + 1); member > 0; --member)
			lines.push_back(MakeUpMember(random));
		lines.push_back({ "GROUP_END" });
	}
	return lines;
}

TEST(RandomStories, GoOnByThemselves)
{
	const auto stories = static_cast<unsigned>(Setting("DRAVIX_STORIES", 20));
	Player player({ .account = Account::Seasoned() });
	for (unsigned seed = 1; seed <= stories; ++seed)
	{
		// The story's number is its seed, so a story that fails can be made again exactly.
		Random random(seed);
		const std::vector<Line> lines = MakeUpStory(random);
		// The whole script goes into the message of the wait, so a story that gets stuck is
		// reported line by line.
		std::string told = "story " + std::to_string(seed) + " to end:";
		for (const Line& line : lines)
			told += "\n" + line.start + " time=" + std::to_string(line.time) + " next=" + std::to_string(line.next);
		const auto script = std::make_shared<VisualNovelInfo>(Packed(lines), ScriptContext());
		player.Open<UIStoryPopup>([script](UIStoryPopup& popup) { popup.SetStoryData(script); });
		player.Tap("kAutoToggle");
		// After the auto toggle nothing more is tapped: the popup must close by itself, whatever
		// the group members did side by side.
		player.WaitUntil([&] { return player.Screen<UIStoryPopup>() == nullptr; }, told);
		player.Settle();
	}
}
