// PatchCommon.h: how patches of content packs lie on a content server. Whoever makes them and whoever applies them include it.
//
// Below the server's root, each patch of a pack from one version to another has a folder. In it are the header, a PatchHeader as JSON in
// UTF-16 (lowest byte first, no mark before it), and a folder for each variant with the packed files, cut into fragments. Unpacked and put
// together, these files are a stream of commands. Numbers in it have their lowest byte first.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/LibPack.h"
#include "engine/Reflect.h"

/// One way in which the patch was packed. Lengths are in bytes.
struct VariantInfo {
    REFLECTED(VariantInfo)

    KEY("Id") std::int32_t id = 0;
    KEY("PTyp") CompressionTypes pTyp = CompressionTypes::None; ///< of all packed files: None (bare data), ZSTDStr, LZMA2Str or LZ4Str
    KEY("PLev") std::int32_t pLev = 0;                          ///< how it was packed, for who looks into it
    KEY("PAlg") std::int32_t pAlg = 0;                          ///< the same
    KEY("ULens") std::vector<std::int32_t> uLens;               ///< of each packed file, once unpacked. There is at least one
    KEY("PLens") std::vector<std::vector<std::int32_t>> pLens;  ///< of each fragment of each packed file
    KEY("Crcs") std::vector<std::vector<std::uint32_t>> crcs;   ///< Crc32 of each fragment
    KEY("MaxPakLen") std::int32_t maxPakLen = 0;
    KEY("MaxUnpLen") std::int32_t maxUnpLen = 0;

    /// Whether its packed files can be unpacked as they say.
    bool IsSound() const;
};

struct PatchHeader {
    REFLECTED(PatchHeader)

    KEY("Vars") std::vector<VariantInfo> vars;

    /// As the file has it. Nothing for the word null; throws JsonError for anything else that is none.
    static std::optional<PatchHeader> Read(std::string_view file);
    std::string Write() const;

    /// Null if there is none.
    const VariantInfo* FindVariant(std::int32_t id) const;
};

/// What stands first in a command: one byte. After it comes the number of items in two bytes, then the items, all of that kind. Only
/// AllDone has neither and must be the last byte of all.
///
/// A path is any number of folders and then a name. Each is two bytes with the length in bytes, the top bit set for a folder, and the text
/// in UTF-16. A folder counts from the pack's own and stays current for the paths after it. New and old paths each have a current folder.
/// Nothing may lead out of the pack. A checksum is the Crc32 of the whole file as it is to be then.
enum class CmdTypes : std::uint8_t {
    MovFile = 0,  ///< new path, old path, checksum: replaces the file that is there
    DelFile = 1,  ///< path: may be missing
    DupFile = 2,  ///< new path, old path, checksum: the new file must not be there yet
    PatFile1 = 3, ///< path, checksum, length of the delta in four bytes, delta: builds the file anew from itself. See PatchDelta
    PatFile2 = 4, ///< path, checksum, length in four bytes, ranges: four bytes with the offset, two with the size less 1, the new bytes
    AddFile = 5,  ///< path, checksum, length in four bytes, content
    DelFold = 6,  ///< path: the folder that is then current, with all that is in it. The name says nothing
    AddFold = 7,  ///< the same
    AllDone = 8,
};

/// The delta of PatFile1: bytes that say nothing here, then copies and data to the end. Numbers have eight bytes, of which the game reads
/// the lower four, with sign.
namespace PatchDelta
{
constexpr std::size_t metadataSize = 42;
constexpr std::uint8_t copy = 0x60; ///< offset in the old file, length
constexpr std::uint8_t data = 0x80; ///< length, bytes
} // namespace PatchDelta

class PatchCommon
{
public:
    /// Of this way to patch.
    static constexpr std::int32_t systemVersion = 3;

    /// A patch from this version installs a pack that isn't there: a zero patch. Others are deltas.
    static constexpr std::string_view zeroPatchVersionId = "000000";

    /// The digits of a version, the first six or filled up with zeros: "1.2.3" is "000123". None are "000000".
    static std::string FormatVersionId(std::string_view versionId);

    // Relative addresses, such as "Tav_linux/000012_000013_00/ui/".
    static std::string VersionBaseFolder(std::string_view projectName, std::string_view platformName, std::string_view oldVersionId,
                                         std::string_view newVersionId, std::string_view packId);
    /// "03/0000_0012.zub" in the patch's folder: the variant, the packed file and its fragment.
    static std::string FragmentFilename(std::string_view versionBaseFolder, std::int32_t variantId, std::size_t fileIndex,
                                        std::size_t fragmentIndex);
    static constexpr std::string_view hdrFilename = "_hdr_.zub";

    /// A packed file arrives at the end of a buffer that is longer than the unpacked file by this, and is unpacked to its beginning.
    static constexpr std::int32_t inPlacePadSize = 2048;
    /// In bytes. Longer headers aren't read.
    static constexpr std::int32_t hdrBufSize = 65'536;

    /// CRC-32C that neither begins nor ends with an inversion: "abc" has 0x562F9CCD. Goes on from the checksum of what stood before.
    static std::uint32_t Crc32(std::string_view data, std::uint32_t crc = 0);
};
