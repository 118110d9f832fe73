/*
 * Shows every defined consumable as a card in rows and lets the player use the selected one.
 * Populate sorts the definitions and makes one token each; after that EachFrame compares the
 * tokens with the player's profile and redraws what has changed. The use button starts Use, which
 * works through the definition's action steps in order, each a command with optional data. Cards
 * refer to tokens by index and frame colours by address, so tokens must keep its order once it is
 * filled.
 */
#include "frontend/rewards/ModalDialog_Consumables.h"

#include "cards/ArenaRewardPot.h"
#include "cards/PurchaseItem.h"
#include "engine/Time.h"
#include "flow/MissionServices.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIMiniCard.h"
#include "player/CardAmount.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// A row takes 7 * (128 + 8) = 952 in width, with the right margin that AddCard sets.
constexpr int cardsInRow = 7;
constexpr int cardWidth = 128;

/// Zero or less if it doesn't do anything now.
ServerTime::Span GetTimeLeft(const ConsumableDefinition& definition)
{
    const ProfileManager& player = *ProfileManager::Instance();
    // The prefix of miscCardID decides where the time comes from: the player's timed entries, or
    // the boost of a commodity card. With any other prefix, or no such card, it is zero and counts
    // as inactive.
    if (definition.miscCardID.starts_with(CardStore::MiscCardType))
        return player.GetMiscCardTimeSpan(definition.miscCardID);
    const SharedCard card =
        definition.miscCardID.starts_with(CardStore::CommodityCardType) ? player.FindCard(definition.miscCardID) : nullptr;
    return card ? card->GetProductionBoostEndTime().SpanToServer() : ServerTime::Span::zero();
}

bool IsActive(const ConsumableDefinition& definition)
{
    return GetTimeLeft(definition) > ServerTime::Span::zero();
}

/// He needn't have any of what he buys first.
bool CanUse(const ConsumableDefinition& definition, std::int64_t count)
{
    // The test for an empty action must come first, as front() needs an element. With none in
    // stock, a first step "purchase=..." is still allowed, while "consume" isn't.
    return !definition.action.empty() && (count > 0 || !definition.action.front().starts_with("consume"));
}

std::int64_t GetCount(const ConsumableDefinition& definition)
{
    return ProfileManager::Instance()->Commodity(definition.commodityID);
}

/// What he has none of is bought first, so he sees the price.
std::string DescribeUse(const ConsumableDefinition& definition, std::int64_t count)
{
    constexpr std::string_view purchase = "purchase=";
    const std::string use = TextManager::Msg("TX_BTN_Use");
    const std::string step = definition.action.empty() ? "" : definition.action.front();
    if (count > 0 || !step.starts_with(purchase))
        return use;
    // "purchase=tok:shop" has its colon at 12, and 12 - 9 leaves "tok". Without a colon the length
    // is far too large, and substr stops at the end of the string.
    const std::string item = step.substr(purchase.size(), step.find(':') - purchase.size());
    const PurchaseItem* bought = MetaPurchaseManager::GetPurchaseItem(item);
    const auto cost = bought ? CardAmount::ReadFirst(bought->costs) : std::nullopt;
    // An unknown item or one without a readable price gets the plain label.
    return cost ? fmt::format("{} <?{}> {}", use, GetCommodityAtlasSprite(cost->friendlyID), FormatNumber(cost->count)) : use;
}

const HookFiller open(MissionServices::openConsumables, &ModalDialog_Consumables::Open);

} // namespace

void ModalDialog_Consumables::Open()
{
    Show<ModalDialog_Consumables>(&UIPrefabContainer::prefabDialogConsumables, {}, {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_Consumables::WhenBound()
{
    // The token is looked up at the click, so it is the one selected then. ShowSelected disables
    // the button while there are no tokens.
    buttonUse->WhenClicked(
        Bind(this, [](ModalDialog_Consumables& self) { self.StartRoutine(self.Use(self.tokens[self.selected].definition)); }));
    buttonInfo->WhenClicked(Bind<&ModalDialog_Consumables::ShowInfo>(this));
}

void ModalDialog_Consumables::Populate()
{
    std::vector<ConsumableDefinition> definitions = ConsumableManager::consumableDefs.GetAll();
    // Active ones come first, then those the player has, then the rest; a stable sort keeps the
    // defined order within each group. It happens once, so cards don't jump about when something
    // is used.
    std::ranges::stable_sort(definitions, {}, [](const ConsumableDefinition& each) {
        return IsActive(each) ? 0 : GetCount(each) > 0 ? 1 : 2;
    });
    for (const ConsumableDefinition& definition : definitions)
        AddCard(definition);
    if (!tokens.empty())
        Select(0);
    // Select has done this already if there are tokens; with none, this call clears the texts and
    // disables the button.
    ShowSelected();
}

// ---- The cards

void ModalDialog_Consumables::AddCard(const ConsumableDefinition& definition)
{
    Transform& list = uiStackPanelItems->GetTransform();
    // A new row begins at 0, 7, 14 and so on, so the fifteenth card opens "Card Row 2". The last
    // child of the list is therefore the row being filled.
    if (tokens.size() % cardsInRow == 0)
        SceneObject::Create(fmt::format("Card Row {}", tokens.size() / cardsInRow), &list)
            .AddComponent<UIStackPanel>()
            .SetOrientation(UIStackPanel::OrientationType::Horizontal);
    XUIMiniCard& card = XUIMiniCard::Create(*list.GetChildren().back());
    card.SetSizeFromWidth(cardWidth);
    card.Populate(definition.commodityID);
    card.HideIconRank();
    card.HideNew();
    card.HideFooter();
    card.HideOverlay(); // It has the amount of the card that it was filled with, which is none.
    card.GetUIElement().SetMargin({.right = 8, .bottom = 8});
    // The index is taken before the token is added, so it is the place where push_back puts it.
    card.EnableClick(Bind(this, [index = tokens.size()](ModalDialog_Consumables& self, UIControl&) { self.Select(index); }), true, false);
    tokens.push_back({.definition = definition, .card = &card});
    // It has to be in the list by now: SetFrameColour looks at tokens[selected], which doesn't
    // exist before the first one is added.
    ShowState(tokens.back());
}

void ModalDialog_Consumables::ShowState(Token& token) const
{
    const std::int64_t count = GetCount(token.definition);
    const bool isActive = IsActive(token.definition);
    // This runs for every token in every frame, so a card is touched only when its count or
    // activity has changed.
    if (count == token.count && isActive == token.isActive)
        return;
    token.count = count;
    token.isActive = isActive;
    token.card->ShowCount(std::to_string(count));
    token.card->ShowEquipped(isActive);
    token.card->SetGreyedOut(count <= 0 && !isActive);
    SetFrameColour(token);
}

void ModalDialog_Consumables::SetFrameColour(const Token& token) const
{
    constexpr Color usual{0.502f, 0.502f, 0.502f, 1};
    constexpr Color active{0, 0.388f, 0.063f, 1};
    constexpr Color activeSelected{0.278f, 0.855f, 0.086f, 1};

    // Compared by address, so the argument must be an element of tokens; a copy would never count
    // as selected.
    const bool isSelected = &token == &tokens[selected];
    token.card->SetRarityColour(token.isActive ? (isSelected ? activeSelected : active) : isSelected ? Color::white : usual);
}

void ModalDialog_Consumables::Select(std::size_t index)
{
    // The old card is reset before the new one is highlighted. Populate selects index 0 when it
    // may be selected already, and in the other order the card would lose its highlight.
    const Token& before = tokens[std::exchange(selected, index)];
    before.card->SetImageOverBright(false);
    before.card->GetUIElement().SetScale(Vector2::one);
    SetFrameColour(before);
    SetFrameColour(tokens[selected]);
    tokens[selected].card->SetImageOverBright(true);
    ShowSelected();
}

/// Without any tokens, there is nothing to use.
void ModalDialog_Consumables::ShowSelected()
{
    const Token* token = tokens.empty() ? nullptr : &tokens[selected];
    uiTextBlockName->SetText(token ? TextManager::Msg(token->definition.txtID) : "");
    uiTextBlockInfo->SetText(token ? TextManager::Msg(token->definition.txtDescription) : "");
    const bool isActive = token && token->isActive;
    uiElementItemActive->SetVisibility(isActive ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden);
    // An active item shows its remaining time in place of the label, and the button is disabled
    // until that runs out.
    buttonUse->SetText(isActive ? FormatTimeShort(std::chrono::duration_cast<std::chrono::milliseconds>(GetTimeLeft(token->definition)))
                       : token  ? DescribeUse(token->definition, token->count)
                                : TextManager::Msg("TX_BTN_Use"));
    buttonUse->EnableButton(token && !isActive && CanUse(token->definition, token->count));
}

void ModalDialog_Consumables::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    if (tokens.empty())
        return;
    // All tokens are updated first, because ShowSelected reads count and isActive from the
    // selected one.
    for (Token& token : tokens)
        ShowState(token);
    ShowSelected();
    // The selected card pulses between 0.95 and 1.05 of its size, about every 1.26 seconds, also
    // while the game is paused. Select puts the scale back when another card is chosen.
    tokens[selected].card->GetUIElement().SetScale(Vector2::one * (1 + 0.05f * static_cast<float>(std::sin(Time::unscaledTime * 5))));
}

// ---- What the player does

void ModalDialog_Consumables::ShowInfo()
{
    ModalDialog_ToolTip::Show({.uiFocus = buttonInfo->GetUI(),
                               .texts = {TextManager::Msg("TX_DIALOG_Consumables_Info")},
                               .layout = DialogLayout::RightItem,
                               .fader = DialogBasePayload::FaderType::Dark});
}

Task<> ModalDialog_Consumables::Use(ConsumableDefinition definition)
{
    // The dialog may be gone after one of the waits below, so it is reached only through this
    // reference, which is tested first. The definition is a copy for the same reason.
    const Ref<ModalDialog_Consumables> self = this;
    for (const std::string& step : definition.action) {
        // "purchase=tok:shop" splits into "purchase" and "tok:shop". For a step without "=", such
        // as "consume", both positions are held at its size, so the command is the whole step and
        // the data is empty.
        const std::size_t end = std::min(step.find('='), step.size());
        const std::string command = step.substr(0, end);
        const std::string data = step.substr(std::min(end + 1, step.size()));
        if (command == "link") {
            if (self)
                self->FollowLink(data);
            // A link ends the use, and steps after it don't run.
            co_return;
        }
        Wish wish;
        if (command == "consume") {
            const SharedCard card = ProfileManager::Instance()->FindCard(definition.commodityID);
            if (!card)
                continue;
            // A token that would have no effect now isn't spent: the player is told why, and the
            // loop goes on with the next step.
            if (card->fID == "commodityPotFill" && ArenaRewardPot::Get().IsFull()) {
                co_await ModalDialog_GenericConfirmation::Tell("TX_Title_CNS_PotFill", "TX_DIALOG_Consumables_ArenaPotFull");
                continue;
            }
            if (card->fID == "commodityChestUnlock" && !PVPManager::HasLockedChest()) {
                co_await ModalDialog_GenericConfirmation::Tell("TX_Title_CNS_ChestUnlock", "TX_DIALOG_Consumables_NoChestsToUnlock");
                continue;
            }
            wish.request = Bind([id = card->iID] { return RequestConsumeToken({id}); });
        } else if (command == "purchase") {
            // With the steps "purchase" and "consume", a player who has one goes straight to
            // consuming it, and one who has none buys it first.
            if (GetCount(definition) > 0)
                continue; // He has one already.
            // From "tok:shop" the item is "tok" and the purchase to note is "shop"; without a
            // colon the latter stays empty.
            const std::size_t colon = std::min(data.find(':'), data.size());
            wish.request = Bind([item = data.substr(0, colon)] { return RequestPurchaseItem(item); });
            wish.spent = {.purchase = data.substr(std::min(colon + 1, data.size())), .quantityPurchased = 1};
        } else {
            continue;
        }
        const auto obtained = co_await Obtain(std::move(wish));
        // Later steps may need what this one should have brought, so a failure ends them all.
        if (!obtained)
            co_return;
    }
}

void ModalDialog_Consumables::FollowLink(const std::string& link)
{
    // Any other link does nothing, and the dialog stays open. For the shop it closes when the
    // handler answers.
    if (link.starts_with("GOTO:SHOP"))
        links.Init(link, buttonUse->GetUIButton(), Bind(this, [](ModalDialog_Consumables& self, LinkResponse) { self.HideI(); }));
}

void ModalDialog_Consumables::OnHideComplete()
{
    // The handler is moved into a local variable first, so its last call comes after the base
    // class has finished and doesn't need the dialog's members.
    CustomLinkHandler next = std::exchange(links, {});
    ModalDialogPrefabBase::OnHideComplete();
    next.OnLeaveUI();
}

#include "frontend/rewards/ModalDialog_Consumables.described.h"
