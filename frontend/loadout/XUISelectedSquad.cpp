/*
 * Fills in what a squad member's card needs beyond the shared details: the figure with its weapon
 * and skins, the description, and a line for the squad's points. ChooseStats keeps the points out
 * of the sliders and FillMore tells them instead, so both must name the same stat.
 */
#include "frontend/loadout/XUISelectedSquad.h"

#include "cards/CardProgress.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/loadouts/EquippedSkins.h"
#include "frontend/loadout/FigureStage.h"
#include "player/ProfileManager.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "world/characters/ManagedCharacters.h"
#include "world/weapons/models/WeaponFactory.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr const char* squadPoints = "commodityGearPts";

} // namespace

void XUISelectedSquad::ShowFace(const EquippableBaseCardDefinition& base)
{
    // The cast isn't checked, so only squad cards may be given to this class.
    const auto& member = static_cast<const SquadCardDefinition&>(base);
    // One ID both encodes the asset key and goes along as weaponKey, so the figure gets the two as
    // a pair.
    const std::string& player = ProfileManager::Instance()->GetUID().Text();
    figure->Show({.skinParts = member.ResolvedSkinPartsList(false),
                  .weaponAsset = WeaponFactory::EncodeAssetKey(member.weapon, player),
                  .weaponID = member.weapon,
                  .weaponKey = player,
                  .weaponSkinID = GetEquippedWeaponSkinForWeapon(member.weapon)});
}

std::string XUISelectedSquad::Describe(const EquippableBaseCardDefinition& step, int /*slot*/) const
{
    return static_cast<const SquadCardDefinition&>(step).GetDescription();
}

void XUISelectedSquad::HideFace()
{
    figure->Hide();
}

void XUISelectedSquad::ChooseStats(XUIPanelGearPerkStatSlider::Setup& setup) const
{
    setup.hideStat = squadPoints;
    setup.slotNumber = -1; // Boosts are for perks.
}

void XUISelectedSquad::FillMore(const CardProgress& state)
{
    std::string line;
    // A difference of 0 is skipped, so a step that adds no points leaves the line empty and its
    // text block collapsed. If several items match, the last one stands.
    for (const UpgradeStatItem& item :
         GatherUpgradeStats(GetCard(), {.type = UpgradeStatsType::DetailsOnly, .showUnlockStats = state.GetIsLocked()}))
        if (item.commodityType == squadPoints && item.deltaValue != 0)
            line = TextManager::Msg("TX_LOADOUT_UpgradeGives", {{"<ICON>", fmt::format("<?{}>", item.spriteName)},
                                                                {"<VALUE>", FormatValue(item.deltaValue, item.displayType)}});
    uiTextBlockStatsAdditional->SetText(line);
    uiTextBlockStatsAdditional->SetVisibility(line.empty() ? Collapsed : Visible);
}

#include "frontend/loadout/XUISelectedSquad.described.h"
