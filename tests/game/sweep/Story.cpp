/*
 * Lists visits to the story player and to its skip, log and word popups. They share one script,
 * loaded by Prologue, which the player reads by tapping while the log takes lines out of it
 * directly. The word popup needs the scenario table, so LoadGlossary loads it before the popup is
 * filled.
 */
#include "Sweep.h"
#include "game/ui/story/ScenarioMgr.h"
#include "game/ui/story/StoryPopups.h"
#include "game/ui/story/UIStoryPopup.h"

static std::shared_ptr<VisualNovelInfo> Prologue()
{
	// The script is used unchecked, so it has to load. Its titles and summary are then overwritten
	// with localized texts.
	const auto script = ScenarioMgr::Instance().LoadScript("Story_101001");
	script->MainTitle = Text("CTbl_StageChapter_Name_103");
	script->SubTitle = Text("Story_Prologue");
	script->Summary = Text("CTbl_StageChapter_Prologue_102");
	return script;
}

static void LoadGlossary(Player& player)
{
	// The loading is a coroutine, so it is awaited here; the popup would otherwise be filled
	// before the words are there.
	player.Await([]() -> Task { co_await ScenarioMgr::Instance().LoadTable(FLocalizeString::Instance().Language()); }());
}

/// Taps on until that many lines have been said, or for 0 until the choice shows.
static ScreenVisit::Act ReadOn(std::size_t lines)
{
	return [lines](Player& player) {
		const UIStoryPopup& popup = *player.Screen<UIStoryPopup>();
		// Gives up after 200 taps, about 40 seconds of waiting, so a story that never gets there
		// can't hold up the sweep.
		for (int taps = 0; taps < 200 && (lines > 0 ? popup.Backlog().size() < lines : !player.Sees("kFSlots")); ++taps)
		{
			player.TapAt({ 0.5f, 0.7f });
			player.Wait(0.2f);
		}
		// After the wanted line the text gets four seconds to finish, while a choice is looked at
		// straight away.
		player.Wait(lines > 0 ? 4 : 0);
	};
}

static void SetStory(UIStoryPopup& popup) { popup.SetStoryData(Prologue()); }

static void SetBacklog(UIStoryLogPopup& popup)
{
	const auto script = Prologue();
	std::vector<const VN_Talk*> talks;
	// Takes the first five spoken lines and passes over other commands. The pointers lead into the
	// script's own data, so the script is handed over with them and must live as long as they are
	// used.
	for (const auto& command : script->Data)
		if (const auto* talk = dynamic_cast<const VN_Talk*>(command.get()); talk != nullptr && talks.size() < 5)
			talks.push_back(talk);
	popup.SetData(script, talks, {});
}

static const Visits visits = {
	Visit<UIStoryPopup>(SetStory).WithItsOwnPlace().Then(ReadOn(3)),
	Visit<UIStoryPopup>(SetStory).As("Choice").WithItsOwnPlace().Then(ReadOn(0)),
	Visit<UIStorySkipPopup>([](auto& popup) { popup.SetData(*Prologue(), {}, {}); }),
	Visit<UIStoryLogPopup>(SetBacklog),
	Visit<UIStoryWordPopup>([](auto& popup) { popup.SetData(ScenarioMgr::Instance().ScenarioTrems()); })
		.Given(LoadGlossary)
		.Then([](Player& player) { player.Tap("kRightBtn"); }),
};
