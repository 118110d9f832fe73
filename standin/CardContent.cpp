/*
 * Loads the card files into one catalogue, links the cards, and then reads what is for sale. A
 * mistake in a card file stops the loading unless the caller passes a list for such errors; one in
 * a sale file is kept as a line for FindMistakes. To find mistakes, the content is handed to the
 * ContentChecks together with where each card stands in its file.
 */
#include "standin/CardContent.h"

#include "cards/CardFiles.h"
#include "engine/Log.h"
#include "standin/ContentCheck.h"

namespace
{

/// As without records if there is no such file.
template<class T>
T ReadHandWritten(const std::filesystem::path& path)
{
    return std::filesystem::exists(path) ? FromJsonFile<T>(path, {.handWritten = true}) : T();
}

} // namespace

CardContent::CardContent(const std::filesystem::path& data, std::vector<JsonError>* unreadable) : folder(data)
{
    for (const CardFile& file : cardFiles) {
        try {
            if (std::filesystem::exists(data / file.name))
                file.addHandWritten(data / file.name, catalogue);
        } catch (const JsonError& error) {
            if (!unreadable)
                throw;
            unreadable->push_back(error);
        }
    }
    // This assignment has to come before the sale files are read, as their errors are appended to
    // the same list.
    cutLinks = catalogue.Link();
    const auto read = [&](auto& records, const char* file) {
        try {
            // If reading throws, nothing is assigned, and the list stays empty.
            records = ReadHandWritten<std::decay_t<decltype(records)>>(data / file);
        } catch (const JsonError& mistake) { // Nothing of it is for sale, but players still get in.
            Log::Error(mistake.what());
            cutLinks.emplace_back(mistake.what());
        }
    };
    read(purchases, "Purchase.JSON");
    read(gachas, "Gacha.JSON");
    read(decks, "GachaDecks.JSON");
}

std::vector<std::string> CardContent::FindMistakes(const std::filesystem::path& data)
{
    std::vector<JsonError> unreadable;
    const CardContent content(data, &unreadable);
    if (unreadable.empty())
        return content.FindMistakes();
    ContentMistakes mistakes(content, data);
    // The checks still run over what could be read, but the lines gathered by then are dropped
    // before the result is made.
    std::ranges::for_each(unreadable, [&](const JsonError& error) { mistakes.ReportUnreadable(error); });
    ContentCheck::RunAll(mistakes);
    mistakes.lines.clear();
    return mistakes.GetAll();
}

std::vector<std::string> CardContent::FindMistakes() const
{
    ContentMistakes mistakes(*this, folder);
    mistakes.lines = cutLinks;
    for (const CardFile& file : cardFiles) {
        mistakes.file = file.name;
        // Reads the files once more as plain JSON, to go through the cards by their index in the
        // list.
        const auto cards = ReadHandWritten<JsonValue::List>(folder / file.name);
        for (std::size_t i = 0; i < cards.size(); ++i) {
            const auto* id = cards[i]["friendlyID"].TryGet<std::string>();
            // A card without an id gets an empty one, so that it doesn't pass for the card before
            // it.
            mistakes.id = id ? *id : "";
            mistakes.NoteLine(i);
        }
    }
    ContentCheck::RunAll(mistakes);
    return mistakes.GetAll();
}
