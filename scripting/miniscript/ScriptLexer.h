// ScriptLexer.h: cuts the source text of a script into words.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct ScriptToken {
    enum class Kind { EndOfScript, EndOfLine, Number, String, Identifier, Keyword, Operator };

    Kind kind;
    std::string text; ///< of a string: what it says
    double number = 0;
    int line = 0;
    bool isAfterSpace = false;

    bool Is(std::string_view word) const { return text == word && (kind == Kind::Keyword || kind == Kind::Operator); }
};

/// The last token is EndOfScript. Lines that go on in the next have no EndOfLine. Throws ScriptError.
std::vector<ScriptToken> CutScript(std::string_view source);
