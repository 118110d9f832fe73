/*
 * Shows what the places up to a given rank bring. Populate collapses each kind of content, keeps
 * the first reward in firstReward and lets ShowReward reveal the one part that suits it. A click
 * leads to Explain, which reads the same firstReward. The highlight is apart from this:
 * ShowHighlighted recolours five groups of elements and remembers its state, and Populate doesn't
 * touch either.
 */
#include "frontend/boards/XUIPanelLeaderboardRewardItem.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardLayoutPackSetup.h"
#include "cards/GachaManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "flow/menus/MenuController.h"
#include "frontend/armory/XUIPanelWeaponInfo.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/FurtherRewards.h"
#include "frontend/cards/XUIMiniCard.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using VisibilityType = UIElement::VisibilityType;

} // namespace

XUIPanelLeaderboardRewardItem* XUIPanelLeaderboardRewardItem::Create(UIPanel& uiParent)
{
    const UIPrefabContainer* prefabs = MenuController::uiPrefabs();
    // Leaves before a row is made, so on null the panel is unchanged. Otherwise the row is
    // returned without content, and Populate has to follow.
    if (!prefabs || !prefabs->prefabPanelLeaderboardRewardItem)
        return nullptr;
    auto& row = Make<XUIPanelLeaderboardRewardItem>(*prefabs->prefabPanelLeaderboardRewardItem, uiParent.GetTransform());
    uiParent.AddChild(row.GetSceneObject().GetComponent<UIElement>());
    return &row;
}

void XUIPanelLeaderboardRewardItem::WhenBound()
{
    buttonPanel->WhenClicked(Bind<&XUIPanelLeaderboardRewardItem::Explain>(this));
}

void XUIPanelLeaderboardRewardItem::Populate(std::int64_t lastPlace, const std::vector<std::string>& rewards)
{
    // A row that is filled again with no rewards must not explain the old one when it's touched.
    firstReward.reset();
    // ShowReward makes one part visible and hides none, so these three and the weapon info are
    // collapsed first. Otherwise a reused row could show two rewards at once.
    for (UIElement* part : {uiElementCard.Get(), uiElementCommodity.Get(), uiElementGacha.Get()})
        SafeUI::SetVisibility(part, VisibilityType::Collapsed);
    weaponInfoUI->SetVisibility(VisibilityType::Collapsed);
    uiTextBlockPositionL1->SetText(TextManager::Msg("TX_LEADERBOARD_RewardItem_Top"));
    uiTextBlockPositionL2->SetText(FormatNumber(lastPlace));
    // Gets the whole list, the first reward included. It runs before the return below, so the text
    // is updated for an empty list too.
    SafeUI::ShowText(uiTextBlockFurtherRewards, DescribeFurtherRewards(rewards));
    // The place still shows. Taking front() of an empty vector would be undefined.
    if (rewards.empty())
        return;
    firstReward.emplace(rewards.front());
    ShowReward();
}

void XUIPanelLeaderboardRewardItem::ShowReward()
{
    // Needs firstReward to be set, which Populate sees to. The kinds are tried in turn: an amount
    // of a commodity, a weapon, a pack, and whatever is left is shown as a small card. So
    // commodityCash:100 ends here, with its amount as the text.
    if (const auto amount = firstReward->GetCommodityValue()) {
        SafeUI::SetSprite(uiImageCommodity, GetCommodityAtlasSprite(amount->commodity));
        uiImageCommodity->SetVertexColour(GetCommodityImageColour(amount->commodity, false, false));
        uiTextBlockCommodity->SetText(FormatNumber(amount->value));
        uiElementCommodity->SetVisibility(VisibilityType::Visible);
    } else if (const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(firstReward->cardID)) {
        weaponInfoUI->Populate(*weapon);
        weaponInfoUI->SetVisibility(VisibilityType::Visible);
    } else if (const GachaManager::GachaItem* pack = GachaManager::Get(firstReward->cardID)) {
        SafeUI::SetSprite(uiImageGacha, std::string(CardLayoutPackSetup::GetSpriteForPackType(pack->cardPack)));
        uiElementGacha->SetVisibility(VisibilityType::Visible);
    } else {
        miniCard->Populate(*firstReward);
        miniCard->HideFooter();
        // The count goes into uiTextBlockCard below, so the card doesn't show its own.
        miniCard->HideCount();
        miniCard->HideIconRank();
        // A negative count means that there is no plain number, and the text from the reward is
        // used as it is. A count of 5 reads X5.
        uiTextBlockCard->SetText(firstReward->cardCount < 0 ? firstReward->cardCountAsString
                                                            : fmt::format("X{}", FormatNumber(firstReward->cardCount)));
        uiElementCard->SetVisibility(VisibilityType::Visible);
    }
}

void XUIPanelLeaderboardRewardItem::ShowHighlighted(bool highlight)
{
    isHighlighted = highlight;
    uiImageState->SetVisibility(highlight ? VisibilityType::Visible : VisibilityType::Hidden);
    // Picks one of the two colours for a whole group, so a call with false fully undoes one with
    // true.
    const auto colour = [highlight](const std::vector<Ref<UIElement>>& elements, Color usual, Color highlighted) {
        for (UIElement* element : elements)
            SafeUI::SetColourGeneric(element, highlight ? highlighted : usual);
    };
    // The float in 254.f matters, as 254 / 255 in integers is 0. Only backgrounds and borders get
    // this alpha; contents and glow keep that of their own colours.
    constexpr float alpha = 254.f / 255;
    colour(colouredElementsBackground, SetAlpha(colourBackgroundDefault, alpha), SetAlpha(colourBackgroundHighlight, alpha));
    colour(colouredElementsBorders, SetAlpha(colourBorderDefault, alpha), SetAlpha(colourBorderHighlight, alpha));
    colour(colouredElementsContents, colourContentsDefault, colourContentsHighlight);
    colour(colouredElementsContentsDark, colourContentsDarkDefault, colourContentsDarkHighlight);
    colour(colouredElementsGlow, colourGlowDefault, colourGlowHighlight);
}

void XUIPanelLeaderboardRewardItem::ShowAnimated()
{
    if (timelineAnimate)
        timelineAnimate->PlayRange("Play", false);
}

void XUIPanelLeaderboardRewardItem::Explain()
{
    // Before Populate, or after one without rewards, there is nothing to explain and the click
    // does nothing. The button's element is passed as the place where the reward is seen.
    if (firstReward)
        ExplainReward(firstReward->originalFID, *buttonPanel->GetUI());
}

#include "frontend/boards/XUIPanelLeaderboardRewardItem.described.h"
