/*
 * Builds previews of the buffs at work in a fight, for a whole mission or for one encounter. The
 * mission preview holds only what the mission manager reports, while the encounter preview also
 * gathers each fighter's own buffs, two per side, through a shared helper. Errors travel as
 * exception pointers beside the preview instead of being thrown here, so callers must check the
 * error before using the preview.
 */
#include "base/Exception.h"
#include "heroes/roster/CharacterWithState.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "modes/fighting/FightBuffsPreview.h"
#include "modes/fighting/FightingManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"

/// Previews of the buffs that will apply in a fight.
namespace modes {

using platform::BuffsManager;
using platform::BuffTemplateResolutionContext;

namespace {

/// Adds the hero's own buffs to the preview. Does nothing if the hero is null or only a proxy.
/// Returns the error, or null if there was none.
std::exception_ptr AddBuffsOf(const heroes::ICharacter* character, BuffsManager& buffs,
                              BuffTemplateResolutionContext& context,
                              FightEncounterCharacterBuffsPreview& preview) {
    const auto* const hero = dynamic_cast<const heroes::CharacterWithState*>(character);
    if (!hero) return nullptr;
    // Templates from every active set are merged first, so one resolve call covers them all; a
    // hero with no active sets still goes through it with an empty container.
    BuffsManager::BuffTemplatesContainer sets;
    for (const heroes::GearSet& set : hero->EquippedGearSets()) {
        for (const auto* const active : set.GetActiveBuffs()) sets.MergeFrom(*active);
    }
    auto [setBuffs, error] =
        buffs.ResolveBuffTemplateContainerToBuffInstanceContainer(context, sets);
    // Nothing has been written to the preview yet, so a failed resolve leaves this hero's entry
    // untouched.
    if (error) return error;
    preview.GearSetBuffs = std::move(setBuffs);
    for (const auto& [id, buff] : hero->ActiveCharacterBuffs()) {
        preview.ActiveCharacterBuffs.push_back(buff);
    }
    preview.StaticCharacterBuffs = *hero->StaticCharacterBuffInstances();
    preview.SigAbilityBuffs = *hero->SigAbilityBuffInstances();
    preview.GearBuffs = *hero->EquippedGearsBuffs();
    return nullptr;
}

}  // namespace

FightingManager::BuffsPreview FightingManager::GetBuffPreviewForFightMission(
    const missions::MissionWithState& mission) const {
    const auto [buffs, error] = Missions().GetBuffPreviewForMission(mission);
    FightBuffsPreview preview;
    // On error the preview stays default-constructed and is returned together with the error.
    if (!error) preview.ApplyEncounterBuffs(buffs);
    return {std::move(preview), error};
}

FightingManager::BuffsPreview FightingManager::GetBuffPreviewForFightEncounter(
    const missions::MissionWithState& mission, const missions::NodePtr& fightEncounterNode,
    const CharacterList& characters) const {
    // A null node and a node that holds no fight encounter both end up as nullopt, so the single
    // check below covers both.
    const auto encounter =
        fightEncounterNode ? GetFightEncounter(*fightEncounterNode) : std::nullopt;
    if (!encounter) {
        return {{},
                std::make_exception_ptr(
                    base::ArgumentError("Encounter data is not a FightEncounter or is null."))};
    }
    const auto [buffs, missionError] =
        Missions().GetBuffPreviewForEncounter(mission, fightEncounterNode);
    if (missionError) return {{}, missionError};

    const auto main = GetFightEncounterOpponentWithFullDetails(encounter->main_character());
    const auto bench = GetFightEncounterOpponentWithFullDetails(encounter->bench_character());
    FightBuffsPreview preview;
    // The left team comes from the caller's list by position: index 0 is main, index 1 is bench,
    // and further entries are ignored. With one character, the bench pointer is null and its buffs
    // stay empty. The pointers are borrowed and the references point into the local preview, so
    // the list, both opponents and the preview must stay in place until the loop ends.
    const std::pair<const heroes::ICharacter*, FightEncounterCharacterBuffsPreview&> fighters[] = {
        {!characters.empty() ? characters[0].get() : nullptr,
         preview.LeftTeamBuffs.MainCharacterBuffs},
        {characters.size() > 1 ? characters[1].get() : nullptr,
         preview.LeftTeamBuffs.BenchCharacterBuffs},
        {main ? main->Character.get() : nullptr, preview.RightTeamBuffs.MainCharacterBuffs},
        {bench ? bench->Character.get() : nullptr, preview.RightTeamBuffs.BenchCharacterBuffs},
    };
    auto& resolver = Root().MustGetManagerOfType<BuffsManager>();
    BuffTemplateResolutionContext context;
    for (const auto& [hero, of] : fighters) {
        // The first failure drops everything gathered so far and returns an empty preview with the
        // error.
        if (const auto error = AddBuffsOf(hero, resolver, context, of)) return {{}, error};
    }
    preview.ApplyEncounterBuffs(buffs);
    return {std::move(preview), nullptr};
}

}  // namespace modes
