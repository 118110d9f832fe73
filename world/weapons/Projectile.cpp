#include "world/weapons/Projectile.h"

#include "world/weapons/ProjectileCore.h"

#include "world/weapons/Projectile.described.h"
