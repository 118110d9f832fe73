/*
 * Turns the server's "key:value" text into fields by reflection. OfferMeta::Read goes through the
 * fields and looks up each key, and the field's type decides how the value is read; a new field
 * needs no code here if its type is among the kinds handled. Explain goes the other way, through
 * the text, and so keeps its order.
 */
#include "frontend/store/offers/OfferMeta.h"

#include <ranges>

#include "engine/NumberText.h"
#include "ui/text/TextTokens.h"

namespace
{

using reflect::Kind;

std::int32_t ToNumber(std::string_view text)
{
    return FromText<std::int32_t>(text).value_or(0);
}

void Read(const reflect::Type& type, void* value, std::string_view text)
{
    if (type.kind == Kind::String)
        *static_cast<std::string*>(value) = text;
    else if (type.kind == Kind::Bool)
        *static_cast<bool*>(value) = ToNumber(text) != 0;
    else if (type.kind == Kind::Integer)
        reflect::SetInteger(type, value, ToNumber(text));
    else if (type.kind == Kind::Optional)
        Read(*type.elements->value, type.elements->add(value, nullptr), text);
    else if (type.kind == Kind::List)
        for (const auto part : std::views::split(text, ';'))
            if (!part.empty())
                Read(*type.elements->value, type.elements->add(value, nullptr), std::string_view(part.begin(), part.end()));
}

} // namespace

OfferMeta OfferMeta::Read(std::string_view meta)
{
    OfferMeta read;
    // A key without a value counts as absent, so the field keeps its default.
    for (const reflect::Field* field : reflect::TypeOf<OfferMeta>()->AllFields())
        if (const std::string_view text = GetCommaSeparatedProperty(meta, field->key); !text.empty())
            ::Read(*field->type, field->In(&read), text);
    return read;
}

std::string OfferMeta::Explain(std::string_view meta)
{
    std::string lines;
    for (const auto part : std::views::split(meta, ',')) {
        const std::string_view pair(part.begin(), part.end());
        const std::size_t colon = pair.find(':');
        const reflect::Field* field = colon == pair.npos ? nullptr : reflect::TypeOf<OfferMeta>()->FindField(pair.substr(0, colon));
        // Only the exact key counts, however the field was found.
        if (!field || field->key != pair.substr(0, colon))
            continue;
        std::string name(field->name);
        name.front() = static_cast<char>(std::toupper(static_cast<unsigned char>(name.front())));
        // The pair is cut at its first colon, so a value may hold further ones, as in
        // "er:commodityHard:50".
        lines += fmt::format("{}:{}\n", name, pair.substr(colon + 1));
    }
    return lines;
}

#include "frontend/store/offers/OfferMeta.described.h"
