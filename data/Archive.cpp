/*
 * Packs files into one string and takes it apart again. The layout is a 32-bit count, then for
 * each file the length of its path as a short number, the path, the 32-bit length of the content
 * and the content. Reading shortens one view from its front, so the calls must keep the order in
 * which WriteArchive appends.
 */
#include "data/Archive.h"

#include <stdexcept>

#include "data/LittleEndian.h"

namespace
{

std::string_view Take(std::string_view& archive, std::size_t size)
{
    // Without this check, substr would quietly return fewer bytes than asked for.
    if (size > archive.size())
        throw std::runtime_error("The archive is damaged.");
    const std::string_view taken = archive.substr(0, size);
    archive.remove_prefix(size);
    return taken;
}

std::uint32_t TakeNumber(std::string_view& archive)
{
    return ReadUint32(Take(archive, sizeof(std::uint32_t)).data());
}

/// Seven bits in each byte, the lowest first. All but the last byte have their top bit set.
std::size_t TakeShortNumber(std::string_view& archive)
{
    std::size_t number = 0;
    // Takes five bytes at most, with shifts from 0 to 28. The bytes AC 02 give 0x2C + (2 << 7) =
    // 300.
    for (int shift = 0; shift < 32; shift += 7) {
        const auto byte = static_cast<unsigned char>(Take(archive, 1).front());
        number |= std::size_t(byte & 0x7F) << shift;
        if (byte < 0x80)
            return number;
    }
    throw std::runtime_error("The archive is damaged.");
}

void AppendNumber(std::string& archive, std::size_t number)
{
    char bytes[sizeof(std::uint32_t)];
    WriteUint32(bytes, static_cast<std::uint32_t>(number));
    archive.append(bytes, sizeof bytes);
}

void AppendShortNumber(std::string& archive, std::size_t number)
{
    for (; number >= 0x80; number >>= 7)
        archive += static_cast<char>(number | 0x80);
    archive += static_cast<char>(number);
}

} // namespace

std::vector<ArchiveMember> ReadArchive(std::string_view archive)
{
    std::vector<ArchiveMember> members;
    // Nothing is reserved by the count, so one that is too high ends in the exception of Take and
    // not in a huge allocation.
    for (std::uint32_t count = TakeNumber(archive); count > 0; --count) {
        // The view is passed by reference, so Take starts behind the length that its own argument
        // has just removed.
        const std::string_view path = Take(archive, TakeShortNumber(archive));
        const std::string_view content = Take(archive, TakeNumber(archive));
        members.push_back({path, content});
    }
    return members;
}

std::string WriteArchive(const std::map<std::string, std::string>& files)
{
    std::string archive;
    AppendNumber(archive, files.size());
    // The map sorts by path, so equal files give equal archives.
    for (const auto& [path, content] : files) {
        AppendShortNumber(archive, path.size());
        archive += path;
        AppendNumber(archive, content.size());
        archive += content;
    }
    return archive;
}
