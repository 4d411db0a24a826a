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

/// What a gear adds to one stat of its wearer.
struct GearStatValue {
    std::shared_ptr<const platform::StatTypesManager::StatType> StatType;
    base::FP Total;

    const std::string& StatId() const { return StatType->i_d(); }
    bool operator==(const GearStatValue&) const = default;
};

/// Where a gear is worn: by which hero of the player's, in which socket. Empty while nobody wears
/// it.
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

/// A rune or a special move. What is known of it is one record, replaced whole whenever the server,
/// the config data or the wearer changes something. Gears that the player doesn't own have no id:
/// proxies of a template at a level, and the snapshots that computer opponents wear. Main thread.
class GearWithState : public platform::IWithChanges<GearWithState>,
                      public std::enable_shared_from_this<GearWithState> {
public:
    using Template = trov::assets::gears::client::Template;
    using LevelProfile = trov::assets::gears::common::LevelProfile;
    using BuffTemplatesContainer = zek::assets::buffs::common::BuffTemplatesContainer;
    using Wearer = trov::assets::characters::common::Template;

    /// Nothing in it is null but the wearer: what isn't known is an empty message.
    struct Values {
        Values();

        // What the server tells.
        std::string TemplateID;
        base::UtcTime AcquiredAt;
        heroes::LevelXP LevelXP;
        std::vector<std::string> StatIDs;  ///< of the config's stats; the first is the main one
        EquipInfo Equip;
        BindingInfo Binding;

        // What the roster tells.
        /// An empty hero while nobody wears it; null where it is shown by itself.
        std::shared_ptr<const GearWithState::Wearer> Wearer;
        /// How many gears of its set the wearer has on.
        int32_t GearSetPieceCount = 0;

        // What follows from that and the config data.
        std::shared_ptr<const GearWithState::Template> Template;
        std::shared_ptr<const GearWithState::LevelProfile> LevelProfile;
        GearPresentable Presentable;
        std::vector<std::shared_ptr<const platform::TagWithState>> DisplayTags;
        std::shared_ptr<const BuffTemplatesContainer> BuffTemplates;
        int32_t NextLevelXP = 0;
        /// Without those that nobody knows how to show.
        std::vector<GearStatValue> Stats;
        /// Whether its config was there once. Only then others see it.
        bool IsReady = false;

        /// From 0 to 1.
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

    /// One of the values, whenever it becomes another:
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
    /// Apart from the subject: several gears change before anybody hears of it.
    const std::shared_ptr<ValuesPtr> _now;
    const base::BehaviorSubject<base::Unit> _changed{{}};
};

using GearPtr = std::shared_ptr<const GearWithState>;

}  // namespace heroes
