// Tests keep their files in memory, also when somebody runs a few by hand: on a busy machine most of their time they would wait for the
// disk, up to minutes.
#include <cstdlib>
#include <filesystem>

namespace
{

[[maybe_unused]] const bool isInMemory = std::filesystem::is_directory("/dev/shm") && setenv("TMPDIR", "/dev/shm", 0) == 0;

} // namespace
