/*
 * Counts how often the GDPR question comes up, with a panel that replies from a script. Check()
 * runs one whole check and returns the number of questions. What the player accepted stays in the
 * preferences from one check to the next, so the steps of a test build on each other; the fixture
 * wipes them before and after.
 */
#include "flow/boot/ConsentCheck.h"

#include "data/PlayerPrefsHelper.h"
#include "engine/platform/Preferences.h"
#include "flow/boot/BootSettings.h"
#include "server/BootTweaks.h"
#include "tests/support/DeviceLocale.h"

namespace
{

class ConsentCheckTest : public testing::Test
{
protected:
    ConsentCheckTest()
    {
        World::Reset();
        Preferences::DeleteAll();
        settings = &SceneObject::Create("Settings").AddComponent<BootSettings>();
        PlayerPrefsHelper::profileID = "4711";
        ConsentCheck::panel = Bind([this](const std::string&, const std::string&, const std::vector<std::string>&) -> Task<int> {
            ++asked;
            const int answer = answers.empty() ? 0 : answers.back();
            if (!answers.empty())
                answers.pop_back();
            co_return answer;
        });
    }
    ~ConsentCheckTest() override { Preferences::DeleteAll(); }

    static void SetTweak(std::string_view countries, std::string_view page)
    {
        // The countries go in as ready JSON, so callers pass the quotes too. The page only ends
        // the privacy address; the terms stay the same.
        BootTweaks::Deserialize(fmt::format(
            R"({{"gdprCountries": [{0}], "gdprPrivacyURLMap": ["|https://a.example/{1}"], "gdprTermsURLMap": ["|https://b.example/"]}})",
            countries, page));
    }

    /// How often the player was asked.
    int Check()
    {
        asked = 0;
        const TaskHandle check = World::StartTask(ConsentCheck::GDPRCheck());
        // The panel replies without waiting, so the check has to end without a frame.
        EXPECT_FALSE(check.IsRunning());
        return asked;
    }

    BootSettings* settings;   ///< of this build
    std::vector<int> answers; ///< before he accepts, the last one first

private:
    const DeviceLocale locale{"fr_FR"};
    int asked = 0;
};

TEST_F(ConsentCheckTest, AsksAgainWhenThePagesChange)
{
    int seen = 0;
    ConsentCheck::given->Add(Bind([&](int views, double) { seen = views; }));
    SetTweak(R"("fr")", "1");
    // Taken from the back: 1, 2, 1, then 0 from the empty list, which accepts. That makes four
    // questions, while the views reported are 3.
    answers = {1, 2, 1};
    EXPECT_EQ(Check(), 4);
    EXPECT_EQ(seen, 3);
    EXPECT_TRUE(settings->supportGdpr);
    EXPECT_EQ(Check(), 0);
    // A new privacy page is enough to ask again, even with the same terms.
    SetTweak(R"("fr")", "2");
    EXPECT_EQ(Check(), 1);
    // Forcing asks although page 2 was accepted just now. It is off again below, so that only the
    // new profile can cause the last question.
    settings->gdprForceCheck = true;
    EXPECT_EQ(Check(), 1);
    PlayerPrefsHelper::profileID = "4712";
    settings->gdprForceCheck = false;
    EXPECT_EQ(Check(), 1) << "Another player hasn't accepted yet";
}

TEST_F(ConsentCheckTest, AsksOnlyWhereItMust)
{
    // The device is set to fr_FR, which neither entry matches.
    SetTweak(R"("de", "GB")", "1");
    EXPECT_EQ(Check(), 0);
    EXPECT_FALSE(settings->supportGdpr);
    BootTweaks::Deserialize(R"({"gdprCountries": ["*"]})");
    EXPECT_EQ(Check(), 0) << "There are no pages";

    SetTweak(R"("*")", "1");
    PlayerPrefsHelper::WriteString("gdprURL_FR", "yes"); // He accepted when there was one page.
    EXPECT_EQ(Check(), 0);
    // The old "yes" counts for the page of today, whose address is now stored in its place. That
    // is why page 2 asks again below.
    EXPECT_EQ(PlayerPrefsHelper::ReadString("gdprPrivacyURL_FR", ""), "https://a.example/1");
    SetTweak(R"("*")", "2");
    EXPECT_EQ(Check(), 1);
}

} // namespace
