/*
 * Shows a player's name, marks, crowns, cartel, league and level. For any player, the owner calls
 * Populate with all the data. With trackProfile, EachFrame watches the player's own profile, and
 * ShowProfile gathers his data and passes it through the same Populate. Level and bar then come
 * from the ExperienceFollower instead of PlayerInfo. Most parts are optional, so a template may
 * leave them out.
 */
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

#include "cards/LeagueManager.h"
#include "player/ProfileManager.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/players/XUIPanelNameStatus.h"

namespace
{

using VisibilityType = UIElement::VisibilityType;

/// How much of its image a full bar fills.
constexpr float xpFillAmountMax = 0.93f;

} // namespace

void XUIPanelPlayerInfo::WhenBound()
{
    nameStatusUI = GetSceneObject().GetComponentInChildren<XUIPanelNameStatus>(true);
}

void XUIPanelPlayerInfo::SetAction(Callback<void()> action)
{
    if (buttonAction)
        buttonAction->WhenClicked(std::move(action));
}

void XUIPanelPlayerInfo::EnableButton(bool enable)
{
    if (buttonAction)
        buttonAction->EnableButton(enable);
}

bool XUIPanelPlayerInfo::IsEnabled() const
{
    return buttonAction && buttonAction->IsEnabled();
}

std::string XUIPanelPlayerInfo::GetPlayerName() const
{
    return nameStatusUI ? nameStatusUI->GetPlayerName() : "";
}

UIElement* XUIPanelPlayerInfo::GetAttractor() const
{
    return uiElementAttractor ? uiElementAttractor.Get() : GetSceneObject().GetComponent<UIElement>();
}

// ---- Any player

void XUIPanelPlayerInfo::Populate(const PlayerInfo& info)
{
    // Compares all fields with those of the last call, so lists can call this often. Thus shown
    // must be set only after everything is drawn from info.
    if (shown == info)
        return;
    if (nameStatusUI) {
        nameStatusUI->SetPlayerName(info.name);
        nameStatusUI->ShowVIP(info.isVIP && !info.isHouse);
        nameStatusUI->ShowBS(info.hasBlackSpot && !info.isHouse);
    }
    // The game itself gets an empty list rather than no call, so that a reused panel doesn't keep
    // the crowns of the player before.
    if (auto* crowns = GetSceneObject().GetComponentInChildren<ICrowns>(true))
        crowns->ShowCrowns(info.isHouse ? std::vector<CrownItem>() : info.crowns);
    ShowCartel(info);
    ShowLeague(info);
    SafeUI::SetVisibility(uiElementLevel, info.isHouse ? VisibilityType::Hidden : VisibilityType::Visible);
    // ShowProfile leaves xp at 0, which would set a tracking panel back to the start. EachFrame
    // shows its level and bar instead.
    if (!trackProfile) {
        const XPProgress progress = GetXPProgress(info.xp);
        ShowLevel(progress.level);
        ShowProgress(progress.GetNormalised());
    }
    shown = info;
}

void XUIPanelPlayerInfo::ShowCartel(const PlayerInfo& info)
{
    // Only one of the three is shown: the cartel goes before the rank, and the rank before the
    // trophies. The game itself gets none of them.
    const PlayerCartel* cartel = info.cartel && !info.isHouse ? &*info.cartel : nullptr;
    const bool showsRank = info.cartelRank && !cartel && !info.isHouse;

    std::string text;
    if (showsRank)
        text = GetCartelRankAsText(*info.cartelRank);
    else if (cartel)
        text = cartel->state == PlayerCartel::State::None ? TextManager::Msg("TX_GENERIC_NOCARTEL")
                                                          : UITextBlock::EscapeTags(cartel->name, false);
    else if (info.trophies && !info.isHouse)
        text = "<?MET_commodityTrophy:s1.25>" + FormatNumber(*info.trophies);
    // Cartel names are escaped above, as players write them. The trophy text isn't, because its
    // icon is markup.
    SafeUI::SetText(uiTextBlockCartel, text);
    SafeUI::SetVisibility(uiTextBlockCartel, text.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);

    if (auto* emblem = GetSceneObject().GetComponentInChildren<ICartelEmblem>(true)) {
        // A cartel whose state isn't Known gives an emblem without an icon, while no cartel data
        // at all hides the emblem.
        if (cartel)
            emblem->ShowEmblem(cartel->state == PlayerCartel::State::Known ? std::optional(cartel->iconCodex) : std::nullopt);
        else
            emblem->HideEmblem();
    }

    const std::string sprite(showsRank ? GetCartelRankAsSprite(*info.cartelRank) : "");
    SafeUI::SetVisibility(uiImageSimpleCartelIcon, sprite.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
    if (uiImageSimpleCartelIcon && !sprite.empty()) {
        // The sprite may be in another atlas than the one before, so its atlas is looked up and
        // set first.
        uiImageSimpleCartelIcon->SetAtlas(UIAtlas::FindWithSprite(sprite));
        uiImageSimpleCartelIcon->SetAtlasSprite(sprite);
    }
}

void XUIPanelPlayerInfo::ShowLeague(const PlayerInfo& info)
{
    SafeUI::SetVisibility(uiElementLeagueAsZub, info.isHouse ? VisibilityType::Visible : VisibilityType::Hidden);
    const LeagueItem* own = LeagueManager::GetAt(info.league);
    // A place that the ladder doesn't have falls back to the league at 0. If that is missing too,
    // the league is hidden.
    const LeagueItem* league = info.isHouse ? nullptr : own ? own : LeagueManager::GetAt(0);
    SafeUI::SetVisibility(uiElementLeague, league ? VisibilityType::Visible : VisibilityType::Hidden);
    if (!league)
        return;
    SafeUI::SetColour(uiImageLeagueBackground, league->GetColourBG());
    if (uiImageLeague)
        uiImageLeague->SetAtlasSprite(league->GetIconAtlasSprite());
}

void XUIPanelPlayerInfo::ShowLevel(std::int32_t level)
{
    // Stores the new level and compares it with the old one in one step, so the text is written
    // only on a change.
    if (std::exchange(shownLevel, level) != level)
        SafeUI::SetText(uiTextBlockLevel, FormatNumber(level));
}

void XUIPanelPlayerInfo::ShowProgress(float fill)
{
    internalProgressFill = fill;
    // Half a level fills 0.5 * 0.93 = 0.465 of the image.
    if (uiImageXPFill)
        uiImageXPFill->SetFillAmount(xpFillAmountMax * std::clamp(fill, 0.f, 1.f));
}

// ---- The player himself

void XUIPanelPlayerInfo::WhenEnabled()
{
    if (trackProfile)
        experience.Begin();
    // While disabled, the panel isn't told of cartel changes. The flag makes the next frame that
    // Follow lets through ask again.
    hasCartelChanged = true; // Perhaps, meanwhile.
    SocialServices::playerCartelChanged->Add(Bind<&XUIPanelPlayerInfo::OnCartelChanged>(this));
}

void XUIPanelPlayerInfo::WhenDisabled()
{
    // Must name the same method and object as the Add in WhenEnabled, or the event would go on
    // calling this panel.
    SocialServices::playerCartelChanged->Remove(Bind<&XUIPanelPlayerInfo::OnCartelChanged>(this));
}

void XUIPanelPlayerInfo::EachFrame()
{
    // While Follow returns false, hasCartelChanged stays set, so a change in that time is shown
    // later and not lost.
    if (!trackProfile || !experience.Follow())
        return;
    // A crown can end just because time passes, without a new version of the cards, so its end is
    // watched here.
    const bool hasCrownEnded = nextCrownEnd && !nextCrownEnd->IsInTheFuture();
    const bool isRenamed = shown && shown->name != ProfileManager::Instance()->GetPlayerName();
    // The exchange stands first so that it is evaluated each time. Behind another condition that
    // is true, it would be skipped, and the flag would cause a second pass.
    if (std::exchange(hasCartelChanged, false) || hasCrownEnded || isRenamed || cardsVersion != ProfileManager::CardsVersion())
        ShowProfile();
    ShowLevel(experience.GetLevel());
    ShowProgress(experience.GetFill());
    if (notifyIcon)
        notifyIcon->Show(experience.HasNews(), XUINotifyIcon::Badge::Red);
}

void XUIPanelPlayerInfo::ShowProfile()
{
    const ProfileManager& player = *ProfileManager::Instance();
    const LeagueItem* league = LeagueManager::GetPlayerLeague();
    cardsVersion = ProfileManager::CardsVersion();
    std::vector<CrownItem> crowns = GetCrowns(player.MiscCards());
    const auto next = std::ranges::min_element(crowns, {}, &CrownItem::expiryDate);
    // With no crowns, min_element returns the end, which must not be read. The date is taken here
    // because next points into crowns, which is moved away below.
    nextCrownEnd = next == crowns.end() ? std::nullopt : next->expiryDate;
    Populate({.name = player.GetPlayerName(),
              .cartel = SocialServices::playerCartel(),
              .crowns = std::move(crowns),
              .league = league ? league->index : 0});
}

#include "ui/widgets/players/XUIPanelPlayerInfo.described.h"
