#include "frontend/boards/XUIBoardWinner.h"

#include "cards/LeagueManager.h"
#include "cards/loadouts/FigureLook.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "frontend/loadout/FigureStage.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "player/ProfileManager.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/ProfileIconManager.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"
#include "world/characters/ManagedCharacters.h"
#include "world/weapons/models/WeaponFactory.h"

using enum UIElement::VisibilityType;

namespace
{

void ShowSprite(UIImage& image, const std::string& sprite)
{
    image.SetVisibility(sprite.empty() ? Collapsed : Visible);
    if (sprite.empty())
        return;
    SafeUI::SetSprite(&image, sprite);
}

} // namespace

void XUIBoardWinner::WhenBound()
{
    buttonProfile->WhenClicked(Bind<&XUIBoardWinner::OpenProfile>(this));
    Hide();
}

void XUIBoardWinner::Show(Setup newSetup)
{
    setup = std::move(newSetup);
    shown = 0;
    ShowSlot();
}

void XUIBoardWinner::ShowSlot()
{
    constexpr float usualCycleTime = 5; // In seconds.

    const MetaLBSlot* slot = GetSlot();
    const bool isCartel = setup.category == LeaderboardCategory::Cartel;
    uiElementBoard->SetVisibility(slot ? Visible : Hidden);
    uiElementCartelIcon->SetVisibility(slot && isCartel ? Visible : Hidden);
    timeLeft = 0;
    if (!slot || isCartel)
        figure->Hide();
    if (!slot)
        return;
    const float cycleTime = MetaConstsManager::metaConsts->leaderboardsDefaultHistoryCycleTime;
    timeLeft = cycleTime > 0 ? cycleTime : usualCycleTime;
    uiTextBlockPrompt->SetText(setup.prompt);
    uiTextBlockCommodity->SetText(FormatNumber(slot->value));
    ShowSprite(*uiImageCommodity, setup.commodity.empty() ? "" : GetCommodityAtlasSprite(setup.commodity));
    uiImageCommodity->SetVertexColour(GetCommodityImageColour(setup.commodity, false, false));
    ShowSprite(*uiImageCrown, setup.crown.empty() ? "" : "Crown");
    const std::string& cartel = slot->cartelName.text;
    const std::string cartelText =
        cartel.empty() ? TextManager::Msg(isCartel ? "TX_CARTEL_Disbanded" : "TX_GENERIC_NOCARTEL") : UITextBlock::EscapeTags(cartel, true);
    uiTextBlockName->SetText(isCartel ? cartelText : UITextBlock::EscapeTags(slot->name.text, true));
    uiTextBlockCartel->SetText(isCartel ? "" : cartelText);
    uiImageLeague->SetVisibility(isCartel ? Collapsed : Visible);
    if (isCartel)
        ShowEmblem(*slot);
    else
        ShowPlayer(*slot);
}

void XUIBoardWinner::ShowPlayer(const MetaLBSlot& slot)
{
    ShowSprite(*uiImageLeague, LeagueManager::GetShield(slot.league));

    std::vector<std::string> skinParts = ProfileIconManager::BuildSkinPartListArray(slot.headPack, true);
    if (const std::string crown = GetCrownSkinFromID(setup.crown).skinPart; !crown.empty())
        skinParts.push_back(crown);
    const std::string& weapon = slot.weapon.empty() ? MetaConstsManager::metaConsts->uiFallbackWeapon : slot.weapon;
    const std::string& key = slot.profileID.Text();
    const std::string weaponAsset = WeaponFactory::EncodeAssetKey(weapon, key);
    figure->Show(
        {.skinParts = std::move(skinParts), .weaponAsset = weaponAsset, .weaponID = weaponAsset.empty() ? "" : weapon, .weaponKey = key});
}

void XUIBoardWinner::ShowEmblem(const MetaLBSlot& slot) const
{
    if (auto* emblem = uiElementCartelIcon->GetSceneObject().GetComponentInChildren<ICartelEmblem>(true))
        emblem->ShowEmblem(slot.cartelName.text.empty() ? std::nullopt : std::optional<std::int64_t>(slot.cartelIcon));
    if (timelineCartel)
        timelineCartel->SetLocalTime(0);
}

void XUIBoardWinner::EachFrame()
{
    if (setup.slots.size() < 2 || figure->IsLoading() || UIRoot::IsModalActive() || (timeLeft -= Time::unscaledDelta) > 0)
        return;
    shown = (shown + 1) % setup.slots.size();
    ShowSlot();
}

void XUIBoardWinner::OpenProfile()
{
    const MetaLBSlot* slot = GetSlot();
    if (slot && setup.category == LeaderboardCategory::Cartel)
        World::StartTask(ModalDialog_ProfileView::ShowCartel(slot->profileID));
    else if (slot)
        World::StartTask(ModalDialog_ProfileView::ShowPlayer(slot->profileID));
}

#include "frontend/boards/XUIBoardWinner.described.h"
