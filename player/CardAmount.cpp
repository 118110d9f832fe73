/*
 * Reads and writes the short texts "id:value" in which amounts and effects of cards are given.
 * SplitAmount does the cutting for all the readers, which then turn the second part into a number
 * or keep it as text. What can't be read gives an empty optional and no error.
 */
#include "player/CardAmount.h"

#include "engine/Map.h"
#include "engine/NumberText.h"
#include "player/ProfileManager.h"

std::optional<std::pair<std::string_view, std::string_view>> SplitAmount(std::string_view text)
{
    const std::size_t colon = text.find(':');
    // Exactly one colon is allowed, so "a:b:c" gives nothing. The parts are views into the text
    // and mustn't outlive it.
    if (colon == text.npos || text.find(':', colon + 1) != text.npos)
        return std::nullopt;
    return std::pair(text.substr(0, colon), text.substr(colon + 1));
}

std::optional<CardAmount> CardAmount::Read(std::string_view text)
{
    const auto parts = SplitAmount(text);
    const std::optional<std::int64_t> count = parts ? FromText<std::int64_t>(parts->second) : std::nullopt;
    return count ? std::optional(CardAmount{parts->first, *count}) : std::nullopt;
}

std::optional<CardAmount> CardAmount::ReadFirst(const std::vector<std::string>& texts)
{
    return texts.empty() ? std::nullopt : Read(texts.front());
}

std::string CardAmount::ToText() const
{
    return fmt::format("{}:{}", friendlyID, count);
}

std::optional<CardEffect> CardEffect::Read(std::string_view text)
{
    const auto parts = SplitAmount(text);
    const std::optional<float> value = parts ? FromText<float>(parts->second) : std::nullopt;
    return value ? std::optional(CardEffect{parts->first, *value}) : std::nullopt;
}

Map<std::string, std::string> StringPairsToMap(const std::vector<std::string>& pairs)
{
    Map<std::string, std::string> map;
    // Malformed pairs are left out, and of two with the same key the later one wins.
    for (const std::string& pair : pairs)
        if (const auto parts = SplitAmount(pair))
            map[parts->first] = parts->second;
    return map;
}

std::optional<std::int64_t> FindOwnCardValue(const std::string& friendlyID)
{
    const SharedCard card = ProfileManager::Instance()->FindCard(friendlyID);
    // Tells a missing card from one whose value is 0.
    return card ? std::optional(card->value) : std::nullopt;
}
