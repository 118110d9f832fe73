/*
 * Plays each notice from a single countdown: Show fills in text and icon and sets time to 5
 * seconds, and EachFrame lowers it in unscaled time. The fade-out starts at 2, IsFree holds from 1
 * on, and at 0 the panel collapses. A new Show at whatever moment starts the countdown again.
 */
#include "ui/hud/XUIActiveBuffPanel.h"

#include "cards/buffs/BuffDefinition.h"
#include "engine/Time.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr float showTime = 5, fadeTime = 2, freeTime = 1; ///< in seconds; the last two until it's gone

} // namespace

void XUIActiveBuffPanel::WhenBound()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed);
}

void XUIActiveBuffPanel::Show(const BuffDefinition& buff, const std::string& text)
{
    buffID = buff.friendlyID;
    time = showTime;
    uiTextBlockDesc->SetText(text);
    // Names that end in "mat" go through the loader, others are looked up as atlas sprites. An
    // empty name takes neither branch, so the image stays as it was.
    if (buff.buffIcon.ends_with("mat")) {
        iconLoader.Bind(uiImageIcon, false);
        iconLoader.LoadFromPath("Assets/Content/Base/Interface/BuffIcons/Materials/" + buff.buffIcon);
    } else if (!buff.buffIcon.empty()) {
        iconLoader.CleanUp();
        uiImageIcon->SetType(UIImage::ImageType::Atlas);
        uiImageIcon->SetAtlas(UIAtlas::FindWithSprite(buff.buffIcon));
        uiImageIcon->SetAtlasSprite(buff.buffIcon);
    }
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
    timeline->PlayRange("FadeIn");
}

bool XUIActiveBuffPanel::IsFree() const
{
    return time <= freeTime;
}

void XUIActiveBuffPanel::EachFrame()
{
    if (time <= 0)
        return;
    // Both values are needed to catch the one frame that crosses 2 seconds: 2.01 to 1.99 plays
    // "FadeOut", 1.99 to 1.97 doesn't.
    const float before = std::exchange(time, time - Time::unscaledDelta);
    if (before > fadeTime && time <= fadeTime)
        timeline->PlayRange("FadeOut");
    if (time <= 0)
        GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed);
    SafeUI::SetAlphaGeneric(uiTextBlockDesc, uiImageIcon->GetTintColour().a * uiImageIcon->GetVertexColour().a);
}

#include "ui/hud/XUIActiveBuffPanel.described.h"
