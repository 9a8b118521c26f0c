/// A parallel for loop over all cores.
#pragma once

#include <cstddef>
#include <functional>

/// Calls `work(i)` for every i below `count`, on several threads, and returns when all are done. The first error that a
/// call throws is thrown again here; the calls that had not begun by then are left out.
void ForEachInParallel(size_t count, const std::function<void(size_t)>& work);
