// A new pupil, made by one command in a copy of the sample, has to be everywhere that a pupil is.
#include "engine/core/Text.h"
#include "engine/widget/Label.h"
#include "game/rules/BookLists.h"
#include "game/rules/LobbyPlaces.h"
#include "game/ui/book/BookListPopups.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/summon/UIPortalPopup.h"
#include "tests/support/game/BattlePlayer.h"

#include <map>
#include <sstream>

#include <unistd.h>

namespace fs = std::filesystem;

// -B keeps Python from storing compiled modules. Python matches such a store to its source by time
// in whole seconds and by size, and an edit like #f29a3c to #f29a3d keeps the size, so a quick
// second run could otherwise load the old code.
#define PYTHON "/usr/bin/python3 -B" // Debian's own, which has numpy

namespace
{

// The test of the new pupil also gives this number as text to tools/new_pupil, so the two have to
// change together.
constexpr int kNika = 20;

/// The project's tools, to change something in them.
class Copy
{
public:
	Copy()
	{
		std::string name = DRAVIX_BUILD_DIR "/pupil-XXXXXX"; // links need the same disk
		// mkdtemp writes the real name over the six X in place, which is why the name is a string
		// of its own and not a literal.
		_folder = ::mkdtemp(name.data());
		fs::copy(DRAVIX_SOURCE_DIR "/tools", _folder / "tools", fs::copy_options::recursive);
	}
	/// And the content, beside what the build has made of both.
	void AddContent() const
	{
		// A hard link shares its bytes with the build's file. Removing or replacing a name in the
		// copy leaves the build alone, but writing into the file in place would reach it.
		const auto links = fs::copy_options::recursive | fs::copy_options::create_hard_links;
		fs::copy(DRAVIX_SOURCE_DIR "/content", _folder / "content", fs::copy_options::recursive);
		fs::copy(DRAVIX_BUILD_DIR "/content", _folder / "made", links);
		// The copy below makes only the last folder of its target, so game has to be there first.
		fs::create_directory(_folder / "game");
		fs::copy(DRAVIX_BUILD_DIR "/game/.made", _folder / "game/.made", links);
	}
	~Copy() { fs::remove_all(_folder); }
	// Two objects with one folder would both remove it, the first while the second still needs it.
	Copy(const Copy&) = delete;
	Copy& operator=(const Copy&) = delete;

	/// What the command says. It runs in the copy.
	std::string Run(const std::string& command) const
	{
		// The brackets make 2>&1 hold for the whole command, also for one such as "rm -r a && b",
		// so error messages come back in the same text. Nothing runs if the folder cannot be
		// entered.
		const std::string line = "cd '" + _folder.string() + "' && (" + command + ") 2>&1";
		// pclose waits for the command to end. Its exit code is dropped here, so callers can judge
		// a run only by what it said.
		const std::unique_ptr<FILE, int (*)(FILE*)> program(::popen(line.c_str(), "r"), ::pclose);
		std::string text;
		char part[4096];
		while (const size_t size = std::fread(part, 1, sizeof(part), program.get()))
			text.append(part, size);
		return text;
	}

	/// As the build does.
	std::string Pack() const
	{
		// The list parts its folders with semicolons. Each becomes a closing and an opening quote,
		// and the command adds the outermost two: BUILD/content/a;BUILD/content/b ends up as
		// 'made/a' 'made/b'.
		const std::string folders = Replace(
			Replace(Files(DRAVIX_BUILD_DIR "/content").Read("folders").value(), ";", "' '"), DRAVIX_BUILD_DIR "/content", "made");
		return Run("'" DRAVIX_BUILD_DIR "/tools/packer/packer' game content '" + folders + "'");
	}

	const fs::path& Folder() const { return _folder; }

private:
	fs::path _folder;
};

int PlaceOf(const std::vector<const UnitRow*>& units)
{
	// Without her in the list this gives its size, one past the last row.
	return static_cast<int>(std::ranges::find(units, kNika, &UnitRow::ID) - units.begin());
}

void SeeInLobbyAndAlbum(const fs::path& content)
{
	// The rows to tap come from her place in GetPlaceableUnits and GetBookUnits, so the lists on
	// the screen have to keep the order of these two for the taps to hit her.
	Player player({ .account = Account::Seasoned(), .scene = "Lobby", .content = content });
	player.Tap("BGChangeBtn");
	player.Tap("UnitTab");
	player.Tap(player.Row("kCharacterFList", PlaceOf(GetPlaceableUnits(player.Info()))));
	player.Tap("LobbyEditPopup/CloseBtn");
	player.Wait(1);
	EXPECT_NE(LobbyUIManager::Instance()->FindModel(kNika), nullptr);
	player.TakePicture("new-pupil-lobby");

	player.Open<UIBookUnitPopup>();
	player.Tap(*player.Row("kBookFList", PlaceOf(GetBookUnits(player.Info()))).FindBelow("kUnitSlot"));
	EXPECT_EQ(player.Read("BookUnitDetailPopup/Profile/kNameLabel"), "Nika");
	player.Wait(1);
	player.TakePicture("new-pupil");
}

/// Gives the names that the summons have introduced.
std::vector<std::string> SummonTen(Player& player)
{
	player.Open<UIPortalPopup>([](UIPortalPopup& popup) { popup.SetData(2); });
	player.Tap("SummonTen/kPortalButtonUnit");
	std::vector<std::string> names;
	while (!FManager::Instance().IsActiveUI(eScreen::PortalSummonResultPopup))
	{
		if (player.CanTap("kTouchBGBtn"))
		{
			// The name has to be read before the tap, which moves on from this pupil.
			names.push_back(player.Read("kUnitNameLabel"));
			player.Tap("kTouchBGBtn");
		}
		// The screen changes only as the game steps, so each turn of the loop steps once, whether
		// or not there was something to touch.
		player.Step();
	}
	player.Settle();
	player.Tap("kCloseBtn");
	return names;
}

void Fight(const fs::path& content)
{
	BattlePlayer player({ .account = Account::Seasoned(), .content = content });
	player.Start(101004, { .team = { kNika }, .level = 20 });
	player.WaitUntil([&] { return player.Sees("drt_quest_cutscene_20_3"); }, "the cut-scene of her third skill");
	player.Wait(1);
	player.TakePicture("new-pupil-cutscene");
	player.FightToTheEnd();
}

/// Of the code that makes each model.
std::map<std::string, std::string> DigestsOfModels(const Copy& copy)
{
	// Putting tools/models at the front of the path makes Python import the modules of this copy,
	// as Run has gone there. The answer is one line for each model, its name and its digest.
	const std::string text =
		copy.Run(PYTHON " -c 'import sys; sys.path[:0] = [\"tools/models\"]; from make_models import *; "
						"code = Code(HERE, MODELS); print(*(f\"{name} {digest(code, name)}\" for name in MODELS))'");
	std::map<std::string, std::string> digests;
	std::istringstream words(text);
	for (std::string name, digest; words >> name >> digest;)
		digests[name] = digest;
	return digests;
}

} // namespace

TEST(Changes, ConcernWhatIsMadeByThem)
{
	struct Case
	{
		// The text in old has to occur in the file, and changed takes its place. The names in
		// concerned stand in the order of the map, which is sorted.
		const char *file, *old, *changed;
		std::vector<std::string> concerned;
	};
	// The second case changes only a remark in the Python code, so no digest may move. The fourth
	// changes code without changing what it does, and still counts as a change of that one place.
	const Case cases[] = {
		{ "characters", "#f29a3c", "#f29a3d", { "104_mika" } },
		{ "habits", "# sees to her bow", "# looks at her bow", {} },
		{ "sittings", "CHEERS = {", "CHEERS = {\"104_mika\": None,", { "104_mika" } },
		{ "places", "class Terrace(Place):", "class Terrace(Place, object):", { "902_terrace" } },
		{ "skies", "seed=14", "seed=15", { "sky_afternoon" } },
		{ "glb", "import struct", "import struct\nstruct.error.seen = True", { "everything" } },
	};
	const Copy copy;
	const std::map<std::string, std::string> before = DigestsOfModels(copy);
	ASSERT_GT(before.size(), 20u);
	for (const Case& c : cases)
	{
		const Files tools(copy.Folder() / "tools/models");
		const std::string file = std::string(c.file) + ".py", code = tools.Read(file).value();
		// If the text were gone from the file, nothing would be changed, and the case that expects
		// no model would pass without testing a thing.
		ASSERT_NE(code.find(c.old), std::string::npos) << c.old;
		tools.Write(file, Replace(code, c.old, c.changed));
		std::vector<std::string> concerned;
		for (const auto& [name, digest] : DigestsOfModels(copy))
			if (digest != before.at(name))
				concerned.push_back(name);
		// A change that reaches all models is written as one word, so that the table need not list
		// them and stays right when a pupil is added.
		if (concerned.size() == before.size())
			concerned = { "everything" };
		EXPECT_EQ(concerned, c.concerned) << c.file;
		// The cases share one copy, so the file goes back to what it was; the next case would
		// otherwise be blamed for this change too.
		tools.Write(file, code);
	}
}

TEST(Slips, NameTheRowAndWhatThereIs)
{
	const std::string pictures = "tools/theme/make_pictures.py '" DRAVIX_SOURCE_DIR "/content' pictures";
	const struct
	{
		// Replacing right with wrong makes the slip; said is a part of the message that must
		// follow.
		const char *file, *right, *wrong;
		std::string maker;
		const char* said;
	} cases[] = {
		{ "theme/illustrations", "(\"dawn\", \"gate\"", "(\"dawnn\", \"gate\"", pictures,
			": There is no 'dawnn' in LIGHTS. Did you mean 'dawn'? There are day, spring" },
		{ "theme/illustrations", "107_yoru/Rest 111_noir", "107_yoru/Rest 111_nori", pictures,
			"There is no '111_nori' in FACES. Did you mean '111_noir'?" },
		{ "theme/icons", "(\"cut-diamond\", SKY, 5)", "(\"cut-diamond\", SKY, 4)", pictures,
			": STORE['gems_4']: There is no 4 in HEAPS. There are 1, 2, 3, 5." },
		{ "theme/icons", "(\"cut-diamond\", SKY, 5)", "(\"cut-diamond\", SKI, 5)", pictures,
			": There is no 'SKI'. Did you mean 'SKY'?" },
		{ "models/characters", "WeaponLook(\"hammer\"", "WeaponLook(\"teapot\"", "tools/models/make_models.py models 104_mika",
			": There is no weapon 'teapot'. There are " },
		{ "models/characters", "pupil=\"star\"", "pupil=\"stare\"", "tools/models/make_models.py models 104_mika",
			": There is no pupil 'stare'. There are star, slit." },
	};
	const Copy copy;
	const Files tools(copy.Folder() / "tools");
	for (const auto& each : cases)
	{
		const std::string file = std::string(each.file) + ".py", code = tools.Read(file).value();
		ASSERT_NE(code.find(each.right), std::string::npos) << each.right;
		tools.Write(file, Replace(code, each.right, each.wrong));
		const std::string said = copy.Run(PYTHON " " + each.maker);
		// The message has to begin with the file that holds the slip, not with the tool that came
		// upon it.
		EXPECT_TRUE(said.starts_with("tools/" + file + ":")) << said;
		EXPECT_NE(said.find(each.said), std::string::npos) << said;
		// Several cases use the same file, and each must see its own slip alone.
		tools.Write(file, code);
	}
}

TEST(NewPupil, IsMadeByOneCommandAndPlayed)
{
	// The steps follow the build: the command writes the sources of the pupil, the makers turn
	// them into files under made, Pack puts these into game, and only then can the game be played
	// from there.
	const Copy copy;
	copy.AddContent();
	EXPECT_NE(copy.Run("tools/new_pupil 20 nika --like toru").find("Nika is pupil 20"), std::string::npos);
	const std::string models = copy.Run(PYTHON "  tools/models/make_models.py made/models");
	EXPECT_TRUE(models.starts_with("121_nika")) << models;
	// The maker says one line for each model it makes. One line means that her coming left the
	// digests of the others as they were.
	EXPECT_EQ(std::ranges::count(models, '\n'), 1) << "the others have not changed: " << models;
	copy.Run(PYTHON "  tools/sounds/make_sounds.py made/sounds/source battle");
	copy.Run(PYTHON "  tools/sounds/make_sounds.py made/sounds/source voice");
	// With the folder gone, the maker fills a new one and does not write through links to the
	// build's files.
	copy.Run(
		"rm -r made/directors && " PYTHON " tools/directors/make_directors.py content/tables made/models/source made/directors");
	copy.Run("rm -r made/pictures && " PYTHON " tools/theme/make_pictures.py content made/pictures");
	const std::string said = copy.Pack();
	EXPECT_EQ(said.find("121_nika"), std::string::npos) << said;
	// She was made like toru and still borrows the pictures, and the packer is expected to say so.
	EXPECT_NE(said.find("Pupil 20 still has the pictures of 110_toru"), std::string::npos) << said;

	const fs::path content = copy.Folder() / "game";
	SeeInLobbyAndAlbum(content);
	{
		// The block ends this player before Fight makes its own, so the two never exist together.
		Player player({ .account = Account::Seasoned().Goods(eGOODSTYPE::CASH, 30000), .scene = "Lobby", .content = content });
		bool hasCome = false;
		// Who comes is not fixed, so she gets up to ten rounds, and the first that brings her ends
		// the loop.
		for (int summons = 0; summons < 10 && !hasCome; summons++)
			hasCome = std::ranges::count(SummonTen(player), "Nika") > 0;
		EXPECT_TRUE(hasCome);
	}
	Fight(content);
}
