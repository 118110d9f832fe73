/*
 * Opens fonts from bytes, files or the system's font folders, and gives each a FreeType face and a
 * HarfBuzz font that read the same blob. Each way of opening ends in FromBlob, which takes over
 * the blob and answers null for what FreeType can't read. Fonts found by name stay open until the
 * program ends, and FindLastResort goes through a fixed list of them when a text's own font lacks
 * a character.
 */
#include "engine/text/FontFile.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_TRUETYPE_TABLES_H
#include <hb.h>

#include "engine/Log.h"

namespace
{

constexpr const char* systemFolders[] = {"/usr/share/fonts", "/usr/local/share/fonts"};
constexpr std::string_view emojiFont = "NotoColorEmoji.ttf";
/// Letters of most languages, then Chinese, Japanese and Korean, then Thai, then signs.
constexpr std::string_view lastResorts[] = {"DejaVuSans.ttf",           "NotoSans-Regular.ttf",         "wqy-microhei.ttc",
                                            "NotoSansThai-Regular.ttf", "NotoSansSymbols2-Regular.ttf", "NotoSansSymbols-Regular.ttf"};

std::unordered_map<std::string, std::filesystem::path> ListSystemFonts()
{
    std::unordered_map<std::string, std::filesystem::path> found;
    for (const char* folder : systemFolders) {
        std::error_code error;
        constexpr auto options = std::filesystem::directory_options::skip_permission_denied;
        // A folder that doesn't exist sets the error and is passed over. Of two files with the
        // same name the first one found wins.
        for (std::filesystem::recursive_directory_iterator each(folder, options, error), end; !error && each != end; each.increment(error))
            found.try_emplace(each->path().filename(), each->path());
    }
    return found;
}

} // namespace

FT_LibraryRec_* FontFile::GetLibrary()
{
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0)
            throw std::runtime_error("Fonts can't be read.");
        return made;
    }();
    return library;
}

std::shared_ptr<FontFile> FontFile::FromBlob(hb_blob_t* content)
{
    unsigned length = 0;
    const char* bytes = hb_blob_get_data(content, &length);
    FT_Face face = nullptr;
    // An empty blob stands for a file that couldn't be read. FreeType doesn't copy the bytes, so
    // the blob has to outlive the face, and the destructor lets go of it last.
    if (length == 0 || FT_New_Memory_Face(GetLibrary(), reinterpret_cast<const FT_Byte*>(bytes), length, 0, &face) != 0) {
        hb_blob_destroy(content);
        return nullptr;
    }
    return std::shared_ptr<FontFile>(new FontFile(content, face));
}

std::shared_ptr<FontFile> FontFile::FromBytes(std::string bytes)
{
    // On the heap, so that the bytes stay where they are until the last reference to the blob is
    // gone and the deleter runs.
    auto* kept = new std::string(std::move(bytes));
    return FromBlob(hb_blob_create(kept->data(), unsigned(kept->size()), HB_MEMORY_MODE_READONLY, kept,
                                   [](void* data) { delete static_cast<std::string*>(data); }));
}

std::shared_ptr<FontFile> FontFile::Open(const std::filesystem::path& path)
{
    return FromBlob(hb_blob_create_from_file(path.c_str()));
}

std::shared_ptr<FontFile> FontFile::FindInSystem(std::string_view fileName)
{
    static const auto paths = ListSystemFonts();
    static std::unordered_map<std::string, std::shared_ptr<FontFile>> opened;
    const auto path = paths.find(std::string(fileName));
    if (path == paths.end())
        return nullptr;
    const auto [known, isNew] = opened.try_emplace(path->first);
    if (isNew)
        known->second = Open(path->second);
    return known->second;
}

FontFile::FontFile(hb_blob_t* content, FT_FaceRec_* face) : content(content), face(face)
{
    hb_face_t* tables = hb_face_create(content, 0);
    shaper = hb_font_create(tables);
    hb_face_destroy(tables);
}

FontFile::~FontFile()
{
    hb_font_destroy(shaper);
    FT_Done_Face(face);
    hb_blob_destroy(content);
}

bool FontFile::HasGlyph(char32_t codePoint) const
{
    return FT_Get_Char_Index(face, codePoint) != 0;
}

FontMeasures FontFile::Measure(int size) const
{
    if (face->units_per_EM == 0)
        return {};
    // With 2000 units and size 20 the scale is 0.01, so an ascender of 1800 gives 18 and a
    // descender of -400 gives 4.
    const float scale = float(size) / face->units_per_EM;
    FontMeasures measures{face->ascender * scale, -face->descender * scale, face->height * scale};
    const auto* table = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2));
    // The field sCapHeight exists from version 2 on, and FreeType marks a missing table with
    // 0xFFFF. Otherwise the top of an H serves, and loading it replaces the glyph that the face
    // held.
    if (table && table->version >= 2 && table->version != 0xFFFF && table->sCapHeight > 0)
        measures.capHeight = table->sCapHeight * scale;
    else if (HasGlyph('H') && FT_IS_SCALABLE(face) && FT_Load_Char(face, 'H', FT_LOAD_NO_SCALE) == 0)
        measures.capHeight = face->glyph->metrics.horiBearingY * scale;
    return measures;
}

std::shared_ptr<FontFile> FindLastResort(char32_t codePoint, bool isEmoji)
{
    const auto has = [codePoint](const std::shared_ptr<FontFile>& font) { return font && font->HasGlyph(codePoint); };
    // A character that isn't wanted as an emoji passes this font by, even if it is in there. An
    // emoji that it lacks goes on to the list below.
    if (const auto font = FontFile::FindInSystem(emojiFont); isEmoji && has(font))
        return font;
    for (const std::string_view name : lastResorts)
        if (const auto font = FontFile::FindInSystem(name); has(font))
            return font;
    return nullptr;
}
