/*
 * Lends menus a few proxy enemies whose skin can be chosen freely. LoadManagedCharacter takes a
 * proxy, loads the skin and weapon, and then makes that skin the proxy's only look;
 * SpawnManagedCharacter puts the proxy into a viewer, and ReleaseManagedCharacter takes it out and
 * unloads the assets. Both loading and releasing return the context itself, which callers can wait
 * for. Spawn only after the load has ended, as the proxy has its new look only then.
 */
#include "world/characters/ManagedCharacters.h"

#include <fmt/ranges.h>

#include "ai/brain/BehaviourText.h"
#include "content/GameAssetManager.h"
#include "core/WaitingMark.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "world/characters/EnemyManager.h"
#include "world/characters/SpawnViewer.h"

namespace
{

/// An enemy that looks as its menu wants it, and whose skin can be exchanged.
struct Proxy {
    const char* enemyID;
    const char* factoryPrefix;
};
// The IDs must be among the enemy definitions, or setting the skin has no effect. Each proxy has
// its own prefix, so the same parts on two of them still give different asset keys.
constexpr std::array proxies{Proxy{"uiProxy0", "SE0:"}, Proxy{"uiProxy1", "SE1:"}, Proxy{"uiProxy2", "SE2:"}, Proxy{"uiProxy3", "SE3:"}};

} // namespace

/// Waits while it loads or is released.
struct ManagedCharacters::Context final : ZubYieldInstruction {
    Context(ManagedCharacter loaded, std::size_t lentProxy)
        : ZubYieldInstruction("ManagedCharacterContext"), character(std::move(loaded)), proxy(lentProxy)
    {
    }

    // Fields that are empty are left out, and without any the result is empty. The weapon "rifle"
    // without a key, with the animations "calm", gives
    // "+brain:weaponID=rifle:weaponKey=all:animSet=calm". A weaponKey without a weaponID is
    // ignored.
    std::string GetBehaviour() const
    {
        std::string text;
        const auto add = [&text](std::string_view field, const std::string& value) {
            if (!value.empty())
                text += fmt::format("{}{}={}", text.empty() ? "+brain:" : ":", field, Behaviour::Escape(value));
        };
        add("weaponID", character.weaponID);
        if (!character.weaponID.empty())
            add("weaponKey", character.weaponKey.empty() ? "all" : character.weaponKey);
        add("weaponSkinID", character.weaponSkinID);
        add("animSet", character.animID);
        return text;
    }
    void ReleaseSpawn()
    {
        // The viewer is forgotten before it is told, so a repeated release does nothing.
        if (SpawnViewer* viewer = std::exchange(spawnViewer, nullptr))
            viewer->ReleaseItem();
    }

    const ManagedCharacter character;
    const std::size_t proxy; ///< in proxies
    std::vector<std::shared_ptr<AssetFactoryLoader>> loaders;
    Ref<SpawnViewer> spawnViewer;
    bool isReleased = false;
};

// Takes the first proxy that no context in the map uses. If all are in use, the answer is 0, which
// is then shared.
std::size_t ManagedCharacters::AllocateEnemyProxy() const
{
    for (std::size_t proxy = 0; proxy < proxies.size(); ++proxy)
        if (std::ranges::none_of(managedCharacterContexts, [proxy](const auto& each) { return each.second->proxy == proxy; }))
            return proxy;
    return 0;
}

std::shared_ptr<ZubYieldInstruction> ManagedCharacters::LoadManagedCharacter(const std::string& ctxID, ManagedCharacter character)
{
    if (managedCharacterContexts.contains(ctxID))
        throw std::logic_error(fmt::format("There is a figure \"{}\" already.", ctxID));
    const auto context = std::make_shared<Context>(std::move(character), AllocateEnemyProxy());
    managedCharacterContexts[ctxID] = context;

    // Must be built just as SetEnemySkinParts builds it, such as "SE1:head+body", because the
    // figure's factory is later looked up by that key.
    const std::string skin = fmt::format("{}{}", proxies[context->proxy].factoryPrefix, fmt::join(context->character.skinParts, "+"));
    for (const std::string& asset : {skin, context->character.weaponAsset}) // Enemies look for theirs in this context.
        if (!asset.empty())
            context->loaders.push_back(
                GameAssetManager::Instance()->LoadFactoryAssets(asset, GameAssetManager::assetContextGameSessionAll, {asset}));
    context->SetWaiting(); // The task may begin later.
    World::StartTask(Load(context));
    return context;
}

Task<> ManagedCharacters::Load(std::shared_ptr<Context> context)
{
    const WaitingMark mark(context);
    // Goes through a copy, since Release may empty the list while this waits.
    for (const auto& loader : std::vector(context->loaders))
        co_await loader;
    // A release during loading has already freed the proxy, perhaps for another figure, whose skin
    // this would overwrite.
    if (!context->isReleased)
        EnemyManager::Instance()->SetEnemySkinParts(proxies[context->proxy].enemyID, proxies[context->proxy].factoryPrefix,
                                                    context->character.skinParts);
}

void ManagedCharacters::SpawnManagedCharacter(std::string_view ctxID, SpawnViewer& viewer, Vector3 offset, std::string_view preset)
{
    const auto* found = managedCharacterContexts.TryGet(ctxID);
    // An entry exists from the start of loading, so this doesn't tell whether loading has ended.
    if (!found || (*found)->spawnViewer)
        throw std::logic_error(fmt::format("The figure \"{}\" {}.", ctxID, found ? "is in a viewer already" : "isn't loaded"));
    Context& context = **found;
    viewer.SpawnItem(std::make_shared<SMk_Spawn>(), offset, preset, context.GetBehaviour(), proxies[context.proxy].enemyID);
    context.spawnViewer = &viewer;
}

// Unlike spawning, this ignores figures that are unknown or in no viewer.
void ManagedCharacters::ShowManagedCharacter(std::string_view ctxID, bool state)
{
    const auto* found = managedCharacterContexts.TryGet(ctxID);
    if (SpawnViewer* viewer = found ? (*found)->spawnViewer.Get() : nullptr)
        viewer->Show(state);
}

void ManagedCharacters::ReleaseManagedCharacterSpawn(std::string_view ctxID)
{
    if (const auto* found = managedCharacterContexts.TryGet(ctxID))
        (*found)->ReleaseSpawn();
}

std::shared_ptr<ZubYieldInstruction> ManagedCharacters::ReleaseManagedCharacter(std::string_view ctxID)
{
    const auto* found = managedCharacterContexts.TryGet(ctxID);
    // For an unknown figure there is nothing to wait for, so the caller gets an instruction that
    // was never set waiting.
    if (!found)
        return std::make_shared<ZubYieldInstruction>("ManagedCharacterContext");
    const std::shared_ptr<Context> context = *found;
    // From here on the ID and the proxy are free for a new figure, even while the assets still
    // unload. The shared pointer above keeps the context alive, and the task then holds it too.
    managedCharacterContexts.erase(ctxID);
    context->isReleased = true;
    context->ReleaseSpawn();
    context->SetWaiting();
    World::StartTask(Release(context));
    return context;
}

Task<> ManagedCharacters::Release(std::shared_ptr<Context> context)
{
    const WaitingMark mark(context);
    std::vector<std::shared_ptr<ZubYieldInstruction>> unloads;
    // All unloads are requested before the first is waited for, so none has to wait its turn.
    for (const auto& loader : std::exchange(context->loaders, {}))
        unloads.push_back(loader->UnloadAssets()); // Once it has loaded.
    for (const auto& unload : unloads)
        co_await unload;
}

Task<> ManagedCharacters::OnBootStart(int bootCount)
{
    if (bootCount == 0)
        co_return;
    // Releasing erases from the map, so the IDs are copied before the loop that does it.
    std::vector<std::string> ids;
    for (const auto& [id, context] : managedCharacterContexts)
        ids.emplace_back(id);
    for (const std::string& id : ids)
        co_await ReleaseManagedCharacter(id);
}

#include "world/characters/ManagedCharacters.described.h"
