/*
 * Makes the copy of a template below a link and finds things in it. CreatePrefab expands the links
 * within the copy first, then lets LinkChanger apply what was recorded, moves the added objects to
 * their parents and at last gives the copy the template's active state. The searches begin with a
 * hash that leads through prefabLinkDictionary to one of the links, and go on in that link's copy
 * by fileID or by an object's name. The parent links set on the way serve both those hashes and
 * the check against templates that contain themselves.
 */
#include "sceneio/links/PrefabLink.h"

#include "core/ContentAsset.h"
#include "core/Hashes.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "sceneio/links/LinkChanger.h"
#include "sceneio/links/PrefabRoot.h"
#include "ui/framework/lookup/Widget.h"

using PrefabLinkInternals::PrefabGameObjectInfo;
using PrefabLinkInternals::PrefabReferenceInfo;

namespace
{

const LinkExpansion expansion([](const SceneObject& top) {
    // Tested again for each, since expanding one link may destroy another: RepositionGameObjects
    // destroys the container with all that is still in it.
    for (const Ref<PrefabLink> link : top.GetComponentsInChildren<PrefabLink>(true))
        if (link)
            link->Expand();
});

} // namespace

void PrefabLink::Expand()
{
    // Passes on the parent that is already known, which CreatePrefab would otherwise overwrite.
    CreatePrefab(parentPrefabLink, false);
}

void PrefabLink::CreatePrefab(PrefabLink* parentLink, bool ignoreRepositionGOs)
{
    SceneObject* original = isExpanded || isRefused ? nullptr : PrefabLinkObject();
    if (!original)
        return;
    // Has to be set before the check, which follows the parents.
    parentPrefabLink = parentLink;
    if (IsWithinCopyOf(*original)) {
        // Remembered, so that another attempt ends at the top and the error is logged once.
        isRefused = true;
        Log::Error(fmt::format("{}: The template {} contains a link to itself.", GetName(), original->GetName()));
        return;
    }
    isExpanded = true;
    // A template found by its path is kept from here on, as the links in the copy compare theirs
    // with it.
    prefabLink = original;
    SceneObject& copy = World::InstantiateInactive(*original, &GetTransform());
    copy.SetName(original->GetName());
    prefabInstance = &copy;
    // Before our own changes, which may lead into the copies of these links. Where both change the
    // same member, the outer link's value therefore stands.
    for (const Ref<PrefabLink> link : copy.GetComponentsInChildren<PrefabLink>(true))
        if (link)
            link->CreatePrefab(this, ignoreRepositionGOs);

    if (modifications)
        LinkChanger(*this, *modifications).ApplyModifications();
    // After the changes: an added object could have the name of one in the copy, and a search by
    // name would then find the wrong one.
    if (!ignoreRepositionGOs)
        RepositionGameObjects();
    // The records are used up. After Renew, somebody has to supply them again.
    modifications = nullptr;
    objectReferenceInfo.clear();
    referringComponents.clear();
    copy.SetActive(original->IsActiveSelf());
}

bool PrefabLink::IsWithinCopyOf(const SceneObject& original) const
{
    if (GetTransform().IsChildOf(&original.GetTransform()))
        return true;
    // If A contains a link to B and B one to A, the inner link to A finds B's link first and then
    // that of A, and is refused.
    const PrefabLink* link = parentPrefabLink;
    while (link && link->prefabLink != &original)
        link = link->parentPrefabLink;
    return link;
}

void PrefabLink::Renew()
{
    isExpanded = isRefused = false;
    prefabInstance = nullptr;
    parentPrefabLink = nullptr;
    // These links are in the old copy, and FindLink builds a new dictionary only if this one is
    // empty.
    prefabLinkDictionary.clear();
}

SceneObject& PrefabLink::GetShown(SceneObject& object)
{
    const auto* link = object.GetComponent<PrefabLink>();
    return link && link->prefabInstance ? *link->prefabInstance : object;
}

SceneObject* PrefabLink::PrefabLinkObject() const
{
    if (prefabLink || prefabLinkAssetGuid.empty())
        return prefabLink;
    const std::shared_ptr<ContentAsset> found = ContentAsset::find(prefabLinkAssetGuid);
    return found ? CastTo<SceneObject>(found->Asset()) : nullptr;
}

void PrefabLink::InitialisePrefabLinkObject()
{
    // Both have to go, or PrefabLinkObject would find the template again by its path.
    prefabLink = nullptr;
    prefabLinkAssetGuid.clear();
}

void PrefabLink::WhenDestroyed()
{
    if (GetSceneObject().IsBeingDestroyed())
        return; // What is below it ends, too.
    // Only the component ends here while its object stays, so nothing else would remove what it
    // has made.
    World::DestroyImmediate(prefabInstance);
    World::DestroyImmediate(prefabGameObjectContainer);
}

// ---- Links within the copy

const PrefabLink* PrefabLink::FindOuterLink() const
{
    if (parentPrefabLink)
        return parentPrefabLink;
    // A copy is directly below its link's object. So each step asks whether the object above has a
    // link whose copy is the one we come from.
    for (const Transform* at = &GetTransform(); at->GetParent(); at = at->GetParent()) {
        const auto* link = at->GetParent()->GetSceneObject().GetComponent<PrefabLink>();
        if (link && link->prefabInstance == &at->GetSceneObject())
            return link;
    }
    return nullptr;
}

std::int32_t PrefabLink::BuildPrefabLinkHash(const PrefabLink& prefabLinkChild) const
{
    if (!prefabLinkChild.prefabInstance)
        return 0;
    // Older data count this link, too. Those from version 6 on don't if it's the only one.
    const bool includesThis = prefabLinkVersion < 10 && (prefabLinkVersion < 6 || &prefabLinkChild != this);
    std::uint32_t hash = prefabLinkHashSeed;
    std::uint32_t length = 0;
    // From the inside out. If this link's copy contains L1, and that of L1 contains L2, the hash
    // of L2 takes in L2 and L1, and in version 7 this link as well. The order has to stay, or
    // recorded hashes no longer match.
    for (const PrefabLink* link = &prefabLinkChild; link && (link != this || includesThis); link = link->FindOuterLink()) {
        if (const PrefabRoot* root = PrefabRoot::FindOf(*link)) {
            MM3AddHash(static_cast<std::uint32_t>(root->FindFileID(*link)), hash);
            MM3AddHash(static_cast<std::uint32_t>(root->prefabGuid), hash);
            // Two words of 4 bytes each. A link without a root adds nothing.
            length += 8;
        }
        if (link == this)
            break;
    }
    return static_cast<std::int32_t>(MM3Finalization(hash, length));
}

void PrefabLink::BuildPrefabLinkDictionary()
{
    const auto add = [&](PrefabLink& link) {
        // A hash of 0 means that the link has no copy in which to search.
        if (const std::int32_t hash = BuildPrefabLinkHash(link))
            prefabLinkDictionary[hash] = &link;
    };
    add(*this);
    for (PrefabLink* link : prefabInstance->GetComponentsInChildren<PrefabLink>(true))
        add(*link);
}

PrefabLink* PrefabLink::FindLink(std::int32_t hash)
{
    // Built at the first search. A link that is expanded later isn't found until Renew clears
    // this, so CreatePrefab has to expand the inner ones first.
    if (prefabLinkDictionary.empty() && prefabInstance)
        BuildPrefabLinkDictionary();
    const auto found = prefabLinkDictionary.find(hash);
    // The link, or its copy, may have been destroyed since the dictionary was built.
    return found == prefabLinkDictionary.end() || !found->second || !found->second->prefabInstance ? nullptr : found->second.Get();
}

// ---- Objects within the copy

Component* PrefabLink::GetComponentFromPrefabInfo(const PrefabReferenceInfo& info, ModelTransforms& transforms)
{
    // Without a fileID, prefabGuid holds the hash of a name.
    if (info.fileID == 0)
        return GetPrefabModelTransform(info.prefabLinkHash, info.prefabGuid, transforms);
    const PrefabLink* link = FindLink(info.prefabLinkHash);
    const auto* root = link ? link->prefabInstance->GetComponent<PrefabRoot>() : nullptr;
    return root ? root->FindComponent(info.fileID) : nullptr;
}

Transform* PrefabLink::GetPrefabModelTransform(std::int32_t linkHash, std::int32_t nameHash, ModelTransforms& transforms)
{
    const auto makeKey = [&](std::int32_t hash) {
        // Unsigned first, or a negative hash would fill the upper half with ones. Link 1 and name
        // -1 give 0x00000001FFFFFFFF.
        return std::uint64_t{static_cast<std::uint32_t>(linkHash)} << 32 | static_cast<std::uint32_t>(hash);
    };
    if (const auto known = transforms.find(makeKey(nameHash)); known != transforms.end())
        return known->second;
    // One visit enters the names of the whole copy, so later searches there need only the map.
    if (const PrefabLink* link = FindLink(linkHash))
        link->prefabInstance->VisitSubtree(
            [&](const SceneObject& object) { transforms[makeKey(StringHelper::GetHashCode(object.GetName()))] = &object.GetTransform(); });
    // An unknown name gets an empty entry, which spares the next search for it another visit.
    return transforms[makeKey(nameHash)];
}

void PrefabLink::RepositionGameObjects()
{
    ModelTransforms transforms;
    // The decrement is part of the test, so the unsigned index ends properly at 0 and an empty
    // list is skipped: a size of 2 gives 1, then 0.
    for (std::size_t i = prefabGameObjectInfo.size(); i-- > 0;) {
        const PrefabGameObjectInfo& info = prefabGameObjectInfo[i];
        // An object whose parent isn't found isn't moved. If it is in the container, it is
        // destroyed with that below.
        const Component* parent = info.gameObject ? GetComponentFromPrefabInfo(info, transforms) : nullptr;
        if (!parent)
            continue;
        for (PrefabLink* link : info.gameObject->GetComponentsInChildren<PrefabLink>(true))
            link->parentPrefabLink = parentPrefabLink; // They belong to the template that this link is in.
        info.gameObject->GetTransform().SetParent(&parent->GetTransform(), false);
    }
    World::DestroyImmediate(prefabGameObjectContainer);
}

bool PrefabLink::ContainsGameObject(const SceneObject& object) const
{
    // Finds just the recorded objects, not those below them. The list is kept after the expansion,
    // so this still works then.
    return std::ranges::any_of(prefabGameObjectInfo, [&](const PrefabGameObjectInfo& info) { return info.gameObject == &object; });
}

#include "sceneio/links/PrefabLink.described.h"
