/*
 * Opens an SDL window with an OpenGL 3.3 context and drives the game's main loop on it. In each
 * round Run lets ReadEvents turn SDL's events into calls on Input, steps the world by the seconds
 * that WaitForFrame returns, and swaps the buffers. Positions reach Input in pixels counted from
 * the bottom left, whichever units SDL used. The SDL objects belong to Handles, so they are
 * released even when the constructor throws halfway. The message boxes are static and need no
 * window; BoxProcess prepares the environment for them.
 */
#include "engine/device/Window.h"

#include "engine/device/Input.h"

#include <SDL.h>

#include <algorithm>
#include <clocale>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <optional>

#include <dlfcn.h>
#include <langinfo.h>
#include <pthread.h>
#include <sys/prctl.h>
#ifdef __GLIBC__
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>
#endif

struct Window::Handles
{
	SDL_Window* window = nullptr;
	SDL_GLContext context = nullptr;
	SDL_Sensor* gyroscope = nullptr;
	Fingers fingers;
	bool staysAwake = false;

	// Each object may be missing, because the constructor can throw between any two steps. The
	// context goes before its window, and the subsystems that both need go last.
	~Handles()
	{
		if (gyroscope != nullptr)
			SDL_SensorClose(gyroscope);
		if (context != nullptr)
			SDL_GL_DeleteContext(context);
		if (window != nullptr)
			SDL_DestroyWindow(window);
		SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_SENSOR);
	}
};

[[noreturn]] static void Fail(const std::string& problem)
{
	throw WindowError(problem + " (" + SDL_GetError() + "). Without a display the game can run off screen: xvfb-run -a ./play");
}

/// With a broken driver Xlib would end the program, and whoever started it from a menu would see nothing. While the window opens,
/// SDL notices the failure instead.
class XErrorsPassed
{
	using Handler = int (*)(void* display, void* error);
	using SetHandler = Handler (*)(Handler);

public:
	// The function is looked up while running, so nothing here has to link to Xlib. Where it is
	// not found, both pointers stay null and the class does nothing.
	XErrorsPassed() : _set(reinterpret_cast<SetHandler>(dlsym(RTLD_DEFAULT, "XSetErrorHandler")))
	{
		if (_set != nullptr)
			_usual = _set([](void*, void*) { return 0; });
	}
	~XErrorsPassed()
	{
		// Xlib's setter returned the earlier handler. If that was null, passing null brings back
		// the default one.
		if (_set != nullptr)
			_set(_usual);
	}
	XErrorsPassed(const XErrorsPassed&) = delete;
	XErrorsPassed& operator=(const XErrorsPassed&) = delete;

private:
	SetHandler _set;
	Handler _usual = nullptr;
};

// Takes the first gyroscope. Null means none was found or it would not open, and Handles copes
// with either.
static SDL_Sensor* OpenGyroscope()
{
	for (int i = 0; i < SDL_NumSensors(); ++i)
		if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_GYRO)
			return SDL_SensorOpen(i);
	return nullptr;
}

/// Drawing in software takes tens of megabytes for each frame, and as much for each texture. Taken from the system page by page
/// and given back every time, they would cost a third of the main thread's time.
static void PrepareHeap()
{
#if defined(__GLIBC__) && !defined(__SANITIZE_ADDRESS__)
	constexpr int kReserve = 512 << 20; // addresses, not memory
	constexpr std::uintptr_t kHugePage = 2 << 20;
	// Free memory at the top of the heap stays with the process until it exceeds 1 GiB.
	mallopt(M_TRIM_THRESHOLD, 2 * kReserve);
	// Blocks below 32 MiB now come from the heap; larger ones may still get mappings of their own.
	mallopt(M_MMAP_THRESHOLD, 32 << 20);
	// Rounds the heap's end up to a multiple of 2 MiB: 5 MiB becomes 6, and 6 stays 6.
	const auto start = (reinterpret_cast<std::uintptr_t>(sbrk(0)) + kHugePage - 1) & ~(kHugePage - 1);
	mallopt(M_TOP_PAD, kReserve);
	// At 16 MiB the block is below the mapping threshold, so it comes from the heap. Volatile
	// keeps the compiler from dropping the unused pair of malloc and free. What is freed stays
	// below the trim threshold, so the reserve is kept.
	void* volatile block = std::malloc(16 << 20); // makes the heap grow by the reserve
	std::free(block);
	mallopt(M_TOP_PAD, kHugePage);
	// If the heap has not grown past the rounded start, there is nothing to advise.
	if (const auto end = reinterpret_cast<std::uintptr_t>(sbrk(0)); end > start)
		madvise(reinterpret_cast<void*>(start), end - start, MADV_HUGEPAGE);
#endif
}

Window::Window(const WindowSettings& settings) : _handles(std::make_unique<Handles>())
{
#if defined(__linux__) && !defined(__ANDROID__)
	// The renderer speaks to the X server, which Wayland desktops have as well. Left alone, SDL would rather open a window
	// that nobody sees.
	SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11");
#endif
	PrepareHeap();
	if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
		Fail("No window can open");
	// The result is ignored because the sensor is optional: without it the game merely has no
	// gyroscope.
	SDL_InitSubSystem(SDL_INIT_SENSOR);
	SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // one finger must not count twice
	SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");

	// SDL uses these attributes when it creates the window and the context, so they must be set
	// before both.
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
	SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
	SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
	SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);

	const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | (settings.isResizable ? SDL_WINDOW_RESIZABLE : 0) |
		(settings.isVisible ? SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN) | (settings.isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
	// Lives until the constructor ends and so covers the context too. A throw also puts the usual
	// handler back.
	const XErrorsPassed errors;
	_handles->window = SDL_CreateWindow(
		settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, settings.width, settings.height, flags);
	if (_handles->window == nullptr)
		Fail("The window cannot open");
	_handles->context = SDL_GL_CreateContext(_handles->window);
	if (_handles->context == nullptr)
		Fail("The graphics card offers no OpenGL 3.3");
	SDL_GL_SetSwapInterval(settings.waitsForScreen ? 1 : 0);
	_handles->gyroscope = OpenGyroscope();
	// SDL may begin with text input switched on. Stopping it matches _isTyping, which starts as
	// false.
	SDL_StopTextInput();
}

// Defaulted here because unique_ptr needs the complete Handles to delete it, and the header only
// declares it.
Window::~Window() = default;

int Window::Width() const
{
	int width = 0;
	SDL_GL_GetDrawableSize(_handles->window, &width, nullptr);
	return width;
}

int Window::Height() const
{
	int height = 0;
	SDL_GL_GetDrawableSize(_handles->window, nullptr, &height);
	return height;
}

void Window::SetSize(int width, int height, bool fullScreen)
{
	// Full screen is switched first, so that on leaving it the size applies to the ordinary
	// window. SDL rejects sizes below 1.
	SDL_SetWindowFullscreen(_handles->window, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
	SDL_SetWindowSize(_handles->window, std::max(width, 1), std::max(height, 1));
}

bool Window::IsMinimized() const { return (SDL_GetWindowFlags(_handles->window) & SDL_WINDOW_MINIMIZED) != 0; }

void Window::Show() { SDL_GL_SwapWindow(_handles->window); }

void Window::SetStaysAwake(bool awake)
{
	// The wish is kept even while the window is minimized; ReadEvents applies it again when the
	// window is restored.
	_handles->staysAwake = awake;
	awake && !IsMinimized() ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

std::string Window::Clipboard()
{
	char* text = SDL_GetClipboardText();
	std::string copy = text != nullptr ? text : "";
	// SDL allocated the text, so SDL has to free it, after the copy is made.
	SDL_free(text);
	return copy;
}

void Window::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

static eKey KeyOf(SDL_Keycode code)
{
	// Letters, digits and function keys are converted by distance, so their order in eKey must
	// stay unbroken: SDLK_c is two after SDLK_a and gives A + 2, which is C.
	if (code >= SDLK_a && code <= SDLK_z)
		return static_cast<eKey>(static_cast<int>(eKey::A) + code - SDLK_a);
	if (code >= SDLK_0 && code <= SDLK_9)
		return static_cast<eKey>(static_cast<int>(eKey::Digit0) + code - SDLK_0);
	if (code >= SDLK_F1 && code <= SDLK_F12)
		return static_cast<eKey>(static_cast<int>(eKey::F1) + code - SDLK_F1);
	switch (code)
	{
	case SDLK_ESCAPE:
	case SDLK_AC_BACK:
		return eKey::Back;
	case SDLK_RETURN:
	case SDLK_KP_ENTER:
		return eKey::Enter;
	case SDLK_TAB:
		return eKey::Tab;
	case SDLK_SPACE:
		return eKey::Space;
	case SDLK_BACKSPACE:
		return eKey::Backspace;
	case SDLK_DELETE:
		return eKey::Delete;
	case SDLK_LEFT:
		return eKey::Left;
	case SDLK_RIGHT:
		return eKey::Right;
	case SDLK_UP:
		return eKey::Up;
	case SDLK_DOWN:
		return eKey::Down;
	case SDLK_HOME:
		return eKey::Home;
	case SDLK_END:
		return eKey::End;
	case SDLK_PAGEUP:
		return eKey::PageUp;
	case SDLK_PAGEDOWN:
		return eKey::PageDown;
	case SDLK_LSHIFT:
	case SDLK_RSHIFT:
		return eKey::Shift;
	case SDLK_LCTRL:
	case SDLK_RCTRL:
		return eKey::Control;
	case SDLK_LALT:
	case SDLK_RALT:
		return eKey::Alt;
	default:
		// Count stands for a key the game does not know. It must not reach Input, whose arrays end
		// just before it.
		return eKey::Count;
	}
}

static int TouchOfButton(Uint8 button)
{
	return button == SDL_BUTTON_RIGHT ? Input::kRightButton : button == SDL_BUTTON_MIDDLE ? Input::kMiddleButton : Input::kMouse;
}

bool Window::ReadEvents(Input& input)
{
	int points = 1, pointHeight = 1;
	SDL_GetWindowSize(_handles->window, &points, &pointHeight);
	const float width = static_cast<float>(Width()), height = static_cast<float>(Height());
	// Pixels per window unit. With 1280 units on 2560 by 1440 pixels it is 2, so a mouse at (100,
	// 50) from the top left becomes (200, 1340) from the bottom left.
	const float dense = width / static_cast<float>(std::max(points, 1));
	const auto pixel = [&](Sint32 x, Sint32 y) {
		return Vec2(static_cast<float>(x) * dense, height - static_cast<float>(y) * dense);
	};
	// SDL gives fingers as fractions of the window from the top left, so they need no density.
	const auto finger = [&](const SDL_TouchFingerEvent& touch) { return Vec2(touch.x * width, (1 - touch.y) * height); };

	SDL_Event event;
	while (SDL_PollEvent(&event))
		switch (event.type)
		{
		case SDL_QUIT:
			// Leaves at once; later events stay in SDL's queue.
			return false;
		case SDL_WINDOWEVENT:
			if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED && onResized)
				onResized(Width(), Height());
			if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED || event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
				input.SetFocus(event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED);
			if (event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_RESTORED)
				SetStaysAwake(_handles->staysAwake); // a game that nobody sees keeps no desktop from locking itself
			break;
		case SDL_MOUSEBUTTONDOWN:
		case SDL_MOUSEBUTTONUP:
		{
			const bool down = event.type == SDL_MOUSEBUTTONDOWN;
			if (event.button.button == SDL_BUTTON_X1)
				down ? input.KeyDown(eKey::Back) : input.KeyUp(eKey::Back);
			else if (const int id = TouchOfButton(event.button.button); down)
				input.Press(id, pixel(event.button.x, event.button.y));
			else
				input.Release(id, pixel(event.button.x, event.button.y));
			break;
		}
		case SDL_MOUSEMOTION:
			// Every motion moves the hover, and also the touch of each button that is held, so
			// that drags follow.
			input.Move(Input::kHover, pixel(event.motion.x, event.motion.y));
			for (const Uint8 button : { SDL_BUTTON_LEFT, SDL_BUTTON_RIGHT, SDL_BUTTON_MIDDLE })
				if ((event.motion.state & SDL_BUTTON(button)) != 0)
					input.Move(TouchOfButton(button), pixel(event.motion.x, event.motion.y));
			break;
		case SDL_MOUSEWHEEL:
			input.Scroll({ event.wheel.preciseX, event.wheel.preciseY });
			break;
		case SDL_FINGERDOWN:
			input.Press(_handles->fingers.NumberOf(event.tfinger.fingerId), finger(event.tfinger));
			break;
		case SDL_FINGERMOTION:
			input.Move(_handles->fingers.NumberOf(event.tfinger.fingerId), finger(event.tfinger));
			break;
		case SDL_FINGERUP:
			input.Release(_handles->fingers.NumberOf(event.tfinger.fingerId), finger(event.tfinger));
			// Lift comes after the release, which still needs the finger's number. Afterwards the
			// number is free for the next finger.
			_handles->fingers.Lift(event.tfinger.fingerId);
			break;
		case SDL_KEYDOWN:
		case SDL_KEYUP:
			if (const eKey key = KeyOf(event.key.keysym.sym); key != eKey::Count)
				event.type == SDL_KEYDOWN ? input.KeyDown(key) : input.KeyUp(key);
			break;
		case SDL_TEXTINPUT:
			input.Type(event.text.text);
			break;
		case SDL_TEXTEDITING:
			input.Compose(event.edit.text);
			break;
		case SDL_SENSORUPDATE:
			input.SetGyroscope({ event.sensor.data[0], event.sensor.data[1], event.sensor.data[2] });
			break;
		default:
			break;
		}
	// Comes after the events, and passes on what the game asked for since the last call.
	FollowTextInput(input);
	return true;
}

void Window::FollowTextInput(const Input& input)
{
	// SDL is called only when the wish changes, not in each frame.
	if (input.WantsText() == _isTyping)
		return;
	_isTyping = input.WantsText();
	if (!_isTyping)
		return SDL_StopTextInput();
	const Rect& area = input.TextArea();
	// SDL counts from the top: in a window 720 high, an area whose top is at 100 starts at 620.
	const SDL_Rect place{ static_cast<int>(area.x), Height() - static_cast<int>(area.Top()), static_cast<int>(area.width),
		static_cast<int>(area.height) };
	SDL_SetTextInputRect(&place);
	SDL_StartTextInput();
}

static double Now()
{
	return static_cast<double>(SDL_GetPerformanceCounter()) / static_cast<double>(SDL_GetPerformanceFrequency());
}

float Window::WaitForFrame()
{
	// At 60 frames a second the beat is 16.7 ms. With 10.5 ms left, the code below sleeps 9 and
	// spins through the rest. A rate of 0 makes the beat 0, so there is no waiting.
	const double beat = _frameRate > 0 ? 1.0 / _frameRate : 0;
	_nextFrame += beat;
	double now = Now();
	// After a long frame the beat starts anew; nobody wants a burst of short ones to catch up.
	if (_nextFrame < now || _nextFrame > now + 2 * beat)
		_nextFrame = now;
	// Sleeping is only good to a millisecond; the rest is waited out.
	if (const double rest = _nextFrame - now; rest > 0.0015)
		SDL_Delay(static_cast<Uint32>((rest - 0.0010) * 1000));
	while ((now = Now()) < _nextFrame)
		continue;
	// The first frame, and the first after a rest, count as one beat, since there is no earlier
	// time to measure from.
	const double passed = _lastFrame > 0 && !_isSteady ? now - _lastFrame : beat;
	_lastFrame = now;
	return static_cast<float>(passed);
}

void Window::Run(World& world, const std::function<void()>& afterFrame)
{
	Input& input = world.Get<Input>();
	bool paused = false;
	while (!world.IsQuitting())
	{
		// Quitting does not leave the loop here; the round goes on, and the condition is checked
		// at its end.
		if (!ReadEvents(input))
			world.Quit();
		const bool rests = !input.HasFocus() && !_runsInBackground;
		// Out of sight the player has left the game, even if it runs on.
		const bool isHidden = IsMinimized();
		if (const bool isLeft = rests || isHidden; isLeft != paused)
		{
			// The world hears of a pause only when the state changes. A minimized game that runs
			// in the background is told to pause but is still stepped.
			paused = isLeft;
			world.Pause(paused);
		}
		if (rests)
		{
			// With a null pointer SDL leaves the event in the queue, so the next ReadEvents gets
			// it. The wait ends after 200 ms at the latest.
			SDL_WaitEventTimeout(nullptr, 200);
			// Forgets the last frame, so the time spent resting never reaches the world as one
			// huge step.
			_lastFrame = 0;
			continue;
		}
		world.Step(WaitForFrame());
		if (isHidden)
			SDL_WaitEventTimeout(nullptr, 50); // repeated battles go on, in few frames
		else
			Show();
		if (afterFrame)
			afterFrame();
	}
}

bool Window::OpenAddress(const std::string& address) { return SDL_OpenURL(address.c_str()) == 0; }

/// SDL shows a box from a process of its own, so that it can change the locale there.
class BoxProcess
{
public:
	BoxProcess()
	{
		// A fork handler cannot be removed again, so the static registers it once for the whole
		// process. _isShown makes it ignore forks made while no box is up.
		static const int registered = pthread_atfork(nullptr, nullptr, [] {
			if (!_isShown)
				return;
			// The signal covers only a parent that dies from now on. Comparing the parent's id
			// afterwards catches one that died between the fork and this call.
			prctl(PR_SET_PDEATHSIG, SIGKILL); // or it would hold the game's lock when the game has been killed
			if (getppid() != _game)           // which has just happened
				_exit(1);
		});
		(void)registered;
		_isShown = true;
		_game = getpid();
		// Without an installed locale the box shows nothing but ASCII.
		const std::string usual = std::setlocale(LC_ALL, nullptr);
		// Switches to the user's locale only to learn its encoding; the next line switches back,
		// so the game's own formatting stays as it was.
		const bool isReadable = std::setlocale(LC_ALL, "") != nullptr && std::string_view(nl_langinfo(CODESET)) == "UTF-8";
		std::setlocale(LC_ALL, usual.c_str());
		// Copied, because setenv may invalidate the pointer. An empty optional means that the
		// variable was not set, and the destructor then removes it.
		if (const char* named = std::getenv("LC_ALL"))
			_locale = named;
		// The child inherits the environment, and LC_ALL outranks the other locale variables.
		if (!isReadable)
			setenv("LC_ALL", "C.UTF-8", 1);
	}
	~BoxProcess()
	{
		_isShown = false;
		_locale ? setenv("LC_ALL", _locale->c_str(), 1) : unsetenv("LC_ALL");
	}
	BoxProcess(const BoxProcess&) = delete;
	BoxProcess& operator=(const BoxProcess&) = delete;

private:
	inline static bool _isShown = false;
	inline static pid_t _game = 0;
	std::optional<std::string> _locale;
};

void Window::ShowMessageBox(const std::string& title, const std::string& text)
{
	// Must outlive the call below, which returns once the box is closed.
	const BoxProcess process;
	SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

bool Window::AskInMessageBox(const std::string& title, const std::string& text, const std::string& yes, const std::string& no)
{
	const SDL_MessageBoxButtonData buttons[] = { { SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT, 0, no.c_str() },
		{ SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT, 1, yes.c_str() } };
	const SDL_MessageBoxData box{ SDL_MESSAGEBOX_WARNING, nullptr, title.c_str(), text.c_str(), 2, buttons, nullptr };
	// Only button 1 means yes. Escape gives 0, and closing the box leaves no button chosen, so
	// both return false.
	int chosen = 0;
	const BoxProcess process;
	return SDL_ShowMessageBox(&box, &chosen) == 0 && chosen == 1;
}
