// SourceAssets.h: what scene objects may refer to while the documents of their sources are made.
#pragma once

#include <filesystem>

#include "engine/Object.h"

class SceneObject;

/// Object templates are read, since others are copies of them. All other assets are empty objects of the right class.
class SourceAssets
{
public:
    explicit SourceAssets(std::filesystem::path folder) : folder(std::move(folder)) {}

    /// Null, with an error in the log, if the file is wrong. Throws std::runtime_error if there is none, so that whoever named it can be
    /// told.
    Object* Load(const std::string& path);
    const SceneObject* LoadTemplate(const std::string& path);
    /// One that is loading may be referred to, but not copied yet.
    bool IsLoading(const std::string& path) const;
    /// Empty for what is no asset.
    std::string FindPath(const Object& asset) const;

private:
    void Read(const std::string& path);

    const std::filesystem::path folder;
    Map<std::string, Ref<Object>> assets;
    std::vector<std::string> loading;
};
