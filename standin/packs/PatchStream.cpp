/*
 * Turns the difference between two sets of files into one string of commands. MakePatchStream
 * keeps a map that mirrors what a game has after each command: first moves and copies, then
 * deletions, then new and changed contents. For a changed file it tries two kinds of body, one of
 * changes in place and one of pieces copied from the old file, and otherwise sends the whole
 * content. Everything goes to the end of the same string, so the order of the calls is the order
 * in which games carry it out.
 */
#include "standin/packs/PatchStream.h"

#include <set>

#include "content/patch/PatchCommon.h"
#include "data/LittleEndian.h"
#include "engine/Utf8.h"

namespace
{

/// How long a piece of the old file must be to be worth looking for.
constexpr std::size_t blockSize = 32;

// Writes the number as it lies in memory, so its type alone decides how many bytes go out. Callers
// cast to the width of the field.
template<class Number>
void Append(std::string& stream, Number number)
{
    stream.append(reinterpret_cast<const char*>(&number), sizeof number);
}

void AppendPathEntry(std::string& stream, std::string_view text, std::uint16_t mark)
{
    const std::u16string units = ToUtf16(text);
    // The length counts bytes, not characters, and shares its 16 bits with the mark: "scenes" has
    // 6 units, thus 12 bytes, and as a folder gives 0x800C. A length must therefore stay below
    // 0x8000.
    Append(stream, static_cast<std::uint16_t>(units.size() * sizeof(char16_t) | mark));
    for (const char16_t unit : units)
        Append(stream, unit);
}

// Without the "/" at its end, and empty for a path that has none. Loops that climb from folder to
// folder end by that.
std::string GetFolder(const std::string& path)
{
    return path.substr(0, path.rfind('/') == std::string::npos ? 0 : path.rfind('/'));
}

// Folder and name are separate entries: "scenes/a.json" gives "scenes" with the mark, then
// "a.json". A folder is passed as "scenes/", which leaves the name empty.
void AppendPath(std::string& stream, const std::string& path)
{
    const std::string folder = GetFolder(path);
    AppendPathEntry(stream, folder, 0x8000);
    AppendPathEntry(stream, std::string_view(path).substr(folder.empty() ? 0 : folder.size() + 1), 0);
}

void Begin(std::string& stream, CmdTypes command, const std::string& path)
{
    Append(stream, command);
    Append(stream, std::uint16_t(1));
    AppendPath(stream, path);
}

void AppendChecksum(std::string& stream, std::string_view content)
{
    Append(stream, PatchCommon::Crc32(content));
}

/// Finds the places of blocks of the old file, by a hash that moves on byte by byte.
class OldBlocks
{
public:
    // Only blocks at multiples of blockSize are entered: 100 bytes give the places 0, 32 and 64.
    // Of blocks with the same hash the first stays. The old content is only viewed and must
    // outlive this object.
    explicit OldBlocks(std::string_view old) : old(old)
    {
        for (std::size_t place = 0; place + blockSize <= old.size(); place += blockSize)
            places.emplace(Hash(old.substr(place, blockSize)), place);
    }

    static std::uint32_t Hash(std::string_view block)
    {
        std::uint32_t hash = 0;
        for (const char byte : block)
            hash = hash * factor + static_cast<unsigned char>(byte);
        return hash;
    }
    /// Of the block that begins a byte later.
    static std::uint32_t Move(std::uint32_t hash, char first, char next)
    {
        // The weight that the first byte of a block has in its hash, factor to the power of 31.
        // Arithmetic wraps at 32 bits here as in Hash, so Move gives exactly what Hash would give
        // for the next block.
        static const std::uint32_t highest = [] {
            std::uint32_t power = 1;
            for (std::size_t i = 1; i < blockSize; ++i)
                power *= factor;
            return power;
        }();
        return (hash - static_cast<unsigned char>(first) * highest) * factor + static_cast<unsigned char>(next);
    }

    /// Nothing unless the block itself is there.
    std::optional<std::size_t> Find(std::uint32_t hash, std::string_view block) const
    {
        const auto found = places.find(hash);
        // Different blocks can have the same hash, so the bytes themselves decide.
        return found != places.end() && old.substr(found->second, blockSize) == block ? std::optional(found->second) : std::nullopt;
    }

private:
    static constexpr std::uint32_t factor = 0x01000193;

    std::string_view old;
    std::unordered_map<std::uint32_t, std::size_t> places;
};

void AppendNewBytes(std::string& body, std::string_view bytes)
{
    if (bytes.empty())
        return;
    Append(body, PatchDelta::data);
    Append(body, std::uint64_t(bytes.size()));
    body += bytes;
}

/// The new content as pieces of the old one, and what lies between them.
std::string MakePieces(std::string_view old, std::string_view content)
{
    // The pieces follow a header of zeros. It counts in the size that AppendChange compares.
    std::string body(PatchDelta::metadataSize, '\0');
    const OldBlocks blocks(old);
    std::size_t told = 0; // So much of the content the body tells already.
    std::uint32_t hash = OldBlocks::Hash(content.substr(0, blockSize));
    for (std::size_t place = 0; place + blockSize <= content.size();) {
        if (std::optional<std::size_t> from = blocks.Find(hash, content.substr(place, blockSize))) {
            std::size_t begin = place, end = place + blockSize;
            // A match can begin before the block that was found, but not before told, since those
            // bytes are in the body already. Both places move back together, so *from + end -
            // begin below still is the old place of end.
            for (; begin > told && *from > 0 && content[begin - 1] == old[*from - 1]; --begin)
                --*from;
            while (end < content.size() && *from + end - begin < old.size() && content[end] == old[*from + end - begin])
                ++end;
            // With 5 new bytes put before 100 old ones, the block at 5 is found at 0 and grows to
            // 105: the body gets 5 new bytes, then a copy of 100 from 0.
            AppendNewBytes(body, content.substr(told, begin - told));
            Append(body, PatchDelta::copy);
            Append(body, std::uint64_t(*from));
            Append(body, std::uint64_t(end - begin));
            told = place = end;
            // The place has jumped by more than one byte, which Move can't follow. At the end of
            // the content this hashes a shorter rest, and the loop stops.
            hash = OldBlocks::Hash(content.substr(place, blockSize));
        } else {
            // Behind the last block there is no next byte to take in, and the loop ends anyway.
            if (place + blockSize < content.size())
                hash = OldBlocks::Move(hash, content[place], content[place + blockSize]);
            ++place;
        }
    }
    AppendNewBytes(body, content.substr(told));
    return body;
}

/// What differs between contents of the same length.
std::string MakeChanges(std::string_view old, std::string_view content)
{
    // A record begins with 4 bytes for the place and 2 for the length, so up to 5 equal bytes
    // between differences are cheaper to repeat than a new header. The length is stored less one,
    // which lets 65536 fit in 16 bits.
    constexpr std::size_t headerSize = 6, longest = 65536;
    std::string body;
    for (std::size_t begin = 0; begin < content.size(); ++begin) {
        if (content[begin] == old[begin])
            continue;
        std::size_t end = begin + 1; // Behind the last byte that differs, and close enough to the one before it.
        for (std::size_t i = end; i < content.size() && i - end < headerSize && i - begin < longest; ++i)
            if (content[i] != old[i])
                end = i + 1;
        // Differences at 10 and 14 become one record: place 10, stored length 4, and 5 bytes, 11
        // in all instead of 14 for two records.
        Append(body, static_cast<std::uint32_t>(begin));
        Append(body, static_cast<std::uint16_t>(end - begin - 1));
        body += content.substr(begin, end - begin);
        // The loop adds the one that is missing here.
        begin = end - 1;
    }
    return body;
}

void AppendFile(std::string& stream, CmdTypes command, const std::string& path, const std::string& content, std::string_view body)
{
    Begin(stream, command, path);
    // The checksum is of the finished file, the size below of the body, which for a patched file
    // is something else.
    AppendChecksum(stream, content);
    Append(stream, static_cast<std::uint32_t>(body.size()));
    stream += body;
}

/// In the shortest way.
void AppendChange(std::string& stream, const std::string& path, const std::string& old, const std::string& content)
{
    const std::string pieces = MakePieces(old, content);
    // Changes in place need equal lengths. Empty means that they can't be used, as contents that
    // differ always give at least one record.
    const std::string changes = old.size() == content.size() ? MakeChanges(old, content) : "";
    if (!changes.empty() && changes.size() < pieces.size())
        AppendFile(stream, CmdTypes::PatFile2, path, content, changes);
    else if (pieces.size() < content.size())
        AppendFile(stream, CmdTypes::PatFile1, path, content, pieces);
    else
        AppendFile(stream, CmdTypes::AddFile, path, content, content);
}

// With all folders above them: "scenes/a/b.json" gives "scenes/a" and "scenes".
std::set<std::string> ListFolders(const PackFiles& files)
{
    std::set<std::string> folders;
    for (const auto& [path, content] : files)
        for (std::string folder = GetFolder(path); !folder.empty(); folder = GetFolder(folder))
            folders.insert(folder);
    return folders;
}

} // namespace

std::string MakePatchStream(const PackFiles& installed, const PackFiles& wanted)
{
    std::string stream;
    PackFiles files = installed;
    // Files that only have another name come first, while the old ones are as they were.
    for (const auto& [path, content] : wanted) {
        // A source that was moved is gone from files and can't serve twice. If a becomes b and c,
        // b is a move, and c is added in full later. Paths that exist already are left to the last
        // loop, so no source is overwritten here.
        const auto same = std::ranges::find(installed, content, &PackFiles::value_type::second);
        if (files.contains(path) || same == installed.end() || !files.contains(same->first))
            continue;
        // If the old name is still wanted, even with other content, the file has to stay there, so
        // it is copied.
        const bool isMove = !wanted.contains(same->first);
        Begin(stream, isMove ? CmdTypes::MovFile : CmdTypes::DupFile, path);
        AppendPath(stream, same->first);
        AppendChecksum(stream, content);
        if (isMove)
            files.erase(same->first);
        files[path] = content;
    }
    // Of folders that vanish only the topmost is deleted, and what lies in it goes along. This has
    // to come after the moves, which may take files out of it.
    const std::set<std::string> folders = ListFolders(wanted);
    for (const std::string& folder : ListFolders(installed))
        if (!folders.contains(folder) && (GetFolder(folder).empty() || folders.contains(GetFolder(folder))))
            Begin(stream, CmdTypes::DelFold, folder + "/");
    // Goes through files rather than installed, since a moved file has left its old path already.
    // Files in a vanished folder need no command of their own.
    for (const auto& [path, content] : files)
        if (!wanted.contains(path) && (GetFolder(path).empty() || folders.contains(GetFolder(path))))
            Begin(stream, CmdTypes::DelFile, path);
    // Files that a move or copy has brought here equal the wanted ones and get no second command.
    for (const auto& [path, content] : wanted) {
        const auto old = files.find(path);
        if (old == files.end())
            AppendFile(stream, CmdTypes::AddFile, path, content, content);
        else if (old->second != content)
            AppendChange(stream, path, old->second, content);
    }
    Append(stream, CmdTypes::AllDone);
    return stream;
}
