#pragma once

#include <string>

#include "engine/math/Math.h"

/// The two colors associated with each hero; white for unknown names.
namespace ui::HeroColorUtility {

/// `characterName` is the `name_key` of the hero's templates.
engine::Color GetHeroPrimaryColor(const std::string& characterName);
engine::Color GetHeroSecondaryColor(const std::string& characterName);

/// Parses a color with or without a leading "#". Returns white if it is invalid.
engine::Color HexToColor(const std::string& hex);

}  // namespace ui::HeroColorUtility
