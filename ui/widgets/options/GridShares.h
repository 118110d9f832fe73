// GridShares.h: bars made of the columns of a grid.
#pragma once

class UIGrid;

/// The first column gets that share of the space, and the rest column what is left of it. The others stay as they are. The same share
/// again costs nothing. Null is ignored.
void SetShare(UIGrid* grid, float share, int restColumn = 1);
/// The first of two columns is as large as the value is of the total. 0 of 0 is empty.
void ShowProgress(UIGrid* grid, float value, float total);
/// From 0 to 1. 0 if the total isn't above that.
float GetShare(float value, float total);
