/*
 * Feeds small stories to CompileStories and compares the faults it reports, or the script it
 * packs, with what is expected. The tests go through FaultsOf, which puts a fixed beginning before
 * the lines of a case and supplies a tiny world of known files, one glossary group and two marks.
 * The last test also calls the compiler itself, since it needs the packed text.
 */
#include "tools/packer/StoryCompiler.h"

#include "engine/core/Text.h"
#include "game/story/VisualNovelInfo.h"

#include <gtest/gtest.h>

static const std::string kTexts = "\tko a\n\tja a\n\ten a\n\tzh a\n\ttw a\n\tes a\n";

/// The lines begin at line 3 of their file.
static std::string FaultsOf(const std::string& lines)
{
	const StoryWorld world{ [](const std::string& address) { return address.starts_with("Known"); },
		[](int group) { return group == 1; },
		[](const std::string&) {
			return std::vector<std::string>{ "em_sweat", "em_anger" };
		} };
	Faults faults;
	CompileStories({ { "Story/Company.story", "FACE Smile \"FaceSmile 100\"\nSPEAKER kai Known\n" + kTexts },
					   { "Story/Test.story", "SHOW\nCHAR_LOAD kai Known\n" + lines } },
		world, faults);
	return faults.ToText();
}

TEST(StoryCompiler, ASoundScriptHasNoFaults)
{
	EXPECT_EQ(FaultsOf("# A note.\r\nCHAR_TALK kai Smile VN01 terms=1\r\n" + kTexts + "SEL_TALK a,b\nBRANCH b\n" + kTexts +
				  "BRANCH a\n" + kTexts + "DELAY 1\nJOIN\nCLOSE\n"),
		"");
}

TEST(StoryCompiler, FaultsNameFileLineAndCure)
{
	const std::pair<std::string, const char*> cases[] = {
		{ "CHAR_FADD kai", "Unknown command 'CHAR_FADD'. Did you mean 'CHAR_FADE'?" },
		{ "MOVE_TO kia 1", "Unknown figure 'kia'. Load it first with CHAR_LOAD." },
		{ "CHAR_LOAD toru Lost", "Unknown model: there is no file 'Lost.prefab'." },
		{ "BG_LOAD CHANGE Lost", "Unknown picture: there is no file 'Lost.png'." },
		{ "SE_PLAY Lost.ogg", "Unknown sound: there is no file 'Lost.ogg'." },
		{ "SEL_TALK a,b\nBRANCH a\n" + kTexts + "JOIN", "Unknown branch 'b'. Write BRANCH b." },
		{ "SEL_TALK a\nBRANCH a\n" + kTexts, "This choice never ends. Write JOIN" },
		{ "CHAR_TALK kai\n\ten Hello", "The text in 'es' is missing." },
		{ "CHAR_TALK kai terms=2\n" + kTexts, "The glossary has no term 2." },
		{ "CHAR_TALK kai Smil\n" + kTexts, "Unknown face 'Smil'. Did you mean 'Smile'?" },
		{ "MOVE_TO kai", "MOVE_TO needs 'x'." },
		{ "MOVE_TO kai left", "'x' takes numbers" },
		{ "DELAY 1 nxt=TOUCH", "DELAY has no 'nxt'. Did you mean 'next'?" },
		{ "CHAR_EMOTION kai a|b", "'|' and" },
		{ "GROUP_START", "This group never ends." },
		{ "GROUP_START next=TOUCH\nGROUP_END", "A group waits for its members alone" },
		{ "CHAR_EMOTION kai em_sweet", "Unknown mark 'em_sweet'. Did you mean 'em_sweat'?" },
	};
	for (const auto& [lines, cure] : cases)
	{
		const std::string faults = FaultsOf(lines);
		EXPECT_NE(faults.find(std::string("Story/Test.story:3: ") + cure), std::string::npos) << faults;
	}
}

TEST(StoryCompiler, ALineInAGroupCouldNotBeRead)
{
	EXPECT_EQ(FaultsOf("GROUP_START\nCHAR_TALK kai\n" + kTexts + "GROUP_END\n"),
		"Story/Test.story:4: A group does not wait until a line is read. Move this one behind GROUP_END.\n");
}

TEST(StoryCompiler, WhoWasLiftedInOneBranchStandsOnTheGroundInTheOther)
{
	const std::string branches = "SEL_TALK up,down\nBRANCH up\n" + kTexts + "CHAR_SET kai 0.6 how=HEIGHT\nCHAR_TALK kai Smile\n" +
		kTexts + "BRANCH down\n" + kTexts + "CHAR_TALK kai Smile\n" + kTexts + "JOIN\n";
	Faults faults;
	const auto packed = CompileStories({ { "Company.story", "FACE Smile \"FaceSmile 100\"\nSPEAKER kai\n" + kTexts },
										   { "A.story", "SHOW\nCHAR_LOAD kai Kai\n" + branches } },
		{}, faults);
	EXPECT_EQ(faults.ToText(), "");
	std::vector<std::string> heights;
	const std::string script = Replace(VisualNovelInfo::ConvertString(packed.at("A.txt")), kRecordSeparator, "\n");
	for (const std::string_view record : Split(script, '\n'))
		if (const auto cells = Split(record, '|'); cells.size() > 2 && cells[1] == "CHAR_SET")
			heights.emplace_back(cells[2]);
	// The story writes CHAR_SET once, so the compiler has to add the other two; the 0 puts kai on
	// the ground for the branch down.
	EXPECT_EQ(heights, (std::vector<std::string>{ "0.6", "0.6", "0" }));

	// A line after JOIN would find kai at 0.6 or at 0, depending on the choice.
	EXPECT_NE(FaultsOf(branches + "CHAR_TALK kai Smile\n" + kTexts).find("leave kai at different heights"), std::string::npos);
}
