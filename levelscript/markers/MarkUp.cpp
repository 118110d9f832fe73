/*
 * Decides whether a marker can be used, and keeps who has claimed it. ReEvaluateMarkUp stores the
 * answer of ValidateMarkUp and counts each change in changesOfUse, by which MarkUpManager knows
 * that its lists are out of date. Marker and owner refer to each other: claiming and releasing
 * change both sides first and then evaluate the marker again.
 */
#include "levelscript/markers/MarkUp.h"

#include <algorithm>

#include "core/ScalarMath.h"
#include "engine/SceneObject.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/markers/MarkUpMessager.h"
#include "levelscript/markers/SMk_Base.h"
#include "levelscript/messages/MessageReceiverBase.h"

void MarkUp::WhenStarted()
{
    if (auto* markers = MarkUpManager::Instance(); markers && !proxy)
        markers->RegisterMarkup(*this);
}

bool MarkUp::ValidateMarkUp()
{
    // Scenarios are built while the level is off, so only the marker's own state counts.
    if ((markupTypeMask & CoverPoint) && !(GetSceneObject().IsActiveSelf() && IsEnabled()))
        return false;
    if ((markupTypeMask & (CoverPoint | CoverPointPhysics)) && IsUsed())
        return false;
    const Vector3 position = GetTransform().GetPosition();
    // The marker has to be at about the height of its object: 2.4 on an object at 1.6 passes, 2.7
    // doesn't. Without an object it fails.
    if ((markupTypeMask & CoverPointPhysics) && !(parentObject && std::abs(position.y - parentObject->GetTransform().GetPosition().y) < 1))
        return false;
    if (markupTypeMask & (CoverPointPhysics | WayPoint)) {
        const NavigationNode* ground = FindNode();
        // Height is left out, and the distance is squared: offsets of 0.6 and 0.7 give 0.85 and
        // pass.
        return ground && Zub::Math::SqrMagnitudeXZ(ground->position - position) < 1;
    }
    return true;
}

void MarkUp::ReEvaluateMarkUp()
{
    const bool before = validated;
    validated = ValidateMarkUp();
    if (validated != before)
        ++*changesOfUse;
}

bool MarkUp::IsUsed() const
{
    // The reference to a destroyed owner is null and doesn't count as a claim.
    return std::ranges::any_of(markupOwners, [](const Ref<MarkUpOwner>& owner) { return owner != nullptr; });
}

const NavigationNode* MarkUp::FindNode()
{
    const std::shared_ptr<const NavigationGraph> graph = NavigationGraph::GetActive();
    const Vector3 position = GetTransform().GetPosition();
    // Ownership is compared, not the pointer: an expired weak pointer would lock to null just like
    // an empty one, and the node of a lost graph would be kept.
    const bool isSameGraph = !nodeGraph.owner_before(graph) && !graph.owner_before(nodeGraph); // Also tells a lost one from none.
    if (!isSameGraph || position != nodeSearchedFrom) {
        node = graph ? graph->FindNearest(position) : std::nullopt;
        nodeGraph = graph;
        nodeSearchedFrom = position;
    }
    return node ? &*node : nullptr;
}

void MarkUp::ListenForGround()
{
    constexpr std::string_view message = "NavMeshUpdate";
    if (!messageReceiver) {
        messageReceiver = &GetSceneObject().AddComponent<MessageReceiverBase>();
        messageReceiver->RegisterReceiveMessageDelegate(message, Bind<&MarkUp::ReEvaluateMarkUp>(this));
    }
    // This is repeated even if the receiver exists, because MarkUpManager::Reset releases the
    // registrations before it registers persistent markers again.
    MarkUpMessager::RegisterMessageInterest(message, *messageReceiver);
}

void MarkUpOwner::WhenDestroyed()
{
    ReleaseMarkups();
}

bool MarkUpOwner::ClaimMarkup(MarkUp& marker)
{
    // Only his own claims are looked at; somebody else's doesn't stop him here.
    if (std::ranges::count(ownedMarkups, &marker, [](const Ref<MarkUp>& owned) { return owned.Get(); }) > 0)
        return false;
    ownedMarkups.emplace_back(&marker);
    marker.markupOwners.emplace_back(this);
    marker.ReEvaluateMarkUp();
    return true;
}

bool MarkUpOwner::ClaimMarkup(int types)
{
    auto* markers = MarkUpManager::Instance();
    MarkUp* marker = markers ? markers->FindRandomMarkup(types) : nullptr;
    return marker && ClaimMarkup(*marker);
}

void MarkUpOwner::ReleaseMarkups()
{
    for (MarkUp* marker : std::exchange(ownedMarkups, {})) {
        if (!marker)
            continue;
        // He has to be gone from the list before the evaluation, or cover would still count as
        // used.
        std::erase(marker->markupOwners, this);
        marker->ReEvaluateMarkUp();
    }
}

#include "levelscript/markers/MarkUp.described.h"
