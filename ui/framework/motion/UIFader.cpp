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

void UIFader::BeginFade(EasingFunctions::EaseType type, float newStart, float newEnd, float newDuration, float newDelay)
{
    RestoreOriginalMaterialColours();
    Record(GetSceneObject(), mode == Mode::MeshRenderer);
    easeValue.easeType = type;
    start = newStart;
    end = newEnd;
    duration = newDuration;
    delay = newDelay;
    timer = 0;
    onCompleteFired = false;
    alpha = CalculateAlpha();
    ApplyAlpha();
    const auto* element = GetSceneObject().GetComponent<UIElement>();
    if (element && element->GetRoot())
        element->GetRoot()->ForceUpdate();
}

void UIFader::ClearFade()
{
    timer = duration = 1;
    delay = 0;
    start = 1;
    end = 0;
    onComplete = nullptr;
    onCompleteFired = true;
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
    if (delay > 0) {
        delay = std::max(delay - UIManager::GetDeltaTime(), 0.f);
    } else {
        timer = std::min(timer + UIManager::GetDeltaTime(), duration);
        if (timer >= duration && !std::exchange(onCompleteFired, true) && onComplete) {
            const Ref<UIFader> self = this;
            const auto action = onComplete; // It may set another one.
            action();
            if (!self)
                return;
        }
    }
    const float factor = CalculateAlpha();
    if (factor == alpha)
        return;
    alpha = factor;
    ApplyAlpha();
}

float UIFader::CalculateAlpha() const
{
    return easeValue.Calculate(timer, start, end - start, duration);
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
    if ((start < end && fadeIn) || (start > end && fadeOut)) {
        isApplied = true;
        Scale(alpha);
    }
}

void UIFader::Scale(float factor)
{
    for (auto& [border, borderAlpha, unused] : borders)
        if (border)
            border->SetVertexColour(WithAlpha(border->GetVertexColour(), borderAlpha.Scale(border->GetVertexColour().a, factor)));
    for (auto& [image, imageAlpha, unused] : images)
        if (image)
            image->SetVertexColour(WithAlpha(image->GetVertexColour(), imageAlpha.Scale(image->GetVertexColour().a, factor)));
    for (auto& [text, textAlpha, unused] : textBlocks) {
        if (!text)
            continue;
        const float shown = textAlpha.Scale(text->GetFontColour().a, factor);
        text->SetFontColour(WithAlpha(text->GetFontColour(), shown));
        text->SetFontSecondaryColour(WithAlpha(text->GetFontSecondaryColour(), shown));
    }
    for (auto& [renderer, materialAlpha, index] : materials) {
        Material* material = renderer && index < renderer->materials.size() ? renderer->GetOwnMaterial(index) : nullptr;
        if (const PropertyId* color = FindColor(material))
            material->SetColor(*color, WithAlpha(material->GetColor(*color), materialAlpha.Scale(material->GetColor(*color).a, factor)));
    }
}

#include "ui/framework/motion/UIFader.described.h"
