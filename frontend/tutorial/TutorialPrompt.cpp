/*
 * Splits a lesson's raw text into the fields of a prompt. Read works on its own copy, and each
 * TakeTag cuts one tag out of it, so what is left at the end is the message.
 */
#include "frontend/tutorial/TutorialPrompt.h"

#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/Reflect.h"
#include "ui/text/UIPalette.h"

namespace
{

/// Takes the first "<name...>" out of the text. Nothing if there is none.
std::optional<std::string> TakeTag(std::string& text, std::string_view name)
{
    const std::size_t begin = text.find(fmt::format("<{}", name));
    // An unclosed tag counts as none and stays in the text.
    const std::size_t end = begin == std::string::npos ? begin : text.find('>', begin);
    if (end == std::string::npos)
        return {};
    // For "<Side:TopLeft>" at 0 the value begins at 6 and ends before 13.
    const std::size_t value = begin + 1 + name.size();
    std::string found = text.substr(value, end - value);
    text.erase(begin, end + 1 - begin);
    return found;
}

std::optional<FocusOrientation> ReadSide(std::string_view name)
{
    for (const reflect::Enumerator& side : reflect::TypeOf<FocusOrientation>()->enumerators)
        if (StringHelper::EqualsIgnoreCase(side.name, name))
            return static_cast<FocusOrientation>(side.value);
    Log::Warning(fmt::format("A lesson's finger can't stand at \"{}\".", name));
    return {};
}

} // namespace

TutorialPrompt TutorialPrompt::Read(std::string text, bool* waitsForTouch)
{
    TutorialPrompt prompt;
    // "<Element:>" is cut out, too, but adds no target.
    if (const auto element = TakeTag(text, "Element:"); element && !element->empty())
        prompt.targets.push_back(*element);
    if (const auto side = TakeTag(text, "Side:"))
        prompt.side = ReadSide(*side);
    if (const auto icon = TakeTag(text, "Icon:"))
        prompt.portrait = FromText<int>(*icon).value_or(0);
    // Taken even if nobody asks, or the tag would stay in the message.
    const bool hasButton = TakeTag(text, "Btn").has_value();
    if (waitsForTouch)
        *waitsForTouch = hasButton;
    prompt.message = UIPalette::Expand(text);
    return prompt;
}
