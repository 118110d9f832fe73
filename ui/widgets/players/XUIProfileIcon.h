// XUIProfileIcon.h: a player's picture, by its codex: see ProfileIconManager. Until it's there, a sign of waiting shows.
#pragma once

#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIProfileIcon final : public Widget
{
    REFLECTED_OBJECT(XUIProfileIcon)

public:
    void Show(std::int64_t codex);
    /// Shows none any more.
    void CleanUp();

    void SetVisibility(UIElement::VisibilityType visibility);
    void ShowBackground(bool show);
    void SetBackgroundColour(Color colour);
    /// So that it looks to the other side.
    void ShowMirrorImage(bool mirror);

    Ref<UIImage> uiImageIcon;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementWaitSpinner;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderBackground;

    void EachFrame() override;
    void WhenDestroyed() override;

protected:
    void WhenBound() override { ShowPicture(nullptr); }

private:
    void ShowPicture(Texture* picture);

    std::optional<std::int64_t> codex;
    std::int64_t askedSecond = -1;
    Ref<Texture> shown;
    Ref<Material> material;
};
