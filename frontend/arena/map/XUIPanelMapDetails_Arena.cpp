/*
 * Keeps the arena's panel up to date while it shows: the payout for each place, and a header that
 * goes round through cash and two kinds of points. DoUpdate drives this and compares the scheduled
 * match and the version of the tweaks with those it has kept, so the payout is worked out anew
 * only after a change or when the pot calls back. CleanUp forgets the match and the showing, and
 * the next DoUpdate then starts from the cash page.
 */
#include "frontend/arena/map/XUIPanelMapDetails_Arena.h"

#include "engine/Time.h"
#include "frontend/arena/ArenaManager.h"
#include "frontend/arena/ArenaRows.h"
#include "frontend/arena/ArenaWay.h"
#include "frontend/arena/RewardPotUI.h"
#include "tuning/LiveTweaksManager.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIPanelMapDetails_Arena::WhenBound()
{
    buttonContinue->WhenClicked(Bind([] { OpenArena(); }));
    rewardPotUI->callbackTopUp = Bind<&XUIPanelMapDetails_Arena::PopulateRewards>(this);
}

XUIButtonHelper* XUIPanelMapDetails_Arena::GetContinueButton() const
{
    return buttonContinue;
}

void XUIPanelMapDetails_Arena::DoUpdate()
{
    const auto match = ArenaManager::Instance()->ScheduledMatch();
    const bool isNew = !std::exchange(isShown, true);
    const bool hasChanged = match && (match != currentScheduledMatch || tweaksVersion != LiveTweaksManager::Instance()->GetCacheVersion());
    if (hasChanged) {
        // Kept before the pot is populated below, since its callback, PopulateRewards, reads this
        // match. While no match is scheduled, the former one stays.
        currentScheduledMatch = match;
        tweaksVersion = LiveTweaksManager::Instance()->GetCacheVersion();
    }
    // The first showing leaves PopulateRewards to the callback, so the payout isn't worked out
    // twice.
    if (isNew)
        rewardPotUI->PopulateRewardsPot(); // Which calls back.
    else if (hasChanged)
        PopulateRewards();
    headerPageTimer += Time::unscaledDelta;
    if (isNew || headerPageTimer >= headerPageTimerDuration)
        ShowHeaderPage(isNew ? 0 : (headerPage + 1) % pageCount);
}

void XUIPanelMapDetails_Arena::CleanUp()
{
    currentScheduledMatch = nullptr;
    isShown = false;
}

void XUIPanelMapDetails_Arena::PopulateRewards()
{
    // Null before the first match, or if it's of another kind than the arena's. The rows then stay
    // as they are.
    const auto match = std::dynamic_pointer_cast<const ArenaMatchDefinition>(currentScheduledMatch);
    if (!match)
        return;
    payout = WorkOutPayout(ArenaManager::Instance()->MakeMatch(*match, ArenaMatch::smallestEnergy));
    for (std::size_t i = 0; i < std::min(places.size(), payout.places.size()); ++i)
        places[i]->Populate(GetArenaRankText(static_cast<int>(i)), payout.places[i]);
}

/// Without such points, it's the cash again.
void XUIPanelMapDetails_Arena::ShowHeaderPage(int page)
{
    // The page asked for is kept, not the one shown: if page 1 has no points, the cash shows in
    // its place and page 2 still comes next.
    headerPage = page;
    headerPageTimer = 0;
    struct Content {
        const char* name;
        int amount;
    };
    const Content contents[pageCount] = {{"Cash", rewardPotUI->GetCurrent()},
                                         {"ClanPoints", payout.places.front().clanPoints},
                                         {"HeroPoints", payout.places.front().heroPoints}};
    const std::size_t shown = contents[page].amount > 0 ? static_cast<std::size_t>(page) : 0;
    for (std::size_t i = 0; i < uiImageSidePanels.size(); ++i)
        uiImageSidePanels[i]->SetVisibility(i == shown ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden);
    const std::string key = fmt::format("TX_MAINMENU_Panel_Arena_Reward_{}", contents[shown].name);
    uiTextBlockHeaderPrompt->SetText(TextManager::Msg(key + "_Prompt"));
    uiTextBlockHeaderInfo->SetText(TextManager::Msg(key + "_Info", {{"<VALUE>", FormatNumber(contents[shown].amount)}}));
}

#include "frontend/arena/map/XUIPanelMapDetails_Arena.described.h"
