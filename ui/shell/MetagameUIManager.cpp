/*
 * Keeps a count of blockers that holds the commodity counters still, and a list of ids from which
 * the clock picks one each second. Both start afresh when booting starts.
 */
#include "ui/shell/MetagameUIManager.h"

#include "engine/Time.h"

void MetagameUIManager::RemoveCommodityUpdateBlocker()
{
    // A block can outlive the reset at boot. Without the floor its end would leave -1, and the
    // next block would only raise that to 0 and hold nothing.
    commodityUpdateBlockCounter = std::max(commodityUpdateBlockCounter - 1, 0);
}

MetagameUIManager::CommodityUpdateBlock::~CommodityUpdateBlock()
{
    if (MetagameUIManager* manager = NullableInstance())
        manager->RemoveCommodityUpdateBlocker();
}

void MetagameUIManager::AddRosetteID(std::int64_t id)
{
    // An id listed twice would get two turns in each round.
    if (std::ranges::find(rosetteSequenceIDList, id) == rosetteSequenceIDList.end())
        rosetteSequenceIDList.push_back(id);
}

void MetagameUIManager::RemoveRosetteID(std::int64_t id)
{
    std::erase(rosetteSequenceIDList, id);
}

std::int64_t MetagameUIManager::GetRosetteCyclingSequencedID() const
{
    // Whole seconds choose the place: with ids 4, 7 and 9, second 5 gives 5 % 3 = 2, so it is 9's
    // turn.
    const auto second = static_cast<std::size_t>(Time::time);
    return rosetteSequenceIDList.empty() ? 0 : rosetteSequenceIDList[second % rosetteSequenceIDList.size()];
}

Task<> MetagameUIManager::OnBootStart(int /*bootCount*/)
{
    ResetCommodityUpdateBlocker();
    ResetRosetteIDs();
    co_return;
}

#include "ui/shell/MetagameUIManager.described.h"
