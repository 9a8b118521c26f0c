/// Previews of a unit's growth, and the choice of its materials. No widgets here, and no change to the account.
#pragma once

#include "game/rules/Precious.h"
#include "game/state/SelectionData.h"

#include <optional>
#include <span>
#include <string_view>
#include <vector>

class GameInfo;
struct ItemReqListRow;

enum class eGrowth
{
	Level,
	Grade,
	Evolution,
	Skill,
};
eUnitUse UseFor(eGrowth kind);

/// What is to be raised.
struct GrowthStep
{
	eGrowth kind = eGrowth::Level;
	UnitRef unit;
	int skillIndex = 0;
};

struct StatChange
{
	eBattleStats stat;
	int before;
	int after;
};

struct GrowthPreview
{
	bool isOpen = false;       // the unit can take this step, given materials and gold
	bool isReady = false;      // and enough materials are chosen
	std::string_view obstacle; // text key of why it is not open; may be empty
	UnitData after;            // a copy of the unit as the step leaves it
	int gold = 0;
	int pieceLimit = 0;                      // most pieces that a grade-up or a skill takes
	std::vector<MaterialSlotData> materials; // what the request consumes
	const ItemReqListRow* recipe = nullptr;  // of an evolution
};

int GetUnitLevelCap(const GameInfo& info, int grade);
int GetUnitLevelGroup(const GameInfo& info, const UnitData& unit);
/// The skill as it is without a weapon. Its row is null for an empty place.
UnitSkillData GetOwnSkill(const GameInfo& info, const UnitData& unit, int skillIndex);

/// As many copies of the unit can raise its skills.
int CountSkillLevelsLeft(const GameInfo& info, const UnitData& unit);

/// An evolution ignores `chosen`: its items come from the recipe.
GrowthPreview PreviewGrowth(const GameInfo& info, const GrowthStep& step, std::span<const MaterialSlotData> chosen);
/// Whether the account has its materials and the gold.
bool CanPay(const GameInfo& info, const GrowthPreview& preview);
/// At once, with what the account has.
bool CanAwaken(const GameInfo& info, const UnitRef& unit);
/// The unit's own stats, without bonuses: those that an evolution raises, else HP, ATK and DEF.
std::vector<StatChange> GetStatChanges(const GameInfo& info, const UnitData& before, const UnitData& after);
std::vector<UnitRef> UnitsAmong(std::span<const MaterialSlotData> materials);
/// Text key of the question to ask before the materials are used up; empty if nothing precious is among them.
std::string_view GetGrowthWarning(const GameInfo& info, const GrowthStep& step, std::span<const MaterialSlotData> chosen);

/// The candidates for a step's materials, and those that the player has chosen.
///
/// Every piece goes through `Add`, so the choice never holds the unit itself, a locked unit, a material of another step, more
/// than is owned, or more entries than the screen has slots.
class MaterialChoice
{
public:
	/// Lists the candidates anew. Of the previous choice it keeps what the new step accepts.
	void Rebuild(const GameInfo& info, GrowthStep step, const FilterData& filter, size_t slotCount);
	void Clear() { *this = {}; }

	/// The candidates that pass the filter: items, then units.
	size_t ListedCount() const { return _filteredMaterialList.size(); }
	/// With the number of its chosen pieces.
	MaterialSlotData Listed(size_t index) const;
	const std::vector<MaterialSlotData>& Chosen() const { return _selMaterialList; }

	/// Takes one piece, and returns its place in `Chosen`. Nothing if it is refused.
	std::optional<size_t> AddMaterial(const GameInfo& info, const MaterialSlotData& material);
	void RemoveMaterial(const MaterialSlotData& material);
	/// Takes listed pieces in their order until the step needs no more, but nobody precious. True if it took any.
	bool AutoFill(const GameInfo& info, bool takesItems);

private:
	int ChosenCountOf(const MaterialSlotData& material) const;
	bool WantsMore(const GameInfo& info) const;
	std::optional<size_t> Take(const GameInfo& info, const MaterialSlotData& candidate);

	GrowthStep _step;
	size_t _maxSlotCount = 0;
	std::vector<MaterialSlotData> _materialList;
	std::vector<size_t> _filteredMaterialList; // indices into _materialList
	std::vector<MaterialSlotData> _selMaterialList;
};

int GetMaterialCount(std::span<const MaterialSlotData> materials);
bool IsLockedMaterial(const GameInfo& info, const MaterialSlotData& material);
