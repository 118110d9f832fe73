#include "ui/framework/motion/UIFader.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/motion/UI3DScaler.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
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

void UIFader::BeginFade(EasingFunctions::EaseType type, float start, float end, float duration, float delay)
{
    RestoreOriginalMaterialColours();
    Record(GetSceneObject(), mode == Mode::MeshRenderer);
    factor = UIEasedValue(type, start, end, duration, delay);
    alpha = factor.Get();
    ApplyAlpha();
    const auto* element = GetSceneObject().GetComponent<UIElement>();
    if (element && element->GetRoot())
        element->GetRoot()->ForceUpdate();
}

void UIFader::ClearFade()
{
    factor = UIEasedValue(EasingFunctions::EaseType::Linear, 1, 0, 1, 0);
    factor.End();
    onComplete = nullptr;
}

void UIFader::RestoreOriginalMaterialColours()
{
    if (std::exchange(isApplied, false))
        Scale(1);
    borders.clear();
    images.clear();
    textBlocks.clear();
    materials.clear();
}

void UIFader::EachFrame()
{
    if (factor.Advance() && onComplete) {
        const Ref<UIFader> self = this;
        const auto action = onComplete; // It may set another one.
        action();
        if (!self)
            return;
    }
    if (alpha == factor.Get())
        return;
    alpha = factor.Get();
    ApplyAlpha();
}

void UIFader::Record(SceneObject& object, bool is3D)
{
    is3D = is3D || object.GetComponent<UI3DScaler>();
    auto* element = mode == Mode::MeshRenderer ? nullptr : object.GetComponent<UIElement>();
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
    if (mode == Mode::UISingle && !is3D)
        return;
    for (const Transform* child : object.GetTransform().GetChildren())
        Record(child->GetSceneObject(), is3D);
}

void UIFader::ApplyAlpha()
{
    if ((factor.GetStart() < factor.GetEnd() && fadeIn) || (factor.GetStart() > factor.GetEnd() && fadeOut)) {
        isApplied = true;
        Scale(alpha);
    }
}

void UIFader::Scale(float by)
{
    for (auto& [border, borderAlpha, unused] : borders)
        if (border)
            border->SetVertexColour(WithAlpha(border->GetVertexColour(), borderAlpha.Scale(border->GetVertexColour().a, by)));
    for (auto& [image, imageAlpha, unused] : images)
        if (image)
            image->SetVertexColour(WithAlpha(image->GetVertexColour(), imageAlpha.Scale(image->GetVertexColour().a, by)));
    for (auto& [text, textAlpha, unused] : textBlocks) {
        if (!text)
            continue;
        const float shown = textAlpha.Scale(text->GetFontColour().a, by);
        text->SetFontColour(WithAlpha(text->GetFontColour(), shown));
        text->SetFontSecondaryColour(WithAlpha(text->GetFontSecondaryColour(), shown));
    }
    for (auto& [renderer, materialAlpha, index] : materials) {
        Material* material = renderer && index < renderer->materials.size() ? renderer->GetOwnMaterial(index) : nullptr;
        if (const PropertyId* color = FindColor(material))
            material->SetColor(*color, WithAlpha(material->GetColor(*color), materialAlpha.Scale(material->GetColor(*color).a, by)));
    }
}

#include "ui/framework/motion/UIFader.described.h"
