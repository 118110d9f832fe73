// XUIPanelWeapon.h: a button with the sign of a type of weapons or of a part, and sparks that tell how much it's needed.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;
enum class WeaponStatID : std::int32_t;

class XUIPanelWeapon final : public Widget, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUIPanelWeapon)

public:
    /// What it stands for. The region and the value are only kept for who asks.
    struct Need {
        std::string weaponType;
        WeaponStatID weaponStat;
        float weaponStatValue = 0;
        int weaponRegion = -1;
    };
    /// With the part that changes the stat.
    void Show(const Need& newNeed, bool isRequired);
    /// Such as "rifle".
    void ShowWeaponType(std::string_view type, bool isRequired) const;
    /// Such as "barrel".
    void ShowPartType(std::string_view partType, bool isRequired) const;
    void Collapse() const { GetUI().SetVisibility(UIElement::VisibilityType::Collapsed); }
    void Hide() const { GetUI().SetVisibility(UIElement::VisibilityType::Hidden); }

    void SetEventHandler(Callback<void(XUIPanelWeapon& panel)> onClick) { onClickDel = std::move(onClick); }
    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;

    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }

    Ref<XUIButtonHelper> button;
    Ref<UIImage> uiImageFG;
    Ref<UIImage> uiImageSparks;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageBG;

protected:
    void WhenBound() override;

private:
    void ShowSprite(const std::string& sprite, bool isRequired) const;

    Callback<void(XUIPanelWeapon& panel)> onClickDel;
};
