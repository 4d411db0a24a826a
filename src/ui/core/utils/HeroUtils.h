#pragma once

#include <map>

#include "ui/core/strings/HeroStrings.h"

/// What several screens show of heroes.
namespace ui::HeroUtils {

/// The names of the classes by their keys.
inline const std::map<std::string, Text> RoleStringLookup = {
    {"might", HeroStrings::MightText},
    {"agility", HeroStrings::AgileText},
    {"resilience", HeroStrings::ResilienceText},
    {"tactics", HeroStrings::TacticsText}};

}  // namespace ui::HeroUtils
