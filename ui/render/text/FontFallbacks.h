// FontFallbacks.h: font files by name, and the fonts of scripts that a text's own font lacks.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/GlobalState.h"
#include "engine/text/GlyphPicture.h"
#include "engine/text/Shaping.h"

class FontFile;

/// By the file's name, with or without ".ttf" or ".ttp" (packed): from the folder "fonts" of the package, or else from the fonts of this
/// machine. Null if there is none, which is looked for again next time.
std::shared_ptr<FontFile> LoadFontFile(std::string_view name);

class FontFallbacks
{
public:
    struct Fallback {
        const FontFile* font = nullptr; ///< null for the text's own font, in that weight
        int index = 0;                  ///< from 1 to 63, for the ids of its glyphs: see CharInformation
        FontWeight weight = FontWeight::Default;
    };

    /// Its font is opened when it is first asked for. Nothing if the script has none, or none that can be opened.
    static std::optional<Fallback> Get(ScriptTag script);
    /// Opens those of the scripts in the text now, so that no frame has to wait for them later.
    static void LoadFontFallback(std::string_view codepoints);

    /// Entries between ";" or line breaks, such as "ক:Bengali.ttf,Sans.ttf|w7:d3": letters of one or more scripts, and the files of which
    /// the first that has them is taken. w7 asks for that weight, d3 for a device of at least that performance. No file name stands for the
    /// text's own font, no files at all remove what the script had. The built-in ones are there from the beginning.
    static void Register(std::string_view text);

    /// How able the device is. All fonts are used until it is set.
    static inline Global<int> devicePerformance = 100;
};
