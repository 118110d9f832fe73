// CardContent.h: all that people have written of cards and of what is for sale, for the server's rules, and to find mistakes in it.
#pragma once

#include <filesystem>

#include "cards/CardCatalogue.h"
#include "cards/GachaManager.h"
#include "cards/PurchaseItem.h"

class CardContent
{
public:
    /// Reads the data files of that folder, as far as they are there. Throws JsonError at the first mistake in how cards are
    /// written; in what is for sale FindMistakes tells it.
    explicit CardContent(const std::filesystem::path& data);

    /// What is wrong in the folder, as each ContentCheck says it, in alphabetical order. Looks into more files, and also throws JsonError.
    std::vector<std::string> FindMistakes() const;

    CardCatalogue catalogue;
    std::vector<PurchaseItem> purchases;
    std::vector<GachaManager::SSGachaInfo> gachas;
    std::vector<GachaManager::GachaDeck> decks;

private:
    std::filesystem::path folder;
    std::vector<std::string> cutLinks;
};
