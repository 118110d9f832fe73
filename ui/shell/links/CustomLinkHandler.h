// CustomLinkHandler.h: follows a link in a text of the server, or of another player. It is a web address, or leads to a place in the game:
// "GOTO:CAMPAIGN:SELECT". LinkTarget.h has these places.
//
//     links.Init(article.link, button, Bind(this, [](NewsView& self, LinkResponse) { self.Close(); }));
//     ...
//     links.OnLeaveUI(); // It has closed.
#pragma once

#include "ui/shell/links/LinkTarget.h"

class CustomLinkHandler
{
public:
    using Authors = LinkTarget::Authors;

    /// Calls back if it leads somewhere: whoever has the link then closes, unless the response is that the place is locked. The control is
    /// the one that was touched, and may be null.
    void Init(std::string_view actionURL, UIControl* uiControl, Callback<void(LinkResponse)> actionLeaveUI,
              Authors author = Authors::Server);
    /// To be called when that one has closed, or at once if there is nothing to close.
    void OnLeaveUI();
    /// Whether such a link of the server's would do anything now: the player may not have come so far yet.
    static bool LeadsSomewhere(std::string_view actionURL);

private:
    Callback<void()> onLeave;
};
