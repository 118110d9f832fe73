// What no game sends, in every message that the server knows.
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/RequestHandle.h"
#include "server/ServerDataManager.h"
#include "standin/MessageRegistration.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;
using Ids = CardMessage::Ids;

// Keeps one server with sample players and content, to which an honest and a lying player log in.
// Describe is compared for exact equality, CountMoney only for not growing.
class LyingClientsTest : public StandInTest
{
protected:
    LyingClientsTest()
    {
        for (const char* file : {"Players.json", "Cartels.json"})
            std::filesystem::copy_file(fmt::format("sample/server/{}", file), serverFolder.path / "content/server" / file,
                                       std::filesystem::copy_options::overwrite_existing);
        // Unlike the two files above, these are copied without an option, so copy_file would throw
        // if the folder held one of them already.
        for (const char* file : {"LeaderBoards.JSON", "Campaign.JSON", "PVPMatchDefs1v1.JSON", "LBEvents.JSON", "Purchase.JSON",
                                 "FriendBar.JSON", "StarBar.JSON"})
            std::filesystem::copy_file(fmt::format("sample/data/{}", file), serverFolder.path / "content/data" / file);
        RestartServer(); // The made-up players come with the server.
        MetaConstsManager::isLoaded = true;
    }

    /// The public id of who plays now; empty if he can't log in.
    static std::string Boot()
    {
        // The lie before may have left an error behind, so it is cleared first and this login is
        // judged by itself.
        ServerDataManager::Instance()->ClearServerError();
        ProfileManager::Instance()->BootReset();
        const auto boot = World::StartTask(ServerBoot::BootServer({}));
        Await(boot);
        // The result has to be there and has to test false; a boot without a result counts as a
        // failure too.
        return boot.GetResult() && !*boot.GetResult() ? ProfileManager::Instance()->GetAnalID().Text() : "";
    }
    /// What a player owns, and who he is.
    std::string Describe(const std::string& player) const
    {
        const ServerPlayer* known = server->GetPlayers().FindPublic(player);
        // If a lie made the server forget the player, this would become empty and so differ from
        // the text taken before.
        return known ? JsonValue(known->profile).ToText() + ToJson(known->cards) : "";
    }
    // The player must be known to the server, as the result of the search is dereferenced
    // unchecked.
    std::int64_t CountMoney(const std::string& player) const
    {
        const ServerPlayer& known = *server->GetPlayers().FindPublic(player);
        return known.GetAmount("commodityCash") + known.GetAmount("commodityHard") + known.GetAmount("commodityTrophy");
    }
};

// Sends five lies in each registered type but the skipped ones. After each, the liar may not be
// richer, the victim must be the same to the letter, and the liar must still be able to log in.
TEST_F(LyingClientsTest, HarmNobodyAndGetNothing)
{
    const auto joinCartel = [] { Await(*SendRequest("JoinCartel", {.u = Ids{MetaID("cartelOwls")}})); };
    const std::string victim = Boot();
    joinCartel();
    // Without the stored identity the next boot makes somebody new, which the ASSERT on the two
    // ids confirms.
    PlayerIdentity::DeleteUIDFile();
    const std::string liar = Boot();
    joinCartel(); // Where he has no rank.
    ASSERT_TRUE(!victim.empty() && !liar.empty() && victim != liar);
    ASSERT_EQ(server->GetPlayers().FindPublic(liar)->GetText("CartelUID"), "cartelOwls");
    // Taken after both have joined the cartel, so that joining doesn't count as a change.
    const std::string before = Describe(victim);

    constexpr std::int32_t least = std::numeric_limits<std::int32_t>::min(), most = std::numeric_limits<std::int32_t>::max();
    // Texts(9, x) in parentheses means nine copies, while Ids{x, y} in braces lists its members.
    // With nine texts and numbers, a handler that reads several finds something in each place.
    const CardMessage lies[] = {
        {.s = Texts(9, "<size=900>" + victim), .i = Numbers(9, -1), .u = Ids(3, MetaID(victim))},
        {.s = Texts(9, std::string(10'000, 'a')), .i = Numbers(9, most), .u = Ids{MetaID(victim), MetaID(liar)}},
        {.s = Texts(9, "nan"), .i = Numbers(9, least), .u = Ids{MetaID("")}},
        // A game would send such, but not this player's.
        {.s = Texts(9, MetaUTF8String::Encode("Rude")), .i = Numbers(9, 4), .u = Ids{MetaID(victim), MetaID(liar)}},
        {.s = Texts(9, MetaUTF8String::Encode("Rude")), .i = Numbers(9, 1), .u = Ids{MetaID(victim), MetaID(liar)}}};
    // The types come from the registration itself, so a new message is tried here without a change
    // to this test.
    for (const std::string& type : MessageRegistration::GetTypes()) {
        if (type.starts_with("Test") || type.starts_with("Debug")) // Such as other tests have, or only testers may send.
            continue;
        for (const CardMessage& lie : lies) {
            // Measured anew for each lie: some are granted and cost something, and a later gain
            // must not hide behind an earlier loss.
            const std::int64_t money = CountMoney(liar);
            const auto request = SendRequest(type, lie);
            Await(*request);
            if (type != "UpdateLootDrop") // The supply drop is really his.
                EXPECT_LE(CountMoney(liar), money) << type;
            // Fatal, because once the victim has changed, the comparison would fail for the types
            // that follow as well.
            ASSERT_EQ(Describe(victim), before) << type;
            // An empty id would mean that he can't log in, another one that he has lost his
            // profile. Booting also clears the error before the next lie.
            if (request->ResponseError())
                ASSERT_EQ(Boot(), liar) << type << " has locked him out.";
        }
    }
}

} // namespace
