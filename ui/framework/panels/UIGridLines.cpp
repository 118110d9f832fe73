/*
 * Works out the sizes of a grid's columns, or of its rows. While measuring, Add enters the lines,
 * Demand and MeetDemands raise what each needs to what the cells want, and ResolveStars shares the
 * remaining space by weight. SetFinalSize then divides the real size, starting from the same
 * needs, and sets the offsets. The steps share a list of line numbers, order, which Sort arranges
 * but doesn't fill: whoever calls Sort or ShareAmongStars must have put the right lines in it.
 */
#include "ui/framework/panels/UIGridLines.h"

#include <numeric>

#include "ui/framework/view/UIUtility.h"

namespace
{

/// Weights and sizes below count as none.
constexpr float tolerance = 1e-5f;
/// Keeps sums and quotients of weights finite.
constexpr float highestWeight = 1e30f;

} // namespace

float UIGridLines::Line::GetWeight() const
{
    // A value that isn't a number fails the comparison and so has no weight either.
    return length.value >= tolerance ? std::min(length.value, highestWeight) : 0;
}

void UIGridLines::Add(UIGridLength length, float minimum, float maximum, bool isEndless)
{
    Line line{length, maximum};
    const float most = UIUtility::AdjustForDefinition(maximum);
    line.needed = std::max(UIUtility::AdjustForDefinition(minimum), 0.f);
    float wanted = INFINITY;
    if (length.unit == UIGridUnitType::Pixel) {
        line.type = Pixel;
        wanted = UIUtility::AdjustForDefinition(length.value);
        line.needed = std::max(line.needed, std::min(wanted, most));
    } else {
        // Only the type changes in endless space. The unit stays Star, and SetFinalSize goes by
        // that.
        line.type = length.unit == UIGridUnitType::Star && !isEndless ? Star : Auto;
    }
    // The minimum wins over the maximum. A star or automatic line without a maximum stays infinite
    // here until something is resolved.
    line.measured = std::max(line.needed, std::min(wanted, most));
    lines.push_back(line);
}

UIGridLines::Range UIGridLines::Clip(int start, int count) const
{
    start = std::min(start, GetCount() - 1);
    return {start, std::min(count, GetCount() - start)};
}

std::uint8_t UIGridLines::GetSizeTypes(Range range) const
{
    std::uint8_t types = None;
    for (const Line& line : Get(range))
        types |= line.type;
    return types;
}

template<class Key>
void UIGridLines::Sort(Key key)
{
    std::ranges::sort(order, {}, [&](int number) {
        const float value = key(lines[std::size_t(number)]);
        // Values that aren't numbers have no order, which sorting can't do with, so they go first.
        // The line number settles ties.
        return std::pair(std::isnan(value) ? -INFINITY : value, number);
    });
}

// ---- Measuring

float UIGridLines::GetMeasureSize(Range range) const
{
    const std::uint8_t types = GetSizeTypes(range);
    // Automatic lines alone let the child take what it likes. With a star among them the space is
    // bounded: 80 needed by the automatic line and a star's 220 give 300.
    if ((types & Auto) && !(types & Star))
        return INFINITY;
    float size = 0;
    for (const Line& line : Get(range))
        size += line.type == Auto ? line.needed : line.measured;
    return size;
}

void UIGridLines::Demand(Range range, float size)
{
    if (range.count == 1) {
        float& needed = lines[std::size_t(range.start)].needed;
        needed = std::max(needed, size);
    } else if (range.count > 1 && size > 0) {
        // How much such a cell still lacks is known only when the cells of single lines have made
        // their demands.
        largeCells.push_back({range, size});
    }
}

void UIGridLines::MeetDemands()
{
    // Of those that cover the same lines only the largest counts.
    const auto place = [](const LargeCell& cell) { return std::tuple(cell.range.start, cell.range.count, -cell.size); };
    // Equal ranges come to stand side by side, the largest size first, so comparing with the
    // previous one is enough.
    std::ranges::sort(largeCells, {}, place);
    const LargeCell* previous = nullptr;
    for (const LargeCell& cell : largeCells) {
        if (!previous || previous->range != cell.range)
            Enlarge(cell.range, cell.size);
        previous = &cell;
    }
    largeCells.clear();
}

void UIGridLines::Enlarge(Range range, float size)
{
    float needed = 0, preferred = 0, most = 0, highest = 0;
    int autoCount = 0;
    order.clear();
    for (Line& line : Get(range)) {
        // Until sizes are shared out, this holds the largest size that the line may get.
        line.size = std::max(line.maximum, line.needed);
        needed += line.needed;
        preferred += line.GetPreferredSize();
        most += line.size;
        highest = std::max(highest, line.size);
        autoCount += line.length.unit == UIGridUnitType::Auto;
        order.push_back(range.start + int(order.size()));
    }
    if (size <= needed)
        return;

    const auto isAuto = [](const Line& line) { return line.length.unit == UIGridUnitType::Auto; };
    const int others = range.count - autoCount;
    if (size <= preferred) {
        // What fits into the space that the others have anyway doesn't widen the automatic ones.
        Sort([](const Line& line) { return line.GetPreferredSize(); });
        for (const int number : order)
            if (const Line& line = lines[std::size_t(number)]; isAuto(line))
                size -= line.needed;
        int left = others;
        for (const int number : order) {
            Line& line = lines[std::size_t(number)];
            if (isAuto(line))
                continue;
            // The smallest come first, so that the larger ones take what these can't: 90 over
            // preferred sizes of 20 and 100 gives 20, then 70.
            const float share = std::min(size / float(left--), line.GetPreferredSize());
            line.needed = std::max(line.needed, share);
            size -= share;
        }
    } else if (size <= most) {
        // First the others get up to their largest size, then the automatic ones.
        Sort([](const Line& line) { return line.size; });
        float extra = size - preferred;
        const auto enlarge = [&](bool automatic, int left) {
            for (const int number : order) {
                Line& line = lines[std::size_t(number)];
                if (isAuto(line) != automatic)
                    continue;
                const float base = automatic ? line.needed : line.GetPreferredSize();
                // With preferred sizes of 20 and 40, largest ones of 30 and 100, and 40 extra, the
                // first line gets 30 and the second 40 + 30 = 70.
                line.needed = std::max(line.needed, std::min(base + extra / float(left--), line.size));
                extra -= line.needed - base;
            }
        };
        enlarge(false, others);
        enlarge(true, autoCount);
    } else {
        // Beyond their largest sizes they approach each other, and are equal in the end.
        const float equal = size / float(range.count);
        // Largest sizes of 20 and 60 and a demand of 100 leave room of 40, of which 20 is used:
        // the lines get 40 and 60. From 120 on, both get the same. If all largest sizes are equal,
        // room is 0, but then isBelow is false and nothing is divided by it.
        const float room = highest * float(range.count) - most;
        const bool isBelow = equal < highest - tolerance;
        for (Line& line : Get(range))
            line.needed = std::max(line.needed, isBelow ? line.size + (highest - line.size) * (size - most) / room : equal);
    }
}

// Expects the star lines in order, and returns what is left of the space, which is negative if
// their needs exceed it.
float UIGridLines::ShareAmongStars(float space)
{
    // Those that soon reach their largest size go first, so that the others share what these leave.
    Sort([](const Line& line) {
        const float weight = line.GetWeight();
        return weight > 0 ? std::min(std::max(line.needed, line.maximum), highestWeight) / weight : 0;
    });
    float weights = 0;
    // Backwards, so that each line holds the sum of its own weight and of those still to come
    // after it.
    for (const int number : std::views::reverse(order))
        lines[std::size_t(number)].weights = weights += lines[std::size_t(number)].GetWeight();
    for (const int number : order) {
        Line& line = lines[std::size_t(number)];
        const float weight = line.GetWeight();
        // With 300 and weights of 1 and 2, the line of weight 2 gets 200 and the other 100. If the
        // former may only have 50, it goes first and leaves 250.
        const float share = weight > 0 ? std::max(space, 0.f) * (weight / line.weights) : 0;
        line.size = std::max(line.needed, std::min(share, line.maximum));
        space -= line.size;
    }
    return space;
}

void UIGridLines::ResolveStars(float available)
{
    order.clear();
    for (int i = 0; i < GetCount(); ++i) {
        const Line& line = lines[std::size_t(i)];
        if (line.type == Star)
            order.push_back(i);
        else
            available -= line.type == Auto ? line.needed : line.measured;
    }
    ShareAmongStars(available);
    // What the line needs isn't raised by its share, or the grid would ask for all the space it
    // was offered.
    for (const int number : order)
        lines[std::size_t(number)].measured = lines[std::size_t(number)].size;
}

float UIGridLines::GetDesiredSize() const
{
    float size = 0;
    for (const Line& line : lines)
        size += line.needed;
    return size;
}

// ---- Arranging

void UIGridLines::SetFinalSize(float size)
{
    order.clear();
    for (int i = 0; i < GetCount(); ++i) {
        Line& line = lines[std::size_t(i)];
        if (line.length.unit == UIGridUnitType::Star) {
            order.push_back(i);
            continue;
        }
        const float wanted = line.length.unit == UIGridUnitType::Auto ? line.needed : UIUtility::AdjustForDefinition(line.length.value);
        // Doesn't touch what the line needs, so a new final size can be set without measuring
        // again.
        line.size = std::max(line.needed, std::min(wanted, line.maximum));
        size -= line.size;
    }
    size = ShareAmongStars(size);
    // Only needs and fixed sizes can overdraw the space, since a star's share ends at 0.
    if (size < -tolerance)
        Shrink(-size);
    float offset = 0;
    for (Line& line : lines) {
        line.offset = offset;
        offset += line.size;
    }
}

void UIGridLines::Shrink(float excess)
{
    order.resize(lines.size());
    std::iota(order.begin(), order.end(), 0);
    // Those with the least to spare go first, so that the others give what these can't.
    Sort([](const Line& line) { return line.size - line.needed; });
    int left = GetCount();
    for (const int number : order) {
        Line& line = lines[std::size_t(number)];
        // An excess of 40 on two lines of 100 that need 90 and 40 takes 10 from the first and 30
        // from the second. No line falls below its need, so the whole may still be too large.
        const float size = std::min(std::max(line.size - excess / float(left--), line.needed), line.size);
        excess -= line.size - size;
        line.size = size;
    }
}

float UIGridLines::GetSize(Range range) const
{
    float size = 0;
    for (const Line& line : Get(range))
        size += line.size;
    return size;
}
