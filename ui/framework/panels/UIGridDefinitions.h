// UIGridDefinitions.h: how wide the columns of a grid are, and how high its rows.
#pragma once

#include "engine/Math.h"

enum class UIGridUnitType {
    Auto,  ///< as large as the largest cell
    Pixel, ///< in layout units
    Star   ///< a share of what the others leave, by weight
};

struct UIGridLength {
    REFLECTED(UIGridLength)

    UIGridUnitType unit = UIGridUnitType::Star;
    float value = 1; ///< 1 for Auto

    constexpr bool operator==(const UIGridLength&) const = default;
};

struct UIGridColumn {
    REFLECTED(UIGridColumn)

    UIGridLength width;
    float minWidth = 0;
    float maxWidth = INFINITY;

    constexpr bool operator==(const UIGridColumn&) const = default;
};

struct UIGridRow {
    REFLECTED(UIGridRow)

    UIGridLength height;
    float minHeight = 0;
    float maxHeight = INFINITY;

    constexpr bool operator==(const UIGridRow&) const = default;
};
