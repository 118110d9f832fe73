/*
 * Finds the mesh through a MeshFilter, which is remembered once found and searched for again while
 * there is none.
 */
#include "engine/graphics/MeshRenderer.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

Mesh* MeshRenderer::GetMesh()
{
    MeshFilter* known = filter;
    if (!known)
        filter = known = GetSceneObject().GetComponent<MeshFilter>();
    return known ? known->mesh.Get() : nullptr;
}

#include "engine/graphics/MeshRenderer.described.h"
