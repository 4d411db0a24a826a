#pragma once

#include <map>
#include <string>

#include "heroes/roster/ICharacter.h"
#include "ui/core/strings/HeroStrings.h"

/// What several screens show of heroes.
namespace ui::HeroUtils {

/// The names of the classes by their keys.
inline const std::map<std::string, Text> RoleStringLookup = {
    {"might", HeroStrings::MightText},
    {"agility", HeroStrings::AgileText},
    {"resilience", HeroStrings::ResilienceText},
    {"tactics", HeroStrings::TacticsText}};

/// A hero whom nobody owns, as it looks by itself; null for an unknown template.
heroes::ICharacterPtr GetCharacterFromTemplateID(const std::string& characterTemplateId);

}  // namespace ui::HeroUtils
