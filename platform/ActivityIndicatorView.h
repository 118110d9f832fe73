// ActivityIndicatorView.h: a sign over everything that the game is busy. There is one.
#pragma once

class UIElement;

class ActivityIndicatorView
{
public:
    /// Its centre, as parts of the screen's width and height from the upper left corner. If it shows already, it moves there.
    static void StartActivityIndicator(float sx, float sy);
    /// In the middle of the element, as it is laid out now.
    static void StartActivityIndicator(const UIElement& place);
    static void StopActivityIndicator();
};
