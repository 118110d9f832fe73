/*
 * Offers the ways in which the player can change another member's rank or expel him, and carries
 * out the chosen one. ListRankOptions filters a constant table by the member's rank and the
 * player's permits. Each entry it returns remembers its place in that table and a copy of the
 * member, and starts ChangeRank with them. That task asks first where the table says so, sends the
 * request and then fetches the player's cartel again.
 */
#include "frontend/cartels/view/MemberMenu.h"

#include "analytics/AnalyticsDataManager.h"
#include "engine/World.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelMembership.h"
#include "frontend/cartels/CartelRowLook.h"
#include "server/RequestHandle.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"

using enum MetaCartelRank;
using enum MetaCartelPermitIndex;

namespace
{

// One way to change a rank. The permits are indexed by the member's present rank, counted from
// CoLeader, so their order must follow that of the enum.
struct RankOption {
    const char* name; ///< of its text; with a question also of that
    MetaCartelRank rank;
    bool isAsked;
    /// What it needs for each who is a co-leader, an elder or a member. Nothing where there is no such way.
    std::array<std::optional<MetaCartelPermitIndex>, 3> permits;
};

/// In the order of the menu.
constexpr std::array options{
    RankOption{"DemoteToMember", Member, false, {std::nullopt, DemoteToMember, std::nullopt}},
    RankOption{"PromoteToElder", Elder, false, {std::nullopt, std::nullopt, PromoteToElder}},
    RankOption{"PromoteToLeader", Leader, true, {PromoteToLeader, PromoteToLeader, PromoteToLeader}},
    RankOption{"PromoteToCoLeader", CoLeader, true, {std::nullopt, PromoteToCoLeader, std::nullopt}},
    RankOption{"DemoteToElder", Elder, false, {DemoteToElder, std::nullopt, std::nullopt}},
    RankOption{"Kick", Banished, true, {KickCoLeader, KickElder, KickMember}},
};

/// By value, as the row shows somebody else by the time he has answered.
Task<> ChangeRank(std::size_t index, MetaCartelMember member)
{
    const RankOption& option = options.at(index);
    // "Kick" gives TX_CARTEL_Kick, from which the dialog's keys follow, such as
    // TX_CARTEL_Kick_Title. An option that is asked about needs all four texts.
    const std::string key = fmt::format("TX_CARTEL_{}", option.name);
    // Options without a question skip the dialog altogether. A refusal ends the task before
    // anything is sent.
    if (option.isAsked &&
        !co_await ModalDialog_GenericConfirmation::Ask(
            {.title = key + "_Title",
             .prompts = {key + "_Message"},
             .playerTexts = {{"<NAME>", member.name.text}},
             .positivePrompt = key + "_ButtonText",
             .negativePrompt = key + "_ButtonText2",
             .allowRichTextPrompt = false,
             .onUpdate = option.rank == Banished ? Callback<void(ModalDialog_GenericConfirmation&)>(Bind(&WarnByColour)) : nullptr,
             .fader = DialogBasePayload::FaderType::Dark}))
        co_return;
    // Begins only after the question, so it doesn't cover the time in which the player makes up
    // his mind.
    const UIHelper::ServerWaitScope wait(-1);
    // Read before the request, so that the log names the cartel in which the change was asked for.
    const std::string cartel = CartelHelpers::GetPlayerCartelID().Text();
    const Reply reply =
        co_await Replied(SendRequest("ChangeCartelMemberRank", {.i = CardMessage::Numbers{static_cast<std::int32_t>(option.rank)},
                                                                .u = CardMessage::Ids{member.internalID}}));
    // Either test ends the task without a log entry or a new fetch. The helper sees each reply
    // first, whatever its outcome.
    if (CartelHelpers::JoinClanGracefulFailed(reply) || reply.outcome != Outcome::Done)
        co_return;
    if (auto* hub = AnalyticsDataManager::NullableInstance(); hub && option.rank == Banished)
        hub->LogClanChange({.oldClanId = cartel,
                            .action = "kick",
                            .actingUserId = member.internalID.Text(),
                            .membershipDuration = GetMembershipSeconds(member)});
    // Who looks at it sees the new one.
    co_await CartelDataManager::Instance()->FetchPlayerCartel(true);
    co_await CartelDataManager::Instance()->FetchPlayerCartelMember(true);
}

} // namespace

std::vector<ModalDialog_PopupMenu::Option> ListRankOptions(const CartelData& cartel, const MetaCartelMember& member)
{
    std::vector<ModalDialog_PopupMenu::Option> list;
    const MetaCartelMember* player = cartel.GetPlayer();
    // An Elder is one behind CoLeader and gives 1. A rank in front of CoLeader wraps round to a
    // huge number, so the one comparison with the size below turns down both ends.
    const std::size_t rank = static_cast<std::size_t>(member.rank) - static_cast<std::size_t>(CoLeader);
    if (!player || player->profileID == member.profileID || rank >= options[0].permits.size())
        return list;
    // For an Elder up to four remain: DemoteToMember, PromoteToLeader, PromoteToCoLeader and Kick,
    // the last by KickElder. The action captures index and member by value, since it runs long
    // after this function has returned.
    for (std::size_t i = 0; i < options.size(); ++i)
        if (const auto permit = options[i].permits[rank]; permit && CartelHelpers::CheckCartelMemberPermit(player, *permit))
            list.push_back({.text = TextManager::Msg(fmt::format("TX_CARTEL_PopUpMenu_{}", options[i].name)),
                            .action = Bind([i, member] { World::StartTask(ChangeRank(i, member)); })});
    return list;
}
