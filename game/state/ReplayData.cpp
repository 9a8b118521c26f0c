/*
 * Turns a replay into JSON text or gzip bytes and back. An overload of Fields lists a record's
 * members by name, and both ReplayWriter and ReplayReader are passed to it as `use`, so one list
 * drives writing and reading, nested records included. ToBytes packs what ToJson gives. FromBytes
 * unpacks within a size limit and hands the text to FromJson, which checks the text, parses it,
 * checks the number of units and then sets their battle power from `info`. Input that fails a
 * check or does not parse gives null, not a half-filled replay.
 */
#include "game/state/ReplayData.h"

#include "engine/core/Codecs.h"
#include "engine/core/JsonLimits.h"
#include "game/rules/Words.h"
#include "game/state/DeckData.h"
#include "game/state/GameInfo.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <concepts>
#include <stdexcept>
#include <type_traits>

// The member-wise copy shares the battle steps by pointer, which is fine because they are const.
// Only the enemy's data is then replaced, by what CopyForBattle keeps of it.
std::shared_ptr<ReplayData> ReplayData::Clone() const
{
	auto copy = std::make_shared<ReplayData>(*this);
	copy->EnemyUnitInfo = EnemyUnitInfo.CopyForBattle();
	return copy;
}

// The fields of the stored form ---------------------------------------------------------------------------------------
//
// Players watch each other's replays with different versions of the game, so the names stay as they are. Each list serves
// both directions.

template <class T, class Plain>
concept Either = std::same_as<std::remove_const_t<T>, Plain>;

// Either admits the record const or not: the writer passes a const one, the reader one to fill.
// The order of the calls is the order in the written text; reading goes by name and does not
// depend on it.
static void Fields(auto& use, Either<QuestUnitActionData> auto& effect)
{
	use("Index", effect.Index);
	use("ExecuteIndex", effect.ExecuteIndex);
	use("ActionID", effect.ActionID);
	use("SenderID", effect.SenderID);
	use("ReceiverID", effect.ReceiverID);
	use("IsSender", effect.IsSender);
	use("CheckTimingType", effect.CheckTimingType);
	use("ActionType", effect.ActionType);
	use("BattleEndFlag", effect.BattleEndFlag);
	use("Value1", effect.Value1);
	use("Value2", effect.Value2);
	use("Value3", effect.Value3);
	use("Value4", effect.Value4);
}

static void Fields(auto& use, Either<ActionData> auto& group)
{
	use("GroupID", group.GroupID);
	use("CurActionUnitID", group.CurActionUnitID);
	use("MainTargetID", group.MainTargetID);
	use("BattleAction", group.BattleAction);
	use("QuestUnitActionList", group.QuestUnitActionList);
	use("bIsJoin", group.bIsJoin);
	use("JoinSenderID", group.JoinSenderID);
	use("IsUseRelationSkill", group.IsUseRelationSkill);
}

static void Fields(auto& use, Either<BattleActionData> auto& step) { use("ActionList", step.ActionList); }

static void Fields(auto& use, Either<ArenaUnitInfoData> auto& unit)
{
	use("UnitTableID", unit.UnitTableID);
	use("UnitUID", unit.UnitUID);
	use("Level", unit.Level);
	use("Grade", unit.Grade);
	use("Evol", unit.Evol);
	use("SkillLevelList", unit.SkillLevelList);
	use("Pos", unit.Pos);
	use("BattleStats", unit.BattleStats);
	use("EquipWeaponTID", unit.EquipWeaponTID);
	use("AddBOIDs", unit.AddBOIDs);
}

static void Fields(auto& use, Either<ArenaMatchUserInfoData> auto& user)
{
	use("UserUID", user.UserUID);
	use("UserLevel", user.UserLevel);
	use("UserNickName", user.UserNickName);
	use("UserSchoolName", user.UserSchoolName);
	use("UserSchoolTag", user.UserSchoolTag);
	use("UserMarkFrm", user.UserMarkFrm);
	use("UserMainUnitIcon", user.UserMainUnitIcon);
	use("UserArenaTierID", user.UserArenaTierID);
	use("UserArenaScore", user.UserArenaScore);
	use("EnemyInfoList", user.EnemyInfoList);
	use("MatchTeamPow", user.MatchTeamPow);
	use("bWinFlag", user.bWinFlag);
	use("bIsDummy", user.bIsDummy);
}

static void Fields(auto& use, Either<ReplayData> auto& replay)
{
	use("StageTableID", replay.StageTableID);
	use("AllyUnitInfo", replay.AllyUnitInfo);
	use("EnemyUnitInfo", replay.EnemyUnitInfo);
	use("ArenaBeforeTier", replay.ArenaBeforeTier);
	use("ArenaBeforeScore", replay.ArenaBeforeScore);
	use("ArenaAfterTier", replay.ArenaAfterTier);
	use("ArenaAfterScore", replay.ArenaAfterScore);
	use("IsWinFlag", replay.IsWinFlag);
	use("ClearTurn", replay.ClearTurn);
	use("ArenaTeamPower", replay.ArenaTeamPower);
	use("listBattleActionData", replay.listBattleActionData);
}

// Both directions -----------------------------------------------------------------------------------------------------

using Json = nlohmann::ordered_json;

// Tested before JsonList, because a std::string has begin() too and would otherwise be written as
// a list of characters.
template <class T>
concept JsonValue = std::is_arithmetic_v<T> || std::same_as<T, std::string>;
template <class T>
concept JsonList = !JsonValue<T> && requires(T & list)
{
	list.begin();
};

// What remains after values, lists and enumerations. A shared battle step counts as a record here,
// so the reader demands an object for it as well.
template <class T>
concept JsonRecord = !JsonValue<T> && !JsonList<T> && !std::is_enum_v<T>;

struct ReplayWriter
{
	// Starts as an object, so that a record without fields is written as {} and not as null.
	Json out = Json::object();

	void operator()(const char* name, const auto& value) { out[name] = Write(value); }

	template <class T>
	static Json Write(const T& value)
	{
		if constexpr (JsonValue<T>)
			return value;
		else if constexpr (std::is_enum_v<T>)
			return static_cast<int>(value);
		else if constexpr (JsonList<T>)
		{
			Json list = Json::array();
			for (const auto& item : value)
				list.push_back(Write(item));
			return list;
		}
		else
		{
			ReplayWriter record;
			Fields(record, value);
			// A member of a local is not moved by a plain return; without the move the whole
			// subtree would be copied at each level.
			return std::move(record.out);
		}
	}
	// Being no template, this overload wins for the shared steps; the template would take the
	// pointer itself for a record. The step must not be null.
	static Json Write(const std::shared_ptr<const BattleActionData>& step) { return Write(*step); }
};

/// What does not fit throws, and the whole replay is none.
struct ReplayReader
{
	static constexpr size_t kLongestList = 10'000; // far more than the steps of any battle

	const Json& in;

	void operator()(const char* name, auto& value)
	{
		// A name that is missing leaves the member at its default, and unknown names are ignored,
		// so replays of versions with fewer or more fields still load.
		if (const auto found = in.find(name); found != in.end())
			Read(*found, value);
	}

	template <class T>
	static void Read(const Json& in, T& value)
	{
		// get_ref throws unless the JSON holds an integer. Bool is left out here and goes to
		// get<T>, which accepts only true or false.
		if constexpr (std::is_enum_v<T> || (std::is_integral_v<T> && !std::same_as<T, bool>))
			// Numbers with a fraction are refused: they may be too large for any integer.
			value = static_cast<T>(in.get_ref<const Json::number_integer_t&>());
		else if constexpr (std::same_as<T, std::string>)
			value = ToPrintable(in.get_ref<const std::string&>());
		else if constexpr (JsonValue<T>)
			value = in.get<T>();
		else if constexpr (requires { value.resize(1); })
		{
			// Checked before resize, so that a long list is refused before memory is taken for its
			// records.
			if (in.size() > kLongestList)
				throw std::length_error("A list of a replay is too long.");
			// A vector takes the length of the text. A list without resize, in the next branch,
			// reads only the places that both sides have: 3 values for 4 places leave the last as
			// it was.
			value.resize(in.size());
			for (size_t i = 0; i < value.size(); i++)
			{
				// Without this a bare number would pass as a record, since find on something that
				// is no object finds nothing. So a record in a list costs a '{' of its own, which
				// is what FromJson counts.
				if constexpr (JsonRecord<typename T::value_type>) // an empty record takes a hundred times the memory of a zero
					in.at(i).template get_ref<const Json::object_t&>();
				Read(in.at(i), value[i]);
			}
		}
		else if constexpr (JsonList<T>)
			for (size_t i = 0; i < std::min(in.size(), value.size()); i++)
				Read(in.at(i), value[i]);
		else
		{
			ReplayReader record{ in };
			Fields(record, value);
		}
	}
	static void Read(const Json& in, std::shared_ptr<const BattleActionData>& step)
	{
		// Read into a local first, because the shared step is const once it is made.
		BattleActionData read;
		Read(in, read);
		step = std::make_shared<const BattleActionData>(read.CopyForReplay());
	}
};

std::string ReplayData::ToJson() const
{
	// Written from a clone, so the enemy's data is what CopyForBattle leaves. The text is one line
	// of plain UTF-8, and bytes that are not valid UTF-8 are replaced, where the default would
	// throw.
	return ReplayWriter::Write(*Clone()).dump(-1, ' ', false, Json::error_handler_t::replace);
}

std::shared_ptr<ReplayData> ReplayData::FromJson(const GameInfo& info, std::string_view json)
{
	// The longest battles have a tenth of these records.
	constexpr int64_t kMostRecords = 50'000;
	// Both checks look at the raw text, before a tree is built from it. Braces inside strings are
	// counted too, so the count is never lower than the number of objects.
	if (!JsonOverLimit(json).empty() || std::ranges::count(json, '{') > kMostRecords)
		return nullptr;
	auto replay = std::make_shared<ReplayData>();
	try
	{
		// Parse errors, wrong types and too long lists all derive from std::exception and end in
		// the catch, which drops the partly filled replay.
		ReplayReader::Read(Json::parse(json), *replay);
	}
	catch (const std::exception&)
	{
		return nullptr;
	}
	// Each of them becomes a figure with its own model and textures.
	if (std::max(replay->AllyUnitInfo.size(), replay->EnemyUnitInfo.EnemyInfoList.size()) > DeckData::kPlaces)
		return nullptr;
	// Done on reading as well, so the result does not depend on the writer having done it.
	replay->EnemyUnitInfo = replay->EnemyUnitInfo.CopyForBattle();
	// A team power in the text is read by Fields but discarded here.
	replay->ArenaTeamPower = 0;
	for (ArenaUnitInfoData& unit : replay->AllyUnitInfo)
		unit.SetBattlePower(info);
	for (ArenaUnitInfoData& unit : replay->EnemyUnitInfo.EnemyInfoList)
		unit.SetBattlePower(info);
	return replay;
}

std::vector<uint8_t> ReplayData::ToBytes() const
{
	const std::string packed = Gzip(ToJson());
	// The braces still choose the iterator constructor, because string iterators cannot become
	// uint8_t elements.
	return { packed.begin(), packed.end() };
}

std::shared_ptr<ReplayData> ReplayData::FromBytes(const GameInfo& info, std::span<const uint8_t> bytes)
{
	// The longest battles take a tenth of this. Whoever sends more only wants to fill our memory.
	static constexpr size_t kMostText = 8 << 20;
	try
	{
		// FromJson answers text it cannot parse with null by itself; the catch here is for the
		// unpacking, which gets the limit of 8 MiB.
		return FromJson(info, Gunzip({ reinterpret_cast<const char*>(bytes.data()), bytes.size() }, kMostText));
	}
	catch (const CodecError&)
	{
		return nullptr;
	}
}
