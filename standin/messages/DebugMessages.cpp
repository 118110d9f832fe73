// What developers ask for to test the game.
#include "player/CardAmount.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"
#include "standin/players/KeptPlayer.h"
#include "standin/players/ServerAccount.h"

namespace
{

// Lets testers change their own player: cards are given or taken, the link to an account is cut,
// and whole players are kept as copies and restored. A copy is a KeptPlayer record under its own
// id; listing, applying and deleting work on these records. Applying goes through GiveCopy, either
// onto the sender or onto a newly made player, whose id and secret are sent back. The test
// functions at the end are refused.
const MessageRegistration addReward("DebugAddReward", [](ServerMessage& message) {
    CardRules rules(message);
    for (const std::string& reward : message.s) {
        const std::optional<CardAmount> amount = CardAmount::Read(reward);
        // The text is either an amount of a card, a card's own id or the name of chances. If it's
        // none of them, it's refused before Give sees it.
        if (!rules.GetCatalogue().Find(amount ? amount->friendlyID : reward) && !rules.GetChances(reward))
            throw Declined("There is no such reward"); // Somebody has typed it.
        rules.Give(reward);
    }
});
const MessageRegistration removeCard("DebugRemoveCard", [](ServerMessage& message) {
    CardRules rules(message);
    rules.Find(message.u.at(0));
    rules.Remove(message.u[0]);
});
const MessageRegistration removeAllCards("DebugRemoveAllCards", [](ServerMessage& message) { message.player.cards.clear(); });
const MessageRegistration resetAccount("DebugResetGameCentre", [](ServerMessage& message) {
    // Both ends of the link go: the player forgets the account, and the account forgets the
    // player. The exchange empties the first while keeping the name that is needed for the second.
    if (const std::string account = std::exchange(message.player.account, ""); !account.empty())
        message.records.Get<ServerAccount>(account).player.clear();
});

// ---- Copies of players

KeptPlayer FindCopy(const ServerMessage& message)
{
    // Id and scope must both match, so a copy isn't found under another scope.
    for (KeptPlayer& kept : message.records.GetAll<KeptPlayer>())
        if (kept.clone.id == message.u.at(0) && kept.clone.scope == message.i.at(0))
            return std::move(kept);
    throw Declined("There is no such copy");
}

/// With the name that the message may have.
void GiveCopy(const ServerMessage& message, ServerPlayer& player)
{
    FindCopy(message).GiveTo(player);
    // Set after GiveTo, so that this name stands whatever the copy has brought. An empty one
    // changes nothing.
    if (!message.s.at(0).empty())
        player.profile["Name"] = MetaUTF8String::Encode(message.s[0]);
}

const MessageRegistration listCopies("DebugGetProfileCloneList", [](ServerMessage& message) {
    std::vector<ProfileClone> clones;
    for (const KeptPlayer& kept : message.records.GetAll<KeptPlayer>())
        clones.push_back(kept.clone);
    std::ranges::sort(clones, std::greater(), &ProfileClone::time);
    message.ReplyRecord(clones);
});
const MessageRegistration keepCopy("DebugStoreProfileCloneData", [](ServerMessage& message) {
    const KeptPlayer kept = KeptPlayer::Make(message.player, message.i.at(0), message.s.at(0), message.server.GetTime());
    // Stored under the copy's own id, by which deleteCopy removes it.
    message.records.Get<KeptPlayer>(kept.clone.id.Text()) = kept;
});
const MessageRegistration applyCopy("DebugApplyProfileCloneData", [](ServerMessage& message) { GiveCopy(message, message.player); });
const MessageRegistration applyCopyToNew("DebugApplyNewProfileCloneData", [](ServerMessage& message) {
    ServerPlayer player;
    player.BecomeNew(MakeServerId());
    GiveCopy(message, player);
    // Has to come before the move below, which may take the strings out of the player.
    message.Reply({player.id, player.secret});
    message.others[player.id] = std::move(player);
});
// FindCopy throws if nothing matches, so nothing is removed for a wrong id or scope.
const MessageRegistration deleteCopy("DebugDeleteProfileCloneData",
                                     [](ServerMessage& message) { message.records.Remove<KeptPlayer>(FindCopy(message).clone.id.Text()); });

// ---- What this server can't do yet: it has neither events nor chats

void Decline(ServerMessage& /*message*/)
{
    throw Declined("This server can't do that");
}

const MessageRegistration testFunction("DebugTestFunction", &Decline);
const MessageRegistration testFunction2("DebugTestFunction2", &Decline);
const MessageRegistration testFunctionUber("DebugTestFunctionUber", &Decline);

} // namespace
