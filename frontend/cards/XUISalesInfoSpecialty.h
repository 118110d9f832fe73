// XUISalesInfoSpecialty.h: a row that tells what a weapon is especially good at, such as fighting robots.
#pragma once

#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/Widget.h"

class UIImage;
class UITextBlock;
struct WeaponCardDefinition;

class XUISalesInfoSpecialty final : public Widget
{
    REFLECTED_OBJECT(XUISalesInfoSpecialty)

public:
    struct Values {
        std::string text;
        std::string textBig; ///< such as a factor. Empty, like the next, for none
        std::string sprite;
    };
    /// Of a name such as "RobotDamage". Its text may have the tags "<M:x2>", which is the large text, and "<I:R>", the icon: that of aliens
    /// (A), Dobo (M), the pole (P), robots (R) or zombies (Z). Without the first, the large text is by how much the weapon raises it.
    static Values ExtractValues(std::string_view name, const WeaponCardDefinition* weapon = nullptr);

    /// On the background the text has a colour of its own.
    void PopulateSpecialty(std::string_view name, const WeaponCardDefinition* weapon, bool showBackground,
                           Color textColourDefault = Color::white, Color textColourOnBackground = Color::black) const;

    Ref<UITextBlock> uiTextBlockSpecialty;
    Ref<UITextBlock> uiTextBlockSpecialtyBig;
    Ref<UIImage> uiImageSpecialtyIcon;
    std::vector<Ref<UIElement>> uiBackgroundElements;
};
