/*
 * Turns source text into tokens in one pass from front to back. Cut skips space and comments,
 * CutToken chooses by the first characters left how to cut the next token, and Take shortens the
 * rest by it. Whether a line break becomes a token depends on the token before it, so GoesOn reads
 * the tokens made so far. Tokens copy their text, so they don't need the source to stay in memory.
 */
#include "scripting/miniscript/ScriptLexer.h"

#include <algorithm>

#include <fmt/core.h>

#include "engine/NumberText.h"
#include "scripting/miniscript/ScriptValue.h"

namespace
{

constexpr std::string_view Keywords[] = {"and", "break", "continue", "else", "end", "false",  "for",  "function", "if",   "in",
                                         "isa", "new",   "not",      "null", "or",  "return", "then", "true",     "while"};

/// The longer ones first.
constexpr std::string_view Operators[] = {"==", "!=", "<=", ">=", "+=", "-=", "*=", "/=", "%=", "^=", "+", "-", "*", "/", "%",
                                          "^",  "<",  ">",  "=",  "(",  ")",  "[",  "]",  "{",  "}",  ",", ":", ".", "@"};

bool IsDigit(char character)
{
    return character >= '0' && character <= '9';
}

bool IsInIdentifier(char character)
{
    // Bytes from 128 up count as letters, so names may hold UTF-8 text beyond ASCII. The cast
    // makes the test work where char is unsigned.
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') || character == '_' || IsDigit(character) ||
           static_cast<signed char>(character) < 0;
}

class Lexer
{
public:
    explicit Lexer(std::string_view source) : rest(source)
    {
        if (rest.starts_with("\xEF\xBB\xBF")) // Some editors mark UTF-8 so.
            rest.remove_prefix(3);
    }

    std::vector<ScriptToken> Cut()
    {
        // Space is skipped before the test, so that CutToken always has a character to look at.
        while (SkipSpace(), !rest.empty())
            CutToken();
        // Added even after a line break, so the last line is ended whether or not the text ends
        // with one.
        Add(ScriptToken::Kind::EndOfLine, "");
        Add(ScriptToken::Kind::EndOfScript, "");
        return std::move(tokens);
    }

private:
    using Kind = ScriptToken::Kind;

    void SkipSpace()
    {
        const std::size_t before = rest.size();
        rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r"), rest.size()));
        // The line break stays, since it may still have to end the line before the comment.
        if (rest.starts_with("//"))
            rest.remove_prefix(std::min(rest.find('\n'), rest.size()));
        isAfterSpace = rest.size() < before;
    }

    void CutToken()
    {
        const char first = rest.front();
        if (first == '\n' || first == ';') {
            if (first == ';' || !GoesOn())
                Add(Kind::EndOfLine, "");
            // Counted after Add, so that EndOfLine bears the number of the line it ends.
            line += first == '\n';
            rest.remove_prefix(1);
        } else if (first == '"') {
            CutString();
        } else if (IsDigit(first) || (first == '.' && rest.size() > 1 && IsDigit(rest[1]))) {
            // Comes before identifiers, whose test accepts digits too. So .5 is a number, while a
            // point with no digit after it is left to the operators.
            CutNumber();
        } else if (IsInIdentifier(first)) {
            const std::string_view word = Take(std::find_if_not(rest.begin(), rest.end(), IsInIdentifier) - rest.begin());
            Add(std::ranges::find(Keywords, word) != std::end(Keywords) ? Kind::Keyword : Kind::Identifier, word);
        } else {
            const auto found = std::ranges::find_if(Operators, [this](std::string_view text) { return rest.starts_with(text); });
            if (found == std::end(Operators))
                throw ScriptError(fmt::format("A script can't contain '{}' here", first), line);
            Add(Kind::Operator, Take(found->size()));
        }
    }

    /// Whether a line that ends after the last token goes on in the next one.
    bool GoesOn() const
    {
        if (tokens.empty() || tokens.back().kind == Kind::EndOfLine)
            return true; // An empty line ends nothing.
        constexpr std::string_view closing[] = {")", "]", "}"}, opening[] = {"and", "or", "not", "isa", "in", "new"};
        const ScriptToken& last = tokens.back();
        // After "x = [1," the line goes on, after "]" it ends. A keyword such as return isn't
        // among the opening ones, so it may stand alone on its line.
        return last.kind == Kind::Operator ? std::ranges::find(closing, last.text) == std::end(closing)
                                           : last.kind == Kind::Keyword && std::ranges::find(opening, last.text) != std::end(opening);
    }

    void CutString()
    {
        std::string text;
        do {
            const std::size_t end = rest.find_first_of("\"\n", 1);
            if (end == rest.npos || rest[end] == '\n')
                throw ScriptError("A string has no end", line);
            // For "a""b" the two rounds add "a and "b, which makes "a"b; without the first quote
            // that is a"b.
            text += Take(end + 1).substr(0, end); // With the quote before it: two of them stand for one.
        } while (rest.starts_with('"'));
        Add(Kind::String, text.substr(1));
    }

    void CutNumber()
    {
        std::size_t end = FindNoDigit(0);
        // A point belongs to the number only if a digit follows it.
        if (end + 1 < rest.size() && rest[end] == '.' && IsDigit(rest[end + 1]))
            end = FindNoDigit(end + 1);
        if (end < rest.size() && (rest[end] == 'e' || rest[end] == 'E')) {
            const std::size_t exponent = rest.find_first_not_of("+-", end + 1);
            // At most one sign, then a digit: 1e-3 is one number, while 2else gives 2 and the
            // keyword else.
            if (exponent <= end + 2 && exponent < rest.size() && IsDigit(rest[exponent]))
                end = FindNoDigit(exponent);
        }
        const std::string_view text = Take(end);
        const auto number = FromText<double>(text);
        if (!number)
            throw ScriptError(fmt::format("{} is no number", text), line);
        Add(Kind::Number, text);
        tokens.back().number = *number;
    }

    std::size_t FindNoDigit(std::size_t from) const { return std::find_if_not(rest.begin() + from, rest.end(), IsDigit) - rest.begin(); }

    void Add(Kind kind, std::string_view text) { tokens.push_back({kind, std::string(text), 0, line, isAfterSpace}); }

    std::string_view Take(std::size_t size)
    {
        const std::string_view taken = rest.substr(0, size);
        rest.remove_prefix(size);
        return taken;
    }

    std::string_view rest;
    std::vector<ScriptToken> tokens;
    int line = 1;
    bool isAfterSpace = false;
};

} // namespace

std::vector<ScriptToken> CutScript(std::string_view source)
{
    return Lexer(source).Cut();
}
