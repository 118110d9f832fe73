/*
 * Turns a stat, a part type or a weapon type into a sprite on a button, with sparks coloured by
 * whether it's required or only suggested. Show translates its stat into a part type, and all ways
 * end in ShowSprite, which also makes the panel visible. A click hands the panel itself to the
 * handler.
 */
#include "frontend/armory/XUIPanelWeapon.h"

#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

constexpr Color colourSparksRequired = detail::Rgb(0xFF312C);
constexpr Color colourSparksSuggested = detail::Rgb(0x986232);

} // namespace

void XUIPanelWeapon::WhenBound()
{
    button->SetEventHandler(Bind(this, [](XUIPanelWeapon& self, UIControl&) {
        if (const auto onClick = self.onClickDel)
            onClick(self);
    }));
}

void XUIPanelWeapon::InstallEventHandlers()
{
    button->InstallEventHandlers();
}

void XUIPanelWeapon::RemoveEventHandlers()
{
    button->RemoveEventHandlers();
}

void XUIPanelWeapon::Show(const Need& need, bool isRequired)
{
    ShowPartType(GetStatIDAsPartType(need.weaponStat), isRequired);
}

void XUIPanelWeapon::ShowWeaponType(std::string_view type, bool isRequired) const
{
    ShowSprite(std::string(GetWeaponTypeSprite(type)), isRequired);
}

void XUIPanelWeapon::ShowPartType(std::string_view partType, bool isRequired) const
{
    ShowSprite(GetWeaponPartSprite(partType), isRequired);
}

void XUIPanelWeapon::ShowSprite(const std::string& sprite, bool isRequired) const
{
    // Only the background may be missing: the foreground is used again right after the loop,
    // without a check.
    for (UIImage* image : {uiImageFG.Get(), uiImageBG.Get()})
        if (image) {
            image->SetAtlas(UIAtlas::FindWithSprite(sprite));
            image->SetAtlasSprite(sprite);
        }
    uiImageFG->SetVertexColour(UIPalette::cW);
    uiImageSparks->SetVertexColour(isRequired ? colourSparksRequired : colourSparksSuggested);
    // Undoes an earlier Collapse or Hide.
    GetUI().SetVisibility(UIElement::VisibilityType::Visible);
}

#include "frontend/armory/XUIPanelWeapon.described.h"
