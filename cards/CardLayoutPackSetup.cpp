/*
 * Takes the names of sprites from the enumerators themselves by reflection, so renaming an
 * enumerator also changes the sprite that is asked for.
 */
#include "cards/CardLayoutPackSetup.h"

std::string_view CardLayoutPackSetup::GetSpriteForPackType(CardLayout::PackType packType)
{
    const auto* name = reflect::TypeOf<CardLayout::PackType>()->FindEnumerator(static_cast<std::int64_t>(packType));
    return name ? name->name : "";
}

std::string_view CardLayoutPackSetup::GetSpriteForPackType(std::string_view packTypeAsString)
{
    if (packTypeAsString.empty())
        return "";
    const auto* type = reflect::TypeOf<CardLayout::PackType>();
    // "Cardpack_Perk" is found here, "Perk" only with the prefix below, and a name unknown both
    // ways gets the generic sprite.
    const auto* name = type->FindEnumerator(packTypeAsString);
    if (!name)
        name = type->FindEnumerator(fmt::format("Cardpack_{}", packTypeAsString)); // Packs and offers leave that out.
    return name ? name->name : GetSpriteForPackType(CardLayout::PackType::Cardpack_Generic);
}
