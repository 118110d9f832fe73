/*
 * Fetches the profile of a player and shows it as a list of text rows and two switches. Present
 * asks the server while the player waits and opens the dialog only if that was done. Populate then
 * builds the rows from the payload, with the helpers above it looking up amounts and VIP state in
 * the profile's cards. Each switch sends its own request through Switch, which keeps the new state
 * or puts the old one back.
 */
#include "frontend/chat/ModalDialog_PlayerDetails.h"

#include "cards/VIPManager.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "player/AccountRequests.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/options/XUIOptionPanelText.h"
#include "ui/widgets/options/XUIOptionPanelToggle.h"

namespace
{

// The pointer goes into profile.cards, so it holds only as long as that profile lives and its
// cards don't change. Null if there is no such card.
const MetaCard* FindCard(const MetaProfilePeek& profile, std::string_view friendlyID)
{
    const auto found = std::ranges::find(profile.cards, friendlyID, &MetaCard::fID);
    return found == profile.cards.end() ? nullptr : &*found;
}

std::string FormatAmount(const MetaProfilePeek& profile, std::string_view commodity)
{
    // A player without a card for the commodity has none of it, so 0 is shown instead of an error.
    const MetaCard* card = FindCard(profile, commodity);
    return FormatNumber(card ? card->value : 0);
}

bool IsVIP(const MetaProfilePeek& profile)
{
    // ValidateVIPCard wants shared cards but the profile holds plain ones, so each is copied.
    SharedCards cards;
    for (const MetaCard& card : profile.cards)
        cards.push_back(std::make_shared<const MetaCard>(card));
    return VIPManager::ValidateVIPCard(cards);
}

} // namespace

Task<> ModalDialog_PlayerDetails::Present(MetaID player)
{
    if (!player.Valid())
        co_return;
    std::optional<MetaProfilePeek> profile;
    {
        const UIHelper::ServerWaitScope wait;
        const auto reply = co_await Replied(RequestPeekProfile(player));
        if (reply.outcome == Outcome::Done)
            profile = reply.result;
    }
    // Show isn't awaited: Present ends when the dialog opens, not when it closes.
    if (profile)
        Show<ModalDialog_PlayerDetails>(&UIPrefabContainer::prefabDialogPlayerDetails, {player, *profile},
                                        {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_PlayerDetails::Populate()
{
    const MetaProfilePeek& profile = payload.profile;
    SafeUI::SetText(uiTextBlockHeaderTitle, UITextBlock::EscapeTags(profile.name.text, true));
    AddText("Invite ID", profile.inviteID);
    AddText("Cash", FormatAmount(profile, "commodityCash"));
    AddText("Gold", FormatAmount(profile, "commodityHard"));
    AddText("Is VIP?", IsVIP(profile) ? "YES" : "-");
    // The cast prints the last one as a number, such as "P:2  C:0  S:1".
    AddText("Bans", fmt::format("P:{}  C:{}  S:{}", profile.pBans, profile.cBans, int(profile.specere)));
    AddToggle("Remote logging?", profile.rL, [](const MetaID& player, std::int32_t state) { return RequestAdminRemoteLog(player, state); });
    AddToggle("Rename ban?", profile.rB, [](const MetaID& player, std::int32_t state) { return RequestAdminRenameBan(player, state); });
}

void ModalDialog_PlayerDetails::AddText(const char* name, const std::string& value) const
{
    auto& row = Widget::Make<XUIOptionPanelText>(*MenuController::uiPrefabs()->prefabOptionPanelText, uiStackPanelList->GetTransform());
    row.Populate(TextManager::Msg(name), UITextBlock::EscapeTags(value, false));
}

void ModalDialog_PlayerDetails::AddToggle(const char* name, bool state, Request request)
{
    auto& row = Widget::Make<XUIOptionPanelToggle>(*MenuController::uiPrefabs()->prefabOptionPanelToggle, uiStackPanelList->GetTransform());
    // The player's ID is captured as a copy, so the handler doesn't need the dialog's payload when
    // it runs.
    row.PopulateEx(TextManager::Msg(name), state, Bind([player = payload.player, request](XUIOptionPanelToggle& switched) {
                       World::StartTask(Switch(&switched, player, request));
                   }));
    row.InstallEventHandlers();
}

/// What the server hasn't done is shown as it was.
Task<> ModalDialog_PlayerDetails::Switch(Ref<XUIOptionPanelToggle> row, MetaID player, Request request)
{
    const UIHelper::ServerWaitScope wait;
    // The state is read before the wait begins. The dialog may be closed during it, which is why
    // the row is tested afterwards.
    const Outcome outcome = (co_await Replied(request(player, row->GetActiveState()))).outcome;
    if (row && outcome == Outcome::Done)
        row->Bake();
    else if (row)
        row->Revert();
}

#include "frontend/chat/ModalDialog_PlayerDetails.described.h"
