#include "frontend/cards/XUIVIPIcon.h"

#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

#include "frontend/cards/XUIVIPIcon.described.h"
