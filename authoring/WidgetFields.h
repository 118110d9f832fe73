// WidgetFields.h: gives widgets and element collections what their templates name like their fields.
//
// The public field uiTextBlockName gets what is on the object "TextBlock: Name": letters and digits count, without "ui" or "xui" at the
// beginning. A list gets all objects of its name. It's looked for from the component's object downwards, but not inside other widgets,
// whose parts the source can name by their paths. An object with a link stands for its copy. Fields that begin with "prefab" hold
// templates, which only the source can name.
//
// A field without any is an error, unless it's MARKED(SafeUIAttribute). So is one for which there are two.
#pragma once

#include <unordered_set>

#include "engine/Map.h"

class Component;
class SceneObject;

class WidgetFields
{
public:
    /// The file is named in the log. Only what it writes itself can be wrong; in copies of other files' templates, it may fill more fields.
    WidgetFields(std::string file, const std::unordered_set<const Component*>& own) : file(std::move(file)), own(own) {}

    void Fill(SceneObject& top);

private:
    using Names = Map<std::string, std::vector<SceneObject*>>;

    void Fill(Component& component);
    void Fill(const reflect::Type& type, void* record);
    void Fill(const reflect::Field& field, void* record);
    void LogError(const reflect::Field& field, std::string_view problem) const;

    const std::string file;
    const std::unordered_set<const Component*>& own;
    Component* component = nullptr; ///< whose fields are being filled
    std::optional<Names> names;     ///< what it may refer to, once that is needed
};
