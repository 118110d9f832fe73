/*
 * Keeps the login calendar and the current event's calendar, and decides when the player gets to
 * see them. GetDailyCalendars renews both and returns copies of those worth showing; the tab of
 * the social fold-out, its badge and the hook between screens all build on it. The hook opens the
 * dialog by itself when the game begins or a new day has come, for which WatchForNewDays notes the
 * day at login. What is kept here is dropped when the profile is reset.
 */
#include "frontend/daily/DailyRewards.h"

#include "core/UnixTime.h"
#include "data/DataTable.h"
#include "flow/boot/BootSteps.h"
#include "flow/menus/ScreenSteps.h"
#include "frontend/daily/ModalDialog_DailyRewards.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/ProfileManager.h"
#include "player/ProfileRegistration.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TimeFormats.h"

namespace
{

const DataTable<DailyEventRecord> events(ProfileManager::idBoot3, "DailyEvents.JSON", &DailyEventRecord::id);

/// As they were when somebody last asked.
struct Known {
    std::optional<DailyCalendar> login;
    std::optional<DailyCalendar> event;
    // Serves only for comparing addresses, to notice that the table has been loaded anew. It is
    // never read through, as the old records may be gone.
    const DailyEventRecord* eventsOfBoot = nullptr; ///< among which it was chosen
    std::optional<DateTime> day;                    ///< on which the game began, or they last came by themselves
};
Global<Known> known;
const ProfileResetRegistration forget([] { *known = {}; });

DateTime GetToday()
{
    return QuantiseToDay(ServerClock::GetServerTime());
}

void RenewLogin(std::optional<DailyCalendar>& login)
{
    const std::optional<DailyPlan> plan = DailyPlan::OfLogin();
    if (!plan)
        login.reset();
    else if (!login || login->GetPlan() != *plan)
        login.emplace(*plan);
    else
        login->Renew();
}

/// The one that was chosen stays until it's over, also if an earlier one of the file begins meanwhile.
void RenewEvent(std::optional<DailyCalendar>& event, const DailyEventRecord*& eventsOfBoot)
{
    // The exchange stores the present address and returns the former one, so this holds only if
    // the table is still the same as at the last call.
    const bool isSameBoot = std::exchange(eventsOfBoot, events.GetAll().data()) == events.GetAll().data();
    if (isSameBoot && event && event->GetIsScheduled()) {
        event->Renew();
        return;
    }
    event.reset();
    // The first record in the file's order that runs today wins. If none does, the event stays
    // empty and the search is repeated at the next call.
    for (const DailyEventRecord& record : events.GetAll())
        if (std::optional<DailyPlan> plan = DailyPlan::OfEvent(record)) {
            DailyCalendar calendar(std::move(*plan));
            if (!calendar.GetIsScheduled())
                continue;
            event = std::move(calendar);
            return;
        }
}

/// Players who are new enough see one after the other.
bool IsEventWithheld(const std::optional<DailyCalendar>& login)
{
    const std::optional<ServerTime> start =
        SafeExtractServerTime(MetaConstsManager::metaConsts->dailyLoginBlocksEventStartDate, 0, '-', true);
    // Applies to players whose first login came after that date, and only while the login calendar
    // has something left to show. Without a readable date, no event is held back.
    return start && login && login->GetShowForInspection() && ProfileManager::Instance()->FirstLogin() > start->Time();
}

/// How many calendars there are. The fold-out asks each second, so they are looked at anew only with other cards, or once a minute.
struct CalendarCounts {
    std::int64_t cardsVersion = -1;
    std::int64_t minute = 0;
    std::int64_t forCollection = 0, forInspection = 0;
};
Global<CalendarCounts> counts;

const CalendarCounts& CountCalendars()
{
    // Whole minutes: 119 seconds are minute 1, 120 are minute 2. A day that opens by time alone
    // thus shows up in the counts within a minute.
    const std::int64_t cards = ProfileManager::CardsVersion(), minute = UnixTimeSeconds(ServerClock::GetServerTime()) / 60;
    if (counts->cardsVersion != cards || counts->minute != minute)
        *counts = {cards, minute, std::ssize(GetDailyCalendars(true)), std::ssize(GetDailyCalendars(false))};
    return *counts;
}
const ProfileResetRegistration forgetCounts([] { *counts = {}; });

UINotifyCounts CountRewards()
{
    // Counts calendars and not days, so it is 2 at most: the login and one event.
    return {.alert = CountCalendars().forCollection};
}

const SocialTab tab(SocialPage::DailyRewards, {.title = "TX_DAILYREWARDS_TabTitle",
                                               .sprite = "Calendar",
                                               .shortTitle = "TX_DAILYREWARDS_TabShort",
                                               .isEnabled = [] { return CountCalendars().forInspection > 0; },
                                               .count = &CountRewards,
                                               .open =
                                                   [] {
                                                       MenuOverlay_SocialFoldout::HideChatWindow(); // Their dialog has a world of its own.
                                                       World::StartTask(ShowDailyRewards(GetDailyCalendars(false), false));
                                                   }});

const HookFiller<> betweenScreens[]{
    {ScreenSteps::dailyRewards.isDue,
     [](MenuModes from, MenuModes to) {
         // Without a recorded day, only coming from noMode counts as a new one. The calendars are
         // asked for last, as that renews them.
         const bool isNewDay = from == MenuModes::noMode || (known->day && *known->day != GetToday());
         return *comeDailyRewardsFirst && *TutorialManager::enableTutorial && to == MenuModes::map && isNewDay &&
                !GetDailyCalendars(true).empty();
     }},
    {ScreenSteps::dailyRewards.show,
     [](MenuModes, MenuModes) {
         // Noted before the dialog opens, so that returning to the map on the same day doesn't
         // bring it up again.
         known->day = GetToday();
         return ShowDailyRewards(GetDailyCalendars(true), true);
     }},
};

} // namespace

std::vector<DailyCalendar> GetDailyCalendars(bool forCollection)
{
    if (!ProfileManager::ProfileValid())
        return {};
    RenewLogin(known->login);
    RenewEvent(known->event, known->eventsOfBoot);
    std::vector<DailyCalendar> calendars;
    const auto add = [&](const std::optional<DailyCalendar>& calendar) {
        // With forCollection a day has to be open now; otherwise one still to come is enough. The
        // copies share the plan but have their own states, so renewing the known calendars doesn't
        // update them.
        if (calendar && (forCollection ? calendar->GetHasRewardsForCollection() : calendar->GetShowForInspection()))
            calendars.push_back(*calendar);
    };
    add(known->login);
    if (!IsEventWithheld(known->login))
        add(known->event);
    return calendars;
}

Task<> ShowDailyRewards(std::vector<DailyCalendar> calendars, bool isBetweenScreens)
{
    if (!calendars.empty())
        co_await ModalDialog_DailyRewards::Present({.calendars = std::move(calendars), .isBetweenScreens = isBetweenScreens});
    // Runs after the dialog has closed, when collecting may have changed the badge, and also if
    // there was nothing to show.
    SocialTab::Recount();
}

void WatchForNewDays()
{
    BootSteps::loggedIn->Add(Bind([](bool) { known->day = GetToday(); }));
}
