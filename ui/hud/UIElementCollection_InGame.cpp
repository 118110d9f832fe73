#include "ui/hud/UIElementCollection_InGame.h"

#include "timeline/TimelineController.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/hud/XUIInGamePause.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "ui/hud/XUIInGameThermalButton.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/player/controls/HUD_ZoomSlider.h"

#include "ui/hud/UIElementCollection_InGame.described.h"
