#include "engine/task/Pool.h"

#include <new>

#if defined(__SANITIZE_ADDRESS__)

// The sanitizer has to see every block by itself to notice a use after its end.
void* Pool::Take(std::size_t size) { return ::operator new(size); }

void Pool::Return(void* memory, std::size_t size) { ::operator delete(memory, size); }

#else

constexpr std::size_t kGrain = 16;
constexpr std::size_t kLargest = 1024;
constexpr std::size_t kSlab = 64 * 1024;

namespace
{
struct FreeBlock
{
	FreeBlock* next;
};

struct SizeClass
{
	FreeBlock* free;
	char* fresh; // the part of the newest slab that nobody has had yet
	char* end;
};
} // namespace

static SizeClass classes[kLargest / kGrain + 1];

void* Pool::Take(std::size_t size)
{
	if (size > kLargest)
		return ::operator new(size);
	const std::size_t index = (size + kGrain - 1) / kGrain;
	SizeClass& blocks = classes[index];
	if (blocks.free != nullptr)
	{
		FreeBlock* block = blocks.free;
		blocks.free = block->next;
		return block;
	}
	const std::size_t length = index * kGrain;
	if (static_cast<std::size_t>(blocks.end - blocks.fresh) < length)
	{
		blocks.fresh = static_cast<char*>(::operator new(kSlab));
		blocks.end = blocks.fresh + kSlab;
	}
	void* const block = blocks.fresh;
	blocks.fresh += length;
	return block;
}

void Pool::Return(void* memory, std::size_t size)
{
	if (size > kLargest)
	{
		::operator delete(memory);
		return;
	}
	SizeClass& blocks = classes[(size + kGrain - 1) / kGrain];
	FreeBlock* const block = static_cast<FreeBlock*>(memory);
	block->next = blocks.free;
	blocks.free = block;
}

#endif
