/*
 * Runs a number on the screen to the player's present amount of a commodity. EachFrame lets Read
 * look for a new amount and then moves the shown number from previousValue to currentValue, with
 * blendTime telling how far it has come. Read starts a run by setting blendTime to 0, and the run
 * ends when blendTime reaches blendDuration. The amount comes from a source function if one is
 * set, or else from the league trophies or the player's cards.
 */
#include "ui/widgets/players/XUICommodityTotal.h"

#include "cards/LeagueManager.h"
#include "engine/Time.h"
#include "player/ProfileManager.h"
#include "timeline/TimelineController.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/MetagameUIManager.h"
#include "ui/text/NumberFormats.h"
#include "ui/widgets/XUIAudioHelper.h"

namespace
{

/// In seconds.
constexpr float blendDuration = 1;

} // namespace

void XUICommodityTotal::Show()
{
    SafeUI::SetVisibility(GetUIElement(), UIElement::VisibilityType::Visible);
}

void XUICommodityTotal::Hide()
{
    SafeUI::SetVisibility(GetUIElement(), UIElement::VisibilityType::Hidden);
}

void XUICommodityTotal::ShowAsEnabled(bool isEnabled)
{
    SafeUI::SetVisibility(uiElementAdd, isEnabled ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden);
}

void XUICommodityTotal::SetSource(Callback<std::int64_t()> newSource)
{
    source = std::move(newSource);
    Read(true);
}

void XUICommodityTotal::SetPreviousValue(std::int64_t value, bool updateUI)
{
    previousValue = std::max<std::int64_t>(value, 0);
    // Forced, so that a run starts even if the amount itself is the same as before. If it equals
    // the new start, Read leaves blendTime alone.
    Read(true);
    if (updateUI)
        ShowNumber(previousValue);
}

UIElement* XUICommodityTotal::GetAttractor() const
{
    return uiElementAttractor ? uiElementAttractor.Get() : GetUIElement();
}

void XUICommodityTotal::WhenEnabled()
{
    // With the largest possible start, Read can't find an increase and so doesn't play the
    // timeline.
    previousValue = std::numeric_limits<std::int64_t>::max(); // What he has already doesn't count as an increase.
    Read(true);
    previousValue = currentValue;
    blendTime = 0; // The number shows with the next frame in which counters go on.
}

void XUICommodityTotal::EachFrame()
{
    if (MetagameUIManager::Instance()->GetIsCommodityUpdateBlocked())
        return;
    Read(false);
    if (blendTime >= blendDuration)
        return;
    blendTime = std::min(blendTime + Time::unscaledDelta, blendDuration);
    const std::int64_t change = currentValue - previousValue;
    const auto percent = static_cast<std::int64_t>(std::round(blendTime * 100 / blendDuration));
    // Whole hundreds and the rest are scaled apart, so that a huge change isn't multiplied by
    // percent as a whole. From 1000 to 1250 at 50 percent: 1000 + 2 * 50 + 50 * 50 / 100 = 1125.
    // At 100 percent it is exactly currentValue.
    ShowNumber(previousValue + change / 100 * percent + change % 100 * percent / 100);
    if (change > 0)
        XUIAudioHelper::Play(XUIAudioHelper::SFX::Tally);
    if (blendTime >= blendDuration)
        previousValue = currentValue;
}

void XUICommodityTotal::Read(bool force)
{
    // Card amounts are read again only when the cards' version changes. A source has no version,
    // so it is called each time.
    if (!ProfileManager::ValidInstance() || (!force && !source && cardsVersion == ProfileManager::CardsVersion()))
        return;
    cardsVersion = ProfileManager::CardsVersion();
    const std::int64_t value = source                                 ? source()
                               : commodityType == "leagueTrophyCount" ? LeagueManager::GetPlayerLeagueTrophyCount()
                                                                      : ProfileManager::Instance()->Commodity(commodityType);
    const bool hasChanged = std::exchange(currentValue, value) != value;
    if ((!hasChanged && !force) || currentValue == previousValue)
        return;
    blendTime = 0;
    if (currentValue > previousValue && timelineEffectIncrease)
        timelineEffectIncrease->PlayRange("NumberIncrease");
}

void XUICommodityTotal::ShowNumber(std::int64_t number)
{
    SafeUI::SetText(uiTextBlockValue, FormatNumber(number));
}

#include "ui/widgets/players/XUICommodityTotal.described.h"
