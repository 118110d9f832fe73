// Seeker.h: finds ways for the figure that it stands on.
#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Math.h"

struct NavigationPath {
    REFLECTED(NavigationPath)

    std::vector<Vector3> corners; ///< with both ends; empty if there is no way
    bool isPartial = false;       ///< it ends where the way to the wanted place does, as at a shore
};

/// Where there is no way to the end, the path leads to the nearest place that can be reached.
class Seeker final : public Component
{
    REFLECTED_OBJECT(Seeker)

public:
    /// Called in a later frame than the one in which a path was first asked for.
    TRANSIENT Event<void(const NavigationPath& path)> pathCallback;

    /// Whether paths begin and end exactly at the requested points, or on the graph.
    bool startsExactly = false;
    bool endsExactly = false;
    /// Whether corners are left out where the straight way is free: shorter on uneven ground, but it takes time.
    bool simplifies = false;

    /// A new request takes the place of one that waits, and is answered when that would have been.
    /// While the seeker is disabled it takes none.
    void RequestPath(Vector3 from, Vector3 to);
    bool IsWaiting() const { return request.has_value(); }

    /// Before those who wait for it.
    static constexpr int frameOrder = -10;
    void EachFrame() override;
    void WhenDisabled() override { request.reset(); }

private:
    struct Request {
        Vector3 from;
        Vector3 to;
        std::int32_t frame = 0;
    };

    void FindPath(const Request& wanted);
    void LetGo() override { pathCallback.Clear(); }

    std::optional<Request> request;
    NavigationPath lastPath;
};
