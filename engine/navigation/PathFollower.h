// PathFollower.h: walks its object to a place.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/navigation/PathInterpolator.h"
#include "engine/navigation/Seeker.h"

/// It asks for a path again and again, since what it follows may move. A class that walks in its own way overrides EachFrame, or a
/// step of the movement.
class PathFollower : public Component
{
    REFLECTED_OBJECT(PathFollower)

public:
    enum class CloseToDestinationMode { Stop, ContinueToExactDestination };

    bool canMove = true;
    bool canSearch = true;
    float repathInterval = 0.5f;        ///< in seconds
    float maximumSpeed = 1;             ///< in metres a second
    float rotationSpeed = 360;          ///< in degrees a second
    float endReachedDistance = 0.2f;    ///< in metres, like the next two
    float slowdownDistance = 0.6f;      ///< before the end
    float pickNextWaypointDistance = 2; ///< it heads for where its path leaves a circle of this radius
    CloseToDestinationMode whenCloseToDestination = CloseToDestinationMode::Stop;
    bool slowWhenNotFacingTarget = true;
    bool constrainInsideGraph = false;
    bool updatePosition = true; ///< whether it moves its object, or only its simulated place
    bool updateRotation = true;

    /// Nothing if it isn't to go anywhere: then it stops.
    TRANSIENT std::optional<Vector3> destination;
    /// Asks for a path now.
    virtual void SearchPath();
    /// Whether it is time to: see repathInterval.
    bool ShouldRecalculatePath() const;
    bool IsSearching() const { return isSearching; }
    void SetSearching(bool searching) { isSearching = searching; }
    /// In the time of the game. What lies far back makes the next request due.
    TRANSIENT double lastRequestTime = -9999;

    Seeker* GetSeeker() const { return seeker; }
    const PathInterpolator& GetInterpolator() const { return interpolator; }
    Vector3 GetSteeringTarget() const { return interpolator.IsValid() ? interpolator.GetPosition() : simulatedPosition; }
    /// Along the path; without one it is infinite.
    float GetRemainingDistance() const;
    /// The end of its path, which may not be the destination: see IsPathPartial.
    bool HasReachedEnd() const { return reachedEnd; }
    /// Whether its path only leads as near to the destination as it can get.
    bool IsPathPartial() const { return interpolator.IsValid() && isPathPartial; }

    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

    virtual Vector3 GetFeetPosition() const;

protected:
    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };

    /// Where it wants to be after so many seconds.
    virtual Pose MovementUpdateInternal(float seconds);
    /// Turned towards where it goes, as far as it turns in a frame; slowdown is 1 at full speed.
    virtual Quaternion CalculateNextRotation(float slowdown);
    void OnPathComplete(const NavigationPath& path);

    TRANSIENT Ref<Seeker> seeker;
    TRANSIENT PathInterpolator interpolator;
    TRANSIENT Vector3 simulatedPosition;
    TRANSIENT Quaternion simulatedRotation;
    TRANSIENT Vector2 velocity2D; ///< in metres a second, along x and z
    TRANSIENT float lastDeltaTime = 0;

private:
    void LetGo() override;

    bool isSearching = false;
    bool reachedEnd = false;
    bool isPathPartial = false;
};
