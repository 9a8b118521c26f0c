/*
 * Compares names written in one place with what exists in another, and reports each mismatch as a
 * fault instead of stopping. Table cells are turned into addresses through the patterns in
 * kNamedFiles and looked up in KnownContent. Screens are compared in both directions, from the
 * enum to classes and templates and from classes back to the enum. Animation files are read in two
 * stages: clips are gathered first, then controllers and timelines are held against them.
 * ChecksVersion condenses the patterns and screen names into a text that changes with them.
 */
#include "tools/packer/ContentCheck.h"

#include "engine/animation/ClipFile.h"
#include "engine/animation/Controller.h"
#include "engine/animation/Timeline.h"
#include "engine/asset/ModelFile.h"
#include "engine/scene/Class.h"
#include "game/tables/SoundTable.h"
#include "schema/ScreenNameEnums.h"

#include <algorithm>

#include <pugixml.hpp>

// Tables --------------------------------------------------------------------------------------------------------------

namespace
{

/// Begin an address that is the name of a sprite, or the key of a text.
constexpr std::string_view kSprite = "sprite ";
// Both prefixes end in a space, which CheckFilesOfTables uses to part the kind from the name in
// its message.
constexpr std::string_view kText = "text ";

// One pattern for the rows of one sheet. Several entries may share a sheet, and each is checked on
// its own, so one row can give several faults.
struct NamedFile
{
	const TableInfo& table;
	const char* sheet;
	/// {Icon} is the cell of that column. A row in which it is empty names no file.
	const char* address;
	// Null means that the pattern holds for every row of the sheet.
	bool (*applies)(const CsvRow& row) = nullptr;
};

// Limits a pattern to rows with a positive BookIdx; for 0 or less, the pictures tied to this
// condition are not asked for.
bool IsInBook(const CsvRow& row) { return row.Number<int>("BookIdx") > 0; }

// A pattern must end as the asset's address does. Where the cell holds the ending itself, as in
// "Sound/{BGM}", none is added; where it holds a bare name, the pattern adds ".png", ".prefab" or
// ".txt". Entries with opposite conditions split one column between two places: a UnitSkill icon
// is a sprite for Aura and a file for other button types.
const NamedFile kNamedFiles[] = {
	// Units; their models, weapons and event files are the business of FigureCheck
	{ GameTable::Info, "Unit", "Icon/Char/MainSlot/{Icon}.png" },
	{ GameTable::Info, "Unit", "Icon/Char/BattleUnit/{Icon}.png" },
	{ GameTable::Info, "Unit", "Icon/Char/Piece/{Icon}.png", IsInBook },
	{ GameTable::Info, "Unit", "Icon/Char/ListSlot/{Icon}.png", IsInBook },
	{ GameTable::Info, "Unit", "Icon/Char/Set/{Icon}.png", IsInBook },
	{ GameTable::Info, "Unit", "Icon/Char/Portal/{Icon}.png", IsInBook },
	{ GameTable::Info, "Unit", "Icon/Char/Full/{Icon}.png", IsInBook },
	{ GameTable::Info, "Unit", "Icon/Char/Cheer/{Icon}.png", IsInBook },
	{ GameTable::Info, "Unit", "Icon/Char/Glad/{Icon}.png", IsInBook },
	{ GameTable::Info, "Unit", "Icon/Char/Rest/{Icon}.png", IsInBook },
	{ GameTable::Info, "Unit", "Icon/Char/Arrival/{Icon}.png", IsInBook },
	{ GameTable::Info, "Boss", "Icon/Char/MainSlot/{Icon}.png" },
	{ GameTable::Info, "UnitSkill", "Icon/SkillIcon/{Icon}.png",
		[](const CsvRow& row) { return row.Number<eActionBtnType>("SkillBtnType") != eActionBtnType::Aura; } },
	{ GameTable::Info, "UnitSkill", "sprite {Icon}",
		[](const CsvRow& row) { return row.Number<eActionBtnType>("SkillBtnType") == eActionBtnType::Aura; } },
	{ GameTable::Info, "UnitWeapon", "Icon/Weapon/{Icon}" },
	{ GameTable::Info, "UnitWeapon", "Icon/Weapon/{LargeIcon}" },
	{ GameTable::Info, "UnitWeapon", "Icon/Weapon/{LongIcon}" },
	{ GameTable::Info, "UnitRelation", "{StoryID}.txt" },
	{ GameClientTable::Info, "AniSound", "Sound/{Sound}" },
	{ GameClientTable::Info, "EffectTbL", "{EffectPrefab}.prefab" },
	{ GameClientTable::Info, "EffectTbL", "{Sound}" },
	// Stages
	{ GameTable::Info, "Stage", "BackGround/DravixBackGround/{BackgroundScene}.prefab" },
	{ GameTable::Info, "Stage", "BackGround/DravixLevel/{LevelPB}.prefab" },
	{ GameTable::Info, "Stage", "Sound/{BGM}" },
	{ GameTable::Info, "ArenaPvP", "BackGround/DravixBackGround/{BackgroundScene}.prefab" },
	{ GameTable::Info, "ArenaPvP", "BackGround/DravixLevel/{LevelPB}.prefab" },
	{ GameTable::Info, "ArenaPvP", "Sound/{BGM}" },
	{ GameTable::Info, "ArenaPvP", "sprite {Icon}" },
	{ GameTable::Info, "TacticsReward", "sprite {Icon}" },
	{ GameTable::Info, "RogueliteCard", "Icon/SkillIcon/{Icon}.png" },
	{ GameTable::Info, "Stage", "{StoryStartID}.txt" },
	{ GameTable::Info, "Stage", "{StoryEndID}.txt" },
	{ GameTable::Info, "StageMonster", "*/SkillPath/IntroPath/{BossIntro}.prefab" },
	{ GameTable::Info, "StageMonster", "*/SkillPath/DiePath/{BossDie}.prefab" },
	{ GameClientTable::Info, "StageChapter", "Icon/GameMode/{Img}" },
	{ GameClientTable::Info, "StageEpisode", "Icon/GameMode/{Img}" },
	{ GameClientTable::Info, "StageEpisode", "Icon/GameMode/{BlurImg}" },
	// Items and shops
	{ GameTable::Info, "ItemTbL", "Icon/Item/{Icon}" },
	{ GameTable::Info, "Artifacts", "Icon/Artifacts/{Icon}" },
	{ GameTable::Info, "ArtifactsCreate", "Icon/Artifacts/{Icon}" },
	{ GameTable::Info, "RankReward", "Icon/RewardIcon/{Icon}.png" },
	{ GameTable::Info, "SchoolRaidRwd", "Icon/RewardIcon/{SchoolRwdIcon}.png" },
	{ GameTable::Info, "Achieve", "Icon/RewardIcon/{IconImage}.png" },
	{ GameClientTable::Info, "PortalSummon", "sprite {SummonTabImg}" },
	{ GameTable::Info, "Store", "Icon/Store/{Icon}.png" },
	{ GameClientTable::Info, "PortalSummon", "{SummonBGImg1}.png" },
	{ GameClientTable::Info, "PortalSummon", "{SummonBGImg2}.png" },
	// The lobby
	{ GameClientTable::Info, "Banner", "Temp/L/{BGimg}.png",
		[](const CsvRow& row) { return row.Number<eBannerType>("Type") == eBannerType::Lobby_Popup; } },
	{ GameClientTable::Info, "Banner", "Temp/S/{BGimg}.png",
		[](const CsvRow& row) { return row.Number<eBannerType>("Type") == eBannerType::Lobby_Rolling; } },
	{ GameClientTable::Info, "LobbyTheme", "Icon/LobbyTheme/{Icon}" },
	{ GameClientTable::Info, "LobbyTheme", "LobbyTheme/{Prefab}.prefab" },
	{ GameClientTable::Info, "Guide", "Icon/Guide/{Icon}.png" },
	{ GameClientTable::Info, "SchoolChatEmoticon", "Icon/Emoticon/{Icon}" },
	{ GameClientTable::Info, "SchoolEmblem", "{Icon}" },
	{ GameClientTable::Info, "EventStory", "{StoryID1}.txt" },
	{ GameClientTable::Info, "EventStory", "{StoryID2}.txt" },
	{ GameTable::Info, "LoginReward", "Icon/LoginReward/{BGimg}.png" },
	{ GameTable::Info, "Pass", "Icon/Pass/{BGimg}.png" },
	{ GameTable::Info, "UserMark", "Icon/User/{Image}.png",
		[](const CsvRow& row) { return row.Number<eREWARDTYPE>("GroupID") == eREWARDTYPE::USERMARK; } },
	{ GameTable::Info, "UserMark", "Icon/Char/MainSlot/{Image}.png",
		[](const CsvRow& row) { return row.Number<eREWARDTYPE>("GroupID") == eREWARDTYPE::UNIT; } },
	{ SoundTable::Info, "Sound", "Sound/{Path}" },
	// Texts whose keys the game puts together
	{ GameTable::Info, "AccountOption", "text {Type}_{Condition}_Name" },
	{ GameTable::Info, "AccountOption", "text {Type}_{Condition}_Desc" },
	{ GameTable::Info, "ArenaPvP", "text ArenaTierType_{TierMain}" },
	{ GameTable::Info, "EventSet", "text Event_Story_Name_{EventID}" },
	{ GameTable::Info, "EventSet", "text Event_Story_Desc_{EventID}" },
	{ GameTable::Info, "EventSet", "Temp/S/BN_Evtb_S_{EventID}.png" },
	{ GameTable::Info, "EventSet", "Temp/L/BN_Evb_L_{EventID}.png" },
	{ GameTable::Info, "EventSet", "Temp/L/BN_Evc_L_{EventID}.png" },
	{ GameTable::Info, "EventSet", "Temp/L/BN_Evs_L_{EventID}.png" },
	{ GameTable::Info, "GuerrillaLogin", "text GuerrillaLogin_{ID}" },
	{ GameTable::Info, "GuerrillaLogin", "Icon/LoginReward/GuerrillaLogin_{ID}.png" },
	{ GameTable::Info, "Monthly", "text Monthly_Desc_{ID}" },
	{ GameTable::Info, "Monthly", "Icon/RewardIcon/Monthly_Icon_{ID}.png" },
	{ GameTable::Info, "SchoolLevel", "text SchoolLevelBonus_{Level}" },
};

// Fills each {Column} with the cell of that name. With Type "HP" and Condition "3", "text
// {Type}_{Condition}_Name" first becomes "text HP_{Condition}_Name" and then "text HP_3_Name". The
// pattern is taken by value because it is rewritten in place.
std::string AddressIn(const CsvRow& row, std::string address)
{
	for (size_t open = address.find('{'); open != std::string::npos; open = address.find('{', open))
	{
		const size_t close = address.find('}', open);
		const std::string cell = row.Text(address.substr(open + 1, close - open - 1));
		// One empty cell empties the whole address, even if other columns are filled. The caller
		// then skips the row.
		if (cell.empty())
			return {};
		address.replace(open, close - open + 1, cell);
		// Goes on behind the inserted text, so a brace within a cell is not taken for a column.
		open += cell.size();
	}
	return address;
}

// Expects an address that AddressIn has filled. The prefix decides which of the three lists in
// KnownContent is asked.
bool IsThere(const std::string& address, const KnownContent& known)
{
	// With missesPictures set, the list of sprites is not consulted and each sprite counts as
	// there.
	if (address.starts_with(kSprite))
		return known.missesPictures || known.sprites.contains(address.substr(kSprite.size()));
	// An empty list of texts means that there is nothing to compare with, so no text is reported.
	if (address.starts_with(kText))
		return known.texts.empty() || known.texts.contains(address.substr(kText.size()));
	// "*/" stands for any figure's folder.
	const auto fits = [&](const std::string& file) { return file.ends_with(std::string_view(address).substr(1)); };
	return known.files.contains(address) || (address[0] == '*' && std::ranges::any_of(known.files, fits));
}

} // namespace

// Joins the contents of both lists into one text. Of each entry only the sheet and the pattern go
// in; a change to its condition alone leaves the text as it was.
std::string ChecksVersion()
{
	std::string version = "checks 9"; // one more with each new check of GameChecks.h
	for (const NamedFile& named : kNamedFiles)
		version.append(named.sheet).append(named.address);
	// CheckScreens depends on these names, so a new or renamed screen must give a new version too.
	for (const EnumEntry& screen : IndexOf<eScreen>().Entries())
		version += screen.name;
	return version;
}

/// Where an author puts what the game will find at the address.
static std::string Cure(const std::string& address)
{
	// The first match wins, so narrow cases stand before broad ones. The texts have no full stop,
	// because the caller goes on with ", or correct the cell."
	if (address.starts_with(kSprite))
		return "Add a drawing of this name to an atlas";
	if (address.starts_with(kText))
		return "Add it to StringTable";
	// "120.txt" becomes 'Story/120.story': the four characters of the ending are cut off.
	if (address.ends_with(".txt"))
		return "Write 'Story/" + address.substr(0, address.size() - 4) + ".story'";
	// Has to come before the test for ".png", which would catch most of these addresses and give
	// the general advice.
	if (address.starts_with("Icon/Char/") || address.starts_with("Icon/Weapon/"))
		return "Let tools/models/portraits.py draw it (see docs/recipes.md)";
	if (address.ends_with(".png"))
		return "Add it, or let tools/theme draw it (see docs/content.md)";
	return "Add it";
}

// Runs each pattern over each row of its sheet. A fault is placed at the row in the sheet, not at
// the missing file, since either of them may be what needs correcting.
void CheckFilesOfTables(const Sheets& sheets, const KnownContent& known, Faults& faults)
{
	for (const NamedFile& named : kNamedFiles)
	{
		for (const CsvRow& row : sheets.Csv(named.table).Rows(named.sheet))
		{
			// An empty address stands for two cases: the condition rules the row out, or a cell
			// that the pattern needs is empty. Neither is a fault.
			const std::string address = !named.applies || named.applies(row) ? AddressIn(row, named.address) : std::string();
			if (address.empty() || IsThere(address, known))
				continue;
			const bool isNamed = address.starts_with(kSprite) || address.starts_with(kText);
			// For "sprite Foo" this is 7, which gives "There is no sprite 'Foo'."; for a file it
			// is 0 and the whole address is quoted.
			const size_t name = isNamed ? address.find(' ') + 1 : 0;
			faults.Add(sheets.PlaceOf(row),
				"There is no " + (isNamed ? address.substr(0, name) : "file ") + "'" + address.substr(name) + "'. " +
					Cure(address) + ", or correct the cell.");
		}
	}
}

// Screens -------------------------------------------------------------------------------------------------------------

void CheckScreens(const KnownContent& known, Faults& faults)
{
	const ClassInfo* base = ClassInfo::Find("FComponent");
	// Uses base without a test, so it may only be called once base is known to be set. The
	// condition below makes sure of that by testing base first.
	const auto isScreen = [base](const ClassInfo* type) {
		return type->IsA(*base) && type->Name().starts_with("UI") && type->Name().ends_with("Popup");
	};
	if (!base || std::ranges::none_of(ClassInfo::All(), isScreen))
		return; // a packer without the game's screens
	const Place list{ "schema/enums/ScreenName.schema" };
	// From the enum to the program: a member ShopPopup needs the class UIShopPopup and the
	// template "UI/Prefab/Popup/ShopPopup.prefab". The first entry is left out. One fault covers
	// both needs, whichever of them is unmet.
	for (const EnumEntry& screen : IndexOf<eScreen>().Entries().subspan(1))
	{
		const std::string name(screen.name);
		const std::string address = "UI/Prefab/Popup/" + name + ".prefab";
		const ClassInfo* type = ClassInfo::Find("UI" + name);
		if (!type || !type->IsA(*base) || !known.files.contains(address))
			faults.Add(list, name + " needs the class UI" + name + " and the template '" + address + "'.");
	}
	// The other way round: a class UIShopPopup must have a member ShopPopup. A name that the enum
	// does not know comes back as None.
	for (const ClassInfo* type : ClassInfo::All())
		if (const std::string& name = type->Name(); isScreen(type))
			if (EnumFromName<eScreen>(name.substr(2)) == eScreen::None)
				faults.Add(list, "The screen " + name + " is no member of eScreen. Add '" + name.substr(2) + "'.");
}

// Animations ----------------------------------------------------------------------------------------------------------

static void CheckTimeline(const std::string& address, const std::string& text, const std::vector<ClipPtr>& clips,
	const KnownContent& known, Faults& faults)
{
	// The text is read twice: ReadTimeline yields the clips that the timeline brings along, and
	// the XML document yields the position of each element, from which the line of a fault is
	// counted.
	const TimelinePtr timeline = ReadTimeline(text);
	pugi::xml_document document;
	document.load_buffer(text.data(), text.size());
	for (const pugi::xpath_node found : document.select_nodes("//clip[@play or @sound]"))
	{
		const Place place{ address, Faults::LineAt(text, found.node().offset_debug()) };
		// An attribute that is absent reads as an empty string, so an element with only a sound
		// passes the test for clips, and the other way round.
		const std::string play = found.node().attribute("play").value();
		const std::string sound = found.node().attribute("sound").value();
		const auto isPlayed = [&](const ClipPtr& clip) { return clip->name == play; };
		if (!play.empty() && std::ranges::none_of(timeline->clips, isPlayed) && std::ranges::none_of(clips, isPlayed))
			faults.Add(place, "Neither this timeline nor a model or clip file has a clip '" + play + "'.");
		if (!sound.empty() && !known.HasFile(sound))
			faults.Add(place, "There is no sound '" + sound + "'.");
	}
}

// The order of the passes matters. Clips from ".anim" and ".model" files must all be gathered
// before controllers and timelines are read, or names that exist would be reported as missing.
void CheckAnimations(const KnownContent& known, const std::function<std::string(const std::string&)>& readAsset, Faults& faults)
{
	// The try block stands inside the loop, so a file that cannot be read becomes one fault and
	// the next file still gets its turn.
	const auto forEach = [&](std::string_view ending, const auto& check) {
		for (const std::string& address : known.files)
			try
			{
				if (address.ends_with(ending))
					check(address, readAsset(address));
			}
			catch (const std::exception& error)
			{
				faults.Add({ address }, error.what());
			}
	};
	std::vector<ClipPtr> clips; // one of each name
	std::set<std::string> names;
	// The first clip of a name is kept and later ones are dropped. As clip files are read before
	// models, a clip file wins over a model.
	const auto add = [&](ClipPtr clip) {
		if (names.insert(clip->name).second)
			clips.push_back(std::move(clip));
	};
	forEach(".anim", [&](const std::string&, const std::string& text) { std::ranges::for_each(ReadClips(text), add); });
	// The model is declared in the loop's head so that it outlives the walk over its clips, which
	// are moved out of it.
	forEach(".model", [&](const std::string&, const std::string& bytes) {
		for (Model model = ReadModel(AssetBytes(bytes, nullptr)); Clip & clip : model.clips)
			add(std::make_shared<const Clip>(std::move(clip)));
	});
	// The controller itself is not kept. Reading it against the clips is the check, and forEach
	// turns an exception into a fault.
	forEach(".controller", [&](const std::string&, const std::string& text) { ReadController(text, clips); });
	forEach(".timeline",
		[&](const std::string& address, const std::string& text) { CheckTimeline(address, text, clips, known, faults); });
}
