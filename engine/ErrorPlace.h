// ErrorPlace.h: where exceptions were thrown. Where the program crashes, it writes itself to the standard error stream before it ends.
#pragma once

#include <exception>
#include <string>

/// The functions outside engine/ that were running when it was thrown, innermost first, at most three, each on a line of its own:
///
///     at Probe::EachFrame() (exhibits/Probe.cpp:25)
///
/// Empty if many others have been thrown since. The first call in a program reads its debug information, which takes a moment.
std::string DescribePlace(const std::exception& exception);
