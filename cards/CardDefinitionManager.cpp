/*
 * Gathers the card files into one catalogue and answers questions about cards from it. LoadData
 * requests each entry of cardFiles, and the entry's own add function fills a catalogue that the
 * callbacks share. The answer that completes the set passes it to SetCatalogue, which links it and
 * swaps it in; until then lookups go on reading the former one, so they don't see a half-filled
 * catalogue.
 */
#include "cards/CardDefinitionManager.h"

#include "cards/CardFiles.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "engine/Log.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "ui/text/TextManager.h"

namespace
{

const BootFiles files(ProfileManager::idBoot1, &CardDefinitionManager::LoadData);

/// Files on their way.
struct Loading {
    CardCatalogue catalogue;
    std::size_t received = 0;
};

} // namespace

void CardDefinitionManager::LoadData(IDataFileProvider& provider)
{
    // Each callback holds a share, so this outlives LoadData. A second call gets its own, and the
    // two counts don't mix.
    const auto loading = std::make_shared<Loading>();
    for (const CardFile& file : cardFiles) {
        provider.RequestDataFile2(file.name, Bind([loading, &file](const std::string& json) {
                                      file.add(json, file.name, loading->catalogue);
                                      // Files may come in any order, as only their number counts.
                                      // If add throws, the file isn't counted and the former
                                      // catalogue stays.
                                      if (++loading->received == cardFiles.size())
                                          SetCatalogue(std::move(loading->catalogue));
                                  }));
    }
}

void CardDefinitionManager::SetCatalogue(CardCatalogue newCatalogue)
{
    // Has to come before the move below, after which the catalogue is const.
    for (const std::string& fault : newCatalogue.Link())
        Log::Error(fault);
    // After A, B and C have been set in turn, C is current, B is in last, and A has lost its owner
    // here.
    last = std::exchange(*catalogue, std::make_shared<const CardCatalogue>(std::move(newCatalogue)));
}

std::string_view CardDefinitionManager::CardTypeFromFriendlyID(std::string_view fid)
{
    const ::CardDefinition* definition = CardDefinition(fid);
    return definition ? std::string_view(definition->cardType) : "";
}

std::string CardDefinitionManager::InternalIDToFriendlyID(const MetaID& id)
{
    const SharedCard card = ProfileManager::Instance()->FindCard(id);
    return card ? card->fID : "";
}

std::optional<MetaCard> CardDefinitionManager::DummyCardFromFriendlyID(std::string_view id)
{
    const std::string_view bareID = CardStore::TrimFriendly(id);
    const ::CardDefinition* definition = CardDefinition(bareID);
    if (!definition)
        return std::nullopt;
    MetaCard card{.iID = MetaID::DebugFreeID()};
    const reflect::Type& type = definition->GetType();
    if (type.IsA(*reflect::TypeOf<CommodityCardDefinition>())) {
        // Reads id, since bareID has lost the amount. Without a readable amount the value is 0.
        const std::optional<CardAmount> amount = CardAmount::Read(id);
        card.fID = bareID;
        card.value = amount ? amount->count : 0;
    } else if (!type.IsA(*reflect::TypeOf<HeroCardDefinition>()) && !type.IsA(*reflect::TypeOf<WeaponPartCardDefinition>()) &&
               !type.IsA(*reflect::TypeOf<MiscEquipCardDefinition>())) {
        card.fID = id;
    }
    return card;
}

CardRarity CardDefinitionManager::GetRarity(std::string_view friendlyID, CardRarity fallBack)
{
    return GetCatalogue().GetRarity(friendlyID, fallBack);
}

std::string CardDefinitionManager::GenericCardTitleText(const MetaCard& card)
{
    return TextManager::Msg("CTITLE_" + card.fID);
}

std::string CardDefinitionManager::GenericCardBodyText(const MetaCard& card)
{
    return TextManager::Msg("CBODY_" + card.fID);
}
