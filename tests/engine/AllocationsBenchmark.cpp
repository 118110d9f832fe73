// Counts for all benchmarks. The tests go without it, as their sanitizers do the allocating.
#include "tests/engine/Allocations.h"

#include <cstdlib>
#include <new>

namespace
{

std::size_t allocations = 0;

} // namespace

std::size_t CountAllocations()
{
    return allocations;
}

void* operator new(std::size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept
{
    std::free(memory);
}
