/*
 * Packs two squad slots into a codex, finds the figures of a codex again, and makes icons of them.
 * AddRequest queues a codex, EachFrame starts one Capture at a time, and that loads the figure,
 * lets the rig take its picture and puts it into the cache, where GetProfileIcon finds it. The
 * codex leaves the queue when its capture ends, whether it succeeded or not. Reset may come while
 * a capture waits, which then notices by the changed count and leaves the new state alone.
 */
#include "ui/widgets/players/ProfileIconManager.h"

#include <fmt/ranges.h>

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

constexpr int slotMask = 255, partnerShift = 8;

/// The first of his chain, which is all that has a slot.
const SquadCardDefinition* FindBase(const MetaID& member, const SharedCards& squadCards, const CardCatalogue& catalogue)
{
    // Goes from the member's ID to his card, to its definition, to the base of that; null as soon
    // as one step finds nothing.
    const auto card = std::ranges::find(squadCards, member, [](const SharedCard& each) { return each->iID; });
    const auto* definition = card == squadCards.end() ? nullptr : catalogue.Find<SquadCardDefinition>((*card)->fID);
    return definition ? catalogue.Find<SquadCardDefinition>(definition->baseID) : nullptr;
}

} // namespace

// ---- What a codex says

std::int64_t ProfileIconManager::BuildCodex(int player, int partner)
{
    // Player 3 and partner 5 give 3 + 5 * 256 = 1283. Only the low 8 bits of each slot count, so
    // 260 would become 4.
    return (player & slotMask) | (partner & slotMask) << partnerShift;
}

std::int64_t ProfileIconManager::BuildCodex(const MetaCard* equipmentCard)
{
    return BuildCodex(equipmentCard, ProfileManager::Instance()->SquadCards(), CardDefinitionManager::GetCatalogue());
}

std::int64_t ProfileIconManager::BuildCodex(const MetaCard* equipmentCard, const SharedCards& squadCards, const CardCatalogue& catalogue)
{
    // Slot 0 stays where the card is null, names fewer than two figures, or names one that can't
    // be found.
    std::array<int, 2> slots{};
    for (std::size_t i = 0; equipmentCard && i < std::min(slots.size(), equipmentCard->assignedIIDs.size()); ++i)
        if (const SquadCardDefinition* base = FindBase(equipmentCard->assignedIIDs[i], squadCards, catalogue))
            slots[i] = base->squadSlotIndex;
    return BuildCodex(slots[0], slots[1]);
}

std::vector<std::string> ProfileIconManager::BuildSkinPartListArray(std::int64_t codex, bool forPlayer)
{
    const CardCatalogue& catalogue = CardDefinitionManager::GetCatalogue();
    const SquadCardDefinition* member = forPlayer ? GetSquadDef_Player(codex, catalogue) : GetSquadDef_Partner(codex, catalogue);
    return member ? member->ResolvedSkinPartsList(false) : std::vector<std::string>();
}

std::string ProfileIconManager::BuildSkinPartList(std::int64_t codex, bool forPlayer)
{
    return fmt::format("{}", fmt::join(BuildSkinPartListArray(codex, forPlayer), "+"));
}

const SquadCardDefinition* ProfileIconManager::GetSquadDef_Player(std::int64_t codex, const CardCatalogue& catalogue)
{
    return GetSquadDef(catalogue, static_cast<int>(codex & slotMask));
}

const SquadCardDefinition* ProfileIconManager::GetSquadDef_Partner(std::int64_t codex, const CardCatalogue& catalogue)
{
    // The shift binds before the mask: 1283 >> 8 is 5, and the mask drops whatever lies above bit
    // 15.
    return GetSquadDef(catalogue, static_cast<int>(codex >> partnerShift & slotMask));
}

const SquadCardDefinition* ProfileIconManager::GetSquadDef(const CardCatalogue& catalogue, int squadSlotIndex)
{
    const auto& members = catalogue.GetAll<SquadCardDefinition>();
    // The first of a chain names nobody, or himself.
    const auto find = [&](int slot, bool namesHimself) -> const SquadCardDefinition* {
        const auto found = std::ranges::find_if(members, [=](const SquadCardDefinition& each) {
            return each.squadSlotIndex == slot && each.baseID == (namesHimself ? each.friendlyID : "");
        });
        return found == members.end() ? nullptr : &*found;
    };
    // Tried in this order: the slot with a base that names nobody, the slot with one that names
    // himself, then slot 0 with one that names himself. The character from the constants comes
    // last, so null is left only if the catalogue lacks him too.
    for (const auto& [slot, namesHimself] : {std::pair(squadSlotIndex, false), {squadSlotIndex, true}, {0, true}})
        if (const SquadCardDefinition* member = find(slot, namesHimself))
            return member;
    return catalogue.Find<SquadCardDefinition>(MetaConstsManager::metaConsts->uiFallbackCharacter);
}

// ---- Icons

void ProfileIconManager::AddRequest(std::int64_t codex)
{
    // A codex in capture is still in the list, so it isn't queued a second time either.
    if (!cache.contains(codex) && !failed.contains(codex) && std::ranges::find(requestList, codex) == requestList.end())
        requestList.push_back(codex);
}

Texture* ProfileIconManager::GetProfileIcon(std::int64_t codex)
{
    CacheItem* item = cache.TryGet(codex);
    if (!item)
        return nullptr;
    // The cache still owns the texture and may destroy it when another icon comes in, so callers
    // should ask again rather than keep the pointer.
    item->lastUse = ++uses;
    return item->texture;
}

void ProfileIconManager::Reset()
{
    // Tells a waiting capture that it is out of date. The next one may start at once, even while
    // the old one still unloads its assets.
    ++resets;
    inCapture = false;
    requestList.clear();
    failed.clear();
    for (const auto& [codex, item] : std::exchange(cache, {}))
        World::Destroy(item.texture);
}

void ProfileIconManager::EachFrame()
{
    if (inCapture || requestList.empty() || !ProfileIconRig::Instance())
        return;
    // Set before the start, because a capture without skins has nothing to wait for and may clear
    // the flag within the call.
    inCapture = true;
    World::StartTask(Capture(requestList.front()));
}

Task<> ProfileIconManager::Capture(std::int64_t codex)
{
    const int reset = resets;
    // Only the player's own figure is in the picture, so two codices that differ in the partner
    // get an icon each that looks the same.
    if (const std::string skins = BuildSkinPartList(codex, true); !skins.empty()) {
        GameAssetManager& assets = *GameAssetManager::Instance();
        const std::string key = "SE:" + skins, context = assets.GetFreeContextID("profileIcon");
        const auto loader = assets.LoadFactoryAssets("profileIconLoader", context, {key});
        try {
            co_await loader;
            const auto factory = loader->Factory(key);
            const IGameAssetInstance* figure = factory ? factory->Instantiate() : nullptr;
            // Looked up after the wait, as the rig may have gone with its menu in the meantime.
            const ProfileIconRig* rig = ProfileIconRig::Instance();
            if (figure && rig && reset == resets)
                AddToCache(codex, rig->TakePicture(figure->GetRoot()));
        } catch (const std::exception&) {
            Log::Exception("A profile icon");
        }
        // Reached after an exception too, since the handler above doesn't pass it on. The icon has
        // its own pixels and no longer needs the figure.
        co_await loader->UnloadAssets();
        assets.FreeGearCardID(context);
    }
    // Checked again after the second wait. Past a Reset, the list and the flag may belong to a
    // newer capture.
    if (reset != resets)
        co_return;
    // Without a rig the codex isn't to blame. It leaves the list all the same, but can be
    // requested again.
    if (!cache.contains(codex) && ProfileIconRig::Instance())
        failed.insert(codex);
    std::erase(requestList, codex);
    inCapture = false;
}

void ProfileIconManager::AddToCache(std::int64_t codex, Texture2D& texture)
{
    // The new icon gets the highest number, so it isn't the one dropped below. The 51st entry
    // pushes out the one with the lowest.
    cache[codex] = {&texture, ++uses};
    if (cache.size() <= maxCacheSize)
        return;
    const auto oldest = std::ranges::min_element(cache, {}, [](const auto& each) { return each.second.lastUse; });
    World::Destroy(oldest->second.texture);
    cache.erase(oldest);
}

Texture2D& ProfileIconRig::TakePicture(SceneObject& figure) const
{
    constexpr int allDetail = 800;
    Camera& view = *camera;
    Transform& stand = characterContent->GetTransform();
    // Undoes the scale of the parent: at 2, the stand gets 0.5, and the figure is as large in the
    // picture as without it.
    if (const Transform* scene = stand.GetParent(); scene && scene->GetWorldScale().x > 1.01f) { // Menus may be as large as their screens.
        const Vector3 scale = scene->GetWorldScale();
        stand.SetLocalScale({1 / scale.x, 1 / scale.y, 1 / scale.z});
    }
    figure.GetTransform().SetParent(&stand, false);
    Helper::SetLayer(figure, Layers::PuppetCollision, true);

    RenderTexture& target = RenderTexture::Borrow(ProfileIconManager::captureSize, ProfileIconManager::captureSize);
    // The limit holds for all shaders, so the old one is kept and put back after the picture.
    const int detail = std::exchange(*Shader::maximumDetail, allDetail);
    GetSceneObject().SetActive(true);
    view.target = &target;
    view.Render();
    view.target = nullptr;
    GetSceneObject().SetActive(false);
    Shader::maximumDetail = detail;
    // The pixels are copied out before the borrowed target goes back. The new texture is the
    // caller's to destroy, which the cache does.
    auto& picture = World::CreateAsset<Texture2D>(target.ReadPixels());
    picture.SetWrap(Texture::Wrap::Clamp);
    target.GiveBack();
    return picture;
}

#include "ui/widgets/players/ProfileIconManager.described.h"
