/*
 * Checks that a sealed reply opens into a list of values, and that one which was changed, cut
 * short or holds no list ends in an exception. Opening takes its keys from the loaded settings, so
 * the fixture loads them before a test begins.
 */
#include "server/MetaResponse.h"

#include "data/Hex.h"
#include "data/Settings.h"
#include "engine/World.h"
#include "standin/ServerReply.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

class MetaResponseTest : public testing::Test
{
protected:
    MetaResponseTest()
    {
        World::Reset();
        Settings::Load("sample/settings.json");
    }

    static std::string FailureOf(const std::string& body)
    {
        try {
            const MetaResponse response(body);
            return "none";
        } catch (const std::runtime_error& error) {
            return error.what();
        }
    }
};

} // namespace

TEST_F(MetaResponseTest, OpensWhatTheServerSealed)
{
    EXPECT_EQ(JsonValue(MetaResponse(SealReply(R"([{"CID": 0}, "d\u00e9 )"
                                               "\xE9\"]"))
                            .data)
                  .ToText(),
              R"([{"CID":0},"dé ?"])");
    // An object gives the list of its values in the order written; sorting by key would put [2]
    // first.
    EXPECT_EQ(JsonValue(MetaResponse(SealReply(R"({"b": 1, "a": [2]})")).data).ToText(), "[1,[2]]");
}

TEST_F(MetaResponseTest, ReadsTheFormThatTheServerWrites)
{
    const TemporaryFolder folder;
    Files::Replace(folder.path / "settings.json", R"({
        "serverMessageKey": "000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f",
        "serverMessageVector": "101112131415161718191a1b1c1d1e1f",
        "serverAuthenticationKey": "a0a1a2a3a4a5a6a7a8a9aaabacadaeaf"})");
    Settings::Load(folder.path / "settings.json");
    // Made from "[7]" with openssl and python's hmac.
    const std::string reply = FromHex("71f69ba42ca7671605469fa035597b4c1bbb151b7cf4cce598b1d1e30503452c").value();
    EXPECT_EQ(MetaResponse(reply).data, JsonValue::List{7});
}

TEST_F(MetaResponseTest, RefusesEverythingElse)
{
    EXPECT_EQ(FailureOf(""), "No data in response");
    EXPECT_EQ(FailureOf("[]"), "Bad response");
    // Sixteen bytes have room for the authentication code alone, with no cipher text before it.
    EXPECT_EQ(FailureOf(std::string(16, 'x')), "Bad response");
    const std::string reply = SealReply("[]");
    // One flipped bit at any place, in the cipher text or in the code behind it, must be noticed.
    for (std::size_t i = 0; i < reply.size(); ++i) {
        std::string changed = reply;
        changed[i] ^= 1;
        EXPECT_EQ(FailureOf(changed), "Bad response") << i;
    }
    // These are sealed correctly, so they fail later, as broken JSON and as a number in place of a
    // list.
    EXPECT_NE(FailureOf(SealReply("[")), "none");
    EXPECT_NE(FailureOf(SealReply("7")), "none");
}
