/// A core: equipment that a unit wears in one of eight places, with one main option and up to four more.
#pragma once

#include "game/tables/ItemRows.h"
#include "schema/UnitEnums.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

class GameInfo;
class SaveForm;
struct PktMsgArtifact_Opt;
struct PktMsgArtifact_Piece;

/// A statistic and how much is added to it: points, or thousandths for the rates.
struct ArtifactOptData
{
	int OptValue = 0;
	eArtifactsOptType OptType = eArtifactsOptType::NONE;

	int GetOptValueWithType(eArtifactsOptType type) const { return type == OptType ? OptValue : 0; }
	void AddOptValue(int amount) { OptValue += amount; }
	void SetPktData(const PktMsgArtifact_Opt& option);
	void Keep(SaveForm& form, int core, int index);
};

class ArtifactData
{
public:
	ArtifactData() = default;
	/// With options drawn by chance.
	ArtifactData(const GameInfo& info, int64_t uid, int tableId, int level, int rarity, int grade);

	int64_t EquipUnitUID = 0; // who wears it; 0 for nobody
	int64_t ArtifactUID = 0;
	int Level = 0;
	int TableID = 0;
	int Rarity = 0;
	int Grade = 0;
	bool IsLock = false;
	eArtifactSetType SetType = eArtifactSetType::NONE;
	const ArtifactsRow* TableData = nullptr; // none when the tables are older than the server
	std::optional<ArtifactOptData> MainOpt;
	std::vector<ArtifactOptData> SubOptList;

	int64_t Key() const { return ArtifactUID; }
	/// Draws one option that the core does not have yet. None when there is no such option left.
	std::optional<ArtifactOptData> GetArtifactOpt(const GameInfo& info, int groupId, int grade, bool isMain) const;
	eArtifactLockFlag LockState() const;
	/// What all its options add to this statistic.
	int GetArtifactOptValue(eArtifactsOptType type) const;
	void SetPktData(const GameInfo& info, const PktMsgArtifact_Piece& piece);
	void Keep(SaveForm& form, int index);
};

using ArtifactRef = std::shared_ptr<const ArtifactData>;
