/*
 * Turns the buffs of a fight preview into flat lists for screens and keeps those lists current.
 * The two observables re-ask FightingManager for a preview whenever Changes fires, Convert deals
 * with a failed preview, and Lister walks the teams, heroes and containers down to single buffs,
 * passing the target along. Since a preview is computed anew for each emission, no list is patched
 * in place. Managers are looked up at the start and again at each emission.
 */
#include "ui/widgets/items/BuffUtils.h"

#include "base/Operators.h"
#include "engine/device/Log.h"
#include "modes/fighting/FightBuffsPreview.h"
#include "modes/fighting/FightingManager.h"
#include "platform/buffs/Buffs.h"
#include "platform/buffs/BuffsManager.h"
#include "ui/core/store/GameUIManager.h"

namespace ui::BuffUtils {

using zek::assets::buffs::common::BuffInstance;
using zek::assets::buffs::common::BuffInstancesContainer;

namespace {

/// Converts buffs to items and adds them to a list.
struct Lister {
    const platform::BuffsManager& Buffs;
    BuffItems& Into;

    // The returned reference lets the caller complete the item, but the next addition may
    // reallocate the list, so it must be used at once. An origin missing from the map gives a null
    // Origin.
    BuffItemData& Add(const BuffInstance& buff, BuffTarget target) {
        const auto origins = Buffs.OriginMap().Value();
        const auto origin = origins->find(buff.origin());
        return Into.emplace_back(
            BuffItemData{.Name = Name(buff),
                         .Description = Description(buff),
                         .IconAddress = Icon(buff),
                         .Target = target,
                         .Origin = origin == origins->end() ? nullptr : origin->second});
    }
    void Add(const BuffInstancesContainer& buffs, BuffTarget target) {
        for (const BuffInstance& buff : buffs.buffs()) Add(buff, target);
    }
    void Add(const platform::ActiveBuffs::Buffs& activated, BuffTarget target) {
        for (const auto& buff : activated) {
            // The shared pointer points at the duration but shares ownership of the whole buff, so
            // the duration stays valid for as long as an item holds it.
            Add(buff->buff_instance(), target).Duration = {buff, &buff->duration()};
        }
    }
    // Active buffs come first, then those from the hero, the gear, the gear sets and the signature
    // abilities, all with the same target.
    void Add(const modes::FightEncounterCharacterBuffsPreview& hero, BuffTarget target) {
        Add(hero.ActiveCharacterBuffs, target);
        for (const auto& buffs :
             {hero.CharacterBuffs(), hero.GearBuffs, hero.GearSetBuffs, hero.SigAbilityBuffs}) {
            Add(buffs, target);
        }
    }
    void Add(const modes::FightEncounterTeamBuffsPreview& team, BuffTeamTarget side) {
        // Naming only the side leaves the character target at BothCharacters. The last two lines
        // narrow it: a bench buff of the left team gets LeftTeam and BenchCharacter.
        Add(team.ActiveTeamBuffs, {side});
        Add(team.TeamBuffs, {side});
        Add(team.MainCharacterBuffs, {side, BuffCharacterTarget::MainCharacter});
        Add(team.BenchCharacterBuffs, {side, BuffCharacterTarget::BenchCharacter});
    }
};

// Each new instance looks the managers up afresh; a pointer is null if there is no such manager.
struct Managers {
    platform::BuffsManager* Buffs = GameUIManager::ManagerOfType<platform::BuffsManager>();
    modes::FightingManager* Fights = GameUIManager::ManagerOfType<modes::FightingManager>();
};

FightBuffItemDataCollection Convert(const modes::FightingManager::BuffsPreview& preview,
                                    const platform::BuffsManager& buffs) {
    // The second part of the preview is the error. When it is set, the first part is not used and
    // the caller gets empty lists.
    if (preview.second) {
        engine::Log::Exception(preview.second, "Loading the buffs of a fight");
        return {};
    }
    return ConvertPreviewToBuffDataCollection(preview.first, buffs);
}

/// Emits now, with each new set of the player's buffs, and whenever a buff of the current set
/// begins or ends.
base::Observable<base::Unit> Changes(const platform::BuffsManager& buffs) {
    // A new set replaces the subscription to the old one, so late events of the old set are
    // ignored. Without a set there is one emission, then silence until the next set arrives.
    return buffs.ActiveBuffsAsObservable().SelectSwitch([](const auto& active) {
        if (!active) return base::Observable<base::Unit>(base::Return(base::Unit()));
        return base::Merge(active->BuffExpiredObservable(), active->BuffStartedObservable())
            .Select([](const auto&) { return base::Unit(); })
            .StartWith(base::Unit());
    });
}

}  // namespace

FightBuffItemDataCollection ConvertPreviewToBuffDataCollection(
    const modes::FightBuffsPreview& preview, const platform::BuffsManager& buffs) {
    FightBuffItemDataCollection all;
    // Each Lister writes to its own list. The type of the target picks the overload: a full
    // BuffTarget for a plain container, a team side for a whole team.
    Lister{buffs, all.BothTeamBuffs}.Add(preview.FightBuffs, BuffTarget());
    Lister{buffs, all.LeftTeamBuffs}.Add(preview.LeftTeamBuffs, BuffTeamTarget::LeftTeam);
    Lister{buffs, all.RightTeamBuffs}.Add(preview.RightTeamBuffs, BuffTeamTarget::RightTeam);
    return all;
}

base::Observable<BuffItems> GetMissionBuffsObservable(missions::MissionPtr mission) {
    const Managers managers;
    // Without the managers there is nothing to follow, so the result is a single empty list.
    if (!managers.Buffs || !managers.Fights) return base::Return(BuffItems());
    return Changes(*managers.Buffs).Select([mission](const auto&) {
        // An emission may come long after the subscription, when the managers have been replaced
        // or removed, so the earlier pointers are not reused.
        const Managers now;
        if (!now.Buffs || !now.Fights) return BuffItems();
        auto all = Convert(now.Fights->GetBuffPreviewForFightMission(*mission), *now.Buffs);
        BuffItems items = std::move(all.BothTeamBuffs);
        // Appends left, then right, to the buffs of both teams, giving the order both, left,
        // right.
        for (BuffItems* const team : {&all.LeftTeamBuffs, &all.RightTeamBuffs}) {
            std::ranges::move(*team, std::back_inserter(items));
        }
        return items;
    });
}

base::Observable<FightBuffItemDataCollection> GetFightBuffsObservable(
    missions::MissionPtr mission, missions::NodePtr node,
    const base::Observable<std::vector<heroes::ICharacterPtr>>& heroes) {
    const Managers managers;
    if (!managers.Buffs || !managers.Fights) {
        return base::Return(FightBuffItemDataCollection());
    }
    // Nothing is emitted until the heroes have arrived once. After that, either a new selection or
    // a change of buffs recomputes the preview; the second argument is only a trigger and carries
    // no data.
    return base::CombineLatest(
        [mission, node](const auto& chosen, const auto&) {
            const Managers now;
            if (!now.Buffs || !now.Fights) return FightBuffItemDataCollection();
            return Convert(now.Fights->GetBuffPreviewForFightEncounter(*mission, node, chosen),
                           *now.Buffs);
        },
        heroes, Changes(*managers.Buffs));
}

}  // namespace ui::BuffUtils
