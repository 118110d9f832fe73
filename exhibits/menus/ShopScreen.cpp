/*
 * Shows the purchases on offer as rows, and lets a coroutine wait until the player has left them.
 * The screen takes the list from ListPurchases, drops what is of no use and hands the rest to rows
 * that it uses again and again. A click on a row asks for confirmation, sends the request and
 * shows the rewards. The row doesn't tell the screen about it: Update compares the version of the
 * cards and fills the rows anew when it has changed.
 */
#include "exhibits/menus/ShopScreen.h"

#include "cards/CardUIStateManager.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIImage.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"

// ---- A row

namespace
{

/// What the beginning of its friendly id tells.
std::string FindPicture(std::string_view card)
{
    // The first match wins, so "commodity" has to stay behind the longer beginnings that contain
    // it. "commodityCash" gives "Cash", whereas another commodity falls through to "Supercharge".
    for (const auto& [begin, sprite] :
         {std::pair("commodityCash", "Cash"), std::pair("commodityHard", "Diamond"), std::pair("perk", "Perk"),
          std::pair("weapon", "Rifle"), std::pair("squad", "Friends"), std::pair("commodity", "Supercharge")})
        if (card.starts_with(begin))
            return sprite;
    return "SupplyDrop";
}

/// No screen opens chests yet, and nobody gives crystals.
bool IsOfUse(const CardEntry& ware)
{
    return !ware.card.starts_with("miscChest") && !ware.card.starts_with(ProfileManager::commodityCrystalsS) &&
           !ware.cost.starts_with(ProfileManager::commodityCrystalsS);
}

} // namespace

void XUIWareRow::WhenBound()
{
    purchaseButtonWare->onClick = Bind<&XUIWareRow::OnClick>(this);
}

void XUIWareRow::Show(CardEntry entry)
{
    ware = std::move(entry);
    uiImagePicture->SetAtlasSprite(FindPicture(ware.card));
    uiTextBlockName->SetText(ware.name);
    uiTextBlockDetails->SetText(ware.details);
    // If the button reports that it shows no price, it gets the text of the action instead.
    if (!purchaseButtonWare->Show({.cost = ware.cost, .item = ware.card}))
        purchaseButtonWare->ShowText(ware.action);
    // A ware without a request can be looked at but not bought.
    purchaseButtonWare->Enable(static_cast<bool>(ware.request));
}

bool XUIWareRow::CanBuy() const
{
    return ware.request && XUIPurchaseButton::CanAfford(ware.cost);
}

void XUIWareRow::OnClick()
{
    StartRoutine(Buy());
}

Task<> XUIWareRow::Buy()
{
    // Copied before the first wait, because the screen may give this row another ware while the
    // question is open. The player then still gets what he was asked about.
    const auto request = ware.request;
    if (!co_await ModalDialog_GenericConfirmation::Ask(
            {.title = "TX_SHOP_Buy_Title", .prompts = {ware.name}, .positivePrompt = "TX_SHOP_Buy", .negativePrompt = "TX_GENERIC_CANCEL"}))
        co_return;
    const auto rewards = co_await Obtain({.request = Bind(request)});
    if (!rewards)
        co_return;
    // Marks the newly rewarded cards as new before the rewards are shown.
    for (const SharedCard& card : ProfileManager::Instance()->GetCards())
        if (CardUIStateManager::GetIsNewlyRewardedCard(*card))
            CardUIStateManager::Instance()->AddNewCard(*card);
    co_await ShowRewards({.packs = *rewards, .pack = {.mergeDuplicates = true, .fastTrackEnabled = true}});
}

// ---- The screen

namespace
{

class MenuMode_Shop final : public MenuModeWith<UIElementCollection_Shop>
{
public:
    void Awake() override
    {
        MenuMode::Awake();
        ShowWares();
    }
    void Begin(int prevMode) override
    {
        MenuMode::Begin(prevMode);
        MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
        if (!strip)
            return;
        strip->ShowBackButton(TextManager::Msg("TX_MENU_Back"));
        strip->SetupView(MenuOverlay_TopStrip::View::Title);
        // One handler serves both directions, since Filter reads the selected id and not the way
        // it was reached.
        const auto filter = Bind(this, [](MenuMode_Shop& self, UIControl&) { self.Filter(); });
        strip->SetupCarousel("shop",
                             {.items = {{all, TextManager::Msg("TX_SHOP_All")}, {affordable, TextManager::Msg("TX_SHOP_Affordable")}},
                              .selectedIndex = onlyAffordable ? 1 : 0,
                              .actionPrevious = filter,
                              .actionNext = filter});
    }
    /// What the player has may change at any time.
    void Update() override
    {
        if (version != ProfileManager::CardsVersion())
            ShowWares();
    }

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"menus/Shop.json"}; }

private:
    /// By their ids in the strip.
    enum Choice : std::int64_t { all, affordable };

    void Filter()
    {
        onlyAffordable = MenuOverlay_TopStrip::GetInstance()->GetCarouselSelectedUID() == affordable;
        ShowWares();
    }

    void ShowWares()
    {
        // Noted before the list is made, so that a later change makes Update fill the rows again.
        version = ProfileManager::CardsVersion();
        std::vector<CardEntry> wares = ListPurchases();
        std::erase_if(wares, [](const CardEntry& ware) { return !IsOfUse(ware); });
        // Rows are added but never removed. With 5 rows and 3 wares, the last two are only hidden
        // below.
        while (rows.size() < wares.size())
            rows.emplace_back(&Widget::Make<XUIWareRow>(*elements.prefabWareRow, elements.uiStackPanelWares->GetTransform()));
        for (std::size_t i = 0; i < rows.size(); ++i) {
            if (i < wares.size())
                rows[i]->Show(std::move(wares[i]));
            // CanBuy reads the ware that Show has just stored, so it has to come after it. The
            // index is tested first, as a surplus row still holds an old ware.
            rows[i]->GetSceneObject().SetActive(i < wares.size() && (!onlyAffordable || rows[i]->CanBuy()));
        }
    }

    std::vector<Ref<XUIWareRow>> rows;
    bool onlyAffordable = false;
    std::int32_t version = -1; ///< of the cards that are shown
};

const MenuModeRegistration<MenuMode_Shop> shop(MenuModes::sampleShop);

} // namespace

bool CanVisitShop()
{
    return MenuController::GetMode() != MenuModes::inGame; // It would end the mission.
}

Task<> VisitShop()
{
    // Returns at once when the shop is already open or a mission is running, so the caller can't
    // take the end of this task for a visit.
    if (MenuController::GetMode() == MenuModes::sampleShop || !CanVisitShop())
        co_return;
    MenuController::TransitionToMode(MenuModes::sampleShop);
    // The mode alone isn't enough: while a screen is still being left, the wait goes on whatever
    // the mode is.
    while (MenuController::IsLeavingScreen() || MenuController::GetMode() == MenuModes::sampleShop)
        co_await NextFrame{};
}

#include "exhibits/menus/ShopScreen.described.h"
