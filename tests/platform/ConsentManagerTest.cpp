/*
 * Checks the age limits of countries and the requests that register a new player's consent. The
 * fixture points the settings at a local server that writes down each request and replies with a
 * status chosen by the test. Create starts the registration, waits until no request is open and
 * returns what arrived, so a test compares the whole exchange as text.
 */
#include "platform/ConsentManager.h"

#include "data/Settings.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/web/WebRequest.h"
#include "platform/CoppaGdprCompliance.h"
#include "standin/LoopbackServer.h"
#include "tests/support/AwaitThat.h"

namespace
{

TEST(CoppaGdprComplianceTest, EachCountryHasItsAge)
{
    // Each age is tried from both sides: in FR a player of 14 is a minor and one of 15 is not.
    // Codes are matched in upper case, so "fr" gets 16 and no GDPR, just like a country outside
    // the list.
    const struct {
        std::string_view country;
        int age; ///< from which on players aren't minors
        bool isGdprCountry;
    } cases[] = {{"FR", 15, true},  {"DE", 16, true},  {"GB", 13, true}, {"CH", 13, true},
                 {"US", 16, false}, {"fr", 16, false}, {"", 16, false}};
    for (const auto& [country, age, isGdprCountry] : cases) {
        EXPECT_TRUE(CoppaGdprCompliance::IsMinor(age - 1, country)) << country;
        EXPECT_FALSE(CoppaGdprCompliance::IsMinor(age, country)) << country;
        EXPECT_EQ(CoppaGdprCompliance::IsGdprCountry(country), isGdprCountry) << country;
    }
}

class ConsentManagerTest : public testing::Test
{
protected:
    ConsentManagerTest()
    {
        World::Reset();
        Settings::Set("consentServiceAddress", "http://" + service.GetHost());
        Settings::Set("consentServiceKey", "k1");
        Settings::Set("consentPreferenceCentre", "centre");
        Settings::Set("consentPurposePrivacyPolicy", "p1");
        Settings::Set("consentPurposeDataSale", "p2");
    }

    /// Of all requests that a new player causes, a line for each.
    std::string Create(std::string_view status, const std::string& firstname = "Zoë \"Z\"")
    {
        answer = status;
        received.clear();
        ConsentManager::CreateDataSubject("zoe@a.example", firstname, "O\\Hara");
        // The second request starts only after the first is answered, so waiting for a single
        // reply would be too short.
        AwaitThat([] { return !WebRequest::IsAnyOpen(); });
        return received;
    }

private:
    // Both must stand above the server: its handler uses them, so they have to exist before it
    // starts and outlive it at the end.
    std::string answer, received; ///< the requests come one after the other, and nobody looks before the last is answered
    const LoopbackServer service{[this](const WebServerRequest& request, LoopbackConnection& connection) {
        // A missing header becomes "-", which shows that the two requests name the player in
        // different headers.
        const auto header = [&](const char* name) { return request.headers.contains(name) ? request.headers.at(name) : "-"; };
        received += fmt::format("{} {} {} {} {}\n", request.line, header("apikey"), header("datasubjectidentifier"), header("identifier"),
                                request.body);
        connection.Write(HttpAnswer(answer, "secret reply"));
    }};
};

TEST_F(ConsentManagerTest, NotesWhatANewPlayerAgreesTo)
{
    const LogCapture log;
    const std::string first = "POST /api/consentmanager/v1/datasubjects/dataelements HTTP/1.1 k1 zoe@a.example - "
                              R"({"dataElements":[{"name":"FirstName","value":"Zoë \"Z\""},{"name":"LastName","value":"O\\Hara"}]})"
                              "\n";
    EXPECT_EQ(Create("200 OK"), first + "PUT /api/consentmanager/v1/preferencecenters/centre/datasubjects/preferences HTTP/1.1 k1 - "
                                        R"(zoe@a.example {"Purposes":[{"Id":"p1"},{"Id":"p2"}]})"
                                        "\n");
    // When the first request fails, the preferences are not sent.
    EXPECT_EQ(Create("500 Error"), first);
    EXPECT_TRUE(log.Has("CreateDataSubject: status 500"));
    // The log may name the status, but not the player, the key or the text of the reply.
    for (const char* secret : {"zoe", "Zoë", "Hara", "k1", "reply"})
        EXPECT_FALSE(log.Has(secret)) << secret;

    const std::size_t lines = log.lines.size();
    // With logging off, even a failure adds no line.
    ConsentManager::loggingEnabled = false;
    Create("500 Error");
    EXPECT_EQ(log.lines.size(), lines);
}

TEST_F(ConsentManagerTest, SendsNothingWithoutAPrivateService)
{
    const LogCapture log;
    // Plain http is accepted for the local server of the fixture, but not for a public host name.
    Settings::Set("consentServiceAddress", "http://consent.example");
    EXPECT_EQ(Create("200 OK"), "");
    EXPECT_TRUE(log.Has("without https"));
    Settings::Set("consentServiceAddress", "");
    EXPECT_EQ(Create("200 OK"), "");
    // The one line comes from the attempt without https; the second attempt gives up silently.
    EXPECT_EQ(log.lines.size(), 1U);
}

} // namespace
