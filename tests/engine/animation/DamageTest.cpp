/*
 * Damages three sound texts at random, thousands of times, and reads the result as clips, a
 * controller or a timeline. A damaged text may still be read, but if it is refused, the error must
 * be a runtime_error whose message begins with the line. Timelines that are read are also shown at
 * several moments, since a text may pass the reader and cause trouble only in use.
 */
#include "engine/animation/ClipFile.h"
#include "engine/animation/Controller.h"
#include "engine/animation/TimelinePlayer.h"

#include <gtest/gtest.h>

#include <functional>
#include <random>

/// Whatever happened to a text, reading it gives something that plays, or an error with its line.
TEST(AnimationTexts, DamageNeverHurts)
{
	const std::vector<ClipPtr> clips =
		ReadClips("<clip name='Idle'><track property='scale' keys='0: 1, 1: 2 EaseOutBack'/></clip>");
	struct Case
	{
		const char* text;
		std::function<void(const std::string&)> use;
	};
	const Case cases[] = {
		{ "<clips><clip name='A' loop='true'><track target='B' property='rotation' keys='0: 1 2 3 EaseInBounce, 1: 4 5 6, 2: 7 8 "
		  "9' relative='true'/>"
		  "<event time='1' call='Go(1)'/></clip></clips>",
			[](const std::string& text) { ReadClips(text); } },
		{ "<controller><layer name='A' start='Idle' weight='0.5'><state name='Idle' next='Idle' fade='0.1'/><trigger name='T' "
		  "to='Idle'/></layer></controller>",
			[&](const std::string& text) { ReadController(text, clips); } },
		{ "<timeline length='2'><group name='G' muted='false'><activation name='A' target='B'><clip start='0.5' length='1' "
		  "fadeIn='0.2'/>"
		  "<clip start='1' length='1' speed='2'/></activation></group></timeline>",
			[](const std::string& text) {
				// A new world for each text, so that no round meets what an earlier one left
				// behind.
				World world;
				Object& scene = world.Create("Scene");
				scene.AddChild("B");
				TimelinePlayer& player = scene.Add<TimelinePlayer>();
				player.SetTimeline(ReadTimeline(text));
				// Goes up to 2.5, beyond the sound text's length of 2, to ask also for moments
				// after the end.
				for (float time = 0; time < 3; time += 0.5f)
				{
					player.SetTime(time);
					player.Show();
				}
			} },
	};
	// A fixed seed gives the same damage in each run, so a failure can be repeated.
	std::mt19937 random(3);
	for (const Case& c : cases)
		for (int round = 0; round < 3000; ++round)
		{
			std::string text = c.text;
			// One to three characters are overwritten, so the length stays the same. The 25
			// characters include a zero byte in the middle, but not the one that ends the literal.
			for (int hits = 1 + round % 3; hits > 0; --hits)
				text[random() % text.size()] = "0123456789.-eE<>/='\" \0naf"[random() % 25];
			// Only runtime_error is caught: any other exception leaves the test and makes it fail.
			try
			{
				c.use(text);
			}
			catch (const std::runtime_error& error)
			{
				EXPECT_TRUE(std::string(error.what()).starts_with("line ")) << error.what();
			}
		}
}
