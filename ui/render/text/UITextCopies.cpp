/*
 * Fills the UITextBlock on the component's own scene object, which FindText looks up on each call,
 * so nothing happens while there is none. The two copying components pull from copyFrom late in
 * each frame and skip it if either text is absent. The number and time components make their own
 * string, once when enabled and then from EachFrame, and hold no reference to the text.
 */
#include "ui/render/text/UITextCopies.h"

#include <ctime>

#include "core/Rand.h"
#include "engine/NumberText.h"
#include "engine/Time.h"

namespace
{

UITextBlock* FindText(const Component& component)
{
    return component.GetSceneObject().GetComponent<UITextBlock>();
}

} // namespace

void UITextCopy::EachFrameLate()
{
    UITextBlock* copyTo = FindText(*this);
    if (!copyFrom || !copyTo)
        return;
    // A message of the text manager goes before plain text, and only one of the two is handed on.
    if (copyFrom->GetTextManagerMessage().empty())
        copyTo->SetText(copyFrom->GetText());
    else
        copyTo->SetTextManagerMessage(copyFrom->GetTextManagerMessage());
    copyTo->SetVisibility(copyFrom->GetVisibility());
}

void UITextColourCopy::EachFrameLate()
{
    UITextBlock* copyTo = FindText(*this);
    if (!copyFrom || !copyTo)
        return;
    // Places other than 1 and 2 mean the first colour. With copyColour0 = {2}, the other's first
    // colour becomes the third one here.
    const auto copy = [&](Color colour, const std::vector<std::int32_t>& places) {
        for (const std::int32_t place : places) {
            if (place == 2)
                copyTo->SetFontTertiaryColour(colour);
            else if (place == 1)
                copyTo->SetFontSecondaryColour(colour);
            else
                copyTo->SetFontColour(colour);
        }
    };
    copy(copyFrom->GetFontColour(), copyColour0);
    copy(copyFrom->GetFontSecondaryColour(), copyColour1);
    copy(copyFrom->GetFontTertiaryColour(), copyColour2);
}

// ---- Numbers

void UITextBlockNumberGen::WhenEnabled()
{
    SetText();
    count = min;
}

void UITextBlockNumberGen::EachFrame()
{
    updateTime += Time::delta;
    if (updateTime <= updateFreqency)
        return;
    updateTime = 0;
    SetText();
}

void UITextBlockNumberGen::SetText()
{
    constexpr int numbers = 1'000'000;
    const int shown = countToMax ? ++count : int(Rand::GetRandomFastState().RandomInt(numbers));
    // Tested after shown was taken, so max itself still appears before the count starts again.
    if (countToMax && count >= max)
        count = min;
    if (UITextBlock* text = FindText(*this))
        text->SetText(prefix + ToText(shown) + postfix);
}

// ---- The time

void UITextBlockTime::WhenEnabled()
{
    ShowTime();
}

void UITextBlockTime::EachFrame()
{
    if (updateDate)
        ShowTime();
}

void UITextBlockTime::ShowTime() const
{
    UITextBlock* text = FindText(*this);
    if (!text)
        return;
    const std::int64_t now = Time::UnixMilliseconds();
    const std::time_t second = now / 1000;
    std::tm local{};
    localtime_r(&second, &local);
    std::string shown = dateFormat;
    // The order matters: "yyyy" must go before "yy", which would otherwise match twice inside it
    // and give 2424 for 2024. The C library counts months from 0 and years from 1900, hence the
    // sums. For "ff", 567 milliseconds give 56.
    for (const auto& [token, number] : {std::pair<std::string_view, int>{"dd", local.tm_mday},
                                        {"MM", local.tm_mon + 1},
                                        {"yyyy", local.tm_year + 1900},
                                        {"yy", local.tm_year % 100},
                                        {"HH", local.tm_hour},
                                        {"mm", local.tm_min},
                                        {"ss", local.tm_sec},
                                        {"ff", int(now % 1000 / 10)}})
        for (std::size_t place = 0; (place = shown.find(token, place)) != shown.npos; place += token.size())
            shown.replace(place, token.size(), fmt::format("{:02}", number));
    text->SetText(shown);
}

#include "ui/render/text/UITextCopies.described.h"
