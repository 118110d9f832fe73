// FontFile.h: fonts that are read from files.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_blob_t;
struct hb_font_t;

/// At a size in pixels. Descent and cap height are positive.
struct FontMeasures {
    float ascent = 0;
    float descent = 0;
    float lineHeight = 0;
    float capHeight = 0; ///< 0 if the font has no capital letters
};

/// Only for the main thread.
class FontFile
{
public:
    /// Null if that is no font.
    static std::shared_ptr<FontFile> FromBytes(std::string bytes);
    static std::shared_ptr<FontFile> Open(const std::filesystem::path& path);
    /// By the file's name in the font folders of this machine, such as "DejaVuSans.ttf". It is opened once. Null if there is none.
    static std::shared_ptr<FontFile> FindInSystem(std::string_view fileName);
    ~FontFile();
    FontFile(const FontFile&) = delete;

    bool HasGlyph(char32_t codePoint) const;
    FontMeasures Measure(int size) const;

    /// For the library's own use.
    static FT_LibraryRec_* GetLibrary();
    FT_FaceRec_* GetFace() const { return face; }
    hb_font_t* GetShaper() const { return shaper; }

private:
    FontFile(hb_blob_t* content, FT_FaceRec_* face);
    static std::shared_ptr<FontFile> FromBlob(hb_blob_t* content);

    hb_blob_t* content;
    FT_FaceRec_* face;
    hb_font_t* shaper;
};

/// The first font that has the character, of those that are there when a text's own font lacks it. Null if none has it.
std::shared_ptr<FontFile> FindLastResort(char32_t codePoint, bool isEmoji);
