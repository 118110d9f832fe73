/*
 * Takes the limits for typing a name from the tuning constants, and brings a first name to the
 * server. GiveFirstName checks the name before it sends anything, waits for the reply, and reports
 * success only for the outcome Done.
 */
#include "ui/shell/dialogs/PlayerNaming.h"

#include "engine/NumberText.h"
#include "player/AccountRequests.h"
#include "player/PlayerNames.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

namespace
{

/// Of ranges such as "0600,06FF". Those that are damaged are left out.
OSKBlackList ReadBlackList(const std::vector<std::string>& ranges)
{
    // "0600,06FF" adds the range from 0x600 to 0x6FF. A text without a comma, or with an end that
    // isn't hexadecimal, adds nothing.
    OSKBlackList blackList;
    for (const std::string& range : ranges) {
        const auto ends = SplitTextsAroundToken(range, ",");
        const auto first = ends ? FromHexText(ends->first) : std::nullopt;
        const auto last = ends ? FromHexText(ends->second) : std::nullopt;
        if (first && last)
            blackList.AddRange(*first, *last);
    }
    return blackList;
}

} // namespace

XUITextEntry::Options GetPlayerNameOptions()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    return {.maxLength = consts.playerMaxNameLength,
            .maxWordLength = consts.languageTextEntryMaxWordLength,
            .blackList = ReadBlackList(consts.nameBlackListCodes)};
}

bool IsFirstNameValid(const std::string& name)
{
    return name != TextManager::TokenisedMsg("TX_TUTORIAL_EnterName") && ValidatePlayerName(name);
}

Task<bool> GiveFirstName(std::string name)
{
    using Confirmation = ModalDialog_GenericConfirmation;
    if (!IsFirstNameValid(name)) {
        co_await Confirmation::Tell("TX_STORY_InvalidNameTitle", "TX_STORY_InvalidNameDesc");
        co_return false;
    }
    constexpr float usualDelay = -1;
    // In an optional, so that the waiting can end before the message below opens. Otherwise it
    // would last until the player has closed that message.
    std::optional<UIHelper::ServerWaitScope> wait(usualDelay);
    const Outcome outcome = (co_await Replied(RequestProfileRename(name))).outcome;
    wait.reset();
    // Done needs no message. Both Failed and the outcomes reported here make the result false.
    if (outcome != Outcome::Done && outcome != Outcome::Failed) // Of a failure he has been told.
        co_await Confirmation::Tell("TX_DIALOG_RenamePlayer_Fail_Title", "TX_DIALOG_RenamePlayer_Fail_Message");
    co_return outcome == Outcome::Done;
}
