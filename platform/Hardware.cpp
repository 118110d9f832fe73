#include "platform/Hardware.h"

int Hardware::DeviceCapsPerfLevel(iDevice device)
{
    /// In the order of the devices.
    constexpr std::string_view levels = "0025589999999999999999014699989999999377900399";
    return levels[std::size_t(device) - 1] - '0';
}
