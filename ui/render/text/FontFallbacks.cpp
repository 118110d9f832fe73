/*
 * Keeps one entry for each script, with the font files that may serve it, and a cache of the files
 * that were loaded. Entries come from text, first the built-in ones and then those passed to
 * Register, which replace them script by script. Get opens an entry's font when it's first asked
 * for and remembers the outcome, failure included, until the entry is replaced. The index of an
 * entry becomes part of glyph ids, so it has to be unique among the scripts and stay the same
 * while the script is known.
 */
#include "ui/render/text/FontFallbacks.h"

#include "core/StringHelper.h"
#include "data/LibPack.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Map.h"
#include "engine/NumberText.h"
#include "engine/Utf8.h"
#include "engine/text/FontFile.h"
#include "ui/render/text/UIFontManager.h"

namespace
{

constexpr std::string_view builtIn = "\u0628\u200C:NotoNaskhArabic-Regular.ttp,NotoNaskhArabic-Regular.ttf,NotoNaskh-Regular.ttf;"
                                     "\u0995:NotoSansBengali-Regular.ttf;"
                                     "\u0905:NotoSansDevanagari-Regular.ttf;"
                                     "\u0A95:NotoSansGujaratiUI-Regular.ttf;"
                                     "\u0C95:NotoSansKannada-Regular.ttf;"
                                     "\u0D15:NotoSansMalayalam-Regular.ttf;"
                                     "\u1000:NotoSansMyanmar-Regular.ttf|d9;"
                                     "\u0A15:NotoSansGurmukhi-Regular.ttf;"
                                     "\u0D89:NotoSansSinhala-Regular.ttf|d9;"
                                     "\u0B95:NotoSansTamil-Regular.ttf;"
                                     "\u0C15:NotoSansTelugu-Regular.ttf;"
                                     "\u0E17:NotoSansThai-Regular.ttf;";
// In bytes, as a limit for unpacked fonts: 64 MiB.
constexpr std::size_t largestFont = 64 << 20;
constexpr std::size_t longestName = 100;
// As many as fit into bits 24 to 29 of a glyph's id, without 0, which means that there is no
// index.
constexpr int mostScripts = 63;

struct Entry {
    std::string files;
    char32_t sample = 0;
    bool isTried = false;
    bool isFound = false;
    // Keeps the font alive that fallback.font points to without owning it.
    std::shared_ptr<FontFile> file;
    FontFallbacks::Fallback fallback;
};

Global<Map<ScriptTag, Entry>> entries;
Global<bool> hasBuiltIn = false;
Global<std::unordered_map<std::string, std::shared_ptr<FontFile>>> files;

std::shared_ptr<FontFile> ReadPacked(const std::string& stem)
{
    const auto packed = Files::Read(Files::packageFolder / "fonts" / (stem + ".ttp"));
    std::string content;
    if (!packed || !LibPack::Decompress(*packed, CompressionTypes::LZMA2, largestFont, content))
        return nullptr;
    return FontFile::FromBytes(std::move(content));
}

// The lowest index that no entry has, or 0 if all are taken. With 1, 2 and 4 in use it's 3; those
// of removed scripts are given out again.
int FindFreeIndex()
{
    for (int index = 1; index <= mostScripts; ++index)
        if (std::ranges::none_of(*entries, [=](const auto& each) { return each.second.fallback.index == index; }))
            return index;
    return 0;
}

void SetEntry(ScriptTag script, char32_t sample, std::string_view fontFiles)
{
    const auto known = entries->find(script);
    const bool isKnown = known != entries->end();
    // Read here because the entry is erased or overwritten below. Only a font that was found can
    // have been handed out by Get, so only then can replacing it leave old glyphs behind.
    const bool wasUsed = isKnown && known->second.isFound;
    if (fontFiles.empty()) {
        entries->erase(script);
    } else {
        const int index = isKnown ? known->second.fallback.index : FindFreeIndex();
        if (index == 0) {
            Log::Error("There are too many scripts with fonts of their own.");
            return;
        }
        // The same files again leave an opened font alone. An entry that failed or wasn't tried
        // yet is replaced even so, which resets isTried and gives its files another chance.
        if (wasUsed && known->second.files == fontFiles)
            return;
        (*entries)[script] = {.files = std::string(fontFiles), .sample = sample, .fallback = {.index = index}};
    }
    // The atlas has glyphs of the old font under ids that the new one will use.
    if (UIFontManager* manager = UIFontManager::NullableInstance(); manager && wasUsed)
        manager->ForceDelayedFontChange();
}

void AddEntries(std::string_view text)
{
    for (const std::string_view entry : StringHelper::SplitParts(text, ";\r\n")) {
        const std::size_t colon = entry.find(':');
        if (colon == std::string_view::npos)
            continue;
        std::u32string sample;
        for (std::size_t i = 0; i < colon;)
            if (const char32_t codePoint = NextCodePoint(entry, i); codePoint != ' ')
                sample += codePoint;
        const auto found = Shaping::GetScripts(sample, true);
        const std::vector<ScriptTag> scripts(found.begin(), found.end());
        // Scripts are matched to letters by position. Of neighbouring letters with the same script
        // the first becomes the sample, so two Thai letters in a row make one entry.
        for (std::size_t i = 0; i < scripts.size(); ++i)
            if (i == 0 || scripts[i] != scripts[i - 1])
                SetEntry(scripts[i], sample[i], entry.substr(colon + 1));
    }
}

void AddBuiltIn()
{
    if (!std::exchange(*hasBuiltIn, true))
        AddEntries(builtIn);
}

/// Opens the first font of the entry that has its letter.
bool Open(Entry& entry)
{
    // For "Sans.ttf|w7:d3" the bar is at 8 and the options are "w7" and "d3". Without a bar it
    // stands at the end, which leaves no options. A number that can't be read counts as -1 and has
    // no effect.
    for (const std::string_view candidate : StringHelper::Split(entry.files, ",")) {
        const std::size_t bar = std::min(candidate.find('|'), candidate.size());
        entry.fallback.weight = FontWeight::Default;
        for (const std::string_view option : StringHelper::SplitParts(candidate.substr(std::min(bar + 1, candidate.size())), ":")) {
            const int number = FromText<int>(option.substr(1)).value_or(-1);
            if (option[0] == 'w' && number >= 1)
                entry.fallback.weight = FontWeight(std::min(number, int(FontWeight::Bold)));
            else if (option[0] == 'd' && number > FontFallbacks::devicePerformance)
                return false;
        }
        entry.file = bar > 0 ? LoadFontFile(candidate.substr(0, bar)) : nullptr;
        entry.fallback.font = entry.file.get();
        // A bar at the very start means that no file is named: the entry succeeds with a null
        // font, and only the weight counts.
        if (bar == 0 || (entry.file && entry.file->HasGlyph(entry.sample)))
            return true;
    }
    return false;
}

} // namespace

std::shared_ptr<FontFile> LoadFontFile(std::string_view name)
{
    // Where char is signed, the bytes of letters beyond ASCII are negative. The test for 0 keeps
    // them from being taken for control characters.
    const auto isForbidden = [](char each) { return each == '/' || each == '\\' || (each >= 0 && each < ' '); };
    if (name.empty() || name.size() > longestName || std::ranges::any_of(name, isForbidden)) // Names come from the server, too.
        return nullptr;
    const bool hasExtension = name.ends_with(".ttf") || name.ends_with(".ttp");
    const std::string stem(name.substr(0, name.size() - (hasExtension ? 4 : 0)));
    // "Sans", "Sans.ttf" and "Sans.ttp" share the slot "Sans". Being a reference, it stores what
    // is found below; if it stays null, the next call searches again.
    std::shared_ptr<FontFile>& file = (*files)[stem];
    if (!file)
        file = ReadPacked(stem);
    if (!file)
        file = FontFile::Open(Files::packageFolder / "fonts" / (stem + ".ttf"));
    if (!file)
        file = FontFile::FindInSystem(stem + ".ttf");
    return file;
}

std::optional<FontFallbacks::Fallback> FontFallbacks::Get(ScriptTag script)
{
    AddBuiltIn();
    const auto found = entries->find(script);
    if (found == entries->end())
        return std::nullopt;
    Entry& entry = found->second;
    // Set before the outcome is known, so a script without a usable font costs one search and not
    // one for each text.
    if (!std::exchange(entry.isTried, true))
        entry.isFound = Open(entry);
    return entry.isFound ? std::optional(entry.fallback) : std::nullopt;
}

void FontFallbacks::LoadFontFallback(std::string_view codepoints)
{
    std::u32string letters;
    for (std::size_t i = 0; i < codepoints.size();)
        letters += NextCodePoint(codepoints, i);
    const auto scripts = Shaping::GetScripts(letters, true);
    // The set leaves one call for each script, however many letters it has in the text.
    for (const ScriptTag script : std::set<ScriptTag>(scripts.begin(), scripts.end()))
        Get(script);
}

void FontFallbacks::Register(std::string_view text)
{
    // Has to come first. Otherwise the first Get would add the built-in entries later and
    // overwrite those registered here.
    AddBuiltIn();
    AddEntries(text);
}
