/*
 * Feeds hand-written scripts to the story reader and checks the commands it builds from them:
 * their nesting, numbers, asset paths, language and glossary terms. The tests first pack their
 * records into the form that VisualNovelInfo takes, and some spoil the text or the bytes on the
 * way. A script is either read as a whole or refused with std::runtime_error.
 */
#include "engine/core/Codecs.h"
#include "engine/core/Random.h"
#include "tests/support/game/Scripts.h"

#include <gtest/gtest.h>

TEST(StoryScript, AGroupEndClosesEveryOpenGroupAndMembersNameNoAssets)
{
	const VisualNovelInfo script(
		Packed({ { "GROUP_START" }, { "BG_LOAD||CHANGE|Inside" }, { "GROUP_START" }, { "DELAY" }, { "GROUP_END" },
			{ "CHAR_TALK_S" }, { "CHAR_LOAD||a|Model" }, { "CHAR_LOAD||b|Model" }, { "BG_LOAD||CHANGE|Sky||||Moon" } }),
		{});
	// Nine records leave four entries. The single GROUP_END closes both groups, so record 1 holds
	// the picture and the inner group, and CHAR_TALK_S adds no entry. Records 7, 8 and 9 follow.
	ASSERT_EQ(script.Data.size(), 4u);
	const auto& outer = dynamic_cast<const VN_Group&>(*script.Data[0]);
	ASSERT_EQ(outer.GroupContentsList.size(), 2u);
	EXPECT_EQ(dynamic_cast<const VN_Group&>(*outer.GroupContentsList[1]).GroupContentsList.size(), 1u);
	EXPECT_EQ(script.Data[1]->Num, 7);
	// The picture inside the group is not listed, the model that two members share is listed once,
	// and the sprite name Moon appears only in FullPath.
	EXPECT_EQ(script.GetAllAdressablePath(), (std::vector<std::string>{ "Model.prefab", "Sky.png" }));
	EXPECT_EQ(dynamic_cast<const VN_BG_Load&>(*script.Data[3]).FullPath(), "Sky.png[Moon]");
}

TEST(StoryScript, ATalkTakesItsLanguageAndItsTerms)
{
	const std::vector<TermParam> glossary = { { 3, "First" }, { 3, "Second" } };
	const VisualNovelInfo script(PackScript("5|CHAR_TALK|n0|n1|n2|n3|n4|Ñu|t0|t1|t2|t3|t4|¡Olé!|Face|voice.ogg|0.5|2|3,999|"),
		{ eLANGUAGE::ESP, &glossary });
	const auto& talk = dynamic_cast<const VN_Talk&>(*script.Data.at(0));
	EXPECT_EQ(talk.Name + talk.Desc + talk.Voice, "Ñu¡Olé!voice.ogg");
	ASSERT_EQ(talk.TermIdx.size(), 2u);
	// Term 3 is in the glossary twice and the first entry wins. Term 999 is not in it, yet keeps
	// its place with an empty title.
	EXPECT_EQ(talk.TermIdx[0].Title, "First");
	EXPECT_EQ(talk.TermIdx[1].Title, "");
	EXPECT_TRUE(talk.TremLog.empty());
}

TEST(StoryScript, DamageIsAnError)
{
	const std::pair<const char*, std::string> cases[] = {
		{ "not packed", "1|SHOW|||||||||1||" },
		{ "a separator at the end", PackScript("1|SHOW|||||||||1||" + std::string(kRecordSeparator)) },
		{ "too few columns", PackScript("1|SHOW|||") },
		{ "no number", PackScript("|SHOW|||||||||1||") },
		{ "an unknown command", Packed({ { "show" } }) },
		{ "fewer branches than options", Packed({ { "SEL_TALK|2|5|6,7|9" } }) },
		{ "music with one volume", Packed({ { "BGM_PLAY|1||a.ogg|0.5" } }) },
		{ "groups without end", Packed(std::vector<Line>(5000, { "GROUP_START" })) },
	};
	for (const auto& [name, bytes] : cases)
	{
		EXPECT_THROW(VisualNovelInfo(bytes, {}), std::runtime_error) << name;
	}
}

TEST(StoryScript, TheReaderSurvivesAnyDamage)
{
	std::vector<Line> lines = { Talk("Hello") };
	for (const EnumEntry& type : MembersOf<eVN_ActionType>())
		if (type.name != "CHAR_TALK")
			lines.push_back(
				{ std::string(type.name) + "|1|1,2,3|1,2,3,4,5,6,7|" + (type.name == "SEL_TALK" ? "1" : "1,1") + "|1|1" });
	const std::string packed = Packed(lines);
	const std::string text = VisualNovelInfo::ConvertString(packed);
	ASSERT_NO_THROW(VisualNovelInfo(packed, {}));

	const std::string pieces[] = { "|", ",", "", "-", "99999999999", "nan", "\xFF", std::string(kRecordSeparator) };
	Random random(7);
	const auto below = [&](std::size_t count) { return static_cast<std::size_t>(random.Range(0, static_cast<int>(count))); };
	int readCount = 0;
	for (int round = 0; round < 1500; ++round)
	{
		// In turn the text, its UTF-32 bytes and the packed stream.
		std::string damaged = round % 3 == 0 ? text : round % 3 == 1 ? Inflate(packed) : packed;
		// Starting at 0, 1 or 2 gives three, two or one replacements. Each overwrites up to three
		// bytes with a piece, and the empty piece just deletes them. The fixed seed repeats the
		// same damage on every run.
		for (std::size_t i = below(3); i < 3; ++i)
			damaged.replace(below(damaged.size()), below(4), pieces[below(std::size(pieces))]);
		try
		{
			const VisualNovelInfo script(round % 3 == 0 ? PackScript(damaged) : round % 3 == 1 ? Deflate(damaged) : damaged, {});
			script.GetAllAdressablePath();
			++readCount;
		}
		catch (const std::runtime_error&)
		{
		}
	}
	// Without a script that is still readable, the loop would have tested nothing but the
	// refusals.
	EXPECT_GT(readCount, 0);
}
