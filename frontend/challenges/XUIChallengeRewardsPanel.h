// XUIChallengeRewardsPanel.h: the season's road, with rewards on both sides. A vehicle drives along it as far as the player's points go.
#pragma once

#include "engine/Tween.h"
#include "frontend/challenges/ChallengeData.h"
#include "frontend/challenges/ChallengeTrack.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class MenuMode_Challenge;
class UIGrid;
class UIScrollViewer;
class XUIChallengeRewardPanel;
class XUIChallengeRewardProgressPanel;

class XUIChallengeRewardsPanel final : public Widget
{
    REFLECTED_OBJECT(XUIChallengeRewardsPanel)

public:
    void ModeBegin(MenuMode_Challenge& parentMode, const std::vector<ChallengeRewards::Rank>& newRanks);
    void ModeUpdate();
    void ModeEnd();
    /// The vehicle drives from where the player has seen it last.
    void OnGainFocus();
    void OnLoseFocus();
    /// It drives on, as he has more points now. A new rank is announced then.
    void UpdateScore();

    Ref<UIScrollViewer> uiScrollViewerRewards;
    Ref<UIGrid> uiGridRewardTiles;
    Ref<UIGrid> uiGridProgressTiles;
    Ref<UIElement> uiGridVehicle; ///< at the road's beginning

    // Of each line, and of the road.
    Ref<SceneObject> prefabRewardNormal;
    Ref<SceneObject> prefabRewardVIP;
    Ref<SceneObject> prefabEmptyNormal; ///< where there is no reward
    Ref<SceneObject> prefabEmptyVIP;
    Ref<SceneObject> prefabProgress;
    // The layout with gaps may tell these apart. Where one is missing, the line's empty tile stands in its place, or the road's.
    MARKED(SafeUIAttribute) Ref<SceneObject> prefabStartNormal;
    MARKED(SafeUIAttribute) Ref<SceneObject> prefabStartVIP;
    MARKED(SafeUIAttribute) Ref<SceneObject> prefabEndNormal;
    MARKED(SafeUIAttribute) Ref<SceneObject> prefabEndVIP;
    MARKED(SafeUIAttribute) Ref<SceneObject> prefabOverscanNormal; ///< these two fill high screens
    MARKED(SafeUIAttribute) Ref<SceneObject> prefabOverscanVIP;
    MARKED(SafeUIAttribute) Ref<SceneObject> prefabProgressLeadIn;
    MARKED(SafeUIAttribute) Ref<SceneObject> prefabProgressEmpty;
    MARKED(SafeUIAttribute) Ref<SceneObject> prefabProgressReward;
    MARKED(SafeUIAttribute) Ref<SceneObject> prefabProgressRewardEnd; ///< at the last rank
    MARKED(SafeUIAttribute) Ref<SceneObject> prefabProgressLeadOut;
    float vehicleFront = 48; ///< how far its front is from its left edge, in layout units

private:
    void Populate();
    void AddTile(const RewardTier* tier, bool vip, std::uint16_t row, std::size_t column);
    const SceneObject& ChooseEmptyTile(bool vip, bool isOverscan, std::size_t column) const;
    const SceneObject& ChooseRoadTile(std::size_t column) const;
    void SetProgress(float score, bool showUnlock);
    void Drive(std::int32_t from, std::int32_t to, bool showRankUp);
    void DriveStep(std::int32_t from, std::int32_t to, float part);
    void StopDriving();
    float GetTileWidth() const;

    MenuMode_Challenge* host = nullptr;
    std::vector<ChallengeRewards::Rank> ranks;
    std::vector<int> thresholds;
    TrackTiles tiles = TrackTiles::Rewards;
    std::vector<Ref<XUIChallengeRewardPanel>> rewardPanels;
    std::vector<Ref<SceneObject>> emptyTiles;
    std::vector<Ref<XUIChallengeRewardProgressPanel>> progressPanels;
    /// Of rewards, empty tiles and fillers, on the free line and on that of the pass: each kind takes its backgrounds in turn.
    std::array<std::array<std::size_t, 2>, 3> panelTypeCounts{};

    std::string storageKey;
    std::int32_t shownScore = 0; ///< to which it has driven, or drives now
    std::optional<int> shownRank;
    std::int32_t shownCards = -1;
    bool shownPass = false;
    Tween drive;
};
