#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "trov/assets/characters/common/characters.fwd.h"
#include "trov/assets/gears/client/gears.pb.h"

namespace heroes {

/// The texts and icons of a gear, which may depend on the hero who wears it.
struct GearPresentable {
    std::string Name;
    std::string Description;
    std::string Icon;
    std::string HudIcon;

    bool operator==(const GearPresentable&) const = default;
};

}  // namespace heroes

/// Helpers for gear config. A wearer is a hero's template, or an empty one if nobody wears the
/// gear.
namespace trov::assets::gears::client {

using Wearer = trov::assets::characters::common::Template;

bool CanEquip(const Template& gear, const std::string& socketTag,
              const std::vector<std::string>& equipperTags);

/// Returns the presentation of the gear without a wearer.
heroes::GearPresentable Present(const Template& gear);
heroes::GearPresentable GetPresentableForCharacter(const Template& gear, const Wearer& wearer);
/// Returns null if the gear adds nothing to fights.
const lattix::assets::lattix::common::QAsset* GetQAssetForCharacter(const Template& gear,
                                                                    const Wearer& wearer);
const lattix::assets::lattix::common::QAsset* GetQAssetForMatch(const Template& gear,
                                                                const std::string& id,
                                                                const std::string& group);
/// Returns an empty container if the gear gives this wearer no buffs.
const zek::assets::buffs::common::BuffTemplatesContainer& GetBuffsForCharacter(
    const Template& gear, const Wearer& wearer);

}  // namespace trov::assets::gears::client

namespace trov::assets::gears::common {

/// The bonuses for a hero who wears that many pieces of the set.
std::vector<const zek::assets::buffs::common::BuffTemplatesContainer*> GetBuffsForPieces(
    const GearSet& set, int32_t pieces);

}  // namespace trov::assets::gears::common
