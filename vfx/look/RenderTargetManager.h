// RenderTargetManager.h: what the look of a level and its effects share.
#pragma once

#include <array>
#include <string>

#include "core/Singletons.h"
#include "engine/graphics/VertexBuffer.h"

class Camera;
class Material;
class RenderSettingsController;
class RenderTexture;

class RenderTargetManager final : public MonoSingletonAuto<RenderTargetManager>
{
    REFLECTED_OBJECT(RenderTargetManager)

public:
    /// After all that writes trails.
    static constexpr int frameOrder = 10'000;

    void OnCreate() override;
    void WhenDestroyed() override;
    void EachFrame() override;
    void EachFrameLate() override { UpdateTrailRenderIndex(); }

    /// At the start of each mission, with the hashes that RenderSettingsController::stages names. In the light of torches the level's main
    /// light is off.
    static void OnMissionStart(std::string missionHash, std::string stageHash, bool enableTorch);

    /// The controller that was enabled last; it stays when it is disabled. The next ones do nothing without it.
    static void SetRenderSettingsController(RenderSettingsController* controller);
    /// The colours and keywords that all shaders know.
    static void SetGlobalRenderSettingsForMission();
    /// Fog, main light and the game's camera, as the mission that is being played has them.
    static void SetRenderSettingsForMission();
    static void SetTorchSettingsForMission(bool enableTorch);
    static void RenderSettingsControllerDisabled();

    /// A texture as large as the screen, or half as large. Shaders know it as "zubBackBuffer". There is one at a time: who asks for the
    /// next gives this one back.
    RenderTexture& GetPostProcessRenderTexture(bool halfSize);
    void ReleasePostProcessRenderTexture();
    /// Null after it was given back.
    RenderTexture* GetCurrentTexture() const { return postProcessRenderTexture; }
    /// Whether the screen has so many pixels that half of them have to do.
    static bool IsScreenLarge();
    /// Runs all steps of post-processing once, so that none has to be compiled when it is first seen.
    void WarmupPostProcess();

    /// Up to 50 quads a frame, which are drawn together after the game's camera: the trails of shots. Their corners, 0 to 3, are those of
    /// two edges: 0 and 1, 2 and 3. Whoever has written them closes the trail.
    static constexpr int maximumTrails = 50;
    void SetVertexPosition(int index, Vector3 position);
    void SetVertexColour(int index, Color colour);
    void NextTrail() { ++numTrails; }
    /// Glowing bands, until somebody sets another.
    void SetTrailMaterial(Material* material);
    /// Ends the list of trails that the next pictures show, as the end of a frame does.
    void UpdateTrailRenderIndex();

private:
    void BeforeCulling(Camera& camera);
    void BeforeDrawing(Camera& camera);
    void AfterDrawing(Camera& camera);
    void DrawTrails() const;
    Vertex* FindCorner(int index);

    static inline Global<std::string> currentMissionHash, currentStageHash;
    static inline Global<Ref<RenderSettingsController>> renderController;

    Ref<RenderTexture> postProcessRenderTexture;
    Ref<Material> instanceMaterial;
    int numTrails = 0; ///< in this frame, also those that are too many
    int numTrailsToRender = 0;
    std::array<Vertex, std::size_t{4} * maximumTrails> corners; ///< in the order of each quad's outline
};
