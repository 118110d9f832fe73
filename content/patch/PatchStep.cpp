/*
 * Gives the patch tasks rounds until the time is up or a round passes without a call to
 * LetOthersWork.
 */
#include "content/patch/PatchStep.h"

void PatchStep::Update(std::chrono::milliseconds time)
{
    const auto end = std::chrono::steady_clock::now() + time;
    runner.Update();
    do {
        hasWorked = false;
        runner.EndFrame();
    } while (hasWorked && std::chrono::steady_clock::now() < end);
}

void PatchStep::AllocateBuffers(std::size_t size)
{
    memory = std::make_unique_for_overwrite<char[]>(size);
    // All three overlap completely: what is written through one shows in the others.
    for (VirtualBuffer* buffer : {&bufDnld, &bufUnpack, &bufPatch})
        buffer->SetBuffer({memory.get(), size});
}
