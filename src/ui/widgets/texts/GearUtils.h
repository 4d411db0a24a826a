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

/// Functions with which several screens display runes.
namespace ui::GearUtils {

using GearSet = trov::assets::gears::common::GearSet;
using SetTier = trov::assets::gears::common::SetTier;

/// Returns the value of the stat, with at most one decimal place.
std::string TextOf(const heroes::GearStatValue& stat);

/// Returns the bonus of a tier, for a hero who wears that many pieces of the set.
RuneSetBonusRowData BonusOf(const GearSet& set, const SetTier& tier, int pieces);
/// Returns the tooltip of a rune that the player owns.
std::shared_ptr<const RuneTooltipData> TooltipOf(const heroes::GearWithState& rune);

/// Creates a row for each tier of the rune's set, from a document with a `RuneSetBonusRow`. A rune
/// without a set gets a text instead.
std::shared_ptr<toolkit::Element> BuildRuneSetBonusRows(const heroes::GearWithState& rune,
                                                        const toolkit::Template& rowTemplate);

}  // namespace ui::GearUtils
