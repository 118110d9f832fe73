// OSKBlackList.h: characters that players may not type.
#pragma once

#include <algorithm>
#include <vector>

class OSKBlackList
{
public:
    /// Both ends belong to it.
    void AddRange(char32_t startCodepoint, char32_t endCodepoint) { blackList.push_back({startCodepoint, endCodepoint}); }
    bool IsValid(char32_t codePoint) const
    {
        return std::ranges::none_of(blackList, [codePoint](const OSKBlackListPair& range) {
            return codePoint >= range.startCodepoint && codePoint <= range.endCodepoint;
        });
    }

private:
    struct OSKBlackListPair {
        char32_t startCodepoint, endCodepoint;
    };
    std::vector<OSKBlackListPair> blackList;
};
