/*
 * Runs the whole game inside a test and plays it as a person would, with touches and keys, judging
 * by what the screen shows. Starting builds a Game on a TestMachine, passes the title and, given
 * an account, logs in and opens a scene. From then on time moves in Step, frame by frame, so waits
 * count game time, not real time. Waits poll a condition between frames and give up through Fail,
 * which throws. Gestures first aim until their target is reachable and still, then feed the Input.
 * The game uses the machine, so it has to go first.
 */
#include "tests/support/game/Player.h"

#include "engine/asset/Assets.h"
#include "engine/render/Renderer.h"
#include "engine/widget/UIEvents.h"
#include "game/core/AppMgr.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/FList.h"
#include "game/state/ServerTime.h"
#include "game/title/TitleUIManager.h"
#include "tests/support/game/Sight.h"
#include "tests/support/game/TestMachine.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>

// The game as a whole ------------------------------------------------------------------------------------------------

Player::Player(PlayerSetup setup)
	: _setup(std::move(setup)), _machine(std::make_unique<TestMachine>(_setup.device, _setup.now, Draws()))
{
	// Kept in the setup, so that Restart finds the same folder and the data that the first run
	// saved.
	if (_setup.data.empty())
		_setup.data = _folder.Path();
	if (_setup.content.empty())
		_setup.content = DRAVIX_BUILD_DIR "/game";
	Start(true);
}

Player::~Player()
{
	// There is no game if Restart has dropped the old one and could not build the next.
	if (_game)
		GetWorld().Quit();
}

// Any value turns drawing on, even an empty one or "0": only the variable's presence counts.
bool Player::Draws() { return std::getenv("DRAVIX_DRAW") != nullptr; }

// Marks as done what would otherwise come up on entering the lobby.
static void SkipGreeting(GameInfo& info)
{
	const DateTime now = GetCurrentServerTime(info);
	info.UserData.LoginBonusRecentDate = now;
	info.UserData.LoginBonusGroupCnt = std::max(info.UserData.LoginBonusGroupCnt, 1); // today's stamp
	// The enum gives the position of a bit, not a mask, hence the shift.
	info.UserData.AccountRwdFlag |= 1u << static_cast<int>(eAccountRwdFlag::ReviewEnable);
	info.ContentsOpenList.clear();
}

// Only the first start writes settings and creates the account. After a Restart both must come
// from the saved data, so it merely logs in.
void Player::Start(bool isFirst)
{
	_game = std::make_unique<Game>(GameSetup{ *_machine, _setup.content, _setup.data, Random(_setup.seed), _setup.servers });
	// Saved before the title opens, so that it already finds a language and accepted terms.
	// Without an account both are left open, for tests that begin as a newcomer.
	if (_setup.account && isFirst)
	{
		FSaveData::Instance().SetValue(eSAVETYPE::LANGUAGE, static_cast<int>(_setup.language));
		FSaveData::Instance().SetValue(eSAVETYPE::TERMSOFUSE, true);
	}
	_game->OpenScene();
	WaitUntil([] { return TitleUIManager::Instance() && TitleUIManager::Instance()->TitlePopup(); }, "the title");
	// Without an account the player is left at the title, which may still be loading.
	if (!_setup.account)
		return;

	WaitUntil([] { return TitleUIManager::Instance()->IsWaitingForTouch(); }, "the title to finish loading");
	AppMgr::Instance().ConfigData.TutorialFlag = false; // he knows his way: no content introduces itself
	if (isFirst)
		_setup.account->Create(Info());
	else
		Account::LogIn();
	if (!_setup.isGreeted) // no offer pops up by chance, on pages of pupils neither
		Info().UserData.SuddenPackageNextTime = GetTomorrowTime(GetCurrentServerTime(Info()));
	if (_setup.scene == "Lobby" && !_setup.isGreeted)
		SkipGreeting(Info());
	if (_setup.scene != AppMgr::Instance().TitleScene)
		OpenScene(_setup.scene);
}

void Player::Restart()
{
	GetWorld().Quit();
	_game.reset();
	if (_machine->Draws()) // a new renderer needs a new GL context
	{
		// Read before the machine goes, since the clock goes with it. Starting from the setup's
		// time would turn the clock back.
		const DateTime now = _machine->clock->UtcNow();
		_machine.reset();
		_machine = std::make_unique<TestMachine>(_setup.device, now, true);
	}
	Start(false);
}

// Throws instead of using a gtest assertion, so that it ends the test from any depth, and callers
// that return a reference need no value for the failure. The line is handed down from the test, so
// the report points there and not into this code.
void Player::Fail(const std::string& why, Line line)
{
	throw std::runtime_error("\n" + std::string(line.file_name()) + ":" + std::to_string(line.line()) + ": " + why + "\n" +
		DescribeScreen(GetWorld()));
}

void Player::TakePicture(const std::string& name)
{
	// Two frames: a blur or a figure in a widget shows what the frame before has drawn.
	_machine->isFrameWanted = true;
	Step();
	Step();
	_machine->isFrameWanted = false;
	// Checked only after the two steps, so a test takes the same number of frames whether or not
	// it draws.
	if (!_machine->Draws())
		return;
	const std::filesystem::path file = DRAVIX_SOURCE_DIR "/build/shots/" + name + ".png";
	std::filesystem::create_directories(file.parent_path());
	GetWorld().Get<Renderer>().SaveScreenshot(file);
}

// Time ---------------------------------------------------------------------------------------------------------------

void Player::Step()
{
	GetWorld().Get<Assets>().FinishTransfers();
	// The clock and the world advance by the same amount; otherwise times from the clock and
	// running animations would drift apart.
	_machine->clock->Advance(kFrame);
	// Or-ed, so that the frame that TakePicture has asked for is not lost.
	_machine->isFrameWanted |= _drawsEveryFrame;
	GetWorld().Step(kFrame);
#if defined(__SANITIZE_THREAD__)
	std::this_thread::sleep_for(std::chrono::milliseconds(2)); // the workers are real in this build, and need theirs
#endif
	if (_drawsEveryFrame)
		_machine->Show();
}

// Rounds up, so that a wait is never shorter than asked: with frames of 0.02 seconds, 0.05 seconds
// would take 3 of them.
static int FramesOf(float seconds) { return static_cast<int>(std::ceil(seconds / Player::kFrame)); }

void Player::Wait(float seconds)
{
	for (int frame = FramesOf(seconds); frame > 0; --frame)
		Step();
}

// Only the clock jumps; the world sees a single frame. Use it for what is measured by the date,
// and Wait for what has to play out on the screen.
void Player::Sleep(TimeSpan time)
{
	_machine->clock->Advance(time.TotalSeconds());
	Step();
}

void Player::WaitUntil(const std::function<bool()>& happened, std::string_view what, Line line)
{
	// The condition is asked before the first frame and again after the last: a patience of n
	// frames makes up to n steps and n + 1 checks. What already holds costs no time. The condition
	// may step the game itself, and those frames are not counted.
	for (int left = FramesOf(patience); !happened(); --left)
	{
		if (left == 0)
			Fail("Waited in vain for " + std::string(what) + ".", line);
		Step();
	}
}

Object& Player::WaitFor(std::string_view path, Line line)
{
	WaitUntil([&] { return Sees(path); }, "'" + std::string(path) + "'", line);
	return *Find(path);
}

void Player::WaitForText(std::string_view words, Line line)
{
	const std::string kept(words); // the game's texts may be loaded anew meanwhile
	WaitUntil([&] { return SeesText(kept); }, "the text \"" + kept + "\"", line);
}

bool Player::IsSettled()
{
	// Without a manager or an open screen there is nothing to animate, and only the other
	// conditions count.
	const FManager* manager = FManager::Find();
	const FComponent* top = manager ? manager->GetLastActiveUI() : nullptr;
	return !AppMgr::Instance().IsLoadingScene() && !Sees("SceneChangeUnit") && !CommonUIManager::Instance().IsBlocked() &&
		!GetWorld().Get<UIEvents>().IsBlocked() && !(top && top->IsPlayAnimtion());
}

void Player::Settle(Line line)
{
	// What was just done may need a frame to set something in motion; without this step the old
	// screen could pass as settled.
	Step();
	WaitUntil([this] { return IsSettled(); }, "the screens to stand still", line);
}

// Shortcuts ----------------------------------------------------------------------------------------------------------

void Player::Await(Task task, Line line)
{
	// The scope stays alive throughout the wait, and is also left properly when the wait fails and
	// throws.
	TaskScope scope;
	const TaskHandle running = scope.Start(std::move(task));
	WaitUntil([&] { return !running.IsRunning(); }, "a task to end", line);
}

void Player::OpenScene(const std::string& name, Line line)
{
	_game->OpenScene(name);
	// The name alone is not enough: the scene may already be the new one while its transition
	// still blocks the touches.
	WaitUntil([&] { return GetWorld().SceneName() == name && IsSettled(); }, "the scene '" + name + "'", line);
}

void Player::SetLanguage(eLANGUAGE language) { Await(InitLocalize(language, true)); }

void Player::Resize(int width, int height)
{
	_machine->Resize(GetWorld(), width, height);
	Step();
}

// Eyes ---------------------------------------------------------------------------------------------------------------

Object* Player::Find(std::string_view path)
{
	// Looks once, without waiting, and takes the first of several matches.
	const std::vector<Object*> found = FindObjects(GetWorld(), path);
	return found.empty() ? nullptr : found.front();
}

std::string Player::Read(std::string_view path, Line line)
{
	const Label* label = WaitFor(path, line).FindInTree<Label>();
	// WaitFor has waited for the object, but not for a label in it, so a missing one fails at
	// once.
	if (label == nullptr)
		Fail("'" + std::string(path) + "' has no label.", line);
	return label->PlainText();
}

std::vector<std::string> Player::ReadAll(const Object& object)
{
	std::vector<std::string> texts;
	for (const Label* label : SeenLabels(GetWorld(), &object))
		texts.push_back(label->PlainText());
	return texts;
}

bool Player::SeesText(std::string_view words)
{
	// Markup is stripped from the words too, since they are compared with plain text. A part of a
	// label's text is enough here, whereas TapText wants all of it.
	const std::string plain = ShapedText::Strip(words);
	return std::ranges::any_of(GetWorld().FindAll<Label>(),
		[&](const Label* label) { return label->PlainText().find(plain) != std::string::npos && IsSeen(*label); });
}

bool Player::CanTap(std::string_view path)
{
	// Tells how things are in this frame, and one reachable match suffices. Tap, in contrast,
	// waits until it can.
	return std::ranges::any_of(FindObjects(GetWorld(), path), [](Object* object) { return WhyOutOfReach(*object).empty(); });
}

bool Player::HasHeard(std::string_view words) const
{
	return std::ranges::any_of(
		_machine->heard, [&](const auto& played) { return played->clip.find(words) != std::string::npos; });
}

// Hands --------------------------------------------------------------------------------------------------------------

Vec2 Player::Aim(const std::function<std::vector<Object*>()>& find, std::string_view name, Line line)
{
	// Where the target was in the frame before. Two frames in a row must agree to within 2 pixels:
	// at x = 100, 130, 131 the third one returns 131.
	std::optional<Vec2> before;
	std::string why;
	for (int left = FramesOf(patience); left >= 0; --left, Step())
	{
		const std::vector<Object*> found = find();
		// Several objects may match, and a covered one must not hide another that can be reached.
		const auto free = std::ranges::find_if(found, [](Object* object) { return WhyOutOfReach(*object).empty(); });
		if (free == found.end())
		{
			why = found.empty() ? "it is not on the screen" : WhyOutOfReach(*found.front());
			// Out of reach in between, the target has to prove again that it stands still.
			before.reset();
			continue;
		}
		// A button that flies in would be gone when the finger lands; one that only bobs is hit.
		const Vec2 spot = AimAt(*TargetOf(**free));
		if (before && glm::length(spot - *before) < 2)
			return spot;
		before = spot;
		why = "it never stands still";
	}
	// The reason is that of the last frame looked at. Fail throws, so nothing needs to be returned
	// here.
	Fail("Cannot touch '" + std::string(name) + "': " + why + ".", line);
}

Vec2 Player::Aim(std::string_view path, Line line)
{
	return Aim([&] { return FindObjects(GetWorld(), path); }, path, line);
}

// Plays one finger, with a frame after each event so that the game sees them one by one. A drag
// arrives in 8 equal moves: over 80 pixels, 10 per frame. With `from` equal to `to` there are no
// moves, and it is a tap, or a hold if `seconds` is above 0.
void Player::Touch(const Vec2& from, const Vec2& to, float seconds)
{
	constexpr int kMoves = 8;
	Input& input = GetWorld().Get<Input>();
	input.Press(0, from);
	Step();
	for (int move = 1; from != to && move <= kMoves; ++move)
	{
		input.Move(0, from + (to - from) * (static_cast<float>(move) / kMoves));
		Step();
	}
	Wait(seconds);
	input.Release(0, to);
	Step();
}

void Player::Tap(std::string_view path, Line line) { Hold(path, 0, line); }

void Player::Tap(Object& object, Line line)
{
	// The object may be destroyed while Aim waits. The Ref notices that, and the search then finds
	// nothing instead of touching a dead object.
	const auto find = [held = Ref<Object>(object)] {
		return held && held->IsActive() ? std::vector{ held.Get() } : std::vector<Object*>();
	};
	const Vec2 spot = Aim(find, object.Path(), line);
	Touch(spot, spot, 0);
}

void Player::TapText(std::string_view text, Line line)
{
	// Searched anew in every frame, since labels may come and go while Aim waits.
	const auto find = [this, plain = ShapedText::Strip(text)] {
		std::vector<Object*> found;
		for (Label* label : SeenLabels(GetWorld()))
			if (const Widget* target = label->PlainText() == plain ? TargetOf(label->Owner()) : nullptr)
				if (target->Owner().Find<TouchListener>() != nullptr) // not the window whose title reads the same
					found.push_back(&label->Owner());
		return found;
	};
	const Vec2 spot = Aim(find, text, line);
	Touch(spot, spot, 0);
}

void Player::TapAt(const Vec2& place)
{
	// The place is a fraction of the screen: (0.5, 0.5) on 1280 x 720 is the pixel (640, 360).
	// Nothing is aimed at, so it touches whatever is there, even while screens move.
	const Vec2 spot = place * GetWorld().Get<Renderer>().ScreenSize();
	Touch(spot, spot, 0);
}

void Player::Hold(std::string_view path, float seconds, Line line)
{
	const Vec2 spot = Aim(path, line);
	Touch(spot, spot, seconds);
}

// The finger rests this long before it lifts, so that a drag ends at rest and not as a flick.
static constexpr float kStopBeforeRelease = 0.3f; // seconds

void Player::Drag(std::string_view path, const Vec2& distance, Line line)
{
	// The distance is in pixels of the screen, as Aim's result is.
	const Vec2 spot = Aim(path, line);
	Touch(spot, spot + distance, kStopBeforeRelease);
}

void Player::DragOnto(std::string_view path, std::string_view target, Line line)
{
	// Aiming takes frames. The target goes first, so that the position of what is dragged is fresh
	// when the finger comes down.
	const Vec2 to = Aim(target, line);
	Touch(Aim(path, line), to, kStopBeforeRelease);
}

// Down and up get a frame each, so that the game can see the key held.
static void Strike(Player& player, eKey key)
{
	Input& input = player.GetWorld().Get<Input>();
	input.KeyDown(key);
	player.Step();
	input.KeyUp(key);
	player.Step();
}

void Player::Type(std::string_view path, const std::string& text, Line line)
{
	Tap(path, line);
	Input& input = GetWorld().Get<Input>();
	// The tap must have put the focus into a text field; otherwise the keys below would go
	// elsewhere.
	if (!input.WantsText())
		Fail("'" + std::string(path) + "' takes no text.", line);
	// Control stays down across the stroke of A, which selects the old text, and Backspace then
	// removes it. So the new text replaces the old instead of joining it.
	input.KeyDown(eKey::Control);
	Strike(*this, eKey::A);
	input.KeyUp(eKey::Control);
	Strike(*this, eKey::Backspace);
	input.Type(text);
	Step();
}

void Player::PressBack() { Strike(*this, eKey::Back); }

Object& Player::Row(std::string_view listPath, int index, Line line)
{
	// The list must sit on the found object itself, not further down in its tree. The index is
	// checked first, since waiting for an item that does not exist would use up all the patience.
	FList* list = WaitFor(listPath, line).Find<FList>();
	if (list == nullptr || index < 0 || index >= list->TotalItemCount())
		Fail("'" + std::string(listPath) + "' is no list with an item " + std::to_string(index) + ".", line);
	// An item out of view may have no row yet, so the list is moved to it, and then its row is
	// awaited.
	list->SpringSetFocus(index, 0.5f, true);
	Step();
	WaitUntil([&] { return list->FindRow(index) != nullptr; }, "row " + std::to_string(index), line);
	return *list->FindRow(index);
}
