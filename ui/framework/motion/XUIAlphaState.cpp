#include "ui/framework/motion/XUIAlphaState.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/motion/UI3DScaler.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

Color WithAlpha(Color color, float alpha)
{
    color.a = alpha;
    return color;
}

/// Which property of the material is its colour. Null if it has none.
const PropertyId* FindColor(const Material* material)
{
    static const PropertyId color = "_Color", tint = "_TintColor";
    return !material ? nullptr : material->HasProperty(color) ? &color : material->HasProperty(tint) ? &tint : nullptr;
}

} // namespace

void XUIAlphaState::Capture(const SceneObject& go, Scope scope)
{
    Clear();
    Record(go, scope, scope == Scope::Meshes);
}

void XUIAlphaState::Clear()
{
    borders.clear();
    images.clear();
    textBlocks.clear();
    materials.clear();
}

void XUIAlphaState::Record(const SceneObject& object, Scope scope, bool is3D)
{
    is3D = is3D || object.GetComponent<UI3DScaler>();
    auto* element = scope == Scope::Meshes ? nullptr : object.GetComponent<UIElement>();
    if (auto* border = CastTo<UIBorder>(element)) {
        borders.push_back({border, Alpha(border->GetVertexColour().a)});
    } else if (auto* image = CastTo<UIImage>(element)) {
        images.push_back({image, Alpha(image->GetVertexColour().a)});
    } else if (auto* text = CastTo<UITextBlock>(element)) {
        textBlocks.push_back({text, Alpha(text->GetFontColour().a)});
    } else if (auto* renderer = is3D ? object.GetComponent<MeshRenderer>() : nullptr) {
        for (std::size_t i = 0; i < renderer->materials.size(); ++i) {
            const Material* material = renderer->materials[i];
            if (const PropertyId* color = FindColor(material))
                materials.push_back({renderer, Alpha(material->GetColor(*color).a), i});
        }
    }
    if (scope == Scope::Single && !is3D)
        return;
    for (const Transform* child : object.GetTransform().GetChildren())
        Record(child->GetSceneObject(), scope, is3D);
}

void XUIAlphaState::SetAlpha(float alpha)
{
    for (auto& [border, own, unused] : borders)
        if (border)
            border->SetVertexColour(WithAlpha(border->GetVertexColour(), own.Scale(border->GetVertexColour().a, alpha)));
    for (auto& [image, own, unused] : images)
        if (image)
            image->SetVertexColour(WithAlpha(image->GetVertexColour(), own.Scale(image->GetVertexColour().a, alpha)));
    for (auto& [text, own, unused] : textBlocks) {
        if (!text)
            continue;
        const float shown = own.Scale(text->GetFontColour().a, alpha);
        text->SetFontColour(WithAlpha(text->GetFontColour(), shown));
        text->SetFontSecondaryColour(WithAlpha(text->GetFontSecondaryColour(), shown));
    }
    for (auto& [renderer, own, index] : materials) {
        Material* material = renderer && index < renderer->materials.size() ? renderer->GetOwnMaterial(index) : nullptr;
        if (const PropertyId* color = FindColor(material))
            material->SetColor(*color, WithAlpha(material->GetColor(*color), own.Scale(material->GetColor(*color).a, alpha)));
    }
}
