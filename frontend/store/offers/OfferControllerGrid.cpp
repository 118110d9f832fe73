/*
 * Shows an offer with several rewards: up to three stand in large frames, and those left over
 * become small cards in a grid. PopulateCommon fills both from one running count of frames, so
 * that no reward is shown twice. The small cards get their size later, from EachFrame, once the
 * grid's parent has been measured. A click on a frame leads to Explain, which works from the
 * reward's id alone.
 */
#include "frontend/store/offers/OfferControllerGrid.h"

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/GachaManager.h"
#include "core/Helper.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/rewards/ModalDialog_GachaPrizes.h"
#include "player/ProfileManager.h"
#include "ui/framework/panels/UIUniformGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

void OfferControllerGrid::PopulateCommon()
{
    OfferControllerGeneric::PopulateCommon();
    ShowSpeech();
    // Only frames that the layout has are counted: with MAINITEM and SUBITEM2 alone, these take
    // rewards 0 and 1, and the small cards begin at 2. The count stays within the three image
    // loaders because there are three names here.
    for (const char* item : {"MAINITEM", "SUBITEM1", "SUBITEM2"})
        if (Find<UIElement>(item))
            ShowItem(frames++, item);
    gridMiniCards = Find<UIUniformGrid>("MINICARDS");
    if (!gridMiniCards)
        return;
    for (std::size_t i = frames; const std::string* reward = GetReward(i); ++i)
        FillMiniCard(XUIMiniCard::Create(gridMiniCards->GetTransform()), *reward);
    fixMiniCards = true;
}

void OfferControllerGrid::ShowItem(std::size_t index, const std::string& binding)
{
    auto& frame = *Find<UIElement>(binding);
    const std::string* reward = GetReward(index);
    frame.SetVisibility(reward ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
    if (!reward)
        return;
    // Only commodities get their kind's text behind the name, after a space; other kinds show the
    // bare name.
    const CardLook look = CardLook::Of(FriendlyIDData(*reward));
    const std::string amount = look.kind == CardLook::Kind::Commodity ? " " + look.kindText : "";
    ShowText(Helper::FindInChildren<UITextBlock>(&frame.GetSceneObject(), "TextBlock"), look.name + amount);
    if (auto* icon = Find<UIImage>(binding + "ICON")) {
        imageLoaders[index].Bind(icon, true);
        imageLoaders[index].LoadFromPath(look.picture);
    }
    // The click comes after this call has ended, so the handler holds its own copy of the id and
    // not the pointer.
    if (auto* button = Find<XUIButtonHelper>(binding + "BUTTON"))
        button->WhenClicked(Bind([reward = *reward] { Explain(reward); }));
}

/// What a pack can bring, or the card itself.
void OfferControllerGrid::Explain(const std::string& reward)
{
    // An id that is no pack, or a pack without a deck, falls through to the single card. Otherwise
    // the deck's cards up to the player's highest unlocked region are listed, less those whose
    // rarity the pack doesn't pull.
    const GachaManager::GachaItem* pack = GachaManager::Get(reward);
    const GachaManager::GachaDeck* deck = pack ? GachaManager::GetDeck(pack->deckOverride) : nullptr;
    if (!deck) {
        ShowCard(reward);
        return;
    }
    std::vector<std::string> prizes = deck->GetCards(ProfileManager::Instance()->MaxUnlockedRegion());
    std::erase_if(prizes, [&](const std::string& prize) {
        return !pack->pullItems.contains(CardDefinitionManager::GetRarity(prize, CardRarity::Common));
    });
    ModalDialog_GachaPrizes::ShowItems(prizes);
}

void OfferControllerGrid::EachFrame()
{
    OfferControllerGeneric::EachFrame();
    if (fixMiniCards)
        FitMiniCards();
}

void OfferControllerGrid::FitMiniCards()
{
    constexpr float gap = 2; ///< in layout units
    const UIElement* parent = gridMiniCards->GetParent();
    const int columns = std::max(gridMiniCards->GetColumns(), 1), rows = std::max(gridMiniCards->GetRows(), 1);
    const float scale = UIManager::GetDefinitionScalar();
    // The parent's size is brought to layout units and shared among the columns: 612 wide at a
    // scale of 2 with 3 columns gives 102, less the gap 100.
    const float width = parent ? parent->GetRenderSize().width / scale / static_cast<float>(columns) - gap : 0;
    const float height = parent ? parent->GetRenderSize().height / scale / static_cast<float>(rows) - gap : 0;
    // A parent that is missing or has no size yet ends here with the flag still set, so the next
    // frame tries again.
    if (width <= 0 || height <= 0)
        return;
    fixMiniCards = false;
    // The narrower of the two widths wins, so that a card fits its cell both across and down.
    for (const XUIMiniCard* card : gridMiniCards->GetSceneObject().GetComponentsInChildren<XUIMiniCard>())
        card->SetSizeFromWidth(std::min(width, XUIMiniCard::GetCardWidth(height)));
}

void OfferControllerGrid::WhenDestroyed()
{
    for (XUIImageLoader& loader : imageLoaders)
        loader.CleanUp();
    OfferControllerGeneric::WhenDestroyed();
}

#include "frontend/store/offers/OfferControllerGrid.described.h"
