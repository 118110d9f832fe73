// XUIWeaponWallItem.h: a weapon on a wall of them. The wall fills its elements.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;
struct WeaponCardDefinition;

// Ties the elements of one item to the weapon they stand for. Setting the definition changes
// nothing on screen, so the elements have to be filled along with it.
class XUIWeaponWallItem final : public Widget
{
    REFLECTED_OBJECT(XUIWeaponWallItem)

public:
    /// Valid until the boot after the next. Null for none.
    const WeaponCardDefinition* GetWeaponDefinition() const { return weaponDefinition; }
    // Just the pointer is kept, without ownership, so it has to be set anew or cleared before the
    // definition goes away.
    void SetWeaponDefinition(const WeaponCardDefinition* definition) { weaponDefinition = definition; }

    Ref<UIImage> uiImageWeapon;
    // Elements with this mark may be missing from a layout, so check them for null before use.
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageWeaponShadow;
    Ref<UITextBlock> uiTextBlockWeaponName;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockRegion;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderRegion;
    Ref<XUIButtonHelper> xuiButtonFull;
    MARKED(SafeUIAttribute) Ref<UIElement> uiGridProgress;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageProgress;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageWeaponOutline0;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageWeaponOutline1;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageWeaponOutline2;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageWeaponOutline3;

private:
    const WeaponCardDefinition* weaponDefinition = nullptr;
};
