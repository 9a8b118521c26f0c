/*
 * Threads draw their indexes from one shared counter, so whoever finishes early takes more.
 */
#include "engine/core/Parallel.h"

#include <algorithm>
#include <atomic>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

void ForEachInParallel(size_t count, const std::function<void(size_t)>& work)
{
	static const size_t cores = std::max(1u, std::thread::hardware_concurrency()); // asking reads a file
	std::atomic<size_t> next = 0;
	std::mutex mutex;
	std::exception_ptr error;
	const auto run = [&] {
		for (size_t i = next++; i < count; i = next++)
		{
			try
			{
				work(i);
			}
			catch (...)
			{
				const std::lock_guard lock(mutex);
				if (!error)
					error = std::current_exception();
				// Ends the handing out; calls already running still finish.
				next = count;
			}
		}
	};
	{
		// They join at the end of this block, before `error` is read and while the counter and
		// mutex still exist.
		std::vector<std::jthread> helpers; // the calling thread works as well
		for (size_t i = 1; i < std::min(count, cores); ++i)
			helpers.emplace_back(run);
		run();
	}
	if (error)
		std::rethrow_exception(error);
}
