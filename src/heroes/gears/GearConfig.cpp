/*
 * Reads gear config for a particular wearer and works out which bonuses of a set are active. The
 * lookups for a wearer share one search for an override, but differ in what they do with it:
 * presentations are merged field by field, the fight asset is taken from either the override or
 * the gear, and buffs come from the override alone. Returned pointers and references point into
 * the config messages or to a static default, so callers must keep the messages alive.
 */
#include "heroes/gears/GearConfig.h"

#include <algorithm>

#include "trov/assets/characters/common/characters.pb.h"

namespace trov::assets::gears::client {

namespace {

/// Returns the first override that applies to this hero, or null if there is none.
const EquipOverride* FindOverride(const Template& gear, const std::string& id,
                                  const std::string& group) {
    const auto& overrides = gear.equip_override_profile().overrides();
    // An override can name one hero or a whole group. The config's order decides, not the
    // precision of the match: if a group's override precedes the hero's own, the group's is used.
    const auto found = std::ranges::find_if(overrides, [&](const EquipOverride& one) {
        return one.character_match() == id || one.character_match() == group;
    });
    return found == overrides.end() ? nullptr : &*found;
}

const EquipOverride* FindOverride(const Template& gear, const Wearer& wearer) {
    return FindOverride(gear, wearer.i_d(), wearer.name_key());
}

}  // namespace

bool CanEquip(const Template& gear, const std::string& socketTag,
              const std::vector<std::string>& equipperTags) {
    // An empty requirement admits any equipper, but the socket tag must still be equal.
    return gear.socket_tag() == socketTag &&
           (gear.tag_requirement().empty() ||
            std::ranges::find(equipperTags, gear.tag_requirement()) != equipperTags.end());
}

heroes::GearPresentable Present(const Template& gear) {
    const auto& shown = gear.presentable();
    return {shown.name().translated(), shown.description().translated(), shown.icon(),
            shown.hud_icon()};
}

heroes::GearPresentable GetPresentableForCharacter(const Template& gear, const Wearer& wearer) {
    heroes::GearPresentable shown = Present(gear);
    if (const EquipOverride* const own = FindOverride(gear, wearer)) {
        // Texts are replaced if the field is present, even by an empty text, whereas icons are
        // replaced only if they aren't empty. Whatever the override leaves out keeps the gear's
        // value.
        if (own->has_name()) shown.Name = own->name().translated();
        if (own->has_description()) shown.Description = own->description().translated();
        if (!own->icon().empty()) shown.Icon = own->icon();
        if (!own->hud_icon().empty()) shown.HudIcon = own->hud_icon();
    }
    return shown;
}

const lattix::assets::lattix::common::QAsset* GetQAssetForCharacter(const Template& gear,
                                                                    const Wearer& wearer) {
    return GetQAssetForMatch(gear, wearer.i_d(), wearer.name_key());
}

const lattix::assets::lattix::common::QAsset* GetQAssetForMatch(const Template& gear,
                                                                const std::string& id,
                                                                const std::string& group) {
    const auto of = [](const auto& message) {
        return message.has_q_asset() ? &message.q_asset() : nullptr;
    };
    const EquipOverride* const own = FindOverride(gear, id, group);
    // An override replaces the gear's asset entirely: if it has none, the result is null and not
    // the gear's own asset.
    return own ? of(*own) : of(gear);
}

const zek::assets::buffs::common::BuffTemplatesContainer& GetBuffsForCharacter(
    const Template& gear, const Wearer& wearer) {
    const EquipOverride* const own = FindOverride(gear, wearer);
    // The default instance is static, so the returned reference stays valid when no override
    // applies.
    return (own ? *own : EquipOverride::default_instance()).buffs();
}

}  // namespace trov::assets::gears::client

namespace trov::assets::gears::common {

std::vector<const zek::assets::buffs::common::BuffTemplatesContainer*> GetBuffsForPieces(
    const GearSet& set, int32_t pieces) {
    std::vector<const zek::assets::buffs::common::BuffTemplatesContainer*> active;
    if (pieces == 0) return active;
    for (const SetTier& tier : set.tiers()) {
        // Stopping here relies on tiers sorted by ascending piece count. With tiers for 2 and 4
        // pieces, 3 pieces activate the first only, while 4 activate both, since lower tiers stay
        // active.
        if (tier.pieces() > pieces) break;
        if (tier.has_buffs()) active.push_back(&tier.buffs());
    }
    return active;
}

}  // namespace trov::assets::gears::common
