/*
 * Turns the document of a layout into objects below the component and reports through a promise.
 * Deserialize starts Run as a task; Run gets the objects from Make, puts them in place and waits
 * for the skin. Make copies the kept layout if the id matches, or else loads document and assets,
 * builds the objects and keeps a copy. That copy and its id are shared by all deserializers.
 */
#include "sceneio/layouts/SceneDeserializer.h"

#include "core/ContentAsset.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "sceneio/SceneSerialization.h"
#include "sceneio/layouts/LayoutAssets.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

constexpr int failed = 1;

Global<std::string> cachedLayoutID;
Global<Ref<SceneObject>> cachedLayout; ///< outside every scene

/// Destroys what was made unless it's handed over.
class Made
{
public:
    explicit Made(SceneObject* object) : object(object) {}
    // Also runs when an exception leaves Run.
    ~Made() { World::DestroyImmediate(object); }
    Made(const Made&) = delete;
    Made& operator=(const Made&) = delete;

    SceneObject& operator*() const { return *object; }
    Ref<SceneObject> HandOver() { return std::exchange(object, nullptr); }

private:
    Ref<SceneObject> object;
};

Task<std::shared_ptr<LayoutAssets>> LoadAssets(std::string document)
{
    auto assets = std::make_shared<LayoutAssets>();
    for (const std::string& path : SceneSerialization::FindAssets(document))
        if (auto asset = ContentAsset::load(path))
            assets->loaded.push_back(std::move(asset));
    // All are requested before the first wait, so one slow asset doesn't delay asking for the
    // others.
    for (std::size_t i = 0; i < assets->loaded.size(); ++i)
        co_await assets->loaded[i];
    co_return assets;
}

} // namespace

Zub::Promise<Ref<SceneObject>> SceneDeserializer::Deserialize(std::shared_ptr<ISceneDeserializer> callbacks)
{
    if (!callbacks || layoutID.empty())
        return Zub::Promise<Ref<SceneObject>>::Rejected(failed);
    const Zub::Promise<Ref<SceneObject>> promise;
    World::StartTask(Run(this, std::move(callbacks), promise));
    return promise;
}

Task<> SceneDeserializer::Run(Ref<SceneDeserializer> self, std::shared_ptr<ISceneDeserializer> callbacks,
                              Zub::Promise<Ref<SceneObject>> promise)
{
    // Copied now, because the setters may change both while this task waits.
    const std::string layout = self->layoutID;
    const std::string skin = self->overrideSkin;
    Ref<SceneObject> result;
    try {
        Made object(co_await Make(layout, callbacks));
        (*object).GetTransform().SetParent(&self->GetTransform(), false);
        auto* root = (*object).GetComponentInChildren<UIRoot>(true);
        if (!root)
            throw std::runtime_error("UIRoot is null");
        // Has to come before LoadSkin, which reads the name from the root.
        if (!skin.empty())
            root->SetSkin(skin);
        co_await callbacks->LoadSkin(root);
        result = object.HandOver();
    } catch (...) {
        Log::Exception(fmt::format("The layout \"{}\" can't be shown", layout));
    }
    // Outside the try block, so that an exception from here isn't logged as a failure of the
    // layout.
    if (result)
        promise.Resolve(result);
    else
        promise.Reject(failed);
}

Task<Ref<SceneObject>> SceneDeserializer::Make(std::string layout, std::shared_ptr<ISceneDeserializer> callbacks)
{
    if (*cachedLayout && *cachedLayoutID == layout)
        co_return &World::CopyTemplate(**cachedLayout);
    const std::string document = co_await callbacks->LoadLayout(layout);
    const std::shared_ptr<LayoutAssets> assets = co_await LoadAssets(document);
    const std::vector<SceneObject*> roots = SceneSerialization::Deserialize(document, {.file = layout, .meshes = &assets->meshes});
    if (roots.size() > 1)
        Log::Error(fmt::format("The layout \"{}\" has several roots. Only {} is shown.", layout, roots[0]->GetName()));
    for (std::size_t i = 1; i < roots.size(); ++i)
        World::DestroyImmediate(roots[i]);
    if (roots.empty())
        throw std::runtime_error("There is no object in it.");
    roots[0]->SetActive(false);
    // Added before the copy below is made, so that the kept layout has a holder too.
    roots[0]->AddComponent<LayoutAssetsHolder>().assets = assets;
    // From here on nothing waits, so no other task can see the new id with the old layout. Of
    // several that load side by side, the last to get here is kept.
    DestroyCachedLayout();
    cachedLayoutID = layout;
    cachedLayout = &World::CopyTemplate(*roots[0]);
    co_return roots[0];
}

void SceneDeserializer::DestroyCachedLayout()
{
    World::DestroyImmediate(*cachedLayout);
    cachedLayoutID = "";
}

#include "sceneio/layouts/SceneDeserializer.described.h"
