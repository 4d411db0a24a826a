#pragma once

#include <memory>
#include <optional>
#include <string>

#include "trov/assets/gears/common/gears.fwd.h"

namespace heroes {
class GearWithState;
struct GearStatValue;
}  // namespace heroes
namespace toolkit {
class Element;
class Template;
}  // namespace toolkit

namespace ui {
struct RuneSetBonusRowData;
struct RuneTooltipData;
}  // namespace ui

/// What several screens show of runes.
namespace ui::GearUtils {

using GearSet = trov::assets::gears::common::GearSet;
using SetTier = trov::assets::gears::common::SetTier;

/// The number, with at most one decimal.
std::string TextOf(const heroes::GearStatValue& stat);

/// What a tier brings to a hero with that many pieces of the set.
RuneSetBonusRowData BonusOf(const GearSet& set, const SetTier& tier, int pieces);
/// What a rune of the player's is.
std::shared_ptr<const RuneTooltipData> TooltipOf(const heroes::GearWithState& rune);

/// A row for each tier of the rune's set, made of a document with a `RuneSetBonusRow`; a text where
/// the rune is of no set.
std::shared_ptr<toolkit::Element> BuildRuneSetBonusRows(const heroes::GearWithState& rune,
                                                        const toolkit::Template& rowTemplate);

}  // namespace ui::GearUtils
