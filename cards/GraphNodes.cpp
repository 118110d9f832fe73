// What graphs make of the friendly ids of cards.
#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "graph/runtime/Calculation.h"

namespace
{

using Zub::Calculation;

constexpr Zub::ConnectorText inputs[] = {{"ID", "ID", "ID"}};

// Both nodes have the same single input and one output; they differ in who owns the result. The
// second makes a new object for each calculation.
const Zub::NodeType nodes[] = {
    Calculation("GraphNodeMakeWeaponCardDefinition", "Make/WeaponCardDefinition",
                [](const Zub::Text& id) {
                    const auto catalogue = CardDefinitionManager::KeepCatalogue();
                    // The pointer leads to the definition but shares ownership of the catalogue,
                    // which thus lives as long as the graph holds the result. Copying the
                    // definition isn't needed.
                    return std::shared_ptr<const WeaponCardDefinition>(catalogue, catalogue->Find<WeaponCardDefinition>(id.value_or("")));
                },
                inputs, {{"OUT", "WeaponCardDefinition", "New Value"}}),
    Calculation("GraphNodeMakeFriendlyIDData", "Make/FriendlyIDData",
                [](const std::string& id) { return std::make_shared<FriendlyIDData>(id); }, inputs,
                {{"OUT", "FriendlyIDData", "New Value"}}),
};

} // namespace
