// WrittenJson.h: the texts and numbers of a JSON file, each with the place where somebody has written it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct WrittenValue {
    std::string key; ///< of the member, or of the list in which it stands
    std::string text;
    std::size_t line = 0;  ///< counted from 1
    std::string record;    ///< what the object around it is called, such as "marketWeek" or "mdeRifle 2"
    std::size_t depth = 0; ///< how many objects and lists are around it
};

struct WrittenJson {
    /// Takes any text, also one that is no JSON. Escapes stay as they are written.
    explicit WrittenJson(std::string_view text);

    std::vector<WrittenValue> values;
    std::vector<WrittenValue> repeatedKeys; ///< of which a reader would see one alone
};
