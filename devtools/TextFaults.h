// TextFaults.h: finds texts that a player can't read: they are cut off, lie on others, or are too small. So it shows whether a screen also
// holds the texts of another language, or suits another window.
#pragma once

#include <string>
#include <vector>

#include "engine/Object.h"

class UITextBlock;

struct TextFault {
    Ref<UITextBlock> text;
    std::string fault;
};

/// In what shows now. Texts on different roots may lie on each other, as a dialog does on a screen.
std::vector<TextFault> FindTextFaults();
/// One in each line, with the text. Empty if there are none.
std::string DescribeTextFaults();
