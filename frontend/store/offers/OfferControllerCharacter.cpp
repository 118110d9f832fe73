/*
 * Fills the layout of an offer that has a speaking figure and two alternative blocks, one for
 * weapons and one for other cards. ShowContent picks the block by the first reward, points the
 * inherited rewardUI and stackPanelRewards into it, writes its texts, then repeats the inherited
 * filling steps on these targets. It has to run after PopulateCommon, which sets both pointers
 * from the layout's bindings and would undo the choice.
 */
#include "frontend/store/offers/OfferControllerCharacter.h"

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/MissionWords.h"
#include "cards/WeaponStatValues.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "core/EnumHelper.h"
#include "core/Helper.h"
#include "core/StringHelper.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void OfferControllerCharacter::PopulateCommon()
{
    OfferControllerGeneric::PopulateCommon();
    ShowSpeech();
    // Both buttons can share one handler, since ShowContent leaves just the one that fits the
    // first reward visible.
    for (const char* button : {"CARDBUTTON", "WEAPONBUTTON"})
        if (auto* found = Find<XUIButtonHelper>(button))
            found->WhenClicked(Bind<&OfferControllerCharacter::ShowRewardCard>(this));
}

void OfferControllerCharacter::PopulatePanel()
{
    OfferControllerGeneric::PopulatePanel();
    ShowContent();
}

void OfferControllerCharacter::PopulateOffer()
{
    // The step of OfferControllerGeneric is passed over: it would only add a DisplayReward, and
    // ShowContent ends with that call once its targets are set.
    OfferController::PopulateOffer();
    ShowContent();
}

void OfferControllerCharacter::ShowContent()
{
    // The weapon block describes one fixed weapon, so it needs cycling method 0. With another
    // method this stays null and the card block shows, even if the first reward is a weapon.
    const std::string* first = GetData().meta.cyclingMethod == 0 ? GetReward(0) : nullptr;
    const auto* weapon = first ? CardDefinitionManager::CardDefinition<WeaponCardDefinition>(FriendlyIDData(*first).cardID) : nullptr;
    for (const auto& [binding, isShown] : {std::pair("WEAPONINFO", weapon != nullptr), std::pair("CARDINFO", weapon == nullptr)}) {
        auto* info = Find<UIElement>(binding);
        if (!info)
            continue;
        SceneObject& parts = info->GetSceneObject();
        info->SetVisibility(isShown ? Visible : Collapsed);
        parts.SetActive(isShown);
        // The hidden block must not be searched, or its viewport and stack panel could replace
        // those of the shown one.
        if (!isShown)
            continue;
        if (auto* reward = Helper::FindInChildren<XUIPanelReward3D>(&parts, "Viewport: Reward"))
            rewardUI = reward;
        if (auto* cards = Helper::FindInChildren<UIStackPanel>(&parts, "StackPanel: Rewards"))
            stackPanelRewards = cards;
        ShowText(Helper::FindInChildren<UITextBlock>(&parts, "TextBlock: Rewards"), GetData().FullscreenText(3));
        if (weapon) {
            ShowWeaponText(*weapon, parts);
            ShowWeaponStats(*weapon, parts);
        }
    }
    // Text 3 is left out because it went to "TextBlock: Rewards" above.
    if (!weapon)
        for (const int number : {1, 2, 4, 5})
            ShowTextInGrid(GetText(number), GetData().FullscreenText(number));
    for (const auto& [binding, isShown] : {std::pair("WEAPONBUTTON", weapon != nullptr), std::pair("CARDBUTTON", weapon == nullptr)})
        if (auto* button = Find<XUIButtonHelper>(binding))
            button->SetVisibility(isShown ? Visible : Collapsed);
    // PopulateCommon has run this before, perhaps on another panel. It empties the panel first, so
    // no card appears twice.
    PopulateStackPanelRewards();
    DisplayReward();
}

/// The first line is a heading.
void OfferControllerCharacter::ShowWeaponText(const WeaponCardDefinition& weapon, const SceneObject& info) const
{
    const std::string text = weapon.offer.empty() ? "" : UIPalette::Expand(TextManager::Msg("TX_WEAPON_Statistic_" + weapon.offer));
    // "Fast\nHits hard" gives end 4, heading "Fast" and the rest from 5. Without a line break end
    // is the size, so all is heading, and the clamp below keeps substr from throwing.
    const std::size_t end = std::min(text.find('\n'), text.size());
    ShowText(Helper::FindInChildren<UITextBlock>(&info, "TextBlock: Heading"), text.substr(0, end));
    ShowText(Helper::FindInChildren<UITextBlock>(&info, "TextBlock: Info"), text.substr(std::min(end + 1, text.size())));
}

void OfferControllerCharacter::ShowWeaponStats(const WeaponCardDefinition& weapon, const SceneObject& info)
{
    using enum WeaponStatID;

    const std::string own = GetEquippedLocalWeaponByType(MissionWords::rifleMissionType, weapon.weaponType);
    // Each stat adds a line break before its text, so names and values begin with an empty line.
    // The own column has its title there, which keeps the rows level.
    std::string names, values, ownValues = TextManager::Msg("TX_OFFER_Weapon_Yours");
    for (const WeaponStatID stat : {Damage, Stability, Range, Zoom, Mag}) {
        names += "\n" + TextManager::Msg(fmt::format("TX_WeaponStat_{}", EnumHelper::EnumName(stat)));
        values +=
            "\n" + FormatStatValue(stat, GetBuffedStat(weapon.friendlyID, stat, GetMinWeaponStat(weapon.friendlyID, stat)), true, false);
        ownValues += "\n" + FormatStatValue(stat, GetBuffedStat(own, stat, GetWeaponStat(own, stat)), true, false);
    }
    ShowText(Helper::FindInChildren<UITextBlock>(&info, "TextBlock: Stat Names"), names);
    ShowText(Helper::FindInChildren<UITextBlock>(&info, "TextBlock: Stat Values"), values);
    // Without an equipped weapon of this type the column is emptied, title included.
    ShowText(Helper::FindInChildren<UITextBlock>(&info, "TextBlock: Own Values"), own.empty() ? "" : ownValues);
}

void OfferControllerCharacter::ShowRewardCard()
{
    if (const std::string* reward = GetReward(GetRewardIndex()))
        ShowCard(*reward);
}

#include "frontend/store/offers/OfferControllerCharacter.described.h"
