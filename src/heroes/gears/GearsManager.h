#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "economy/brokerage/ExchangeResult.h"
#include "economy/trovinventory/XPItems.h"
#include "heroes/gears/GearWithState.h"
#include "platform/buffs/IBuffPresentation.h"
#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "trov/services/gears/common/v1/errors.pb.h"
#include "trov/services/gears/common/v1/gears.fwd.h"
#include "trov/services/gears/game/v1/gears.client.h"

namespace heroes {

/// Thrown when the server refuses an operation because the player has no room for more runes.
class GearsRunesFullException : public platform::CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

class GearsEquipException : public platform::CustomException {
public:
    using Base = CustomException;
    using GearsEquipError = trov::services::gears::common::v1::GearsEquipError;

    GearsEquipException(const std::string& message, GearsEquipError::Reason reason)
        : CustomException(message), Reason(reason) {}

    GearsEquipError::Reason Reason;
};

/// What a gear would be like with more XP.
struct PreviewGearResult {
    int32_t NewLevel = 0;
    int32_t NewXP = 0;
    int32_t NewNextLevelXP = 0;
    std::vector<float> NewStats;  ///< in the order of the gear's `StatIDs`
    std::vector<std::shared_ptr<const platform::IBuffPresentation>> NewBuffPresentables;
};

/// Manages the player's gears, that is, runes and special moves, and the config of all gears. Only
/// the server changes a gear: it sends all of them at login and pushes each change. Main thread
/// only.
class GearsManager : public platform::Manager,
                     public platform::LoginCallbacks,
                     public economy::IBrokeragePresentationProvider,
                     public economy::IBrokerageParameterProvider {
public:
    using Template = GearWithState::Template;
    using TemplatePtr = std::shared_ptr<const Template>;
    using LevelProfile = GearWithState::LevelProfile;
    using Wearer = GearWithState::Wearer;
    using Stat = trov::assets::gears::common::Stat;
    using Socket = trov::assets::gears::common::Socket;
    using GearMessage = trov::services::gears::common::v1::Gear;
    using Gears = std::vector<GearPtr>;
    using Templates = platform::EntityState<std::string, Template>;
    using Stats = platform::EntityState<std::string, Stat>;
    using BuffPresentations = std::vector<std::shared_ptr<const platform::IBuffPresentation>>;
    using XPPriceItems = economy::TrovInventory::XPPriceItems;
    using UseXPItem = economy::TrovInventory::UseXPItem;

    // Types of brokerage entries: a gear, identified by its template's id; a stat gained with a
    // level; and XP for gears whose socket tag is the entry's id.
    static constexpr const char* GearBrokerType = "ger";
    static constexpr const char* GearStatBrokerType = "gst";
    static constexpr const char* GearXPBrokerType = "gxp";
    // Parameters on which quantities can depend: the level and the binding count of the gear that
    // the context names.
    static constexpr const char* GearLevelParameterProviderType = "glvl";
    static constexpr const char* GearBindingParameterProviderType = "gbnd";
    static constexpr const char* BrokerContextGearID = "gid";

    explicit GearsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The maximum number of runes that the player can own.
    int32_t RuneCapacity() const { return _config.RuneCapacity; }
    // Config entries stay known even if newer config data no longer contains them.
    Stats StatMap() const { return _config.Stats; }
    base::Observable<Stats> StatMapAsObservable() const { return _stats; }
    const std::vector<std::shared_ptr<const Socket>>& Sockets() const { return _config.Sockets; }
    Templates TemplateMap() const { return _config.Templates; }
    base::Observable<Templates> TemplateMapAsObservable() const { return _templates; }

    // The player's gears whose config is available, sorted by id. The streams emit the current
    // list, and again after each change sent by the server. After a logout, they keep the previous
    // player's gears until the next player's have been loaded.
    Gears PlayerGears() const { return _published.Value()->All; }
    /// Emits at most once per frame.
    base::Observable<Gears> GearsAsObservable() const;
    /// Observes the gears that a hero wears.
    base::Observable<Gears> ObserveByEquipId(const std::string& equipId) const;
    /// Observes the gears that fit a socket with that tag on a hero with the given tags.
    base::Observable<Gears> ObserveGearByEquipTagRequirement(
        const std::string& socketTag, const std::vector<std::string>& equipperTags) const;
    base::Observable<Gears> ObserveGearsBySocketTag(const std::string& socketTag) const;
    /// Returns null if the player doesn't own the gear. Also finds gears whose config isn't
    /// available yet.
    GearPtr TryGetGear(const std::string& gearId) const;

    std::vector<TemplatePtr> GetGearTemplatesByTagRequirement(
        const std::string& socketTag, const std::vector<std::string>& equipperTags) const;
    std::vector<TemplatePtr> GetGearTemplatesByTagRequirement(const std::string& socketTag,
                                                              const std::string& tag) const;
    /// Returns nullopt if the template is unknown.
    std::optional<GearPresentable> GetGearPresentableByTemplateId(const std::string& templateId,
                                                                  const Wearer& wearer) const;
    BuffPresentations GetBuffPresentablesByTemplate(const TemplatePtr& gear,
                                                    const Wearer& wearer) const;
    BuffPresentations GetBuffPresentablesByTemplateId(const std::string& templateId,
                                                      const Wearer& wearer) const;

    /// Creates a gear that nobody owns. Returns null if the template is unknown. If `wearer` is
    /// null, the gear is shown independently of a wearer.
    GearPtr CreateGearProxy(const std::string& templateId, std::shared_ptr<const Wearer> wearer,
                            int32_t level) const;
    /// Creates a gear for a fighter who isn't one of the player's heroes.
    GearPtr CreateDisposableGearSnapshot(const GearMessage& gear) const;
    /// Called by the roster to tell the gear who wears it, and how many pieces of its set are worn.
    void SetEquippedCharacter(const GearWithState& gear, std::shared_ptr<const Wearer> wearer,
                              int32_t gearSetPieces);

    // Operations on the server. The gears change with the pushes that follow.
    base::Task<> EquipGear(std::string gearId, std::string equipId, std::string socketId,
                           bool payBindCost);
    base::Task<> UnequipGear(std::string gearId);
    base::Task<economy::ExchangeResultPtr> UseXPItems(std::string gearId,
                                                      std::vector<UseXPItem> xpItems,
                                                      int32_t expectedLevel, int32_t expectedXP);
    // For developers. Return null if the root has no `DebugBrokerageManager`.
    base::Task<economy::ExchangeResultPtr> Debug_CreateGear(std::string templateId);
    base::Task<economy::ExchangeResultPtr> Debug_AddXP(GearPtr gear, int32_t xp);

    XPPriceItems XPPriceItemsNow() const { return _xpPriceItems.Value(); }
    base::Observable<XPPriceItems> XPPriceItemsAsObservable() const { return _xpPriceItems; }
    int32_t CalculateXPFromItems(const std::vector<UseXPItem>& xpItems) const;
    /// Returns the player's items that lead to the last level, or as close to it as possible.
    std::vector<UseXPItem> CalculateAutoLevelXPItems(const std::string& gearId) const;

    // The following return nullopt if the player doesn't own the gear or its level can't rise.
    /// Leaves out the buffs.
    std::optional<PreviewGearResult> EvaluateNewLevelXP(const GearWithState& gear,
                                                        int32_t xp) const;
    std::optional<PreviewGearResult> PreviewNewLevel(const GearWithState& gear, int32_t xp) const;
    /// Returns what the gear would be like after consuming others of the same kind. Throws if that
    /// isn't possible.
    PreviewGearResult PreviewFeedGear(const GearWithState& gear, const Gears& foodGears) const;

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;
    std::optional<double> TryGetQuantity(const economy::IBrokerageEntry& entry,
                                         const economy::BrokerageContext& context,
                                         const std::string& parameter) override;

private:
    using Values = GearWithState::Values;
    using OwnGear = std::shared_ptr<GearWithState>;
    struct Config {
        int32_t RuneCapacity = 0;
        GearsManager::Stats Stats;
        platform::EntityState<std::string, LevelProfile> LevelProfiles;
        std::vector<std::shared_ptr<const Socket>> Sockets;
        GearsManager::Templates Templates;
        platform::StatTypesManager::StatTypeMap StatTypes;
        platform::TagsManager::Tags Tags;
    };
    struct Publication {
        Gears All;
        std::unordered_map<std::string, Gears> ByEquipId;
    };

    void OnConfig(const std::vector<platform::Asset>& assets);
    void OnAllGears(const google::protobuf::RepeatedPtrField<GearMessage>& gears);
    void OnPush(const GearMessage& push);
    /// Recomputes all gears after a change of the config.
    void Refresh();
    void WorkOut(Values& gear) const;
    std::vector<std::shared_ptr<const platform::TagWithState>> TagsOf(
        const Template& gear, const GearWithState::BuffTemplatesContainer& buffs) const;
    std::vector<OwnGear> All() const;
    /// Notifies observers of the changed gears first, then those of the list.
    void Publish(const std::vector<OwnGear>& changed);
    bool IsWornBeside(const GearWithState& gear, const std::string& equipId,
                      const Socket& socket) const;
    /// Observes the published gears whose template passes the test.
    template <class F>
    base::Observable<Gears> ObserveWhere(F test) const;

    const trov::services::gears::game::v1::GearsServiceClient _client;
    Config _config;
    const base::BehaviorSubject<GearsManager::Stats> _stats;
    const base::BehaviorSubject<GearsManager::Templates> _templates;
    std::map<std::string, OwnGear> _gears;
    const base::BehaviorSubject<std::shared_ptr<const Publication>> _published{
        std::make_shared<const Publication>()};
    const base::BehaviorSubject<XPPriceItems> _xpPriceItems;
    std::optional<platform::AssetBehaviorSubject> _assets;
    platform::PlayerFeed _feed{*this, [this] { _gears.clear(); }};
    base::DisposableCollection _subs;
};

}  // namespace heroes
