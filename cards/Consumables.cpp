#include "cards/Consumables.h"

#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "player/ProfileManager.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

std::string ConsumableDefinition::GetResolvedDescription() const
{
    std::string text = TextManager::Msg(txtDescription);
    const auto left = miscCardID.empty() ? ServerTime::Span::zero() : ProfileManager::Instance()->GetMiscCardTimeSpan(miscCardID);
    if (left > ServerTime::Span::zero())
        text += "\n" + FormatTimeLong(std::chrono::duration_cast<std::chrono::milliseconds>(left));
    return text;
}

void ConsumableManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2("Consumables.JSON", Bind([](const std::string& json) {
                                  ConsumableManager::consumableDefs = ZubJson::ToRecords<ConsumableDefinition>(json, "Consumables.JSON");
                              }));
}

const ConsumableDefinition* ConsumableManager::GetDefFromCommodity(std::string_view commodityID)
{
    const auto found = std::ranges::find(*consumableDefs, commodityID, &ConsumableDefinition::commodityID);
    return found == consumableDefs->end() ? nullptr : &*found;
}

#include "cards/Consumables.described.h"
