/*
 * Keeps the registered markers by id, name and type, and finds those that are usable, nearest or
 * within walking reach. Markers judge themselves in ReEvaluateMarkUp; FindValid then collects the
 * usable ones by type. GetValidMarkupLists repeats that only if changesOfUse has moved since the
 * last time, so whatever changes the maps or validated has to raise that counter. The nearest and
 * random searches and GetValidMarkupLists_Reachable build on these lists. Reset empties everything
 * and registers the persistent markers anew.
 */
#include "levelscript/markers/MarkUpManager.h"

#include <algorithm>

#include "core/Rand.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpMessager.h"

namespace
{

// The position of a type here is also its index in markersByType and validByType.
constexpr std::array listedTypes{MarkUp::CoverPoint, MarkUp::CoverPointPhysics, MarkUp::WayPoint};

void AddName(Map<std::string, Ref<MarkUp>>& names, MarkUp& marker)
{
    // The first marker of a name keeps it; a later one gets it only once the first is gone.
    if (Ref<MarkUp>& owner = names[marker.GetName()]; !owner)
        owner = &marker;
}

/// Those that can be walked to, the nearest first.
std::vector<MarkUp*> FindReachable(const std::vector<MarkUp*>& markers, Vector3 from)
{
    const std::shared_ptr<const NavigationGraph> graph = markers.empty() ? nullptr : NavigationGraph::GetActive();
    const std::optional<NavigationNode> start = graph ? graph->FindNearest(from) : std::nullopt;
    // Without a graph, or a place on it to start from, nothing counts as reachable.
    if (!start)
        return {};
    std::vector<std::pair<float, MarkUp*>> reachable;
    for (MarkUp* marker : markers)
        if (const NavigationNode* node = marker->FindNode(); node && NavigationGraph::IsPathPossible(*start, *node))
            reachable.emplace_back(SquaredLength(marker->GetTransform().GetPosition() - start->position), marker);
    // The order is by straight distance from the start node, not by the length of the way. Equal
    // distances keep the order of the input.
    std::ranges::stable_sort(reachable, {}, &std::pair<float, MarkUp*>::first);
    std::vector<MarkUp*> found;
    for (const auto& [squaredDistance, marker] : reachable)
        found.push_back(marker);
    return found;
}

} // namespace

void MarkUpManager::RegisterMarkup(MarkUp& marker)
{
    // A marker that is registered already stays as it is, with its validated untouched.
    if (!markers.try_emplace(marker.GetInstanceId(), &marker).second)
        return;
    // It is in no valid list until somebody evaluates it. Setting this directly bypasses the count
    // in ReEvaluateMarkUp, so the counter is raised here.
    marker.validated = false;
    ++*MarkUp::changesOfUse;
    AddName(markersByName, marker);
    // A marker with the mask 5 goes into the lists of CoverPoint and WayPoint. A mere Path or
    // Location gets into none and is found by name only.
    for (std::size_t i = 0; i < listedTypes.size(); ++i)
        if (marker.markupTypeMask & listedTypes[i]) {
            AddName(markersByType[i], marker);
            marker.ListenForGround();
        }
}

void MarkUpManager::RemoveMarkup(MarkUp& marker)
{
    // Without this the valid lists would go on handing out the marker as long as it exists.
    ++*MarkUp::changesOfUse;
    markers.erase(marker.GetInstanceId());
    markersByName.erase(marker.GetName());
    for (auto& names : markersByType)
        names.erase(marker.GetName());
}

void MarkUpManager::Reset()
{
    // This comes before the loop below, in which persistent markers register their interest again.
    MarkUpMessager::ReleaseMessageReceivers();
    ++*MarkUp::changesOfUse;
    // If the delay was false and SetDelayReassess made it true, it is false again from here on. If
    // nobody has set it, it stays.
    delayReassess = std::exchange(ownDelayReassess, {}).value_or(delayReassess);
    markersByName.clear();
    for (auto& names : markersByType)
        names.clear();
    // The map has to be empty before the loop: RegisterMarkup would otherwise find the id of a
    // persistent marker and return without listing it.
    for (const auto& [id, marker] : std::exchange(markers, {})) {
        if (marker && marker->persistent)
            RegisterMarkup(*marker);
        else if (marker)
            World::DestroyImmediate(&marker->GetSceneObject());
    }
}

MarkUp* MarkUpManager::FindMarkupByName(std::string_view name)
{
    const Ref<MarkUp>* marker = markersByName.TryGet(name);
    return marker ? marker->Get() : nullptr;
}

std::vector<MarkUp*> MarkUpManager::GetMarkers(int types) const
{
    std::vector<MarkUp*> found;
    for (std::size_t i = 0; i < listedTypes.size(); ++i)
        if (types & listedTypes[i])
            for (const auto& [name, marker] : markersByType[i])
                if (marker)
                    found.push_back(marker);
    return found;
}

void MarkUpManager::FindValid()
{
    knownChanges = *MarkUp::changesOfUse;
    for (std::size_t i = 0; i < listedTypes.size(); ++i) {
        validByType[i].clear();
        for (const auto& [name, marker] : markersByType[i])
            if (marker && marker->validated)
                validByType[i].push_back(marker);
    }
}

std::vector<MarkUp*> MarkUpManager::GetValidMarkupLists(int types)
{
    if (knownChanges != *MarkUp::changesOfUse)
        FindValid();
    std::vector<MarkUp*> found;
    // A marker destroyed since the lists were made doesn't raise the counter, so its empty
    // reference is skipped. One that is in two of the lists asked for comes twice.
    for (std::size_t i = 0; i < listedTypes.size(); ++i)
        if (types & listedTypes[i])
            for (const Ref<MarkUp>& marker : validByType[i])
                if (marker)
                    found.push_back(marker);
    return found;
}

std::vector<MarkUp*> MarkUpManager::GetValidMarkupLists_Reachable(int types, Vector3 from)
{
    std::vector<MarkUp*> valid = GetValidMarkupLists(types);
    // This thins out a copy; the kept lists still have the markers without a record or with an
    // inactive object.
    std::erase_if(valid, [](const MarkUp* marker) { return !marker->smkOwner || !marker->GetSceneObject().IsActive(); });
    return FindReachable(valid, from);
}

std::vector<MarkUp*> MarkUpManager::GetMarkupLists_Reachable(int types, Vector3 from)
{
    // Whether the markers can be used at the moment plays no part here.
    return FindReachable(GetMarkers(types), from);
}

MarkUp* MarkUpManager::FindNearestMarkup(int types, Vector3 position)
{
    const std::vector<MarkUp*> valid = GetValidMarkupLists(types);
    const auto nearest = std::ranges::min_element(
        valid, {}, [position](const MarkUp* marker) { return SquaredLength(marker->GetTransform().GetPosition() - position); });
    // An empty list gives its end, which must not be dereferenced.
    return nearest == valid.end() ? nullptr : *nearest;
}

MarkUp* MarkUpManager::FindRandomMarkup(int types)
{
    const std::vector<MarkUp*> valid = GetValidMarkupLists(types);
    return valid.empty() ? nullptr : valid[Rand::RandomInt(static_cast<int>(valid.size()))];
}

bool MarkUpManager::MarkupIsValid(const MarkUp& marker, int types)
{
    if (!marker.validated)
        return false;
    // The marker itself has to be listed under its name; another one of the same name isn't
    // enough.
    for (std::size_t i = 0; i < listedTypes.size(); ++i)
        if (types & listedTypes[i])
            if (const Ref<MarkUp>* listed = markersByType[i].TryGet(marker.GetName()); listed && *listed == &marker)
                return true;
    return false;
}

void MarkUpManager::ReEvaluateMarkUps(std::string_view reason)
{
    reevaluateReason = reason;
    for (const auto& [id, marker] : markers)
        if (marker)
            marker->ReEvaluateMarkUp();
}

void MarkUpManager::ForceCoverReEvaluation()
{
    forcedFrame = Time::frameCount;
    ReEvaluateMarkUps("Coverpoint Reassessment from Messager");
}

void MarkUpManager::SetDelayReassess(bool delay)
{
    // Only the first call notes the old value, so that later ones don't overwrite what Reset
    // brings back.
    if (!ownDelayReassess)
        ownDelayReassess = delayReassess;
    delayReassess = delay;
}

bool MarkUpManager::HasForcedCoverReEvaluation() const
{
    // True in the forced frame and the next: forced in frame 120, it holds in 120 and 121. So
    // those who ask earlier in a frame than the force comes still learn of it.
    return Time::frameCount <= forcedFrame + 1;
}

#include "levelscript/markers/MarkUpManager.described.h"
