/*
 * Gives the boot steps default tasks that finish at once, so that a service overrides only those
 * it needs.
 */
#include "core/IGameFlow.h"

Task<> IGameFlow::OnBootStart(int /*bootCount*/)
{
    co_return;
}

Task<> IGameFlow::OnBootRetry(int /*attempt*/)
{
    co_return;
}

Task<> IGameFlow::OnEarlyTweakLoaded()
{
    co_return;
}

Task<> IGameFlow::OnHotTweakReload()
{
    co_return;
}

Task<> IGameFlow::OnProfileReady(int /*bootCount*/)
{
    co_return;
}
