#include "frontend/cards/XUIWeaponWallItem.h"

#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

#include "frontend/cards/XUIWeaponWallItem.described.h"
