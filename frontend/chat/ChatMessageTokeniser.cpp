/*
 * Replaces the tokens of a chat text and collects in TokenData what the row needs besides the
 * text. One Expansion serves a whole call, including the texts that name each other, so everything
 * inserted draws on the same room. Expand takes out the tokens that only carry data, then expands
 * named texts by calling itself, then appends donations and puts in raw text last.
 */
#include "frontend/chat/ChatMessageTokeniser.h"

#include "core/EnumHelper.h"
#include "engine/NumberText.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/UIPalette.h"

namespace
{

using TokenData = ChatMessageTokeniser::TokenData;

/// Texts may name each other in circles.
constexpr int deepestTag = 4;
/// In bytes: what all tokens of a text may bring together, far more than a row shows.
constexpr std::size_t mostInserted = 20'000;

struct Expansion {
    const ChatMessageTokeniser::Strings& strings;
    const std::int32_t base;
    const ChatMessageTokeniser::WriteString writeRawText;
    std::size_t room = mostInserted;

    /// The part, or nothing if there is no room for it any more.
    std::string Admit(std::string part)
    {
        // A part that doesn't fit uses up all the room, so that nothing shorter slips in behind
        // the gap. With 100 bytes left, a part of 101 is dropped, and so is one of 5 after it.
        const bool fits = part.size() <= room;
        room = fits ? room - part.size() : 0;
        return fits ? std::move(part) : "";
    }
    /// Null if there is none.
    const std::string* Find(std::int64_t offset) const
    {
        // Added in 64 bits, so a huge number in a token can't overflow. Negative and too large
        // results give null.
        const std::int64_t index = base + offset;
        return index >= 0 && index < std::ssize(strings) ? &strings[static_cast<std::size_t>(index)].text : nullptr;
    }
    /// That whose number the token has, which is taken out.
    const std::string* Extract(std::string_view token, std::string& text) const
    {
        std::int32_t offset = 0;
        // Null means either that the text has no such token or that its number belongs to no
        // string.
        return ExtractToken(token, text, offset) ? Find(offset) : nullptr;
    }
    std::string Expand(std::string text, TokenData& data, int depth);
    std::string ListDonations(std::int32_t offset);
    /// Each of them.
    template<class Write>
    void Replace(std::string_view token, std::string& text, Write write) const
    {
        std::string written;
        for (std::size_t place = 0;;) {
            written.clear(); // For a token without a number.
            const auto found = ReplaceTokenUsingInteger(
                token, text,
                [&](std::int32_t offset) {
                    // Once the room is used up, write isn't called any more, which also spares the
                    // expansion of further named texts.
                    const std::string* string = Find(offset);
                    return written = string && room > 0 ? write(*string) : "";
                },
                place);
            if (!found)
                return;
            // The search goes on behind what was inserted, so this pass doesn't look for tokens in
            // there. A token at 10 that is replaced by 5 bytes is followed by a search from 15.
            place = *found + written.size();
        }
    }
};

void ExtractColour(std::string_view token, std::string& text, Color& colour)
{
    std::string digits;
    // Only six digits that can be converted change the colour; otherwise the caller's value stays.
    if (ExtractToken(token, text, digits) && digits.size() == 6)
        colour = ConvertHexToColour(digits).value_or(colour);
}

void ExtractPack(std::string& text, std::optional<CardLayoutPackSetup>& pack)
{
    std::string name;
    if (ExtractToken("PackType:", text, name))
        if (const auto type = EnumHelper::EnumValue<CardLayout::PackType>("Cardpack_" + name))
            pack = {.packType = *type, .mergeDuplicates = true};
    std::string chest;
    // The extraction stands first in the condition so that the token leaves the text even if a
    // pack is already set. A chest gives only a general pack and doesn't replace one with a type.
    if (ExtractToken("ChestType:", text, chest) && !chest.empty() && !pack)
        pack = {.mergeDuplicates = true};
}

std::string Expansion::ListDonations(std::int32_t offset)
{
    std::string lines;
    for (std::int64_t i = offset;; ++i) {
        const std::string* donation = Find(i);
        const std::size_t colon = donation ? donation->find(':') : std::string::npos;
        const auto count =
            colon == std::string::npos ? std::nullopt : FromText<std::int64_t>(std::string_view(*donation).substr(colon + 1));
        // The list has no length of its own: it ends at the first string that is missing or has no
        // number behind a colon, or when the room is used up.
        if (!count || room == 0)
            return lines;
        // The name ends at the underscore or the colon, whichever comes first: "Archer_1:3" and
        // "Archer:3" both give "TX_CTITLE_Archer" and a count of 3.
        const std::string key = "TX_CTITLE_" + donation->substr(0, std::min(donation->find('_'), colon));
        const std::string name = TextManager::GetHasMessage(key) ? TextManager::Msg(key) : ChatMessageTokeniser::Quote(key);
        lines += Admit(fmt::format("{}{}x {}", lines.empty() ? "" : "\n", FormatNumber(*count), name));
    }
}

std::string Expansion::Expand(std::string text, TokenData& data, int depth)
{
    std::string value;
    // An unknown value leaves the type as it was.
    if (ExtractToken("T:", text, value))
        data.type = value == "Neg" ? TokenData::Type::Negative : value == "Pos" ? TokenData::Type::Positive : data.type;
    if (ExtractToken("Button:", text, value))
        data.buttonText = value;
    if (const std::string* card = Extract("CardFID:", text))
        data.cardFID = *card;
    ExtractPack(text, data.packSetup);
    if (ExtractToken("Icon:", text, value) && !value.empty())
        data.icon = value;
    ExtractColour("TCol:", text, data.textColour);
    ExtractColour("PCol:", text, data.panelColour);
    if (const std::string* mission = Extract("Mission:", text)) {
        // "abc:2" gives the UID "abc" and stage 2. Without a second field the stage stays as it
        // was, and an unreadable one makes it 0.
        data.missionUID = std::string(ExtractField(*mission, ':', 0).value_or(""));
        if (const auto stage = ExtractField(*mission, ':', 1))
            data.missionStage = FromText<std::int32_t>(*stage).value_or(0);
    }
    Replace("Tag:", text, [this, depth](const std::string& key) {
        if (!TextManager::GetHasMessage(key))
            return Admit(ChatMessageTokeniser::Quote(key));
        // What a named text says about type, colours or buttons is dropped; only the outermost
        // text decides those.
        TokenData ignored;
        // The template is admitted before its expansion and the insertions within it on their own,
        // so the result isn't counted again. At depth 4 a known key gives nothing, which ends a
        // circle.
        return depth < deepestTag ? Expand(Admit(TextManager::Msg(key)), ignored, depth + 1) : "";
    });
    std::int32_t donations = 0;
    // The list goes to the end of the text, wherever its token stood.
    if (ExtractToken("TroopDonations:", text, donations))
        text += ListDonations(donations);
    // Comes last so that the steps above don't treat tokens inside the raw text as part of the
    // template.
    Replace("RawText:", text, [this](const std::string& written) { return Admit(writeRawText(written)); });
    return text;
}

} // namespace

std::string ChatMessageTokeniser::Quote(const std::string& string)
{
    return UITextBlock::EscapeTags(string, true);
}

std::string ChatMessageTokeniser::ExpandTokens(std::string text, std::int32_t tokenIndexBase, const Strings& strings, TokenData& data,
                                               WriteString writeRawText)
{
    // The strings are held by reference only for the length of this call, and each call starts
    // with the full room.
    return Expansion{strings, tokenIndexBase, writeRawText}.Expand(std::move(text), data, 0);
}
