/*
 * Starts two tasks when the map begins: TellResults, which looks for new results every second, and
 * Offer, which opens the news after a boot. OnScreenBegan decides about both, and isFirstScreen
 * and isPostponed carry the one chance for the news from the boot to a visit of the map. Both
 * tasks ask IsMapIdle before they open a dialog. A result goes from FindNewResults through the
 * dialog in Tell to AcceptMessage.
 */
#include "frontend/social/news/BootNews.h"

#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/inbox/MessageActions.h"
#include "frontend/social/inbox/MessageLook.h"
#include "frontend/social/news/ModalDialog_NewsView.h"
#include "frontend/tutorial/TutorialManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

const ServiceRegistration<BootNews> service;

/// Whether the player looks at the map, and nothing else wants him to.
bool IsMapIdle()
{
    // The map may not exist, so the pointer is tested before its state is asked. An open dialog or
    // a running tutorial also counts as not idle.
    const MenuMode_Map* map = MenuMode_Map::GetInstance();
    return MenuController::GetMode() == MenuModes::map && !MenuController::IsLeavingScreen() && map &&
           map->GetState() == MenuMode_Map::State::Missions && !UIRoot::IsModalActive() &&
           TutorialManager::Instance()->GetActiveTutorialID().empty();
}

// ---- What he has won in events, and what came of a match that his game didn't end

Global<std::vector<MetaID>> toldResults; ///< in this run

std::vector<MetaMessage> FindNewResults(MetaMessage::InBoxGroup group, std::string_view title)
{
    // Works on a copy, from which everything that needn't be told is struck. The title is compared
    // as a key, not as translated text.
    std::vector<MetaMessage> results = InboxManager::Instance()->GetMessages(group);
    std::erase_if(results, [&](const MetaMessage& post) {
        // A reward that has merely been read isn't done, so it can still be told. In other groups
        // reading settles it.
        const bool isDone = group != MetaMessage::InBoxGroup::Rewards && post.IsRead();
        return post.Text(0) != title || !IsShown(post) || isDone || std::ranges::count(*toldResults, post.internalID) > 0;
    });
    return results;
}

/// One dialog for all of the same kind.
Task<> Tell(std::vector<MetaMessage> results, ModalDialog_GenericConfirmation::Payload dialog)
{
    // Noted before the dialog opens, so that a "no" counts as told, too. Otherwise TellResults
    // would ask again a second later.
    for (const MetaMessage& result : results)
        toldResults->push_back(result.internalID);
    dialog.fader = DialogBasePayload::FaderType::Dark;
    if (!co_await ModalDialog_GenericConfirmation::Ask(std::move(dialog)))
        co_return;
    // The look is taken after the answer, as time has passed meanwhile. A message that has none by
    // now isn't accepted.
    for (const MetaMessage& result : results)
        if (const std::optional<MessageLook> look = MessageLook::Of(result))
            AcceptMessage(result, *look);
}

Task<> TellMatches(std::vector<MetaMessage> matches)
{
    // Whatever hasn't the text for a win counts as lost: of 5 matches, 3 with that key give 3 won
    // and 2 lost.
    const auto won =
        std::ranges::count_if(matches, [](const MetaMessage& each) { return each.Text(1) == "TX_INBOXMESSAGE_MatchOver_Won"; });
    const auto lost = std::ssize(matches) - won;
    const bool isOne = matches.size() == 1;
    // This is no coroutine, so its parameter is gone when it returns. Tell takes its own copy,
    // which lives as long as the dialog. One match shows its own texts, several share a summary
    // with both numbers.
    return Tell(matches, {.title = isOne ? matches[0].Text(0) : "TX_INBOXMESSAGE_MatchesOver_Title",
                          .prompts = {isOne ? matches[0].Text(1)
                                            : TextManager::Msg("TX_INBOXMESSAGE_MatchesOver_Desc",
                                                               {{"<WON>", FormatNumber(won)}, {"<LOST>", FormatNumber(lost)}})},
                          .positivePrompt = "TX_GENERIC_OK",
                          .layout = ModalDialog_GenericConfirmation::Layout::OneButtonPositive});
}

Task<> TellLoss(const MetaMessage& loss)
{
    return Tell({loss}, {.title = loss.Text(0),
                         .prompts = {loss.Text(1)},
                         .positivePrompt = "TX_GENERIC_OK",
                         .layout = ModalDialog_GenericConfirmation::Layout::OneButtonPositive});
}

/// Who doesn't want it now finds it in his post box.
Task<> TellPrize(MetaMessage prize)
{
    const std::optional<MessageLook> look = MessageLook::Of(prize);
    if (!look)
        co_return;
    co_await Tell({prize}, {.title = look->title,
                            .prompts = {look->body},
                            .positivePrompt = look->positive,
                            .negativePrompt = "TX_DIALOG_RaidBossDiscovered_BattleLater"});
}

/// As long as he is on the map.
Task<> TellResults()
{
    using enum MetaMessage::InBoxGroup;
    for (;;) {
        // The pause stands before the test, so that "continue" also waits and the loop can't spin
        // within a frame.
        co_await RealSeconds{1};
        if (!IsMapIdle())
            continue;
        // One kind in each round, and the dialog is awaited, so two never overlap. Matches are
        // told together, losses and prizes one by one: 2 matches, 1 loss and 1 prize take three
        // rounds.
        if (const auto matches = FindNewResults(Default, "TX_INBOXMESSAGE_MatchOver_Title"); !matches.empty())
            co_await TellMatches(matches);
        else if (const auto losses = FindNewResults(Default, "TX_INBOXMESSAGE_FightLost_Title"); !losses.empty())
            co_await TellLoss(losses.front());
        else if (const auto prizes = FindNewResults(Rewards, "TX_INBOXMESSAGE_Won_From_LB_Title"); !prizes.empty())
            co_await TellPrize(prizes.front());
    }
}

} // namespace

void BootNews::OnCreate()
{
    MenuController::screenBegan->Add(Bind<&BootNews::OnScreenBegan>(this));
}

Task<> BootNews::OnBootStart(int /*bootCount*/)
{
    isFirstScreen = true;
    isPostponed = false;
    co_return;
}

void BootNews::OnScreenBegan(MenuModes mode)
{
    // The screens of the boot itself mustn't use up isFirstScreen.
    if (mode == MenuModes::boot || mode == MenuModes::booted || mode == MenuModes::noMode)
        return;
    if (MenuMode_Map* map = mode == MenuModes::map && isEnabled ? MenuMode_Map::GetInstance() : nullptr)
        map->DuringVisit(TellResults());
    // Used up by the first real screen, whichever it is. If that isn't the map and showed no
    // rewards, the news don't open by themselves in this run of the boot.
    const bool isFirst = std::exchange(isFirstScreen, false);
    if (std::exchange(*ScreenSteps::wereRewardsShown, false)) {
        // With rewards on the first screen the chance is kept for later. "|=" leaves an earlier
        // postponement alone when rewards come on a later screen.
        isPostponed |= isFirst;
        return;
    }
    // The mode is tested first, so that another screen than the map doesn't use up isPostponed.
    if (mode != MenuModes::map || !(std::exchange(isPostponed, false) || isFirst))
        return;
    if (MenuMode_Map* map = isEnabled && MetaConstsManager::metaConsts->uiNewsEnabled ? MenuMode_Map::GetInstance() : nullptr)
        map->DuringVisit(Offer());
}

Task<> BootNews::Offer()
{
    co_await NextFrame{};
    if (!IsMapIdle())
        co_return;
    {
        // The scope ends before the news open, so the wait isn't still shown over them.
        const UIHelper::ServerWaitScope wait;
        co_await InboxManager::Instance()->RefreshSoon();
    }
    // Asked again, since he may have gone elsewhere during the refresh.
    if (IsMapIdle() && InboxManager::GetUnreadCount(MetaMessage::InBoxGroup::News) > 0)
        ModalDialog_NewsView::Show(true, false);
}

#include "frontend/social/news/BootNews.described.h"
