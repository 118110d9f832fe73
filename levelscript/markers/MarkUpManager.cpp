#include "levelscript/markers/MarkUpManager.h"

void MarkUpManager::RegisterMarkup(MarkUp& /*marker*/) {}

void MarkUpManager::Reset() {}

MarkUp* MarkUpManager::FindMarkupByName(std::string_view /*name*/)
{
    return nullptr;
}

std::vector<MarkUp*> MarkUpManager::GetValidMarkupLists_Reachable(int /*type*/, Vector3 /*from*/)
{
    return {};
}

bool MarkUpManager::MarkupIsValid(const MarkUp& /*marker*/, int /*type*/)
{
    return false;
}

void MarkUpManager::ReEvaluateMarkUps(std::string_view /*reason*/) {}

void MarkUpManager::ForceCoverReEvaluation() {}

bool MarkUpManager::HasForcedCoverReEvaluation()
{
    return false;
}

#include "levelscript/markers/MarkUpManager.described.h"
