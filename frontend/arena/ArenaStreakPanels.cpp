/*
 * Ties both streak panels to the arena: they answer GetKind with the same constant, so the two
 * can't disagree about commodity, cards or purchase. The second panel also puts the number of
 * victories into its prompt.
 */
#include "frontend/arena/ArenaStreakPanels.h"

#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

constexpr StreakKind arenaStreak{.commodity = ProfileManager::commodityArenaWinStreakS,
                                 .fullCard = "miscCrown_MaxAStreak",
                                 .shieldCard = "miscCrown_43374",
                                 .token = "commodityCArenaStrkP",
                                 .purchase = &MetaConsts::arenaWinStreakShieldPurchaseID,
                                 .analyticName = "arenaWinStreakShield",
                                 .info = "TX_ARENA_WinningStreak_Tooltip"};

} // namespace

const StreakKind& XUIPanelArenaWinningStreak::GetKind() const
{
    return arenaStreak;
}

void XUIPanelArenaWinningStreak_v2::PopulateWithPrompt()
{
    constexpr std::string_view icon = "<?MET_Icon_WinningStreak>";

    Populate();
    // The prompt is optional. The icon's tag in the text is replaced by itself with the number
    // after it, so 7 victories read as the icon and 7.
    if (uiTextBlockPrompt)
        uiTextBlockPrompt->SetText(
            TextManager::Msg("TX_WINSTREAK_Protection_Prompt", {{icon, fmt::format("{}{}", icon, FormatNumber(GetValue()))}}));
}

const StreakKind& XUIPanelArenaWinningStreak_v2::GetKind() const
{
    return arenaStreak;
}

#include "frontend/arena/ArenaStreakPanels.described.h"
