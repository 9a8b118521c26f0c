/*
 * Plays the game by chance through its touch input and its back key. Each act is a tap, a drag or
 * a back press followed by a pause, and now and then a battle is watched to its end. Taps are
 * drawn by weight: an object loses appeal with every touch, while an errand handed out in the
 * lobby makes one row of buttons tempting for a while. The pause also types text, counts battle
 * results and restarts a game that was left. The last actions are kept for failure messages, and
 * at the end stand helpers that read settings and look for contradictions in an account.
 */
#include "Monkey.h"

#include "engine/asset/Assets.h"
#include "engine/core/Text.h"
#include "engine/render/Renderer.h"
#include "engine/widget/UIEvents.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/screens/CommonUIManager.h"
#include "game/state/ItemData.h"
#include "tests/support/game/Sight.h"

// Typed by Pause into whatever field wants text. Among them are nothing at all, markup, broken
// placeholders, a number too large for 32 bits, a character that turns the writing direction, and
// a very long word.
static const char* const kWords[] = { "Momo", "", " ", "[FF0000]red[-", "{0}{", "9999999999", "-1", "학교😀\u202E",
	"WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW" };

/// Buttons, by the ends of their names, that lead where chance alone seldom gets: an errand makes one row tempting.
static const std::vector<std::string_view> kErrands[] = {
	{ "BattleBtn", "kAutoSetBtn", "StartBtn" },
	{ "BattleBtn", "kAutoSetBtn", "StartBtn", "kBattleSkipBtn", "kAutoBattleBtn" },
	{ "ArenaBtn", "SearchBtn", "kYesBtn", "kAutoSetBtn", "kArenaSaveBtn", "ReadyBtn", "StartBtn" },
	{ "CharBtn", "UpgradeTab", "UpTab", "SkillTab", "kAutoSelectItemToggle", "kAutoFillBtn", "AutoFillMaterialBtn",
		"kIncreaseBtn", "UpBtn" },
	{ "kSchoolObj", "ClubBtn" },
};

static constexpr float kLongFrame = 1.0f / 3; // the world counts no more game time for one frame

static FComponent* TopScreen() { return FManager::Find() ? FManager::Find()->GetLastActiveUI() : nullptr; }

static bool IsFighting() { return BattleManager::Find() && !BattleManager::Find()->IsGameEnded(); }

/// The back key does not leave a battle, and chance alone seldom finds these three in a row.
static Object* WayOutOfBattle(Player& player)
{
	// The deepest popup comes first. Called again and again, this taps the pause button, then the
	// leave button, then the confirmation; with the order reversed, a pause button still in reach
	// would be tapped forever.
	if (IsFighting())
		for (const char* button :
			{ "MessagePopup/kYesBtn", "MessagePopup/kLossBtn", "GamePausePopup/LeaveBtn", "DravixPlayPopup/PauseBtn" })
			if (player.CanTap(button))
				return player.Find(button);
	return nullptr;
}

void Monkey::Act()
{
	// The upper bound of Range is never drawn, as the indexing of the arrays relies on. So the
	// mode is drawn anew about once in 50 acts, and comes out smooth one time in 16.
	if (_random.Range(0, 50) == 0)
		_isSmooth = _random.Range(0, 16) == 0;
	// WatchBattle fails the run when a battle goes on too long, so previews are kept out of it.
	const bool canEnd = IsFighting() && BattleManager::Instance().BattleType() != eBattleType::QUEST_PREVIEW;
	if (canEnd && _random.Range(0, 20) == 0)
		WatchBattle();
	// Lowered before it is read, so an eagerness of 40 gives 39 acts that are sure to be taps. A
	// battle ends it at once.
	_eagerFor = IsFighting() ? 0 : std::max(0, _eagerFor - 1);

	const int dice = _random.Range(0, 100);
	if (dice < 80 || _eagerFor > 0)
		Tap();
	else if (dice < 88)
		Drag();
	else
		PressBack();
	// Mostly he waits for the game, but one time in four he is quicker than any animation.
	Pause(_random.Range(0, 4) == 0 ? 0.1f : 0.7f);
}

void Monkey::FindLobby()
{
	constexpr int kTries = 600;
	for (int tries = 0; tries < kTries; ++tries)
	{
		const FComponent* top = TopScreen();
		if (top && top->Owner().Name().starts_with("MainPopup") && !CommonUIManager::Instance().IsBlocked() &&
			_player.CanTap("BattleBtn"))
		{
			// Half of the visits to the lobby bring an errand. Without eagerness the chosen row
			// has no effect. Clearing the touches gives each button of the row its full appeal
			// again.
			_eagerFor = _random.Range(0, 2) == 0 ? 40 : 0;
			_errand = kErrands[_random.Range(0, static_cast<int>(std::size(kErrands)))];
			_errandTouches.clear();
			return;
		}
		// Outside a battle two tries in three press back; the random taps are for screens that the
		// back key does not close.
		if (Object* wayOut = WayOutOfBattle(_player))
			Tap(wayOut);
		else
			_random.Range(0, 3) == 0 ? Tap() : PressBack();
		Pause(1);
	}
	_player.Fail("There is no way back to the lobby.\n" + Trail());
}

void Monkey::WatchBattle()
{
	// Counts turns of the loop, not seconds: 4000 long frames would make about 22 minutes of game
	// time.
	constexpr int kMostFrames = 4000;
	Note("watch the battle");
	for (int frames = 0; IsFighting(); ++frames)
	{
		if (frames == kMostFrames)
			_player.Fail("The battle does not end.\n" + Trail());
		BattleManager& battle = BattleManager::Instance();
		const FComponent* top = TopScreen();
		// Something lies over the battle. Only every fourth turn tries to close it, and the turns
		// between let time run on.
		if (top && top->Screen() != eScreen::DravixPlayPopup && frames % 4 == 0)
			_random.Range(0, 3) == 0 ? Tap() : PressBack();
		else if (battle.IsWaitingForChoice() && battle.AutoType() != eBattleAutoType::FULL)
			battle.SetAuto();
		else
			LongFrame(kLongFrame);
	}
}

std::string Monkey::Trail() const { return Join(std::vector(_trail.begin(), _trail.end()), "\n"); }

// The weight of an object in the draw of Choose. An errand's button starts at 20 and falls to 10
// after one tap, others go from 1 to 1/2 to 1/3. Errands count touches by name, so equally named
// buttons share one count, and the rest count by path.
float Monkey::Appeal(const Object& object)
{
	const std::string& name = object.Name();
	const std::string path = object.Path();
	if (_eagerFor > 0 && std::ranges::any_of(_errand, [&](std::string_view end) { return name.ends_with(end); }))
		return 20.0f / static_cast<float>(1 + _errandTouches[name]);
	// While an errand lasts, the top bar is nearly ruled out, as it would lead away from the row.
	if (_eagerFor > 0 && path.find("TopBar") != std::string::npos)
		return 0.001f;
	if (name == "kYesBtn" &&
		_player.SeesText(Text("LobbyPopupMenu_Btn_GoDesktop"))) // a restart costs as much as a hundred actions
		return 0.001f;
	return 1.0f / static_cast<float>(1 + _touches[path]);
}

Object* Monkey::Choose()
{
	// A weighted shuffle, so that only the first few need the costly hit test.
	std::vector<std::pair<float, Widget*>> drawn;
	// The smallest value wins, and the chance to win is proportional to the weight: 20 against 1
	// comes first 20 times in 21. The lower bound of the draw keeps the logarithm finite.
	for (Widget* widget : _player.GetWorld().FindAll<Widget>())
		if (widget->Owner().Find<TouchListener>())
			drawn.emplace_back(-std::log(_random.Float(1e-6f, 1)) / Appeal(widget->Owner()), widget);
	// Sorts by the drawn value alone. Comparing the pointers as well would let memory addresses
	// decide ties, and runs with one seed could differ.
	std::ranges::stable_sort(drawn, {}, &std::pair<float, Widget*>::first);
	for (const auto& [rank, widget] : drawn)
		if (IsSeen(*widget) && WhyOutOfReach(widget->Owner()).empty())
			return &widget->Owner();
	return nullptr;
}

// One tap in ten goes to a random pixel, as does one for which Choose finds nothing.
void Monkey::Tap() { Tap(_random.Range(0, 10) == 0 ? nullptr : Choose()); }

void Monkey::Tap(Object* object)
{
	if (object)
	{
		// Everything taken from the object is taken before the press, because the game runs on
		// during the wait and may destroy it.
		++_touches[object->Path()];
		++_errandTouches[object->Name()];
	}
	const Vec2 spot = object ? AimAt(*TargetOf(*object)) : AnyPixel();
	Note(object ? "tap " + object->Path() : Format("tap at {0} {1}", spot.x, spot.y));

	Input& input = _player.GetWorld().Get<Input>();
	input.Press(0, spot);
	// One touch in 20 is held for a second, the others for a single frame.
	Wait(_random.Range(0, 20) == 0 ? 1 : Player::kFrame);
	input.Release(0, spot);
}

void Monkey::Drag()
{
	const Vec2 from = AnyPixel();
	const Vec2 to = AnyPixel();
	Note(Format("drag from {0} {1} to {2} {3}", from.x, from.y, to.x, to.y));
	Input& input = _player.GetWorld().Get<Input>();
	input.Press(0, from);
	// The step before each move lets the game see the finger on its way: a drag from 0 to 100
	// passes 20 and 60, not just its ends.
	for (const float share : { 0.2f, 0.6f, 1.0f })
	{
		_player.Step();
		input.Move(0, from + (to - from) * share);
	}
	input.Release(0, to);
}

void Monkey::PressBack()
{
	Note("back");
	_player.PressBack();
}

void Monkey::Note(std::string action)
{
	_trail.push_back(std::move(action));
	if (_trail.size() > 12)
		_trail.pop_front();
}

void Monkey::Pause(float longest)
{
	Wait(_random.Float(Player::kFrame, longest));
	if (Input& input = _player.GetWorld().Get<Input>(); input.WantsText())
		input.Type(kWords[_random.Range(0, static_cast<int>(std::size(kWords)))]);
	if (FComponent* top = TopScreen())
	{
		_seen.insert(top->Class().Name());
		const bool isResult =
			top->Screen() == eScreen::BattleResultPopup || top->Screen() == eScreen::ArenaSchoolBattleResultPopup;
		// A result popup stays on top for several pauses, so it is remembered and counted once.
		if (isResult && _lastResult.Get() != top)
		{
			_lastResult = Ref<FComponent>(*top);
			++_results;
		}
	}
	// Comes last, because the restart may replace the world that the lines above refer to.
	if (_player.GetWorld().IsQuitting())
	{
		Note("the game was left, and is started again");
		_player.Restart();
	}
}

void Monkey::Wait(float seconds)
{
	if (_isSmooth)
		return _player.Wait(seconds);
	// Cuts the time into long frames: 0.7 seconds become two of a third and a rest of about 0.03.
	for (; seconds > 0; seconds -= kLongFrame)
		LongFrame(std::min(seconds, kLongFrame));
}

void Monkey::LongFrame(float seconds)
{
	// Shorter frames during a round's camera path, which long ones would cross in a few steps.
	if (const BattleManager* battle = BattleManager::Find(); battle && battle->GetQuestState() == eBattleState::RoundDirection)
		seconds = std::min(seconds, 1.0f / 8);
	_player.GetWorld().Get<Assets>().FinishTransfers();
	_player.GetWorld().Step(seconds);
}

Vec2 Monkey::AnyPixel()
{
	const Vec2 screen = _player.GetWorld().Get<Renderer>().ScreenSize();
	const float x = _random.Float(0, screen.x);
	return { x, _random.Float(0, screen.y) };
}

int Setting(const char* name, int usual)
{
	const char* value = std::getenv(name);
	// Text that is not a number reads as 0, which for a count of kills means that no round is
	// played.
	return value ? std::atoi(value) : usual;
}

// An empty list means that the account agrees with itself. Faults are gathered instead of stopping
// at the first, so one call tells them all.
std::vector<std::string> AccountFaults(const GameInfo& info)
{
	std::vector<std::string> faults;
	const auto expect = [&](bool holds, const char* what, int64_t number) {
		if (!holds)
			faults.push_back(Format(what, number));
	};
	for (const int64_t amount : info.UserData.Goods)
		expect(amount >= 0, "goods of {0}", amount);
	for (const int64_t amount : info.UserData.Ticket)
		expect(amount >= 0, "{0} tickets", amount);
	for (const auto& item : info.ItemList)
		expect(item->Count >= 0, "{0} of an item", item->Count);

	// Zero stands in the set from the start, so an artifact worn by nobody and an empty place in a
	// deck pass the checks below. A unit with id 0 would be reported as a double.
	std::set<int64_t> units{ 0 }, artifacts;
	expect(!info.UnitList.empty(), "{0} units", 0);
	// The insertion fails for an id already present, which finds doubles. This loop must come
	// first, as the artifacts and decks are checked against the set that it fills.
	for (const auto& unit : info.UnitList)
		expect(units.insert(unit->UnitUID).second, "unit {0} twice", unit->UnitUID);
	for (const auto& artifact : info.ArtifactList)
	{
		expect(artifacts.insert(artifact->ArtifactUID).second, "artifact {0} twice", artifact->ArtifactUID);
		expect(units.contains(artifact->EquipUnitUID), "unit {0} is gone but wears an artifact", artifact->EquipUnitUID);
	}
	for (const auto& deck : info.DeckDataList)
		for (const int64_t unit : deck->UnitUIDList)
			expect(units.contains(unit), "unit {0} is gone but stands in a deck", unit);
	return faults;
}
