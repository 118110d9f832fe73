// PVPWinLoseHUD.h: the line that tells who has won a round.
#pragma once

#include "engine/Math.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIImage;
class UITextBlock;

class PVPWinLoseHUD final : public Widget
{
    REFLECTED_OBJECT(PVPWinLoseHUD)

public:
    Color colourWin;
    Color colourLose;
    Ref<TimelineController> timelineWinLose; ///< has the ranges "Play", "Default" and "Hide"
    Ref<UITextBlock> uiTextBlockWinLose;
    Ref<UITextBlock> uiTextBlockWinLoseInfo;
    std::vector<Ref<UIImage>> uiImagesWinLose; ///< have the colour of the result

    /// The info, such as where the shot has hit, is for who has won.
    void Show(bool win, const std::string& infoText);
    void PlayDefault();
    void Hide();

private:
    bool isShown = false;
};
