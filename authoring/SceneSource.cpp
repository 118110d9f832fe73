/*
 * Builds scene objects from their stored form in two phases. Make creates an object and its
 * children, afresh or from a template, while Fill registers them by id or name and AddComponents
 * notes which JSON belongs to which component. ReadFields then works through those notes once the
 * objects are in place, so that references can lead to objects in any order. The stored objects
 * must outlive that call, since the notes are pointers into them.
 */
#include "authoring/SceneSource.h"

#include <unordered_set>

#include "authoring/LinkRecorder.h"
#include "authoring/SourceAssets.h"
#include "authoring/WidgetFields.h"
#include "core/Layers.h"
#include "engine/Assets.h"
#include "engine/Log.h"
#include "engine/NearNames.h"
#include "engine/World.h"
#include "sceneio/links/PrefabLink.h"
#include "sceneio/links/PrefabRoot.h"
#include "ui/framework/element/UIDecorator.h"

namespace
{

/// To all below that have none of their own.
void PassLayerOn(const SceneObject& top)
{
    // Layer 0 counts as none. If the top has 5, a child with 0 gets 5 and one with 8 keeps it.
    // Make runs this for inner objects before outer ones, so the nearest layer above wins.
    top.VisitSubtree([&](SceneObject& object) {
        if (object.GetLayer() == 0)
            object.SetLayer(top.GetLayer());
    });
}

Transform* FindChild(const SceneObject& object, std::string_view name)
{
    const auto children = object.GetTransform().GetChildren();
    const auto found = std::ranges::find(children, name, [](const Transform* each) -> std::string_view { return each->GetName(); });
    return found == children.end() ? nullptr : *found;
}

/// By its path: "Border/Text". What a link has copied counts as below the link's object, too.
SceneObject* FindBelow(SceneObject* object, std::string_view path)
{
    // Of "Border/Text", the first round takes "Border" and the slash, the second "Text". The limit
    // in remove_prefix is for the last name, which no slash follows. An empty path gives the
    // object itself.
    while (object && !path.empty()) {
        const std::string_view name = path.substr(0, path.find('/'));
        const Transform* child = FindChild(*object, name);
        if (!child)
            child = FindChild(PrefabLink::GetShown(*object), name);
        object = child ? &child->GetSceneObject() : nullptr;
        path.remove_prefix(std::min(name.size() + 1, path.size()));
    }
    return object;
}

} // namespace

SceneObject& ObjectBuilder::Make(const StoredObject& stored)
{
    SceneObject& object = MakeOne(stored);
    Fill(object, stored);
    // Has to wait for Fill, which sets the layers and adds the children. The caller then gives the
    // object its parent.
    PassLayerOn(object);
    return object;
}

SceneObject& ObjectBuilder::MakeOne(const StoredObject& stored)
{
    const SceneObject* original = LoadTemplate(stored, stored.original);
    SceneObject& object = original ? World::CopyTemplate(*original) : SceneObject::CreateTemplate(stored.name);
    World::DestroyImmediate(object.GetComponent<PrefabRoot>()); // No link leads to this copy.
    // An object whose template is missing is made all the same, under a name that shows what is
    // missing, so the rest can still be built.
    if (!stored.name.empty())
        object.SetName(stored.name);
    else if (!stored.original.empty() && !original)
        object.SetName(fmt::format("Missing {}", stored.original));
    if (const SceneObject* linked = LoadTemplate(stored, stored.link))
        AddLink(object, *linked);
    return object;
}

const SceneObject* ObjectBuilder::LoadTemplate(const StoredObject& stored, const std::string& path)
{
    if (path.empty())
        return nullptr;
    try {
        // A template that is still loading can be asked for only from within itself. Without this
        // check, it would be built inside itself again and again. The error is logged below, and
        // the caller goes on without a template.
        if (assets.IsLoading(path))
            throw std::runtime_error(fmt::format("The template {} contains itself.", path));
        return assets.LoadTemplate(path);
    } catch (const std::exception& problem) {
        Log::Error(fmt::format("{}: {}: {}", file, stored.name.empty() ? "an object without a name" : stored.name, problem.what()));
        return nullptr;
    }
}

void ObjectBuilder::AddLink(SceneObject& object, const SceneObject& original)
{
    auto& linked = const_cast<SceneObject&>(original);
    // Numbers the shared template itself, hence the cast above. It comes before Expand so that the
    // copy is made of a template with its root, by which LinkRecorder identifies components later.
    LinkRecorder::Number(linked, assets.FindPath(original));
    auto& link = object.AddComponent<PrefabLink>();
    link.prefabLink = &linked;
    link.Expand();
    // Panels list only elements, and only those directly below them.
    if (original.GetComponent<UIElement>() && !object.GetComponent<UIElement>())
        object.AddComponent<UIDecorator>();
}

void ObjectBuilder::Fill(SceneObject& object, const StoredObject& stored)
{
    // An id takes the place of the name as the key. If a key comes up again, its entry becomes
    // null and stays so, and Find then asks for an id instead of picking one of the objects.
    const auto [known, isNew] = objects.emplace(stored.id.empty() ? object.GetName() : stored.id, &object);
    if (!isNew)
        known->second = nullptr;
    // What isn't given keeps its present value, so a copy of a template changes just where the
    // source says so.
    object.SetActive(stored.active.value_or(object.IsActiveSelf()));
    object.SetTag(stored.tag.value_or(object.GetTag()));
    SetLayer(object, stored.layer);

    Transform& transform = object.GetTransform();
    transform.SetLocalPosition(stored.position.value_or(transform.GetLocalPosition()));
    if (stored.rotation)
        transform.SetLocalRotation(Quaternion::Euler(*stored.rotation));
    transform.SetLocalScale(stored.scale.value_or(transform.GetLocalScale()));

    for (const auto& [className, json] : stored.components)
        AddComponents(object, className, json);
    // Taken before children are added, and each match is removed. If the template has two children
    // named Bell and the source lists three, the first two are filled in order and the third is
    // made anew.
    std::vector<Transform*> present(transform.GetChildren().begin(), transform.GetChildren().end());
    for (const StoredObject& child : stored.children) {
        // A path changes an object that is there already, possibly in a link's copy, and never
        // makes one.
        if (child.name.find('/') != std::string::npos) {
            if (SceneObject* below = FindBelow(&object, child.name))
                Fill(*below, child);
            else
                LogError(object, fmt::format("there is no {} below it", child.name));
            continue;
        }
        const auto same = std::ranges::find(present, child.name, [](const Transform* each) { return each->GetName(); });
        if (same != present.end() && child.original.empty()) {
            Fill((*same)->GetSceneObject(), child);
            present.erase(same);
        } else {
            Make(child).GetTransform().SetParent(&transform, false);
        }
    }
}

void ObjectBuilder::SetLayer(SceneObject& object, const JsonValue& layer) const
{
    // Begins with the present layer. If reading throws, the object keeps that layer and the
    // problem is logged.
    auto number = static_cast<Layers>(object.GetLayer());
    try {
        layer.Read(*reflect::TypeOf<Layers>(), &number);
        object.SetLayer(static_cast<int>(number));
    } catch (const std::exception& problem) {
        LogError(object, problem.what());
    }
}

void ObjectBuilder::AddComponents(SceneObject& object, const std::string& className, const JsonValue& json)
{
    const reflect::Type* type = reflect::Type::Find(className);
    if (!type || !type->IsA(*reflect::TypeOf<Component>()) || !type->lifetime.construct) {
        std::vector<std::string> names;
        for (const reflect::Type* each : reflect::Type::GetAll())
            if (each->IsA(*reflect::TypeOf<Component>()))
                names.emplace_back(each->name);
        LogError(object, fmt::format("There is no component {}{}.", className, ListNearNames(className, std::move(names))));
        return;
    }
    std::vector<Component*> present;
    // Just components of exactly this type count, not those of derived ones.
    std::ranges::copy_if(object.GetComponents(), std::back_inserter(present),
                         [&](const Component* each) { return &each->GetType() == type; });
    const auto add = [&](const JsonValue& fields, std::size_t index) {
        allFields.push_back({index < present.size() ? present[index] : &object.AddComponent(*type), &fields});
    };
    // A list stands for several components of the type, matched by position. With one present and
    // two in the list, the first is changed and the second added. Anything but a list counts as a
    // single one.
    if (const auto* list = json.TryGet<JsonValue::List>()) {
        for (std::size_t i = 0; i < list->size(); ++i)
            add((*list)[i], i);
    } else {
        add(json, 0);
    }
}

void ObjectBuilder::ReadFields()
{
    const JsonReading how{
        .file = file, .handWritten = true, .readReference = [this](const JsonValue& json, const reflect::Type& type, void* reference) {
            ReadReference(json, type, reference);
        }};
    for (const auto& [component, json] : allFields)
        Assets::ReadFields(*component, *json, how);
    if (!allFields.empty()) {
        std::unordered_set<const Component*> own;
        for (const Fields& each : allFields)
            own.insert(each.component);
        // Climbs from one component to the top, which stands for everything built. So the objects
        // need their parents before this is called.
        const Transform* top = &allFields.front().component->GetTransform();
        while (top->GetParent())
            top = top->GetParent();
        WidgetFields(file, own).Fill(top->GetSceneObject());
    }
    // The pointers into the stored objects aren't needed any more, and those may go after this
    // call.
    allFields.clear();
}

void ObjectBuilder::ReadReference(const JsonValue& json, const reflect::Type& type, void* reference) const
{
    const auto* text = json.TryGet<std::string>();
    if (!text)
        throw std::runtime_error("the name of an object or the path of a file is expected");
    SceneObject* named = Find(*text);
    // The object itself is tried first. If it doesn't fit the type, the reference goes to what its
    // link shows, so naming the object with the link is enough to reach the copy.
    if (named && !reflect::SetReference(type, reference, named))
        named = &PrefabLink::GetShown(*named);
    Object* object = named;
    // Objects take precedence over files. A text that names no object counts as a file if it has
    // an extension, and otherwise as a wrong name.
    if (!object && !std::filesystem::path(*text).has_extension())
        throw std::runtime_error(fmt::format("there is no object {}", *text));
    if (!object)
        object = assets.Load(*text);
    if (object) // Otherwise the log says already what is wrong.
        Assets::SetReference(type, reference, object);
}

SceneObject* ObjectBuilder::Find(std::string_view path) const
{
    // Just the first part is looked up among the known names: "Gate/Bell" finds Gate, then Bell
    // below it. An unknown name gives null, so that ReadReference can try a file, but an ambiguous
    // one throws.
    const std::size_t end = std::min(path.find('/'), path.size());
    const auto top = objects.find(std::string(path.substr(0, end)));
    if (top == objects.end())
        return nullptr;
    if (!top->second)
        throw std::runtime_error(fmt::format("several objects are named {}: give one an id", top->first));
    return end == path.size() ? top->second : FindBelow(top->second, path.substr(end + 1));
}

void ObjectBuilder::LogError(const Object& object, std::string_view problem) const
{
    Log::Error(fmt::format("{}: {}: {}", file, object.GetName(), problem));
}

#include "authoring/SceneSource.described.h"
