/*
 * Gives arbitrary bytes to the decoders. Base85 and AES are also checked by a round trip, while
 * the others only have to return.
 */
#include "data/Base85.h"
#include "data/Cipher.h"
#include "data/DecompressStream.h"
#include "data/LZ4Ash.h"
#include "data/LibPack.h"
#include "tests/fuzz/Fuzz.h"

FUZZ(Base85)
{
    Base85V2::Decode(input);
    if (Base85V2::Decode(Base85V2::Encode(input)) != input)
        std::abort();
}

FUZZ(LZ4Ash)
{
    // The last argument is a limit of 64 MiB, so that a short input can't ask for unbounded
    // output.
    std::string data;
    LZ4Ash::Unpack(input, data, 64 << 20);
}

FUZZ(LibPack)
{
    std::string data;
    if (!input.empty())
        LibPack::Decompress(input.substr(1), static_cast<CompressionTypes>(input[0] % 9), 1u << 31, data);
}

/// The first byte tells the type, the second how much arrives at a time.
FUZZ(DecompressStream)
{
    const auto stream = input.size() < 2 ? nullptr : DecompressStream::Create(static_cast<CompressionTypes>(input[0] % 9));
    if (!stream)
        return;
    // The byte 0 still means a step of 1, so the loop always moves on.
    const std::size_t step = 1 + static_cast<unsigned char>(input[1]);
    input.remove_prefix(2);
    std::string output(100'000, '\0');
    for (std::size_t arrived = 0; arrived < input.size();) {
        arrived = std::min(arrived + step, input.size());
        // The stream gets everything that has arrived so far, not just the new part.
        if (!stream->Decompress(input.substr(0, arrived), output, 1000))
            return;
    }
}

FUZZ(DecryptAes)
{
    const CipherKey key{"0123456789abcdef", "0123456789abcdef"};
    const std::optional<std::string> data = DecryptAes(input, key);
    // Refused input and empty data are left out; any other result must encrypt to exactly the same
    // bytes.
    if (data && !data->empty() && EncryptAes(*data, key) != input)
        std::abort();
}
