/// Sudden ends of the game: it plays in a process of its own, which the system kills.
#pragma once

#include <csignal>
#include <cstdio>
#include <ctime>
#include <exception>

#include <sys/wait.h>
#include <unistd.h>

/// Kills this process once it has worked for so long, wherever it is by then. That is the same moment on a busy machine.
inline void KillIn(long milliseconds)
{
	sigevent kill{};
	kill.sigev_notify = SIGEV_SIGNAL;
	kill.sigev_signo = SIGKILL;
	timer_t timer;
	const itimerspec when{ {}, { milliseconds / 1000, milliseconds % 1000 * 1'000'000 } };
	if (timer_create(CLOCK_PROCESS_CPUTIME_ID, &kill, &timer) != 0 || timer_settime(timer, 0, &when, nullptr) != 0)
		std::_Exit(1);
}

/// True if `play` was killed, as it must be: it calls KillIn, and goes on until then.
template <class Play>
bool IsKilled(Play play)
{
	const pid_t child = fork();
	if (child == 0)
	{
		try
		{
			play();
		}
		catch (const std::exception& error)
		{
			std::fputs(error.what(), stderr);
		}
		std::_Exit(1);
	}
	int status = 0;
	waitpid(child, &status, 0);
	return WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
}
