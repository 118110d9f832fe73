/*
 * Checks and reads the header of a patch, forms the addresses of its files and reckons the
 * checksum of their bytes. Read turns the UTF-16 of the header into a PatchHeader, and Write does
 * the reverse. FindVariant picks a variant by id, and IsSound tells whether its three lists agree.
 * VersionBaseFolder gives the folder that FragmentFilename then builds on.
 */
#include "content/patch/PatchCommon.h"

#include <numeric>

#include <isa-l/crc.h>

#include "data/ZubJson.h"
#include "engine/Utf8.h"

bool VariantInfo::IsSound() const
{
    if (uLens.empty() || pLens.size() != uLens.size() || crcs.size() != uLens.size())
        return false;
    // Each file is unpacked within one buffer, which has room for the largest.
    const std::int64_t room = *std::ranges::max_element(uLens) + std::int64_t(PatchCommon::inPlacePadSize);
    // The lists have the same size by now, so i fits all three. The sums are in 64 bits, as many
    // lengths of 32 bits could overflow. With uLens of 1000 and 5000 the room is 7048 bytes, and
    // either file may take up that much when packed; bare data must have exactly its unpacked
    // length.
    for (std::size_t i = 0; i < uLens.size(); i++) {
        const std::int64_t packed = std::accumulate(pLens[i].begin(), pLens[i].end(), std::int64_t(0));
        const bool fits = pTyp == CompressionTypes::None ? packed == uLens[i] : packed <= room;
        if (uLens[i] < 0 || !fits || crcs[i].size() != pLens[i].size() ||
            std::ranges::any_of(pLens[i], [](auto length) { return length < 0; }))
            return false;
    }
    return true;
}

std::optional<PatchHeader> PatchHeader::Read(std::string_view file)
{
    std::u16string units(file.size() / 2, u'\0');
    if (file.size() % 2 != 0)
        throw JsonError("Half a character is left.");
    // The bytes are taken as they lie, which fits a machine that has the lowest byte first, as the
    // file does.
    std::memcpy(units.data(), file.data(), file.size());
    return ZubJson::ToObject<std::optional<PatchHeader>>(ToUtf8(units), ZubJson::JsonLib::MapperJson);
}

std::string PatchHeader::Write() const
{
    const std::u16string units = ToUtf16(ZubJson::ToJson(*this, ZubJson::JsonLib::MapperJson));
    return {reinterpret_cast<const char*>(units.data()), units.size() * 2};
}

const VariantInfo* PatchHeader::FindVariant(std::int32_t id) const
{
    // The pointer leads into vars and holds only until that vector changes. Of several with the
    // same id the first is found.
    const auto found = std::ranges::find(vars, id, &VariantInfo::id);
    return found == vars.end() ? nullptr : &*found;
}

std::string PatchCommon::FormatVersionId(std::string_view versionId)
{
    constexpr std::size_t length = zeroPatchVersionId.size();
    std::string digits;
    std::ranges::copy_if(versionId, std::back_inserter(digits), [](char c) { return c >= '0' && c <= '9'; });
    // Cuts at the end: "1.20.3456" becomes "120345".
    digits.resize(std::min(digits.size(), length));
    return std::string(length - digits.size(), '0') + digits;
}

std::string PatchCommon::VersionBaseFolder(std::string_view projectName, std::string_view platformName, std::string_view oldVersionId,
                                           std::string_view newVersionId, std::string_view packId)
{
    constexpr int patch3VersionId = 0; // Of the data's form.
    // The slash at the end is needed, since FragmentFilename puts the variant right behind it.
    return fmt::format("{}_{}/{}_{}_{:02}/{}/", projectName, platformName, FormatVersionId(oldVersionId), FormatVersionId(newVersionId),
                       patch3VersionId, packId);
}

std::string PatchCommon::FragmentFilename(std::string_view versionBaseFolder, std::int32_t variantId, std::size_t fileIndex,
                                          std::size_t fragmentIndex)
{
    return fmt::format("{}{:02}/{:04}_{:04}.zub", versionBaseFolder, variantId, fileIndex, fragmentIndex);
}

std::uint32_t PatchCommon::Crc32(std::string_view data, std::uint32_t crc)
{
    constexpr std::size_t most = 1 << 30; // The library takes an int.
    // Each round goes on from the crc of the last, so the cuts don't show in the result. Empty
    // data gives back crc as it came.
    for (; !data.empty(); data.remove_prefix(std::min(data.size(), most))) {
        auto* bytes = reinterpret_cast<unsigned char*>(const_cast<char*>(data.data())); // It only reads them.
        crc = crc32_iscsi(bytes, static_cast<int>(std::min(data.size(), most)), crc);
    }
    return crc;
}

#include "content/patch/PatchCommon.described.h"
