/*
 * Builds the descriptive parts of events: a text that tells where in the game something happened,
 * and tables of rewards. Both reward builders read their texts through ReadReward and take their
 * keys from RemapFriendlyIdToName, so that an id has the same name in either table.
 */
#include "analytics/AnalyticsDataManager.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "engine/NumberText.h"
#include "engine/Transform.h"
#include "player/ProfileManager.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

/// From the top object down: "Root/Panel/Button".
std::string BuildHierarchyPath(const Transform& place)
{
    const Transform* parent = place.GetParent();
    return (parent ? BuildHierarchyPath(*parent) + "/" : "") + place.GetName();
}

struct Reward {
    std::string id;
    std::optional<std::int64_t> amount;
};

/// "commodityCash:100"
Reward ReadReward(const std::string& text)
{
    // find gives npos without a colon, and min turns that into the size, so that one comparison
    // tells a bare id.
    const std::size_t idEnd = std::min(text.find(':'), text.size());
    if (idEnd == text.size())
        return {text, {}};
    // The number ends at a second colon or at the end: "a:5:x" gives 5. Without a second colon the
    // length is far too large, and substr cuts it to what is left.
    return {text.substr(0, idEnd), FromText<std::int64_t>(text.substr(idEnd + 1, text.find(':', idEnd + 1) - idEnd - 1))};
}

} // namespace

std::string AnalyticsDataManager::BuildContextInformation(const Transform* place, std::string_view userData)
{
    // Without a mode stack the result is empty, even if a place or user data was given.
    const auto modes = modeStack();
    if (!modes)
        return "";
    // With modes "a" and "b", one modal root, a place and user data it becomes
    // "map/a/b|Modal|Root/Button|data".
    std::string context = "map";
    for (const std::string& mode : *modes)
        context += "/" + mode;
    for (const UIRoot* root : UIRoot::GetActiveModalRoots())
        context += "|" + BuildHierarchyPath(root->GetTransform());
    if (place)
        context += "|" + BuildHierarchyPath(*place);
    if (!userData.empty())
        context.append("|").append(userData);
    return context;
}

std::string AnalyticsDataManager::BuildUIContextInformation(const UIElement* element, std::string_view userData)
{
    return BuildContextInformation(element ? &element->GetTransform() : nullptr, userData);
}

/// Our reports know a card without a number as 0, and each further one of its kind as one more than its number.
std::optional<EventTable> AnalyticsDataManager::BuildRewardTable(const std::vector<std::string>& rewards)
{
    if (rewards.empty())
        return std::nullopt;
    Map<std::string, std::int64_t> cards, commodities;
    for (const std::string& text : rewards) {
        const Reward reward = ReadReward(text);
        // What has no commodity definition counts as a card. Each adds its number and one, and the
        // loop below takes one off the sum: "x" alone gives 0, "x:2" and "x" give 3 + 1 - 1 = 3. A
        // commodity without a number is left out.
        if (!CardDefinitionManager::CardDefinition<CommodityCardDefinition>(reward.id))
            cards[reward.id] += reward.amount.value_or(0) + 1;
        else if (reward.amount)
            commodities[reward.id] += *reward.amount;
    }
    EventTable table;
    for (const auto& [id, count] : cards)
        table[RemapFriendlyIdToName(id)] = count - 1;
    for (const auto& [id, amount] : commodities)
        table[RemapFriendlyIdToName(id)] = amount;
    return table;
}

std::optional<EventTable> AnalyticsDataManager::BuildRewardLevelTable(const std::vector<std::string>& rewards)
{
    if (rewards.empty())
        return std::nullopt;
    EventTable table;
    for (const std::string& text : rewards) {
        const std::string id = ReadReward(text).id;
        // Only weapons that the profile has get an entry, so the table can be empty although
        // rewards were given.
        if (const SharedCard card = ProfileManager::Instance()->FindCard(id); card && card->Type() == CardStore::WeaponCardType)
            table[RemapFriendlyIdToName(id)] = card->value;
    }
    return table;
}

std::string AnalyticsDataManager::RemapFriendlyIdToName(std::string_view friendlyId)
{
    return friendlyId == "commodityCash" ? "cash" : friendlyId == "commodityHard" ? "gold" : std::string(friendlyId);
}
