/*
 * Fades from one picture to the next with two images, one for the current material and one for the
 * previous. Load asks the manager for the asset, and a task waits for it. Show then hands the
 * current picture to the previous image, fades that one out and gives the current image the new
 * material. CleanUp stops both the load and the fade.
 */
#include "ui/widgets/pictures/PictureCrossfade.h"

#include "content/AssetManager.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "ui/shell/Colours.h"
#include "ui/widgets/pictures/CardMaterialManager.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

void PictureCrossfade::Shown::Show(const std::shared_ptr<AssetRef>& newAsset)
{
    images->Show(World::CreateAsset<Material>(*newAsset->GetAsset<Material>()));
    // Held as long as it shows, so the manager doesn't count it as unused.
    asset = newAsset;
}

void PictureCrossfade::Shown::CleanUp()
{
    images->CleanUp();
    asset = nullptr;
}

void PictureCrossfade::Bind(UIImage& main, UIImage& previousImage)
{
    CleanUp();
    current.images->Bind({&main}, false);
    previous.images->Bind({&previousImage}, true);
}

void PictureCrossfade::Load(const std::string& path)
{
    const std::string fullPath = XUIImageLoader::AddEnding(path);
    // A path that can't be used leaves the present picture and a running load alone.
    if (fullPath.empty() || !AssetManager::AssetExists(fullPath))
        return;
    std::exchange(loading, {}).Stop();
    const auto asset = CardMaterialManager::Instance()->LoadAsset(fullPath, CardMaterialManager::CardGFXType::Small);
    // If A shows, B is loading and A is asked for again, B's load has been stopped and A just
    // stays.
    if (asset && asset != current.asset)
        loading = World::StartTask(ShowOnceLoaded(shared_from_this(), asset));
}

// self keeps the object alive while the task waits.
Task<> PictureCrossfade::ShowOnceLoaded(std::shared_ptr<PictureCrossfade> self, std::shared_ptr<AssetRef> asset)
{
    if (!asset->Loaded())
        co_await asset;
    if (asset->GetAsset<Material>())
        self->Show(asset);
    else
        Log::Error("No material: " + asset->RequestedPath());
}

void PictureCrossfade::Show(const std::shared_ptr<AssetRef>& asset)
{
    EndFade();
    if (current.asset && previous.images->GetImage()) {
        previous.Show(current.asset);
        SetAlpha(1);
        fade = Tween::Start<float>(previous.images->GetImage()->GetSceneObject(), {.from = 1,
                                                                                   .to = 0,
                                                                                   .duration = 2.5f,
                                                                                   .time = TweenTime::Real,
                                                                                   .step = ::Bind<&PictureCrossfade::SetAlpha>(this),
                                                                                   .done = ::Bind<&PictureCrossfade::EndFade>(this)});
    }
    // This comes after the branch above, which still needs the old current.asset.
    current.Show(asset);
}

void PictureCrossfade::SetAlpha(float alpha)
{
    if (UIImage* image = previous.images->GetImage())
        image->SetVertexColour(::SetAlpha(image->GetVertexColour(), alpha));
}

void PictureCrossfade::EndFade()
{
    fade.Cancel();
    previous.CleanUp();
}

void PictureCrossfade::CleanUp()
{
    // The load is stopped before the pictures go, so that one finishing late can't bring a picture
    // back.
    std::exchange(loading, {}).Stop();
    EndFade();
    current.CleanUp();
}
