/*
 * Prints each line to the error stream, then hands it to the listeners that still live. The list
 * holds only weak references; the strong one lies in the LogSubscription, so dropping that ends
 * the subscription without touching the list. Listeners run outside the lock, on the thread that
 * logs, and what they throw is printed and goes no further.
 */
#include "engine/core/Log.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <vector>

#if __has_include(<execinfo.h>)
#include <execinfo.h>
#endif

namespace
{

using Listener = std::function<void(const LogLine&)>;

struct Listeners
{
	std::mutex mutex;
	std::vector<std::weak_ptr<Listener>> all;

	// The strong references outlast the lock, so a listener may subscribe or unsubscribe while it
	// runs, and one whose subscription ends meanwhile on another thread can still get this line.
	std::vector<std::shared_ptr<Listener>> Living()
	{
		const std::lock_guard lock(mutex);
		std::erase_if(all, [](const auto& listener) { return listener.expired(); });
		std::vector<std::shared_ptr<Listener>> living;
		for (const auto& listener : all)
			if (auto kept = listener.lock())
				living.push_back(std::move(kept));
		return living;
	}
};

// Never destroyed: other objects may still log while the program ends.
Listeners& TheListeners()
{
	static Listeners* listeners = new Listeners;
	return *listeners;
}

const char* NameOf(eLogLevel level)
{
	switch (level)
	{
	case eLogLevel::Info:
		return "info";
	case eLogLevel::Warning:
		return "warning";
	case eLogLevel::Error:
		return "error";
	case eLogLevel::Exception:
		return "error";
	}
	return "log";
}

std::string TraceHere()
{
	std::string trace;
#if __has_include(<execinfo.h>)
	void* frames[32];
	const int count = backtrace(frames, 32);
	// TraceHere, Write and the Log method that called it, which tell a reader nothing.
	constexpr int kOwnFrames = 3;
	if (char** names = backtrace_symbols(frames, count))
	{
		for (int i = kOwnFrames; i < count; i++)
			trace.append(names[i]).push_back('\n');
		// The names lie in the same block as the array, so one call frees both.
		std::free(names);
	}
#endif
	return trace;
}

void Write(eLogLevel level, std::string_view text) noexcept
{
	thread_local bool handingOut = false;
	try
	{
		// One call for the whole line, so lines of two threads do not mix.
		std::fprintf(stderr, "[%s] %.*s\n", NameOf(level), static_cast<int>(std::min<size_t>(text.size(), 1 << 20)), text.data());
		// A listener is logging: leaving here, not at the end, keeps the flag set for the outer
		// call.
		if (handingOut)
			return;
		const auto living = TheListeners().Living();
		if (living.empty())
			return;
		const std::string trace = level >= eLogLevel::Error ? TraceHere() : std::string();
		handingOut = true;
		for (const auto& listener : living)
		{
			try
			{
				(*listener)({ level, text, trace });
			}
			catch (const std::exception& error)
			{
				std::fprintf(stderr, "[error] A listener of the log failed: %s\n", error.what());
			}
			catch (...)
			{
				std::fprintf(stderr, "[error] A listener of the log failed.\n");
			}
		}
	}
	catch (...)
	{
		// Out of memory: the line itself has been printed.
	}
	handingOut = false;
}

} // namespace

void Log::Info(std::string_view text) noexcept { Write(eLogLevel::Info, text); }
void Log::Warning(std::string_view text) noexcept { Write(eLogLevel::Warning, text); }
void Log::Error(std::string_view text) noexcept { Write(eLogLevel::Error, text); }

void Log::Exception(const std::exception& error, std::string_view where) noexcept
{
	try
	{
		Write(eLogLevel::Exception, where.empty() ? error.what() : std::string(where) + ": " + error.what());
	}
	catch (...)
	{
		// Joining the words may run out of memory; this needs no new string.
		Write(eLogLevel::Exception, error.what());
	}
}

LogSubscription Log::Subscribe(std::function<void(const LogLine&)> listener)
{
	auto kept = std::make_shared<Listener>(std::move(listener));
	Listeners& listeners = TheListeners();
	const std::lock_guard lock(listeners.mutex);
	listeners.all.push_back(kept);
	return LogSubscription(std::move(kept));
}

void LogSubscription::Reset() { _keeper.reset(); }
