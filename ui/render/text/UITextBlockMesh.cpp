// How lines become a mesh.

#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

/// The mesh that is being built. All texts share its memory.
struct MeshLists {
    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<Color> colors;
    std::vector<int> triangles;
};

/// Where a glyph lies in its texture: from 0 to 1, v downwards.
Rect FindUVs(const TextCodepoint& letter, const FontInformation& info)
{
    Rect uvs = info.GetUVs(letter.characterInfo);
    if (letter.Has(CharType::Emoji)) { // This is how the shader knows it, and where its second half is.
        uvs.x += std::trunc(1024 / info.scaleW * (letter.characterInfo.uvW + 1));
        uvs.y -= 3;
    }
    return uvs;
}

} // namespace

void UITextBlock::BuildMesh(UIClipper::ClipStatus status)
{
    const bool isShown = status != UIClipper::ClipStatus::Total && ReadFlag(CoreFlags::ActiveInHierarchy) && GetIsVisibleInHierarchy();
    if (!isShown || lineInfo.empty()) {
        CleanUp();
        return;
    }
    if (!mesh) {
        mesh = &World::CreateAsset<Mesh>();
        mesh->MarkDynamic();
    }
    UIManager::ObtainMeshFilter(*this).mesh = mesh;
    auto& renderer = UIManager::ObtainMeshRenderer(*this);
    renderer.castsShadows = castShadows;
    renderer.receivesShadows = receiveShadows;
    ShowMaterial();

    static MeshLists lists;
    lists.vertices.clear();
    lists.uvs.clear();
    lists.colors.clear();
    lists.triangles.clear();
    const bool isCut = status == UIClipper::ClipStatus::Partial;
    const UIClipper::Area area = isCut ? UIClipper::ConvertClipPolygonToClipSpace(*this, UIClipper::GetClipPolygon()) : UIClipper::Area{};
    // Shaders of pictures have all colours at half strength.
    const Material* shown = material.Get();
    const float strength = shown && !shown->HasProperty("_Color") && shown->HasProperty("_TintColor") ? 0.5f : 1;

    const Size size = GetRenderSize();
    float height = 0;
    for (const TextLineInfo& line : lineInfo)
        height += line.height;
    const float free = size.height - height;
    float y = -GetPivot().y * size.height;
    if (textVerticalAlignment != TextVerticalAlignmentType::Top)
        y += textVerticalAlignment == TextVerticalAlignmentType::Center ? free / 2 : free;
    const std::span<const TextCodepoint> letters = GetTextCodepointsDisplay();
    for (const TextLineInfo& line : lineInfo) {
        float x = -GetPivot().x * size.width;
        if (textHorizontalAlignment == TextHorizontalAlignmentType::Center)
            x += (size.width - line.width) / 2;
        else if (textHorizontalAlignment == TextHorizontalAlignmentType::Right)
            x += size.width - line.width;
        const float baseLine = y + line.yAdjust * calculatedScale;
        y += line.height;
        const TextCodepoint* previous = nullptr;
        for (int i = line.startIndex; i <= line.endIndex; previous = &letters[i++]) {
            const TextCodepoint& letter = letters[i];
            const TextFormat& format = textFormats[letter.format];
            UIFont* font = GetFont(format);
            const CharInformation& glyph = letter.characterInfo;
            if (!font || !glyph.HasGlyph())
                continue;
            const float scale = calculatedScale * format.scale;
            const float advance = font->GetCharacterAdvance(letter, previous, fontSpacing) * scale;
            const float left = x + advance - glyph.advanceX * scale + glyph.offsetX * scale, top = baseLine + glyph.offsetY * scale;
            x += advance;
            if (!letter.IsDrawn())
                continue;
            const float right = left + glyph.w * scale, bottom = top + glyph.h * scale;
            const Rect uv = FindUVs(letter, *font->GetFontInfo());
            const std::array<Vector2, 4> corners{{{left, top}, {right, top}, {right, bottom}, {left, bottom}}};
            const std::array<Vector2, 4> uvs{
                {{uv.x, uv.y}, {uv.x + uv.width, uv.y}, {uv.x + uv.width, uv.y + uv.height}, {uv.x, uv.y + uv.height}}};
            const int first = int(lists.vertices.size());
            if (isCut) {
                const UIClipper::Clipped cut = UIClipper::ClipVertices(corners, uvs, area);
                if (cut.vertices.empty())
                    continue;
                lists.vertices.insert(lists.vertices.end(), cut.vertices.begin(), cut.vertices.end());
                lists.uvs.insert(lists.uvs.end(), cut.uvs.begin(), cut.uvs.end());
                for (const int corner : cut.triangles)
                    lists.triangles.push_back(first + corner);
            } else {
                for (std::size_t corner = 0; corner < 4; ++corner) {
                    lists.vertices.push_back({corners[corner].x, -corners[corner].y, 0});
                    lists.uvs.push_back({uvs[corner].x, 1 - uvs[corner].y});
                }
                for (const int corner : {0, 1, 2, 2, 3, 0})
                    lists.triangles.push_back(first + corner);
            }
            lists.colors.resize(lists.vertices.size(), format.color * strength);
        }
    }
    if (GetSkew() != Vector2::zero)
        SkewVertices(GetSkew(), lists.vertices);
    mesh->Clear();
    mesh->SetVertices(lists.vertices);
    mesh->SetUvs(lists.uvs);
    mesh->SetColors(lists.colors);
    mesh->SetTriangles(lists.triangles);
}

std::span<const TextCodepoint> UITextBlock::GetTextCodepointsDisplay() const
{
    return hasRTL ? textCodepointsDisplay : textCodepointsLineInfo;
}

std::optional<Rect> UITextBlock::GetTextTokenRect(int token) const
{
    if (token < 0 || token >= int(textTokenInfo.size()))
        return std::nullopt;
    return textTokenInfo[token].rect;
}
