// XUICartelEdit.h: the page on which the player founds a cartel, or changes his own. The server hears of it when he is done.
#pragma once

#include "frontend/cartels/CartelData.h"
#include "frontend/cartels/CartelEmblem.h"
#include "ui/framework/lookup/Widget.h"

class UITextBlock;
class XUIButtonHelper;
class XUICartelIcon;
class XUIEmblemPicker;
class XUIPurchaseButton;
class XUITextEntry;

class XUICartelEdit final : public Widget
{
    REFLECTED_OBJECT(XUICartelEdit)

public:
    /// The cost is such as "commodityCash:1000".
    void PopulateForNewCartel(const std::string& costToCreate);
    /// Its name stays.
    void PopulateForEditing(const CartelData& cartel);
    void Show();
    void Hide();

    /// As the player has made it so far.
    const MetaCartel& GetCartel() const { return working; }

    Ref<XUICartelIcon> cartelIcon;
    Ref<XUIEmblemPicker> pickerBaseColour;
    Ref<XUIEmblemPicker> pickerPatternColour;
    Ref<XUIEmblemPicker> pickerSignColour;
    Ref<XUIEmblemPicker> pickerFrameColour;
    Ref<XUIEmblemPicker> pickerPattern;
    Ref<XUIEmblemPicker> pickerSign;

    Ref<XUITextEntry> buttonName;
    Ref<UITextBlock> uiTextBlockFixedName; ///< in its place, when it stays
    Ref<XUITextEntry> buttonMotto;
    Ref<UITextBlock> uiTextBlockType;
    Ref<XUIButtonHelper> buttonTypePrevious;
    Ref<XUIButtonHelper> buttonTypeNext;
    Ref<UITextBlock> uiTextBlockMinTrophy;
    Ref<XUIButtonHelper> buttonMinTrophyPrevious;
    Ref<XUIButtonHelper> buttonMinTrophyNext;
    Ref<UITextBlock> uiTextBlockLanguage;
    Ref<XUIButtonHelper> buttonLanguagePrevious;
    Ref<XUIButtonHelper> buttonLanguageNext;
    Ref<UITextBlock> uiTextBlockActionTag; ///< what the button is for
    Ref<XUIPurchaseButton> buttonAction;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    /// A line that the player leaves without accepting it has its former text again.
    struct Entry {
        Ref<XUITextEntry> line;
        std::string kept;
        bool wasTyping = false;
    };

    void Populate();
    void ShowTexts();
    void ShowChoices();
    void FillPickers();
    void FollowTyping(Entry& entry, const char* placeholder, std::int32_t maxLength);
    void ShowEntry(Entry& entry, const std::string& text, const char* placeholder, std::int32_t maxLength);

    void StepType(int direction);
    void StepMinTrophies(int direction);
    void StepLanguage(int direction);

    void OnClickAction();
    Task<> Apply();
    /// Whether they can be read by everybody. Otherwise the player sees what is left of them.
    Task<bool> CheckTexts();

    MetaCartel working;
    bool isNew = false;
    CartelEmblem emblem;
    Entry name, motto;
    TaskHandle applying;
};
