/*
 * Drives the picture, progress bar and status texts of the boot screen. ShowBootUI resets all of
 * them and loads the picture; from then on EachFrame fills the bar from progressData, which is
 * shared through GetProgress with those who load, and rewrites the texts. The stage ties both
 * together: it picks the progress groups that count, the third of the bar they fill and the
 * wording. Hiding the screen releases the picture.
 */
#include "flow/screens/BootUI.h"

#include "content/GameAssetManager.h"
#include "engine/Assets.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "platform/ActivityIndicatorView.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"

namespace
{

// The arrays are static, as the span that is returned only points into them and has to outlive the
// call.
std::span<const std::string> GetContexts(BootUI::DataStage stage)
{
    static const std::array<std::string, 1> server{"SVR"};
    static const std::array<std::string, 1> content{"DLC"};
    static const std::array<std::string, 2> loading{"LUI", "GSX"};
    switch (stage) {
    case BootUI::DataStage::server:
        return server;
    case BootUI::DataStage::content:
        return content;
    case BootUI::DataStage::loading:
        return loading;
    }
    return {};
}

} // namespace

void BootUI::ShowBootUI(bool state)
{
    using enum UIElement::VisibilityType;
    if (state) {
        // This has to go back to 0 here, as ShowProgress never lowers it. The progress data is
        // overwritten in place, so whoever got it from GetProgress goes on reporting to the same
        // object.
        shownProgress = 0;
        uiImage_progressFill->SetFillAmount(0);
        *progressData = ProgressData();
        LoadPicture();
        uiRoot->GetSceneObject().SetActive(true);
        const auto visibility = useZubSplash ? Hidden : Visible;
        uiGrid_loadingScreen->SetVisibility(visibility);
        uiImage_progressBG->SetVisibility(visibility);
        KeepOffScreenEdge();
    } else {
        ReleasePicture();
    }
    SetDataStage(DataStage::server);
    GetSceneObject().SetActive(state);
    ShowStatus();
    uiRoot->ForceUpdate();
}

void BootUI::KeepOffScreenEdge()
{
    constexpr float longScreen = 2.2f; // width by height
    // A copy, so changed rows have to be set again. At 2400 by 1080 the ratio is 2.22 and the
    // third row becomes 8 pixels high; at 1920 by 1080 it is 1.78 and the rows stay as they are.
    std::vector<UIGridRow> rows = uiGridProgress->GetRowDefinitions();
    if (static_cast<float>(Screen::width) / Screen::height < longScreen || rows.size() < 3)
        return;
    rows[2].height = {UIGridUnitType::Pixel, 8};
    uiGridProgress->SetRowDefinitions(rows);
}

void BootUI::LoadPicture()
{
    if (pictureMaterial || picture.empty() || uiImage_LoadingScreen.empty())
        return;
    pictureTexture = Assets::Load<Texture2D>(picture);
    // The texture goes into a copy, which leaves the source material as it was and can be
    // destroyed in ReleasePicture.
    pictureMaterial = &World::CreateAsset<Material>(*loadingScreenMaterialSrc);
    pictureMaterial->SetTexture("_MainTex", pictureTexture);
    uiImage_LoadingScreen[0]->SetImageMaterial(pictureMaterial);
}

void BootUI::ReleasePicture()
{
    World::DestroyImmediate(pictureMaterial); // It may be shown again in this frame.
    World::DestroyImmediate(pictureTexture);
}

void BootUI::EachFrame()
{
    ShowProgress();
    ShowStatus();
}

void BootUI::ShowProgress()
{
    progressData->Update();
    float progress = 0;
    for (const std::string& context : GetContexts(bootDataStage))
        progress += progressData->ProgressCurrent(context) * progressData->ProgressContextWeight(context);
    constexpr float stages = 3; // Each has as much of the bar.
    // In the stage content, which is 1, a group that is half done at weight 1 gives (1 + 0.5) / 3
    // = 0.5. The cap at 1 keeps a stage out of the next one's third, and the outer max holds the
    // bar still if the groups or the stage go back.
    shownProgress = std::max(shownProgress, (static_cast<float>(bootDataStage) + std::min(progress, 1.f)) / stages);
    uiImage_progressFill->SetFillAmount(shownProgress);
}

void BootUI::ShowStatus()
{
    using enum UIElement::VisibilityType;
    uiGridProgressA->SetVisibility(Visible);
    uiGridProgressB->SetVisibility(Hidden);

    std::string text;
    std::string sizes;
    auto sizesVisibility = Collapsed;
    if (bootDataStage == DataStage::loading) {
        text = TextManager::Msg("TX_BOOT_Loading");
    } else if (bootDataStage == DataStage::server) {
        text = *TextManager::gameTextLoaded ? TextManager::Msg("TX_BOOT_LoadingData") : "";
    } else {
        const auto* content = GameAssetManager::Instance();
        // With an experiment size the whole statistic moves to the second text. The swap leaves
        // percent empty, so the placeholder in the first text is replaced by nothing.
        std::string percent = content->ProgressStat(*progressData);
        if (content->ProgressExperimentSize())
            sizes.swap(percent);
        sizesVisibility = sizes.empty() ? Hidden : Visible;
        text = TextManager::Msg("TX_BOOT_LoadingContent", {{"<STAT>", percent}});
    }
    uiTextBlock_loadingAA->SetText(text);
    uiTextBlock_loadingAB->SetText(sizes);
    uiTextBlock_loadingAB->SetVisibility(sizesVisibility);
    RectOffset margin = uiGridLoadingText->GetMargin();
    margin.bottom = sizes.empty() ? 8 : 0;
    uiGridLoadingText->SetMargin(margin);
}

void BootUI::ShowSpinner(const UIElement& locator)
{
    ActivityIndicatorView::StartActivityIndicator(locator);
}

void BootUI::HideSpinner()
{
    ActivityIndicatorView::StopActivityIndicator();
}

#include "flow/screens/BootUI.described.h"
