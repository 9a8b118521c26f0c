/// Plays the real Game as a person does, in stepped time. docs/testing.md has the whole story.
///
///     Player player({ .account = Account::Seasoned() });
///     player.Open<UIGoodsListPopup>();
///     player.Tap("GoodsListPopup/CloseBtn");
///     player.WaitUntilGone<UIGoodsListPopup>();
///
/// Every action waits for its widget first. What does not happen in time throws, which ends the test with the line, the
/// reason and all that was on the screen. No stepped time passes while the game loads or downloads, so a test takes the same
/// frames on any machine.
#pragma once

#include "engine/core/Device.h"
#include "engine/task/InlineWorkers.h"
#include "game/app/Game.h"
#include "game/screens/FManager.h"
#include "tests/support/Errors.h"
#include "tests/support/TempFolder.h"
#include "tests/support/game/Account.h"

#include <source_location>

class TestMachine;

struct PlayerSetup
{
	/// With one, the player has been here before: he passes the title and stands in `scene`. Without, the game has just been
	/// started for the first time.
	std::optional<Account> account;
	std::string scene = "Blank";
	eLANGUAGE language = eLANGUAGE::ENG; // that he chose before; a new player gets that of the device
	Device device;                       // with the size of the screen
	DateTime now = DateTime(2026, 3, 6, 12);
	uint64_t seed = 1;
	std::filesystem::path content; // empty: what the build has packed
	std::filesystem::path data;    // empty: a folder of his own
	ServerRoute servers;
	bool isGreeted = false; // by the popups of a new day, when `scene` is the lobby; else he has seen them
};

class Player
{
public:
	using Line = std::source_location;
	static constexpr float kFrame = 1.0f / 30;

	explicit Player(PlayerSetup setup = {});
	~Player();

	// Hands. A path such as "MessagePopup/kYesBtn" names objects from above, and may skip any. ----------------------------

	/// Goes through the input and the hit test. Of several, the first in reading order that is within reach.
	void Tap(std::string_view path, Line line = Line::current());
	void Tap(Object& object, Line line = Line::current());
	/// The button, row or tab that reads exactly so.
	void TapText(std::string_view text, Line line = Line::current());
	/// In shares of the screen, from the bottom left: for the 3D world.
	void TapAt(const Vec2& place);
	void Hold(std::string_view path, float seconds, Line line = Line::current());
	/// By pixels, y upwards. He stops before he lets go, so nothing flies on.
	void Drag(std::string_view path, const Vec2& distance, Line line = Line::current());
	void DragOnto(std::string_view path, std::string_view target, Line line = Line::current());
	/// Taps the input field and replaces its text.
	void Type(std::string_view path, const std::string& text, Line line = Line::current());
	void PressBack();
	/// Scrolls an FList to an item and gives its row, to tap or to read.
	Object& Row(std::string_view listPath, int index, Line line = Line::current());

	// Eyes. Only Read waits. -----------------------------------------------------------------------------------------------

	/// The label of that path, or the first one below it, without markup.
	std::string Read(std::string_view path, Line line = Line::current());
	/// All texts on and below an object, in reading order.
	std::vector<std::string> ReadAll(const Object& object);
	/// Null unless it is active.
	Object* Find(std::string_view path);
	bool Sees(std::string_view path) { return Find(path) != nullptr; }
	/// Whether some label contains these words.
	bool SeesText(std::string_view words);
	bool CanTap(std::string_view path);
	/// Whether a sound with these words in its address has been started.
	bool HasHeard(std::string_view words) const;
	/// The screen of this class if it is open, else null.
	template <class T>
	T* Screen()
	{
		return FManager::Find() ? FManager::Find()->GetActiveUI<T>() : nullptr;
	}
	/// None if no screen is open.
	eScreen TopScreen()
	{
		const FComponent* top = FManager::Find() ? FManager::Find()->GetLastActiveUI() : nullptr;
		return top ? top->Screen() : eScreen::None;
	}

	// Time -----------------------------------------------------------------------------------------------------------------

	/// Stepped seconds after which a wait fails.
	float patience = 30;

	void Step();
	void Wait(float seconds);
	/// Moves the clock on without any frames, as when the device has slept: for refills and new days.
	void Sleep(TimeSpan time);
	/// `what` completes "Waited in vain for".
	void WaitUntil(const std::function<bool()>& happened, std::string_view what, Line line = Line::current());
	Object& WaitFor(std::string_view path, Line line = Line::current());
	void WaitForText(std::string_view words, Line line = Line::current());
	/// Until no scene changes, no screen opens or closes, and nothing blocks the input.
	void Settle(Line line = Line::current());
	/// Until it is open and stands still.
	template <class T>
	T& WaitFor(Line line = Line::current())
	{
		WaitUntil([this] { return Screen<T>() != nullptr && IsSettled(); }, ClassInfo::Of<T>().Name(), line);
		return *Screen<T>();
	}
	template <class T>
	void WaitUntilGone(Line line = Line::current())
	{
		WaitUntil([this] { return Screen<T>() == nullptr && IsSettled(); }, ClassInfo::Of<T>().Name() + " to close", line);
	}

	// Shortcuts that no person has -----------------------------------------------------------------------------------------

	/// Opens a screen as another screen would; `init` calls its SetData.
	template <class T>
	T& Open(
		std::function<void(T&)> init = [](T&) {}, Line line = Line::current())
	{
		FManager::Instance().ShowUI<T>(std::move(init));
		return WaitFor<T>(line);
	}
	/// Runs a task of the game to its end.
	void Await(Task task, Line line = Line::current());
	void OpenScene(const std::string& name, Line line = Line::current());
	void SetLanguage(eLANGUAGE language);
	void Resize(int width, int height);
	GameInfo& Info() { return GameInfo::Mutable(); }
	World& GetWorld() { return _game->GetWorld(); }

	// The game as a whole --------------------------------------------------------------------------------------------------

	/// Quits, and starts the game again on the same data folder. With an account he comes back to his scene.
	void Restart();
	/// Whether this run has a renderer: see tools/draw.
	static bool Draws();
	/// Writes build/shots/<name>.png if this run draws. Takes the same frames if it does not.
	void TakePicture(const std::string& name);
	/// For benchmarks: from now on every frame is drawn and shown.
	void DrawEveryFrame() { _drawsEveryFrame = true; }
	[[noreturn]] void Fail(const std::string& why, Line line = Line::current());

private:
	void Start(bool isFirst);
	bool IsSettled();
	/// Waits until one of them is within reach and stands still, and gives its pixel.
	Vec2 Aim(const std::function<std::vector<Object*>()>& find, std::string_view name, Line line);
	Vec2 Aim(std::string_view path, Line line);
	void Touch(const Vec2& from, const Vec2& to, float seconds);

	PlayerSetup _setup;
	bool _drawsEveryFrame = false;
	TempFolder _folder;
	InlineWorkers _workers;
	std::unique_ptr<TestMachine> _machine;
	std::unique_ptr<Game> _game;
};
