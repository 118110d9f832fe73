// PrefabLink.h: the place for a copy of a template, with what an author has changed in that copy.
//
//     for (PrefabLink* link : dialog.GetComponentsInChildren<PrefabLink>(true))
//         link->Expand();
//     closeButton = Helper::FindInChildren<UIButton>(&dialog, "Button: Close"); // It may be in one of the copies.
#pragma once

#include <unordered_map>

#include "core/ObjectPool.h"
#include "sceneio/links/PrefabLinkInternals.h"

/// A link that nobody expands does so itself when its object is created.
class PrefabLink final : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(PrefabLink)

public:
    static constexpr std::int32_t serializedVersionConst = 10;
    static constexpr std::uint32_t prefabLinkHashSeed = 0x561CCD1B;

    /// Makes the copy below this object, with those of the links in it, and changes it. The second time nothing happens, nor does it for a
    /// template that isn't there.
    void Expand();
    bool IsExpanded() const { return isExpanded; }
    /// Forgets the copy, which stays. With modifications it can be expanded anew.
    void Renew();

    /// Null before the link is expanded, and once the copy was destroyed.
    SceneObject* PrefabInstance() const { return prefabInstance; }
    /// For which an object with a link stands: its copy, or the object itself if it has none.
    static SceneObject& GetShown(SceneObject& object);
    /// The link whose copy this one is in. Null if that was copied as a whole.
    PrefabLink* ParentPrefabLink() const { return parentPrefabLink; }
    /// The template. Null if it isn't loaded.
    SceneObject* PrefabLinkObject() const;
    /// Forgets which template it was.
    void InitialisePrefabLinkObject();
    /// Whether the object is one of those that the author has added to the copy.
    bool ContainsGameObject(const SceneObject& object) const;

    /// By what this link knows one in its copy, however deep, or itself. 0 if that isn't expanded.
    std::int32_t BuildPrefabLinkHash(const PrefabLink& prefabLinkChild) const;
    /// The objects of copies by the hashes of the links and, in the lower half, of their names.
    using ModelTransforms = std::unordered_map<std::uint64_t, Ref<Transform>>;
    /// A component in the copy. Null if it isn't there. Several searches may share the map, as long as no object comes, goes or changes
    /// its name.
    Component* GetComponentFromPrefabInfo(const PrefabLinkInternals::PrefabReferenceInfo& info, ModelTransforms& transforms);

    void WhenCreated() override { Expand(); }
    void WhenDestroyed() override;
    void PoolObject_Warmup() override { Expand(); }

    std::int32_t prefabLinkVersion = serializedVersionConst; ///< of what is recorded
    Ref<SceneObject> prefabLink;                             ///< the template
    std::string prefabLinkAssetGuid; ///< its path in the content packs, where it isn't named directly: somebody has loaded it before
    std::shared_ptr<const PrefabLinkInternals::Modifications> modifications;
    std::vector<Ref<Object>> objectReferenceInfo;                                ///< what the modifications refer to
    std::vector<Ref<Component>> referringComponents;                             ///< outside the copy, with fields that lead into it
    std::vector<PrefabLinkInternals::PrefabGameObjectInfo> prefabGameObjectInfo; ///< the last comes first below its parent
    Ref<SceneObject> prefabGameObjectContainer;                                  ///< above the added objects until then

private:
    friend class LinkChanger;

    /// Without IgnoreRepositionGOs, the added objects come to their places.
    void CreatePrefab(PrefabLink* parentLink, bool ignoreRepositionGOs);
    /// Or within the template itself. Such a link would make copies without end.
    bool IsWithinCopyOf(const SceneObject& original) const;
    void BuildPrefabLinkDictionary();
    PrefabLink* FindLink(std::int32_t hash);
    Transform* GetPrefabModelTransform(std::int32_t linkHash, std::int32_t nameHash, ModelTransforms& transforms);
    void RepositionGameObjects();
    /// The link whose copy this one is in, however it came there.
    const PrefabLink* FindOuterLink() const;

    // A copy of an expanded object has copies of these.
    STORED bool isExpanded = false;
    STORED Ref<SceneObject> prefabInstance;
    STORED Ref<PrefabLink> parentPrefabLink;

    bool isRefused = false;                                                 ///< the template contains this link
    std::unordered_map<std::int32_t, Ref<PrefabLink>> prefabLinkDictionary; ///< by their hashes, once somebody asks
};
