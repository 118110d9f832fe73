/*
 * Holds a queue of taunts for each player and decides by real time which one shows. The player's
 * own come from Send, the opponent's from changes of the lobby, and both pass through Queue, which
 * fixes when each begins and ends. GetCurrent is asked every frame by the bubbles beside the
 * portraits and drops what has ended. EachFrame notices a change of match and then starts afresh
 * with empty queues, no mute and no panel.
 */
#include "pvp/taunts/TauntManager.h"

#include "analytics/AnalyticsDataManager.h"
#include "data/DataTable.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/taunts/PVPTauntDefinition.h"
#include "pvp/taunts/PVPUIAssets.h"
#include "pvp/taunts/XUITauntPanel.h"
#include "server/ServerClock.h"
#include "ui/framework/lookup/UIPrefabContainer.h"

const DataTable<PVPTauntDefinition, std::int32_t> PVPTauntDefinition::all(ProfileManager::idBoot4, "PVPTauntDefinitions.JSON",
                                                                          &PVPTauntDefinition::tauntID);

namespace
{

const ServiceRegistration<TauntManager> service;

constexpr double displayTime = 1.5, distance = 0.25; // in seconds
// Queue compares before it adds, so a queue holds up to six: one on show and five behind it.
constexpr std::size_t mostWaiting = 5;

} // namespace

void TauntManager::EachFrame()
{
    const std::shared_ptr<PVPMatch>& match = PVPManager::Instance()->SessionMatch();
    // Everything below runs once for a change of match, so OnLobbyChanged is added only once to
    // each.
    if (match == current.lock())
        return;
    current = match;
    queues.clear();
    isMuted = false;
    if (panel)
        World::Destroy(&panel->GetSceneObject());
    panel = nullptr;
    if (!match)
        return;
    match->lobbyChanged.Add(Bind<&TauntManager::OnLobbyChanged>(this));
    if (PVPManager::TauntsEnabled())
        PVPUIAssets::LoadAsync();
}

void TauntManager::Send(int tauntID)
{
    const std::shared_ptr<PVPMatch> match = current.lock();
    const PVPTauntDefinition* definition = PVPTauntDefinition::all.Find(tauntID);
    if (!match || !definition)
        return;
    AnalyticsDataManager::Instance()->TrackTaunt(definition->IsTextIcon() ? fmt::format("Text{}", tauntID) : definition->tauntIcon);
    match->SendTaunt(match->MyKey(), match->OpponentKey(), tauntID);
    Queue(match->MyKey(), {.id = tauntID, .idx = match->PVPSearch()->MySeat(), .time = ServerClock::GetServerTime()});
}

void TauntManager::OnLobbyChanged(PVPMatch& match)
{
    // The mute is tested last, so IsNewSequence is asked even while the opponent is muted.
    for (const MetaPvPProfile& profile : match.PVPSearch()->profiles)
        if (!profile.IsMe() && profile.clientData3 && match.IsNewSequence(profile.ReplicaKey(), profile.clientData3->sequence) && !isMuted)
            for (const PVPTauntEvent& taunt : profile.clientData3->GetTaunts())
                if (taunt.idx == match.PVPSearch()->MySeat())
                    Queue(profile.ReplicaKey(), taunt);
}

/// Those of one player keep the distance in which he has sent them.
void TauntManager::Queue(const ReplicaKey& player, const PVPTauntEvent& taunt)
{
    std::deque<DisplayTaunt>& queue = queues[player];
    const PVPTauntDefinition* definition = PVPTauntDefinition::all.Find(taunt.id);
    const DateTime sent = std::min(taunt.time, ServerClock::GetServerTime()); // Another device's clock may be ahead.
    // One that was sent before the last in the queue is dropped, as are unknown ones. Equal times
    // are accepted.
    if (!definition || queue.size() > mostWaiting || (!queue.empty() && sent < queue.back().sent))
        return;
    double begin = Time::RealtimeSinceStart();
    // If the last one ends at 11.5 and this was sent 2 seconds after it, it begins at 11.5 + 0.25
    // + 2 = 13.75, or now if that is later.
    if (!queue.empty())
        begin = std::max(begin, queue.back().end + distance + std::chrono::duration<double>(sent - queue.back().sent).count());
    queue.push_back({.definition = definition, .sent = sent, .begin = begin, .end = begin + displayTime, .number = nextNumber++});
}

const TauntManager::DisplayTaunt* TauntManager::GetCurrent(const ReplicaKey& player)
{
    std::deque<DisplayTaunt>* queue = queues.TryGet(player);
    const std::shared_ptr<PVPMatch> match = current.lock();
    // Muting hides the opponent's queue without emptying it. Its times run on, so what has ended
    // meanwhile is dropped at the first call after the mute.
    if (!queue || !match || (isMuted && player != match->MyKey()))
        return nullptr;
    const double now = Time::RealtimeSinceStart();
    // This destroys entries to which earlier calls returned pointers, so callers should ask again
    // each frame and not keep one.
    while (!queue->empty() && now >= queue->front().end)
        queue->pop_front();
    return !queue->empty() && now >= queue->front().begin ? &queue->front() : nullptr;
}

XUITauntPanel* TauntManager::GetPanel(UIElement& place)
{
    const SceneObject* original = MenuController::uiPrefabs() ? MenuController::uiPrefabs()->prefabPVPTauntPanel.Get() : nullptr;
    // The panel is made at the first request that finds all of this ready. Populate needs the
    // templates, hence the test for PVPUIAssets.
    if (!panel && original && !current.expired() && PVPManager::TauntsEnabled() && PVPUIAssets::Instance()) {
        panel = &Widget::Make<XUITauntPanel>(*original, place.GetTransform());
        panel->Populate();
    }
    auto* element = panel ? panel->GetSceneObject().GetComponent<UIElement>() : nullptr;
    // Asking again from the same screen changes nothing. From another one, the element leaves its
    // old parent before it joins the new.
    if (element && !place.HasChild(element)) {
        if (UIElement* before = element->GetParent())
            before->RemoveChild(element);
        element->GetTransform().SetParent(&place.GetTransform(), false);
        element->GetSceneObject().SetActive(true); // It may have been switched off with the screen where it was.
        place.AddChild(element);
    }
    return panel;
}

#include "pvp/taunts/PVPTauntDefinition.described.h"
#include "pvp/taunts/TauntManager.described.h"
