#pragma once

#include <string>
#include <vector>

#include "trov/assets/characters/common/characters.fwd.h"
#include "trov/services/characters/common/v1/characters_codegen.fwd.h"
#include "zek/assets/fixedpoint/common/q4816.fwd.h"

/// What hero config says beyond its fields.
namespace trov::assets::characters::common {

std::string Name(const Template& hero);
/// The visible tags, then the hidden ones; those that are both come twice.
std::vector<std::string> AllTags(const Template& hero);
/// False for the placeholder of a template that hasn't arrived.
bool IsValid(const Template& hero);

// As the player reads them; empty where the text is missing.
std::string Name(const SpecialMove& move);
std::string Description(const SpecialMove& move);
/// An image's address.
std::string Icon(const SpecialMove& move);

}  // namespace trov::assets::characters::common

namespace trov::services::characters::common::v1 {

/// Base and bonus together; an error if one of them is missing.
zek::assets::fixedpoint::common::Fixed Total(const Stat& stat);

}  // namespace trov::services::characters::common::v1
