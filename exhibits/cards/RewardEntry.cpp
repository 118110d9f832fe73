/*
 * Sends the text typed into the entry beside it to the server as a debug request for a reward,
 * once return is pressed.
 */
#include "exhibits/cards/RewardEntry.h"

#include "devtools/DebugRequests.h"
#include "engine/SceneObject.h"
#include "engine/World.h"
#include "player/ProfileManager.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

Task<> Obtain(std::string reward)
{
    co_await Replied(DebugRequestAddReward({reward}));
}

} // namespace

void RewardEntry::WhenStarted()
{
    auto& entry = GetSceneObject().RequireComponent<XUITextEntry>();
    entry.onReturn = Bind<&RewardEntry::Send>(this);
    entry.Show({.placeholder = "Reward: commodityCash:100"});
}

void RewardEntry::Send()
{
    auto& entry = GetSceneObject().RequireComponent<XUITextEntry>();
    if (!entry.GetText().empty() && ProfileManager::ProfileValid())
        World::StartTask(Obtain(entry.GetText()));
    // The field is emptied even if nothing was sent, for want of text or a valid profile.
    entry.Clear();
}

#include "exhibits/cards/RewardEntry.described.h"
