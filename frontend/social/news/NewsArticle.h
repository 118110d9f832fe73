// NewsArticle.h: what an article of the news says, and how its text lies on its picture.
#pragma once

#include <string>
#include <vector>

#include "player/PostRequests.h"
#include "ui/framework/panels/UIGridDefinitions.h"

struct NewsArticle {
    explicit NewsArticle(const MetaMessage& message);

    std::string title;
    std::string body;
    std::string buttonText; ///< empty if it leads nowhere
    std::string link;
    std::string picture;     ///< its path on the content server
    std::int32_t margin = 0; ///< before the text, in per cent of the picture's width
    std::int32_t width = 65; ///< of the text, in per cent of the rest

    std::vector<UIGridColumn> GetColumns() const;
};

/// The news, those that he hasn't read first; and if there are none, what the server has for that, or at least a message that says so.
std::vector<MetaMessage> ListNews();
