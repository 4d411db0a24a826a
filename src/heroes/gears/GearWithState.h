#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/FP.h"
#include "base/Observable.h"
#include "base/UtcTime.h"
#include "heroes/schemas/LevelXP.h"
#include "platform/buffs/IBuffPresentation.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "platform/statestore/WithChanges.h"
#include "trov/assets/characters/common/characters.fwd.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "trov/services/gears/common/v1/gears.fwd.h"

namespace heroes {

/// What the player reads and sees of a gear, which may depend on the wearer.
struct GearPresentable {
    std::string Name;
    std::string Description;
    std::string Icon;
    std::string HudIcon;

    bool operator==(const GearPresentable&) const = default;
};

/// What a gear adds to one stat of its wearer.
struct GearStatValue {
    std::shared_ptr<const platform::StatTypesManager::StatType> StatType;
    base::FP Total;

    const std::string& StatId() const { return StatType->i_d(); }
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

    /// Nothing in it is null: what isn't known is an empty message.
    struct Values {
        std::string TemplateID;
        std::shared_ptr<const GearWithState::Template> Template;
        std::shared_ptr<const GearWithState::LevelProfile> LevelProfile;
        base::UtcTime AcquiredAt;
        GearPresentable Presentable;
        std::vector<std::shared_ptr<const platform::TagWithState>> DisplayTags;
        std::shared_ptr<const BuffTemplatesContainer> BuffTemplates;
        heroes::LevelXP LevelXP;
        int32_t NextLevelXP = 0;
        std::vector<GearStatValue> Stats;  ///< the first is the main one
        EquipInfo Equip;
        BindingInfo Binding;
        /// How many gears of its set the wearer has on.
        int32_t GearSetPieceCount = 0;

        /// From 0 to 1.
        float LevelProgress() const {
            return NextLevelXP == 0 ? 0 : static_cast<float>(LevelXP.XP) / NextLevelXP;
        }
    };
    using ValuesPtr = std::shared_ptr<const Values>;

    GearWithState(std::string id, ValuesPtr values)
        : _id(std::move(id)), _values(std::move(values)) {}

    const std::string& ID() const { return _id; }
    ValuesPtr Now() const { return _values.Value(); }
    base::Observable<ValuesPtr> NowAsObservable() const { return _values; }

    /// One of the values: `gear.Observe(&GearWithState::Values::Equip)`.
    template <class T>
    base::Observable<T> Observe(T Values::*value) const {
        return _values.Select([value](const ValuesPtr& now) { return (*now).*value; });
    }

    base::Observable<std::shared_ptr<const GearWithState>> Changed() const override;

private:
    friend class GearsManager;

    const std::string _id;
    const base::BehaviorSubject<ValuesPtr> _values;
};

using GearPtr = std::shared_ptr<const GearWithState>;

}  // namespace heroes

/// What gear config says beyond its fields. A wearer is a hero's template; for a gear that nobody
/// wears it is an empty one.
namespace trov::assets::gears::client {

using Wearer = trov::assets::characters::common::Template;

bool CanEquip(const Template& gear, const std::string& socketTag,
              const std::vector<std::string>& equipperTags);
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
