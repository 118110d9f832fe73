// LoadedModel.h: a copy of a template that the content packs have, and the use of that template.
#pragma once

#include <memory>
#include <string>

#include "engine/Ref.h"
#include "engine/Task.h"

class AssetRef;
class SceneObject;
class Transform;

/// Both end with it.
class LoadedModel
{
public:
    /// Null if there is no such template, or the parent is destroyed meanwhile.
    static Task<std::shared_ptr<LoadedModel>> Load(std::string path, Ref<Transform> parent);

    explicit LoadedModel(std::shared_ptr<AssetRef> asset) : asset(std::move(asset)) {}
    LoadedModel(const LoadedModel&) = delete;
    ~LoadedModel();

    /// Of the object with that name. Null if there is none.
    const Transform* FindPlace(std::string_view name) const;

private:
    std::shared_ptr<AssetRef> asset;
    Ref<SceneObject> copy;
};
