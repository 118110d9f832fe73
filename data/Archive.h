// Archive.h: many files as one, one after the other, as they are.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

struct ArchiveMember {
    std::string_view path;
    std::string_view content;
};

/// The members lie in the archive itself. Throws std::runtime_error if it is damaged.
std::vector<ArchiveMember> ReadArchive(std::string_view archive);

/// Contents by path.
std::string WriteArchive(const std::map<std::string, std::string>& files);
