/*
 * Lets the player invite his contacts and shows what that earns him: a reward, two texts with the
 * level from the constants, and a star bar with the installs so far. WhenBound prepares the parts
 * once, Show can be repeated to bring in new numbers, and CleanUp passes the closing on to the
 * parts that were filled.
 */
#include "frontend/friends/page/XUIPageShare.h"

#include "engine/World.h"
#include "frontend/cards/XUIStarBar.h"
#include "frontend/friends/FriendManager.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/pictures/XUIRemoteImageLoader.h"

void XUIPageShare::WhenBound()
{
    // Show and CleanUp use the loader without a check, so binding has to come before both.
    imageRewardLoader = std::make_shared<XUIRemoteImageLoader>();
    imageRewardLoader->Bind(uiImageBackground, "FriendReward:Reward", true);
    reward->camBodyOffset = {0.01f, 0.01f, 0.09f};
    starBar->Setup({.usage = StarBarManager::Usage::Friends,
                    .progressBarPrefill = 0.1f,
                    .toolTipText = TextManager::Msg("TX_FRIENDS_AddFriends_MainContent_StarBar_Tooltip")});
    buttonInviteContact->WhenClicked(Bind([] { World::StartTask(FriendManager::Instance()->ShowInviteContactUI()); }));
}

void XUIPageShare::Show()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    imageRewardLoader->LoadRemoteImage(consts.leaderboardsEvent_RewardBkgndExtPath);
    const std::string level = FormatNumber(consts.friendsUseInvitePoint);
    uiTextBlockDetailsInfo1->SetText(UIPalette::Expand(TextManager::Msg("TX_FRIENDS_AddFriends_MainContent_Info", {{"<LEVEL>", level}})));
    uiTextBlockDetailsInfo2->SetText(UIPalette::Expand(TextManager::Msg("TX_FRIENDS_AddFriends_MainContent_Info2", {{"<LEVEL>", level}})));
    // Shows the last reward of the last step. Each level is tested first, because back() on an
    // empty vector is undefined; if one is empty, the reward panel isn't populated.
    const StarBarManager::Rewards* rewards = StarBarManager::GetForRegion(StarBarManager::Usage::Friends, 0);
    if (rewards && !rewards->empty() && !rewards->back().rewards.empty())
        reward->Populate(rewards->back().rewards.back());
    const std::shared_ptr<const MetaCashFriends> data = *cashFriendData;
    // Until friend data is there the bar counts zero installs.
    starBar->Show({.region = 0, .collected = data ? data->installs : 0});
}

void XUIPageShare::CleanUp()
{
    reward->CleanUp();
    imageRewardLoader->CleanUp();
    starBar->CleanUp();
}

#include "frontend/friends/page/XUIPageShare.described.h"
