/*
 * Holds which steps are done, and keeps the server's copy in step with it through one text in the
 * client data. Read rebuilds the status from that text and lays the changes the server hasn't
 * confirmed over it. SetDone records a change in both maps and starts the writing routine unless
 * it runs already; the routine then sends the whole status until no change is left unsaved.
 */
#include "frontend/tutorial/LessonProgress.h"

#include "analytics/AnalyticsDataManager.h"
#include "flow/LessonServices.h"
#include "player/AccountRequests.h"
#include "player/ProfileManager.h"

namespace
{

std::string GetStored()
{
    return AnalyticsDataManager::GetClientData(ClientDataIndex::Tutorial);
}

} // namespace

bool LessonProgress::Read(const std::vector<TutorialData>& steps)
{
    const MetaID& current = ProfileManager::Instance()->GetUID();
    const bool isOtherPlayer = current != player;
    if (isOtherPlayer) { // What another player has learned doesn't count for this one.
        player = current;
        unsaved.clear();
    }
    ++*LessonServices::version;
    status.clear();
    const std::string text = GetStored();
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view part = rest.substr(0, rest.find('|'));
        // The last part may have no bar behind it, and then there is less to remove than its size
        // plus one.
        rest.remove_prefix(std::min(part.size() + 1, rest.size()));
        const std::size_t colon = part.find(':');
        // From "a:1|b:0|" come a as done and b as open. Parts without a colon or with two are
        // skipped; a value other than "0" counts as done.
        if (colon != std::string_view::npos && part.find(':', colon + 1) == std::string_view::npos)
            status[std::string(part.substr(0, colon))] = part.substr(colon + 1) != "0";
    }
    for (const TutorialData& step : steps)
        status.try_emplace(step.profileID, false);
    // These come last, since the text may be older than they are.
    for (const auto& [id, isDone] : unsaved)
        status[id] = isDone;
    return isOtherPlayer;
}

bool LessonProgress::IsEmpty() const
{
    return unsaved.empty() && GetStored().empty();
}

bool LessonProgress::IsDone(const TutorialData& step) const
{
    const bool* isDone = status.TryGet(step.profileID);
    return isDone && *isDone;
}

void LessonProgress::SetDone(const TutorialData& step, bool isDone)
{
    status[step.profileID] = unsaved[step.profileID] = isDone;
    ++*LessonServices::version;
    if (!writing.IsRunning())
        writing = StartRoutine(WriteStatus_Async());
}

Task<> LessonProgress::WriteStatus_Async()
{
    constexpr float patience = 10; // After a failure, in seconds.

    co_await EndOfFrame{}; // Often several are done at once.
    while (!unsaved.empty()) {
        // After a change of account, Read forgets what the other player has done.
        if (!ProfileManager::Instance()->SafeToRequest() || ProfileManager::Instance()->GetUID() != player) {
            co_await RealSeconds{1};
            continue;
        }
        // More may be done during the request, so what was sent is kept for comparison. A step
        // sent as done and reopened meanwhile stays unsaved and goes out in the next round.
        const Map<std::string, bool> told = unsaved;
        const MetaID whose = player;
        std::string text;
        for (const auto& [id, isDone] : status)
            text += fmt::format("{}:{}|", id, isDone ? 1 : 0);
        const Reply reply = co_await Replied(AnalyticsDataManager::SetClientData(ClientDataIndex::Tutorial, text));
        if (reply.outcome != Outcome::Done) {
            if (reply.error != ServerErrorType::Flush) // Then it goes as soon as he is logged in again.
                co_await RealSeconds{patience};
        } else if (whose == player) {
            for (const auto& [id, isDone] : told)
                if (const bool* latest = unsaved.TryGet(id); latest && *latest == isDone)
                    unsaved.erase(id);
        }
    }
}

#include "frontend/tutorial/LessonProgress.described.h"
