#include "server/DataPack.h"

#include "data/LibPack.h"
#include "data/LittleEndian.h"

namespace
{

constexpr std::size_t numberSize = 4;
constexpr std::size_t largestArchive = 256 << 20;

[[noreturn]] void Fail()
{
    throw std::runtime_error("The data pack is damaged.");
}

std::string_view Take(std::string_view& archive, std::size_t size)
{
    if (size > archive.size())
        Fail();
    const std::string_view taken = archive.substr(0, size);
    archive.remove_prefix(size);
    return taken;
}

std::uint32_t TakeNumber(std::string_view& archive)
{
    return ReadUint32(Take(archive, numberSize).data());
}

/// Seven bits in each byte, the lowest first. All but the last byte have their top bit set.
std::size_t TakeShortNumber(std::string_view& archive)
{
    std::size_t number = 0;
    for (int shift = 0; shift < 32; shift += 7) {
        const auto byte = static_cast<unsigned char>(Take(archive, 1).front());
        number |= std::size_t(byte & 0x7F) << shift;
        if (byte < 0x80)
            return number;
    }
    Fail();
}

} // namespace

std::vector<DataPackMember> ReadDataPack(std::string_view pack)
{
    const std::size_t size = TakeNumber(pack);
    std::string unpacked;
    if (size > largestArchive || !LibPack::Decompress(pack, CompressionTypes::ZSTD, size, unpacked) || unpacked.size() != size)
        Fail();
    std::string_view archive = unpacked;
    std::vector<DataPackMember> members;
    for (std::uint32_t count = TakeNumber(archive); count > 0; --count) {
        const std::string_view path = Take(archive, TakeShortNumber(archive));
        const std::string_view content = Take(archive, TakeNumber(archive));
        members.push_back({std::string(path), std::string(content)});
    }
    return members;
}
