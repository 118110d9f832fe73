// MeshRenderer.h: shows a mesh that anybody may share.
#pragma once

#include "engine/graphics/Renderer.h"

/// Says which mesh the renderer beside it shows.
class MeshFilter final : public Component
{
    REFLECTED_OBJECT(MeshFilter)

public:
    Ref<Mesh> mesh;
};

class MeshRenderer final : public Renderer
{
    REFLECTED_OBJECT(MeshRenderer)

public:
    Mesh* GetMesh() override;

private:
    Ref<MeshFilter> filter;
};
