/*
 * Fills a core from one of three sources, which are options drawn by chance, a server packet or a
 * save form, and answers questions about its lock and statistics. Each path looks the table row up
 * again by the table id, so a core whose row is missing keeps its numbers but has no TableData.
 * The main option is held apart from the list of further ones, so whatever sums or searches
 * options has to look at both.
 */
#include "game/state/ArtifactData.h"

#include "engine/core/EnumNames.h"
#include "game/protocol/PktMsgType.h"
#include "game/protocol/UnitRecords.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"

// Options -------------------------------------------------------------------------------------------------------------

void ArtifactOptData::SetPktData(const PktMsgArtifact::Opt& option)
{
	OptType = static_cast<eArtifactsOptType>(option.tp_);
	OptValue = option.val_;
}

void ArtifactOptData::Keep(SaveForm& form, int core, int index)
{
	// The type is stored by its enum name, and only loading turns the text back into a value.
	std::string type(EnumName(OptType));
	form.Text(Format("ArtifactOptData_OptType_{0}_{1}", core, index), type);
	form.Number(Format("ArtifactOptData_OptValue_{0}_{1}", core, index), OptValue);
	if (form.IsLoading())
		OptType = EnumFromName<eArtifactsOptType>(type);
}

// Cores ---------------------------------------------------------------------------------------------------------------

ArtifactData::ArtifactData(const GameInfo& info, int64_t uid, int tableId, int level, int rarity, int grade)
	: ArtifactUID(uid), Level(level), TableID(tableId), Rarity(rarity), Grade(grade),
	  TableData(info.GameTable->FindArtifacts(tableId))
{
	if (!TableData)
		return;
	SetType = static_cast<eArtifactSetType>(TableData->SetID);
	// The main option has to come first, because the later draws read MainOpt and SubOptList to
	// leave out types already present. The loop starts at 1, so rarity 4 asks for three further
	// options; a draw that finds nothing adds none.
	MainOpt = GetArtifactOpt(info, TableData->MainOptID, grade, true);
	for (int i = 1; i < rarity; i++)
		if (const auto option = GetArtifactOpt(info, TableData->SubOptID, grade, false))
			SubOptList.push_back(*option);
}

std::optional<ArtifactOptData> ArtifactData::GetArtifactOpt(const GameInfo& info, int groupId, int grade, bool isMain) const
{
	const auto hasType = [this](int type) {
		const auto is = [type](const ArtifactOptData& option) { return static_cast<int>(option.OptType) == type; };
		return (MainOpt && is(*MainOpt)) || std::any_of(SubOptList.begin(), SubOptList.end(), is);
	};
	const auto rows = info.GameTable->FindAllArtifactsRndOpt([&](const ArtifactsRndOptRow& row) {
		return row.Group == groupId && row.Grade == grade && (isMain || !hasType(static_cast<int>(row.OptType)));
	});
	if (rows.empty())
		return {};
	// The upper bound has to be exclusive, as the result is an index: three rows allow 0 to 2.
	const ArtifactsRndOptRow& row = *rows[static_cast<size_t>(info.Random.Range(0, static_cast<int>(rows.size())))];
	// A main option starts at the row's Min, while the others get a random value between both
	// ends.
	const int value = isMain ? row.Min : info.Random.IntInclusive(row.Min, row.Max);
	return ArtifactOptData{ value, row.OptType };
}

eArtifactLockFlag ArtifactData::LockState() const
{
	// Each reason has its own bit, so a core that is both locked by the player and worn reports
	// both.
	const int flags = (IsLock ? static_cast<int>(eArtifactLockFlag::UserLock) : 0) |
		(EquipUnitUID > 0 ? static_cast<int>(eArtifactLockFlag::UsingArtifact) : 0);
	return static_cast<eArtifactLockFlag>(flags);
}

int ArtifactData::GetArtifactOptValue(eArtifactsOptType type) const
{
	int value = MainOpt ? MainOpt->GetOptValueWithType(type) : 0;
	for (const ArtifactOptData& option : SubOptList)
		value += option.GetOptValueWithType(type);
	return value;
}

void ArtifactData::SetPktData(const GameInfo& info, const PktMsgArtifact::Piece& piece)
{
	ArtifactUID = static_cast<int64_t>(piece.uid_);
	EquipUnitUID = static_cast<int64_t>(piece.unit_);
	Level = piece.lv_;
	TableID = static_cast<int>(piece.tid_);
	TableData = info.GameTable->FindArtifacts(TableID);
	// An existing core may be filled again, so a missing row has to clear the set, or the former
	// one would remain.
	SetType = TableData ? static_cast<eArtifactSetType>(TableData->SetID) : eArtifactSetType::NONE;
	Rarity = piece.GetRarity();
	Grade = piece.GetGrade();
	IsLock = PktMsgType::IsOnBitIdx_Func(piece.state_, 0);
	// Places that the server leaves empty are kept: level-ups speak of options by their place.
	MainOpt.emplace().SetPktData(piece.ops_[0]);
	// Place 0 of the packet is the main option, which shifts the rest by one: of five places,
	// ops_[1] to ops_[4] land in SubOptList[0] to SubOptList[3].
	SubOptList.resize(piece.ops_.size() - 1);
	for (size_t i = 0; i < SubOptList.size(); i++)
		SubOptList[i].SetPktData(piece.ops_[i + 1]);
}

void ArtifactData::Keep(SaveForm& form, int index)
{
	static constexpr int kMainOption = 100;

	form.Number(Format("ArtifactData_EquipUnitUID_{0}", index), EquipUnitUID);
	form.Number(Format("ArtifactData_ArtifactUID_{0}", index), ArtifactUID);
	form.Number(Format("ArtifactData_Level_{0}", index), Level);
	form.Number(Format("ArtifactData_TableID_{0}", index), TableID);
	form.Number(Format("ArtifactData_Rarity_{0}", index), Rarity);
	form.Number(Format("ArtifactData_Grade_{0}", index), Grade);
	form.Flag(Format("ArtifactData_IsLock_{0}", index), IsLock);
	// Without a main option a default one is made, so its keys are there in either direction.
	// kMainOption separates them from the list's keys: core 3 uses ArtifactOptData_OptType_3_100
	// beside ArtifactOptData_OptType_3_0.
	if (!MainOpt)
		MainOpt.emplace();
	MainOpt->Keep(form, index, kMainOption);
	form.Count(Format("ArtifactData_SubOptList_Count_{0}", index), SubOptList);
	for (size_t i = 0; i < SubOptList.size(); i++)
		SubOptList[i].Keep(form, index, static_cast<int>(i));
	if (!form.IsLoading())
		return;
	TableData = form.Info.GameTable->FindArtifacts(TableID);
	if (TableData)
		SetType = static_cast<eArtifactSetType>(TableData->SetID);
}
