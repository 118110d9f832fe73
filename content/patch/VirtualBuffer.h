// VirtualBuffer.h: how the bytes of a patch pass from the download to the unpacker, and from that to the patcher, in one buffer.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

/// A window into memory that several share, and a queue in it: bytes are added at its head and taken at its tail. What would reach beyond
/// the window throws std::out_of_range and changes nothing.
class VirtualBuffer
{
public:
    /// The window is all of the memory, which must outlive its use.
    void SetBuffer(std::span<char> memory);
    /// Another window into the same memory, from which nothing was taken yet.
    void SetRange(std::size_t newStart, std::size_t length);
    void Reset() { SetRange(start, end - start); }

    /// Copies the bytes in.
    void Enqueue(std::string_view bytes);
    /// Somebody has written so many bytes to GetRoom().
    void Enqueue(std::size_t count);
    void Dequeue(std::size_t count);

    /// What was added, and not taken yet.
    std::string_view GetQueued() const { return View(tail, head); }
    /// What was ever added to this window, as long as nobody else has written there.
    std::string_view GetAdded() const { return View(start, head); }
    /// For what is still to come.
    std::span<char> GetRoom() const { return buffer.subspan(head, end - head); }
    /// The whole window.
    std::span<char> GetRange() const { return buffer.subspan(start, end - start); }

    std::size_t QueuedLength() const { return head - tail; }
    std::size_t AddedLength() const { return head - start; }
    /// Nothing was ever added: a window from which all was taken again isn't empty.
    bool IsEmpty() const { return head == start; }
    bool IsFull() const { return head == end && !buffer.empty(); }
    /// All that fits was added and taken.
    bool IsExhausted() const { return tail == end && !buffer.empty(); }

private:
    std::string_view View(std::size_t from, std::size_t to) const
    {
        return std::string_view(buffer.data(), buffer.size()).substr(from, to - from);
    }

    std::span<char> buffer;
    std::size_t start = 0; ///< all four are places in the buffer
    std::size_t end = 0;
    std::size_t head = 0;
    std::size_t tail = 0;
};
