// XUIRewardLines.h: what rewards hold, in a few lines with icons.
#pragma once

#include <string>
#include <vector>

#include "ui/framework/lookup/Widget.h"

class UIImage;
class UITextBlock;

class XUIRewardLines final : public Widget
{
    REFLECTED_OBJECT(XUIRewardLines)

public:
    /// Without rewards it's gone.
    void Show(const std::vector<std::string>& rewards) const;

    // Of each line.
    std::vector<Ref<UIImage>> uiImageLines;
    std::vector<Ref<UITextBlock>> uiTextBlockLines;
};
