/*
 * Copies the texts of one call into a block of their own and maps keys to texts by views into such
 * blocks. Blocks are only added, never dropped, so a view from TryGet stays valid as long as the
 * table, even after its text is replaced.
 */
#include "ui/text/TextTable.h"

void TextTable::Add(const Map<std::string, std::string>& newTexts)
{
    // An upper limit, since repeated texts and known keys are not stored: "A" and "B", both with
    // "Tap", count 8 characters but take 5.
    std::size_t size = 0;
    for (const auto& [key, text] : newTexts)
        size += key.size() + text.size();
    // On the heap by itself, because a short string keeps its characters inside the object, and
    // these would move when the vector grows.
    auto block = std::make_unique<std::string>();
    block->reserve(size); // It must not move while texts are added to it.
    const auto store = [&](std::string_view text) {
        block->append(text);
        return std::string_view(*block).substr(block->size() - text.size());
    };

    Set<std::string_view> known;
    for (const auto& [key, text] : newTexts) {
        auto found = known.find(text);
        if (found == known.end())
            found = known.insert(store(text)).first;
        if (std::string_view* earlier = texts.TryGet(key))
            *earlier = *found;
        else
            texts.try_emplace(store(key), *found);
    }
    blocks.push_back(std::move(block));
}
