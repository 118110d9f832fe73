/*
 * Opens a dialog that announces a region by its index, which counts from 0. Show hands its
 * callback to the dialog as a hide delegate, while Tell lets a coroutine wait for the end; both
 * use the same prefab and options. Populate turns the index into a picture and three texts, and
 * OnHideComplete cleans the picture's loader up again.
 */
#include "frontend/missionflow/ModalDialog_NewRegionUnlocked.h"

#include "flow/menus/MenuController.h"
#include "missions/data/MissionManager.h"
#include "player/MetaMissions.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

constexpr auto prefab = &UIPrefabContainer::prefabDialogNewRegionUnlocked;
constexpr DialogBasePayload options{.fader = DialogBasePayload::FaderType::Dark, .delayBeforePossibleClosing = 0.4f};

/// Some regions have texts of their own.
std::string GetText(std::string_view line, std::int64_t regionIndex)
{
    // For the line "Title" and index 1, the common key ends in "Title" and the region's own in
    // "Title_1". The own key counts from 0, but the number put into the text is 2.
    const std::string key = fmt::format("TX_DIALOG_NewRegionUnlocked_{}", line), ownKey = fmt::format("{}_{}", key, regionIndex);
    return UIPalette::Expand(
        TextManager::Msg(TextManager::GetHasMessage(ownKey) ? ownKey : key, {{"<VALUE>", FormatNumber(regionIndex + 1)}}));
}

} // namespace

void ModalDialog_NewRegionUnlocked::Show(std::int64_t regionIndex, Callback<void()> actionContinue)
{
    // Without a dialog the action is dropped: nothing here calls it instead.
    if (auto* dialog = ModalDialogPrefabBase::Show<ModalDialog_NewRegionUnlocked>(prefab, {regionIndex}, options))
        dialog->SetOnHideDelegate(std::move(actionContinue));
}

Task<> ModalDialog_NewRegionUnlocked::Tell(std::int64_t regionIndex)
{
    co_await Await<ModalDialog_NewRegionUnlocked>(prefab, {regionIndex}, options);
}

void ModalDialog_NewRegionUnlocked::WhenBound()
{
    buttonContinue->WhenClicked(Bind<&ModalDialog_NewRegionUnlocked::HideI>(this));
    imageLocationLoader.Bind(uiImageLocation, true);
}

void ModalDialog_NewRegionUnlocked::Populate()
{
    MenuController::Instance()->PlayMainUIAudio(true);
    const std::int64_t index = payload.regionIndex;
    const std::vector<std::string> regions = MissionManager::Instance()->RegionIDs();
    // Checked before the cast, which would turn -1 into a huge index. For an unknown region, or
    // one without a campaign, the path is empty, but the texts are still set.
    const bool isKnown = index >= 0 && index < std::ssize(regions);
    const auto campaign = isKnown ? MissionManager::Instance()->GetCampaign(regions[static_cast<std::size_t>(index)]) : nullptr;
    imageLocationLoader.LoadFromPath(campaign ? campaign->cardIcon : "");
    uiTextBlockTitle->SetText(GetText("Title", index));
    uiTextBlockInfo1->SetText(GetText("Info1", index));
    uiTextBlockInfo2->SetText(GetText("Info2", index));
}

void ModalDialog_NewRegionUnlocked::OnHideComplete()
{
    // Not before the dialog has finished hiding, as the picture is in view until then.
    imageLocationLoader.CleanUp();
    ModalDialogPrefabBase::OnHideComplete();
}

#include "frontend/missionflow/ModalDialog_NewRegionUnlocked.described.h"
