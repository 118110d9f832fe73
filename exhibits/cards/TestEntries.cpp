/*
 * Lists what developers can do to a player: keep copies of him, go on as one of them, and take
 * cards away. The copies come from the server, and the request for them is kept between listings,
 * so that repeated calls of ListTests don't ask again. Storing or deleting a copy drops that
 * request through ForgetCopies, and the next listing sends a new one.
 */
#include "exhibits/cards/TestEntries.h"

#include "devtools/DebugRequests.h"
#include "engine/World.h"
#include "player/ProfileManager.h"
#include "ui/text/TimeFormats.h"

namespace
{

constexpr std::int32_t scope = 0; ///< of all copies that are kept here

Global<std::vector<ProfileClone>> copies;                       ///< as the server last told them
Global<RecordRequest<std::vector<ProfileClone>>> copiesRequest; ///< null when others have been kept
Global<MetaID> copiesSession;                                   ///< that asked for them: another one never hears the answer

// Only the request is dropped. The copies already known stay on show until the new answer arrives.
void ForgetCopies(RequestHandle& /*handle*/)
{
    copiesRequest->reset();
}

std::shared_ptr<RequestHandle> KeepPlayer()
{
    return DebugRequestStoreProfileCloneData(scope, ProfileManager::Instance()->GetPlayerName(), Bind(&ForgetCopies));
}

/// The present player is kept, too, or nobody could go on as him.
Task<> GoOnAs(ProfileClone copy)
{
    // If keeping the present player fails, the switch is given up, since it would lose him.
    const Reply kept = co_await Replied(KeepPlayer());
    if (kept.outcome != Outcome::Done)
        co_return;
    co_await Replied(DebugRequestApplyNewProfileCloneData("", copy.scope, copy.id, 0));
}

void AddCopies(std::vector<CardEntry>& entries)
{
    const MetaID& session = ProfileManager::Instance()->GetSessionID();
    // Asks once per session, and again after ForgetCopies.
    if (!*copiesRequest || *copiesSession != session) {
        copiesRequest = DebugRequestGetProfileCloneList();
        copiesSession = session;
    }
    // Until the answer is there, returnParam is empty and the last known copies are listed.
    if ((*copiesRequest)->returnParam)
        copies = *(*copiesRequest)->returnParam;
    for (const ProfileClone& copy : *copies) {
        const auto age = std::chrono::duration_cast<std::chrono::milliseconds>(copy.time.SpanFromServer());
        // Each closure holds its own ProfileClone, since the list may be replaced before the
        // touch.
        entries.push_back({.name = copy.name, .details = FormatTimeAgo(age), .action = "Go on as this one", .request = [copy] {
                               World::StartTask(GoOnAs(copy));
                               return nullptr;
                           }});
        // Applies the copy's data without storing the present player first, unlike the row above.
        entries.push_back({.name = "– what he has", .action = "Have it, too", .request = [copy] {
                               return DebugRequestApplyProfileCloneData("", copy.scope, copy.id, 0);
                           }});
        entries.push_back({.name = "– this copy", .action = "Delete", .request = [copy] {
                               return DebugRequestDeleteProfileCloneData(copy.scope, copy.id, Bind(&ForgetCopies));
                           }});
    }
}

} // namespace

std::vector<CardEntry> ListTests()
{
    const ProfileManager& player = *ProfileManager::Instance();
    std::vector<CardEntry> entries{
        {.name = player.GetPlayerName(), .details = "as he is now", .action = "Keep a copy", .request = &KeepPlayer},
    };
    AddCopies(entries);
    entries.push_back({.name = "The platform's account", .action = "Unlink", .request = [] { return DebugRequestResetGameCentre(); }});
    entries.push_back({.name = "All cards", .action = "Give away", .request = [] { return DebugRequestRemoveAllCards(); }});
    for (const SharedCard& card : player.GetCards())
        entries.push_back({.name = card->fID, .details = std::to_string(card->value), .action = "Give away", .request = [id = card->iID] {
                               return DebugRequestDeleteCard(id);
                           }});
    // These rows have neither action nor request, so they can only be read.
    for (const std::string& line : DebugResolvedExpressionMap())
        entries.push_back({.name = line});
    return entries;
}
