/*
 * Moves the offline account between GameInfo and the settings store. One routine, Keep, walks the
 * records in both directions: the mode of the SaveForm decides whether it reads or writes, so each
 * key and its order stand in one place. Units, artifacts and the chat pass through wrappers which
 * remember what was last stored and skip what is unchanged. Those snapshots must agree with the
 * store: Create clears them before its full write, Load refills them, and Commit, which works only
 * after a Load, compares with them.
 */
#include "game/localserver/LocalAccount.h"

#include "engine/core/Text.h"
#include "game/base/FSaveData.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/BookData.h"
#include "game/state/Cells.h"
#include "game/state/DepartmentData.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/PortalData.h"
#include "game/state/ProgressData.h"
#include "game/state/SaveForm.h"
#include "game/state/SchoolData.h"
#include "game/state/ShopData.h"
#include "game/state/TowerData.h"

#include <tuple>
#include <unordered_set>

namespace
{

// Only its presence counts: Exists never looks at the value.
constexpr std::string_view kExistsKey = "NetLocalSvr";

// Dirty checks. They compare what the record's Keep stores, and must follow it.

bool IsSame(const UnitData& a, const UnitData& b)
{
	// The tuples hold references, so comparing copies nothing. A field missing here could change
	// without its record being written.
	const auto fields = [](const UnitData& unit) {
		return std::tie(unit.UnitUID, unit.TableID, unit.Level, unit.Exp, unit.Grade, unit.Evolution, unit.Rarity,
			unit.EquipWeaponTID, unit.IsLock, unit.EquipArtifacts, unit.ActiveArtifactSetList);
	};
	const auto skill = [](const UnitSkillData& data) { return std::tie(data.OriginTableID, data.TableID, data.Level); };
	return fields(a) == fields(b) && std::ranges::equal(a.SKillList, b.SKillList, {}, skill, skill);
}

bool IsSame(const ArtifactData& a, const ArtifactData& b)
{
	const auto fields = [](const ArtifactData& core) {
		return std::tie(core.ArtifactUID, core.EquipUnitUID, core.TableID, core.Level, core.Rarity, core.Grade, core.IsLock);
	};
	const auto option = [](const ArtifactOptData& data) { return std::pair(data.OptType, data.OptValue); };
	// A missing main option counts as equal to a default one.
	return fields(a) == fields(b) &&
		option(a.MainOpt.value_or(ArtifactOptData())) == option(b.MainOpt.value_or(ArtifactOptData())) &&
		std::ranges::equal(a.SubOptList, b.SubOptList, {}, option, option);
}

/// A list too long to serialize at every answer. Keeps a snapshot of what is stored and writes only dirty records.
///
/// The index of a record is part of its keys, so closing the gap after a removal would rewrite all that follow. The last
/// record moves into the gap instead, and loading sorts by uid, which is the order in which they were acquired.
template <class Record>
class SnapshotList
{
public:
	// With an empty snapshot, the next Keep takes every record for a new one and writes them all
	// from place 0.
	void Forget() { _stored.clear(); }

	// For example, uids 1, 2, 3, 4 are stored and 2 is removed: 4 moves into place 1 and is
	// rewritten there, while 1 and 3 stay untouched. A new uid 5 then goes to place 3.
	void Keep(SaveForm& form, std::string_view countKey, RecordList<Record>& list)
	{
		if (form.IsLoading())
			return Load(form, countKey, list);

		std::unordered_set<int64_t> placed(list.size() * 2);
		for (size_t place = 0; place < _stored.size(); place++)
		{
			const bool isMoved = CloseGap(place, list);
			// The gap was at the end and nothing could fill it, so there is no snapshot at this
			// place to read.
			if (place == _stored.size())
				break;
			const Record& record = *list.Look(_stored[place].Key());
			placed.insert(record.Key());
			// A moved record equals its own snapshot, yet the keys of this place still hold the
			// removed one, so it has to be written all the same.
			if (isMoved || !IsSame(record, _stored[place]))
				Store(form, place, record);
		}
		// What the first loop has not met is new and goes to the end.
		for (const auto& record : list)
			if (placed.insert(record->Key()).second)
			{
				_stored.emplace_back();
				Store(form, _stored.size() - 1, *record);
			}
		form.Count(countKey, _stored);
	}

private:
	void Load(SaveForm& form, std::string_view countKey, RecordList<Record>& list)
	{
		form.Records(countKey, list);
		_stored.clear();
		_stored.reserve(list.size());
		// Copied before the sort: the index in _stored has to stay the place in the store,
		// whatever order the list has in memory.
		for (const auto& record : list)
			_stored.push_back(*record);
		list.Sort([](const Record& a, const Record& b) { return a.Key() < b.Key(); });
	}

	/// True if the record at this place is gone, and another has moved in.
	bool CloseGap(size_t place, const RecordList<Record>& list)
	{
		bool isMoved = false;
		// Repeats because the last record, having moved in, may itself be gone from the list.
		for (; place < _stored.size() && !list.Look(_stored[place].Key()); isMoved = true)
		{
			std::swap(_stored[place], _stored.back());
			_stored.pop_back();
		}
		return isMoved;
	}

	void Store(SaveForm& form, size_t place, const Record& record)
	{
		_stored[place] = record;
		_stored[place].Keep(form, static_cast<int>(place));
	}

	std::vector<Record> _stored;
};

/// The school's chat, which is written only when a line or a heart has come.
class StoredChat
{
public:
	void Keep(SaveForm& form, std::vector<SchoolChatData>& chat)
	{
		// Loading must pass even if the states agree, or the list would not be read. Any
		// difference when saving rewrites the whole chat.
		if (!form.IsLoading() && StateOf(chat) == _stored)
			return;
		form.Count("SchoolChatCount", chat);
		for (size_t i = 0; i < chat.size(); i++)
			chat[i].Keep(form, "SchoolChatData", static_cast<int>(i));
		_stored = StateOf(chat);
	}
	void Forget() { _stored = {}; }

private:
	using State = std::tuple<size_t, size_t, int, DateTime, DateTime>;

	// The uid and the times at both ends tell a chat that lost its oldest line and gained a new
	// one, though its length is the same.
	static State StateOf(const std::vector<SchoolChatData>& chat)
	{
		if (chat.empty())
			return {};
		size_t hearts = 0;
		for (const SchoolChatData& line : chat)
			hearts += line.HeartMemberList.size();
		return { chat.size(), hearts, chat.back().ChatUID, chat.front().SendTime, chat.back().SendTime };
	}

	State _stored;
};

} // namespace

struct LocalAccount::LargeLists
{
	StoredChat chat;
	SnapshotList<UnitData> units;
	SnapshotList<ArtifactData> artifacts;
};

LocalAccount::LocalAccount(GameInfo& info) : _info(info), _large(std::make_unique<LargeLists>()) {}

// Defined here because unique_ptr needs the complete LargeLists to delete it.
LocalAccount::~LocalAccount() = default;

bool LocalAccount::Exists() const { return _info.Settings.Store().Has(kExistsKey); }

void LocalAccount::Create()
{
	// Snapshots of an account held earlier would make Keep skip records that look unchanged.
	_large->chat.Forget();
	_large->units.Forget();
	_large->artifacts.Forget();
	SaveForm form(_info, SaveForm::eMode::Save);
	Keep(form);
	_info.Settings.Store().SetInt(kExistsKey, 1);
}

void LocalAccount::Load()
{
	SaveForm form(_info, SaveForm::eMode::Load);
	Keep(form);
	_isLoaded = true;
}

void LocalAccount::Commit()
{
	if (!_isLoaded || _info.NetFlag || !_info.IsLoggedIn())
		return;
	SaveForm form(_info, SaveForm::eMode::Save);
	Keep(form);
	_info.SaveNewMarks();
	_info.Settings.Save(); // logs a failure; the changes then go with the next commit
}

void LocalAccount::KeepCounters(SaveForm& form)
{
	// Loading takes the larger value: a counter at 100000 with 100250 stored becomes 100250, and
	// one already further on stays. Saving leaves it alone.
	const auto keep = [&form](std::string_view key, int& counter) {
		int stored = counter;
		form.Number(key, stored);
		counter = std::max(counter, stored);
	};
	keep("TestUnitUID", NextUID.unit);
	keep("TestItemUID", NextUID.item);
	keep("TestArtifactsUID", NextUID.artifact);
	keep("TestMailUID", NextUID.mail);

	form.Time("LastClubDeed", LastClubDeed);
	std::string applications;
	// The uids are packed into one text, such as "3/17". Loading replaces that text and rebuilds
	// the list from it, through int, so a uid has to fit one.
	for (const int64_t school : _info.JoinReqSchoolUIDList)
		applications += (applications.empty() ? "" : "/") + std::to_string(school);
	form.Text("SchoolApplications", applications);
	if (form.IsLoading())
	{
		const std::vector<int> schools = NumbersIn(applications);
		_info.JoinReqSchoolUIDList.assign(schools.begin(), schools.end());
	}
	std::string packed = std::to_string(QuestResetTime.ToBinary());
	form.Text("QuestResetTime", packed);
	// Text that is no number leaves the time as it was. After saving, this only reads back the
	// same value.
	if (int64_t binary = 0; TryParseLong(packed, binary))
		QuestResetTime = DateTime::FromBinary(binary);
}

void LocalAccount::Keep(SaveForm& form)
{
	KeepCounters(form);
	_info.ServerData.Keep(form);
	_info.UserData.Keep(form);
	_info.ArenaInfoData->Keep(form);
	_info.SchoolData->Keep(form);
	_large->chat.Keep(form, _info.SchoolData->SchoolChatList);
	_info.TacticsAnalysisData->Keep(form);
	_info.TowerData->Keep(form);

	form.Records("DeckDataList_Count", _info.DeckDataList);
	form.Records("AttributeLevelList_Count", _info.AttributeLevelList);
	form.Records("DispositionLevelList_Count", _info.DispositionLevelList);
	_large->units.Keep(form, "UnitList_Count", _info.UnitList);
	_large->artifacts.Keep(form, "ArtifactList_Count", _info.ArtifactList);
	form.Records("ItemList_Count", _info.ItemList);
	form.Records("StageClearList_Count", _info.StageClearList);
	form.Records("MailList_Count", _info.MailList);
	// Lights the top bar's mail dot. A real server sends this total with the login and with every new mail.
	_info.MailMaxCount = static_cast<int>(_info.MailList.size());
	form.Records("UnitPieceList_Count", _info.UnitPieceList);
	form.Records("BookList_Count", _info.BookDataList);
	form.Records("RelationList_Count", _info.RelationList);
	form.Records("UnitMaxLvList_Count", _info.UnitMaxLvList);
	form.Records("AchieveStepList_Count", _info.AchieveStepList);
	form.Records("AchieveGroupInfoList_Count", _info.AchieveGroupInfoList);
	form.Records("StoreDataList_Count", _info.StoreList);
	form.Records("PassList_Count", _info.PassList);
	// These share the record type, and so the keys, of MailList and PassList. SetAside shifts
	// their places by kMostItems, so that place 0 here does not overwrite place 0 there.
	form.Records("ExpiredMails_Count", ExpiredMails);
	form.Records("EndedPasses_Count", EndedPasses);
	form.Records("DepartmentList_Count", _info.DepartmentList);
	form.Records("DepartmentSlotList_Count", _info.DepartmentSlotList);
	form.Records("PortalPityList_Count", _info.PortalPityList);
}
