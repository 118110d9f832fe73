/*
 * Passes news of raid bosses on to the cartel's chat, and leads from such a message back to the
 * boss. The end of the message's key names a weapon, from which the slot follows. If the event
 * screen isn't open it's opened with that slot, otherwise it's told to show the boss there.
 */
#include "frontend/events/raid/BossNews.h"

#include "analytics/AnalyticsDataManager.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/chat/TellCartel.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/screen/MenuMode_EventMission.h"
#include "frontend/raids/RaidFound.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"

namespace
{

/// Nothing for a message that names none.
std::optional<int> FindSlot(std::string_view messageKey)
{
    // The order is the slot's number, so it mustn't change: a key that ends in "_shotgun" gives 2.
    constexpr std::array<std::string_view, 4> weapons{"_rifle", "_pistol", "_shotgun", "_automatic"};
    const auto weapon = std::ranges::find_if(weapons, [&](std::string_view each) { return messageKey.ends_with(each); });
    return weapon == weapons.end() ? std::nullopt : std::optional(static_cast<int>(weapon - weapons.begin()));
}

} // namespace

void TellCartelsOfBosses()
{
    // The cartel is checked when news comes, not on registration. The task takes the news by
    // value, since it may still be waiting when the listener's reference is gone.
    raidBossNews->Add(Bind(+[](const RaidBossNews& news) {
        if (CartelHelpers::GetIsPlayerCartelValid())
            World::StartTask(
                [](RaidBossNews told) -> Task<> { co_await TellCartel({told.key, told.value}, std::chrono::minutes(told.minutes)); }(news));
    }));
}

void GoToFoundBoss(std::string_view messageKey)
{
    const LiveEvent event = LeaderboardManager::Instance()->GetActiveEvent(LeaderboardEventType::RaidBoss);
    if (!event || event->cat != LeaderboardCategory::Cartel || GetPhase(*event).state != EventItem::ActiveState::Live)
        return;
    AnalyticsDataManager::Instance()->LogInbox_Clicked("GOTO:EVENT:RAIDBOSS");
    MenuOverlay_SocialFoldout::HideChatWindow();
    const std::optional<int> slot = FindSlot(messageKey);
    // On the open screen a message without a slot has nothing more to do.
    if (MenuController::GetMode() != MenuModes::eventMission)
        World::StartTask(OpenEvent(event, slot));
    else if (auto* screen = MenuController::RawLogicMode<MenuMode_EventMission>(); screen && slot)
        screen->ShowFoundBoss(*slot);
}
