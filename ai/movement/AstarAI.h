// AstarAI.h: lets a developer try the ground of a level.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/navigation/Seeker.h"

/// Walks its object, which needs no brain, to wherever somebody clicks.
class AstarAI final : public Component
{
    REFLECTED_OBJECT(AstarAI)

public:
    Vector3 targetPosition;
    float speed = 100;              ///< in metres a minute
    float nextWaypointDistance = 3; ///< nearer than this to a corner it heads for the next one, in metres

    TRANSIENT int currentWaypoint = 0; ///< the corner for which it heads

    void WhenCreated() override;
    void EachFrame() override;

private:
    void TakePath(const NavigationPath& found);
    void FollowPointer();
    void Walk();

    TRANSIENT Ref<Seeker> seeker;
    TRANSIENT std::vector<Vector3> path; ///< empty until there is one
};
