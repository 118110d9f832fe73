/*
 * Presents one weapon with its texts, price and a 3D model that a finger can turn. Populate clears
 * what was there, fills the texts and starts loading the model. OnLoaded then puts the model on
 * the stage and sets up the orbit that moves the camera. EachFrameLate keeps the stage in place
 * from Populate on, and drives the camera once the orbit exists. CleanUp ends both.
 */
#include "frontend/map/XUIPanelNewWeaponRequired.h"

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "engine/graphics/Camera.h"
#include "frontend/cards/XUISalesInfoSpecialty.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/pictures/CardMotionSway.h"
#include "world/weapons/WeaponLocators.h"

using enum UIElement::VisibilityType;

namespace
{

/// Only a single price is one that can be named here.
std::string GetPrice(const WeaponCardDefinition& weapon)
{
    const PurchaseItem* sale = MetaPurchaseManager::GetPurchaseItem(weapon.purchaseID);
    // No purchase item, no cost, or more than one cost all give an empty text.
    return sale && sale->costs.size() == 1 ? FormatCommodityAsText(sale->costs.front(), true) : "";
}

} // namespace

void XUIPanelNewWeaponRequired::Populate(std::string_view weaponID, Look newLook, Callback<void()> onClickView)
{
    // Comes before the lookup, so that an unknown id doesn't leave the model of the weapon before.
    CleanUp();
    const auto* definition = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID);
    uiElementContent->SetActive(definition != nullptr);
    if (!definition)
        return;
    look = newLook;
    const bool isPremium = definition->GetIsPremiumWeapon();
    const std::string& id = definition->friendlyID;
    goPremiumHighlight->SetActive(isPremium);
    uiBorderZone->SetAtlasSprite(isPremium ? "Block_Yellow" : "Block_Grey");
    uiTextBlockZone->SetFontColour(isPremium ? UIPalette::cBk : UIPalette::cW);
    uiTextBlockZone->SetText(GetResolvedWeaponRegionText(id));
    uiTextBlockTitle->SetText(GetResolvedWeaponNameText(id));
    uiTextBlockType->SetText(GetResolvedWeaponTypeTextWithPremium(id));
    // Each row belongs to the specialty at the same index. If the second one is empty, its row
    // collapses and the third still shows in its own. Weapons that aren't premium show none.
    for (std::size_t i = 0; i < benefits.size(); ++i) {
        const bool isThere = isPremium && i < definition->specialties.size() && !definition->specialties[i].empty();
        benefits[i]->GetSceneObject().RequireComponent<UIElement>().SetVisibility(isThere ? Visible : Collapsed);
        if (isThere)
            benefits[i]->PopulateSpecialty(definition->specialties[i], definition, false);
    }
    uiTextBlockPrice->SetText(GetPrice(*definition));
    buttonView->SetBorderSprite(isPremium ? "Button_Green" : "Button_Blue", true);
    buttonView->WhenClicked(std::move(onClickView));

    tfPositioner->SetEnabled(isPremium);
    // Set straight, so that a turn left from the weapon shown before doesn't carry over to this
    // one.
    tfPositioner->GetTransform().SetLocalRotation(Quaternion::identity);
    // OnLoaded uses place without a check, so it has to exist before Show can call back.
    place.emplace();
    weapon.Show(CardModel::Kind::Weapon, id, Bind<&XUIPanelNewWeaponRequired::OnLoaded>(this));
}

void XUIPanelNewWeaponRequired::CleanUp()
{
    weapon.Clear();
    orbit.reset();
    place.reset();
}

void XUIPanelNewWeaponRequired::OnLoaded(SceneObject* model, SceneObject* second)
{
    // Without a model there is no orbit, and the camera is left alone.
    if (!model)
        return;
    place->Hold(goStage->GetTransform()); // It may not be there yet.
    Transform& positioner = tfPositioner->GetTransform();
    PlaceWeapon(*model, second, positioner);
    for (SceneObject* each : {model, second})
        if (each)
            Helper::SetLayer(*each, Layers::ZubUI_Character, true);

    constexpr float closeness = 0.75f; // The panel is wider than the view that weapons are made for.

    ModelOrbit::View view{.pivot = positioner.GetPosition()};
    // The first locator named "Camera_body" gives the distance and direction of the view. Without
    // one, the defaults of View remain. Positions are read only now, after the stage and the
    // weapon were placed.
    for (const auto* locator : model->GetComponentsInChildren<WeaponViewLocator>(true))
        if (locator->GetName() == "Camera_body") {
            view.distance = Distance(view.pivot, locator->GetTransform().GetPosition());
            view.direction = locator->GetTransform().GetRotation();
            break;
        }
    // A greater distance makes the weapon smaller. From a distance of 4, a scale of 1 gives 3, and
    // a scale of 0.5 gives 6. The scale must not be 0.
    view.distance *= closeness / look.normalisedScale;
    orbit.emplace(*uiElementViewport);
    orbit->canEnlarge = false; // Two fingers are those of the weapon beside it, too.
    orbit->comeBack = 1;
    orbit->aside = look.aside;
    orbit->SetView(view, ModelOrbit::Pace::AtOnce);
}

void XUIPanelNewWeaponRequired::EachFrameLate()
{
    if (place)
        place->Hold(goStage->GetTransform());
    if (!orbit)
        return;
    // The update goes first, so that the camera is placed by this frame's view.
    orbit->Update();
    orbit->Place(*uiViewportCamera);
}

#include "frontend/map/XUIPanelNewWeaponRequired.described.h"
