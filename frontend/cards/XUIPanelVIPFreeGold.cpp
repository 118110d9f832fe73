/*
 * Writes the gold given each time, the days between and, where possible, the sum for a year, then
 * shows the panel.
 */
#include "frontend/cards/XUIPanelVIPFreeGold.h"

#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

using VisibilityType = UIElement::VisibilityType;

void XUIPanelVIPFreeGold::Show(std::int64_t amount, int frequency) const
{
    // The value serves twice: it goes to MsgForCount to choose the text, and its formatted number
    // replaces the token.
    const auto getText = [](const char* line, const char* token, std::int64_t value) {
        std::string text = MsgForCount(std::string("TX_DIALOG_PurchaseCommodity_VIP_Benefit_FreeGold_") + line, value);
        ReplaceAll(text, token, FormatNumber(value));
        return text;
    };
    uiTextBlockLine1->SetText(getText("Amount", "<VALUE>", amount));
    uiTextBlockLine2->SetText(getText("Frequency", "<DAYS>", frequency));
    // Where VIP is only sold for some days, there is no text for what a whole year brings.
    const bool hasTotal = frequency > 0 && TextManager::GetHasMessage("TX_DIALOG_PurchaseCommodity_VIP_Benefit_FreeGold_Total");
    // Whole division counts full periods only: 100 every 30 days gives 100 * 12 = 1200. The test
    // of frequency above also prevents a division by zero.
    if (hasTotal)
        uiTextBlockLine3->SetText(getText("Total", "<VALUE>", amount * (365 / frequency)));
    uiTextBlockLine3->SetVisibility(hasTotal ? VisibilityType::Visible : VisibilityType::Collapsed);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(VisibilityType::Visible);
}

void XUIPanelVIPFreeGold::Hide() const
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(VisibilityType::Collapsed);
}

#include "frontend/cards/XUIPanelVIPFreeGold.described.h"
