// XUIPanelPlayerInfo.h: a player in lists, line-ups and at the top of the menus: who he is, how far he has come, and his cartel.
//
//     row->Populate({.name = friendPeek.name, .cartelRank = MetaCartelRank::Elder, .league = 3, .xp = 1200});
#pragma once

#include <optional>

#include "cards/CrownData.h"
#include "engine/Callback.h"
#include "player/MetaProfiles.h"
#include "player/PlayerCartel.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/players/ExperienceFollower.h"

class XUIButtonHelper;
class XUINotifyIcon;
class XUIPanelNameStatus;

/// All names are as players wrote them.
struct PlayerInfo {
    std::string name;
    std::optional<PlayerCartel> cartel;       ///< shows its name and emblem,
    std::optional<MetaCartelRank> cartelRank; ///< or else his rank in it,
    std::optional<std::int64_t> trophies;     ///< or else, for who looks for one, what he has won
    std::vector<CrownItem> crowns;
    std::int64_t league = 0; ///< its place in the ladder
    std::int64_t xp = 0;     ///< that of all his levels
    bool isVIP = false;
    bool hasBlackSpot = false;
    bool isHouse = false; ///< no player, but the game itself: only the name counts

    bool operator==(const PlayerInfo&) const = default;
};

// What a template may have in it, and who knows these things shows.

class ICrowns
{
public:
    virtual ~ICrowns() = default;
    virtual void ShowCrowns(const std::vector<CrownItem>& crowns) = 0;
};

class ICartelEmblem
{
public:
    virtual ~ICartelEmblem() = default;
    /// Nothing for who is in no cartel.
    virtual void ShowEmblem(std::optional<std::int64_t> iconCodex) = 0;
    virtual void HideEmblem() = 0;
};

class XUIPanelPlayerInfo final : public Widget
{
    REFLECTED_OBJECT(XUIPanelPlayerInfo)

public:
    /// Costs nothing if it shows all that already.
    void Populate(const PlayerInfo& info);

    void SetAction(Callback<void()> action);
    void EnableButton(bool enable);
    bool IsEnabled() const;

    std::string GetPlayerName() const;
    /// Where rewards fly to.
    UIElement* GetAttractor() const;
    /// How much of the level is done, from 0 to 1.
    float GetProgressFill() const { return internalProgressFill; }
    /// A panel that follows the player stands still for so many seconds of real time.
    void SetUpdateDelay(float seconds) { experience.Wait(seconds); }
    void RemoveUpdateDelay() { experience.Wait(0); }

    bool trackProfile = false; ///< it shows the player himself, and changes with him

    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonAction;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementLevel;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageXPFill;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockLevel;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementLeague;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageLeagueBackground;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageLeague;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementLeagueAsZub; ///< in its place for the game itself
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockCartel;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageSimpleCartelIcon; ///< of his rank
    MARKED(SafeUIAttribute) Ref<XUINotifyIcon> notifyIcon;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementAttractor;

    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void OnCartelChanged() { hasCartelChanged = true; }
    void ShowProfile();
    void ShowCartel(const PlayerInfo& info);
    void ShowLeague(const PlayerInfo& info);
    void ShowLevel(std::int32_t level);
    void ShowProgress(float fill);

    Ref<XUIPanelNameStatus> nameStatusUI;
    std::optional<PlayerInfo> shown;
    std::int32_t shownLevel = -1;
    float internalProgressFill = 0;

    // Of the player himself.
    ExperienceFollower experience;
    std::int32_t cardsVersion = -1;
    bool hasCartelChanged = false;
    std::optional<ServerTime> nextCrownEnd; ///< nothing while he has none
};
