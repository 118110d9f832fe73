/*
 * Turns an emblem's six parts into one number and back, five bits for each. Both directions walk
 * the same list of members, so another order there would change the meaning of every codex in use.
 * Both also limit each part to its table as the server's constants have it at that moment, so one
 * codex can give other parts once these have changed.
 */
#include "frontend/cartels/CartelEmblem.h"

#include "engine/GlobalState.h"
#include "tuning/MetaConsts.h"
#include "ui/text/UIPalette.h"

namespace
{

// A part can hold 0 to 31, and six of them take 30 bits, so the codex never becomes negative.
constexpr int bitsEach = 5;

/// In the order of their bits, from the lowest on.
constexpr std::array parts{&CartelEmblem::baseColour,  &CartelEmblem::patternColour, &CartelEmblem::signColour,
                           &CartelEmblem::frameColour, &CartelEmblem::pattern,       &CartelEmblem::sign};

/// The last position in its table.
std::int32_t GetLast(std::int32_t CartelEmblem::* part)
{
    const std::int32_t count = part == &CartelEmblem::pattern ? CartelEmblem::GetPatternCount()
                               : part == &CartelEmblem::sign  ? CartelEmblem::GetSignCount()
                                                              : static_cast<std::int32_t>(CartelEmblem::GetColours().size());
    // An empty table gives 0, not -1, since std::clamp needs an upper limit that isn't below the
    // lower one.
    return std::max(0, count - 1);
}

struct ReadColours {
    std::vector<std::string> texts;
    std::vector<Color> colours;
};
Global<ReadColours> readColours;

} // namespace

CartelEmblem::CartelEmblem(std::int32_t codex)
{
    // The codex 1013693 gives 29, 29, 29, 30, 0 and 0, provided that there are at least 31
    // colours.
    for (std::size_t i = 0; i < parts.size(); ++i)
        this->*parts[i] = std::min(codex >> (i * bitsEach) & ((1 << bitsEach) - 1), GetLast(parts[i]));
}

std::int32_t CartelEmblem::GetCodex() const
{
    std::int32_t codex = 0;
    for (std::size_t i = 0; i < parts.size(); ++i)
        codex |= (std::clamp(this->*parts[i], 0, GetLast(parts[i])) & ((1 << bitsEach) - 1)) << (i * bitsEach);
    return codex;
}

const std::vector<Color>& CartelEmblem::GetColours()
{
    constexpr Color unreadable{1, 0, 1, 1};
    const std::vector<std::string>& texts = MetaConstsManager::metaConsts->cartelIconColours;
    // The texts are parsed again only when they differ from those last read.
    if (readColours->texts != texts) {
        readColours = {.texts = texts};
        for (const std::string& text : texts)
            readColours->colours.push_back(ConvertHexToColour(text).value_or(unreadable));
    }
    return readColours->colours;
}

std::int32_t CartelEmblem::GetPatternCount()
{
    return std::max(0, MetaConstsManager::metaConsts->cartelIconBackgroundCount);
}

std::int32_t CartelEmblem::GetSignCount()
{
    return std::max(0, MetaConstsManager::metaConsts->cartelIconForegroundCount);
}

std::string CartelEmblem::GetPicturePath(std::int32_t index)
{
    return fmt::format("Assets/Content/Base/Interface/Cartel/Textures/CartelIcon_{}.png", index);
}
