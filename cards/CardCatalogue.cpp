#include "cards/CardCatalogue.h"

const CardDefinition* CardCatalogue::Find(std::string_view friendlyID) const
{
    const auto* definition = definitions.TryGet(friendlyID);
    return definition ? definition->get() : nullptr;
}
