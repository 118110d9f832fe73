// RecordedLink.h: links with changes, as the tool records them.
#pragma once

#include <bit>

#include "core/Hashes.h"
#include "engine/World.h"
#include "sceneio/links/PrefabLink.h"
#include "sceneio/links/PrefabRoot.h"

/// Numbers the components of a template from 1 on, objects before those below them.
inline void Number(SceneObject& original, std::int32_t guid)
{
    // Added before the walk, so the root itself gets a number as well.
    auto& root = original.AddComponent<PrefabRoot>();
    root.prefabGuid = guid;
    original.VisitSubtree([&](const SceneObject& object) {
        for (Component* component : object.GetComponents()) {
            root.fileComponents.emplace_back(component);
            // The size is read before the push, so the first ID is 0 + 1. Both lists grow
            // together, and the same index means the same component.
            root.fileIDs.push_back(static_cast<std::int32_t>(root.fileIDs.size()) + 1);
        }
    });
}

class RecordedLink
{
public:
    /// What a link calls itself.
    static inline const auto ownHash = static_cast<std::int32_t>(MM3Finalization(PrefabLink::prefabLinkHashSeed, 0));

    /// A link to the template, on a new object.
    explicit RecordedLink(SceneObject& original, Transform* parent = nullptr, bool isTemplate = false)
        : link(MakeInactive(isTemplate).AddComponent<PrefabLink>())
    {
        if (parent)
            link.GetTransform().SetParent(parent, false);
        link.prefabLink = &original;
    }

    /// Of what is set from now on.
    RecordedLink& In(std::int32_t fileID, std::int32_t linkHash = ownHash)
    {
        PrefabLinkInternals::PrefabComponentInfo info;
        info.prefabLinkHash = linkHash;
        info.fileID = fileID;
        // Adds an entry on each call, even for a component that already has one; Set and Refer
        // always belong to the newest.
        changes.prefabComponentInfo.push_back(info);
        return *this;
    }
    RecordedLink& Set(const std::string& path, std::int32_t value)
    {
        // The index of the newest entry, or -1 if In hasn't been called.
        changes.componentPropertyInfo.push_back({static_cast<std::int32_t>(changes.prefabComponentInfo.size()) - 1, Text(path), value});
        return *this;
    }
    RecordedLink& Set(const std::string& path, float value) { return Set(path, std::bit_cast<std::int32_t>(value)); }
    RecordedLink& Set(const std::string& path, std::string_view text)
    {
        // Counts bytes, not characters: "Ünï" in UTF-8 is 5. The text has to fit into 16 bits.
        const auto length = static_cast<std::int16_t>(text.size());
        const std::int32_t place = Store(&length, sizeof(length));
        // Must follow the length directly, as the recorded value tells only where the length
        // begins.
        Store(text.data(), text.size());
        return Set(path, place);
    }
    RecordedLink& Set(const std::string& path, Vector3 value) { return Set(path, Store(&value, sizeof(value))); }
    /// An object of the world.
    RecordedLink& Refer(const std::string& path, Object* object) { return Set(path, Remember(object)); }
    /// Something in the copy of a link.
    RecordedLink& Refer(const std::string& path, PrefabLink& other, std::int32_t fileID, const reflect::Type* type)
    {
        const std::int32_t words[]{ownHash, 0, fileID, type ? StringHelper::GetHashCode(type->name) : 0, Remember(&other)};
        // Values from 0 on are indices of remembered objects, so places in the data are recorded
        // as negatives from -2 down: place 0 becomes -2, and the next five words, 20 bytes on,
        // become -22.
        return Set(path, -2 - Store(words, sizeof(words)));
    }

    std::int32_t Text(const std::string& text)
    {
        changes.stringPool.push_back(text);
        return StringHelper::GetHashCode(text);
    }
    std::int32_t Store(const void* bytes, std::size_t count)
    {
        // Taken before the insert, when the end is still where the new bytes begin.
        const auto place = static_cast<std::int32_t>(changes.dataStream.size());
        const auto* begin = static_cast<const std::uint8_t*>(bytes);
        changes.dataStream.insert(changes.dataStream.end(), begin, begin + count);
        return place;
    }
    std::int32_t Remember(Object* object)
    {
        // Null gets a slot too, which lets a change clear a reference. This goes straight into the
        // link and doesn't wait for Finish.
        link.objectReferenceInfo.emplace_back(object);
        return static_cast<std::int32_t>(link.objectReferenceInfo.size()) - 1;
    }

    PrefabLink& Finish()
    {
        // Hands over a copy, so whatever is recorded later needs another Finish to count.
        link.modifications = std::make_shared<const PrefabLinkInternals::Modifications>(changes);
        return link;
    }
    SceneObject& Expand()
    {
        Finish().Expand();
        // Only for links that do make a copy; otherwise there is no object to return.
        return *link.PrefabInstance();
    }

private:
    /// Otherwise the link would expand before it has a template.
    static SceneObject& MakeInactive(bool isTemplate)
    {
        SceneObject& object = isTemplate ? SceneObject::CreateTemplate("Link") : SceneObject::Create("Link");
        object.SetActive(false);
        return object;
    }

public:
    // Belongs to its SceneObject, not to this helper, so tests may keep it after a temporary
    // RecordedLink is gone.
    PrefabLink& link;
    PrefabLinkInternals::Modifications changes;
};
