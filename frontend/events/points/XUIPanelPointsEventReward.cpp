#include "frontend/events/points/XUIPanelPointsEventReward.h"

#include "cards/CardLayoutPackSetup.h"
#include "cards/FriendlyIDData.h"
#include "cards/GachaManager.h"
#include "frontend/cards/XUIMiniCard.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUIPanelPointsEventReward::Populate(std::int64_t points, const std::string& reward, const Callback<void()>& onClick)
{
    constexpr float cardWidth = 92; // In layout units.

    uiTextBlockValue->SetText(FormatNumber(points));
    buttonCollect->WhenClicked(onClick);
    GetCardElement().SetVisibility(reward.empty() ? Hidden : Visible);
    if (reward.empty())
        return;
    const FriendlyIDData data(reward);
    const GachaManager::GachaItem* pack = GachaManager::Get(data.cardID);
    if (pack)
        miniCard->PopulateAsImage(std::string(CardLayoutPackSetup::GetSpriteForPackType(pack->cardPack)));
    else
        miniCard->Populate(data);
    miniCard->SetSizeFromWidth(cardWidth);
    miniCard->HideEquipped();
    miniCard->HideCount();
    miniCard->HideNew();
    miniCard->EnableClick(Bind([onClick](UIControl&) { onClick(); }));
}

void XUIPanelPointsEventReward::ShowProgress(float part, State newState)
{
    if (shownPart == part && state == newState)
        return;
    shownPart = part;
    state = newState;
    const auto column = [](float share) { return UIGridColumn{.width = {.unit = UIGridUnitType::Star, .value = share}}; };
    uiGridProgressLayout->SetColumnDefinitions({column(part), column(1 - part)});
    uiBorderProgress->SetVisibility(part > 0 ? Visible : Hidden);
    uiTextBlockValue->SetFontColour(state != State::Locked ? UIPalette::cY : part > 0 ? UIPalette::cW : UIPalette::cGyL);
    miniCard->SetGreyedOut(state == State::Locked);
    buttonCollect->SetVisibility(state == State::Waiting ? Visible : Hidden);
    const std::string sprite = state == State::Locked ? "MET_Icon_Padlock" : "Icon_Tick";
    SafeUI::SetSprite(uiImageState, sprite);
    uiImageState->SetVertexColour(state == State::Locked ? UIPalette::cGyL : UIPalette::cGain);
    uiImageState->SetVisibility(state == State::Waiting ? Hidden : Visible);
}

UIElement& XUIPanelPointsEventReward::GetCardElement() const
{
    return miniCard->GetSceneObject().RequireComponent<UIElement>();
}

#include "frontend/events/points/XUIPanelPointsEventReward.described.h"
