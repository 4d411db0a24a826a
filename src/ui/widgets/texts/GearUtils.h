#pragma once

#include <memory>

namespace heroes {
class GearWithState;
}
namespace toolkit {
class Element;
class Template;
}  // namespace toolkit

/// What several screens show of runes.
namespace ui::GearUtils {

/// A row for each tier of the rune's set, made of a document with a `RuneSetBonusRow`; a text where
/// the rune is of no set.
std::shared_ptr<toolkit::Element> BuildRuneSetBonusRows(const heroes::GearWithState& rune,
                                                        const toolkit::Template& rowTemplate);

}  // namespace ui::GearUtils
