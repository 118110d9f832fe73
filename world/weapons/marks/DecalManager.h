// DecalManager.h: keeps the marks of a session, and knows what can have some.
#pragma once

#include <vector>

#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"
#include "world/weapons/marks/DecalGeometry.h"

class Material;
class Mesh;
class Renderer;

class DecalManager final : public MonoSingletonAuto<DecalManager>, public IGameSession
{
    REFLECTED_OBJECT(DecalManager)

public:
    /// What comes into the level after the session has begun. Only what is enabled on the layer Default takes marks.
    void AddLevelRenderer(Renderer& renderer);
    const std::vector<Ref<Renderer>>& GetLevelRenderers() const { return levelRenderers; }
    /// In the coordinates of the world.
    void AddMark(Material& material, const DecalGeometry& mark);

    void OnSessionStart(GameSession& session) override;
    void OnSessionReleaseEnd(GameSession& session) override;

private:
    /// Marks that are drawn at once.
    struct Batch {
        Ref<Material> material;
        Ref<Mesh> mesh;
        DecalGeometry geometry;
        int marks = 0;
    };

    Batch& FindBatch(Material& material);

    std::vector<Ref<Renderer>> levelRenderers;
    std::vector<Batch> batches; ///< those that can take more marks, one for each material
    std::vector<Ref<Mesh>> meshes;
};
