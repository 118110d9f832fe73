// CardsTest.h: for tests of the rules of cards, with definitions and the player's cards in a few words.
#pragma once

#include "cards/CardDefinitionManager.h"
#include "engine/Json.h"
#include "engine/World.h"
#include "player/ProfileManager.h"

class CardsTest : public testing::Test
{
protected:
    CardsTest() { World::Reset(); }

    /// From the text of a data file.
    template<class T>
    void Define(std::string_view json)
    {
        for (T& definition : FromJson<std::vector<T>>(json, {.handWritten = true}))
            catalogue.Add(std::move(definition));
    }
    /// All that was defined. Before, the game knows nothing of it.
    void UseDefinitions() { CardDefinitionManager::SetCatalogue(std::exchange(catalogue, {})); }

    template<class T>
    static const T& Get(std::string_view friendlyID)
    {
        const T* definition = CardDefinitionManager::CardDefinition<T>(friendlyID);
        if (!definition)
            throw std::out_of_range(fmt::format("There is no {}.", friendlyID));
        return *definition;
    }

    /// Of each friendly id the player has one card here, which takes the place of the one before.
    static SharedCard Own(const std::string& friendlyID, std::int64_t value = 0)
    {
        ProfileManager::Instance()->AddCard({.fID = friendlyID, .iID = MetaID(friendlyID), .value = value});
        return ProfileManager::Instance()->FindCard(friendlyID);
    }
    static void Lose(const std::string& friendlyID) { ProfileManager::Instance()->RemoveCard(MetaID(friendlyID)); }

    CardCatalogue catalogue;
};
