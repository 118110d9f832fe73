#include "frontend/chat/MetaTranslationItem.h"

#include "frontend/chat/MetaTranslationItem.described.h"
