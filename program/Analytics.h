// Analytics.h: tells the analytics what happens in folders that know nothing of them.
#pragma once

void ConnectAnalytics();
