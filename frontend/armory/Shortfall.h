// Shortfall.h: what players lack the money for.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// 0 if he can pay it, and for prices in anything else.
std::int64_t GetMissingCash(std::string_view price);
/// Tells analytics that he wanted to buy or upgrade that and couldn't. Nothing unless he lacks cash for the price.
void ReportShortfall(const std::string& id, std::string_view price);
