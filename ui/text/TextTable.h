// TextTable.h: the texts of one language.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Map.h"

/// Tens of thousands of texts are never changed, only replaced. So those that come together stand in one block of memory, equal ones once.
class TextTable
{
public:
    /// A text takes the place of an earlier one with its key.
    void Add(const Map<std::string, std::string>& newTexts);

    /// Null if there is none.
    const std::string_view* TryGet(std::string_view key) const { return texts.TryGet(key); }
    bool IsEmpty() const { return texts.empty(); }

private:
    Map<std::string_view, std::string_view> texts;
    std::vector<std::unique_ptr<const std::string>> blocks;
};
