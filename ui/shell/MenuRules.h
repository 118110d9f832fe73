// MenuRules.h: what holds in all menus.
#pragma once

/// Whether the device's back key counts now.
bool TestForAndroidBackButton();
/// Whether the menus are there, and neither begin nor end.
bool GetCurrentModeIsStable();
/// Whether the current screen lets the player look at something else: see MenuMode::GetIsValidForPurchaseConsuming.
bool GetIsScreenIdle();
/// Whether adverts may come up between screens. Who pays for a subscription sees none.
bool GetAreInterstitialsEnabled();
