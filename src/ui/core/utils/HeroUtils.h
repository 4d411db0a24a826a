#pragma once

#include <map>
#include <string>

#include "heroes/roster/ICharacter.h"
#include "ui/core/strings/HeroStrings.h"

/// Helpers for screens that show heroes.
namespace ui::HeroUtils {

/// The names of the hero classes, by their keys.
inline const std::map<std::string, Text> RoleStringLookup = {
    {"might", HeroStrings::MightText},
    {"agility", HeroStrings::AgileText},
    {"resilience", HeroStrings::ResilienceText},
    {"tactics", HeroStrings::TacticsText}};

/// Creates a hero that belongs to no player, with the template's default appearance. Returns null
/// if the template is unknown.
heroes::ICharacterPtr GetCharacterFromTemplateID(const std::string& characterTemplateId);

}  // namespace ui::HeroUtils
