/*
 * Pins down the bytes that MessageBuffer writes and what its reads do when bytes are missing or
 * wrong. Writes append and reads move a position through the same buffer, so a test can write and
 * read back at once. A read that runs short returns false and clears its target, while a text
 * length out of range throws MessageError.
 */
#include "engine/rmi/MessageBuffer.h"

#include <gtest/gtest.h>

#include <vector>

using Bytes = std::vector<uint8_t>;

static Bytes BytesOf(const MessageBuffer& buffer) { return Bytes(buffer.Bytes().begin(), buffer.Bytes().end()); }

TEST(MessageBuffer, CompactNumbersThereAndBack)
{
	struct Case
	{
		int64_t value;
		Bytes bytes;
	};
	// Seven bits go in each byte, lowest first, with 0x80 when more follow; the last byte has six
	// bits and 0x40 as the sign. So 64 needs two bytes, 0xC0 and 0x00. Negative numbers are stored
	// inverted: -65 becomes 64 and gives 0xC0, 0x40.
	const Case cases[] = {
		{ 0, { 0x00 } },
		{ 5, { 0x05 } },
		{ 63, { 0x3F } },
		{ 64, { 0xC0, 0x00 } },
		{ 127, { 0xFF, 0x00 } },
		{ 128, { 0x80, 0x01 } },
		{ 200, { 0xC8, 0x01 } },
		{ 1'048'576, { 0x80, 0x80, 0xC0, 0x00 } },
		{ -1, { 0x40 } },
		{ -64, { 0x7F } },
		{ -65, { 0xC0, 0x40 } },
		{ INT64_MAX, { 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0x00 } },
		{ INT64_MIN, { 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0x40 } },
	};
	for (const Case& c : cases)
	{
		MessageBuffer buffer;
		buffer.WriteCompact(c.value);
		EXPECT_EQ(BytesOf(buffer), c.bytes) << c.value;
		int64_t read = 1;
		EXPECT_TRUE(buffer.ReadCompact(read)) << c.value;
		EXPECT_EQ(read, c.value);
		EXPECT_EQ(buffer.Remaining(), 0u);
	}
}

TEST(MessageBuffer, BrokenCompactNumbersLeaveThePosition)
{
	// Nothing to read, a number that breaks off, and one longer than 64 bits can need.
	for (const Bytes& bytes : { Bytes{}, Bytes{ 0x80 }, Bytes(12, 0xFF) })
	{
		MessageBuffer buffer(bytes);
		int64_t read = 1;
		EXPECT_FALSE(buffer.ReadCompact(read));
		EXPECT_EQ(read, 0);
		EXPECT_EQ(buffer.Position(), 0u);
	}
}

TEST(MessageBuffer, TextsThereAndBack)
{
	MessageBuffer buffer;
	buffer.WriteText("abc");
	// The length counts bytes, not letters: three letters of two bytes, low byte first, give 6.
	EXPECT_EQ(BytesOf(buffer), (Bytes{ 0x06, 0x61, 0, 0x62, 0, 0x63, 0 }));
	for (const std::string text :
		{ "", "plain", "학원 学園 é", "a smile: \xF0\x9F\x98\x80", "exactly thirty-two letters long.." })
	{
		buffer.Clear();
		buffer.WriteText(text);
		std::string read = "old";
		EXPECT_TRUE(buffer.ReadText(read));
		EXPECT_EQ(read, text);
	}
}

TEST(MessageBuffer, TextsThatLackBytesOrAreTooLong)
{
	MessageBuffer cut(Bytes{ 0x06, 0x61, 0 });
	std::string text = "old";
	EXPECT_FALSE(cut.ReadText(text));
	EXPECT_EQ(text, "");
	EXPECT_EQ(cut.Position(), 1u); // behind the length

	for (const int64_t size : { int64_t(-2), MessageBuffer::kLongestText + 2, INT64_MAX })
	{
		MessageBuffer wrong;
		wrong.WriteCompact(size);
		EXPECT_THROW(wrong.ReadText(text), MessageError) << size;
	}
	MessageBuffer out;
	EXPECT_THROW(out.WriteText(std::string(MessageBuffer::kLongestText + 1, 'a')), MessageError);
}

TEST(MessageBuffer, MissingNumbersReadAsZero)
{
	MessageBuffer buffer(Bytes{ 2, 7 });
	uint32_t number = 9;
	// The failed four-byte read must not use up the 2, which then reads as true.
	EXPECT_FALSE(buffer.Read(number));
	EXPECT_EQ(number, 0u);
	bool flag = false;
	EXPECT_TRUE(buffer.Read(flag));
	EXPECT_TRUE(flag);
	EXPECT_EQ(buffer.Remaining(), 1u);
}
