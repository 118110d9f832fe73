// SocialTab.h: a tab of the social fold-out. Each feature registers its own, a static variable beside its code:
//
//     const SocialTab friends(SocialPage::Friends, {.title = "TX_FRIENDS_Friends_TabTitle", .sprite = "Friends", .count = CountNews});
//
// What it shows is a page, an XUIPanelPageBase: that of the template sample/templates/social/Friends.json.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/Reflect.h"
#include "ui/framework/element/UINotifyCounts.h"

/// In the order of the tabs.
KNOWN_AS("SocialFoldout+Page")
enum class SocialPage : std::int32_t {
    Cartel = 0,
    DailyRewards = 1,
    Friends = 2,
    Global = 3,
    Inbox = 4,
    News = 5,
    Private = 6,
    None = 7 ///< only the tabs, or not open
};

class SocialTab
{
public:
    struct Setup {
        const char* title; ///< the key of its text, which is the page's title, too
        const char* sprite;
        const char* shortTitle = nullptr;    ///< for the narrow tabs beside a page, if the title is too long
        bool (*isShown)() = nullptr;         ///< always, without this
        bool (*isEnabled)() = nullptr;       ///< whether there is anything behind it now: always, without this
        UINotifyCounts (*count)() = nullptr; ///< what is new there. Once a second, so it must not ask the server
        void (*open)() = nullptr;            ///< in place of a page. The fold-out stays as it is
    };
    /// Of several for the same page, the last that is shown counts.
    SocialTab(SocialPage page, const Setup& setup);
    ~SocialTab();
    SocialTab(const SocialTab&) = delete;

    /// Something new has come, or was seen: all badges are counted again at once.
    static void Recount();
    /// Another number after each Recount.
    static int GetCountVersion();

    /// Null if nobody has one to show.
    static const SocialTab* Find(SocialPage page);
    const Setup& GetSetup() const { return setup; }
    bool IsEnabled() const { return !setup.isEnabled || setup.isEnabled(); }
    UINotifyCounts Count() const { return setup.count ? setup.count() : UINotifyCounts(); }

private:
    const SocialPage page;
    const Setup setup;
};
