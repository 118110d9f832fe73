// UIFontManager.h: the glyph atlas, the one texture from which all system fonts are shown.
#pragma once

#include "core/Singletons.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/text/CharInformation.h"
#include "ui/render/text/ShelfPacker.h"

struct GlyphPicture;
struct TextCodepoint;
struct UIFont;

/// When the atlas is full it is emptied a few frames later, and texts ask for their glyphs again.
class UIFontManager final : public MonoSingletonAuto<UIFontManager>
{
    REFLECTED_OBJECT(UIFontManager)

public:
    /// After UIManager and before UIRoot, so that no text shows glyphs of an atlas that was emptied since.
    static constexpr int frameOrder = -1500;
    void EachFrame() override;
    void WhenDestroyed() override;

    Texture2D& GetFontAtlasTexture();
    Texture::Filter GetAtlasFilterMode() const { return filter; }
    void SetAtlasFilterMode(Texture::Filter value);
    /// From the next frame on there is an empty atlas of that size in SD, each side from 1 to 4096. HD has twice as many pixels each way.
    void ResetFontAtlas(int width, int height);
    /// Draws a letter of a system font: see UIFont::GetCharacterInformation, which remembers it.
    CharInformation MakeGlyph(UIFont& font, std::int32_t charID, const TextCodepoint& letter, std::string_view cluster);
    /// A glyph of that size has found no place, and is still wanted.
    void AskForPlace(int width, int height);

    /// Empties the atlas in 2 frames, or in 60 if that was asked for shortly before.
    void ForceDelayedFontChange();
    /// For dialogs that open or close: a waiting change comes at once.
    void ResetFontAtlasRefreshing();

    /// The atlas was emptied: texts forget what they know of their glyphs, and ask again.
    static inline Global<Event<void()>> fontTextureRebuildCallback;
    /// A glyph found no place.
    static inline Global<Event<void()>> atlasWasFull;
    /// The size of inline images, times the height of capital letters.
    static inline Global<float> tokenImageScale = 1.25f;

private:
    /// Rows of the texture that have changed since the last frame.
    struct Rows {
        int begin = 0;
        int end = 0;

        void Add(int first, int last)
        {
            begin = begin == end ? first : std::min(begin, first);
            end = std::max(end, last);
        }
    };

    void CreateFontAtlas();
    void Rebuild();
    std::optional<ShelfPacker::Place> FindPlace(int width, int height);
    void Draw(const GlyphPicture& picture, ShelfPacker::Place place);
    void Upload();

    Ref<Texture2D> texture;
    Texture::Filter filter = Texture::Filter::Linear;
    int fontAtlasWidth = 512; ///< in SD
    int fontAtlasHeight = 2048;
    float definitionScalar = 0;       ///< for which the texture was made; 0 if it is to be made anew
    std::vector<std::uint8_t> pixels; ///< what the texture shows, or will from the next frame on
    ShelfPacker packer;
    std::array<Rows, 2> changed; ///< in the lower and in the upper half
    int delayedFontChanged = -1; ///< frames until the atlas is emptied, if not negative
    int fontAtlasLastFrame = 0;  ///< in which that was last asked for
    int rebuiltFrame = -1;
};
