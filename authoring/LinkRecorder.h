// LinkRecorder.h: keeps the copies that links make out of documents, and records what their author has changed in them.
#pragma once

#include <unordered_map>
#include <vector>

#include "sceneio/links/PrefabLink.h"

/// While the tool works, all links are expanded, and their copies are changed like other objects. How they differ from their templates is
/// what the game gets.
class LinkRecorder
{
public:
    /// Gives a template the PrefabRoot that links to it need, unless it has one.
    static void Number(SceneObject& original, std::string_view path);

    /// The file is named in the log. There it's an error if a change can't be recorded.
    explicit LinkRecorder(std::string file) : file(std::move(file)) {}

    /// Destroys the copies in an object that is only there to be written.
    void Record(SceneObject& root);

private:
    class Writer;
    struct Copied {
        const Object* original;
        PrefabLink* link; ///< of this document
    };
    struct Changes {
        PrefabLink* link;
        PrefabLinkInternals::Modifications modifications = {};
        std::vector<PrefabLinkInternals::PrefabGameObjectInfo> added = {};
    };

    void Replace(Changes& changes) const;

    /// What of the document itself refers to copies, which aren't there yet when the game reads it: each link notes those to its copy.
    void RecordOwnReferences();
    void RecordOwnReferences(const reflect::Type& type, const void* value, const std::string& path);
    void RecordOwnReference(Object* object, const PrefabLink& link, const std::string& path);

    void CompareObjects(const SceneObject& object, const SceneObject& original);
    void CompareComponents(const SceneObject& object, const SceneObject& original);
    void CompareFields(const reflect::Type& type, const void* object, const void* original, const std::string& path);
    void Compare(const reflect::Type& type, const void* value, const void* original, const std::string& path);
    void CompareLists(const reflect::Type& type, const void* list, const void* original, const std::string& path);
    void RecordWhole(std::int64_t number, const std::string& path);
    void Record(const std::string& path, std::int32_t data);

    /// Fills in by what the link knows a component in its copy. One that is new there goes by its object.
    static void Identify(const Component& target, const PrefabLink& link, PrefabLinkInternals::PrefabReferenceInfo& info);
    std::int32_t AddText(std::string_view text);
    std::int32_t Store(const void* bytes, std::size_t count);
    std::int32_t StoreText(std::string_view text);
    std::int32_t StoreReference(Object* object);
    std::int32_t Remember(Object* object);
    std::string ToText(const reflect::Type& type, const void* value) const;
    const Copied* FindCopied(const Object* object) const;
    void LogError(const Object& object, std::string_view path, std::string_view problem) const;

    const std::string file;
    std::vector<SceneObject*> ownObjects;             ///< of this document
    std::vector<SceneObject*> copiedObjects;          ///< parents first
    std::unordered_map<const Object*, Copied> copies; ///< these objects, and their components
    std::vector<Changes> allChanges;

    // What is being compared.
    Changes* changes = nullptr;
    const Component* component = nullptr;
    bool isRecorded = false; ///< the component, among those that change
};
