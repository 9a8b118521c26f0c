/*
 * Checks that records survive the way to bytes and JSON and back, that damaged input fails within
 * bounds, and that helper methods unpack numbers as expected. A visitor fills the record types
 * listed at run time with seeded random values, and comparing written bytes shows whether two
 * records agree without knowing their type. Other tests pin exact bytes and sizes, so a change of
 * field order or width shows up here.
 */
#include "engine/rmi/MessageBuffer.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/AnyRecord.h"
#include "game/protocol/PktMsgType.h"
#include "game/protocol/RecordJson.h"

#include <gtest/gtest.h>

#include <random>

using Bytes = std::vector<uint8_t>;

/// Fills every field with something else, so that two fields in the wrong order are noticed.
class Filler : public FieldVisitor
{
public:
	explicit Filler(uint32_t seed) : _random(seed) {}

	void Number(std::string_view, NumberField value) override
	{
		// Four-byte fields with named values stay within 0 to 255. The others are given 64 random
		// bits, whatever their size.
		value.Set(static_cast<int64_t>(value.Names() && value.Size() == 4 ? _random() & 0xFF : _random()));
	}
	void Text(std::string_view, std::string& value) override
	{
		// Half of the texts are not ASCII, so the conversion between the string and its two-byte
		// wire characters is tried as well.
		value = _random() % 2 ? "text " + std::to_string(_random() % 1000) : "학원";
	}
	void BeginRecord(std::string_view) override { ++_depth; }
	void EndRecord() override { --_depth; }
	size_t BeginList(std::string_view, size_t size, bool fixed) override
	{
		// A fixed list keeps its size. Others get 0 to 3 entries, or at most 1 once more than
		// three records are open, which keeps nested lists from multiplying.
		return fixed ? size : _random() % (_depth > 3 ? 2 : 4);
	}
	void EndList() override {}

private:
	// Seeded by the caller, so a failing type and seed give the same record again.
	std::mt19937_64 _random;
	int _depth = 0;
};

// Takes both concrete records and AnyRecord, which lets the tests compare bytes where the type is
// known only at run time.
template <Record T>
static Bytes Written(const T& record)
{
	MessageBuffer buffer;
	record.Write(buffer);
	return Bytes(buffer.Bytes().begin(), buffer.Bytes().end());
}

TEST(Records, AllOfThemGoThereAndBack)
{
	// Notices a type that drops out of the list, which the loop alone would pass over in silence.
	EXPECT_EQ(AllRecordTypes().size(), 324u);
	for (const RecordType* type : AllRecordTypes())
		for (uint32_t seed = 0; seed < 5; ++seed)
		{
			AnyRecord sent(*type);
			Filler filler(seed);
			sent.Visit(filler);
			const Bytes bytes = Written(sent);

			MessageBuffer buffer(bytes);
			AnyRecord received(*type);
			EXPECT_TRUE(received.Read(buffer)) << type->name;
			// Leftover bytes would mean that reading and writing disagree about the layout, even
			// if Read succeeded.
			EXPECT_EQ(buffer.Remaining(), 0u) << type->name;
			EXPECT_EQ(Written(received), bytes) << type->name;
			EXPECT_EQ(ToJson(received), ToJson(sent)) << type->name;

			// The JSON must carry enough to rebuild the same bytes in a fresh record.
			AnyRecord fromJson(*type);
			FromJson(ToJson(sent, true), fromJson);
			EXPECT_EQ(Written(fromJson), bytes) << type->name;
		}
}

// What a stranger sends must never do more than fail, nor take more memory than its own size allows.
TEST(Records, ArbitraryBytesAreSafe)
{
	std::mt19937_64 random(1);
	for (const RecordType* type : AllRecordTypes())
		for (int round = 0; round < 60; ++round)
		{
			Bytes bytes(random() % 300);
			// Rounds take turns: any bytes, then bytes from 0 to 3, which make small counts, then
			// 0xFF throughout, which makes the largest ones. With 60 rounds each kind gets 20.
			for (uint8_t& byte : bytes)
				byte = static_cast<uint8_t>(round % 3 == 0 ? random() : round % 3 == 1 ? random() % 4 : 0xFF);
			MessageBuffer buffer(bytes);
			AnyRecord record(*type);
			try
			{
				// The result does not matter, and a MessageError is accepted. Whatever a failed
				// Read left in the record must still be writable.
				record.Read(buffer);
				Written(record);
			}
			catch (const MessageError&)
			{
			}
		}
}

TEST(Records, AMessageCutShortKeepsWhatCame)
{
	const PktMsgMail sent{ .infos_ = { { .mailUID_ = 1 }, { .mailUID_ = 2 }, { .mailUID_ = 3 } },
		.totalCnt_ = { .vals_ = { 3 } } };
	Bytes bytes = Written(sent);
	// Two bytes stand before the entries and four behind them. The three entries differ only in
	// the value of one number, so they are equally long.
	const size_t piece = (bytes.size() - 2 - 4) / 3;
	// Leaves two whole entries and 5 bytes of the third, which must not appear in the list.
	bytes.resize(2 + piece * 2 + 5);

	MessageBuffer buffer(bytes);
	PktMsgMail received;
	EXPECT_FALSE(received.Read(buffer));
	ASSERT_EQ(received.infos_.size(), 2u);
	EXPECT_EQ(received.infos_[1].mailUID_, 2u);
	EXPECT_TRUE(received.totalCnt_.vals_.empty());

	MessageBuffer nothing;
	PktMsgTIDList list;
	EXPECT_TRUE(list.Read(nothing)); // a missing count is an empty list
	PktMsgUIDValPacks::Piece pack;
	EXPECT_FALSE(pack.Read(nothing)); // here the field behind the list notices the end
}

TEST(Records, WireForms)
{
	// The number takes four bytes, low byte first, and the type one byte, where NONE is 0xFF.
	EXPECT_EQ(Written(PktMsgGoods::Piece{ .val_ = 1, .type_ = eGOODSTYPE::NONE }), (Bytes{ 1, 0, 0, 0, 0xFF }));
	EXPECT_EQ(
		Written(PktMsgUserServerMoveAck{ .err_ = eZAVErr::COM_ERR_NOT_FIND_USER }), (Bytes{ 0x46, 0x0D, 3, 0, 0, 0, 0, 0 }));
	// The 4 counts bytes, not characters: each of the two takes two bytes, and no terminator
	// follows.
	EXPECT_EQ(Written(PktMsgStr{ "ab" }), (Bytes{ 4, 0x61, 0, 0x62, 0 }));
	EXPECT_EQ(Written(PktMsgGoodsAll{}).size(), 20u);
	EXPECT_EQ(Written(PktMsgProductPack{}).size(), 10u);
	EXPECT_EQ(PktMsgUnit::Piece::kLeastSize, 32u);
	EXPECT_EQ(PktMsgArtifact::Piece::kLeastSize, 38u);
	EXPECT_EQ(PktMsgUnitStat::Status::kLeastSize, 20u);
	EXPECT_EQ(PktMsgRogueliteProgression::kLeastSize, 14u);
	EXPECT_EQ(PktMsgStageClear::Piece::kLeastSize, 5u);
}

TEST(Records, Json)
{
	PktMsgProductOne product{ .idx_ = 7, .val_ = 5, .tp_ = eREWARDTYPE::UNIT };
	EXPECT_EQ(ToJson(product), R"({"idx_":7,"val_":5,"tp_":"UNIT"})");
	// An enum is written by name but may be read as a number, here 3 for ITEM. idx_ is not in the
	// text and keeps its 7.
	FromJson(R"({"tp_": 3, "val_": 9})", product);
	EXPECT_EQ(product, (PktMsgProductOne{ .idx_ = 7, .val_ = 9, .tp_ = eREWARDTYPE::ITEM }));

	PktMsgMail mail;
	EXPECT_THROW(FromJson(R"({"infos_": 3})", mail), RecordJsonError);
	try
	{
		// The empty first entry is valid. The error has to name the whole path to the second one.
		FromJson(R"({"infos_": [{}, {"prod_": {"idx_": "seven"}}]})", mail);
		FAIL();
	}
	catch (const RecordJsonError& error)
	{
		EXPECT_STREQ(error.what(), R"(infos_[1].prod_.idx_ must be a whole number, not "seven".)");
	}
}

TEST(RecordHelpers, Times)
{
	EXPECT_EQ(PktMsgTime{ 20241231235959123 }.GetTime(), DateTime(2024, 12, 31, 23, 59, 59, 123));
	// A day past the end of its month falls back to the last day, so 31 April becomes 30 April,
	// and the time of day is kept.
	EXPECT_EQ(PktMsgTime{ 20240431000000000 }.GetTime(), DateTime(2024, 4, 30));
	EXPECT_EQ(PktMsgTime{ 20230229120000000 }.GetTime(), DateTime(2023, 2, 28, 12));
	EXPECT_FALSE(PktMsgTime{}.GetTime().IsSet());
	EXPECT_EQ(PktMsgTime{}.GetStr(false), "TM:0");
	// Month 13, day 0 and hour 24 are refused instead of adjusted.
	const uint64_t impossible[] = { 20241301000000000, 20240100000000000, 20240101240000000, 1, UINT64_MAX };
	for (const uint64_t time : impossible)
		EXPECT_THROW(PktMsgTime{ time }.GetTime(), std::out_of_range) << time;
}

TEST(RecordHelpers, PackedNumbers)
{
	// One byte per skill, lowest first: 1, 2, 3, 4. The fifth byte holds 9, yet index 4 gives 0
	// because it is out of range.
	const PktMsgUnit::Piece unit{ .sklLVs_ = 0x0904030201 };
	EXPECT_EQ(unit.GetSkillLv(0), 1);
	EXPECT_EQ(unit.GetSkillLv(3), 4);
	EXPECT_EQ(unit.GetSkillLv(4), 0);

	// The levels run on from the first number into the second: ATK is the third byte of statLv1_,
	// ACC the lowest of statLv2_ and SPD_RATE its sixth, 0x10.
	const PktMsgEffect::AttrStat stat{ .statLv1_ = 0x0807060504030201, .statLv2_ = 0x100F0E0D0C0B };
	EXPECT_EQ(stat.GetStatLv(eArtifactsOptType::ATK), 3);
	EXPECT_EQ(stat.GetStatLv(eArtifactsOptType::ACC), 11);
	EXPECT_EQ(stat.GetStatLv(eArtifactsOptType::SPD_RATE), 16);
	EXPECT_EQ(stat.GetStatLv(eArtifactsOptType::_MAX_), 0);
	// Eight bytes fill the number, so index 8 must give 0 and not shift by 64 bits, which C++
	// leaves undefined.
	EXPECT_EQ((PktMsgEffect::DispoStat{ .statLv_ = UINT64_MAX }.GetStatLv(8)), 0);

	EXPECT_EQ((PktMsgArtifact::Piece{ .worth_ = 0x35 }.GetGrade()), 3);
	EXPECT_EQ((PktMsgArtifact::Piece{ .worth_ = 0x35 }.GetRarity()), 5);
	EXPECT_EQ((PktMsgProductOne{ .val_ = 0x53 }.GetGrade()), 5);
	EXPECT_EQ((PktMsgExpLv{ .exp_ = 345, .lv_ = 12 }.GetExpLvStr()), "[Lv:12,Exp:345]");
	EXPECT_EQ((PktMsgComSch::Club::Dtmt{ .lvs2_ = 0x50000 }.GetDtmtTotalLvs(5)), 5);
	EXPECT_EQ((PktMsgAchieve::Pass::Piece{ .rwds_ = 0x305 }.GetRwdPremiumLv()), 3);
	EXPECT_FALSE((PktMsgAchieve::Group::Piece{ .rwd_ = UINT32_MAX }.IsOnRwd(20)));

	// Four 16-bit parts, lowest first: 3, 2, 40 and 7. In mark_ the upper half of 0x20001 is 2.
	const PktMsgUser user{ .lgnRwdInfo_ = 3 + (2ull << 16) + (40ull << 32) + (7ull << 48), .mark_ = 0x20001 };
	EXPECT_EQ(user.GetLgnRwdID(), 3);
	EXPECT_EQ(user.GetLgnRwdStep(), 2);
	EXPECT_EQ(user.GetTotalLgnCnt(), 40);
	EXPECT_EQ(user.GetConLgnCnt(), 7);
	EXPECT_EQ(user.GetMark2(), 2);

	// 0x05 sets bits 0 and 2, and 0x80 in the second byte sets bit 15. Indexes outside the bytes
	// read as off, and setting bit 16 does not make the list grow.
	PktMsgBitStm bits{ .bits_ = { 0x05, 0x80 } };
	EXPECT_TRUE(bits.IsOnBit(0) && bits.IsOnBit(2) && bits.IsOnBit(15));
	EXPECT_FALSE(bits.IsOnBit(1) || bits.IsOnBit(16) || bits.IsOnBit(-1));
	bits.DoOnBit(16);
	EXPECT_EQ(bits.bits_, (Bytes{ 0x05, 0x80 }));
	const PktMsgFlag128 flags{ .bits_ = { 1, 1ull << 63 } };
	EXPECT_TRUE(flags.IsOnBit(0) && flags.IsOnBit(127));
	EXPECT_FALSE(flags.IsOnBit(64) || flags.IsOnBit(128));

	static_assert(PktMsgType::DoOffBitIdx_Func(~0ull, 40) == ~(1ull << 40));
	static_assert(PktMsgType::_IsOnBit(0, 0) && PktMsgType::_GetBitArea(0xF0, 4) == 0x0F);
}
