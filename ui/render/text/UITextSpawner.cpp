/*
 * Turns the text of particles into textured quads, one for each drawn letter, centred on the
 * particle. SpawnText builds the faces first and adds the particle only if there is something to
 * draw. Letters are decoded, put into display order for right-to-left languages, measured and then
 * placed from left to right. InitTextSpawner prepares the font and the material and builds the
 * faces of living particles again, both at the start and when the font callback runs.
 */
#include "ui/render/text/UITextSpawner.h"

#include "core/ScratchList.h"
#include "engine/Utf8.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "engine/text/Bidi.h"
#include "ui/render/text/UIFontManager.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

constexpr ScriptTag latin = MakeScript("Latn");

/// Gives letters their direction, and those of Arabic their forms. Then they stand from left to right.
void Shape(ScratchList<TextCodepoint>& letters)
{
    ScratchList<char32_t> codePoints;
    for (const TextCodepoint& letter : letters)
        codePoints.push_back(char32_t(letter.character));
    // Scripts are found before ShapeArabic replaces the code points by their forms in place.
    const std::span<const ScriptTag> scripts = Shaping::GetScripts(codePoints, true);
    const BidiText shape = Bidi::ShapeArabic(codePoints, ParagraphDirection::Neutral, false);
    for (std::size_t i = 0; i < shape.levels.size(); ++i) {
        TextCodepoint& letter = letters[i];
        letter.embeddingLevel = shape.levels[i];
        letter.character = std::int32_t(letter.embeddingLevel % 2 != 0 ? Bidi::Mirror(codePoints[i]) : codePoints[i]);
        letter.script = scripts[i];
        letter.charType |= (letter.script != latin ? CharType::FallbackFont : 0) | (shape.joinsRight[i] != 0 ? CharType::JoinsRight : 0);
    }
    // ReorderLine needs the levels in the order of the text while it moves the letters, hence the
    // copy.
    const ScratchList<TextCodepoint> logical{std::span(letters)};
    UITextBlock::ReorderLine(logical, letters);
}

} // namespace

void UITextSpawner::SpawnText(ZubParticle particle)
{
    if (GenerateFaces(particle))
        AddParticle(std::move(particle));
}

bool UITextSpawner::GenerateFaces(ZubParticle& particle) const
{
    // A particle can come here again from InitTextSpawner, and its old faces would otherwise stay
    // beside the new ones.
    particle.vertices.clear();
    particle.uv.clear();
    particle.triangles.clear();
    const FontInformation* info = fontStyle ? fontStyle->font.GetFontInfo() : nullptr;
    if (!info)
        return false;
    UIFont& font = fontStyle->font;
    ScratchList<TextCodepoint> letters;
    for (std::size_t i = 0; i < particle.text.size();) {
        const char32_t codePoint = NextCodePoint(particle.text, i);
        letters.push_back({.character = std::int32_t(codePoint), .charType = Bidi::GetCharType(codePoint), .script = latin});
    }
    if (UITextBlock::GetRTLLanguage())
        Shape(letters);
    float width = 0;
    // A pass of its own, because the first letter can't be placed before the whole width is known.
    for (TextCodepoint& letter : letters) {
        letter.characterInfo = font.GetCharacterInformation(letter.character, letter);
        width += letter.characterInfo.advanceX;
    }

    // The outline that a joined letter has on the left would cover the one before it.
    const float joint = materialOutline ? std::floor(font.outlineMagnitude * font.dynamicFontScaler) + 1 -
                                              std::floor(std::min(font.spacingAdjustX, 0.f) / 2)
                                        : 0;
    // Vertices are measured in widths of the font texture, so a glyph 32 wide in a texture of 256
    // becomes 0.125.
    const float unit = 1 / info->scaleW;
    float x = -width / 2;
    const TextCodepoint* previous = nullptr;
    for (const TextCodepoint& letter : letters) {
        const CharInformation& glyph = letter.characterInfo;
        const float left = x + glyph.offsetX;
        x += glyph.advanceX;
        // The letters are in display order by now, so previous is the left neighbour. Marks are
        // left whole, as they sit on a letter and don't continue its stroke.
        const bool isJoined = previous && previous->Has(CharType::JoinsRight) && !letter.Has(CharType::Mark);
        previous = &letter;
        if (!letter.IsDrawn())
            continue;
        // With an outline of 2.5 and a spacing of -3, joint is 2 + 1 + 2 = 5. A glyph narrower
        // than that isn't cut.
        const float cut = isJoined && glyph.uvW >= joint ? joint : 0;
        const int first = int(particle.vertices.size());
        for (const auto [right, down] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}}) {
            // Position and texture start at the same fraction, so the rest of the glyph isn't
            // stretched: a cut of 3 from 12 starts both at 0.25.
            const float across = right != 0 ? 1 : cut / glyph.uvW;
            particle.vertices.push_back({(left + glyph.w * across) * unit, -(glyph.offsetY + glyph.h * down) * unit, 0});
            particle.uv.push_back({(glyph.uvX + glyph.uvW * across) / info->scaleW, 1 - (glyph.uvY + glyph.uvH * down) / info->scaleH});
        }
        for (const int corner : {0, 1, 2, 0, 2, 3})
            particle.triangles.push_back(first + corner);
    }
    return !particle.triangles.empty();
}

void UITextSpawner::InitTextSpawner()
{
    if (!fontStyle)
        return;
    UIFont& font = fontStyle->font;
    font.Init(UIManager::GetDefinition());
    // Its outline is its own: it shares the material with nobody.
    Material* shown = material.Take({.source = font.fontMaterial, .texture = font.image, .batchingGroup = -1, .variant = materialOutline});
    shown->SetKeyword("OUTLINE_ON", materialOutline);
    MeshRenderer* renderer = GetSceneObject().GetComponent<MeshRenderer>();
    (renderer ? *renderer : GetSceneObject().AddComponent<MeshRenderer>()).SetMaterial(shown);
    // Results are ignored here: a particle that has no faces now stays in the list and may get
    // some the next time.
    for (ZubParticle& particle : GetParticles())
        GenerateFaces(particle);
}

void UITextSpawner::WhenStarted()
{
    UIMeshSpawner::WhenStarted();
    InitTextSpawner();
}

void UITextSpawner::WhenEnabled()
{
    UIFontManager::fontTextureRebuildCallback->Add(Bind<&UITextSpawner::InitTextSpawner>(this));
}

void UITextSpawner::WhenDisabled()
{
    // Must name the same method and object as in WhenEnabled, so that the callback doesn't go on
    // calling a disabled spawner.
    UIFontManager::fontTextureRebuildCallback->Remove(Bind<&UITextSpawner::InitTextSpawner>(this));
}

void UITextSpawner::EachFrameLate()
{
    current = this;
    UpdateSystem();
}

#include "ui/render/text/UITextSpawner.described.h"
