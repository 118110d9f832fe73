// BootUI.h: what the player sees between the splash and the first menu: a picture, a bar, and what is being done.
#pragma once

#include "content/ProgressData.h"
#include "engine/Component.h"

class Material;
class Texture2D;
class UIElement;
class UIGrid;
class UIImage;
class UIRoot;
class UITextBlock;

class BootUI final : public Component
{
    REFLECTED_OBJECT(BootUI)

public:
    /// What the bar tells of: the login, the downloads, or everything that is loaded for the menus and perhaps for a first mission.
    enum class DataStage { server, content, loading };

    Ref<UIRoot> uiRoot;
    Ref<UIElement> uiGrid_loadingScreen;
    std::vector<Ref<UIImage>> uiImage_LoadingScreen; ///< the first one shows the picture
    std::string picture;                             ///< its path. It is only loaded while it shows
    Ref<Material> loadingScreenMaterialSrc;          ///< a copy of it does so
    Ref<UIGrid> uiGridProgress;                      ///< the bar and the texts
    Ref<UIImage> uiImage_progressBG;
    Ref<UIImage> uiImage_progressFill;
    Ref<UIElement> uiGridLoadingText;
    Ref<UIElement> uiGridProgressA; ///< has the two texts
    Ref<UIElement> uiGridProgressB; ///< another look, which stays hidden
    Ref<UITextBlock> uiTextBlock_loadingAA;
    Ref<UITextBlock> uiTextBlock_loadingAB;
    bool useZubSplash = false; ///< the splash stays behind the bar, in place of the picture

    /// Each time it's shown, progress begins anew.
    void ShowBootUI(bool state);
    void SetDataStage(DataStage stage) { bootDataStage = stage; }

    /// What it shows, for who reports progress.
    std::shared_ptr<IProgress> GetProgress() const { return progressData; }

    /// The busy sign, in the middle of the element.
    static void ShowSpinner(const UIElement& locator);
    static void HideSpinner();

    void EachFrame() override;

private:
    void KeepOffScreenEdge();
    void LoadPicture();
    void ReleasePicture();
    void ShowProgress();
    void ShowStatus();

    const std::shared_ptr<ProgressData> progressData = std::make_shared<ProgressData>();
    DataStage bootDataStage = DataStage::server;
    float shownProgress = 0; ///< of all stages. It never falls
    Ref<Material> pictureMaterial;
    Ref<Texture2D> pictureTexture;
};
