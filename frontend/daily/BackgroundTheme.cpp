/*
 * Shifts the colours of a scene background together, so that they keep their distances from one
 * another. The constructor walks the background once, inactive children included, and stores for
 * each tint its present colour and a callback that sets it. Apply goes through that list and hands
 * each callback a colour worked out by Adjust. What joins the background afterwards isn't in the
 * list and keeps its colour.
 */
#include "frontend/daily/BackgroundTheme.h"

#include <cmath>

#include "core/ColourHSV.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "ui/render/UIGradient.h"
#include "ui/render/UIImage.h"

BackgroundTheme::BackgroundTheme(const SceneObject& background, Color colour) : madeFor(colour)
{
    const auto add = [this](Color original, Callback<void(Color)> set) { parts.push_back({original, std::move(set)}); };
    for (MeshRenderer* renderer : background.GetComponentsInChildren<MeshRenderer>(true)) {
        if (renderer->GetSceneObject().GetComponent<UIElement>() || !renderer->GetMaterial())
            continue; // Elements share their materials with the whole interface.
        Material* material = renderer->GetOwnMaterial();
        for (const PropertyId tint : {PropertyId("_TintColor"), PropertyId("_TintColor2")})
            if (material->HasProperty(tint))
                add(material->GetColor(tint), Bind(material, [tint](Material& self, Color value) { self.SetColor(tint, value); }));
    }
    for (ParticleSystem* particles : background.GetComponentsInChildren<ParticleSystem>(true)) {
        const MinMaxGradient& colours = particles->main.startColor;
        add(colours.colorMax, Bind(particles, [](ParticleSystem& self, Color value) { self.main.startColor.colorMax = value; }));
        add(colours.colorMin, Bind(particles, [](ParticleSystem& self, Color value) { self.main.startColor.colorMin = value; }));
    }
    for (UIImage* image : background.GetComponentsInChildren<UIImage>(true))
        add(image->GetTintColour(), Bind<&UIImage::SetTintColour>(image));
    for (UIGradient* gradient : background.GetComponentsInChildren<UIGradient>(true))
        add(gradient->GetTintColour(), Bind<&UIGradient::SetTintColour>(gradient));
}

void BackgroundTheme::Apply(Color colour) const
{
    // Each step starts from the stored original and not from the colour now shown, so repeated
    // calls don't add up.
    for (const Part& part : parts)
        part.set(Adjust(part.original, madeFor, colour));
}

Color BackgroundTheme::Adjust(Color colour, Color from, Color to)
{
    const ColourHSV first = ColourHSV::FromColour(from), second = ColourHSV::FromColour(to);
    ColourHSV result = ColourHSV::FromColour(colour);
    // A negative hue marks a grey. The 360 is added because fmod keeps the sign of its first
    // argument: hue 10 moved from 200 to 20 gives -170, which would pass for a grey, but with it
    // 190.
    if (result.h >= 0 && first.h >= 0 && second.h >= 0) // Greys have none.
        result.h = std::fmod(result.h + second.h - first.h + 360, 360.f);
    result.s = std::clamp(result.s + second.s - first.s, 0.f, 1.f);
    result.v = std::clamp(result.v + second.v - first.v, 0.f, 1.f);
    return result.ToColour();
}
