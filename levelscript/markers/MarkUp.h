// MarkUp.h: the markers of a level, as components, and who has claimed them.
#pragma once

#include <memory>

#include "engine/Component.h"

class SMk_Base;

class MarkUp final : public Component
{
    REFLECTED_OBJECT(MarkUp)

public:
    /// As bits: a marker may be of several kinds.
    enum MarkUpType : std::int32_t { CoverPoint = 1, CoverPointPhysics = 2, WayPoint = 4, Path = 16, Location = 32 };

    int markupTypeMask = 0;
    TRANSIENT std::shared_ptr<SMk_Base> smkOwner; ///< its record in the scenario
    TRANSIENT Ref<SceneObject> markupObject;      ///< the figure that has last come here, or the marker's own object
};

/// On a brain's object.
class MarkUpOwner final : public Component
{
    REFLECTED_OBJECT(MarkUpOwner)

public:
    /// Nobody else takes cover there. False if it's his already.
    bool ClaimMarkup(MarkUp& marker);
    /// All of them.
    void ReleaseMarkups();
};
