// XUIWeaponHeader.h: what a weapon or a skin is called, what it is, and for a weapon its regions and how many copies the player has.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

struct BulletSkinCardDefinition;
struct WeaponCardDefinition;
struct WeaponSkinCardDefinition;

/// Names that change are typed, if their texts have typers.
class XUIWeaponHeader final : public Widget
{
    REFLECTED_OBJECT(XUIWeaponHeader)

public:
    void Show(const WeaponCardDefinition& weapon) const;
    void Show(const WeaponSkinCardDefinition& skin) const;
    void Show(const BulletSkinCardDefinition& skin) const;

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockType;
    Ref<UITextBlock> uiTextBlockZone;
    Ref<UIBorder> uiBorderZone;
    Ref<UIImage> uiImageZone; ///< in place of the regions
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderLevel;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockLevel;

private:
    struct Face {
        std::string title;
        std::string type;
        std::string zone = {};
        std::string sprite = {};
        std::string level = {};
        bool isPremium = false;
    };
    void Show(const Face& face) const;
};
