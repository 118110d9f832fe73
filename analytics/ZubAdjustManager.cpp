#include "analytics/ZubAdjustManager.h"

void ZubAdjustManager::LogEvent(EventInds /*event*/) {}
