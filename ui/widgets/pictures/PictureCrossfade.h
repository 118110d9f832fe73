// PictureCrossfade.h: a picture that goes over into the next one.
//
//     std::shared_ptr<PictureCrossfade> picture = std::make_shared<PictureCrossfade>(); // A field of the panel.
//     ...
//     picture->Bind(*uiImageMain, *uiImageMainPrevious);
//     picture->Load("materials/Harbour");
//     ...
//     picture->CleanUp(); // Also when the panel is destroyed.
#pragma once

#include "engine/Tween.h"
#include "ui/widgets/pictures/PictureImages.h"

class AssetRef;

class PictureCrossfade final : public std::enable_shared_from_this<PictureCrossfade>
{
public:
    /// Two images in the same place. The second shows what goes, and is hidden otherwise.
    void Bind(UIImage& main, UIImage& previous);
    /// The path of a material, with or without its ending. What was asked for last counts. Nothing happens for an empty path, and for one
    /// that no pack has.
    void Load(const std::string& path);
    /// The first image looks as it did before the first picture.
    void CleanUp();

private:
    /// The asset is there as long as it's shown.
    struct Shown {
        std::shared_ptr<PictureImages> images = std::make_shared<PictureImages>();
        std::shared_ptr<AssetRef> asset;

        void Show(const std::shared_ptr<AssetRef>& newAsset);
        void CleanUp();
    };

    static Task<> ShowOnceLoaded(std::shared_ptr<PictureCrossfade> self, std::shared_ptr<AssetRef> asset);
    void Show(const std::shared_ptr<AssetRef>& asset);
    void SetAlpha(float alpha);
    void EndFade();

    Shown current;
    Shown previous;
    TaskHandle loading;
    Tween fade;
};
