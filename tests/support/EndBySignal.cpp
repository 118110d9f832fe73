// Whoever ends the tests ends them at once, even if one hangs: SDL would take the signal for the player's closing the window.
#include <cstdlib>

namespace
{

[[maybe_unused]] const int isSignalLeft = setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);

} // namespace
