/*
 * Packs data files and unpacks them together with the digests of both their forms.
 */
#include "server/DataFile.h"

#include "core/Hashes.h"
#include "data/LZ4Ash.h"

std::string PackDataFile(std::string_view content)
{
    std::string frame;
    return std::string(LZ4Ash::Pack(content, frame));
}

std::optional<DataFile> UnpackDataFile(std::string_view packed)
{
    DataFile file;
    // Compared with a freshly packed empty text, so that an empty file isn't taken for a damaged
    // one.
    const bool isEmpty = packed == PackDataFile(""); // A frame that LZ4Ash doesn't unpack.
    if (!isEmpty && !LZ4Ash::Unpack(packed, file.content))
        return std::nullopt;
    file.hashes = {MD5Digits(packed), MD5Digits(file.content)};
    return file;
}
