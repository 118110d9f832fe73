// MarkUp.h: the markers of a level, as components, and who has claimed them.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/Component.h"
#include "engine/GlobalState.h"
#include "engine/navigation/NavigationGraph.h"

class MarkUpOwner;
class MessageReceiverBase;
class SMk_Base;

/// Its record in the scenario tells what it is for.
class MarkUp final : public Component
{
    REFLECTED_OBJECT(MarkUp)

public:
    /// As bits: a marker may be of several kinds.
    enum MarkUpType : std::int32_t { CoverPoint = 1, CoverPointPhysics = 2, WayPoint = 4, Path = 16, Location = 32 };

    void WhenStarted() override;

    /// Whether it can be used now, covers by somebody who hasn't claimed them yet.
    bool ValidateMarkUp();
    /// Brings validated up to date.
    void ReEvaluateMarkUp();
    /// Of all markers: how often one could be used that couldn't before, or the other way round.
    static inline Global<int> changesOfUse = 0;
    /// Whether somebody has claimed it.
    bool IsUsed() const;
    /// The place on the level's graph that is nearest to it; null without a graph. Only until the next call.
    const NavigationNode* FindNode();
    /// It looks again whether it can be used when the ground changes.
    void ListenForGround();

    int markupTypeMask = 0;
    bool persistent = false;       ///< stays in the level when a scenario ends
    bool proxy = false;            ///< only who registers it knows it
    Ref<SceneObject> parentObject; ///< on which a CoverPointPhysics stands

    TRANSIENT std::shared_ptr<SMk_Base> smkOwner;         ///< its record in the scenario
    TRANSIENT Ref<SceneObject> markupObject;              ///< the figure that has last come here, or the marker's own object
    TRANSIENT std::vector<Ref<MarkUpOwner>> markupOwners; ///< who have claimed it
    TRANSIENT bool validated = false;                     ///< whether it could be used when somebody last looked

private:
    // Searching the graph takes long, and markers rarely move.
    std::optional<NavigationNode> node;
    Vector3 nodeSearchedFrom;
    std::weak_ptr<const NavigationGraph> nodeGraph;
    Ref<MessageReceiverBase> messageReceiver;
};

/// On a brain's object. What he has claimed is free again once he is destroyed.
class MarkUpOwner final : public Component
{
    REFLECTED_OBJECT(MarkUpOwner)

public:
    void WhenDestroyed() override;

    /// Nobody else takes cover there. False if it's his already.
    bool ClaimMarkup(MarkUp& marker);
    /// Any of these types that can be used. False if there is none.
    bool ClaimMarkup(int types);
    /// All of them.
    void ReleaseMarkups();

private:
    std::vector<Ref<MarkUp>> ownedMarkups;
};
