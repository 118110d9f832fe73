/*
 * Fills one row of the ranking in an arena match. Populate sets what belongs to the player, such
 * as colours and picture, and Show writes score and rank when they differ from what the row
 * remembers. Show also moves the pulse of the outline on by the frame's time, so the player's own
 * row needs it in each frame.
 */
#include "ui/hud/XUIPanelArenaRankingEntryItem.h"

#include "engine/Time.h"
#include "missions/play/arena/MissionScorecard.h"
#include "platform/SettingsManager.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/players/XUIProfileIcon.h"

namespace
{

// Ranks count from 0: 0 to 2 have a medal, 3 is grey. A negative rank turns into a huge number in
// the cast and is grey too.
Color GetRankColour(int rank)
{
    constexpr std::array medals{detail::Rgb(0xD4AF37), detail::Rgb(0xA8A9AD), detail::Rgb(0xAA7042)};
    return std::size_t(rank) < medals.size() ? medals[std::size_t(rank)] : detail::Rgb(0x404040);
}

} // namespace

void XUIPanelArenaRankingEntryItem::Populate(const MissionScorecardEntry& player)
{
    constexpr int inFront = 50;
    uiBorderOutline->SetVertexColour(player.GetBackgroundColour());
    profileIconUI->ShowBackground(true);
    profileIconUI->SetBackgroundColour(ScaleValue(player.GetBackgroundColour(), 0.6f));
    profileIconUI->ShowMirrorImage(!SettingsManager::Instance()->GetFlipControls());
    profileIconUI->Show(player.metaArenaScore.headPack);
    profileIconUI->uiImageIcon->SetVertexColour({1, 1, 1, player.charID == 0 ? 1 : 0.8f});
    if (player.charID == 0)
        GetSceneObject().RequireComponent<UIElement>().SetZIndex(inFront);
}

void XUIPanelArenaRankingEntryItem::Show(const MissionScorecardEntry& player)
{
    if (player.charID == 0) {
        pulse = std::fmod(pulse + Time::delta, 1.f);
        // Brings the sine from -1..1 to 0..1. A pulse of 0.25 gives 1, which is cW, and 0.75 gives
        // 0, which is cArenaPlr1Border.
        const float share = (std::sin(2 * std::numbers::pi_v<float> * pulse) + 1) / 2;
        uiBorderOutline->SetVertexColour(UIPalette::cArenaPlr1Border + (UIPalette::cW - UIPalette::cArenaPlr1Border) * share);
    }
    // The row starts with -1, so that a first score of 0 counts as a change and is written.
    if (std::exchange(shownScore, player.score) != player.score)
        uiTextBlockCaption->SetText(FormatNumber(player.score));
    if (std::exchange(shownRank, player.rank) != player.rank) {
        uiTextBlockRank->SetText(FormatNumber(player.rank + 1));
        SafeUI::SetRGBGeneric(uiBorderRank, GetRankColour(player.rank));
    }
}

#include "ui/hud/XUIPanelArenaRankingEntryItem.described.h"
