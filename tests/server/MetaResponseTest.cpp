#include "server/MetaResponse.h"

#include "data/Settings.h"
#include "engine/World.h"
#include "tests/support/ServerReply.h"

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
    EXPECT_EQ(JsonValue(MetaResponse(SealReply(R"({"b": 1, "a": [2]})")).data).ToText(), "[1,[2]]");
}

TEST_F(MetaResponseTest, RefusesEverythingElse)
{
    EXPECT_EQ(FailureOf(""), "No data in response");
    EXPECT_EQ(FailureOf("[]"), "Bad response");
    EXPECT_EQ(FailureOf(std::string(16, 'x')), "Bad response");
    const std::string reply = SealReply("[]");
    for (std::size_t i = 0; i < reply.size(); ++i) {
        std::string changed = reply;
        changed[i] ^= 1;
        EXPECT_EQ(FailureOf(changed), "Bad response") << i;
    }
    EXPECT_NE(FailureOf(SealReply("[")), "none");
    EXPECT_NE(FailureOf(SealReply("7")), "none");
}
