/*
 * Measures the texts on the screen and lists those that are too large for their place, leave the
 * screen, break words, are small, are cut off or cover each other. FindInk gives the pixels that a
 * text's mesh takes up, while the layout counts in units of its own, so a scale is derived for
 * each text before the two are compared. Texts already looked at are kept in shown, for the
 * comparison with later ones.
 */
#include "devtools/TextFaults.h"

#include <fmt/format.h>

#include "core/Geometry.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Screen.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

struct ShownText {
    UITextBlock* text;
    Rect ink; ///< in pixels from the lower left corner
};

std::optional<Rect> FindInk(const UITextBlock& text)
{
    auto* renderer = text.GetSceneObject().GetComponent<MeshRenderer>();
    const Camera* camera = text.GetRoot() ? text.GetRoot()->GetActiveCamera() : nullptr;
    if (!text.GetSceneObject().IsActive() || !text.GetIsVisibleInHierarchy() || !text.GetMeshRendererVisible() || !renderer || !camera)
        return std::nullopt;
    const Bounds bounds = renderer->GetBounds();
    const Vector3 corner = camera->WorldToScreen(bounds.GetMinimum()), opposite = camera->WorldToScreen(bounds.GetMaximum());
    // Behind the camera, the projected place means nothing.
    if (corner.z <= 0 || opposite.z <= 0)
        return std::nullopt;
    // The projection may exchange the corners, so they are sorted on each axis.
    return Rect::FromCorners({std::min(corner.x, opposite.x), std::min(corner.y, opposite.y)},
                             {std::max(corner.x, opposite.x), std::max(corner.y, opposite.y)});
}

/// Of the Latin alphabet, with or without accents.
bool IsLetter(std::int32_t character)
{
    // These two signs lie in the middle of the accented letters.
    constexpr std::int32_t times = 0xD7, dividedBy = 0xF7;
    return (character >= 'A' && character <= 'Z') || (character >= 'a' && character <= 'z') ||
           (character >= 0xC0 && character < 0x250 && character != times && character != dividedBy);
}

/// A word that goes on in the next line, without a hyphen.
bool BreaksWord(const UITextBlock& text)
{
    const std::span<const TextLineInfo> lines = text.GetLineInfoDisplay();
    const std::span<const TextCodepoint> letters = text.GetTextCodepointsDisplay();
    for (std::size_t i = 0; i + 1 < lines.size(); ++i) {
        const int last = lines[i].endIndex;
        // The end index is that of the line's last character. If a line ends at 4 and the next
        // starts at 5, nothing lies between them, and letters at 4 and 5 belong to one word. A
        // start at 6 means that a character was left out at the break.
        if (lines[i].lineBreak && lines[i + 1].startIndex == last + 1 && last >= 0 && std::size_t(last) + 1 < letters.size() &&
            IsLetter(letters[last].character) && IsLetter(letters[last + 1].character))
            return true;
    }
    return false;
}

/// Whether all of it shows in time: the player can move it, or it runs through a canvas by itself.
bool IsMoving(const UIElement& element)
{
    // Climbs until a parent fits, and ends with false at the root, which has none.
    UIElement* above = element.GetParent();
    return above && (CastTo<UIScrollViewer>(above) || CastTo<UICanvas>(above) || IsMoving(*above));
}

/// The names of the objects that it belongs to, outermost first.
std::string GetPath(const UIElement& element)
{
    const std::string name{element.GetSceneObject().GetName()};
    return element.GetParent() ? GetPath(*element.GetParent()) + "/" + name : name;
}

} // namespace

std::vector<TextFault> FindTextFaults()
{
    std::vector<ShownText> shown;
    std::vector<TextFault> faults;
    const Rect screen{0, 0, float(Screen::width), float(Screen::height)};
    // This is 1 at 1136 by 640. At 1920 by 1080 it is min(1.690, 1.6875) = 1.6875, so that lines
    // need 14 * 1.6875 = 23.6 pixels below.
    const float unit = std::min(screen.width / 1136, screen.height / 640); // Of layouts.
    for (UITextBlock* text : World::FindAllLoaded<UITextBlock>()) {
        const std::optional<Rect> ink = FindInk(*text);
        if (!ink || !ink->Overlaps(screen) || text->GetLineInfoDisplay().empty())
            continue;
        const auto add = [&](std::string fault) { faults.push_back({text, std::move(fault)}); };
        const Size space = text->GetRenderSize();
        Size lines;
        for (const TextLineInfo& line : text->GetLineInfoDisplay())
            lines = {std::max(lines.width, line.width), lines.height + line.height};
        // The mean height. There is at least one line to divide by, as texts without any were
        // passed over above.
        const float line = lines.height / float(text->GetLineInfoDisplay().size());
        if (lines.width > space.width + 1.5f)
            add(fmt::format("is {:.0f} wide, for {:.0f}", lines.width, space.width));
        if (lines.height > space.height + 0.3f * line)
            add(fmt::format("is {:.0f} high, for {:.0f}", lines.height, space.height));
        if (ink->x < -2 || ink->y < -2 || ink->GetRight() > screen.width + 2 || ink->GetTop() > screen.height + 2)
            add("leaves the screen");
        if (BreaksWord(*text))
            add("breaks a word");
        const std::optional<Rect> place = UIHelper::GetScreenRect(*text);
        // The place is in shares of the screen. A height of 0.1 on 1080 pixels, for a text 54
        // units high, gives 108 / 54 = 2 pixels for a unit.
        const float scale = place ? place->height * screen.height / space.height : 0; // Pixels for one of the text's units.
        if (const float pixels = line * scale; pixels < 14 * unit)
            add(fmt::format("has lines of {:.0f} pixels", pixels));
        // The ink may be narrower than the widest line by the height of one line: with 200 and 20
        // units at a scale of 2, it needs (200 - 20) * 2 = 360 pixels.
        if (ink->width < (lines.width - line) * scale && !IsMoving(*text)) // Elements above it cut the letters off.
            add(fmt::format("shows {:.0f} of {:.0f} pixels", ink->width, lines.width * scale));
        for (const ShownText& other : shown) {
            // Negative where the two lie apart: 10 to 50 and 60 to 90 give 50 - 60 = -10. Each
            // pair is met once, so the fault goes to the later text.
            const float width = std::min(ink->GetRight(), other.ink.GetRight()) - std::max(ink->x, other.ink.x);
            const float height = std::min(ink->GetTop(), other.ink.GetTop()) - std::max(ink->y, other.ink.y);
            if (other.text->GetRoot() == text->GetRoot() && width > 3 * unit && height > 5 * unit)
                add(fmt::format("lies on \"{}\"", other.text->GetRichTextStrippedText()));
        }
        // Only after the loop, or the text would lie on itself.
        shown.push_back({text, *ink});
    }
    return faults;
}

std::string DescribeTextFaults()
{
    std::string description;
    for (const TextFault& fault : FindTextFaults())
        description += fmt::format("\"{}\" ({}) {}\n", fault.text->GetRichTextStrippedText(), GetPath(*fault.text), fault.fault);
    return description;
}
