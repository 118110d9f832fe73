#include "ui/text/TextManager.h"

#include "data/DataFileProvider.h"
#include "engine/Json.h"

void TextManager::Load(std::string_view database)
{
    auto loaded = FromJson<Map<std::string, Texts>>(database, {.file = "the texts"});
    languages->clear();
    for (auto& [id, texts] : loaded)
        (*languages)[id] = std::make_shared<const Texts>(std::move(texts));
    SetLanguage("en");
}

void TextManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile("TolvoLocalisedText.JSON", Bind(&Load));
}

void TextManager::SetLanguage(std::string_view id)
{
    if (const auto* found = languages->TryGet(id))
        language = *found;
}

std::string TextManager::Msg(std::string_view key)
{
    if (!*language)
        return fmt::format("TextManager.Msg(\"{}\") : no language set!", key);
    const std::string* text = (*language)->TryGet(key);
    return text ? *text : std::string(key);
}

std::string TextManager::Msg(std::string_view key, std::initializer_list<std::pair<std::string_view, std::string_view>> values)
{
    std::string text = Msg(key);
    for (const auto& [token, value] : values)
        for (std::size_t place = 0; (place = text.find(token, place)) != text.npos; place += value.size())
            text.replace(place, token.size(), value);
    return text;
}
