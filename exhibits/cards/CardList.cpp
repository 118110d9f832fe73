/*
 * Keeps a panel of rows in step with one of four lists of entries. CardList::EachFrame fetches the
 * entries anew when the cards change or half a second has passed, and Show writes them into rows
 * that are reused and only ever added to. Each row's CardButton gets the entry's request and runs
 * it as a task, refusing further touches until the reply is in.
 */
#include "exhibits/cards/CardList.h"

#include "core/Helper.h"
#include "core/MenuModes.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/sound/Sound.h"
#include "exhibits/cards/LoadoutEntries.h"
#include "exhibits/cards/TestEntries.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

std::string GetTitle(CardListContent content)
{
    const ProfileManager& player = *ProfileManager::Instance();
    switch (content) {
    case CardListContent::Shop:
        return TextManager::Msg("TX_CARDS_Shop");
    case CardListContent::Loadout:
        return TextManager::Msg("TX_CARDS_Loadout");
    default:
        return TextManager::Msg("TX_CARDS_Yours", {{"<CASH>", FormatNumber(player.Cash())}, {"<HARD>", FormatNumber(player.Hard())}});
    }
}

std::vector<CardEntry> ListEntries(CardListContent content)
{
    switch (content) {
    case CardListContent::Shop:
        return ListPurchases();
    case CardListContent::Loadout:
        return ListLoadout();
    case CardListContent::Tests:
        return ListTests();
    default:
        return ListOwnCards();
    }
}

} // namespace

void CardButton::Push()
{
    // The button counts as busy only if the waiting request belongs to the present session. After
    // a change of session it works again, although the old reply never came.
    if (request && ProfileManager::ProfileValid() && busySession != ProfileManager::Instance()->GetSessionID())
        World::StartTask(Send()); // The reply may take the button away, which would end a routine.
}

Task<> CardButton::Send()
{
    // A null handle means there is nothing to wait for: the button doesn't become busy, and no
    // sound is played.
    const auto handle = request();
    if (!handle)
        co_return;
    busySession = ProfileManager::Instance()->GetSessionID();
    const Reply reply = co_await Replied(handle);
    busySession = {};
    Sound::Play(reply.outcome == Outcome::Done ? "Hud/SpendCash" : "Hud/InsufficientFunds");
}

void CardList::EachFrame()
{
    untilNext -= Time::unscaledDelta;
    // Time runs on even while there is no valid profile, so the list is filled in the first frame
    // that has one.
    if (!row || !ProfileManager::ProfileValid() || (version == ProfileManager::CardsVersion() && untilNext > 0))
        return;
    currentMenuMode = MenuModes::loadout; // As far as supply drops are concerned, which come while the player looks at menus.
    untilNext = 0.5f;
    version = ProfileManager::CardsVersion();
    if (title)
        title->SetText(GetTitle(content));
    const std::vector<CardEntry> entries = ListEntries(content);
    for (std::size_t i = 0; i < entries.size(); ++i)
        Show(i, entries[i]);
    for (std::size_t i = 0; i < rows.size(); ++i) // One that is only switched off would keep its place.
        rows[i]->RequireComponent<UIElement>().SetVisibility(i < entries.size() ? UIElement::VisibilityType::Visible
                                                                                : UIElement::VisibilityType::Collapsed);
}

void CardList::Show(std::size_t index, const CardEntry& entry)
{
    // Indices come in rising order from zero, so one new copy is enough to make the row exist.
    if (index == rows.size())
        rows.emplace_back(&World::Instantiate(*row, &GetTransform()));
    const SceneObject* shown = rows[index];
    for (const auto& [name, text] :
         {std::pair("Name", &entry.name), std::pair("Details", &entry.details), std::pair("Action", &entry.action)})
        if (auto* block = Helper::FindInChildren<UITextBlock>(shown, name))
            block->SetText(*text);
    // The search has to reach inactive objects too, since a button without an action is switched
    // off below and must be found again once there is one.
    if (auto* button = shown->GetComponentInChildren<CardButton>(true)) {
        button->request = entry.request;
        button->GetSceneObject().SetActive(!entry.action.empty());
    }
}

#include "exhibits/cards/CardList.described.h"
