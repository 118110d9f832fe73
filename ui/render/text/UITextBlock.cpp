/*
 * Here are the settings of a text, the materials it is drawn with, and what it gives up when it is
 * hidden. A changed property leads to the least work that will do: reading the letters again,
 * making new lines, building the mesh, or only showing other materials. ShowMaterial lists the
 * materials in the order of the mesh's parts, so the two must agree. What is dropped on disabling
 * is made again after enabling, starting with a new measure.
 */
#include "ui/render/text/UITextBlock.h"

#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/root/UIManager.h"
#include "ui/text/TextManager.h"

using Flags = UIElement::InvalidateFlags;

namespace
{

/// For what changes its lines, but not its letters.
void Renew(UITextBlock& block)
{
    block.Invalidate(Flags::Measure | Flags::Render | Flags::Mesh);
}

// For what changes neither letters nor lines: only the mesh is built again, without a measure.
void Redraw(UITextBlock& block)
{
    block.Invalidate(Flags::Render | Flags::Mesh);
}

} // namespace

// Each property is bound to how far back the work must start. Colours need no new mesh, as they
// are in the material; a property that is moved to a cheaper handler would leave old letters or
// lines on screen.
const UIPropertyHandlers<UITextBlock> UITextBlock::propertyHandlers{
    {UIProperty::Text, [](UITextBlock& block) { block.OnTextChanged(); }},
    {UIProperty::TextManagerMessage, [](UITextBlock& block) { block.OnTextChanged(); }},
    {UIProperty::TextDirection, [](UITextBlock& block) { block.OnTextChanged(); }},
    {UIProperty::RichTextFormat, [](UITextBlock& block) { block.OnTextChanged(); }},
    {UIProperty::FontStyle, [](UITextBlock& block) { block.OnTextChanged(); }},
    // These lead to other letters, too: other spaces at the ends of lines, another direction, other scales of parts without line breaks, or
    // a "…".
    {UIProperty::WrappingMode, [](UITextBlock& block) { block.OnTextChanged(); }},
    {UIProperty::TextHorizontalAlignment, [](UITextBlock& block) { block.OnTextChanged(); }},
    {UIProperty::FontScale, [](UITextBlock& block) { block.OnTextChanged(); }},
    {UIProperty::FontSpacing, [](UITextBlock& block) { block.OnTextChanged(); }},
    {UIProperty::ScaleToFit, [](UITextBlock& block) { block.OnTextChanged(); }},
    {UIProperty::VerticalPack, Renew},
    {UIProperty::VerticalPackSpacing, Renew},
    {UIProperty::TextVerticalAlignment, Renew},
    {UIProperty::TextOrientation, Renew},
    {UIProperty::MinAutoScale, Renew},
    {UIProperty::OverrideMaterial, Renew},
    {UIProperty::HorizontalMapping, Redraw},
    {UIProperty::VerticalMapping, Redraw},
    {UIProperty::BatchingGroup, Redraw},
    {UIProperty::MaterialOutline, Redraw},
    {UIProperty::FontColour, [](UITextBlock& block) { block.ShowMaterial(); }},
    {UIProperty::FontSecondaryColour, [](UITextBlock& block) { block.ShowMaterial(); }},
    {UIProperty::FontTertiaryColour, [](UITextBlock& block) { block.ShowMaterial(); }},
    {UIProperty::CastShadows, [](UITextBlock& block) { block.OnCastShadowsChanged(block.castShadows); }},
    {UIProperty::ReceiveShadows, [](UITextBlock& block) { block.OnReceiveShadowsChanged(block.receiveShadows); }},
};

// ---- Settings

void UITextBlock::SetText(const std::string& value)
{
    // An equal raw text is still a change while there is a key, as the key decides what is shown.
    if (text == value && textManagerMessage.empty())
        return;
    text = value;
    // The key goes before the notification, so that whoever reads the text then doesn't find the
    // old key.
    textManagerMessage.clear();
    NotifyPropertyChanged(UIProperty::Text);
}

void UITextBlock::SetFontStyle(UIFontStyle* value)
{
    Change(fontStyle, value, UIProperty::FontStyle);
}

void UITextBlock::SetFontStyles(std::vector<Ref<UIFontStyle>> styles)
{
    fontStyles = std::move(styles);
    // The list has no property of its own, so the letters are read again from here, even if the
    // styles are the same.
    OnTextChanged();
}

void UITextBlock::SetOverrideMaterial(Material* value)
{
    Change(overrideMaterial, value, UIProperty::OverrideMaterial);
}

std::string UITextBlock::GetTextFromManager() const
{
    // Without a key the result is empty, and without loaded messages it is the raw text. A key
    // that yields no message is shown itself, which makes it easy to spot.
    if (textManagerMessage.empty())
        return {};
    if (!TextManager::HasLocalMessages())
        return text;
    std::string message = TextManager::Msg(textManagerMessage);
    return message.empty() ? textManagerMessage : message;
}

void UITextBlock::SetTextWithCaretCursor(const std::string& value, float width, float height, Color colour)
{
    caretCursor = {width, height, colour};
    // SetText does nothing if the text is the same, so the call below is needed when only the
    // caret is new.
    SetText(value);
    OnTextChanged(); // It stands behind spaces, too, which are left out otherwise.
}

void UITextBlock::RemoveCaretCursor()
{
    caretCursor.reset();
    OnTextChanged();
}

void UITextBlock::SetLanguage(std::string_view name, bool isRightToLeft)
{
    // Names must match exactly: "Korean", but also "japanese", gives Default. The direction
    // doesn't follow from the name and is set for all texts.
    textLanguage = name == "Japanese"              ? GameLanguage::Japanese
                   : name == "Chinese Simplified"  ? GameLanguage::ChineseSimplified
                   : name == "Chinese Traditional" ? GameLanguage::ChineseTraditional
                                                   : GameLanguage::Default;
    rtlLanguage = isRightToLeft;
}

// ---- The material

bool UITextBlock::HasLayers() const
{
    const auto isJoined = [](const TextCodepoint& letter) { return letter.Has(CharType::JoinsRight); };
    // The cheap tests come first, so that most texts needn't have their letters searched. Without
    // an outline one material is enough, even for joined letters.
    return materialOutline && hasRTL && std::ranges::any_of(textCodepointsLineInfo, isJoined);
}

/// All colours and the outline belong to it, so that texts that differ in one of them have another. The layer is 0, or one of joined
/// letters, from 1 to 3.
UIMaterial::Look UITextBlock::GetLook(int layer) const
{
    // The font style must not be null here; ShowMaterial tests that before it asks.
    const UIFont& font = fontStyle->font;
    // The variant gives each combination a number of its own: with an outline, emoji and layer 3
    // it is 1 + 2 + 12 = 15.
    return {.source = overrideMaterial ? overrideMaterial.Get() : font.fontMaterial.Get(),
            .texture = font.image,
            .batchingGroup = batchingGroup,
            .tint = fontColour,
            .otherColors = {fontSecondaryColour, fontTertiaryColour},
            .variant = int(materialOutline) + 2 * int(hasEmoji) + 4 * layer};
}

// Texts with an equal look may share a material, so what is set here should depend only on what
// GetLook tells apart. A further setting has to go into the look as well, or texts would overwrite
// each other's.
void UITextBlock::SetUpMaterial(Material* shown, int layer) const
{
    static const PropertyId colour = "_Color", outlineColour = "_OutlineColor", shadowColour = "_ShadowColor", layerNumber = "_Layer";
    if (!shown)
        return;
    shown->SetColor(colour, fontColour);
    shown->SetColor(outlineColour, fontSecondaryColour);
    // The secondary colour is that of the outline, or of the shadow if there is no outline. The
    // tertiary one counts only behind an outline.
    shown->SetColor(shadowColour, materialOutline ? fontTertiaryColour : fontSecondaryColour);
    shown->SetFloat(layerNumber, float(layer));
    shown->SetKeyword("OUTLINE_ON", materialOutline);
    shown->SetKeyword("DUAL_TEX_CHANNEL", hasEmoji);
}

// Takes the materials for all parts of the mesh and returns their number, or 0 if nothing is drawn
// yet. Two images, joined letters with an outline and a caret make 2 + 2 + 1 + 1 = 6.
std::size_t UITextBlock::ShowMaterial()
{
    if (!drawing.HasBegun() || !fontStyle) // It takes one when it's drawn.
        return 0;
    const bool hasLayers = HasLayers();
    // The ink is layer 3 above the layers 1 and 2, or 0 if one material draws everything.
    const int inkLayer = hasLayers ? 3 : 0;
    Material* ink = drawing.ShowMaterial(GetLook(inkLayer));
    SetUpMaterial(ink, inkLayer);

    // The order is that of the mesh: images, lower layers, ink, caret. If one is moved here only,
    // parts are drawn with the material of another.
    std::vector<Ref<Material>>& parts = drawing.ShowOwnValues()->materials;
    parts.clear();
    // Images keep their own colours and take only the alpha of the text, so that they fade along
    // with it.
    for (ImagePart& part : imageParts)
        parts.emplace_back(part.material.Take({.source = part.atlas ? part.atlas->GetActiveMaterial(true) : nullptr,
                                               .texture = part.atlas ? part.atlas->GetActiveTexture() : nullptr,
                                               .batchingGroup = batchingGroup,
                                               .tint = {1, 1, 1, fontColour.a}}));
    for (int layer = 1; UIMaterial & below : layersBelow) {
        if (hasLayers) {
            parts.emplace_back(below.Take(GetLook(layer)));
            SetUpMaterial(below.Get(), layer);
        } else {
            // A text that no longer has joined letters or an outline gives back what it took for
            // them.
            below.Release();
        }
        ++layer;
    }
    parts.emplace_back(ink);
    if (caretCursor)
        parts.emplace_back(caretMaterial.Take(
            {.source = Shader::Find("Zub/GUI/TransparentSolid"), .batchingGroup = batchingGroup, .tint = caretCursor->colour}));
    return parts.size();
}

void UITextBlock::EndParts()
{
    // The ink isn't among these, as it belongs to the drawing; callers end that themselves.
    layersBelow = {};
    caretMaterial.Release();
    imageParts.clear();
}

bool UITextBlock::GetMeshRendererVisible() const
{
    // There may be no renderer yet. An element that is clipped as a whole doesn't count as
    // visible, even if its renderer is active.
    const auto* renderer = GetSceneObject().GetComponent<MeshRenderer>();
    return drawing.HasBegun() && renderer && renderer->IsActiveAndEnabled() && GetActiveClipStatus() != UIClipper::ClipStatus::Total;
}

// ---- Its life

void UITextBlock::ReleaseAtlasReferences()
{
    // Without images in the text there is no atlas to let go, and the drawing can stay.
    if (textTokenInfo.empty())
        return;
    drawing.End();
    EndParts();
    OnTextChanged(); // Without a picture an image has no size.
}

void UITextBlock::ForceCleanup()
{
    UIElement::ForceCleanup();
    drawing.ForceCleanup();
    EndParts();
}

void UITextBlock::WhenEnabled()
{
    UIElement::WhenEnabled();
    drawing.WhenEnabled();
    // Letters and lines were dropped when it was disabled, so it has to be measured before it can
    // be drawn again.
    InvalidateMeasure();
}

// Gives back the materials and empties letters and lines. readFor has to be reset along with them:
// otherwise UpdateTextFromManager would take the empty lists for the text as already read, and
// nothing would be shown later.
void UITextBlock::WhenDisabled()
{
    drawing.WhenDisabled();
    EndParts();
    readFor = UIDefinition::Invalid; // Letters take much more memory than their text.
    lineInfo = {};
    textCodepointsLineInfo = {};
    textCodepointsDisplay = {};
    UIElement::WhenDisabled();
}

#include "ui/render/text/UITextBlock.described.h"
