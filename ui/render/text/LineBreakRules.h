// LineBreakRules.h: where lines can end in scripts that have no spaces between words.
#pragma once

#include "engine/text/Shaping.h"
#include "ui/render/text/UITextBlock.h"

namespace LineBreakRules
{

/// Whether a line can end between two characters, of which the second has that script. Never in scripts with spaces.
bool CanLineBreak(ScriptTag script, std::int32_t previous, std::int32_t character, UITextBlock::GameLanguage language);
/// False for opening brackets and the like, if they stand in a text of that script.
bool CanEndLine(ScriptTag script, std::int32_t character, UITextBlock::GameLanguage language);
/// Chinese and Japanese.
bool HasOwnRules(ScriptTag script);

} // namespace LineBreakRules
