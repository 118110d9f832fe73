// StandardIntrinsics.h: the intrinsic functions that belong to the language. Their order gives them their numbers: append new ones.
#pragma once

#include <vector>

#include "scripting/miniscript/Intrinsic.h"

std::vector<Intrinsic> IntrinsicsOfNumbers();
/// Of strings, lists and maps.
std::vector<Intrinsic> IntrinsicsOfSequences();
/// Of the running program and its surroundings.
std::vector<Intrinsic> IntrinsicsOfPrograms();
