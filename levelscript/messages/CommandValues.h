// CommandValues.h: what a script hands to a command, as in "Gate,2.5,true".
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "core/StringHelper.h"

using StringHelper::SplitParts;
/// "ON:DEATH", "2" and "GO" in "ON:DEATH->2->GO". Without empty ones, too.
std::vector<std::string_view> SplitAtArrows(std::string_view text);

// These throw std::invalid_argument, which names the text. Whoever has sent the message logs it, and the script goes on.

/// NaN and infinity are none.
float ReadNumber(std::string_view text);
std::int32_t ReadInteger(std::string_view text);
/// "true" or "false", in any case.
bool ReadTruth(std::string_view text);

/// The values between the commas of a text, which must live as long. Empty ones don't count.
class CommandValues
{
public:
    explicit CommandValues(std::string_view parameters) : values(SplitParts(parameters, ",")) {}

    int GetCount() const { return static_cast<int>(values.size()); }
    auto begin() const { return values.begin(); }
    auto end() const { return values.end(); }

    /// These throw std::invalid_argument, too, if there are not as many.
    std::string_view Text(int index) const;
    float Number(int index) const { return ReadNumber(Text(index)); }
    std::int32_t Integer(int index) const { return ReadInteger(Text(index)); }
    bool Truth(int index) const { return ReadTruth(Text(index)); }

    float Number(int index, float missing) const { return index < GetCount() ? Number(index) : missing; }
    std::int32_t Integer(int index, std::int32_t missing) const { return index < GetCount() ? Integer(index) : missing; }

    /// "zoom:2" or "zoom=2". Nothing if it has another form.
    static std::optional<std::pair<std::string_view, std::string_view>> SplitPair(std::string_view value);

private:
    std::vector<std::string_view> values;
};
