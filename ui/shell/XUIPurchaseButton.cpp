#include "ui/shell/XUIPurchaseButton.h"

#include "engine/World.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using SFX = XUIAudioHelper::SFX;

/// The picture of the commodity before the number.
std::string Describe(std::string_view commodity, std::int64_t count)
{
    return fmt::format("<?MET_{}> {}", commodity, FormatNumber(count));
}

/// How much more of it the player needs.
std::int64_t GetMissing(const CardAmount& cost)
{
    const std::int64_t owned = ProfileManager::ProfileValid() ? ProfileManager::Instance()->Commodity(cost.friendlyID) : 0;
    return std::max<std::int64_t>(cost.count - owned, 0);
}

} // namespace

void XUIPurchaseButton::WhenBound()
{
    button = &GetSceneObject().RequireComponent<XUIButtonHelper>();
    button->SetClickSFX(SFX::None);
    button->WhenClicked(Bind<&XUIPurchaseButton::Press>(this));
}

bool XUIPurchaseButton::Show(const Offer& offer)
{
    const std::optional<CardAmount> amount = CardAmount::Read(offer.cost);
    if (!amount)
        return false;
    cost = offer.cost;
    const bool isHard = amount->friendlyID == ProfileManager::commodityHardS;
    button->SetBorderSprite(isHard ? "Button_Green" : "Button_Blue", false);
    button->SetText(amount->count > 0 ? Describe(amount->friendlyID, amount->count) : TextManager::Msg("TX_commodityValueFree"));
    SafeUI::SetText(uiTextBlockHeading, offer.heading);
    return true;
}

void XUIPurchaseButton::ShowText(const std::string& text)
{
    cost.clear();
    button->SetBorderSprite("Button_Blue", false);
    button->SetText(text);
}

void XUIPurchaseButton::Enable(bool enable)
{
    button->EnableButton(enable);
}

bool XUIPurchaseButton::CanAfford(std::string_view cost)
{
    const std::optional<CardAmount> amount = CardAmount::Read(cost);
    return amount && GetMissing(*amount) == 0;
}

void XUIPurchaseButton::Press()
{
    if (isAsking)
        return;
    const std::optional<CardAmount> amount = CardAmount::Read(cost);
    const std::int64_t missing = amount ? GetMissing(*amount) : 0;
    if (missing > 0) {
        XUIAudioHelper::Play(SFX::InsufficientFunds);
        World::StartTask(TellWhatIsMissing(Describe(amount->friendlyID, missing)));
        return;
    }
    XUIAudioHelper::Play(!amount                                                ? SFX::Select
                         : amount->friendlyID == ProfileManager::commodityHardS ? SFX::Spend_HardCurrency
                                                                                : SFX::Spend_SoftCurrency);
    if (const Callback<void()> action = onClick)
        action();
}

Task<> XUIPurchaseButton::TellWhatIsMissing(std::string missing)
{
    isAsking = true;
    co_await ModalDialog_GenericConfirmation::Tell("TX_PURCHASE_Missing_Title",
                                                   TextManager::Msg("TX_PURCHASE_Missing_Body", {{"<AMOUNT>", missing}}));
    isAsking = false;
    if (const Callback<void()> action = onCancel)
        action();
}

#include "ui/shell/XUIPurchaseButton.described.h"
