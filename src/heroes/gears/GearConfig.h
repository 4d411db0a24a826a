#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "trov/assets/characters/common/characters.fwd.h"
#include "trov/assets/gears/client/gears.pb.h"

namespace heroes {

/// What the player reads and sees of a gear, which may depend on the wearer.
struct GearPresentable {
    std::string Name;
    std::string Description;
    std::string Icon;
    std::string HudIcon;

    bool operator==(const GearPresentable&) const = default;
};

}  // namespace heroes

/// What gear config says beyond its fields. A wearer is a hero's template; for a gear that nobody
/// wears it is an empty one.
namespace trov::assets::gears::client {

using Wearer = trov::assets::characters::common::Template;

bool CanEquip(const Template& gear, const std::string& socketTag,
              const std::vector<std::string>& equipperTags);

/// The gear by itself.
heroes::GearPresentable Present(const Template& gear);
heroes::GearPresentable GetPresentableForCharacter(const Template& gear, const Wearer& wearer);
/// Null where the gear brings nothing into fights.
const lattix::assets::lattix::common::QAsset* GetQAssetForCharacter(const Template& gear,
                                                                    const Wearer& wearer);
const lattix::assets::lattix::common::QAsset* GetQAssetForMatch(const Template& gear,
                                                                const std::string& id,
                                                                const std::string& group);
/// Empty where the gear gives this wearer none.
const zek::assets::buffs::common::BuffTemplatesContainer& GetBuffsForCharacter(
    const Template& gear, const Wearer& wearer);

}  // namespace trov::assets::gears::client

namespace trov::assets::gears::common {

/// The bonuses for a hero who wears that many pieces of the set.
std::vector<const zek::assets::buffs::common::BuffTemplatesContainer*> GetBuffsForPieces(
    const GearSet& set, int32_t pieces);

}  // namespace trov::assets::gears::common
