// MenuRules.h: what holds in all menus.
#pragma once

/// Whether the device's back key counts now.
bool TestForAndroidBackButton();
/// Whether adverts may come up between screens. Who pays for a subscription sees none.
bool GetAreInterstitialsEnabled();
