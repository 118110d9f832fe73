/*
 * Shows a medal award, then scatters it as separate images that fly to a target element. Show
 * fills medals and rewinds the timeline; EachFrame waits until blendToTarget is set, calls Burst
 * once, and from the next frame on moves the medals by Place. A medal that ends its flight adds
 * its share to arrived, which TakeArrived hands out and clears. Once medals is empty, Show may be
 * called again.
 */
#include "ui/hud/XUIInGameKillMedalAward.h"

#include "core/Rand.h"
#include "engine/Time.h"
#include "timeline/EaseValue.h"
#include "timeline/TimelineController.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr float flightTime = 0.6f; // in seconds

} // namespace

void XUIInGameKillMedalAward::WhenBound()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Hidden);
}

void XUIInGameKillMedalAward::Show(const std::string& sprite, int count, UIElement& newTarget)
{
    target = &newTarget;
    isFlying = false;
    settings->blendToTarget = false;
    timeline->SetLocalTime(0);
    // Each piece carries count / pieces: 12 medals on 5 images make 5 pieces of 2.4. A count of 0
    // or less makes one piece that carries the count itself, so arrived can also go down.
    const int pieces = std::clamp(count, 1, int(uiImagesMedals.size()));
    for (int i = 0; i < int(uiImagesMedals.size()); ++i) {
        UIImage& image = *uiImagesMedals[std::size_t(i)];
        if (UIAtlas* atlas = sprite.empty() ? nullptr : UIAtlas::FindWithSprite(sprite)) {
            image.SetAtlas(atlas);
            image.SetAtlasSprite(sprite);
        }
        image.SetVisibility(i == 0 ? Visible : Hidden);
        image.SetScale({1, 1});
        image.ResetPrevPosition(); // It flew away from there.
        image.InvalidateRender();
        if (i < pieces)
            medals.push_back({.image = &image, .count = float(count) / float(pieces), .time = 0, .arcHeight = 0});
    }
    uiTextBlockMedalValue->SetText(fmt::format("{}{}", count < 0 ? "" : "+", count));
    uiTextBlockMedalValue->SetFontColour(count < 0 ? Color{1, 0, 0, 1} : Color{1, 0.921569f, 0.015686f, 1});
    uiTextBlockMedalValue->SetVisibility(Visible);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUIInGameKillMedalAward::Burst()
{
    constexpr float largestDelay = 0.5f, arcHeight = 100; // in seconds; in layout units
    isFlying = true;
    uiTextBlockMedalValue->SetVisibility(Hidden);
    start = medals.front().image->GetTransform().GetPosition();
    for (Medal& medal : medals) {
        // Negative times stagger the flights: at -0.3 a medal rests for 0.3 seconds, then flies
        // for 0.6.
        medal.time = -Rand::RandomFloat(0, largestDelay);
        medal.arcHeight = Rand::RandomFloat(-arcHeight, arcHeight) * UIManager::GetDefinitionScalar();
        medal.image->SetVisibility(Visible);
    }
}

void XUIInGameKillMedalAward::EachFrame()
{
    if (medals.empty())
        return;
    if (!isFlying) {
        if (settings->blendToTarget)
            Burst();
        return;
    }
    for (Medal& medal : medals) {
        medal.time += Time::unscaledDelta;
        if (medal.time < flightTime) {
            Place(medal);
            continue;
        }
        arrived += medal.count;
        medal.image->SetVisibility(Hidden);
    }
    // The same limit as in the loop above, so a medal whose count was added goes at once and isn't
    // added again in the next frame.
    std::erase_if(medals, [](const Medal& medal) { return medal.time >= flightTime; });
    if (medals.empty())
        GetSceneObject().RequireComponent<UIElement>().SetVisibility(Hidden);
}

void XUIInGameKillMedalAward::Place(const Medal& medal) const
{
    if (medal.time <= 0 || !target)
        return;
    const float way = EasingFunctions::QuadEaseInOut(medal.time, 0, 1, flightTime);
    Vector3 end = target->GetTransform().GetPosition();
    end.z = start.z;
    Vector3 place = start + (end - start) * way;
    // The sine is 0 at both ends and 1 halfway, so the arc bends the path without moving its start
    // or end.
    place.y += std::sin(way * std::numbers::pi_v<float>) * medal.arcHeight;
    medal.image->GetTransform().SetPosition(place);
    const Size from = medal.image->GetRenderSize(), to = target->GetRenderSize();
    // An image without a size would mean a division by 0. Widths of 100 and 40 give a scale of 0.7
    // halfway.
    if (from.width > 0 && from.height > 0)
        medal.image->SetScale({Lerp(1, to.width / from.width, way), Lerp(1, to.height / from.height, way)});
}

#include "ui/hud/XUIInGameKillMedalAward.described.h"
