/// The one log. A line goes to the error stream as "[warning] text" and to everybody who subscribed. May be called from
/// any thread, and never throws: a log that breaks the game is worse than a lost line.
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

enum class eLogLevel
{
	Info,
	Warning,
	Error,
	Exception // an error that something threw
};

struct LogLine
{
	eLogLevel level;
	std::string_view text;
	/// Where it happened, one call a line; only errors and exceptions have one.
	std::string_view trace;
};

/// Ends its subscription when it is destroyed.
class LogSubscription
{
public:
	LogSubscription() = default;
	explicit LogSubscription(std::shared_ptr<void> keeper) : _keeper(std::move(keeper)) {}
	void Reset();

private:
	std::shared_ptr<void> _keeper;
};

class Log
{
public:
	static void Info(std::string_view text) noexcept;
	static void Warning(std::string_view text) noexcept;
	static void Error(std::string_view text) noexcept;
	/// An error that was caught; `where` says what was being done.
	static void Exception(const std::exception& error, std::string_view where = {}) noexcept;

	/// The listener runs on the thread that logs, and may log itself: such lines are printed but not handed out again.
	[[nodiscard]] static LogSubscription Subscribe(std::function<void(const LogLine&)> listener);
};
