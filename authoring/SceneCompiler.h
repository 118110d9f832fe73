// SceneCompiler.h: makes the documents that the game reads of the files in which people write scene objects.
#pragma once

#include <map>

#include "authoring/SourceAssets.h"

class SceneCompiler
{
public:
    /// The folder of the package, from which all paths count.
    explicit SceneCompiler(const std::filesystem::path& folder) : folder(folder), assets(folder) {}

    /// The documents of scenes, which are lists of objects, and of object templates, by their paths. What is wrong in a source is logged
    /// with file, object and field. A document is empty if nothing can be made of its source.
    std::map<std::string, std::string> Compile(const std::vector<std::string>& paths);

private:
    void Make(const std::string& path);
    /// The parent of what is in there.
    SceneObject& MakeScene(const std::string& path, const std::string& text);
    std::string Write(const std::string& path);

    const std::filesystem::path folder;
    SourceAssets assets;
    Map<std::string, Ref<SceneObject>> scenes;
};
