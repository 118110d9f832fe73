// UIMeshSpawner.h: small meshes that float over the game's picture for a short time, each from a point of the world.
#pragma once

#include "engine/AnimationCurve.h"
#include "engine/Component.h"
#include "engine/GlobalState.h"
#include "engine/Gradient.h"
#include "engine/graphics/Camera.h"

class Mesh;

/// All are one mesh, which lies in the plane of the interface. A class derived from it fills it with particles, and gives it a material.
class UIMeshSpawner : public Component
{
    REFLECTED_OBJECT(UIMeshSpawner)

public:
    /// Curves and gradients go from 0, when it begins, to 1, when it ends.
    struct ZubParticle {
        Vector3 position;              ///< in the world
        std::vector<Vector3> vertices; ///< from that point; 1 is the height of the screen
        std::vector<Vector2> uv;
        std::vector<int> triangles;
        AnimationCurve size;
        Vector3 direction; ///< where it drifts until it ends, in parts of the screen's width and height
        /// The colour of the first two of every four vertices, and of the other two.
        std::optional<Gradient> gradientTop;
        std::optional<Gradient> gradientBottom;
        Color defaultColour = Color::white;  ///< without a gradient
        std::optional<AnimationCurve> alpha; ///< takes the place of the gradients, too
        float lifeTime = 1;                  ///< in seconds of the game
        float scaleMul = 1;
        float zBias = 0;  ///< those above 0 cover those with 0; those below 0 aren't drawn
        std::string text; ///< that it shows, for who has to make it again
        float age = 0;
    };

    /// The cameras of the game and of the interface, for all spawners that have none of their own. Whoever owns them says so.
    static inline Global<Ref<Camera>> gameCamera;
    static inline Global<Ref<Camera>> interfaceCamera;

    Ref<Camera> worldSpaceCamera;
    Ref<Camera> screenSpaceCamera;

    /// They end with the next frame.
    void ClearAllParticles();

    void WhenStarted() override;
    void WhenDestroyed() override;

protected:
    void AddParticle(ZubParticle particle) { particles.push_back(std::move(particle)); }
    /// In the order in which they began.
    std::span<ZubParticle> GetParticles() { return particles; }
    /// Once in each frame, late.
    void UpdateSystem();

private:
    void UpdateMesh();

    std::vector<ZubParticle> particles;
    Ref<Mesh> mesh;
};
