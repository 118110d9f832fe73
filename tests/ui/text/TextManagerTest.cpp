/*
 * Checks the texts that TextManager holds for the whole program: which language is current, what
 * loading, appending and unloading do to it, and how a text is found and filled. Tests reset the
 * world first, so that no language, remap or delegate carries over. Msg gives back the key when
 * there is no text for it, which many checks rely on to tell a missing text from a found one.
 */
#include "ui/text/TextManager.h"

#include "engine/Json.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

TEST(TextManagerTest, FindsTextsInTheCurrentLanguage)
{
    World::Reset();
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "TextManager.Msg(\"TX_TAP\") : no language set!");
    // English becomes current although German comes first and nobody has chosen yet.
    TextManager::Load(R"({"de": {"TX_TAP": "Tippen"}, "en": {"TX_TAP": "Tap", "TX_TIMES": "<N> or <N> of <MOST>"}})");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tap");
    // <N> is replaced by itself, which would never end if the new text were searched again.
    EXPECT_EQ(TextManager::Msg("TX_TIMES", {{"<N>", "<N>"}, {"<MOST>", "9"}}), "<N> or <N> of 9");
    TextManager::SetLanguage("de");
    // There are no texts for fr, so German stays current.
    TextManager::SetLanguage("fr");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tippen");
    // A text that German lacks isn't borrowed from English.
    EXPECT_EQ(TextManager::Msg("TX_TIMES"), "TX_TIMES");
}

TEST(TextManagerTest, KeepsWhatItHasUntilThereIsBetter)
{
    World::Reset();
    TextManager::Load(R"({"en": {"TX_TAP": "Tap"}})");
    // A failed load must leave the present texts whole, whether a value has the wrong type or
    // there is no JSON at all.
    EXPECT_THROW(TextManager::Load(R"({"en": {"TX_TAP": 1}})"), JsonError);
    EXPECT_THROW(TextManager::Load(""), JsonError);
    TextManager::SetLanguage("en");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tap");
    TextManager::Load(R"({"de": {"TX_TAP": "Tippen"}})");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tap") << "Nobody chose the other language yet.";
}

TEST(TextManagerTest, ChangesTheCurrentLanguageAlone)
{
    World::Reset();
    TextManager::Load(R"({"en": {"TX_TAP": "Tap", "TX_OK": "Tap"}, "de": {"TX_TAP": "Tippen"}})");
    // Only the part for the current language is merged in. English gets Click and keeps TX_OK,
    // while German still has Tippen further down.
    TextManager::Append(R"({"de": {"TX_TAP": "Klick"}, "en": {"TX_TAP": "Click"}})");
    TextManager::Append(R"({"fr": {"TX_TAP": "Clic"}})");
    TextManager::Append({{"TX_NEW", "New"}});
    EXPECT_EQ(TextManager::Msg("TX_TAP") + TextManager::Msg("TX_OK") + TextManager::Msg("TX_NEW"), "ClickTapNew");
    // Unload takes the texts out of use, but SetLanguage can still bring back German from what was
    // loaded.
    TextManager::Unload();
    EXPECT_FALSE(TextManager::HasLocalMessages());
    TextManager::SetLanguage("de");
    EXPECT_EQ(TextManager::Msg("TX_TAP") + TextManager::Msg("TX_NEW"), "TippenTX_NEW");

    TextManager::Load({{"TX_TAP", "Toucher"}}, "fr");
    // After a load for fr alone there is no German to change to, so fr stays current.
    TextManager::SetLanguage("de");
    EXPECT_EQ(TextManager::GetLanguage(), "fr");
    TextManager::Append(R"({"fr": {"TX_OK": "Oui"}})");
    EXPECT_EQ(TextManager::Msg("TX_TAP") + TextManager::Msg("TX_OK"), "ToucherOui");
}

TEST(TextManagerTest, PutsArgumentsInPlaceOfNumbers)
{
    World::Reset();
    // Without a language Msg would only complain. With one but no texts it uses the key itself, so
    // the patterns below can be passed as keys.
    TextManager::Init();
    // Double braces give plain ones. A number without an argument, such as {2} with two arguments,
    // and broken braces stay as written.
    for (const auto& [text, filled] : {std::pair("{1}{0}{1}", "7x7"), {"{{0}} {0}", "{0} x"}, {"{2} {} {x} {0", "{2} {} {x} {0"}})
        EXPECT_EQ(TextManager::Msg(text, "x", 7), filled);
}

TEST(TextManagerTest, FindsOtherTextsForKeysAndTokens)
{
    World::Reset();
    TextManager::Load(R"({"en": {"TX_A": "<TAP> and <TAP>", "TX_A_ANDROID": "Android", "TX_B": "B", "TX_TAP": "<Tap>!"}})");
    EXPECT_EQ(TextManager::MsgPlatform("TX_A"), "Android");
    EXPECT_EQ(TextManager::MsgPlatform("TX_B"), "B");

    // The delegate is asked once and its answer serves both places. The answer is expanded in
    // turn: <TAP> gives <Tap>!TX_A, and its <Tap> then becomes Tap.
    int calls = 0;
    TextManager::RegisterTokenDelegate("<TAP>", Bind([&](std::string_view, std::string_view key) {
                                           ++calls;
                                           return TextManager::Msg("TX_TAP") + std::string(key);
                                       }));
    TextManager::RegisterTokenDelegate("<Tap>", Bind([](std::string_view, std::string_view) { return std::string("Tap"); }));
    EXPECT_EQ(TextManager::TokenisedMsg("TX_A"), "Tap!TX_A and Tap!TX_A");
    EXPECT_EQ(calls, 1);
    TextManager::RemoveTokenDelegate("<Tap>");
    EXPECT_EQ(TextManager::TokenisedMsg("TX_A"), "<Tap>!TX_A and <Tap>!TX_A");

    // Remaps aren't followed further: TX_A shows the text of TX_B, although TX_B itself leads to
    // TX_MISSING. The second call has a key without a target and changes nothing.
    TextManager::SetMsgKeyRemaps({"TX_A", "TX_B"}, {"TX_B", "TX_MISSING"});
    TextManager::SetMsgKeyRemaps({"TX_A"}, {});
    EXPECT_EQ(TextManager::Msg("TX_A") + TextManager::Msg("TX_B"), "BTX_MISSING");
    // This looks for TX_B itself, not for the key that it is mapped to.
    EXPECT_TRUE(TextManager::GetHasMessage("TX_B"));
}

TEST(TextManagerTest, LoadsFallbacksOnlyWhileThereAreNoTexts)
{
    World::Reset();
    const TemporaryPackageFolder folder;
    Files::Replace(Files::packageFolder / "texts/Minimal.json", R"({"en": {"TX_TAP": "Minimal"}})");
    TextManager::Init();
    EXPECT_THROW(TextManager::Load("no texts"), JsonError);
    // A fallback without a file mustn't throw; Msg goes on giving back the key.
    TextManager::ValidateGameText("Missing");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "TX_TAP");
    TextManager::ValidateGameText("Minimal");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Minimal");
    TextManager::Load(R"({"en": {"TX_TAP": "Tap"}})");
    TextManager::ValidateGameText("Minimal");
    EXPECT_EQ(TextManager::Msg("TX_TAP"), "Tap");
}
