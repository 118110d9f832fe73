// XUIBragButton.h: a button by which the player tells his cartel of what he has won or got. Then he has to wait until the next time.
//
//     buttonBrag->Show("UILeaderboardLastBrag_PvP", {"TX_CARTELMESSAGE_Brag_TopLeaderboard_PvP"});
//
// sample/templates/widgets/BragButton.json is what it looks like.
#pragma once

#include <vector>

#include "server/ServerTime.h"
#include "ui/framework/lookup/Widget.h"

class UIControl;
class XUIButtonHelper;

/// Stands beside an XUIButtonHelper, whose touches are its own.
class XUIBragButton final : public Widget
{
    REFLECTED_OBJECT(XUIBragButton)

public:
    /// The texts are those of TellCartel. Each subject has a wait of its own; it's the name of the preference that keeps it. Who is in no
    /// cartel sees a button that tells him so.
    void Show(std::string subject, std::vector<std::string> texts);
    /// It takes no space until it's shown again.
    void Hide();

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void Refresh(bool anew);
    void Tell();
    Task<> TellAsync();
    void ExplainWhyNot(UIControl& control) const;

    Ref<XUIButtonHelper> button;
    std::string subject;
    std::vector<std::string> texts;
    ServerTime next;               ///< when he may tell of the subject again
    std::int64_t shownSeconds = 0; ///< until then, as the button says it
    bool isTelling = false;
};
