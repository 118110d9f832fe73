// XUICartelIcon.h: shows a cartel's emblem. Its template is sample/templates/cartels/Emblem.json.
//
//     cartelIcon->Show(cartel.icon);
#pragma once

#include "engine/graphics/Material.h"
#include "frontend/cartels/CartelEmblem.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

class EmblemLook;
class UIImage;

/// Until its pictures are there, it shows nothing. Equal emblems are drawn in one call.
class XUICartelIcon final : public Widget, public ICartelEmblem
{
    REFLECTED_OBJECT(XUICartelIcon)

public:
    void Show(std::int32_t iconCodex);
    /// Only the sign of that number, or the pattern, for who chooses one.
    void ShowPartial(std::int32_t index, bool isForeground);
    /// Shows none any more.
    void CleanUp();

    void SetVisibility(UIElement::VisibilityType visibility);
    void SetAlpha(float alpha);

    void ShowEmblem(std::optional<std::int64_t> iconCodex) override;
    void HideEmblem() override { SetVisibility(UIElement::VisibilityType::Collapsed); }

    Ref<UIImage> uiImageIcon;
    Ref<Material> materialIcon; ///< with the shape of the shield

    void EachFrame() override;

protected:
    void WhenBound() override { CleanUp(); }

private:
    void Show(std::shared_ptr<const EmblemLook> newLook);

    std::optional<std::int32_t> codex;      ///< nothing for none, and for a part of one
    std::shared_ptr<const EmblemLook> look; ///< null for none
    bool isShown = false;                   ///< its pictures have come
};
