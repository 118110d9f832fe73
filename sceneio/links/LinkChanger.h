// LinkChanger.h: applies what a link has recorded to the copy that it just made.
#pragma once

#include "sceneio/links/PrefabLink.h"

/// The data come with content packs. A change whose target isn't there any more is left out, and one that is damaged costs a line in the
/// log.
class LinkChanger
{
public:
    LinkChanger(PrefabLink& link, const PrefabLinkInternals::Modifications& changes);

    void ApplyModifications();

private:
    /// What is behind a member's name in a path.
    enum class Suffix { None, Element, Size };

    void ChangeObject(const PrefabLinkInternals::ComponentGameObjectInfo& info);
    Component* FindComponent(const PrefabLinkInternals::PrefabComponentInfo& info);
    void SetMembers(std::span<const PrefabLinkInternals::ComponentPropertyInfo> infos, std::span<const Ref<Component>> components);

    /// Sets what is at the end of the path, which begins in the object. False if that isn't there.
    bool Set(const reflect::Type& type, void* object, std::string_view path, std::int32_t data);
    bool SetWithin(const reflect::Type& type, void* value, std::string_view path, std::int32_t data);
    bool SetElement(const reflect::Type& type, void* list, std::size_t index, std::string_view path, std::int32_t data);
    static bool Resize(const reflect::Type& type, void* list, std::int32_t size);

    /// A value of that type: numbers, bools and the bits of a float as they are, the others by their place in the data stream. Nothing for
    /// a type that can't be recorded.
    reflect::Value Decode(const reflect::Type& type, std::int32_t data) const;
    reflect::Value DecodeReference(const reflect::Type& type, std::int32_t data) const;
    Object* FindReferenced(const reflect::Type& wanted, std::int64_t offset) const;
    Object* GetReferenced(std::int32_t index) const;
    std::string ReadText(std::int64_t offset) const;
    void ReadBytes(std::int64_t offset, void* to, std::size_t count) const;

    std::string_view GetStringFromStringPool(std::int32_t reference) const;

    PrefabLink& link;
    const PrefabLinkInternals::Modifications& changes;
    std::unordered_map<std::int32_t, std::string_view> strings; ///< the link's own
    PrefabLink::ModelTransforms transforms;
};
