#include "data/Base85.h"
#include "data/Cipher.h"
#include "data/DecompressStream.h"
#include "data/LZ4Ash.h"
#include "data/LibPack.h"
#include "tests/fuzz/Fuzz.h"

namespace
{

/// Kept for all runs, since making one takes longer than most. Null for types that aren't streams.
DecompressStream* GetStream(CompressionTypes type)
{
    static std::unordered_map<CompressionTypes, std::unique_ptr<DecompressStream>> streams;
    const auto [known, isNew] = streams.try_emplace(type);
    if (isNew)
        known->second = DecompressStream::Create(type);
    else if (known->second)
        known->second->DecompressInit();
    return known->second.get();
}

} // namespace

FUZZ(Base85)
{
    Base85V2::Decode(input);
    if (Base85V2::Decode(Base85V2::Encode(input)) != input)
        std::abort();
}

FUZZ(LZ4Ash)
{
    std::string data;
    LZ4Ash::Unpack(input, data, 64 << 20);
}

FUZZ(LibPack)
{
    if (input.empty())
        return;
    constexpr std::size_t most = 1u << 31;
    std::string data;
    const auto type = static_cast<CompressionTypes>(input[0] % 9);
    input.remove_prefix(1);
    if (type == CompressionTypes::ZSTD || type == CompressionTypes::LZMA2)
        LibPack::Decompress(input, *GetStream(type == CompressionTypes::ZSTD ? CompressionTypes::ZSTDStr : CompressionTypes::LZMA2Str),
                            most, data);
    else
        LibPack::Decompress(input, type, most, data);
}

/// The first byte tells the type, the second how much arrives at a time.
FUZZ(DecompressStream)
{
    DecompressStream* const stream = input.size() < 2 ? nullptr : GetStream(static_cast<CompressionTypes>(input[0] % 9));
    if (!stream)
        return;
    const std::size_t step = 1 + static_cast<unsigned char>(input[1]);
    input.remove_prefix(2);
    std::string output(100'000, '\0');
    for (std::size_t arrived = 0; arrived < input.size();) {
        arrived = std::min(arrived + step, input.size());
        if (!stream->Decompress(input.substr(0, arrived), output, 1000))
            return;
    }
}

FUZZ(DecryptAes)
{
    const CipherKey key{"0123456789abcdef", "0123456789abcdef"};
    const std::optional<std::string> data = DecryptAes(input, key);
    if (data && !data->empty() && EncryptAes(*data, key) != input)
        std::abort();
}
