// SceneCompiler.h: makes the documents that the game reads of the files in which people write scene objects.
#pragma once

#include "authoring/SourceAssets.h"

class SceneCompiler
{
public:
    /// The folder of the package, from which all paths count.
    explicit SceneCompiler(const std::filesystem::path& folder) : folder(folder), assets(folder) {}

    /// The document of a scene, which is a list of objects, or of an object template. What is wrong in the source is logged with file,
    /// object and field. Empty if nothing can be made of it.
    std::string Compile(const std::string& path);

private:
    /// Their parent, which is in no document.
    SceneObject& MakeScene(const std::string& path, const std::string& text);

    const std::filesystem::path folder;
    SourceAssets assets;
};
