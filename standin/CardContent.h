// CardContent.h: all that people have written of cards and of what is for sale, for the server's rules, and to find mistakes in it.
#pragma once

#include <filesystem>

#include "cards/CardCatalogue.h"
#include "cards/GachaManager.h"
#include "cards/PurchaseItem.h"
#include "engine/Json.h"

class CardContent
{
public:
    /// Reads the data files of that folder, as far as they are there. Throws JsonError at the first mistake in how cards are
    /// written; in what is for sale FindMistakes tells it.
    explicit CardContent(const std::filesystem::path& data) : CardContent(data, nullptr) {}

    /// What is wrong in the folder, as each ContentCheck says it, in alphabetical order. Looks into more files.
    std::vector<std::string> FindMistakes() const;
    /// The same, also for cards that can't be read. Until they can, it only tells what can't be, as nearly all else refers to cards.
    static std::vector<std::string> FindMistakes(const std::filesystem::path& data);

    CardCatalogue catalogue;
    std::vector<PurchaseItem> purchases;
    std::vector<GachaManager::SSGachaInfo> gachas;
    std::vector<GachaManager::GachaDeck> decks;

private:
    /// Notes which cards can't be read, if there is where.
    CardContent(const std::filesystem::path& data, std::vector<JsonError>* unreadable);

    std::filesystem::path folder;
    std::vector<std::string> cutLinks;
};
