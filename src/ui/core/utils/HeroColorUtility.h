#pragma once

#include <string>

#include "engine/math/Math.h"

/// The two colours by which each hero is known; white for others.
namespace ui::HeroColorUtility {

/// The name is the `name_key` of the hero's templates.
engine::Color GetHeroPrimaryColor(const std::string& characterName);
engine::Color GetHeroSecondaryColor(const std::string& characterName);

/// With or without a "#"; white for anything else than a colour.
engine::Color HexToColor(const std::string& hex);

}  // namespace ui::HeroColorUtility
