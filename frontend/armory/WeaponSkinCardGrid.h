// WeaponSkinCardGrid.h: the cards of all skins for weapons: none, those for sale, those that the player has, and those that are sold out.
// Beside them stand special bullets, after the usual ones.
//
//     cardGrid->GetCards().SetClickCardHandler(Bind<&SkinPanel::OnClick>(this)); // Once.
//     cardGrid->Refresh(skinIDs, bulletIDs);                                    // Whenever they have changed.
#pragma once

#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/cards/XUIGroupedCardList.h"

/// The player chooses in which order they stand, and finds them so the next time.
class WeaponSkinCardGrid final : public Widget
{
    REFLECTED_OBJECT(WeaponSkinCardGrid)

public:
    using SortCriteria = XUIGroupedCardListBase::SortCriteria;

    static constexpr const char *groupNameSpecial = "Special", *groupNameAvailable = "Available", *groupNameOwned = "Owned",
                                *groupNameSoldOut = "SoldOut", *groupNameBullets = "Bullets";
    static constexpr std::string_view preferenceKey = "UI_WeaponSkin_CardGroupSortCriteria";

    /// By their friendly ids, in place of what was there.
    void Refresh(const std::vector<std::string>& skins, const std::vector<std::string>& bullets, bool resetScroll = true);
    /// For handlers, and for what happens to a single card.
    XUIGroupedCardList& GetCards() { return cards; }
    /// Nothing is loaded any more.
    void Release() { cards.Release(); }

    SortCriteria GetActiveSortCriteria() const;
    /// The next criterion.
    void OnClickSort();

    Ref<UIScrollViewer> uiScrollViewerAvailableWeaponSkins;
    Ref<UIStackPanel> uiStackPanelCards;

    void EachFrame() override { cards.Update(); }

protected:
    void WhenBound() override;

private:
    XUIGroupedCardList cards;
};
