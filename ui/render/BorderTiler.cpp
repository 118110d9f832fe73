/*
 * Sets how often a border's pattern repeats, from the border's size, when it is enabled and
 * whenever that size differs late in a frame.
 */
#include "ui/render/BorderTiler.h"

#include "engine/SceneObject.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIBorder.h"

void BorderTiler::SetMaterial()
{
    if (!border)
        return;
    constexpr float patternSize = 25; // layout units
    // One repetition takes 25 layout units: at a definition scalar of 2, a render width of 200
    // gives 200 / 50 = 4 repetitions.
    const Size size = border->GetRenderSize() * (1 / (patternSize * UIManager::GetDefinitionScalar()));
    border->SetMaterialValue("_PatternScaleU", size.width);
    border->SetMaterialValue("_PatternScaleV", size.height);
}

void BorderTiler::UpdateMaterial()
{
    if (!border)
        return;
    const auto [width, height] = border->GetRenderSize();
    if (width == prevWidth && height == prevHeight)
        return;
    prevWidth = width;
    prevHeight = height;
    SetMaterial();
}

void BorderTiler::WhenEnabled()
{
    // Looked up anew each time it is enabled; without a border the other methods do nothing.
    border = GetSceneObject().GetComponent<UIBorder>();
    SetMaterial();
}

#include "ui/render/BorderTiler.described.h"
