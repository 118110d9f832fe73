/*
 * Fills one row of an arena match's scorecard. Populate sets the player's picture, league, name
 * and cartel, and Show writes the three counters, each only when it has changed since the last
 * call.
 */
#include "ui/hud/XUIPanelScorecardEntryItem.h"

#include "cards/LeagueManager.h"
#include "missions/play/arena/MissionScorecard.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"
#include "ui/widgets/players/XUIProfileIcon.h"

void XUIPanelScorecardEntryItem::Populate(const MissionScorecardEntry& player)
{
    profileIcon->SetBackgroundColour(player.GetBackgroundColour());
    profileIcon->ShowMirrorImage(true);
    profileIcon->Show(player.metaArenaScore.headPack);
    uiImageLeague->SetAtlasSprite(LeagueManager::GetShield(player.metaArenaScore.league));
    uiTextBlockName->SetText(UITextBlock::EscapeTags(player.name, true));
    const std::string& cartel = player.metaArenaScore.cartelName.text;
    // An empty cartel name stands for a player without a cartel: he gets the generic text here and
    // an emblem without a value below.
    uiTextBlockCartel->SetText(cartel.empty() ? TextManager::Msg("TX_GENERIC_NOCARTEL") : UITextBlock::EscapeTags(cartel, true));
    if (auto* emblem = GetSceneObject().GetComponentInChildren<ICartelEmblem>(true))
        emblem->ShowEmblem(cartel.empty() ? std::nullopt : std::optional<std::int64_t>(player.metaArenaScore.cartelIcon));
    uiElementGlow->GetSceneObject().SetActive(player.charID == 0);
}

void XUIPanelScorecardEntryItem::Show(const MissionScorecardEntry& player)
{
    // Both arrays and the member shown have the same order, since one index runs through all
    // three. A new counter needs a place in each. As shown starts with -1, counters of 0 are
    // written the first time.
    const std::array now{player.score, player.kills, player.deaths};
    const std::array texts{&*uiTextBlockScore, &*uiTextBlockKills, &*uiTextBlockDeaths};
    for (std::size_t i = 0; i < now.size(); ++i)
        if (std::exchange(shown[i], now[i]) != now[i])
            texts[i]->SetText(FormatNumber(now[i]));
}

#include "ui/hud/XUIPanelScorecardEntryItem.described.h"
