// AdConsentPopup.h: asks the player whether adverts may be made for him.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"
#include "ui/framework/lookup/Widget.h"

class UITextBlock;
class XUIButtonHelper;

/// Stands in the scene Boot until he has answered. Its texts come with the game, and newer ones from a service, if the setting
/// "consentTextsAddress" names one: it's asked once a day at most.
class AdConsentPopup final : public Widget
{
    REFLECTED_OBJECT(AdConsentPopup)

public:
    /// Asks who hasn't answered yet. In countries that don't protect such data he is taken to agree; where the device tells no country he
    /// is asked. The callback always comes: once he has answered, or at once.
    static void Show(const Callback<void()>& onPopupClosed = {});
    static bool IsAnswered();
    static bool HasGrantedConsent(); ///< false before that

    struct Localization {
        REFLECTED(Localization)

        std::string language; ///< its English name in capitals, or "DEFAULT"
        std::string header;
        std::string body;
        std::string learnMoreText;
        std::string learnMoreLink;
        std::string confirmText;
        std::string optInText;
        std::string optOutText;
        std::string optOutDetails;
    };
    struct ConsentText {
        REFLECTED(ConsentText)

        std::string lastUpdated; ///< a whole number, by which the service knows them
        std::vector<Localization> texts;

        /// Throws if the text can't be read or has none.
        static ConsentText Read(std::string_view json);
        /// That for the language, or else the last one for all others. There must be one.
        const Localization& Choose(std::string_view language) const;
    };

    std::string baseTranslations; ///< the path of the texts that come with the game
    Ref<SceneObject> window;      ///< what shows and hides
    Ref<XUIButtonHelper> buttonOptIn;
    Ref<XUIButtonHelper> buttonOptOut;
    Ref<XUIButtonHelper> buttonLearnMore;
    Ref<UITextBlock> uiTextBlockHeader;
    Ref<UITextBlock> uiTextBlockBody;
    Ref<UITextBlock> uiTextBlockConfirm;
    Ref<UITextBlock> uiTextBlockOptOutDetails;

    void WhenStarted() override;

protected:
    void WhenBound() override;

private:
    void PopulateDialog();
    Task<> FetchUpdates();
    void Answer(bool isGranted);

    std::string lastLocalUpdate; ///< of the texts in use
    std::string learnMoreLink;
    Event<void()> closed;

    static inline Global<Ref<AdConsentPopup>> instance;
};
