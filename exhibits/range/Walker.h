// Walker.h: a figure of the shooting range.
#pragma once

#include "engine/navigation/PathFollower.h"
#include "exhibits/range/Hittable.h"

class Animator;
class PuppetController;

/// Strolls from place to place and looks at the pointer. A shot makes it fall; when it has lain for a while, the next one comes.
class Walker final : public PathFollower, public Hittable
{
    REFLECTED_OBJECT(Walker)

public:
    std::vector<Vector3> places; ///< the next one comes from the first
    Ref<SceneObject> puppet;     ///< a template with the bones that fall
    float secondsToLie = 2;

    void WhenCreated() override;
    void EachFrame() override;
    void WhenRootMoves() override;
    void WhenPosed(int layer) override;
    bool Hit(const Ray& line) override;
    /// An event of its clips.
    CALLABLE void Step(const std::string& foot);

    bool HasFallen() const { return secondsSinceRest >= 0; }

private:
    void Return();

    Ref<Animator> animator;
    Ref<PuppetController> body;
    std::size_t nextPlace = 0;
    float secondsSinceRest = -1; ///< less than 0 while it stands
};
