#include "ui/hud/EnemyHUD.h"

#include "engine/Math.h"

Color EnemyHUD::TagColorFromTagType(TagType /*type*/)
{
    return {};
}

void EnemyHUD::SetTagged(bool /*tagged*/, TagType /*type*/) {}

void EnemyHUD::ShowIDText(std::string_view /*text*/) {}

void EnemyHUD::ForceHealthShow() {}

#include "ui/hud/EnemyHUD.described.h"
