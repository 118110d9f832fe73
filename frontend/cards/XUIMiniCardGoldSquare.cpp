/*
 * Turns one card into the colours and texts of a small square, which is bought, for sale or dark.
 * The level of the boost decides which, and each call sets all four texts, so nothing remains of
 * the card shown before.
 */
#include "frontend/cards/XUIMiniCardGoldSquare.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/BoostCardDefinition.h"
#include "player/MetaCard.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

constexpr Color colourBorderEnabled = Color::white;
constexpr Color colourBorderDisabled{50 / 255.f, 50 / 255.f, 50 / 255.f, 1};

/// That of the first level.
float GetFirstBoost(const MetaCard& card)
{
    const auto* first = CardDefinitionManager::CardDefinition<BoostCardDefinition>("boostPerk0_1");
    return first ? first->GetPerkBoost(card) : 0;
}

std::string FormatBoost(std::string_view key, float boost)
{
    return TextManager::Msg(key, {{"<VALUE>", FormatFPNumberAsPercentage(boost)}});
}

} // namespace

void XUIMiniCardGoldSquare::Populate(const SharedCard& card, bool isEnabled, bool goldDialog) const
{
    // Stays null without a card or when the square isn't enabled. The level is then 0 and both
    // flags are false, so boost and card are dereferenced below only where they exist.
    const auto* boost = card && isEnabled ? CardDefinitionManager::CardDefinition<BoostCardDefinition>(card->fID) : nullptr;
    const std::int32_t level = boost ? boost->GetPerkBoostLevel(*card) : 0;
    const bool isBought = level > 0;
    // A boost at level 0 is for sale only in the dialog; elsewhere the same card gives a dark
    // square without text.
    const bool isForSale = boost && !isBought && goldDialog;
    const bool isLit = isBought || isForSale;

    GetSceneObject().RequireComponent<UIBorder>().SetVertexColour(isLit ? colourBorderEnabled : colourBorderDisabled);
    uiTextBlock->SetFontColour(isLit ? Color::black : Color::white);
    uiTextBlock->SetText(isBought ? std::to_string(level) : "");
    uiTextBlockBoost->SetText(isBought && goldDialog ? FormatBoost("TX_DIALOG_GoldenSquares_Boost", boost->GetPerkBoost(*card)) : "");
    uiTextBlockNextBoost->SetText(isBought && goldDialog ? FormatBoost("TX_DIALOG_GoldenSquares_BoostNext", boost->GetNextPerkBoost(*card))
                                                         : "");
    uiTextBlockMultiLine->SetText(isForSale ? FormatBoost("TX_DIALOG_GoldenSquares_Unlock", GetFirstBoost(*card)) : "");
}

#include "frontend/cards/XUIMiniCardGoldSquare.described.h"
