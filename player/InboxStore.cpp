/*
 * Keeps the player's messages in one list per group, and beside them a list of those that this
 * game has taken out. The server's lines come in through AddMessage, which also notes each id as
 * arrived. EndFetch drops whatever wasn't noted since its last call, so it must come after the
 * whole fetch.
 */
#include "player/InboxStore.h"

#include "player/ProfileRegistration.h"

namespace
{

const ResponseRegistration messages(MetaMessageResponseID::ResponseMessages, [](const JsonValue& line) {
    for (MetaMessage& message : ReadRecord<std::vector<MetaMessage>>(line))
        inboxStore->AddMessage(std::move(message));
});
const ProfileResetRegistration forget([] { inboxStore = InboxStore(); });

} // namespace

template<class Visit>
void InboxStore::VisitLists(Visit visit)
{
    for (std::vector<MetaMessage>& list : inboxes)
        visit(list);
    visit(takenOut);
}

// The place holds good only until a list changes. Unlike FindMessage, this also finds what was
// taken out.
InboxStore::Place InboxStore::Find(const MetaID& id)
{
    Place place;
    VisitLists([&](std::vector<MetaMessage>& list) {
        const auto found = std::ranges::find(list, id, &MetaMessage::internalID);
        if (found != list.end())
            place = {&list, std::size_t(found - list.begin())};
    });
    return place;
}

InboxStore::Group InboxStore::GetGroup(const MetaMessage& message)
{
    // AddMessage uses the result as an index into inboxes, which has TotalGroups lists.
    return message.InboxGroup() < Group::TotalGroups ? message.InboxGroup() : Group::Default;
}

const std::vector<MetaMessage>& InboxStore::GetMessages(Group group) const
{
    static const std::vector<MetaMessage> none;
    const auto index = static_cast<std::size_t>(group);
    return index < inboxes.size() ? inboxes[index] : none;
}

const MetaMessage* InboxStore::FindMessage(const MetaID& id) const
{
    for (const std::vector<MetaMessage>& list : inboxes)
        if (const auto found = std::ranges::find(list, id, &MetaMessage::internalID); found != list.end())
            return &*found;
    return nullptr;
}

void InboxStore::AddMessage(MetaMessage message)
{
    ++version;
    arrived.push_back(message.internalID);
    std::vector<MetaMessage>& target = inboxes[std::size_t(GetGroup(message))];
    const Place old = Find(message.internalID);
    // Replaced where it stands, so that it keeps its position. One that was taken out stays out,
    // even if its group is another now.
    if (old.list == &target || old.list == &takenOut) {
        (*old.list)[old.index] = std::move(message);
        return;
    }
    // Its group has changed: it leaves the old list and goes to the end of the new one, so that it
    // isn't in both.
    if (old.list)
        old.list->erase(old.list->begin() + std::ptrdiff_t(old.index));
    target.push_back(std::move(message));
}

void InboxStore::RemoveMessage(const MetaID& id)
{
    ++version;
    VisitLists(
        [&](std::vector<MetaMessage>& list) { std::erase_if(list, [&](const MetaMessage& each) { return each.internalID == id; }); });
}

void InboxStore::MarkAsRead(const MetaID& id, ServerTime time)
{
    if (const Place place = Find(id); place.list) {
        (*place.list)[place.index].openedDate = time;
        ++version;
    }
}

void InboxStore::MarkAsDone(const MetaID& id, ServerTime time)
{
    MarkAsRead(id, time);
    // MarkAsRead has already raised the version if the message is there.
    if (const Place place = Find(id); place.list)
        (*place.list)[place.index].rewards.clear();
}

// ---- What only this game is done with

std::vector<MetaMessage> InboxStore::DrainMessages(Group group)
{
    // GetMessages gives an empty list for a group out of range, so the index below stays within
    // the array.
    if (GetMessages(group).empty())
        return {};
    ++version;
    std::vector<MetaMessage> drained = std::exchange(inboxes[std::size_t(group)], {});
    takenOut.insert(takenOut.end(), drained.begin(), drained.end());
    return drained;
}

void InboxStore::TakeOut(const MetaID& id)
{
    const Place place = Find(id);
    if (!place.list || place.list == &takenOut)
        return;
    ++version;
    takenOut.push_back((*place.list)[place.index]);
    place.list->erase(place.list->begin() + std::ptrdiff_t(place.index));
}

// ---- Fetching

void InboxStore::EndFetch()
{
    // With 1, 2 and 3 held and only 2 and 3 arrived, 1 goes, even if it was taken out. If nothing
    // arrived, all lists end up empty.
    ++version;
    VisitLists([this](std::vector<MetaMessage>& list) {
        std::erase_if(list, [this](const MetaMessage& each) { return std::ranges::count(arrived, each.internalID) == 0; });
    });
    arrived.clear();
}

std::int32_t InboxStore::CountValid(DateTime now) const
{
    const auto count = [now](const std::vector<MetaMessage>& list) {
        return std::ranges::count_if(list, [now](const MetaMessage& each) { return !each.expireDate || each.expireDate->Time() > now; });
    };
    // Those taken out count too, as the server still has them. With three in the groups, one of
    // which expires exactly now, and two taken out, the sum is 4.
    std::ptrdiff_t sum = count(takenOut);
    for (const std::vector<MetaMessage>& list : inboxes)
        sum += count(list);
    return static_cast<std::int32_t>(sum);
}
