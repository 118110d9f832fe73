/*
 * Fills two privacy toggles, each with an explanation on request, and offers the page if the boot
 * settings support GDPR. Personalised offers are written straight to the settings, whereas
 * personalised notifications go to the server first. After that answer the row is filled again
 * from the settings, so it shows what is in force and not merely what was tapped.
 */
#include "frontend/settings/Page_Privacy.h"

#include "engine/World.h"
#include "flow/boot/BootSettings.h"
#include "platform/NotificationConsent.h"
#include "platform/SettingsManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/options/XUIOptionPanelToggle.h"

namespace
{

/// The option names the texts.
void Explain(XUIOptionPanelToggle* row, const std::string& option)
{
    if (row)
        row->SetInfoAction(Bind([option] {
            // The option is captured by value, because the click comes long after Explain has
            // returned. \"PersonalisedOffers\" leads to
            // \"TX_OPTION_PersonalisedOffers_Info_Title\" and its two siblings.
            const std::string key = "TX_OPTION_" + option + "_Info_";
            ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = key + "Title",
                                                                    .prompts = {key + "Prompt"},
                                                                    .positivePrompt = key + "ButtonText",
                                                                    .fader = DialogBasePayload::FaderType::Dark});
        }));
}

} // namespace

bool Page_Privacy::IsOffered() const
{
    // Without boot settings the page isn't offered.
    const BootSettings* settings = BootSettings::NullableInstance();
    return settings && settings->supportGdpr;
}

void Page_Privacy::Populate()
{
    Fill(optionPersonalisedOffers, SettingsManager::Instance()->GetAllowPersonalisedOffers(),
         Bind([](bool isOn) { SettingsManager::Instance()->SetAllowPersonalisedOffers(isOn); }));
    PopulateNotifications();
    Explain(optionPersonalisedOffers, "PersonalisedOffers");
    Explain(optionPersonalisedNotifications, "PersonalisedNotifications");
}

// Apart from Populate, so that SaveNotifications can refresh this one row.
void Page_Privacy::PopulateNotifications()
{
    Fill(optionPersonalisedNotifications, SettingsManager::GetAllowPersonalisedNotifications(),
         Bind<&Page_Privacy::OnChangePersonalisedNotifications>(this));
}

void Page_Privacy::OnChangePersonalisedNotifications(bool isOn)
{
    World::StartTask(SaveNotifications(this, isOn));
}

/// The answer counts, also if he has left by then.
Task<> Page_Privacy::SaveNotifications(Ref<Page_Privacy> page, bool isOn)
{
    {
        const UIHelper::ServerWaitScope wait;
        // The server keeps the refusal, not the consent, hence the negation: switching the row on
        // sends false.
        co_await NotificationConsent::SaveGDPROptedOutFlag(!isOn);
    }
    // The outcome isn't examined: filling the row again puts the toggle back if the setting hasn't
    // changed.
    if (page)
        page->PopulateNotifications();
}

#include "frontend/settings/Page_Privacy.described.h"
