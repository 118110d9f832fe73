// XUIPanelPlayerLeague.h: a strip with a league's shield, the player's trophies, and how many he lacks for the next one.
//
//     league->ShowTrophies(LeagueManager::GetPlayerLeagueTrophyCount());
//     ...
//     co_await league->ShowChange(trophiesBefore); // After a match.
//
// A touch opens the ladder. sample/templates/leagues/ has its looks: Strip.json and StripInfo.json.
#pragma once

#include "engine/Task.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIGradient;
class XUIButtonHelper;
struct LeagueItem;

class XUIPanelPlayerLeague final : public Widget
{
    REFLECTED_OBJECT(XUIPanelPlayerLeague)

public:
    /// It's hidden if no league takes players with so many.
    void ShowTrophies(std::int64_t trophies);
    /// Counts from these to those that he has now, and tells him of a promotion. The period is that of LeagueManager at the time: a new
    /// month brings many down, which isn't told. Ends when he has seen all, or when the strip is hidden.
    Task<> ShowChange(std::int64_t trophiesBefore);
    void Hide();

    Ref<UIImage> uiImageLeague;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockNext;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockTrophies;
    Ref<XUIButtonHelper> buttonAction;
    MARKED(SafeUIAttribute) Ref<UIGradient> uiGradientBackground;
    MARKED(SafeUIAttribute) Ref<SceneObject> trophyEffect; ///< becomes active while he gains some

    bool coloursName = false; ///< as the league wants it

protected:
    void WhenBound() override;

private:
    void ShowLeague(const LeagueItem& league);
    void ShowNext(const LeagueItem& league, std::int64_t trophies) const;
    void ShowCount(std::int64_t trophies) const;
    Task<> Count(std::int64_t from, std::int64_t to);
    void ShowCounting(std::int64_t from, std::int64_t to, float part);
    void EndCounting();

    TaskHandle counting;
};
