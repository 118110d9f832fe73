#include "ui/framework/panels/UITabRows.h"

namespace
{

struct Row {
    int end = 0;     ///< the number of the header after its last one
    int count = 0;   ///< of headers that have a width
    float width = 0; ///< of all of them

    void Add(float header)
    {
        width += header;
        count += header != 0;
    }
    void Remove(float header)
    {
        width -= header;
        count -= header != 0;
    }
    /// What each header would have to grow by. Negative if a single header is wider than a row.
    float GetGap(float rowWidth) const { return count > 0 ? (rowWidth - width) / count : rowWidth; }
};

/// The first of those with the widest gaps.
std::size_t FindEmptiest(std::span<const Row> rows, float rowWidth)
{
    const auto gap = [&](const Row& row) { return std::max(row.GetGap(rowWidth), 0.f); };
    return std::size_t(std::ranges::max_element(rows, {}, gap) - rows.begin());
}

ScratchList<Row> FillInOrder(float rowWidth, std::span<const float> headerWidths)
{
    ScratchList<Row> rows;
    rows.emplace_back();
    for (const float header : headerWidths) {
        if (rows.back().count > 0 && rows.back().width + header > rowWidth)
            rows.push_back({rows.back().end});
        rows.back().Add(header);
        ++rows.back().end;
    }
    return rows;
}

} // namespace

ScratchList<int> BreakTabRows(float rowWidth, std::span<float> headerWidths)
{
    ScratchList<int> ends;
    ScratchList<Row> rows = FillInOrder(rowWidth, headerWidths);
    if (rows.size() == 1) {
        ends.push_back(rows.front().end);
        return ends;
    }

    ScratchList<Row> best;
    best.assign(rows.begin(), rows.end());
    float smallestGap = rows[FindEmptiest(rows, rowWidth)].GetGap(rowWidth);
    // The last header of a row goes down into the emptiest one, for as long as it fits there.
    while (const std::size_t emptiest = FindEmptiest(rows, rowWidth)) {
        Row& above = rows[emptiest - 1];
        if (above.count == 0)
            break;
        const float header = headerWidths[std::size_t(above.end - 1)];
        if (rows[emptiest].width + header > rowWidth)
            break;
        --above.end;
        above.Remove(header);
        rows[emptiest].Add(header);
        const float gap = rows[FindEmptiest(rows, rowWidth)].GetGap(rowWidth);
        if (gap < smallestGap) {
            smallestGap = gap;
            best.assign(rows.begin(), rows.end());
        }
    }

    int header = 0;
    for (const Row& row : best) {
        for (; header < row.end; ++header)
            if (float& width = headerWidths[std::size_t(header)]; width != 0)
                width += row.GetGap(rowWidth);
        ends.push_back(row.end);
    }
    return ends;
}
