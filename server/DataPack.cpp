/*
 * Unpacks a data pack into its files, after checking the size it claims against a limit and
 * against what was really unpacked.
 */
#include "server/DataPack.h"

#include "data/Archive.h"
#include "data/LibPack.h"
#include "data/LittleEndian.h"

namespace
{

constexpr std::size_t numberSize = 4;
constexpr std::size_t largestArchive = 256 << 20;

} // namespace

std::vector<DataPackMember> ReadDataPack(std::string_view pack)
{
    // A pack too short for its size gets one above the limit, so the test below fails before
    // substr could throw std::out_of_range.
    const std::size_t size = pack.size() < numberSize ? largestArchive + 1 : ReadUint32(pack.data());
    std::string archive;
    if (size > largestArchive || !LibPack::Decompress(pack.substr(numberSize), CompressionTypes::ZSTD, size, archive) ||
        archive.size() != size)
        throw std::runtime_error("The data pack is damaged.");
    std::vector<DataPackMember> members;
    for (const ArchiveMember& member : ReadArchive(archive))
        members.push_back({std::string(member.path), std::string(member.content)});
    return members;
}
