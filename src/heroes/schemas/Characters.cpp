/*
 * Reads commonly needed values out of hero config and service messages, so that callers needn't
 * know where they are nested. A special move has no texts of its own here: its name, description
 * and icon come from the presentable of its buff track.
 */
#include "heroes/schemas/Characters.h"

#include "base/Exception.h"
#include "platform/assets/Fixed.h"
#include "platform/assets/StandardPresentables.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/services/characters/common/v1/characters_codegen.pb.h"

namespace trov::assets::characters::common {

std::string Name(const Template& hero) { return hero.presentable().name().translated(); }

std::vector<std::string> AllTags(const Template& hero) {
    std::vector<std::string> tags(hero.tags().begin(), hero.tags().end());
    tags.insert(tags.end(), hero.hidden_tags().begin(), hero.hidden_tags().end());
    return tags;
}

// An unset protobuf string reads as empty, so a default-constructed template counts as invalid.
bool IsValid(const Template& hero) { return !hero.i_d().empty(); }

std::string Name(const SpecialMove& move) { return Name(move.buff_track().presentable()); }

std::string Description(const SpecialMove& move) {
    return Description(move.buff_track().presentable());
}

std::string Icon(const SpecialMove& move) { return move.buff_track().presentable().icon(); }

}  // namespace trov::assets::characters::common

namespace trov::services::characters::common::v1 {

zek::assets::fixedpoint::common::Fixed Total(const Stat& stat) {
    // Reading an unset message field yields a default instance, so without this check a missing
    // part would silently count as zero.
    if (!stat.has_base() || !stat.has_bonus()) {
        throw base::ArgumentError("A stat lacks its base or its bonus");
    }
    return zek::assets::fixedpoint::common::ToFixed(ToFP(stat.base()) + ToFP(stat.bonus()));
}

}  // namespace trov::services::characters::common::v1
