#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "heroes/roster/CharacterWithRoot.h"
#include "heroes/roster/StatCalculation.h"
#include "platform/buffs/ActiveBuffs.h"
#include "trov/services/characters/common/v1/characters.fwd.h"
#include "zek/assets/buffs/common/buffs.pb.h"

namespace platform {
class BuffsManager;
}

namespace heroes {

class CharactersManager;

using MissionTagIDs = std::map<std::string, std::vector<std::string>>;

/// A hero with everything that determines its strength. It is either one of the player's heroes,
/// which the server updates, or a snapshot of a fighter, which doesn't change. Its stats are
/// recalculated within a frame after its levels, gears or buffs have changed. Main thread only.
class CharacterWithState : public CharacterWithRoot,
                           public std::enable_shared_from_this<CharacterWithState> {
public:
    using Message = trov::services::characters::common::v1::Character;
    using BuffTemplatesContainer = zek::assets::buffs::common::BuffTemplatesContainer;
    using BuffInstancesPtr =
        std::shared_ptr<const zek::assets::buffs::common::BuffInstancesContainer>;
    using Gears = std::vector<std::shared_ptr<const GearWithState>>;
    using ActiveBuffsById = std::map<std::string, platform::ActiveBuffs::BuffPtr>;

    /// `additionalBuffs` apply in addition to those of the template; null for none.
    CharacterWithState(const CharactersManager& manager, std::string id,
                       const base::Observable<Gears>& gears,
                       std::shared_ptr<const BuffTemplatesContainer> additionalBuffs = nullptr);

    const std::string& ID() const override { return _id; }
    ValuesPtr Now() const override { return *_now; }
    base::Observable<ValuesPtr> NowAsObservable() const override;
    /// Emits at most once per frame.
    base::Observable<ICharacterPtr> Changed() const override;
    float LevelProgress() const override { return ICharacter::LevelProgress() * 100; }

    // The buffs that are included in the stats.
    BuffInstancesPtr SigAbilityBuffInstances() const { return _sigAbilityBuffs.Instances.Value(); }
    base::Observable<BuffInstancesPtr> SigAbilityBuffInstancesAsObservable() const {
        return _sigAbilityBuffs.Instances;
    }
    BuffInstancesPtr StaticCharacterBuffInstances() const { return _staticBuffs.Instances.Value(); }
    base::Observable<BuffInstancesPtr> StaticCharacterBuffInstancesAsObservable() const {
        return _staticBuffs.Instances;
    }
    BuffInstancesPtr EquippedGearsBuffs() const { return _gearBuffs.Instances.Value(); }
    BuffInstancesPtr EquippedSpecialMovesBuffs() const { return _moveBuffs.Instances.Value(); }
    ActiveBuffsById ActiveCharacterBuffs() const { return _activeBuffs.Value(); }
    base::Observable<ActiveBuffsById> ActiveCharacterBuffsAsObservable() const {
        return _activeBuffs;
    }

    /// Returns true if the template and the stat profile are available. Only then is the hero
    /// published.
    bool Ready() const;
    /// Returns the hero's tags, including those that buffs grant it for the mission.
    CharacterTypes::Tags GetDisplayTagsForMission(const std::string& missionID) const;
    /// Calculates the stats at another level, with the values that the buffs have at that level.
    /// The hero must be ready.
    CalculatedStats PreviewStats(int32_t level) const;
    /// Adds the properties that fights need: the template's custom attributes and the stats, by
    /// their keys.
    void FillPropertyMaps(std::map<std::string, base::FP>& fixedProperties,
                          std::map<std::string, std::string>& stringProperties) const;
    std::string ToString() const;

private:
    friend class CharactersManager;

    /// Buff templates and the gear that they come from, or null if they don't come from a gear.
    struct BuffSource {
        std::shared_ptr<const BuffTemplatesContainer> Templates;
        std::shared_ptr<const GearWithState> Gear;
        int32_t GearLevel = 0;

        bool operator==(const BuffSource&) const = default;
    };
    /// The resolved buffs of one kind, and the inputs from which they were resolved.
    struct BuffGroup {
        /// The message to log if buffs can't be resolved.
        const char* const Failure;
        const base::BehaviorSubject<BuffInstancesPtr> Instances{
            std::make_shared<const zek::assets::buffs::common::BuffInstancesContainer>()};
        BuffEffects Effects;
        std::vector<BuffSource> Sources;
        CharacterTypes::TemplatePtr Template;
        CharacterProgression Progression;
        bool HasFailed = false;
    };

    // Called by the roster. Null or missing values leave the current ones unchanged.
    /// Returns true if the hero has a new template.
    bool OnStateWithData(const Message* character, CharacterTypes::TemplatePtr config,
                         CharacterTypes::StatProfilePtr statProfile);
    void OnActiveBuffs(const platform::ActiveBuffs& activeBuffs, base::UtcTime now,
                       std::shared_ptr<const MissionTagIDs> missionGrantedTagIDs);

    void Publish(CharacterValues values);
    void OnSpecialMoves(const trov::services::characters::common::v1::SpecialMoves& message,
                        CharacterValues& values);
    /// Tells the gears who wears them. Returns true if the hero wears other gears than before.
    bool WearGears(CharacterValues& values);
    void FindCosmetic(CharacterValues& values) const;
    void FindDisplayTags(CharacterValues& values) const;
    void Evaluate();
    void GatherGears(const CharacterValues& values);
    void ResolveBuffs(const CharacterValues& values);
    void Resolve(BuffGroup& group, std::vector<BuffSource> sources, const CharacterValues& values);
    /// Resolves the group's buffs as they are at the given progression. If some can't be resolved,
    /// logs the error, leaves them out and returns false.
    static bool ResolveAt(const CharacterProgression& progression, const std::string& templateId,
                          const BuffGroup& group, const platform::BuffsManager& manager,
                          zek::assets::buffs::common::BuffInstancesContainer& resolved);

    const std::string _id;
    const std::shared_ptr<const BuffTemplatesContainer> _additionalBuffs;
    /// Separate from the subject, because several heroes may be updated before any observer is
    /// notified.
    const std::shared_ptr<ValuesPtr> _now;
    const base::BehaviorSubject<base::Unit> _changed;
    const base::Subject<base::Unit> _due;  ///< emits when the stats must be recalculated

    Gears _gears;
    GearStats _gearStats;
    std::string _equippedMoves[2];
    std::map<std::string, base::FP> _fixedProperties;
    std::map<std::string, std::string> _stringProperties;
    std::shared_ptr<const trov::assets::characters::common::PowerIndexProfile> _powerIndexProfile;
    BuffGroup _staticBuffs{"Failed to resolve character buff templates to instances, ex: {0}"};
    BuffGroup _gearBuffs{"Failed to resolve gear {1} buffs, ex: {0}"};
    BuffGroup _moveBuffs{"Failed to resolve equipped special move buffs, ex: {0}"};
    BuffGroup _sigAbilityBuffs{
        "Failed to resolve sig ability buff templates to instances, ex: {0}"};
    const base::BehaviorSubject<ActiveBuffsById> _activeBuffs;
    BuffEffects _activeEffects;
    std::vector<std::string> _grantedTagIDs;
    std::shared_ptr<const MissionTagIDs> _missionGrantedTagIDs;
    base::Subscription _gearChanges;
    base::DisposableCollection _subs;
};

using CharacterWithStatePtr = std::shared_ptr<const CharacterWithState>;

}  // namespace heroes
