/*
 * Shows one member as a row and opens the menu for him. Populate fills what belongs to the member
 * and keeps the cartel and a copy of his data. PopulateColumn adds his position, the stripe and
 * the last column, so a new order needs no more than that. Populate must come first, because both
 * the column's text and the menu draw on what it kept.
 */
#include "frontend/cartels/view/XUICartelPanel_Member.h"

#include "cards/HeroExperience.h"
#include "cards/VIPManager.h"
#include "frontend/cartels/CartelRowLook.h"
#include "frontend/cartels/MemberColumn.h"
#include "frontend/cartels/view/MemberMenu.h"
#include "frontend/social/PlayerMenu.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/BlackSpotMask.h"
#include "ui/text/NumberFormats.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"
#include "ui/widgets/players/XUIProfileIcon.h"

using enum UIElement::VisibilityType;

namespace
{

// The badge needs a VIP member and the feature switched on. Which of two settings then decides
// depends on whether the row is the player's own.
bool ShowsVIPBadge(const MetaCartelMember& member, bool isPlayer)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    return member.VIPMember() && VIPManager::Instance()->GetIsEnabled() &&
           (isPlayer ? consts.uiVIPShowBadgeForPlayer : consts.uiVIPShowBadgeForOthers);
}

// Serves both the test for a menu and its opening, so the two judge the same subject.
PlayerMenuSubject GetSubject(const CartelData& cartel, const MetaCartelMember& member, const XUIButtonHelper& menu)
{
    return {.player = member.profileID,
            .cartel = cartel.cartel.internalID,
            .name = member.name.text,
            .role = member.role,
            .isMadeUp = member.isMadeUp,
            .canBeHimself = true,
            .canSeeCartel = false,
            .staffPlace = menu.GetUI()};
}

} // namespace

void XUICartelPanel_Member::WhenBound()
{
    for (XUIButtonHelper* button : {buttonMenu.Get(), buttonName.Get()})
        button->WhenClicked(Bind<&XUICartelPanel_Member::OnClickMenu>(this));
}

void XUICartelPanel_Member::Populate(const CartelPtr& newCartel, const MetaCartelMember& member, std::optional<std::int64_t> plays)
{
    // Compared before the old data is overwritten below. A null cartel means that the row was
    // never filled, so its picture is shown in any case; later only another profile or head pack
    // shows it again.
    const bool isSamePicture = cartel && member.profileID == memberData.profileID && member.headPack == memberData.headPack;
    cartel = newCartel;
    memberData = member;
    // A member without a valid profile ID never counts as the player.
    const bool isPlayer = member.profileID.Valid() && member.profileID == ProfileManager::Instance()->GetAnalID();
    uiElementSelected->SetVisibility(isPlayer ? Visible : Hidden);
    if (!isSamePicture)
        profileIconUI->Show(member.headPack);
    // The black spot takes both the member's own flag and the bit for cartel members in
    // uiBlackSpotMask.
    infoUI->Populate({.name = member.name.text,
                      .cartelRank = member.rank,
                      .crowns = GetCrowns(member.CrownsMask()),
                      .league = member.league,
                      .xp = GetTotalXP(static_cast<std::int32_t>(member.level), member.xp),
                      .isVIP = ShowsVIPBadge(member, isPlayer),
                      .hasBlackSpot = member.specere && (MetaConstsManager::metaConsts->uiBlackSpotMask & bsMaskCartelMember)});
    // Plays of 0 still count as plays: the row then shows 0 with their sprite, not the trophies.
    uiTextBlockTrophies->SetText(FormatNumber(plays.value_or(member.trophies)));
    uiImageTrophies->SetAtlasSprite(plays ? "MET_Icon_LimitedPlay" : "MET_commodityTrophy");
    // One source of entries is enough: changes of rank or the general player menu. With neither,
    // both buttons are hidden.
    const bool hasMenu = !ListRankOptions(*cartel, member).empty() || HasPlayerMenu(GetSubject(*cartel, member, *buttonMenu));
    for (XUIButtonHelper* button : {buttonMenu.Get(), buttonName.Get()})
        button->SetVisibility(hasMenu ? Visible : Hidden);
}

void XUICartelPanel_Member::PopulateColumn(std::int32_t position, const MemberColumn& column, std::int64_t value)
{
    uiTextBlockPosition->SetText(std::to_string(position));
    // Odd positions get the alternative colours: 1 and 3 do, 2 doesn't.
    ColourCartelRow(*uiBorderBackground, position % 2 != 0);
    uiTextBlockPoints->SetText(column.GetText(memberData, value));
    const std::string sprite = column.GetSprite();
    // There is no picture if the column names no sprite or if no atlas holds it. In both cases the
    // image is collapsed, so a sprite from an earlier column doesn't stay in view.
    UIAtlas* atlas = sprite.empty() ? nullptr : UIAtlas::FindWithSprite(sprite);
    if (atlas) {
        // The atlas goes first, as the sprite is one of its own.
        uiImagePoints->SetAtlas(atlas);
        uiImagePoints->SetAtlasSprite(sprite);
        uiImagePoints->SetVertexColour(column.setup.colour);
    }
    uiImagePoints->SetVisibility(atlas ? Visible : Collapsed);
}

void XUICartelPanel_Member::OnClickMenu()
{
    // The rank options are listed anew at the touch, so they follow the permits of that moment and
    // not those from when the row was filled.
    ShowPlayerMenu(GetSubject(*cartel, memberData, *buttonMenu), *buttonMenu->GetUI(), *GetSceneObject().GetComponent<UIElement>(),
                   ListRankOptions(*cartel, memberData));
}

#include "frontend/cartels/view/XUICartelPanel_Member.described.h"
