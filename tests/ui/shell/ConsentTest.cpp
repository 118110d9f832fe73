/*
 * Runs the two questions a player meets at the start: the terms, asked in the booted game, and the
 * adverts, asked by a popup that is built alone from its template. The first tests restart the
 * program over the same preferences file to see what is remembered, and put a recorder in place of
 * the analytics client. The advert tests talk to a local server whose reply they set, and build
 * the popup anew for each start they imitate.
 */
#include "data/Settings.h"
#include "engine/Assets.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/platform/Application.h"
#include "engine/platform/Preferences.h"
#include "engine/web/WebRequest.h"
#include "standin/LoopbackServer.h"
#include "tests/support/AnalyticsRecorder.h"
#include "tests/support/DeviceLocale.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/AdConsentPopup.h"
#include "ui/shell/GDPRDialog.h"
#include "ui/text/LanguageManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

class ConsentTest : public ProgramTest
{
protected:
    const DeviceLocale locale{"de_DE"};
};

TEST_F(ConsentTest, APlayerReadsAndAcceptsOnce)
{
    // The preferences are kept in a file of the test's folder, so the second start below can read
    // what the first one saved.
    Preferences::Load(folder.path / "preferences.json");
    Start();
    AwaitThat(&GDPRDialog::IsActive);
    Run(0.1f);
    const auto& panel = *World::FindObject<GDPRDialog>();
    const Rect text = UIHelper::GetRegionRect(*panel.uiTextBlockBody);
    const Rect terms = UIHelper::GetRegionRect(*panel.buttonTerms->GetUI());
    const Rect privacy = UIHelper::GetRegionRect(*panel.buttonPrivacy->GetUI());
    // The links are buttons laid over words of the body text, so their centres must lie inside it.
    for (const Rect& link : {terms, privacy}) {
        EXPECT_TRUE(text.Contains(link.GetCenter()));
        EXPECT_GT(link.width, 3 * link.height) << "It covers some words";
    }
    EXPECT_LT(terms.y, privacy.y);

    Touch("Button: Privacy");
    EXPECT_EQ(*Application::lastOpened, "https://tolvo.example/privacy");
    Touch("Button: Terms");
    EXPECT_EQ(*Application::lastOpened, "https://tolvo.example/terms");
    // Reading either page leaves the question open; only Accept closes it.
    EXPECT_TRUE(GDPRDialog::IsActive());
    Touch("Button: Accept");
    EXPECT_FALSE(GDPRDialog::IsActive());
    AwaitMenu();

    BeginAnew();
    Preferences::Load(folder.path / "preferences.json");
    Start();
    // Waiting for either outcome lets a dialog that wrongly returns end the wait at once, and the
    // next line then names the failure.
    AwaitThat([] { return GDPRDialog::IsActive() || *currentMenuMode == MenuModes::map; });
    EXPECT_FALSE(GDPRDialog::IsActive());
}

TEST_F(ConsentTest, NobodyHearsOfHimBeforeHeAccepts)
{
    Preferences::Load(folder.path / "preferences.json");
    const auto service = std::make_shared<AnalyticsRecorder>();
    // The recorder has to be in place before Start, or the events of the boot would go past it.
    ZubAmplitude::client = service;
    Start();
    AwaitThat(&GDPRDialog::IsActive);
    Run(1);
    EXPECT_TRUE(service->userIds.empty() && service->events.empty() && service->batches.empty());
    Touch("Button: Accept");
    AwaitMenu();
    // Events from before the answer are held back and sent after it, so the first of the game's
    // flow must still be the start of the boot.
    const auto first = std::ranges::find(service->events, "zub_game_flow", &AnalyticsRecorder::SentEvent::name);
    ASSERT_NE(first, service->events.end());
    EXPECT_EQ(JsonValue(first->parameters)["event_type"], JsonValue("startBoot")) << "All that has waited comes.";
    EXPECT_NE(service->Find("gdpr_popup_shown"), nullptr);
    EXPECT_NE(service->Find("gdpr_popup_accepted"), nullptr);
}

/// The question about adverts, without the rest of the game.
class AdConsentTest : public ConsentTest
{
protected:
    AdConsentTest()
    {
        Preferences::DeleteAll();
        Settings::Set("consentTextsAddress", "http://" + service.GetHost());
    }

    /// As the program's next start makes it.
    AdConsentPopup& MakePopup()
    {
        // The old popup goes first, so that just one exists. What the service sent earlier has to
        // come back from storage.
        if (popup)
            World::DestroyImmediate(&popup->GetSceneObject());
        popup = &World::Instantiate(*Assets::Load<SceneObject>("templates/boot/AdConsent.json")).RequireComponent<AdConsentPopup>();
        // This frame lets the popup begin its request. Without it no request might be open yet,
        // and the wait below would end too early.
        World::Frame(0);
        AwaitThat([] { return !WebRequest::IsAnyOpen(); });
        return *popup;
    }
    // Each call is another start, so two calls in a row show what is kept between them.
    std::string GetHeader() { return MakePopup().uiTextBlockHeader->GetText(); }

    // While the reply is empty the server answers with an error. The first line of each request is
    // added to the other string until a test clears it.
    std::string reply, requested;

private:
    Ref<AdConsentPopup> popup;
    // The server is declared after the strings its answers use, so it is built after them and
    // destroyed before them.
    const LoopbackServer service{[this](const WebServerRequest& request, LoopbackConnection& connection) {
        requested += request.line + "\n";
        connection.Write(reply.empty() ? HttpAnswer("500 Error", "") : HttpAnswer("200 OK", reply));
    }};
};

TEST_F(AdConsentTest, TakesNewerTextsOnceADay)
{
    const LogCapture log;
    EXPECT_EQ(GetHeader(), "Werbung für dich");
    EXPECT_EQ(requested, "GET /prod/getconsenttranslations?lastUpdate=1&lang=GERMAN HTTP/1.1\n");
    // The body is JSON inside a JSON string, hence the double escapes. It has no German text, so
    // the DEFAULT one is shown.
    reply =
        R"({"statusCode": 200, "body": "{\"lastUpdated\": \"7\", \"texts\": [{\"language\": \"DEFAULT\", \"header\": \"A \\\"b\\\"\\nc\"}]}"})";
    EXPECT_EQ(GetHeader(), "A \"b\"\nc") << "The service had failed before, so it was asked again";
    requested.clear();
    EXPECT_EQ(GetHeader(), "A \"b\"\nc");
    EXPECT_EQ(requested, "");

    // None of these brings texts: one lacks them, one has no body and one is not JSON. The old
    // text stays, and so does its number: even after the reply with 8, the next request says 7.
    for (const char* useless : {R"({"statusCode": 200, "body": "{\"lastUpdated\": \"8\"}"})", R"({"statusCode": 204})", "<html>"}) {
        reply = useless;
        requested.clear();
        // A day in milliseconds, after which the service may be asked again.
        Time::unixStart += 86'400'000;
        EXPECT_EQ(GetHeader(), "A \"b\"\nc") << useless;
        EXPECT_EQ(requested, "GET /prod/getconsenttranslations?lastUpdate=7&lang=GERMAN HTTP/1.1\n");
    }
    locale.Set("nb_NO"); // The system knows two written forms of Norwegian, the service one.
    Time::unixStart += 86'400'000;
    GetHeader();
    EXPECT_NE(requested.find("&lang=NORWEGIAN "), std::string::npos);
    locale.Set("de_DE");
    // A stored file that cannot be read must not leave the popup empty; the built-in German text
    // returns.
    Files::Replace(folder.path / "AdConsentTranslations.json", "{");
    EXPECT_EQ(GetHeader(), "Werbung für dich");
}

TEST_F(AdConsentTest, AsksWhereItMust)
{
    const struct {
        const char* locale;
        bool asks, agrees;
    } cases[] = {{"de_DE", true, true}, {"en_GB", true, false}, {"en_US", false, true}, {"en", true, true}};
    for (const auto& [place, asks, agrees] : cases) {
        SCOPED_TRACE(place);
        locale.Set(place);
        // The answer of the case before would otherwise count for this one.
        Preferences::DeleteAll();
        const AdConsentPopup& popup = MakePopup();
        int closed = 0;
        const auto show = [&] { AdConsentPopup::Show(Bind([&] { ++closed; })); };
        show();
        // Where nothing is asked, the callback runs within Show, so the count is 1 already. Where
        // the popup asks, it is 0 until a button is released.
        EXPECT_EQ(closed, !asks);
        ASSERT_EQ(popup.window->IsActive(), asks);
        if (asks)
            (agrees ? popup.buttonOptIn : popup.buttonOptOut)->GetUIButton()->ForceReleaseEvent();
        EXPECT_EQ(closed, 1);
        EXPECT_EQ(AdConsentPopup::HasGrantedConsent(), agrees);
        World::Frame(0);
        show();
        // The answer is remembered, so a second Show calls back at once in every case.
        EXPECT_EQ(closed, 2);
    }
}

TEST_F(AdConsentTest, SpeaksLikeTheGameIfTheDeviceTellsNoLanguage)
{
    locale.Set("C");
    const AdConsentPopup& popup = MakePopup();
    EXPECT_EQ(popup.uiTextBlockHeader->GetText(), "Adverts for you");
    LanguageManager::Instance()->SetLanguageDic({{"German", {.languageName = "German", .languageCodeISO = "de", .isSupported2 = 1}}});
    LanguageManager::Instance()->SetLanguage("German");
    // The popup was built while the text was English. The language is chosen again when it is
    // shown, so no new popup is needed.
    AdConsentPopup::Show({});
    EXPECT_EQ(popup.uiTextBlockHeader->GetText(), "Werbung für dich");
}

TEST(AdConsentTextTest, HasOneForEachLanguage)
{
    const AdConsentPopup::ConsentText texts{
        .lastUpdated = "1",
        .texts = {{.language = "DEFAULT", .header = "1"}, {.language = "FRENCH", .header = "2"}, {.language = "DEFAULT", .header = "3"}}};
    EXPECT_EQ(texts.Choose("FRENCH").header, "2");
    // With no text for the language the last DEFAULT wins, here "3" and not "1". Without a
    // DEFAULT, a text in another language is still better than none.
    EXPECT_EQ(texts.Choose("GERMAN").header, "3");
    const AdConsentPopup::ConsentText french{.texts = {{.language = "FRENCH", .header = "2"}}};
    EXPECT_EQ(french.Choose("GERMAN").header, "2");
}

} // namespace
