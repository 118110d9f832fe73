// How letters come into lines.

#include "ui/framework/view/UIUtility.h"
#include "ui/render/text/UITextBlock.h"

void UITextBlock::UpdateLineInfo(Size space, float scale, bool /*resizeScale*/)
{
    lineInfo.clear();
    UIFont* font = textFormats.empty() ? nullptr : GetFont(textFormats.front());
    if (!font)
        return;
    fitScale = scale;
    calculatedScale = fitScale * fontScale * font->GetScaleAdjustment();
    if (!(space.width > 0) || !(space.height > 0))
        return;
    const FontInformation& info = *font->GetFontInfo();
    const float around = info.midlineAdjust + (font->outlineMagnitude + font->dropShadowSize) * font->dynamicFontScaler;
    const std::span<const TextCodepoint> letters = textCodepointsLineInfo;
    const int count = int(letters.size());
    if (hasRTL)
        textCodepointsDisplay = textCodepointsLineInfo;
    const float height = (around + info.midlineHeight) * calculatedScale;
    const float spacing = UIUtility::AdjustForDefinition(verticalPackSpacing) * calculatedScale;

    TextLineInfo line;
    const auto endLine = [&](int endIndex, float width, bool isFull) {
        line.endIndex = endIndex;
        line.width = width;
        line.lineBreak = isFull;
        for (int i = line.startIndex; i <= endIndex; ++i)
            line.lineScale = std::max(line.lineScale, textFormats[letters[i].format].scale);
        if (line.lineScale == 0)
            line.lineScale = 1;
        line.height = (height + (endIndex + 1 < count ? spacing : 0)) * line.lineScale;
        line.yAdjust = (around + info.midlineAscent + font->spacingAdjustY / 2) * line.lineScale;
        lineInfo.push_back(line);
        if (hasRTL && endIndex >= line.startIndex)
            ReorderLine(letters.subspan(line.startIndex, endIndex + 1 - line.startIndex),
                        std::span(textCodepointsDisplay).subspan(line.startIndex, endIndex + 1 - line.startIndex));
    };

    float width = 0, widthAtBreak = 0;
    int breakAt = -1; // The white space at which the line can end.
    for (int i = 0; i < count; ++i) {
        const TextCodepoint& letter = letters[i];
        if (letter.Has(CharType::LineFeed)) {
            endLine(i - 1, width, false);
            line = {.startIndex = i + 1};
            width = 0;
            breakAt = -1;
            continue;
        }
        const TextFormat& format = textFormats[letter.format];
        if (letter.Has(CharType::WhiteSpace) && !(format.formatFlags & FormatFlags::NoBreak) && width > 0) {
            breakAt = i;
            widthAtBreak = width;
            ++line.words;
        }
        if (UIFont* own = GetFont(format))
            width += own->GetCharacterAdvance(letter, i > line.startIndex ? &letters[i - 1] : nullptr, fontSpacing) * calculatedScale *
                     format.scale;
        if (width > space.width + 0.01f && breakAt >= 0 && !letter.Has(CharType::WhiteSpace) && GetAllowWordBreaks()) {
            endLine(breakAt - 1, widthAtBreak, true);
            i = breakAt; // The white space belongs to neither line.
            line = {.startIndex = i + 1};
            width = 0;
            breakAt = -1;
        }
    }
    ++line.words;
    if (count > 0)
        endLine(count - 1, width, false);
}

Size UITextBlock::CalculateRequiredSize(Size space)
{
    UpdateTextFromManager();
    UpdateLineInfo(space, 1, true);
    Size required;
    for (const TextLineInfo& line : lineInfo)
        required = {std::max(required.width, line.width), required.height + line.height};
    return required;
}

Size UITextBlock::MeasureOverride(Size available)
{
    constraintSize = available;
    return measuredSize = CalculateRequiredSize(available);
}

Size UITextBlock::ArrangeOverride(Size size)
{
    constexpr float tolerance = 0.0001f;
    Size required = measuredSize;
    if (constraintSize.width < 0 || size.width > constraintSize.width + tolerance || size.height > constraintSize.height + tolerance) {
        required = CalculateRequiredSize(size);
        constraintSize = constraintSize * -1; // The next time it has to be done again.
    }
    if (GetHorizontalAlignment() == HorizontalAlignmentType::Stretch)
        required.width = size.width;
    if (GetVerticalAlignment() == VerticalAlignmentType::Stretch)
        required.height = size.height;
    return {std::min(size.width, required.width), std::min(size.height, required.height)};
}

float UITextBlock::CalculateTextSizeScale(const std::string& value)
{
    const Size space{std::max(GetDesiredSize().width, std::abs(constraintSize.width)),
                     std::max(GetDesiredSize().height, std::abs(constraintSize.height))};
    if (space.width <= 0)
        return 1;
    SetText(value);
    const float needed = CalculateRequiredSize(space).width;
    return needed > space.width ? std::min(fitScale, space.width / needed) : fitScale;
}

Size UITextBlock::CalculateTextBoundsSize(const std::string& value, bool useConstraintSize)
{
    constexpr float noLimit = std::numeric_limits<float>::max();
    Size space{noLimit, noLimit};
    if (useConstraintSize)
        space = {std::max(GetDesiredSize().width, std::abs(constraintSize.width)),
                 std::max(GetDesiredSize().height, std::abs(constraintSize.height))};
    SetText(value);
    return CalculateRequiredSize(space);
}
