/*
 * Checks that each unit and boss has the files its row leads to, and that its skill clips hit as
 * often as the skill rows say. Constructing a FigureCheck already checks the model, the weapon and
 * the event files, and keeps the events that were read. CheckSkill and CheckHits then compare
 * those events with the skill table. CheckUnit adds the skills of weapons and relations, which
 * bosses do not have here.
 */
#include "tools/packer/FigureCheck.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/characters/events/EventFile.h"
#include "game/tables/GameTable.h"

#include <algorithm>
#include <optional>

namespace
{

bool IsHit(const sEvent& event)
{
	return event.behaviour == eBehaviour::Attack || event.behaviour == eBehaviour::Projectile ||
		event.behaviour == eBehaviour::ProjectileSingle;
}

/// The figure of one Unit or Boss row.
class FigureCheck
{
public:
	// Everything hangs on two paths. The model "Ann/Prefab/Ann" gives the folder "Ann", and with
	// the event name "Ann_Ani" the stem is "Ann/Anievent/Ann_Ani".
	template <class Row>
	FigureCheck(const GameTable& table, const PackedAssets& assets, Faults& faults, std::string_view sheet, const Row& row)
		: _table(table), _assets(assets), _faults(faults), _sheet(Format("tables/GameTable/{0}.csv", sheet)), _id(row.ID),
		  _folder(Split(row.Model, '/').front()), _stem(_folder + "/Anievent/" + row.AniEvent.Str())
	{
		Require(row.Model.Str() + ".prefab");
		Require(_stem + ".prefab");
		Require(_stem + ".controller");
		CheckWeapon(row.Weapon);
		ReadEvents();
	}

	// One of the three slots is enough. If none exists, the call to Require cannot succeed and
	// serves to report the "_R" template. An empty stem means no weapon.
	void CheckWeapon(std::string_view stem) const
	{
		const auto has = [&](const char* slot) {
			return _assets.has(Format("{0}/Weapon/Prefab/{1}_{2}.prefab", _folder, stem, slot));
		};
		if (!stem.empty() && !has("O") && !has("L") && !has("R"))
			Require(Format("{0}/Weapon/Prefab/{1}_R.prefab", _folder, stem));
	}

	/// `place` counts from 1.
	void CheckSkill(size_t place, int skillID) const { CheckHits(Format("QuestSkill{0}", static_cast<int>(place)), skillID); }

	// Only Active skills are compared. A state that is absent counts as 0 hits, so it is a fault
	// unless SkillAtkCnt is 0 too. Three Attack events and one Projectile make 4.
	void CheckHits(const std::string& stateName, int skillID) const
	{
		const UnitSkillRow* skill = _table.FindUnitSkill(skillID);
		if (!_events || skill == nullptr || skill->SkillBtnType != eActionBtnType::Active)
			return;
		const auto state =
			std::ranges::find_if(*_events, [&](const sAniState& each) { return each.info.stateName == stateName; });
		const int hits = state == _events->end() ? 0 : static_cast<int>(std::ranges::count_if(state->events, IsHit));
		if (hits != skill->SkillAtkCnt)
			_faults.Add({ _stem + ".bytes" },
				Format("{0} has {1} hit events, but skill {2} has SkillAtkCnt {3}. Change the clip in tools/models, or the row.",
					stateName, hits, skillID, skill->SkillAtkCnt));
	}

private:
	bool Require(const std::string& address) const
	{
		const bool isThere = _assets.has(address);
		if (!isThere)
			_faults.Add({ _sheet }, Format("Row {0} needs '{1}', which is missing. Make it, or correct the row.", _id, address));
		return isThere;
	}

	void ReadEvents()
	{
		if (!Require(_stem + ".bytes") || !Require(_stem + "_snd.bytes"))
			return;
		try
		{
			// Filled in a local first, so _events stays empty if either file throws, and CheckHits
			// then adds no faults that merely follow from it.
			EventTable events = ReadEventFile(_assets.read(_stem + ".bytes"));
			ReadSoundEventFile(_assets.read(_stem + "_snd.bytes"), events);
			_events = std::move(events);
		}
		catch (const std::exception& error)
		{
			return _faults.Add({ _stem + ".bytes" }, std::string("This file or its sounds are damaged: ") + error.what());
		}
		for (const sAniState& state : *_events)
			for (const sEvent& event : state.events)
			{
				CheckPlayed(event.effects);
				CheckPlayed(event.screenEffs);
				CheckPlayed(event.projectiles);
				CheckPlayed(event.soundEffs);
				CheckPlayed(event.ArrVoice);
				for (const sTargetEffect& effect : event.targetEffects)
				{
					// The first word is the effect and the sixth, at index 5, its sound. A shorter
					// text names no sound.
					const std::vector<std::string_view> words = Split(effect.text, ',');
					CheckPlayed(words.front());
					CheckPlayed(words.size() > kSoundOfTargetEffect ? words[kSoundOfTargetEffect] : "");
				}
			}
	}

	void CheckPlayed(const auto& items) const
	{
		// The cast selects the overload below; another type would match this template again.
		for (const auto& item : items)
			CheckPlayed(std::string_view(item.path));
	}
	void CheckPlayed(std::string_view path) const
	{
		// Paths in events may begin with a root folder that addresses lack:
		// "/Resources.AssetBundle/Sound/a" becomes "Sound/a".
		const std::string address = Replace(Replace(path, "/Resources.AssetBundle/", ""), "/Resources.AssetBundle_Unit/", "");
		if (!address.empty() && !_assets.has(address))
			_faults.Add({ _stem + ".bytes" }, "An event plays '" + address + "', which is missing.");
	}

	static constexpr size_t kSoundOfTargetEffect = 5;

	const GameTable& _table;
	const PackedAssets& _assets;
	Faults& _faults;
	std::string _sheet;
	int _id;
	// Must stay declared before _stem, whose initializer uses it.
	std::string _folder;
	std::string _stem;                 // of the event files
	std::optional<EventTable> _events; // empty if they are missing or damaged
};

void CheckUnit(const GameTable& table, const PackedAssets& assets, Faults& faults, const UnitRow& unit)
{
	const FigureCheck check(table, assets, faults, "Unit", unit);
	const int skills[] = { unit.SkillID1, unit.SkillID2, unit.SkillID3, unit.SkillID4 };
	for (size_t i = 0; i < std::size(skills); ++i)
		check.CheckSkill(i + 1, skills[i]);
	for (const UnitWeaponRow& weapon : table.UnitWeapons)
	{
		if (weapon.UnitID != unit.ID)
			continue;
		// SkillSlot holds the ID of a skill, not a place. With skills 11, 12, 13 and 14, a slot of
		// 13 checks the weapon's skill against "QuestSkill3".
		check.CheckWeapon(weapon.AttachModel);
		// The weapon's skill plays the clip of the one that it replaces.
		if (const int* replaced = std::ranges::find(skills, weapon.SkillSlot); replaced != std::end(skills))
			check.CheckSkill(static_cast<size_t>(replaced - skills) + 1, weapon.SkillID);
	}
	// Whole words are compared, so unit 12 is not found in "112/34".
	for (const UnitRelationRow& relation : table.UnitRelations)
		if (std::ranges::count(Split(relation.UnitList, '/'), std::to_string(unit.ID)) > 0)
			check.CheckHits("RelationSkill", relation.RelationSkill);
}

} // namespace

void CheckFigures(const GameTable& table, const PackedAssets& assets, Faults& faults)
{
	for (const UnitRow& unit : table.Units)
		CheckUnit(table, assets, faults, unit);
	for (const BossRow& boss : table.Bosss)
	{
		const FigureCheck check(table, assets, faults, "Boss", boss);
		const int skills[] = { boss.SkillID1, boss.SkillID2, boss.SkillID3, boss.SkillID4, boss.SkillID5, boss.SkillID6,
			boss.SkillID7, boss.SkillID8 };
		for (size_t i = 0; i < std::size(skills); ++i)
			check.CheckSkill(i + 1, skills[i]);
	}
}
