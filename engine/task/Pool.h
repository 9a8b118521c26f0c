#pragma once

#include <cstddef>

/// A pool allocator for small things that come and go by the thousand: components and the frames of tasks. Things of one size lie
/// side by side, in the order in which they were made, so that a loop over them reads memory straight on. Main thread only.
class Pool
{
public:
	static void* Take(std::size_t size);
	static void Return(void* memory, std::size_t size);
};

/// Base of classes that the pool allocates.
struct Pooled
{
	static void* operator new(std::size_t size) { return Pool::Take(size); }
	static void operator delete(void* memory, std::size_t size) { Pool::Return(memory, size); }
};
