// LinkTarget.h: where the links in texts of the server lead. Each feature registers its word, a static variable beside its code:
//
//     const LinkTarget leaderboard("LEADERBOARD", [](const Link& link) -> std::optional<LinkWay> {
//         if (link.GetPage() != "CLAN" || !LinkTarget::CanGoTo(MenuModes::leaderboard))
//             return std::nullopt;
//         return LinkWay{.onLeave = Bind([] { LinkTarget::GoTo({MenuModes::leaderboard}); })};
//     });
//
// Then "GOTO:LEADERBOARD:CLAN" leads there.
#pragma once

#include <any>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/MenuModes.h"
#include "engine/Callback.h"

class UIControl;

/// What it means for the screen or dialog with the link.
enum class LinkResponse { OK = 0, PVPLocked = 1, ArenaLocked = 2 };

/// "GOTO:SHOP:CHESTS:gachaRifle"
struct Link {
    std::vector<std::string> words; ///< those behind the target's
    Ref<UIControl> uiControl;       ///< which the player has touched. May be null

    /// "CHESTS". Empty if there is none.
    std::string_view GetPage() const { return words.empty() ? std::string_view() : words[0]; }
    /// "gachaRifle". Empty if there is none.
    std::string_view GetItem() const { return words.size() < 2 ? std::string_view() : words[1]; }
};

/// What happens in turn.
struct LinkWay {
    /// Nothing if whoever has the link should stay open.
    std::optional<LinkResponse> response = LinkResponse::OK;
    Callback<void()> atOnce = {};
    Callback<void()> onLeave = {}; ///< once that one has closed
};

class LinkTarget
{
public:
    /// Nothing for a link that leads nowhere now. Several targets may have the same word: the first that knows a way counts.
    using FindWay = std::optional<LinkWay> (*)(const Link& link);
    /// Whose links may lead there. Other players write some, too, such as those in chats: these must not begin a login.
    enum class Authors { Server, Everybody };

    LinkTarget(std::string_view word, FindWay findWay, Authors authors = Authors::Everybody);
    ~LinkTarget();
    LinkTarget(const LinkTarget&) = delete;

    static std::optional<LinkWay> Find(std::string_view word, const Link& link, Authors author);

    /// Whether any target has that word.
    static bool Exists(std::string_view word);

    /// Whether there is that screen, and the player may leave the present one for it.
    static bool CanGoTo(MenuModes mode);
    /// Brings the player to the last of these screens, from where the way back leads over the others. Nothing happens if he can't go there
    /// now. The request is for that last one: see MenuController::RequestOf.
    static void GoTo(const std::vector<MenuModes>& way, std::any request = {});

private:
    static std::vector<const LinkTarget*>& GetList();

    const std::string_view word;
    const FindWay findWay;
    const Authors authors;
};
