/*
 * Turns an icon codex, or a single sign or pattern, into a material that a shader composes from
 * shield, pattern and sign. The widget resolves the codex to colours and pictures and asks
 * EmblemLook for a look with these parts. It holds that look by a shared pointer, while the list
 * of looks holds weak ones, so a look lives as long as somebody uses it. While tables or pictures
 * are awaited, the image stays hidden and EachFrame tries again; then the widget disables itself.
 */
#include "frontend/cartels/XUICartelIcon.h"

#include "content/AssetRef.h"
#include "engine/World.h"
#include "engine/graphics/Texture.h"
#include "ui/render/UIImage.h"
#include "ui/shell/Colours.h"
#include "ui/widgets/pictures/CardMaterialManager.h"

namespace
{

/// The shield's red is 1 within the frame and 0 on it. The pattern fills all within, the sign stands in its middle.
constexpr std::string_view emblemFragment = R"(
in vec2 uv;
in vec4 color;

vec4 Over(vec4 below, vec4 above, float cover)
{
    float part = above.a * cover;
    float alpha = part + below.a * (1.0 - part);
    return vec4((above.rgb * part + below.rgb * below.a * (1.0 - part)) / max(alpha, 0.001), alpha);
}

float Cover(sampler2D picture, vec2 at)
{
    vec2 distance = abs(at - 0.5);
    return max(distance.x, distance.y) < 0.5 ? texture(picture, at).a : 0.0;
}

void main()
{
    vec4 shield = texture(_MainTex, uv);
    float inside = shield.r * shield.a;
    Result = vec4(_BaseColor.rgb, _BaseColor.a * inside);
    Result = Over(Result, _PatternColor, Cover(_PatternTex, uv) * inside);
    Result = Over(Result, _IconColor, Cover(_IconTex, (uv - vec2(0.5, 0.54)) / 0.62 + 0.5) * inside);
    Result = Over(Result, _FrameColor, shield.a * (1.0 - shield.r));
    Result *= color * 2.0; // Elements write their colours at half strength.
}
)";

using Kind = ShaderProperty::Kind;
// Over() divides by the resulting alpha, so the colour isn't multiplied by it yet, and the blend
// here has to be by source alpha. The sign takes 0.62 of the shield's width: at uv.x 0.19 it's
// sampled at (0.19 - 0.5) / 0.62 + 0.5 = 0, at 0.81 it's sampled at 1, and beyond that Cover()
// gives 0.
const ShaderRegistration emblemShader({.name = "Zub/GUI/CartelEmblem",
                                       .properties = {{"_MainTex", Kind::Texture},
                                                      {"_IconTex", Kind::Texture},
                                                      {"_PatternTex", Kind::Texture},
                                                      {"_IconColor", Kind::Color},
                                                      {"_FrameColor", Kind::Color},
                                                      {"_BaseColor", Kind::Color},
                                                      {"_PatternColor", Kind::Color}},
                                       .keywords = {"VERTEX_COLOUR_ON"},
                                       .queue = 3000,
                                       .passes = {{.fragmentSource = emblemFragment,
                                                   .source = BlendFactor::SourceAlpha,
                                                   .destination = BlendFactor::OneMinusSourceAlpha,
                                                   .writesDepth = false,
                                                   .showsBackFaces = true}}});

bool HasTables()
{
    return !CartelEmblem::GetColours().empty() && CartelEmblem::GetPatternCount() > 0 && CartelEmblem::GetSignCount() > 0;
}

// What makes two looks equal. It holds resolved colours, not their indices, so different requests
// share a material when they would be drawn alike.
struct EmblemParts {
    Color sign, frame, base, pattern;
    std::int32_t signPicture = 0, patternPicture = 0;

    bool operator==(const EmblemParts&) const = default;
};

} // namespace

/// An emblem as it's drawn. All widgets that show it have the same one.
class EmblemLook
{
public:
    // The material is a copy, so the colours set here don't reach the original, from which other
    // looks start. Both pictures are asked for at once.
    EmblemLook(const EmblemParts& parts, const Material& original)
        : parts(parts), original(&original), material(&World::CreateAsset<Material>(original)), pattern(Load(parts.patternPicture)),
          sign(Load(parts.signPicture))
    {
        material->SetColor("_IconColor", parts.sign);
        material->SetColor("_FrameColor", parts.frame);
        material->SetColor("_BaseColor", parts.base);
        material->SetColor("_PatternColor", parts.pattern);
    }
    ~EmblemLook()
    {
        if (material)
            World::Destroy(material);
    }
    // A copy would destroy the same material a second time.
    EmblemLook(const EmblemLook&) = delete;

    static std::shared_ptr<const EmblemLook> Get(const EmblemParts& parts, const Material& original)
    {
        // Without this the list would grow with each new look, and lock() below could give null.
        std::erase_if(*all, [](const std::weak_ptr<const EmblemLook>& each) { return each.expired(); });
        // The original is compared by address. A look whose material is gone is passed over, and a
        // new one is made.
        for (const std::weak_ptr<const EmblemLook>& each : *all)
            if (const auto look = each.lock(); look->parts == parts && look->original == &original && look->material)
                return look;
        const auto look = std::make_shared<const EmblemLook>(parts, original);
        all->push_back(look);
        return look;
    }

    /// Null until its pictures have come.
    Material* GetMaterial() const
    {
        if (!material || !pattern || !sign)
            return nullptr;
        auto* patternPicture = pattern->GetAsset<Texture>();
        auto* signPicture = sign->GetAsset<Texture>();
        if (!patternPicture || !signPicture)
            return nullptr;
        material->SetTexture("_PatternTex", patternPicture);
        material->SetTexture("_IconTex", signPicture);
        return material;
    }

private:
    static std::shared_ptr<AssetRef> Load(std::int32_t picture)
    {
        return CardMaterialManager::Instance()->LoadAsset(CartelEmblem::GetPicturePath(picture), CardMaterialManager::CardGFXType::Small);
    }

    const EmblemParts parts;
    const Ref<const Material> original;
    const Ref<Material> material;
    const std::shared_ptr<AssetRef> pattern, sign;

    static inline Global<std::vector<std::weak_ptr<const EmblemLook>>> all;
};

void XUICartelIcon::Show(std::int32_t iconCodex)
{
    // Kept before the tables are looked at: EachFrame needs it to try again, and it's what keeps
    // the widget enabled while there is no look.
    codex = iconCodex;
    if (!HasTables()) {
        Show(nullptr); // It's shown as soon as they have come.
        return;
    }
    const std::vector<Color>& colours = CartelEmblem::GetColours();
    const CartelEmblem emblem(iconCodex);
    const auto get = [&](std::int32_t index) { return colours[static_cast<std::size_t>(index)]; };
    constexpr float darker = 0.9f; // So that the pattern can be seen on its own colour.
    const Color base = get(emblem.baseColour);
    // The indices are compared, not the colours: with 3 for both, the base is scaled by 0.9 and
    // the pattern keeps its colour.
    Show(EmblemLook::Get({.sign = get(emblem.signColour),
                          .frame = get(emblem.frameColour),
                          .base = emblem.baseColour == emblem.patternColour ? ScaleValue(base, darker) : base,
                          .pattern = get(emblem.patternColour),
                          .signPicture = emblem.sign,
                          .patternPicture = emblem.pattern},
                         *materialIcon));
}

void XUICartelIcon::ShowPartial(std::int32_t index, bool isForeground)
{
    constexpr Color light = detail::Rgb(0xC0C0C0), none{1, 1, 1, 0};
    codex.reset();
    // The layers that aren't wanted are see-through. They still need a picture, as GetMaterial()
    // waits for both, so they get the same number and no second path is asked for.
    Show(EmblemLook::Get({.sign = isForeground ? Color::white : none,
                          .frame = isForeground ? none : Color::white,
                          .base = isForeground ? none : light,
                          .pattern = isForeground ? none : Color::white,
                          .signPicture = index,
                          .patternPicture = index},
                         *materialIcon));
}

void XUICartelIcon::CleanUp()
{
    // Otherwise Show() would leave the widget enabled, and EachFrame would bring the emblem back.
    codex.reset();
    Show(nullptr);
}

void XUICartelIcon::Show(std::shared_ptr<const EmblemLook> newLook)
{
    // A look that is already shown or awaited is left alone. Null goes on, so that CleanUp() hides
    // the image even if there was no look before.
    if (newLook && newLook == look)
        return;
    look = std::move(newLook);
    isShown = false;
    uiImageIcon->SetVisibility(UIElement::VisibilityType::Hidden);
    // Tried at once, so that pictures that are already loaded show without waiting for a frame. It
    // may come back here through Show(*codex), so whether to stay enabled is decided last.
    EachFrame();
    SetEnabled(!isShown && (look || codex)); // Many stand in lists, and only few wait for something.
}

void XUICartelIcon::EachFrame()
{
    if (isShown)
        return;
    if (!look && codex && HasTables()) {
        Show(*codex);
        return;
    }
    Material* material = look ? look->GetMaterial() : nullptr;
    if (!material)
        return;
    isShown = true;
    uiImageIcon->SetType(UIImage::ImageType::Material);
    uiImageIcon->SetImageMaterial(material);
    uiImageIcon->SetVisibility(UIElement::VisibilityType::Visible);
    SetEnabled(false);
}

void XUICartelIcon::SetVisibility(UIElement::VisibilityType visibility)
{
    // This is for the whole widget, as uiImageIcon's own visibility depends on whether the
    // pictures have come.
    SafeUI::SetVisibility(GetSceneObject().GetComponent<UIElement>(), visibility);
}

void XUICartelIcon::SetAlpha(float alpha)
{
    // The material is shared with equal emblems, so fading goes by the vertex colour, by which the
    // shader multiplies its result.
    uiImageIcon->SetVertexColour(::SetAlpha(uiImageIcon->GetVertexColour(), alpha));
}

void XUICartelIcon::ShowEmblem(std::optional<std::int64_t> iconCodex)
{
    SetVisibility(UIElement::VisibilityType::Visible);
    Show(static_cast<std::int32_t>(iconCodex.value_or(CartelEmblem::emptyIconCodex)));
}

#include "frontend/cartels/XUICartelIcon.described.h"
