/*
 * Draws an element's area as one coloured shape, cut to what the clipper leaves visible. SetColour
 * just stores the colour and invalidates the mesh; BuildMesh then fills the same Mesh again.
 */
#include "program/interface/ColouredRectangle.h"

#include "engine/Assets.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/root/UIManager.h"

void ColouredRectangle::SetColour(Color value)
{
    colour = value;
    InvalidateMesh();
}

void ColouredRectangle::BuildMesh(UIClipper::ClipStatus status)
{
    if (!mesh)
        mesh = &World::CreateAsset<Mesh>();
    mesh->Clear();
    // The mesh has been cleared by now, so an element that is clipped totally leaves nothing of
    // its old shape.
    if (status == UIClipper::ClipStatus::Total)
        return;

    // From the pivot, y downwards.
    const Size size = GetRenderSize();
    // A size of 200 by 100 with its pivot at 0.5, 0.5 puts this corner at -100, -50.
    const Vector2 corner{-GetPivot().x * size.width, -GetPivot().y * size.height};
    const std::array quad{corner, corner + Vector2{size.width, 0}, corner + Vector2{size.width, size.height},
                          corner + Vector2{0, size.height}};
    const auto area = status == UIClipper::ClipStatus::Partial
                          ? UIClipper::ConvertClipPolygonToClipSpace(*this, UIClipper::GetClipPolygon())
                          : UIClipper::Area(quad);
    const UIClipper::Clipped visible = UIClipper::ClipVertices(quad, {}, area);
    mesh->SetVertices(visible.vertices);
    // Counted after clipping, which can change the number of vertices.
    mesh->SetColors(std::vector(visible.vertices.size(), colour));
    mesh->SetTriangles(visible.triangles);
    UIManager::ObtainMeshFilter(*this).mesh = mesh;
    UIManager::ObtainMeshRenderer(*this).SetMaterial(Assets::Load<Material>("materials/Interface.json"));
}

#include "program/interface/ColouredRectangle.described.h"
