/*
 * Moves positions within shared memory and keeps start <= tail <= head <= end, checking each move
 * before it is made.
 */
#include "content/patch/VirtualBuffer.h"

namespace
{

void Require(bool fits)
{
    if (!fits)
        throw std::out_of_range("[pta] buffer overflow");
}

} // namespace

void VirtualBuffer::SetBuffer(std::span<char> memory)
{
    buffer = memory;
    SetRange(0, memory.size());
}

void VirtualBuffer::SetRange(std::size_t newStart, std::size_t length)
{
    // Comparing with the space left avoids newStart + length, which could wrap round for a huge
    // length and pass.
    Require(newStart <= buffer.size() && length <= buffer.size() - newStart);
    start = head = tail = newStart;
    end = newStart + length;
}

void VirtualBuffer::Enqueue(std::string_view bytes)
{
    Require(bytes.size() <= end - head);
    std::ranges::copy(bytes, buffer.begin() + static_cast<std::ptrdiff_t>(head));
    head += bytes.size();
}

void VirtualBuffer::Enqueue(std::size_t count)
{
    Require(count <= end - head);
    // The bytes are in place already, so only the head moves.
    head += count;
}

void VirtualBuffer::Dequeue(std::size_t count)
{
    Require(count <= head - tail);
    tail += count;
}
