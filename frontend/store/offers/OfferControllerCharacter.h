// OfferControllerCharacter.h: an offer with a figure that speaks. Its layout also binds
//
//     | TEXTINFO, TEXTNAME, TEXTRANK | what he says, and who he is                                         |
//     | CARDINFO, WEAPONINFO         | one of them shows, by what is offered first. Each has its own       |
//     |                              | "Viewport: Reward", "StackPanel: Rewards" and "TextBlock: Rewards", |
//     |                              | that of weapons also "TextBlock: Stat Names", "Stat Values" and     |
//     |                              | "Own Values", those of the weapon that he takes on missions         |
//     | CARDBUTTON, WEAPONBUTTON     | XUIButtonHelpers that show the reward in full size                  |
//
// and has a SpawnViewer on a stage of its own.
#pragma once

#include "frontend/store/offers/OfferControllerGeneric.h"

class OfferControllerCharacter : public OfferControllerGeneric
{
    REFLECTED_OBJECT(OfferControllerCharacter)

protected:
    void PopulateCommon() override;
    void PopulatePanel() override;
    void PopulateOffer() override;

private:
    void ShowContent();
    void ShowWeaponText(const WeaponCardDefinition& weapon, const SceneObject& info) const;
    /// A line for each, as the weapon is delivered.
    static void ShowWeaponStats(const WeaponCardDefinition& weapon, const SceneObject& info);
    void ShowRewardCard();
};
