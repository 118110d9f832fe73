/*
 * Opens a menu of sample dialogs beside a given element. Its options either call a function that
 * shows something and returns, or start a coroutine with World::StartTask when the code has to
 * wait for an answer or for time to pass. Two options open a further menu at the same element, and
 * another opens a list of links there. The answers mostly lead to a confirmation, another screen
 * or nothing at all, so the functions can be read one by one. They share no variables of their
 * own, though some change state that lives elsewhere, such as the control layout flag and the
 * found raid boss.
 */
#include "exhibits/menus/DialogExamples.h"

#include "analytics/AnalyticsDataManager.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/arena/ModalDialog_ArenaPrompt.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/leagues/ModalDialog_League.h"
#include "frontend/leagues/ModalDialog_Promotion.h"
#include "frontend/map/ModalDialog_NewWeaponRequired.h"
#include "frontend/map/ModalDialog_RegionCardUnlocks.h"
#include "frontend/raids/ModalDialog_RaidBossDiscover.h"
#include "frontend/raids/RaidFound.h"
#include "frontend/settings/ModalDialog_ControlLayout.h"
#include "frontend/tutorial/ModalDialog_OnboardingControlOptions.h"
#include "frontend/tutorial/ModalDialog_Tutorial.h"
#include "missions/ArmoryRequest.h"
#include "server/RequestHandle.h"
#include "server/ServerClock.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_GenericEnterText.h"
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"
#include "ui/shell/dialogs/ModalDialog_PurchaseResource.h"
#include "ui/shell/dialogs/ModalDialog_RenamePlayer.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/shell/links/CustomLinkHandler.h"
#include "ui/text/TimeFormats.h"
#include "world/player/controls/ControlLayoutManager.h"

namespace
{

using Confirmation = ModalDialog_GenericConfirmation;

// The point is given in fractions of the screen, with y growing downwards: (0.5, 0.02) is the
// middle of the top edge. The layout names the side of the point on which the tip lies, so it has
// to lead away from the edge, as BelowItem does there.
void ShowTip(Vector2 point, DialogLayout layout)
{
    ModalDialog_ToolTip::Show({.atPosition = point,
                               .texts = {"It points at the edge", "<C:Y>Energy<C:W> for missions"},
                               .sprites = {"", "Energy"},
                               .layout = layout,
                               .reclaimSpriteColumn = true});
}

// Neither button gets an action, so both answers have the same result here. The title is what
// tells two open questions apart.
void AskAbout(const char* title)
{
    Confirmation::ShowTwoButton({.title = title,
                                 .prompts = {"The back key closes the newest one."},
                                 .positivePrompt = "TX_GENERIC_OK",
                                 .negativePrompt = "TX_GENERIC_CANCEL",
                                 .fader = DialogBasePayload::FaderType::Dark});
}

// Neither call is awaited, so the second question is asked while the first is still unanswered. It
// is then the newest, the one that the back key closes first.
void AskTwice()
{
    AskAbout("First question");
    AskAbout("Second question");
}

Task<> LetPlayerType()
{
    // An empty result counts as nothing typed, and no confirmation follows. Otherwise the prompt
    // is just the placeholder, and playerTexts supplies the typed line for it, which keeps the
    // player's words out of the prompt itself.
    const std::string typed = co_await ModalDialog_GenericEnterText::Ask({.titleText = "Type a line",
                                                                          .promptText = "Return sends it, and so does the button.",
                                                                          .messageText = "Touch here",
                                                                          .maxLength = 20});
    if (!typed.empty())
        Confirmation::ShowOneButtonPositive(
            {.title = "You typed", .prompts = {"<TEXT>"}, .playerTexts = {{"<TEXT>", typed}}, .positivePrompt = "TX_GENERIC_OK"});
}

/// Only during the second wait the sign appears.
Task<> WaitTwice()
{
    constexpr float usualDelay = -1;
    for (const float seconds : {1.f, 3.f}) {
        // The scope needs a name, since a temporary would end before the wait begins. It is made
        // anew in each pass and ends with it, so the delay is counted from zero twice: 1 s is too
        // short for the sign, 3 s is long enough, and the two never add up to 4 s.
        const UIHelper::ServerWaitScope wait(usualDelay);
        co_await RealSeconds{seconds};
    }
}

/// From now on the options offer it, too.
void PlaceControls()
{
    // Neither this flag nor Enable is undone when the dialog closes.
    ControlLayoutManager::canCustomiseControls = true;
    ControlLayoutManager::Instance()->Enable();
    ModalDialog_ControlLayout::Open();
}

void Talk()
{
    ModalDialog_Tutorial::Show(
        {.title = "Night watch", .conversationLines = {"Good evening. You are early.", "And who are you?"}, .enterName = true});
}

Task<> ChooseHand()
{
    co_await ModalDialog_OnboardingControlOptions::Ask();
}

/// The player gets to see the one that he chooses in the armoury.
Task<> OfferWeapons()
{
    using Dialog = ModalDialog_NewWeaponRequired;
    // Kept as a local because it is needed again after the wait, when the answer is turned back
    // into one of its two offers. Type, statistic and value apply to both offers.
    const Dialog::Payload payload{.weaponType = "rifle",
                                  .statID = WeaponStatID::Damage,
                                  .statValue = 250,
                                  .left = {.weaponID = "weaponRifleSparrow"},
                                  .right = {.weaponID = "weaponRifleHeavy", .splitRatio = 1.3f}};
    const Dialog::Answer answer = co_await Dialog::Ask(payload);
    // Without a choice the player stays on the present screen.
    if (answer == Dialog::Answer::None)
        co_return;
    const Dialog::Offer& chosen = answer == Dialog::Answer::Left ? payload.left : payload.right;
    // For the answer Right this asks the armoury for "weaponRifleHeavy" among the weapons of type
    // "rifle".
    MenuController::TransitionToMode(MenuModes::armory, ArmoryRequest{.focusOnWeapon = chosen.weaponID, .focusOnType = payload.weaponType});
}

/// Nobody takes the diamonds.
Task<> ReplaceResources()
{
    // Each text is an id and an amount, parted by a colon. The message repeats the price of 20 by
    // hand, so change both together.
    if (co_await ModalDialog_PurchaseResource::Ask({"commodityCash:1200", "commodityCrystals:5"}, 20))
        co_await Confirmation::Tell("You would pay", "20 diamonds for all that is missing.");
}

/// It stays until a link leads somewhere.
Task<> FollowLinks(Ref<UIElement> focus)
{
    // The options have a text but no action: the text is itself the link. Choose gives back an
    // index, which is looked up in this same list, so the order in both has to agree. The focus
    // comes as a Ref by value, which the coroutine keeps for as long as the menu may open again.
    const std::vector<ModalDialog_PopupMenu::Option> links{
        {"GOTO:SHOP:CASH"}, {"GOTO:SHOP:NOTHING"}, {"GOTO:CAMPAIGN:SELECT"}, {"GOTO:NOWHERE"}};
    // There are two ways out: closing the menu without a choice returns at once, and a link that
    // responds sets isLeaving. After any other link the menu opens again.
    for (bool isLeaving = false; !isLeaving;) {
        const auto chosen = co_await ModalDialog_PopupMenu::Choose(
            {.uiFocus = focus, .title = "Links", .optionList = links, .layout = DialogLayout::RightItem});
        if (!chosen)
            co_return;
        CustomLinkHandler handler;
        handler.Init(links[*chosen].text, nullptr, Bind([&](LinkResponse) { isLeaving = true; }));
        handler.OnLeaveUI();
    }
}

// ---- Leagues and raid bosses

Task<> ChangeLeague()
{
    // Up from 2 to 3, then down again from 3 to 2. The second presentation starts only when the
    // first has ended.
    co_await ModalDialog_Promotion::Present(2, 3);
    co_await ModalDialog_Promotion::Present(3, 2);
}

/// One that goes on today, whatever the server's list has.
LiveEvent MakeRaid()
{
    const auto event = std::make_shared<EventItem>();
    event->type = LeaderboardEventType::RaidBoss;
    event->cat = LeaderboardCategory::Personal;
    event->localTextID = "MarketWeek";
    // The start is moved back to the beginning of the server's day, so that with a duration of one
    // day the present moment lies inside the event. At 15:20 it has been running since 00:00 and
    // ends at the next midnight.
    event->date = ServerTime(QuantiseToDay(ServerClock::GetServerTime()));
    event->durationDays = 1;
    event->bosses = {"bellows", "ferryman"};
    event->bossChances = {40, 5, 10, 5, 10, 5};
    return event;
}

/// The first try finds none.
Task<> TurnWheel()
{
    const Reply reply =
        co_await Replied(SendRequest("DebugFindRaidBoss", {.s = CardMessage::Texts{"bellows"}, .i = CardMessage::Numbers{40, 0}}));
    // A request that succeeds may still find no boss, so both the outcome and the find are checked
    // before the find is read.
    if (reply.outcome != Outcome::Done || !*foundRaidBoss)
        co_return;
    LeaderboardManager::SetPlayerIsRaidBossAware();
    // Takes the find out and leaves nothing behind, before the dialog is awaited. Otherwise a
    // later try without a find would show this one again.
    const MetaRBFound found = *std::exchange(*foundRaidBoss, std::nullopt);
    if (co_await ShowFoundRaidBoss(found, MakeRaid(), RaidBossDiscoveryLocation::campaign))
        co_await Confirmation::Tell("You want to fight", "The event would open now.");
}

// The entries that have to wait are coroutines and need World::StartTask, while the others only
// open something and return.
void ShowLeaguesAndBosses(Ref<UIElement> focus)
{
    ModalDialog_PopupMenu::Show(
        {.uiFocus = focus,
         .title = "Leagues and bosses",
         .optionList = {{"Challenges in tabs", Bind([] { MenuController::TransitionToMode(MenuModes::challenge); })},
                        {"Ladder of leagues", Bind([] { ModalDialog_League::Open(); })},
                        {"Up and down a league", Bind([] { World::StartTask(ChangeLeague()); })},
                        {"Look for a boss", Bind([] { World::StartTask(TurnWheel()); })},
                        {"Where bosses hide", Bind([] { World::StartTask(ModalDialog_RaidBossDiscover::Show(MakeRaid(), "bellows")); })}},
         .layout = DialogLayout::RightItem});
}

void ShowWhatIsMissing(Ref<UIElement> focus)
{
    ModalDialog_PopupMenu::Show({.uiFocus = focus,
                                 .title = "Short of something",
                                 .optionList = {{"Short of cash", Bind([] { ModalDialog_ArenaPrompt::ShowArenaPrompt("arena"); })},
                                                {"Missing resources", Bind([] { World::StartTask(ReplaceResources()); })}},
                                 .layout = DialogLayout::RightItem});
}

} // namespace

void ShowDialogExamples(UIElement& element)
{
    using enum DialogLayout;
    // Makes the action for one tip. The copies in [=] are needed because the menu calls the action
    // after this lambda has returned.
    const auto tip = [](Vector2 point, DialogLayout layout) { return Bind([=] { ShowTip(point, layout); }); };
    // Actions that need the element hold a Ref to it rather than the reference parameter, since
    // they run after this function has returned.
    ModalDialog_PopupMenu::Show({.uiFocus = &element,
                                 .title = "Dialogs",
                                 .optionList = {{"Tip at the top", tip({0.5f, 0.02f}, BelowItem)},
                                                {"Tip at the bottom", tip({0.5f, 0.98f}, AboveItem)},
                                                {"Tip on the left", tip({0.02f, 0.5f}, RightItem)},
                                                {"Tip on the right", tip({0.98f, 0.5f}, LeftItem)},
                                                {"Links", Bind([focus = Ref(&element)] { World::StartTask(FollowLinks(focus)); })},
                                                {"Wait 1 s, then 3 s", Bind([] { World::StartTask(WaitTwice()); })},
                                                {"One question", Bind([] { AskAbout("Only question"); })},
                                                {"Two questions", Bind(&AskTwice)},
                                                {"Type a line", Bind([] { World::StartTask(LetPlayerType()); })},
                                                {"Change your name", Bind([] { ModalDialog_RenamePlayer::Show({}); })},
                                                {"Place the controls", Bind(&PlaceControls)},
                                                {"Better weapons", Bind([] { World::StartTask(OfferWeapons()); })},
                                                {"Short of something", Bind([focus = Ref(&element)] { ShowWhatIsMissing(focus); })},
                                                {"Perks of a region", Bind([] { ModalDialog_RegionCardUnlocks::Show(0); })},
                                                {"Leagues and bosses", Bind([focus = Ref(&element)] { ShowLeaguesAndBosses(focus); })},
                                                {"Have a talk", Bind(&Talk)},
                                                {"Choose a hand", Bind([] { World::StartTask(ChooseHand()); })}},
                                 .footer = "The back key closes it.",
                                 .layout = RightItem,
                                 .uiFadeAround = &element});
}
