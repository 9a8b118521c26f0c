/*
 * Compares the game tables with each other, with the texts and with the packed assets, and reports
 * what a pupil, weapon, lobby theme or battle option lacks. CheckPupils runs it all: first the
 * free functions, which each look at whole tables or single rows, then one PupilCheck for pupils
 * and weapons. That object loads the settings once and remembers the pictures it has seen, so it
 * has to be shared by all pupils. Findings go into Faults with the place of the row, and the text
 * begins with the column to change.
 */
#include "tools/packer/GameChecks.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/tables/DisplayInfo.h"
#include "schema/BattleEnums.h"

#include <algorithm>
#include <map>

namespace
{

// The empty optional lets callers skip what depends on the asset. Otherwise one missing settings
// file would bring a fault for every pupil or weapon.
template <class Settings>
std::optional<Settings> Load(const PackedAssets& assets, const std::string& address)
{
	if (!assets.has(address))
		return std::nullopt; // its own fault tells, or the content has none
	Settings settings;
	settings.Load(assets.read(address), address);
	return settings;
}

class PupilCheck
{
public:
	PupilCheck(const CheckedContent& content, Faults& faults)
		: _content(content), _game(content.sheets.Game()), _faults(faults),
		  _scenes(Load<GachaUnitInfo>(content.assets, "gachaunitinfo.asset")),
		  _weapons(Load<WeaponPrefabInfo>(content.assets, "weaponprefabinfo.asset"))
	{
		// The address is in lower case, but the name is kept as written here, because the warning
		// in CheckOddities names the settings file by it. A list that is not packed is left out
		// and not asked later.
		for (const char* name : { "LobbyUnitInfo", "BookUnitInfo", "BookDetailUnitInfo", "WeaponUnitInfo", "EquipmentUnitInfo" })
			if (auto stage = Load<LobbyUnitInfo>(content.assets, ToLower(name) + ".asset"))
				_stages.emplace_back(name, std::move(*stage));
		// Stays 0 without any release, and then every pupil who is checked counts as hidden.
		for (const ReleaseTimeRow& release : content.sheets.Client().ReleaseTimes)
			_lastRelease = std::max(_lastRelease, release.Order);
	}

	void Check(const UnitRow& unit)
	{
		// Set first, since the helpers called below report to this place and do not look it up
		// themselves.
		_place = _content.sheets.PlaceOf(&unit);
		if (_scenes && !_scenes->FindUnit(unit.ID))
			_faults.Add(_place,
				Format("ID: Nobody introduces pupil {0} after a summon. Add an entry with UnitTID {0} to "
					   "settings/GachaUnitInfo.json.",
					unit.ID));
		CheckWords(unit);
		CheckCutScenes(unit);
		if (!_game.FindBook([&](const BookRow& row) { return row.GroupID == eREWARDTYPE::UNIT && row.TableID == unit.ID; }))
			_faults.Add(_place,
				Format(
					"ID: Pupil {0} is in no album, and stays new for ever. Add a row to Book with GroupID UNIT and TableID {0}.",
					unit.ID));
		CheckOddities(unit);
	}

	// _place still belongs to a pupil when weapons are checked, so the faults here and in
	// CheckPieces ask for the place of the weapon's row.
	void Check(const UnitWeaponRow& weapon)
	{
		// Null has two causes: the settings are not packed, which is passed over, or they lack
		// this type, which is a fault.
		const cWeaponPrefabInfo* shown = _weapons ? _weapons->FindWeapon(weapon.WeaponType) : nullptr;
		if (shown)
			CheckPieces(weapon, *shown);
		else if (_weapons)
			_faults.Add(_content.sheets.PlaceOf(&weapon),
				Format(
					"WeaponType: Weapon {0} cannot be shown. Add an entry with WeaponType {1} to settings/WeaponPrefabInfo.json.",
					weapon.ID, weapon.WeaponType));
		// A weapon whose pupil does not exist is passed over here, as there are no skills to
		// compare with.
		const UnitRow* owner = _game.FindUnit(weapon.UnitID);
		if (owner && weapon.SkillSlot != owner->SkillID1 && weapon.SkillSlot != owner->SkillID2 &&
			weapon.SkillSlot != owner->SkillID3 && weapon.SkillSlot != owner->SkillID4)
			_faults.Add(_content.sheets.PlaceOf(&weapon),
				Format(
					"SkillSlot: Weapon {0} improves skill {1}, which pupil {2} does not have. Write one of SkillID1 to SkillID4.",
					weapon.ID, weapon.SkillSlot, weapon.UnitID));
		const auto isIt = [&](const BookRow& row) { return row.GroupID == eREWARDTYPE::UNITWEAPON && row.TableID == weapon.ID; };
		if (weapon.BookIdx > 0 && !_game.FindBook(isIt))
			_faults.Add(_content.sheets.PlaceOf(&weapon),
				Format("ID: Weapon {0} is in no album, so nobody ever owns it. Add a row to Book with GroupID UNITWEAPON "
					   "and TableID {0}.",
					weapon.ID));
	}

private:
	/// The pages that show a weapon alone go by a list of its pieces, and not by what there is.
	void CheckPieces(const UnitWeaponRow& weapon, const cWeaponPrefabInfo& shown)
	{
		const UnitRow* owner = _game.FindUnit(weapon.UnitID);
		if (!owner || weapon.AttachModel.empty())
			return; // its own fault tells
		// The first part of the model path is the pupil's folder: a Model "A/Prefab/B" gives "A",
		// and the pieces are looked for as "A/Weapon/Prefab/…".
		const std::string folder(Split(owner->Model, '/').front());
		// Goes through every piece that the enum knows, not through the list, so that a difference
		// is found in both directions. A piece that is listed without a prefab is a fault, a
		// prefab that is not listed is a warning, and a piece that has both or neither is fine.
		// The "_LOD1" prefab alone is enough to count as there.
		for (const EnumEntry& piece : IndexOf<eWeaponModel>().Entries())
		{
			const std::string file = Format("{0}/Weapon/Prefab/{1}_{2}", folder, weapon.AttachModel.View(), piece.name);
			const bool isThere = _content.assets.has(file + ".prefab") || _content.assets.has(file + "_LOD1.prefab");
			const bool isShown = shown.FindModel(static_cast<eWeaponModel>(piece.value)) != nullptr;
			if (isShown && !isThere)
				_faults.Add(_content.sheets.PlaceOf(&weapon),
					Format("WeaponType: settings/WeaponPrefabInfo.json shows a piece {0} of weapon type {1}, and there is no "
						   "'{2}.prefab'. Take the piece out there, or make it in tools/models/weapons.py.",
						piece.name, weapon.WeaponType, file));
			else if (isThere && !isShown)
				_faults.Warn(_content.sheets.PlaceOf(&weapon),
					Format("WeaponType: The album shows weapon {0} without its piece {1}. Add it to the ModelInfoList of "
						   "WeaponType {2} in settings/WeaponPrefabInfo.json.",
						weapon.ID, piece.name, weapon.WeaponType));
		}
	}

	/// A new pupil starts with the pictures of the one who was copied.
	void CheckPictures(const UnitRow& unit)
	{
		const std::string address = Format("Icon/Char/Full/{0}.png", unit.Icon.View());
		if (!_content.assets.has(address))
			return;
		// The key is the whole content of the picture, so equal bytes are found under different
		// names. The first pupil with a picture stays in the map, and later ones are warned about.
		// Pupils who share the same Icon read the same file, which is no copy.
		const auto [first, isNew] = _pictures.try_emplace(_content.assets.read(address), &unit);
		if (!isNew && first->second->Icon != unit.Icon)
			_faults.Warn(_place,
				Format("Icon: Pupil {0} still has the pictures of {1}. Run tools/models/portraits.py, as docs/recipes.md says.",
					unit.ID, first->second->Icon.View()));
	}

	void CheckWords(const UnitRow& unit)
	{
		const std::string voice = Format("Sound/Fx/Voice/{0}/{1}_lobby_", unit.Icon.View(), unit.ID);
		// Both lists start with all that is expected, one entry for the first day and four for the
		// touches. What exists is then struck out, and the rest is what the fault names. Pupil 12
		// needs the text "lobby_Touch_12_1" and, with the Icon "X", the sound
		// "Sound/Fx/Voice/X/12_lobby_greeting1.ogg".
		std::vector<std::string> texts{ Format("lobby_chargacha_{0}", unit.ID) }, sounds{ voice + "chargacha.ogg" };
		for (int touch = 1; touch <= 4; ++touch)
		{
			texts.push_back(Format("lobby_Touch_{0}_{1}", unit.ID, touch));
			sounds.push_back(Format("{0}greeting{1}.ogg", voice, touch));
		}
		std::erase_if(texts, [this](const std::string& key) { return _content.sheets.Texts().FindString(key) != nullptr; });
		std::erase_if(sounds, _content.assets.has);
		if (!texts.empty())
			_faults.Add(_place,
				Format("ID: Pupil {0} has no words for the first day or for a touch in the lobby. Add to StringTable: {1}.",
					unit.ID, Join(texts, ", ")));
		if (!sounds.empty())
			_faults.Add(_place,
				Format("ID: Pupil {0} has no voice for them. Let tools/sounds make it, or record: {1}.", unit.ID,
					Join(sounds, ", ")));
	}

	void CheckCutScenes(const UnitRow& unit)
	{
		int place = 0;
		for (const int skillId : { unit.SkillID1, unit.SkillID2, unit.SkillID3, unit.SkillID4 })
		{
			// Counted before anything can be passed over, so that the number matches the column:
			// the cut-scene of SkillID3 of pupil 12 is "drt_quest_cutscene_12_3.prefab", even if
			// SkillID2 has none.
			++place;
			const UnitSkillRow* skill = _game.FindUnitSkill(skillId);
			const std::string file = Format("drt_quest_cutscene_{0}_{1}.prefab", unit.ID, place);
			const std::string own(Split(unit.Model, '/').front());
			// Either place will do, the common Director folder or the pupil's own. A skill that
			// does not exist, or whose SkillCutFlag is 0, needs no file.
			if (skill && skill->SkillCutFlag != 0 && !_content.assets.has("Director/" + file) &&
				!_content.assets.has(own + "/Cutscene/Prefab/" + file))
				_faults.Add(_place,
					Format("SkillID{0}: Skill {1} has a cut-scene by its SkillCutFlag, and there is no 'Director/{2}'. Give "
						   "the pupil a style in tools/directors/cast.py, or write 0 into SkillCutFlag.",
						place, skillId, file));
		}
	}

	/// A pupil can be played without these, though hardly anybody would want it.
	void CheckOddities(const UnitRow& unit)
	{
		// Fills the ID into the text first and then puts the column before it, so these texts can
		// use no place but {0}.
		const auto warn = [&](std::string_view text) { _faults.Warn(_place, Format("ID: {0}", Format(text, unit.ID))); };
		// With 7 as the last release, a pupil with BookIdx 8 is warned about and one with 7 is
		// not.
		if (unit.BookIdx > _lastRelease)
			_faults.Warn(_place,
				Format("BookIdx: Pupil {0} stays hidden everywhere, for the last release of ReleaseTime is {1}. Add "
					   "release {2} there.",
					unit.ID, _lastRelease, unit.BookIdx));
		CheckPictures(unit);
		// Only a blank flag is reported. A "0" is an answer too: it says that the pupil is not
		// summoned.
		if (Trim(unit.PortalSummonFlag).empty())
			_faults.Warn(_place,
				Format("PortalSummonFlag: Nobody can summon pupil {0}. Write the numbers of the portals, such as 2/3, or 0 for "
					   "somebody who is only recruited.",
					unit.ID));
		// A row with BookIdx 0 does not count, so a pupil who has no other is warned about as
		// well.
		const auto isPicture = [&](const UserMarkRow& row) {
			return row.GroupID == eREWARDTYPE::UNIT && row.TableID == unit.ID && row.BookIdx != 0;
		};
		if (!_game.FindUserMark(isPicture))
			warn("Pupil {0} cannot be put into the lobby or chosen as a picture. Add a row to UserMark with GroupID "
				 "UNIT, TableID {0} and a BookIdx.");
		if (!_game.FindPortalFragment([&](const PortalFragmentRow& row) { return row.TargetUnitID == unit.ID; }))
			warn("There are no pieces of pupil {0}. Add a row to PortalFragment with TargetUnitID {0}.");
		if (!_game.FindUnitWeapon([&](const UnitWeaponRow& row) { return row.UnitID == unit.ID; }))
			warn("Pupil {0} has no weapon to forge. Add a row to UnitWeapon with UnitID {0}.");
		if (!_game.FindUnitMaxLvReward([&](const UnitMaxLvRewardRow& row) { return row.TargetUnitID == unit.ID; }))
			warn("Nobody is rewarded for the highest level of pupil {0}. Add a row to UnitMaxLvReward with TargetUnitID {0}.");
		// One warning for each list that lacks the AniEvent, because each is a settings file to be
		// mended by itself.
		for (const auto& [name, stage] : _stages)
			if (!stage.FindUnit(unit.AniEvent))
				_faults.Warn(_place,
					Format("AniEvent: Nobody says how '{0}' stands on some pages, so the figure may be cut off or too small. Add "
						   "an entry with this AniEvent to the kUnitList of settings/{1}.json.",
						unit.AniEvent.View(), name));
	}

	const CheckedContent& _content;
	const GameTable& _game;
	Faults& _faults;
	std::optional<GachaUnitInfo> _scenes;
	std::optional<WeaponPrefabInfo> _weapons;
	std::vector<std::pair<std::string, LobbyUnitInfo>> _stages;
	// The first pupil seen with each picture, by the bytes of the picture. The pointers lead into
	// the Units table, which must outlive this check.
	std::map<std::string, const UnitRow*> _pictures;
	int _lastRelease = 0;
	Place _place; // of the row that is looked at
};

/// The page of an awakening shows two materials and a price in gold, and would take the others unseen.
void CheckAwakening(const CheckedContent& content, Faults& faults)
{
	const GameTable& game = content.sheets.Game();
	// Recipes whose group is no pupil's EvolReqID are passed over, so they may have more materials
	// or another price.
	for (const ItemReqListRow& recipe : game.ItemReqLists)
		if (game.FindUnit([&](const UnitRow& unit) { return unit.EvolReqID == recipe.Group; }))
		{
			if (recipe.ItemID3 > 0 || recipe.ItemID4 > 0)
				faults.Add(
					content.sheets.PlaceOf(&recipe), "ItemID3: An awakening takes at most two materials. Leave the others out.");
			if (recipe.CostType != eGOODSTYPE::GOLD)
				faults.Add(content.sheets.PlaceOf(&recipe), "CostType: An awakening costs gold. Write GOLD.");
		}
}

/// The materials of an awakening are those of an attribute. A copied pupil who gets another attribute keeps the old ones.
void CheckAwakeningMaterials(const CheckedContent& content, Faults& faults)
{
	std::vector<const UnitRow*> pupils = content.sheets.Game().FindAllUnit([](const UnitRow& unit) { return unit.BookIdx > 0; });
	// The order decides who is the model for whom: pupils with a lower BookIdx count as earlier.
	// Those with the same BookIdx keep the order in which they were found.
	std::ranges::stable_sort(pupils, {}, &UnitRow::BookIdx);
	for (auto unit = pupils.begin(); unit != pupils.end(); ++unit)
	{
		// Searches only the pupils before this one. When nobody fits, the result is the end of
		// that range, which is unit itself; hence the comparisons with unit below.
		const auto find = [&](const auto& test) { return std::find_if(pupils.begin(), unit, test); };
		const auto like = find([&](const UnitRow* other) { return other->AttributeType == (*unit)->AttributeType; });
		const auto strange = find([&](const UnitRow* other) { return other->EvolReqID == (*unit)->EvolReqID; });
		// Warns if an earlier pupil has the same attribute but other materials, while these
		// materials were already used by somebody earlier. After A (attribute 1, materials 10) and
		// B (attribute 2, materials 20), a pupil C with attribute 2 and materials 10 is reported:
		// B is like, A is strange. With materials 30, C would pass, as nobody had them before.
		if (like != unit && strange != unit && (*like)->EvolReqID != (*unit)->EvolReqID)
			faults.Warn(content.sheets.PlaceOf(*unit),
				Format("EvolReqID: Pupil {0} awakens by materials of {1}. Those of {2} are {3}.", (*unit)->ID,
					EnumName((*strange)->AttributeType), EnumName((*unit)->AttributeType), (*like)->EvolReqID));
	}
}

/// Joiners who are seen at the same time play their cut-scenes into each other.
void CheckJoiners(const CheckedContent& content, Faults& faults)
{
	constexpr int kTogether = 2;
	const GameTable& game = content.sheets.Game();
	const auto hasCutScene = [&](const UnitRow& unit, float place) {
		const int skills[] = { unit.SkillID1, unit.SkillID2, unit.SkillID3, unit.SkillID4 };
		// The place counts from 1, so 3 gives index 2. A 0 wraps round to the largest size_t and
		// is then, like 5, beyond the four skills and finds none.
		const auto slot = static_cast<size_t>(place) - 1;
		const UnitSkillRow* skill = slot < std::size(skills) ? game.FindUnitSkill(skills[slot]) : nullptr;
		return unit.BookIdx > 0 && skill && skill->SkillCutFlag != 0;
	};
	// The type is compared by its beginning, so longer names that start the same way count too.
	// The option is not tied to one pupil: a single pupil with BookIdx above 0 and a cut-scene in
	// that place is enough for the warning.
	for (const BattleOptionRow& option : game.BattleOptions)
		if (option.BOFuncType.View().starts_with(EnumName(eBOFuncType::eBOFunc_JoinUseSkill)) &&
			option.BOFuncValue1 == kTogether &&
			game.FindUnit([&](const UnitRow& unit) { return hasCutScene(unit, option.BOFuncValue3); }))
			faults.Warn(content.sheets.PlaceOf(&option),
				"BOFuncValue3: Those who join at the same time would play the cut-scenes of this skill into each other. "
				"Let them use another skill, or write 1 into BOFuncValue1.");
}

/// In battle a fighter has each effect once: it belongs to the first skill that lists it, and the others go without.
template <class Row>
void CheckEffects(const CheckedContent& content, const Row& fighter, Faults& faults)
{
	// The keys are views into the BOList of the skill rows, so no text is copied, and the rows
	// must stay as they are meanwhile.
	std::map<std::string_view, int> owners; // skills by effect
	// Follows the order of the slots, as the first skill keeps an effect: try_emplace does not
	// replace an owner. If skill 11 lists "5/6" and skill 12 lists "6/7", effect 6 belongs to 11
	// and is reported at the row of 12. The same skill in two slots is no fault, because the owner
	// is then the skill itself.
	for (const int skillId : { fighter.SkillID1, fighter.SkillID2, fighter.SkillID3, fighter.SkillID4 })
		if (const UnitSkillRow* skill = content.sheets.Game().FindUnitSkill(skillId))
			for (const std::string_view effect : Split(skill->BOList.View(), '/'))
				if (const int owner = owners.try_emplace(effect, skillId).first->second; owner != skillId)
					faults.Add(content.sheets.PlaceOf(skill),
						Format(
							"BOList: Fighter {0} would use skill {1} without effect {2}, which its skill {3} has already. Give "
							"skill {1} a BattleOption row of its own.",
							fighter.ID, skillId, effect, owner));
}

void CheckTheme(const CheckedContent& content, const LobbyThemeRow& theme, Faults& faults)
{
	const std::string address = Format("LobbyTheme/{0}.prefab", theme.Prefab.View());
	// No number and a count of 0 are both passed over, so a theme is reported only if it has some
	// places, but too few: 3 places for a MaxNum of 5 are a fault.
	const std::optional<int> places = CountPlaces(content, address, "kCharPosList");
	if (places.value_or(0) > 0 && *places < theme.MaxNum)
		faults.Add(content.sheets.PlaceOf(&theme),
			Format("MaxNum: {0} pupils may stand here, and '{1}' has {2} places. Add objects named kCharPosList there, or lower "
				   "MaxNum.",
				theme.MaxNum, address, *places));
}

} // namespace

void CheckPupils(const CheckedContent& content, Faults& faults)
{
	for (const LobbyThemeRow& theme : content.sheets.Client().LobbyThemes)
		CheckTheme(content, theme, faults);
	CheckAwakening(content, faults);
	CheckAwakeningMaterials(content, faults);
	CheckJoiners(content, faults);
	// Takes every unit, also those with BookIdx 0 whom the PupilCheck below leaves out.
	for (const UnitRow& unit : content.sheets.Game().Units)
		CheckEffects(content, unit, faults);
	for (const BossRow& boss : content.sheets.Game().Bosss)
		CheckEffects(content, boss, faults);
	// One object for the whole run. A new one for each pupil would load the settings again and
	// forget the earlier pictures, so that no copy would be found.
	PupilCheck check(content, faults);
	for (const UnitRow& unit : content.sheets.Game().Units)
		if (unit.BookIdx > 0)
			check.Check(unit);
	for (const UnitWeaponRow& weapon : content.sheets.Game().UnitWeapons)
		check.Check(weapon);
}
