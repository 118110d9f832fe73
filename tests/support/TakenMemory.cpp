/*
 * Replaces the global new and delete, so that each piece carries a head telling whether the main
 * thread took it. With the address sanitizer neither is replaced, and both counts stay 0.
 */
#include "tests/support/TakenMemory.h"

#include <atomic>
#include <cstdlib>
#include <new>

namespace
{

// Only the main thread changes this one. Any thread may free a piece of the main thread's, so the
// other count is atomic.
std::size_t allocations = 0;
std::atomic<std::int64_t> heldPieces = 0;

} // namespace

std::size_t CountAllocations()
{
    return allocations;
}

std::int64_t CountHeldPieces()
{
    return heldPieces;
}

#if __has_feature(address_sanitizer)

const bool isMemoryCounted = false;

#else

const bool isMemoryCounted = true;

namespace
{

thread_local bool isMainThread = false;
[[maybe_unused]] const bool isMarked = isMainThread = true; // The main thread is the one that comes here.

/// Stands before each piece.
struct alignas(std::max_align_t) PieceHead {
    bool isOfMainThread;
};

} // namespace

void* operator new(std::size_t size)
{
    auto* head = static_cast<PieceHead*>(std::malloc(sizeof(PieceHead) + size));
    if (!head)
        throw std::bad_alloc();
    head->isOfMainThread = isMainThread;
    if (isMainThread) {
        ++allocations; // A breakpoint here shows who takes memory.
        ++heldPieces;
    }
    // The head's size is a multiple of the strictest fundamental alignment, so the memory behind
    // it is as well aligned as malloc's.
    return head + 1;
}

void operator delete(void* memory) noexcept
{
    if (!memory)
        return;
    PieceHead* const head = static_cast<PieceHead*>(memory) - 1;
    // Asks the head, not the current thread, so a piece given back elsewhere is still counted off.
    if (head->isOfMainThread)
        --heldPieces;
    std::free(head);
}

#endif
