// XUIMissionWeaponMode_DetailsV3.h: the large card of a weapon, with its stars, how far the player has upgraded it, or why he should buy
// it.
#pragma once

#include "engine/Gradient.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIGradient;
struct WeaponCardDefinition;
enum class WeaponStatID : std::int32_t;
class XUISalesInfoStat;
class XUIWeaponHeader;

class XUIMissionWeaponMode_DetailsV3 final : public Widget
{
    REFLECTED_OBJECT(XUIMissionWeaponMode_DetailsV3)

public:
    void Populate(const WeaponCardDefinition& weapon);
    void SetSelected(bool selected) const;

    /// From 0, as it's delivered, to 1, fully upgraded. 0 for what can't be upgraded.
    static float WeaponStatNormalized(const WeaponCardDefinition& weapon, WeaponStatID statID);
    /// How far all stats together are upgraded, but for the thermal one: from 0 to 1.
    static float TotalWeaponStatNormalized(const WeaponCardDefinition& weapon);

    /// Of a card that is selected, or isn't.
    struct Look {
        REFLECTED(Look)

        Color name = Color::white;
        Gradient gradient1;
        Gradient gradient2;
    };
    Look lookDefault;
    Look lookSelected;

    Ref<XUIWeaponHeader> header;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockTitleOutline; ///< in place of the title, for weapons of an event
    std::vector<Ref<UIImage>> uiImageStars;
    Ref<UIElement> uiGridProgress;
    Ref<UIImage> uiImageProgress;
    Ref<UIElement> uiGridSpecialOfferInfo;
    Ref<UITextBlock> uiTextBlockSpecialOfferInfo;
    Ref<XUISalesInfoStat> statKillingSpree; ///< in the arena
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> doboEventElements;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> premiumElements;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> panelSelectedElements;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> panelUnselectedElements;
    MARKED(SafeUIAttribute) Ref<UIGradient> uiGradient1;
    MARKED(SafeUIAttribute) Ref<UIGradient> uiGradient2;
};
