/*
 * Turns a content folder into packs of asset bundles, and the change from one state of a pack to
 * another into compressed fragments that can be unpacked in place. PackMaker first assigns each
 * file to one bundle, then follows the paths named in JSON files to learn which bundles need which
 * others, and adds a description to each pack. WritePatch makes one stream of the installed and
 * the wanted files, packs it for each variant, and writes the header last. WriteAddresses reads
 * the descriptions back to map each asset to its pack, so it needs packs that contain them.
 */
#include "standin/packs/PackBuilder.h"

#include <set>

#include <zstd.h>

#include "content/AssetAddressMap.h"
#include "content/AssetBundle.h"
#include "content/AssetList.h"
#include "content/patch/PatchCommon.h"
#include "core/StringHelper.h"
#include "data/DecompressStream.h"
#include "data/LibPack.h"
#include "data/ZubJson.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"

namespace
{

/// Games have a buffer for the largest of them, unpacked.
constexpr std::size_t largestPackedFile = 4 << 20;
/// What is downloaded at once.
constexpr std::size_t largestFragment = 512 << 10;

// ---- Bundles

std::string GetBundleName(const std::string& folder)
{
    return StringHelper::ToLower(folder) + ".bundle";
}

using Bundles = Map<std::string, std::map<std::string, std::string>>; ///< files by path, by folder

Bundles ReadFolders(const std::filesystem::path& content, const std::vector<std::string>& folders)
{
    Bundles bundles;
    for (const std::string& folder : folders)
        for (const auto& file : std::filesystem::recursive_directory_iterator(content / folder)) {
            // Relative to the content and with forward slashes on every platform, as this text is
            // later compared with the references in JSON files.
            const std::string path = file.path().lexically_relative(content).generic_string();
            // A folder in which no file passes gets no entry, and so no bundle.
            if (file.is_regular_file() && file.path().extension() != ".svg")
                bundles[folder][path] = Files::Read(Assets::FindInPackage(content, path)).value();
        }
    return bundles;
}

/// Calls the function with each text in it.
void VisitTexts(const JsonValue& json, const std::function<void(const std::string&)>& visit)
{
    // Of objects, just the values are visited, not the keys, so a path that is used as a key
    // doesn't count as a reference.
    if (const auto* text = json.TryGet<std::string>())
        visit(*text);
    else if (const auto* list = json.TryGet<JsonValue::List>())
        std::ranges::for_each(*list, [&](const JsonValue& each) { VisitTexts(each, visit); });
    else if (const auto* members = json.TryGet<JsonValue::Members>())
        std::ranges::for_each(*members, [&](const JsonMember& member) { VisitTexts(member.value, visit); });
}

/// The packs while they are made.
class PackMaker
{
public:
    PackMaker(const std::filesystem::path& content, const std::string& platform)
    {
        // The file lists paths by name; it is turned round here, as Make looks for the name of a
        // path. Without the file, all assets go by their paths.
        if (std::filesystem::exists(content / "names.json"))
            for (const auto& [name, path] : FromJsonFile<Map<std::string, std::string>>(content / "names.json"))
                names[path] = name;
        const auto list = FromJsonFile<Map<std::string, std::vector<std::string>>>(content / "packs.json");
        for (const auto& [pack, folders] : list) {
            if (pack != StringHelper::ToLower(pack))
                throw std::runtime_error(fmt::format("The name of the pack {} must be in lower case.", pack));
            for (auto& [folder, files] : ReadFolders(content, folders)) {
                const std::string name = fmt::format("{}/{}/{}", platform, pack, GetBundleName(folder));
                // Each path can have just one home, or a reference to it would be ambiguous.
                // Listing a folder together with one inside it fails here, too. All homes have to
                // be known before Make follows the first reference.
                for (const auto& [path, text] : files)
                    if (!homes.emplace(path, name).second)
                        throw std::runtime_error(fmt::format("{} is in two bundles.", path));
                bundles[name] = {pack, fmt::format("{}/{}", platform, pack), GetBundleName(folder), std::move(files)};
            }
        }
    }

    ContentPacks Make()
    {
        ContentPacks packs;
        std::map<std::string, ContentPackage> packages;
        for (const auto& [name, bundle] : bundles) {
            packs[bundle.pack][bundle.name] = AssetBundle::Write(bundle.files);
            std::set<std::string> needed;
            FindNeeded(name, needed);
            // FindNeeded puts the bundle itself in, too, which ends circles; it mustn't be listed
            // as needing itself.
            needed.erase(name);
            for (const auto& [path, text] : bundle.files) {
                const auto known = names.find(path);
                // Each asset lists what its whole bundle needs, even if its own file refers to
                // nothing.
                packages[bundle.pack].assetList.assetInfo.assetInfoList.push_back(
                    std::make_shared<const AssetInfo>(bundle.name, known == names.end() ? path : known->second, path, bundle.root,
                                                      std::vector<std::string>(needed.begin(), needed.end())));
            }
        }
        for (auto& [pack, package] : packages) {
            package.contentSystemVersion = ContentPackage::currentSystemVersion;
            package.packageID = pack;
            // Written after all bundles are done, as it lists the assets of every bundle in the
            // pack.
            packs[pack][ContentPackage::fileName] = ZubJson::ToJson(package, ZubJson::JsonLib::VantorJson);
        }
        return packs;
    }

private:
    struct Bundle {
        std::string pack;
        std::string root;
        std::string name;
        std::map<std::string, std::string> files;
    };

    /// Adds the bundle, those to which its files refer, and what these need.
    void FindNeeded(const std::string& name, std::set<std::string>& needed)
    {
        // A bundle that is already in the set isn't followed again. If A needs B and B needs A,
        // the walk ends when it comes back to A.
        if (needed.insert(name).second)
            for (const std::string& reference : FindReferences(name))
                FindNeeded(reference, needed);
    }

    /// The bundles to which its files refer. They are read once, as that takes longest of all.
    const std::set<std::string>& FindReferences(const std::string& name)
    {
        // The entry is made before it is filled. Callers keep the reference while they recurse and
        // further entries are added; that works because a std::map doesn't move its elements.
        const auto [found, isNew] = references.try_emplace(name);
        for (const auto& [path, text] : isNew ? bundles.at(name).files : std::map<std::string, std::string>()) {
            // Just what begins with a bracket is taken for JSON. Other files are packed all the
            // same but aren't searched.
            if (!text.starts_with('{') && !text.starts_with('['))
                continue;
            try {
                VisitTexts(JsonValue::Parse(text, path), [&](const std::string& reference) {
                    // A text counts only if it is the whole path of a packed file; other texts are
                    // passed over.
                    if (const auto home = homes.find(reference); home != homes.end())
                        found->second.insert(home->second);
                });
            } catch (const JsonError&) {
                Log::Exception("A content pack"); // The game takes all other files.
            }
        }
        return found->second;
    }

    std::map<std::string, Bundle> bundles; ///< by pack and name
    std::map<std::string, std::set<std::string>> references;
    std::map<std::string, std::string> homes; ///< the bundle of each path
    std::map<std::string, std::string> names; ///< by path, of files that games know by another name
};

// ---- Packing

struct PackedFile {
    std::size_t size; ///< unpacked
    std::string packed;
};

std::string Pack(std::string_view data, CompressionTypes type)
{
    std::string packed;
    if (type != CompressionTypes::ZSTDStr) {
        if (!LibPack::Compress(data, type, packed))
            throw std::invalid_argument("Patches are not packed in this way.");
        return packed;
    }
    const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> context(ZSTD_createCCtx(), ZSTD_freeCCtx);
    ZSTD_CCtx_setParameter(context.get(), ZSTD_c_compressionLevel, 9);
    ZSTD_CCtx_setParameter(context.get(), ZSTD_c_contentSizeFlag, 0); // The header tells the size already.
    // The bound is the most that zstd can need for this size, so the room suffices even for data
    // that doesn't shrink. The second resize cuts it to what was written.
    packed.resize(ZSTD_compressBound(data.size()));
    packed.resize(ZSTD_compress2(context.get(), packed.data(), packed.size(), data.data(), data.size()));
    return packed;
}

/// As games do it: the packed file lies at the end of the buffer in which it is unpacked. Less room and shorter steps than theirs prove it
/// however it arrives.
bool UnpacksInPlace(std::string_view packed, CompressionTypes type, std::string_view data)
{
    constexpr std::size_t room = PatchCommon::inPlacePadSize / 2, step = 1024;
    // Without this, the unsigned subtraction below would wrap round for a packed file that is too
    // long.
    if (packed.size() > data.size() + room)
        return false;
    std::string buffer(data.size() + room - packed.size(), '\0');
    buffer += packed;
    // A view into the same buffer that is being written. Output that overtakes the input destroys
    // what hasn't been read yet, and this is what the trial is to find out.
    const std::string_view input = std::string_view(buffer).substr(buffer.size() - packed.size());
    const auto stream = DecompressStream::Create(type);
    // A step that brings no output counts as a failure; otherwise the loop might never end.
    for (std::size_t done = 0; done < data.size(); done = stream->GetOutputPosition())
        if (!stream->Decompress(input, std::span(buffer).first(data.size()), step) || stream->GetOutputPosition() == done)
            return false;
    // Input that was overwritten may still unpack without an error, so the result is compared,
    // too.
    return std::string_view(buffer).starts_with(data);
}

/// What doesn't get smaller can't be unpacked in place if it is long, so that it is cut into shorter files. False if that doesn't help.
bool PackInPlace(std::string_view data, CompressionTypes type, std::vector<PackedFile>& files)
{
    std::string packed = Pack(data, type);
    if (UnpacksInPlace(packed, type, data)) {
        files.push_back({data.size(), std::move(packed)});
        return true;
    }
    constexpr std::size_t shortest = 64 << 10;
    const std::size_t half = data.size() / 2;
    // A file of 4 MiB can be halved six times, down to 64 KiB; one of less than 128 KiB isn't cut.
    // If the second half fails, those of the first stay in the list, which PackStream then clears.
    return half >= shortest && PackInPlace(data.substr(0, half), type, files) && PackInPlace(data.substr(half), type, files);
}

/// The type becomes None if the stream can only be sent as it is.
std::vector<PackedFile> PackStream(std::string_view stream, CompressionTypes& type)
{
    std::vector<PackedFile> files;
    // 10 MiB are cut into 4, 4 and 2. One piece that can't be packed ends the loop, as the type
    // holds for the whole variant.
    for (std::size_t place = 0; place < stream.size() && type != CompressionTypes::None; place += largestPackedFile)
        if (!PackInPlace(stream.substr(place, largestPackedFile), type, files))
            type = CompressionTypes::None;
    if (type != CompressionTypes::None)
        return files;
    // Pieces that were packed before the failure mustn't be mixed with plain ones.
    files.clear();
    for (std::size_t place = 0; place < stream.size(); place += largestPackedFile) {
        const std::string_view file = stream.substr(place, largestPackedFile);
        files.push_back({file.size(), std::string(file)});
    }
    return files;
}

/// Writes the fragments of a variant.
VariantInfo WriteVariant(const std::string& folder, std::int32_t id, CompressionTypes type, std::string_view stream)
{
    VariantInfo variant{.id = id};
    // PackStream may change the type to None, so pTyp is set after this call and not with the id.
    for (const PackedFile& file : PackStream(stream, type)) {
        const std::size_t index = variant.uLens.size();
        variant.uLens.push_back(static_cast<std::int32_t>(file.size));
        auto& lengths = variant.pLens.emplace_back();
        auto& checksums = variant.crcs.emplace_back();
        // A packed file of 1300 KiB gives fragments of 512, 512 and 276 KiB.
        for (std::size_t place = 0; place < file.packed.size(); place += largestFragment) {
            const std::string_view fragment = std::string_view(file.packed).substr(place, largestFragment);
            // The length is added after the name is made, so that lengths.size() is the number of
            // this fragment, from 0 on.
            Files::ReplaceInCache(PatchCommon::FragmentFilename(folder, id, index, lengths.size()), fragment);
            lengths.push_back(static_cast<std::int32_t>(fragment.size()));
            // Of the packed bytes, so that a fragment can be checked without unpacking it.
            checksums.push_back(PatchCommon::Crc32(fragment));
        }
        variant.maxPakLen = std::max(variant.maxPakLen, static_cast<std::int32_t>(file.packed.size()));
        variant.maxUnpLen = std::max(variant.maxUnpLen, variant.uLens.back());
    }
    variant.pTyp = type;
    return variant;
}

} // namespace

ContentPacks PackBuilder::MakePacks(const std::filesystem::path& content, const std::string& platform)
{
    // Content without packs.json isn't an error; it just gives no packs.
    return std::filesystem::exists(content / "packs.json") ? PackMaker(content, platform).Make() : ContentPacks();
}

PackBuilder::PackBuilder(std::filesystem::path root, std::string platform, std::vector<Variant> variants)
    : root(std::move(root)), platform(std::move(platform)), variants(std::move(variants))
{
}

PackBuilder::PackBuilder(std::filesystem::path root, std::string platform)
    : PackBuilder(std::move(root), std::move(platform), {{1, CompressionTypes::ZSTDStr}})
{
}

void PackBuilder::WritePatch(const std::string& pack, int oldVersion, int newVersion, const PackFiles& installed,
                             const PackFiles& wanted) const
{
    const std::string folder = GetFolder(pack, oldVersion, newVersion);
    // An earlier patch between the same versions may have had more fragments, which would
    // otherwise be left behind.
    std::filesystem::remove_all(folder);
    // Made once, as all variants carry the same stream and differ just in how it is packed.
    const std::string stream = MakePatchStream(installed, wanted);
    PatchHeader header;
    for (const Variant& variant : variants)
        header.vars.push_back(WriteVariant(folder, variant.id, variant.type, stream));
    const std::string bytes = header.Write();
    if (bytes.size() > PatchCommon::hdrBufSize)
        throw std::runtime_error(fmt::format("The pack {} is too large: games can't take a header of {} bytes.", pack, bytes.size()));
    // The header comes last: if something throws before, the folder has none.
    Files::ReplaceInCache(folder + std::string(PatchCommon::hdrFilename), bytes);
}

void PackBuilder::WriteAddresses(int version, const ContentPacks& packs) const
{
    AssetAddressMap map;
    for (const auto& [pack, files] : packs) {
        const auto package = ZubJson::ToObject<ContentPackage>(files.at(ContentPackage::fileName), ZubJson::JsonLib::VantorJson);
        // The name of the pack is added only after its assets, so the size of the list is the
        // index that it will get: 0 for the first pack, 1 for the second.
        for (const AssetList::Record& asset : package.assetList.assetInfo.assetInfoList)
            map.assetAddresses.push_back({asset->sourcePathHash, static_cast<std::int32_t>(map.indexedPackIDs.size())});
        map.indexedPackIDs.push_back(pack);
    }
    Files::ReplaceInCache(GetFolder("cadr", 0, version) + AssetAddressMap::fileName, ZubJson::ToJson(map, ZubJson::JsonLib::VantorJson));
}

std::string PackBuilder::GetFolder(const std::string& pack, int oldVersion, int newVersion) const
{
    return root / PatchCommon::VersionBaseFolder("Tav", platform, std::to_string(oldVersion), std::to_string(newVersion), pack);
}
