/*
 * Answers requests for texts by key from the table of one current language. The loading functions
 * fill languages with a table per language id, and SetLanguage then makes one of them current,
 * which Msg reads and Append adds to. This state is static and shared by the whole program, so a
 * language has to be loaded before texts are asked for. Msg passes the key through the remaps
 * first, and the forms with values, MsgPlatform and TokenisedMsg work on what it returns.
 */
#include "ui/text/TextManager.h"

#include "data/DataFileProvider.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/platform/Preferences.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/TextTable.h"
#include "ui/text/TextTokens.h"

namespace
{

using Database = Map<std::string, TextManager::Texts>;

} // namespace

void TextManager::Init()
{
    languages->clear();
    (*languages)["en"] = std::make_shared<TextTable>();
    // Comes after the table is made, because SetLanguage ignores an id that has none.
    SetLanguage("en");
}

void TextManager::Load(std::string_view database)
{
    // Parsed before the old languages are cleared, so that an exception leaves them in place.
    const auto loaded = FromJson<Database>(database, {.file = "the texts"});
    languages->clear();
    for (const auto& [id, texts] : loaded)
        ((*languages)[id] = std::make_shared<TextTable>())->Add(texts);
    // Without "en" in the database this does nothing, and language goes on holding its earlier
    // table.
    SetLanguage("en");
    gameTextLoaded = true;
}

void TextManager::Load(const Texts& texts, std::string_view languageId)
{
    const auto table = std::make_shared<TextTable>();
    table->Add(texts);
    languages->clear();
    (*languages)[languageId] = table;
    SetLanguage(languageId);
    gameTextLoaded = true;
}

void TextManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile("TolvoLocalisedText.JSON", Bind([](const std::string& database) { Load(database); }));
}

void TextManager::LoadFromNamedResource(std::string_view name)
{
    const std::string file = fmt::format("{}.json", name.empty() ? "LocalisedTextJson" : name);
    if (const auto database = Files::Read(Files::packageFolder / "texts" / file))
        Load(*database);
}

void TextManager::ValidateGameText(std::string_view fallbackResource)
{
    // Init leaves the flag unset, so the fallback is still loaded after it. Unload doesn't reset
    // the flag, so nothing is loaded again then.
    if (!gameTextLoaded)
        LoadFromNamedResource(fallbackResource);
}

void TextManager::ForceLoadMinimalTextRaw(std::string_view database)
{
    LanguageManager* manager = LanguageManager::Instance();
    manager->InitStatics();
    Load(database);
    // Load has already chosen "en" where the database has it, and that stays if this language has
    // no table.
    SetLanguage(manager->TextDBKeyFromSystemLanguage(Preferences::GetText("UIGameLanguageCode", manager->SystemLanguage())));
}

void TextManager::Append(std::string_view database)
{
    const auto loaded = FromJson<Database>(database, {.file = "more texts"});
    if (const Texts* texts = loaded.TryGet(*selectedLanguageId))
        Append(*texts);
}

void TextManager::Append(const Texts& texts)
{
    // The table is shared with languages, so the additions are still there after a change to
    // another language and back. After Unload there is no table, and the texts are dropped.
    if (*language)
        (*language)->Add(texts);
}

void TextManager::SetLanguage(std::string_view id)
{
    if (const auto* found = languages->TryGet(id)) {
        // A share of the table, which therefore outlives a later clearing of languages.
        language = *found;
        selectedLanguageId = std::string(id);
    }
}

void TextManager::Unload()
{
    // The tables and selectedLanguageId stay, so SetLanguage can bring a language back without
    // loading.
    language = nullptr;
}

std::string TextManager::Msg(std::string_view key)
{
    if (!*language)
        return fmt::format("TextManager.Msg(\"{}\") : no language set!", key);
    // Followed for one step only: with "A" to "B" and "B" to "C", asking for "A" gives the text of
    // "B". If that is missing, the caller sees "B", not "A".
    if (const std::string* other = dicMsgKeyRemap->TryGet(key))
        key = *other;
    const std::string_view* text = (*language)->TryGet(key);
    return std::string(text ? *text : key);
}

std::string TextManager::Msg(std::string_view key, std::initializer_list<std::pair<std::string_view, std::string_view>> values)
{
    std::string text = Msg(key);
    // The pairs are applied one after the other to the whole text, so a later token is also
    // replaced within a value that was put in before.
    for (const auto& [token, value] : values)
        ReplaceAll(text, token, value);
    return text;
}

std::string TextManager::Fill(std::string_view text, std::initializer_list<std::string> arguments)
{
    // Built in a single pass, so braces within an argument are not read as places. With the
    // argument "5", "{{0}} {0}" becomes "{0} 5".
    std::string filled;
    for (std::size_t place = 0; place < text.size(); ++place) {
        const char character = text[place];
        if ((character == '{' || character == '}') && text.substr(place + 1).starts_with(character)) {
            filled += character; // Doubled, it stands for itself.
            ++place;
            continue;
        }
        const std::size_t end = character == '{' ? text.find('}', place) : text.npos;
        const auto number = end != text.npos ? FromText<std::uint32_t>(text.substr(place + 1, end - place - 1)) : std::nullopt;
        // A place with no number, or one beyond the arguments, stays in the text as it is: "{2}"
        // with two arguments.
        if (number && *number < arguments.size()) {
            filled += arguments.begin()[*number];
            // On the closing brace, which the loop's step then passes.
            place = end;
        } else {
            filled += character;
        }
    }
    return filled;
}

std::string TextManager::MsgPlatform(std::string_view key)
{
    const std::string ownKey = fmt::format("{}_ANDROID", key);
    // Has to be checked first, since Msg would return the longer key itself if it had no text.
    return Msg(GetHasMessage(ownKey) ? ownKey : key);
}

bool TextManager::GetHasMessage(std::string_view key)
{
    // Remaps are not followed here, unlike in Msg.
    return *language && (*language)->TryGet(key);
}

bool TextManager::HasLocalMessages()
{
    return *language && !(*language)->IsEmpty();
}

void TextManager::RegisterTokenDelegate(std::string_view token, TokenDelegate replace)
{
    (*tokenDelegates)[token] = std::move(replace);
}

void TextManager::RemoveTokenDelegate(std::string_view token)
{
    tokenDelegates->erase(token);
}

std::string TextManager::TokenisedMsg(std::string_view key)
{
    std::string text = Msg(key);
    // A delegate is called once however often its token occurs, and not at all if it is absent. It
    // gets the key that the caller gave, before any remap. Tokens in its result are replaced too
    // if their turn is still to come.
    for (const auto& [token, replace] : *tokenDelegates)
        if (text.find(token) != text.npos)
            ReplaceAll(text, token, replace(token, key));
    return text;
}

void TextManager::SetMsgKeyRemaps(const std::vector<std::string>& keys, const std::vector<std::string>& values)
{
    if (keys.size() != values.size())
        return;
    // Two empty lists therefore remove the remaps. Of a key that comes twice, the later value
    // counts.
    dicMsgKeyRemap->clear();
    for (std::size_t i = 0; i < keys.size(); ++i)
        (*dicMsgKeyRemap)[keys[i]] = values[i];
}
