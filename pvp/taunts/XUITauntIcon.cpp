/*
 * Shows a taunt either as a button in the panel or as a bubble beside a portrait. XUITauntIcon
 * fills its template with text or sprite and switches between the two looks. XUITauntIconHUD asks
 * TauntManager each frame what its player says, makes a new icon when the taunt's number changes,
 * and removes it when there is none.
 */
#include "pvp/taunts/XUITauntIcon.h"

#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/taunts/PVPTauntDefinition.h"
#include "pvp/taunts/PVPUIAssets.h"
#include "pvp/taunts/TauntManager.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/hud/XUIControlTip.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUITauntIcon::Bind(const PVPTauntDefinition& definition)
{
    tauntID = definition.tauntID;
    for (UITextBlock* text : uiTextBlocksTaunt)
        text->SetText(TextManager::Msg(definition.tauntText));
    // A text keeps the images of its template, since its tauntIcon needn't name a sprite.
    if (!definition.IsTextIcon())
        SetSprite(definition.tauntIcon);
}

void XUITauntIcon::Bind(int id, const std::string& sprite)
{
    tauntID = id;
    SetSprite(sprite);
}

void XUITauntIcon::SetSprite(const std::string& sprite)
{
    UIAtlas* atlas = UIAtlas::FindWithSprite(sprite);
    for (UIImage* image : uiImagesTaunt) {
        // If no atlas has the sprite, the image keeps its own and only the sprite's name changes.
        if (atlas)
            image->SetAtlas(atlas);
        image->SetAtlasSprite(sprite);
    }
}

void XUITauntIcon::ShowIcon()
{
    uiElementButton->SetVisibility(Visible);
    SafeUI::SetVisibility(uiElementBubble, Collapsed);
}

void XUITauntIcon::SetPlayAlways(bool playAlways)
{
    using enum TimelineRange::EndAction;
    if (timelineButton)
        timelineButton->PlayRange(playAlways ? "Play" : "Default", playAlways ? Loop : Pause, true);
}

void XUITauntIcon::PlayAnim(bool pointsLeft)
{
    uiElementButton->SetVisibility(Collapsed);
    SafeUI::SetVisibility(uiElementBubble, Visible);
    // The tails are optional, and are switched only if the template has both.
    if (uiElementsTail.size() == 2) {
        uiElementsTail[0]->SetVisibility(pointsLeft ? Visible : Collapsed);
        uiElementsTail[1]->SetVisibility(pointsLeft ? Collapsed : Visible);
    }
    if (timelineBubble)
        timelineBubble->PlayRange("Play", true);
}

void XUITauntIcon::ShowMute(bool muted)
{
    constexpr float faint = 0.4f;
    for (UIImage* image : uiImagesTaunt)
        SafeUI::SetAlphaGeneric(image, muted ? 1 : faint);
}

// ---- Beside a portrait

void XUITauntIconHUD::EachFrame()
{
    constexpr double fadeTime = 0.25; // in seconds
    const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
    const TauntManager::DisplayTaunt* taunt =
        match ? TauntManager::Instance()->GetCurrent(playerID == 0 ? match->MyKey() : match->OpponentKey()) : nullptr;
    if (!taunt || !PVPUIAssets::Instance()) {
        Release();
        return;
    }
    // Compared by number and not by definition, so the same taunt said twice gets a new bubble and
    // its sound again.
    if (!icon || shown != taunt->number) {
        Release();
        shown = taunt->number;
        const PVPTauntDefinition& definition = *taunt->definition;
        icon = &PVPUIAssets::Instance()->InstantiateTauntIcon(definition.IsTextIcon() ? PVPTauntDefinition::textIcon : definition.tauntIcon,
                                                              GetTransform());
        icon->Bind(definition);
        icon->PlayAnim(displaySide == 0);
        // The pivot is on the side of the tail, so the bubble shrinks towards the speaker.
        icon->GetUI().SetPivot({displaySide == 0 ? 0.f : 1.f, 0.5f});
        GetSceneObject().RequireComponent<UIElement>().AddChild(&icon->GetUI());
        if (!definition.tauntAudio.empty())
            Sound::Play(definition.tauntAudio);
    }
    // Full size until the last 0.25 seconds, then it shrinks, faster towards the end. With 0.125
    // seconds left, left is 0.5 and size 0.5 * 1.5 = 0.75.
    const double left = std::clamp((taunt->end - Time::RealtimeSinceStart()) / fadeTime, 0.0, 1.0);
    const auto size = static_cast<float>(left * (2 - left));
    icon->GetUI().SetScale({size, size});
}

void XUITauntIconHUD::Release()
{
    // EachFrame comes here in every frame without a taunt, so having no icon is the usual case.
    if (icon)
        GetSceneObject().RequireComponent<UIElement>().DestroyChild(&icon->GetUI());
    icon = nullptr;
}

#include "pvp/taunts/XUITauntIcon.described.h"
