/*
 * Puts a factory's loads and unloads one after the other on its own queue and returns the factory
 * as the handle to wait for; content packs are handled apart from that, with a separate handle.
 */
#include "content/game/AssetFactoryBase.h"

#include "content/AssetManager.h"
#include "content/ContentApplySession.h"
#include "content/GameAssetManager.h"
#include "server/BundleVersion.h"

std::shared_ptr<ZubYieldInstruction> AssetFactoryBase::Queue(Task<> work)
{
    queue->Add(shared_from_this(), std::move(work));
    return shared_from_this();
}

std::shared_ptr<ZubYieldInstruction> AssetFactoryBase::BindContentApply(const std::vector<std::string>& paths)
{
    std::vector<std::string> packs;
    for (const std::string& path : paths) {
        // Three paths in two packs give two entries. A path without a pack is logged and left out.
        const std::string pack = AssetManager::AssetContentPackID(path);
        if (pack.empty())
            Log::Error(fmt::format("[ASSET] - Asset {} has no pack!", path));
        else if (std::ranges::find(packs, pack) == packs.end())
            packs.push_back(pack);
    }
    const auto session = ContentApplySession::OpenContentApplySession(std::string(bundleVersion), packs);
    // Only packs that aren't valid yet need the scheduler.
    if (session && !session->ContentPacksValid(packs)) {
        contentYield = GameAssetManager::Instance()->contentApplyScheduler->ScheduleApplySession(session);
    } else {
        if (session)
            session->BindMissingContent(packs); // An earlier run may have downloaded them.
        contentYield = std::make_shared<ZubYieldInstruction>("AssetFactory Apply Empty");
    }
    return contentYield;
}
