// NavmeshMarkup.h: names a kind of ground.
#pragma once

#include <string>

struct NavmeshMarkup {
    std::string token;
    int areaType = 0;
};
