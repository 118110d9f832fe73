// RowsInView.h: lets the rows of a long list rest while they're scrolled out of view, as each has parts that take time in every frame.
//
//     inView.Refresh(); // The rows have changed.
//     inView.Update(*uiScrollViewer, {&friends, &requests}); // In each frame.
//
// The template of such a row has a fixed height, and all that shows in its first child.
#pragma once

#include <initializer_list>

#include "engine/Math.h"

class ListedRows;
class UIScrollViewer;

class RowsInView
{
public:
    void Refresh() { framesToLook = 3; }
    /// Costs nothing while nothing moves.
    void Update(const UIScrollViewer& viewer, std::initializer_list<const ListedRows*> lists);

private:
    Vector2 position;
    Rect area;
    int framesToLook = 3; ///< until they are laid out
};
