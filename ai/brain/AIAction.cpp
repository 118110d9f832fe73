#include "ai/brain/AIAction.h"

#include "ai/brain/AIBrain.h"
#include "engine/Callback.h"

namespace
{

/// A function, because registrations of other files use it while the program starts.
std::map<std::string_view, const reflect::Type*>& GetTypes()
{
    static std::map<std::string_view, const reflect::Type*> types;
    return types;
}

} // namespace

AIActionType::AIActionType(std::string_view token, const reflect::Type& type)
{
    if (!GetTypes().emplace(token, &type).second)
        throw std::logic_error(fmt::format("Two actions have the token {}.", token));
}

std::shared_ptr<AIAction> AIAction::Create(std::string_view token)
{
    const auto found = GetTypes().find(token);
    return found == GetTypes().end() ? nullptr : std::static_pointer_cast<AIAction>(found->second->Create());
}

std::string_view AIAction::ActionTokenName()
{
    const auto found = std::ranges::find(GetTypes(), &GetType(), [](const auto& entry) { return entry.second; });
    return found == GetTypes().end() ? "unset" : found->first;
}

std::string AIAction::ActionStatus()
{
    return {};
}

// NOLINTBEGIN(performance-unnecessary-value-param): these will keep what they are given.
void AIAction::ProcessActionString(std::string_view /*action*/, std::string /*returnMessage*/) {}

void AIAction::AddAccessorAction(std::string /*name*/, Callback<std::string(std::string_view argument)> /*action*/) {}

void AIAction::RegisterNodeScriptCallback(Callback<void(std::string_view message)> /*callback*/, std::string /*message*/) {}
// NOLINTEND(performance-unnecessary-value-param)

std::string AIAction::RunAction(std::string_view /*name*/, std::string_view /*argument*/)
{
    return {};
}

void AIAction::SendNodeScriptCompleteMessage() {}

#include "ai/brain/AIAction.described.h"
