// Wherever tests run, the device is in the zone of the server's clock: texts and quiet times depend on it.
#include <cstdlib>
#include <ctime>

namespace
{

[[maybe_unused]] const bool isSet = [] {
    setenv("TZ", "UTC", 1);
    tzset();
    return true;
}();

} // namespace
