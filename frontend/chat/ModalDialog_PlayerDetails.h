// ModalDialog_PlayerDetails.h: tells our own people more of a player than others see.
#pragma once

#include "player/MetaProfiles.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIStackPanel;
class XUIOptionPanelToggle;

class ModalDialog_PlayerDetails final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_PlayerDetails)

public:
    /// The player waits until it's there.
    static Task<> Present(MetaID player);

    struct Payload {
        MetaID player;
        MetaProfilePeek profile;
    };

    Ref<UIStackPanel> uiStackPanelList;

    // Must be filled before Populate runs, which builds all rows from it.
    TRANSIENT Payload payload;

protected:
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    using Request = std::shared_ptr<class RequestHandle> (*)(const MetaID& player, std::int32_t state);

    void AddText(const char* name, const std::string& value) const;
    // Request is a plain function pointer, so a lambda given here must capture nothing; the
    // player's ID and the state come as arguments.
    void AddToggle(const char* name, bool state, Request request);
    // Static, so that a reply arriving after the dialog has gone touches no member.
    static Task<> Switch(Ref<XUIOptionPanelToggle> row, MetaID player, Request request);
};
