#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/FP.h"
#include "base/Observable.h"
#include "base/UtcTime.h"
#include "heroes/gears/GearConfig.h"
#include "heroes/schemas/LevelXP.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "platform/statestore/WithChanges.h"
#include "trov/assets/characters/common/characters.fwd.h"

namespace heroes {

/// The amount that a gear adds to one stat of its wearer.
struct GearStatValue {
    std::shared_ptr<const platform::StatTypesManager::StatType> StatType;
    base::FP Total;

    const std::string& StatId() const { return StatType->i_d(); }
    bool operator==(const GearStatValue&) const = default;
};

/// Where a gear is worn: the id of the player's hero and the socket. Both are empty if nobody wears
/// the gear.
struct EquipInfo {
    std::string EquipId;
    std::string SocketId;

    bool operator==(const EquipInfo&) const = default;
};

struct BindingInfo {
    std::string Tag;
    int32_t Count = 0;

    bool operator==(const BindingInfo&) const = default;
};

/// A rune or a special move. Its values form a single record, which is replaced whenever the
/// server, the config data or the wearer changes something. Gears that the player doesn't own have
/// no id: proxies of a template at a given level, and snapshots worn by computer opponents. Main
/// thread only.
class GearWithState : public platform::IWithChanges<GearWithState>,
                      public std::enable_shared_from_this<GearWithState> {
public:
    using Template = trov::assets::gears::client::Template;
    using LevelProfile = trov::assets::gears::common::LevelProfile;
    using BuffTemplatesContainer = zek::assets::buffs::common::BuffTemplatesContainer;
    using Wearer = trov::assets::characters::common::Template;

    /// Only `Wearer` can be null; other missing messages are empty.
    struct Values {
        Values();

        // Sent by the server.
        std::string TemplateID;
        base::UtcTime AcquiredAt;
        heroes::LevelXP LevelXP;
        std::vector<std::string> StatIDs;  ///< ids of `Stat` config; the first is the main stat
        EquipInfo Equip;
        BindingInfo Binding;

        // Set by the roster.
        /// An empty template if nobody wears the gear, or null if the gear is shown independently
        /// of a wearer.
        std::shared_ptr<const GearWithState::Wearer> Wearer;
        /// The number of gears from the same set that the wearer has equipped.
        int32_t GearSetPieceCount = 0;

        // Derived from the above and the config data.
        std::shared_ptr<const GearWithState::Template> Template;
        std::shared_ptr<const GearWithState::LevelProfile> LevelProfile;
        GearPresentable Presentable;
        std::vector<std::shared_ptr<const platform::TagWithState>> DisplayTags;
        std::shared_ptr<const BuffTemplatesContainer> BuffTemplates;
        int32_t NextLevelXP = 0;
        /// Leaves out stats whose type is unknown.
        std::vector<GearStatValue> Stats;
        /// True once the config has been available. Only then is the gear published.
        bool IsReady = false;

        /// The progress towards the next level, from 0 to 1.
        float LevelProgress() const {
            return NextLevelXP == 0 ? 0 : static_cast<float>(LevelXP.XP) / NextLevelXP;
        }
    };
    using ValuesPtr = std::shared_ptr<const Values>;

    GearWithState(std::string id, ValuesPtr values)
        : _id(std::move(id)), _now(std::make_shared<ValuesPtr>(std::move(values))) {}

    const std::string& ID() const { return _id; }
    ValuesPtr Now() const { return *_now; }
    base::Observable<ValuesPtr> NowAsObservable() const {
        return _changed.Select([now = _now](base::Unit) { return *now; });
    }

    /// Emits one of the values, now and whenever it changes:
    /// `gear.Observe(&GearWithState::Values::Equip)`.
    template <class T>
    base::Observable<T> Observe(T Values::*value) const {
        return _changed.Select([now = _now, value](base::Unit) { return (**now).*value; })
            .DistinctUntilChanged();
    }

    base::Observable<std::shared_ptr<const GearWithState>> Changed() const override;

private:
    friend class GearsManager;

    const std::string _id;
    /// Separate from the subject, because several gears may be updated before any observer is
    /// notified.
    const std::shared_ptr<ValuesPtr> _now;
    const base::BehaviorSubject<base::Unit> _changed{{}};
};

using GearPtr = std::shared_ptr<const GearWithState>;

}  // namespace heroes
