/*
 * Chains each GlobalState as it is made and resets them, newest first.
 */
#include "engine/GlobalState.h"

namespace
{

// constinit, since constructors in other files may run first.
constinit GlobalState* last = nullptr;

}

GlobalState::GlobalState() : next(std::exchange(last, this)) {}

void GlobalState::ResetAll()
{
    for (GlobalState* state = last; state; state = state->next)
        state->Reset();
}
