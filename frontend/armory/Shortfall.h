// Shortfall.h: for analytics, what players lack the money for.
#pragma once

#include <string>
#include <string_view>

/// He wanted to buy or upgrade that and couldn't. Nothing unless he lacks cash for the price.
void ReportShortfall(const std::string& id, std::string_view price);
