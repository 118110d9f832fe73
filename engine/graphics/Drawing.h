// Drawing.h: triangles that go to the screen or into a texture at once.
#pragma once

#include "engine/Math.h"
#include "engine/graphics/VertexBuffer.h"

class Material;
class RenderTexture;
class ShaderValues;
class Texture;
struct CameraBlock;

/// What reaches an object of the light around it.
struct ObjectLight {
    Vector4 ambient = {};
    Vector4 lightMapArea = {}; ///< scale and offset of its second coordinates
    const Texture* lightMap = nullptr;
    int sources = 0; ///< bits as CameraBlock numbers the lights

    bool operator==(const ObjectLight&) const = default;
};

/// Triangles of a buffer, with all that decides how they look.
struct DrawCall {
    const VertexBuffer* buffer;
    std::size_t firstIndex;
    std::size_t indexCount;
    const Material* material;
    const ShaderValues* ownValues; ///< they go before those of the material
    Matrix4x4 objectToWorld;
    const struct BonePose* pose = nullptr; ///< for a mesh that bends
    ObjectLight light = {};                ///< for a shader that is lit
};

/// Where the triangles go and how they are seen stays as the last camera or caller left it: after a camera has drawn, they stand in
/// its world. Without a window nothing is drawn.
class Drawing
{
public:
    /// The pixels count from the lower left corner of the texture or, for null, of the screen.
    static void SetTarget(const RenderTexture* texture, Rect pixels);
    /// Forgets how far away everything is and, if there is a colour, covers it.
    static void Clear(std::optional<Color> color);
    static void SetView(const CameraBlock& camera);
    /// Coordinates from (0, 0) in the lower left corner of the target to (1, 1), whatever their z; no light and no fog.
    static void SetFlatView();

    /// Four corners each, in the order of their outline.
    static void Quads(std::span<const Vertex> corners, const Material& material, std::size_t pass = 0);

    /// Fills the target, or the screen for null, with the texture.
    static void Copy(Texture& source, const RenderTexture* target);
    /// The same by way of a material, which gets the texture as "_MainTex": a step of an effect.
    static void Copy(Texture& source, const RenderTexture* target, Material& material, std::size_t pass = 0);

    /// For all triangles with a pose, until the next call.
    static void SetPose(const BonePose& pose);
    static void Triangles(const DrawCall& call, std::size_t pass);
};
