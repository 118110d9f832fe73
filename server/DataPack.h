// DataPack.h: many data files that travel as one.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct DataPackMember {
    std::string path; ///< below the folder that the pack is for
    std::string content;
};

/// The pack is the size of an archive, in four bytes, and the archive as a Zstandard frame. Throws std::runtime_error if it is damaged.
std::vector<DataPackMember> ReadDataPack(std::string_view pack);
