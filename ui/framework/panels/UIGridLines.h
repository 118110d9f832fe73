// UIGridLines.h: the columns of a grid, or its rows, while it's laid out.
#pragma once

#include <span>

#include "ui/framework/panels/UIGridDefinitions.h"

/// Sizes are in scaled units. The largest size of a line is the exception: layouts for HD screens reckon with it that it isn't scaled
/// where space is shared out.
class UIGridLines
{
public:
    /// How a line is measured. A cell has the types of all lines that it covers.
    enum SizeType : std::uint8_t { None = 0, Pixel = 1, Auto = 2, Star = 4 };

    /// Some of the lines next to each other.
    struct Range {
        int start;
        int count;

        bool operator==(const Range&) const = default;
    };

    void Clear() { lines.clear(); }
    /// Where the space has no end, a star has no share of it, and so is as large as its cells.
    void Add(UIGridLength length, float minimum, float maximum, bool isEndless);

    /// Those that there are.
    Range Clip(int start, int count) const;
    std::uint8_t GetSizeTypes(Range range) const;

    // ---- Measuring

    /// With how much space a cell is measured.
    float GetMeasureSize(Range range) const;
    /// A cell needs so much. If it covers several lines, it counts from the next MeetDemands on.
    void Demand(Range range, float size);
    void MeetDemands();
    /// Shares what the other lines leave of the space among the stars.
    void ResolveStars(float available);
    float GetDesiredSize() const;

    // ---- Arranging

    void SetFinalSize(float size);
    float GetOffset(int line) const { return lines[std::size_t(line)].offset; }
    float GetSize(Range range) const;
    int GetCount() const { return int(lines.size()); }

private:
    struct Line {
        UIGridLength length;
        float maximum = INFINITY; ///< as defined
        SizeType type = Star;
        float needed = 0;   ///< what its cells and its smallest size ask for so far
        float measured = 0; ///< with which its cells are measured
        float size = 0;     ///< the final one. While measuring, the largest that it may have.
        float offset = 0;
        float weights = 0; ///< of the stars from this one on, in the order in which they get their shares

        float GetPreferredSize() const { return type == Auto ? needed : std::max(needed, measured); }
        float GetWeight() const;
    };
    struct LargeCell {
        Range range;
        float size;
    };

    std::span<Line> Get(Range range) { return std::span(lines).subspan(std::size_t(range.start), std::size_t(range.count)); }
    std::span<const Line> Get(Range range) const { return std::span(lines).subspan(std::size_t(range.start), std::size_t(range.count)); }
    /// Sorts what is in the order by a number of each line.
    template<class Key>
    void Sort(Key key);
    /// Gives the lines in the order their sizes, and returns what is left of the space.
    float ShareAmongStars(float space);
    /// Takes the space back from those that have more than they need.
    void Shrink(float excess);
    void Enlarge(Range range, float size);

    std::vector<Line> lines{1}; ///< never empty
    std::vector<LargeCell> largeCells;
    std::vector<int> order; ///< lines by number, for one operation
};
