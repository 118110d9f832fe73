/*
 * Turns a card, a friendly id or a promised reward into a CardLook with its name, kind, rarity and
 * pictures. The other two overloads of Of lead to the one for a SharedCard, except for a promise
 * of a mere rarity, which has no card. That one finds the definition, fills in what is common and
 * tries DescribeAs class by class, until one matches and its Describe adds the rest. A promise
 * then adds its count, which GetCountText puts into words.
 */
#include "frontend/cards/CardLook.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardNames.h"
#include "cards/Consumables.h"
#include "cards/FriendlyIDData.h"
#include "cards/VIPManager.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

std::string FormatCount(std::string_view key, std::string_view count)
{
    return TextManager::Msg(key, {{"<VALUE>", count}});
}

void Describe(CardLook& look, const CommodityCardDefinition& definition)
{
    look.kind = CardLook::Kind::Commodity;
    // Overrides the rarity that Of has just looked up.
    look.rarity = CardRarity::Common;
    look.picture = look.largePicture = definition.ResolvedCardIcon();
    // A commodity that is also a consumable takes its name from there, in place of the one Of
    // found. This comes before the special case below, which copies the name.
    const ConsumableDefinition* consumable = ConsumableManager::GetDefFromCommodity(definition.friendlyID);
    if (consumable)
        look.name = TextManager::Msg(consumable->txtID);
    if (definition.friendlyID == "commoditySubsBought") {
        look.kindText = look.name;
        return;
    }
    constexpr std::array<std::string_view, 4> counted{"commodityScanner", "commoditySlowMo", "commoditySupercharge",
                                                      "commodityArmorPierce"};
    // Reads the card, so Of has to store it in the look before it describes anything.
    const std::string amount = FormatNumber(look.card->value);
    // The four listed above get their amount worded as a count. The others show the bare number.
    look.kindText = std::ranges::find(counted, definition.friendlyID) != counted.end() ? FormatCount("TX_MINICARD_Count", amount) : amount;
    look.kindSprite = GetCommodityAtlasSprite(definition.friendlyID);
}

void Describe(CardLook& look, const EquippableBaseCardDefinition& definition, CardLook::Kind kind, std::string_view kindKey)
{
    look.kind = kind;
    look.kindText = TextManager::Msg(kindKey);
    look.picture = definition.GetIcon();
    // With a base definition, the large picture is the base's, so the steps of a chain share it,
    // while the normal picture comes from this step.
    look.largePicture = definition.GetBaseDef() ? definition.GetBaseDef()->cardIcon : definition.cardIcon;
    look.progress = CardProgress::Create(look.card.get());
}

void Describe(CardLook& look, const PerkCardDefinition& definition)
{
    Describe(look, definition, CardLook::Kind::Perk, "TX_FULLSCREENCARD_Type_Perk");
}

void Describe(CardLook& look, const SquadCardDefinition& definition)
{
    Describe(look, definition, CardLook::Kind::Squad, "TX_FULLSCREENCARD_Type_Squad");
}

void Describe(CardLook& look, const WeaponCardDefinition& definition)
{
    look.kind = CardLook::Kind::Weapon;
    look.kindText = TextManager::Msg("TX_FULLSCREENCARD_Type_Weapon");
    look.picture = look.largePicture = definition.cardIcon;
}

void Describe(CardLook& look, const BulletSkinCardDefinition& definition)
{
    look.kind = CardLook::Kind::BulletSkin;
    look.kindText = TextManager::Msg("TX_FULLSCREENCARD_Type_BulletSkin");
    look.picture = look.largePicture = definition.cardIcon;
}

void Describe(CardLook& look, const WeaponSkinCardDefinition& definition)
{
    // Without a skinImage there is no picture at all, rather than the ending on its own.
    look.kind = CardLook::Kind::WeaponSkin;
    look.kindText = TextManager::Msg("TX_FULLSCREENCARD_Type_WeaponSkin");
    // The material without this ending is for the weapons themselves.
    look.picture = look.largePicture = definition.skinImage.empty() ? "" : definition.skinImage + "_UI";
}

void Describe(CardLook& look, const MiscCardDefinition& definition)
{
    look.kind = CardLook::Kind::Misc;
    // The name of this one depends on a version and replaces the one from Of. It's set before the
    // next line copies it into kindText.
    if (definition.friendlyID == "miscSub2")
        look.name = VIPManager::GetVersionedUIText(GetNameKey(definition));
    look.kindText = look.name;
    look.picture = look.largePicture = definition.cardIcon;
}

/// Whether it is of that class.
template<class Definition>
bool DescribeAs(CardLook& look)
{
    // Compares the exact class, so one derived from Definition doesn't match. After this test the
    // static_cast below is valid.
    if (&look.definition->GetType() != reflect::TypeOf<Definition>())
        return false;
    Describe(look, static_cast<const Definition&>(*look.definition));
    return true;
}

} // namespace

CardLook CardLook::Of(SharedCard card)
{
    if (card && card->fID.find(':') != std::string::npos) { // With an amount, no definition is found.
        // The card is shared and const, so its id is trimmed in a copy. The caller's card keeps an
        // id such as commodityCash:100, while the look holds the copy.
        MetaCard bare = *card;
        bare.fID = CardStore::TrimFriendly(card->fID);
        card = std::make_shared<const MetaCard>(std::move(bare));
    }
    CardLook look;
    look.definition = card ? CardDefinitionManager::CardDefinition(card->fID) : nullptr;
    // Without a card or a definition the look stays at its defaults, and its card is null even if
    // one was passed in.
    if (!look.definition)
        return look;
    // Has to come after the lookup, which still reads card, and before the DescribeAs calls, which
    // need the value and progress of look.card.
    look.card = std::move(card);
    look.kind = Kind::Other;
    look.rarity = CardDefinitionManager::GetRarity(look.definition->friendlyID, CardRarity::Common);
    if (const std::string key = GetNameKey(*look.definition); !key.empty())
        look.name = TextManager::Msg(key);
    // The chain stops at the first class that matches, and its result isn't needed: if none does,
    // kind is still Other.
    DescribeAs<PerkCardDefinition>(look) || DescribeAs<SquadCardDefinition>(look) || DescribeAs<WeaponCardDefinition>(look) ||
        DescribeAs<CommodityCardDefinition>(look) || DescribeAs<WeaponSkinCardDefinition>(look) ||
        DescribeAs<BulletSkinCardDefinition>(look) || DescribeAs<MiscCardDefinition>(look);
    // A definition of none of these classes loses its name again but keeps its rarity.
    if (look.kind == Kind::Other)
        look.name.clear();
    return look;
}

CardLook CardLook::Of(const std::string& friendlyID)
{
    std::optional<MetaCard> card = CardDefinitionManager::DummyCardFromFriendlyID(friendlyID);
    if (!card)
        return {};
    return Of(std::make_shared<const MetaCard>(*std::move(card)));
}

CardLook CardLook::Of(const FriendlyIDData& promise)
{
    CardLook look;
    if (promise.cardType == FriendlyIDData::CardType::Rarity) {
        look.kind = Kind::AnyOfRarity;
        look.rarity = promise.cardRarity;
    } else {
        // This makes a look from a stand-alone card for the id. If that kind has progress and the
        // player owns such a card, the look is made again from his, so that it shows his progress.
        look = Of(promise.cardID);
        if (const SharedCard own = look.HasProgress() ? FindCardAgain(look.card) : nullptr)
            look = Of(own);
    }
    // Set last, since both assignments above replace the whole look and would wipe the count.
    look.count = promise.cardCount;
    look.countAsString = promise.cardCountAsString;
    return look;
}

std::string CardLook::GetCountText() const
{
    // A promise of a rarity words its count from the string, whatever the number is. Otherwise a
    // count of zero or less returns the string as it is, and a positive one is formatted, with a
    // text of its own for commodities.
    if (kind == Kind::AnyOfRarity)
        return FormatCount("TX_MINICARD_Count", countAsString);
    if (count <= 0)
        return countAsString;
    return FormatCount(kind == Kind::Commodity ? "TX_MINICARD_CommodityCount" : "TX_MINICARD_Count", FormatNumber(count));
}

SharedCard FindCardAgain(const SharedCard& card)
{
    if (!card)
        return nullptr;
    const ProfileManager& player = *ProfileManager::Instance();
    // The same card by its own ID comes first. Only if that is gone are the player's cards of the
    // same type searched for one with the same base definition.
    if (const SharedCard found = player.FindCard(card->iID))
        return found;
    // It may have come back as another step of its chain.
    const auto getBase = [](const SharedCard& each) {
        const auto* step = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(each->fID);
        return step ? step->GetBaseDef() : nullptr;
    };
    const auto* base = getBase(card);
    const SharedCards& cards = player.Cards(card->Type());
    const auto found = std::ranges::find(cards, base, getBase);
    // Cards without a base yield null as well, so a null base would match the first of those, an
    // unrelated card. Testing base rules that out.
    return base && found != cards.end() ? *found : nullptr;
}
