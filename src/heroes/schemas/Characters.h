#pragma once

#include <string>
#include <vector>

#include "trov/assets/characters/common/characters.fwd.h"
#include "trov/services/characters/common/v1/characters_codegen.fwd.h"
#include "zek/assets/fixedpoint/common/q4816.fwd.h"

/// Helpers for hero config.
namespace trov::assets::characters::common {

std::string Name(const Template& hero);
/// Returns the visible tags followed by the hidden ones. Tags that are both appear twice.
std::vector<std::string> AllTags(const Template& hero);
/// Returns false for the placeholder of a template that hasn't been loaded.
bool IsValid(const Template& hero);

// The localized texts; empty if missing.
std::string Name(const SpecialMove& move);
std::string Description(const SpecialMove& move);
/// Returns the address of an image.
std::string Icon(const SpecialMove& move);

}  // namespace trov::assets::characters::common

namespace trov::services::characters::common::v1 {

/// Returns the sum of base and bonus. Throws an `ArgumentError` if one of them is missing.
zek::assets::fixedpoint::common::Fixed Total(const Stat& stat);

}  // namespace trov::services::characters::common::v1
