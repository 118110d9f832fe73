// MyPath.h: folders and addresses, in the form in which the patcher writes them.
#pragma once

#include <string>
#include <string_view>

class MyPath
{
public:
    /// With "/" for each backslash, but for those around the name of a server: "\\server\share\a" becomes "\\server\share/a".
    static std::string MakePath(std::string path);
    /// As MakePath, and with a "/" at its end. An empty one stays empty.
    static std::string MakePathEnsureEndSeparator(std::string path);
    /// The path as it is seen from the root, unless it begins with a "/" itself.
    static std::string MakeAbsPath(std::string rootPath, std::string_view path);

    /// Whether it is a file or folder right below another: no path, nor "..".
    static bool IsPlainName(std::string_view name);

    static bool UsesHttpProtocol(std::string_view url);
    /// The path of a "file:" address. Others come back as they are.
    static std::string StripFileProtocol(std::string_view url);

    /// With all that is in it. What can't be deleted is logged and stays. Neither the root nor the current folder is ever deleted.
    static void DeleteDir(const std::string& dirName);
};
