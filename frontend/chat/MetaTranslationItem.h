// MetaTranslationItem.h: a text that the server has translated.
#pragma once

#include "server/MetaUTF8String.h"
#include "server/ServerTime.h"

struct MetaTranslationItem {
    REFLECTED(MetaTranslationItem)

    KEY("Hash") std::int32_t hash = 0; ///< of the source, as it was sent
    KEY("TransLang") MetaUTF8String transLang;
    KEY("Text") MetaUTF8String text;
    KEY("TimeStamp") ServerTime timeStamp;
};
