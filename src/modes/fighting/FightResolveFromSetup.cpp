/*
 * Builds the result data of a fight from its setup alone, without any play. Each team is converted
 * hero by hero, and the health a hero starts with is also reported as its health at the end. The
 * fight and performance statistics keep their defaults of zero.
 */
#include "modes/fighting/FightResolveFromSetup.h"

#include "base/Exception.h"
#include "base/Fields.h"
#include "platform/assets/Fixed.h"
#include "platform/core/net/ProtobufUtils.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"

namespace modes {
namespace {

using namespace trov::assets::fighting::common::encounters;
using namespace trov::services::fighting::common::v1;
namespace StructUtils = platform::StructUtils;

struct CharacterResolveStats {
    float Health = 0;
    FIELDS(CharacterResolveStats, Health)
};

struct FightResolveStats {
    float FightTime = 0;
    FIELDS(FightResolveStats, FightTime)
};

struct PerfStats {
    int32_t CPUTime = 0;
    FIELDS(PerfStats, CPUTime)
};

// A hero without a starting health counts as unhurt, with 1.0. The stats are read back from the
// health set just before, so that order matters: a hero starting at 0.5 reports 0.5 in both
// places.
FightResolveCharacter Resolve(const FightSetupCharacter& character) {
    FightResolveCharacter result;
    result.set_character(character.template_i_d());
    *result.mutable_health() = character.has_starting_health()
                                   ? character.starting_health()
                                   : zek::assets::fixedpoint::common::ToFixed(1.0f);
    *result.mutable_stats() =
        StructUtils::ConvertToStruct(CharacterResolveStats{AsFloat(result.health())});
    return result;
}

FightResolveTeam Resolve(const FightSetupTeam& team) {
    // An unset team reads as an empty message, so it fails here too. A missing bench hero is fine
    // and stays unset in the result.
    if (!team.has_main()) throw base::ArgumentError("Main character cannot be null");
    FightResolveTeam result;
    *result.mutable_main() = Resolve(team.main());
    if (team.has_bench()) *result.mutable_bench() = Resolve(team.bench());
    return result;
}

}  // namespace

FightEncounterResolveData FightResolveFromSetup(const FightSetup& setup) {
    FightEncounterResolveData result;
    *result.mutable_left() = Resolve(setup.left());
    *result.mutable_right() = Resolve(setup.right());
    *result.mutable_fight_stats() = StructUtils::ConvertToStruct(FightResolveStats());
    *result.mutable_perf_stats() = StructUtils::ConvertToStruct(PerfStats());
    return result;
}

}  // namespace modes
