/*
 * Builds the entry for one chest level from a prefab, fills it with its points and rewards, and
 * restyles it by its distance from the level the cartel has reached. Populate has to come before
 * PopulateProgress, because the distance is taken from the index it stores, which is -1 until
 * then.
 */
#include "frontend/events/chest/XUIPanelCartelChestReward.h"

#include "flow/menus/MenuController.h"
#include "frontend/events/XUIRewardLines.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

using enum UIElement::VisibilityType;

XUIPanelCartelChestReward* XUIPanelCartelChestReward::Create(UIPanel& parent)
{
    const UIPrefabContainer* prefabs = MenuController::uiPrefabs();
    const SceneObject* prefab = prefabs ? prefabs->prefabPanelCartelChestReward.Get() : nullptr;
    return prefab ? &Make<XUIPanelCartelChestReward>(*prefab, parent.GetTransform()) : nullptr;
}

void XUIPanelCartelChestReward::Populate(int index, const EventRewardTable::RewardGroup& group)
{
    groupIndex = index;
    // A negative minimum is written as 0.
    uiTextBlockBottom->SetText(FormatNumber(std::max<std::int64_t>(group.min, 0)));
    rewardLines->Show(group.rewards);
}

void XUIPanelCartelChestReward::PopulateProgress(int currentGroup) const
{
    // With currentGroup 2, level 1 gives -1 and gets the tick, levels 2 and 3 give 0 and 1 and
    // stay bright, and level 4 gives 2, so it is dimmed and its rewards are collapsed.
    const int ahead = groupIndex - currentGroup;
    const bool isNear = ahead == 0 || ahead == 1;
    // The order matters: the last two texts are reached only with ahead == 1, so level 1 counts as
    // the first reward just while level 0 is the current one.
    const char* key = ahead < 0         ? "TX_LBEVENT_Panel_PastReward"
                      : ahead == 0      ? "TX_LBEVENT_Panel_YourReward"
                      : ahead > 1       ? "TX_LBEVENT_Panel_FutureReward"
                      : groupIndex == 1 ? "TX_LBEVENT_Panel_FirstReward"
                                        : "TX_LBEVENT_Panel_NextReward";
    uiTextBlockTop->SetText(TextManager::Msg(key));
    for (UITextBlock* text : {uiTextBlockTop.Get(), uiTextBlockBottom.Get()})
        SafeUI::SetColour(text, isNear ? UIPalette::cW : UIPalette::cGyL);
    uiImageChest->SetVertexColour(isNear ? Color::white : Color(1, 1, 1, 0.5f));
    uiImageTick->SetVisibility(ahead < 0 ? Visible : Collapsed);
    rewardLines->GetSceneObject().RequireComponent<UIElement>().SetVisibility(isNear ? Visible : Collapsed);
}

#include "frontend/events/chest/XUIPanelCartelChestReward.described.h"
