/*
 * Checks the small helpers that turn numbers, table cells, paths, directions and bytes into other
 * forms, and the State that views switch through. Most cases sit at an edge: zero, an empty part,
 * a value too large, a divisor close to nothing. Codecs are checked by going there and back. State
 * is checked as a sequence, where each call depends on the ones before it.
 */
#include "engine/core/Codecs.h"
#include "engine/core/Random.h"
#include "game/base/ByteReader.h"
#include "game/base/FLocalizeString.h"
#include "game/base/Formats.h"
#include "game/base/Scrambler.h"
#include "game/base/State.h"
#include "game/base/Utility.h"

#include <gtest/gtest.h>

TEST(Formats, AmountsAndPercentages)
{
	const std::pair<std::string, const char*> cases[] = {
		{ ToCount(999), "999" },
		{ ToCount(1000), "1,000" },
		{ ToCount(1234567, true), "+1,234,567" },
		{ ToCount(-1000, true), "-1,000" },
		{ ToCount(0, true), "0" },
		{ ToCount(int64_t(3'000'000'000)), "3,000,000,000" },
		{ ToDollar(12345), "123.45" },
		{ ToDollar(150), "1.5" },
		{ ToDollar(200), "2" },
		{ ToDollar(1), "0.01" },
		{ ToDollar(0), "0" },
		{ ToPercent(12.34f), "12.3%" },
		{ ToPercent(12.34f, true), "+12.3%" },
		{ ToPercent(0.0f, true), "0.0%" },
		{ ToPercent(-5.0f, true), "-5.0%" },
		{ ToPercent(50.0), "50.0%" },
		{ ToPercent2(12.25f), "12.25%" },
		{ ToPercent2(12.5f, true), "+12.5%" },
		{ ToPercent2(5.0f), "5.0%" },
		{ ToPercent4(0.125f), "0.125%" },
		{ ToPercent4(3.0f), "3.0%" },
	};
	for (const auto& [text, expected] : cases)
		EXPECT_EQ(text, expected);
	// The formats are not told a language; they follow this object. The cases above were formatted
	// before it was made.
	FLocalizeString spanish;
	spanish.SetLanguage(eLANGUAGE::ESP);
	EXPECT_EQ(ToPercent0(7.5f, true), "+7.5 %");
	EXPECT_EQ(ToCount(12488), "12\u00a0488") << "12,488 would be twelve and a half";
}

TEST(Utility, Cells)
{
	EXPECT_EQ(SafeParse("1.5"), 1.5f);
	EXPECT_EQ(SafeParse("abc"), 0.0f);
	int number = 5;
	// "7.0" is whole and accepted, "7.5" is not, and 3e9 lies above 2,147,483,647, the largest
	// int.
	EXPECT_TRUE(SafeTryIntParse("7.0", number));
	EXPECT_EQ(number, 7);
	EXPECT_FALSE(SafeTryIntParse("7.5", number));
	EXPECT_FALSE(SafeTryIntParse("3e9", number)) << "too large";
	// Spaces around a number are ignored and a blank cell gives no numbers, but an empty part
	// between two slashes throws.
	EXPECT_EQ(SplitTable("1/ 2 /30"), (std::vector<int>{ 1, 2, 30 }));
	EXPECT_TRUE(SplitTable("   ").empty());
	EXPECT_THROW(SplitTable("1//2"), NumberError);
}

TEST(Utility, NamesAndPaths)
{
	EXPECT_EQ(GetNameFromPath("a/b/c"), "c");
	EXPECT_EQ(GetNameFromPath("c"), "c");
	// Gives the first folder of the path, not the whole way "a/b".
	EXPECT_EQ(GetFolderFromPath("a/b/c"), "a");
	// Both functions cut at the last separator: this one returns what stands before it,
	// GetStringLastIndexOf what follows. Without a separator the text stays whole.
	EXPECT_EQ(GetStringFirstIndexOf("a-b-c", '-'), "a-b");
	EXPECT_EQ(GetStringFirstIndexOf("Common", '-'), "Common");
	EXPECT_EQ(GetStringLastIndexOf("a-b-c", '-'), "c");
	std::string file = "icon.png";
	DeleteExt(file);
	// The second call finds no extension and leaves the name alone.
	DeleteExt(file);
	EXPECT_EQ(file, "icon");
	// The accent is a character of its own but counts together with its letter, so this text has a
	// length of 2.
	EXPECT_TRUE(IsStringLengthCheck("e\u0301x", 2));
}

TEST(Utility, NumbersAndDirections)
{
	// A divisor this close to 0 counts as 0 and gives 0, not ten million.
	EXPECT_EQ(Division(5, 0.0000005f), 0);
	// The whole comes first: 50 of 200 is 25 percent. A whole of 0 gives 0 instead of a division
	// by zero.
	EXPECT_EQ(GetRatio(200, 50), 25);
	EXPECT_EQ(GetRatio(0, 50), 0);
	std::vector<int> list{ 7 };
	EXPECT_FALSE(AddUnique(list, 7));
	// The search starts from 0, so a list of negative values gives 0 and not -1.
	EXPECT_EQ(GetMaxIntValue(std::vector<int>{ -3, -1 }, [](int value) { return value; }), 0);
	Random random(1);
	for (int i = 0; i < 50; i++)
	{
		// The 10 sets steps of a tenth, so 0.5, 0.6 and so on up to 1.0 can come out.
		const float value = GetRandom(random, 0.5f, 1.0f, 10);
		EXPECT_TRUE(value >= 0.5f && value <= 1.0f && Approximately(value * 10, std::round(value * 10))) << value;
	}
	EXPECT_EQ(EulerAngleToSignedAngle(270), -90);
	EXPECT_EQ(Get3DDirFrom2DDir({ 0, 3 }), Vec3(0, 0, 1));
	// The points differ only in height, so no direction is left, and the zero vector must not be
	// normalised.
	EXPECT_EQ(GetDirWithoutY({ 0, 9, 0 }, { 0, 1, 0 }), Vec3(0));
	EXPECT_EQ(GetDistanceWithoutY({ 3, 9, 0 }, { 0, 0, 4 }), 5);
	// Halfway, the points weigh a quarter, a half and a quarter: x is 0.5 + 0.5 and y is 0.5 * 2,
	// so both are 1.
	EXPECT_EQ(Bezier({ 0, 0, 0 }, { 1, 2, 0 }, { 2, 0, 0 }, 0.5f), Vec3(1, 1, 0));
	EXPECT_EQ(AngleDir(kForward, kRight, kUp), 1);
	EXPECT_EQ(AngleDir(kForward, kForward, kUp), 0);
	EXPECT_TRUE(IsInJoystickArea({ 300, 300 }, { 1280, 720 }));
	EXPECT_FALSE(IsInJoystickArea({ 400, 100 }, { 1280, 720 }));
	EXPECT_FALSE(IsInJoystickArea({ 100, 400 }, { 1280, 720 }));
}

TEST(Utility, BytesThereAndBack)
{
	std::string bytes;
	AppendBytes(bytes, int16_t(-2));
	AppendBytes(bytes, 1.5f);
	AppendBytes(bytes, uint8_t(7));
	// ReadString expects the length as 16 bits ahead of the characters. Nothing in the bytes tells
	// the types, so reads have to follow the order of the writes.
	AppendBytes(bytes, uint16_t(2));
	bytes += "ok";
	ByteReader reader(bytes);
	EXPECT_EQ(reader.Read<int16_t>(), -2);
	EXPECT_EQ(reader.Read<float>(), 1.5f);
	EXPECT_TRUE(reader.Read<bool>());
	EXPECT_EQ(reader.ReadString(), "ok");
	// Everything has been read by now, and one byte more throws instead of returning rubbish.
	EXPECT_THROW(reader.Read<uint8_t>(), std::out_of_range);
	EXPECT_EQ(Gunzip(FromBase64(CompressString("long text"))), "long text");
}

TEST(Scrambler, TwiceIsTheOriginal)
{
	std::string bytes(2000, '\0');
	for (size_t i = 0; i < bytes.size(); i++)
		bytes[i] = static_cast<char>(i * 7);
	for (const size_t size : { 0, 1, 7, 300, 2000 })
	{
		const std::string part = bytes.substr(0, size);
		EXPECT_EQ(ScrambleBundle(ScrambleBundle(part)), part);
		// One pass leaves texts of 0 and 1 byte as they are and has to change the longer ones.
		EXPECT_EQ(ScrambleBundle(part) == part, size < 2) << size;
	}
}

TEST(State, ARefusalKeepsTheOldOne)
{
	enum class eView
	{
		List,
		Detail
	};
	State state;
	EXPECT_THROW(state.Current(), std::out_of_range);
	// The first value bound becomes the current one without a ChangeState.
	state.Bind(eView::List);
	state.Bind(eView::Detail, [](bool parameter) { return parameter; });
	// Binding again without a function must not remove the one above, or the false in the next
	// line would be accepted.
	state.Bind(eView::Detail);
	state.ChangeState(eView::Detail, false);
	EXPECT_EQ(state.Current(), State::IdOf(eView::List));
	state.ChangeState(eView::Detail, true);
	EXPECT_EQ(state.Current(), State::IdOf(eView::Detail));
	state.ChangeState(1, true); // a value of another kind
	EXPECT_EQ(state.Current(), State::IdOf(eView::Detail));
}
