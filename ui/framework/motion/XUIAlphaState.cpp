/*
 * Multiplies the alpha of many elements and materials by a common factor and keeps the alpha that
 * each has of its own. Capture walks the objects and enters what it finds through Add, SetAlpha
 * writes the products, and Clear withdraws the fade through Release. All fades share one map with
 * an entry for each target, which lists the fades that take part; so several can cover the same
 * element without taking each other's result for its own alpha.
 */
#include "ui/framework/motion/XUIAlphaState.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/motion/UI3DScaler.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIGradient.h"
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

std::map<XUIAlphaState::Key, XUIAlphaState::Alpha>& XUIAlphaState::GetAlphas()
{
    static auto& alphas = *new std::map<Key, Alpha>; // Never destructed, as objects may end after main().
    return alphas;
}

// Own 0.8 under two fades of 0.5 shows 0.2. If the target still has 0.2 at the next call, own
// stays 0.8; if it has 0.6, that is the new own and 0.15 is shown.
float XUIAlphaState::Alpha::Scale(float current)
{
    if (current != shown) // Somebody else has set it.
        own = current;
    shown = own;
    for (const XUIAlphaState* fade : fades)
        shown *= fade->factor;
    return shown;
}

template<class T>
void XUIAlphaState::Add(std::vector<Faded<T>>& list, T& target, float current, std::size_t material)
{
    const Key key{target.GetInstanceId(), material};
    // An entry that another fade made stays as it is, since current is then already faded. The
    // pointer kept below holds, as a map doesn't move its entries.
    Alpha& alpha = GetAlphas().try_emplace(key, Alpha{current, current}).first->second;
    alpha.fades.push_back(this);
    list.push_back({&target, key, &alpha});
}

template<class T>
void XUIAlphaState::Release(std::vector<Faded<T>>& list)
{
    for (const Faded<T>& each : std::exchange(list, {})) {
        // The factor goes into own, so that the product stays the same for the fades that remain:
        // 0.8 with 0.5 and 0.5 becomes 0.4 with 0.5.
        each.alpha->own *= factor;
        std::erase(each.alpha->fades, this);
        if (each.alpha->fades.empty())
            GetAlphas().erase(each.key);
    }
}

void XUIAlphaState::Capture(const SceneObject& go, Scope scope)
{
    Clear();
    Record(go, scope, scope == Scope::Meshes);
}

void XUIAlphaState::Clear()
{
    Release(borders);
    Release(images);
    Release(gradients);
    Release(textBlocks);
    Release(materials);
    // Only now, as Release still needs the old factor.
    factor = 1;
}

void XUIAlphaState::Record(const SceneObject& object, Scope scope, bool is3D)
{
    // Once a UI3DScaler is met, meshes count for everything below it too.
    is3D = is3D || object.GetComponent<UI3DScaler>();
    auto* element = scope == Scope::Meshes ? nullptr : object.GetComponent<UIElement>();
    if (auto* border = CastTo<UIBorder>(element)) {
        Add(borders, *border, border->GetVertexColour().a);
    } else if (auto* image = CastTo<UIImage>(element)) {
        Add(images, *image, image->GetVertexColour().a);
    } else if (auto* gradient = CastTo<UIGradient>(element)) {
        Add(gradients, *gradient, gradient->GetTintColour().a);
    } else if (auto* text = CastTo<UITextBlock>(element)) {
        Add(textBlocks, *text, text->GetFontColour().a);
    } else if (auto* renderer = is3D ? object.GetComponent<MeshRenderer>() : nullptr) {
        for (std::size_t i = 0; i < renderer->materials.size(); ++i) {
            const Material* material = renderer->materials[i];
            if (const PropertyId* color = FindColor(material))
                Add(materials, *renderer, material->GetColor(*color).a, i);
        }
    }
    // A Single capture goes on below if the object is 3D.
    if (scope == Scope::Single && !is3D)
        return;
    for (const Transform* child : object.GetTransform().GetChildren())
        Record(child->GetSceneObject(), scope, is3D);
}

void XUIAlphaState::SetAlpha(float alpha)
{
    factor = alpha;
    for (auto& [border, key, own] : borders)
        if (border)
            border->SetVertexColour(WithAlpha(border->GetVertexColour(), own->Scale(border->GetVertexColour().a)));
    for (auto& [image, key, own] : images)
        if (image)
            image->SetVertexColour(WithAlpha(image->GetVertexColour(), own->Scale(image->GetVertexColour().a)));
    for (auto& [gradient, key, own] : gradients)
        if (gradient)
            gradient->SetTintColour(WithAlpha(gradient->GetTintColour(), own->Scale(gradient->GetTintColour().a)));
    for (auto& [text, key, own] : textBlocks) {
        if (!text)
            continue;
        const float shown = own->Scale(text->GetFontColour().a);
        text->SetFontColour(WithAlpha(text->GetFontColour(), shown));
        // The secondary colour takes the alpha of the first; its own isn't kept.
        text->SetFontSecondaryColour(WithAlpha(text->GetFontSecondaryColour(), shown));
    }
    for (auto& [renderer, key, own] : materials) {
        // The renderer may be gone by now, or have fewer materials than when it was recorded.
        Material* material = renderer && key.second < renderer->materials.size() ? renderer->GetOwnMaterial(key.second) : nullptr;
        if (const PropertyId* color = FindColor(material))
            material->SetColor(*color, WithAlpha(material->GetColor(*color), own->Scale(material->GetColor(*color).a)));
    }
}
