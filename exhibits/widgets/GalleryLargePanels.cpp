/*
 * Fills large menu panels, VIP widgets and a weapon wall item with samples. The first B panel
 * shows the open state and the others the greyed one. A touch on any of them comes back to
 * ChangePicture, which swaps the picture of the first.
 */
#include "exhibits/widgets/GalleryLargePanels.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/XUIPanelVIPFreeGold.h"
#include "frontend/cards/XUIPanelVIPReward.h"
#include "frontend/cards/XUIVIPIcon.h"
#include "frontend/cards/XUIWeaponWallItem.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/panels/XUIPanelTypeB.h"
#include "ui/widgets/panels/XUIPanelTypeF.h"

Task<> GalleryPageLargePanels::PopulateAsync()
{
    for (std::size_t i = 0; i < panelsB.size(); ++i) {
        XUIPanelTypeB& panel = *panelsB[i];
        const bool isGreyed = i > 0;
        panel.PopulateHeader(isGreyed ? "Closed" : "Arena");
        panel.PopulateHeaderEnergy("commodityEnergy", isGreyed);
        panel.LoadDynamicImage(isGreyed ? "materials/Heights" : "materials/Harbour");
        panel.ColourImage(isGreyed);
        // The float divisor matters: 1 / 3 in integers would be 0 and leave the bar empty.
        panel.ShowProgress(isGreyed ? 1 / 3.f : 0.75f, isGreyed);
        panel.ShowFooter(isGreyed ? "Opens tomorrow" : "Three stars to go", isGreyed ? "" : "Win a match", isGreyed ? "" : "Star");
        panel.SetEventHandler(Bind<&GalleryPageLargePanels::ChangePicture>(this), std::int32_t(i));
        panel.InstallEventHandlers();
    }
    // Needs at least one B panel, as front() on an empty vector is undefined.
    panelsB.front()->ShowNotifyWidget(3, XUINotifyIcon::Badge::Red, true);

    panelF->SetTitle("Regions");
    // Hiding comes first, so that only images 0 and 2, shown next, remain.
    panelF->HideAllImages();
    panelF->ShowImageFromMaterial(0, "materials/Harbour");
    panelF->ShowImageFromMaterial(2, "materials/Heights");
    panelF->ShowNotifyWidget(1, XUINotifyIcon::Badge::Green, false);

    icon->SetVisibility(UIElement::VisibilityType::Visible);
    gold->Show(50, 7);
    rewards.at(0)->Show("No advertisements");
    rewards.at(1)->Show("More places for friends", {.left = 28});

    const CardLook look = CardLook::Of("weaponRifleHeavy");
    wallItem->SetWeaponDefinition(CardDefinitionManager::CardDefinition<WeaponCardDefinition>("weaponRifleHeavy"));
    wallItem->uiTextBlockWeaponName->SetText(look.name);
    wallItem->uiTextBlockRegion->SetText("Harbour");
    // The loader is a member, not a local, so it outlasts this coroutine along with the page. It
    // must be bound to the image before it loads.
    weaponPicture.Bind(wallItem->uiImageWeapon, true);
    weaponPicture.LoadFromPath(look.picture);
    co_return;
}

void GalleryPageLargePanels::ChangePicture(UIControl& /*button*/)
{
    // The flag starts as true because PopulateAsync gives the first panel the Harbour picture, so
    // the first touch shows Heights.
    isHarbour = !isHarbour;
    panelsB.front()->LoadDynamicImage(isHarbour ? "materials/Harbour" : "materials/Heights");
}

#include "exhibits/widgets/GalleryLargePanels.described.h"
