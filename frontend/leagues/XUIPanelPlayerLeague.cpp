/*
 * Shows a count of trophies with the league it belongs to, either at once or counted up or down
 * after a match. ShowTrophies sets the resting state; ShowChange starts from the old count, runs
 * Count frame by frame, and at the end presents a change of league. Both share the handle
 * counting: whoever replaces or clears it ends the earlier count, and the ShowChange that waited
 * for it then stops without a dialog.
 */
#include "frontend/leagues/XUIPanelPlayerLeague.h"

#include <cmath>

#include "cards/LeagueManager.h"
#include "engine/Time.h"
#include "frontend/leagues/ModalDialog_League.h"
#include "frontend/leagues/ModalDialog_Promotion.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIGradient.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

// Works in double, since a float can't hold large counts exactly. The cast cuts towards zero: from
// 100 to 90 at a part of 0.25 gives 100 - 2 = 98.
std::int64_t Between(std::int64_t from, std::int64_t to, float part)
{
    return from + static_cast<std::int64_t>(static_cast<double>(to - from) * static_cast<double>(part));
}

/// Up to the size and back, once in twice that time.
float PingPong(float time, float size)
{
    // With a size of 0.2, a time of 0.3 gives 0.4 - 0.3 = 0.1, on the way back.
    const float phase = std::fmod(time, 2 * size);
    return phase > size ? 2 * size - phase : phase;
}

} // namespace

void XUIPanelPlayerLeague::WhenBound()
{
    buttonAction->WhenClicked(Bind(this, [](XUIPanelPlayerLeague& self) {
        ModalDialog_League::Open(Bind(&self, [](XUIPanelPlayerLeague& strip) { // Which may have paid.
            strip.ShowTrophies(LeagueManager::GetPlayerLeagueTrophyCount());
        }));
    }));
    if (trophyEffect)
        trophyEffect->SetActive(false);
}

void XUIPanelPlayerLeague::ShowTrophies(std::int64_t trophies)
{
    // Must come first, or a count still running would overwrite all this in the next frame.
    EndCounting();
    const LeagueItem* league = LeagueManager::GetFromTrophyCount(trophies);
    if (!league) {
        Hide();
        return;
    }
    ShowLeague(*league);
    ShowCount(trophies);
    ShowNext(*league, trophies);
    // Comes after ShowNext, as it replaces the line written there.
    if (LeagueManager::GetHasLeagueRewardsToCollect())
        uiTextBlockNext->SetText(TextManager::Msg("TX_LEAGUE_RewardWaits"));
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUIPanelPlayerLeague::Hide()
{
    EndCounting();
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed);
}

void XUIPanelPlayerLeague::ShowLeague(const LeagueItem& league)
{
    const std::string shield = league.GetIconAtlasSprite();
    SafeUI::SetSprite(uiImageLeague, shield);
    // A hidden league still has its shield and background shown here, but goes by the text for no
    // league.
    uiTextBlockName->SetText(league.GetIsVisible() ? league.GetName() : TextManager::Msg("TX_PVP_Leauge_InfoStrip_NameNone"));
    if (coloursName)
        uiTextBlockName->SetFontColour(league.GetIsVisible() ? league.GetColourText() : Color::white);
    // Both ends have the same colour, so it is a plain fill.
    if (uiGradientBackground)
        uiGradientBackground->SetGradient1({.colorKeys = {{league.GetColourBG(), 0}, {league.GetColourBG(), 1}}});
}

void XUIPanelPlayerLeague::ShowCount(std::int64_t trophies) const
{
    SafeUI::SetText(uiTextBlockTrophies, TextManager::Msg("TX_PVP_League_InfoStrip_Trophies", {{"<VALUE>", FormatNumber(trophies)}}));
}

void XUIPanelPlayerLeague::ShowNext(const LeagueItem& league, std::int64_t trophies) const
{
    // A league whose min isn't below its max is taken for the last one, whether or not it's
    // visible.
    const char* key = league.min >= league.max ? "TX_PVP_League_InfoStrip_NextLast"
                      : league.GetIsVisible()  ? "TX_PVP_League_InfoStrip_Next"
                                               : "TX_PVP_League_InfoStrip_NextFirst";
    // The max still belongs to the league: with a max of 999 and 950 trophies, 50 are missing.
    uiTextBlockNext->SetText(TextManager::Msg(key, {{"<VALUE>", FormatNumber(league.max + 1 - trophies)}}));
}

// ---- After a match

Task<> XUIPanelPlayerLeague::ShowChange(std::int64_t trophiesBefore)
{
    const std::int64_t trophies = LeagueManager::GetPlayerLeagueTrophyCount();
    const LeagueItem* before = LeagueManager::GetFromTrophyCount(trophiesBefore);
    const LeagueItem* after = LeagueManager::GetFromTrophyCount(trophies);
    // Puts the strip back to the old state, and ends an earlier count.
    ShowTrophies(trophiesBefore);
    if (!before || !after) {
        Hide();
        co_return;
    }
    // Copied now, so that nothing after the wait depends on the league items.
    const std::pair<std::int32_t, std::int32_t> leagues(before->index, after->index);
    // If the league changes, the ladder can't be opened until EndCounting enables the button
    // again.
    buttonAction->EnableButton(before == after);
    if (trophyEffect)
        trophyEffect->SetActive(trophies > trophiesBefore);
    const TaskHandle running = StartRoutine(Count(trophiesBefore, trophies));
    counting = running;
    // The strip may be destroyed during the wait; this reference tells so, and must be tested
    // before any member is used.
    const Ref<XUIPanelPlayerLeague> self = this;
    co_await running;
    if (!self || counting != running) // Its screen is gone, it was hidden, or it shows something else.
        co_return;
    EndCounting();
    if (leagues.first != leagues.second)
        co_await ModalDialog_Promotion::Present(leagues.first, leagues.second);
}

/// First the number rises, then the strip goes through the leagues between.
Task<> XUIPanelPlayerLeague::Count(std::int64_t from, std::int64_t to)
{
    // A change of 12 takes 1.2 seconds for each half; 3 would take 0.3 but get 0.5, and 50 are
    // held to 2.
    const float duration = std::clamp(static_cast<float>(std::abs(to - from)) * 0.1f, 0.5f, 2.f); // of each half, in seconds
    for (float time = 0; time < 2 * duration; time += Time::delta) {
        ShowCounting(from, to, time / duration);
        co_await NextFrame{};
    }
    // The last frame seldom falls exactly on the end, so the final state is set here.
    ShowCounting(from, to, 2);
}

void XUIPanelPlayerLeague::ShowCounting(std::int64_t from, std::int64_t to, float part)
{
    // Below 1 the number moves and the league stays; from 1 to 2 the number stands at its end and
    // the league moves.
    if (part < 1) {
        ShowCount(Between(from, to, part));
        // The scale beats between 0.9 and 1.1, five times in this half: 2 * part runs up to 2, and
        // a beat takes 0.4.
        if (uiTextBlockTrophies)
            uiTextBlockTrophies->SetScale(Vector2::one * (0.9f + PingPong(2 * part, 0.2f)));
        return;
    }
    // From 980 to 1020 at a part of 1.75 this is 1010; if the first league ends at 999, the strip
    // already shows the next one.
    const std::int64_t trophies = Between(from, to, part - 1);
    ShowCount(to);
    if (uiTextBlockTrophies)
        uiTextBlockTrophies->SetScale(Vector2::one);
    const LeagueItem* first = LeagueManager::GetFromTrophyCount(from);
    const LeagueItem* league = LeagueManager::GetFromTrophyCount(trophies);
    if (!first || !league)
        return;
    ShowLeague(*league);
    if (league == first)
        ShowNext(*league, trophies);
    else
        uiTextBlockNext->SetText(
            TextManager::Msg(league->index > first->index ? "TX_PVP_Leauge_InfoStrip_Promoted" : "TX_PVP_Leauge_InfoStrip_Demoted"));
}

void XUIPanelPlayerLeague::EndCounting()
{
    // The handle is emptied before the stop, so a waiting ShowChange finds it changed however soon
    // it resumes.
    std::exchange(counting, {}).Stop();
    // A count may be stopped in the middle of a beat, which would leave the text too large or too
    // small.
    if (uiTextBlockTrophies)
        uiTextBlockTrophies->SetScale(Vector2::one);
    if (trophyEffect)
        trophyEffect->SetActive(false);
    buttonAction->EnableButton();
}

#include "frontend/leagues/XUIPanelPlayerLeague.described.h"
