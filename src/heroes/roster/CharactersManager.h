#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "economy/brokerage/ExchangeResult.h"
#include "economy/trovinventory/XPItems.h"
#include "heroes/roster/CharacterProxy.h"
#include "heroes/roster/CharacterWithState.h"
#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/characters_codegen.fwd.h"
#include "trov/assets/gears/client/gears.fwd.h"
#include "trov/services/characters/game/v1/characters.client.h"
#include "trov/services/gears/common/v1/gears.fwd.h"

namespace heroes {

/// Thrown by the client if a hero or a template doesn't exist. The server never reports this error.
class CharacterNotFoundException : public platform::CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

/// An inventory item that changes a hero's look.
struct CosmeticItem {
    economy::InventoryManager::ItemPtr Item;
    CharacterTypes::CosmeticPtr Cosmetic;

    const std::string& ID() const { return Item->ID(); }
    bool Owned() const { return Item->Quantity() > 0; }
};

/// What a hero would be like with more XP. The stats are set only if the hero reaches a higher
/// level.
struct PreviewXPResult {
    int32_t NewLevel = 0;
    int32_t NewXP = 0;
    int32_t NewLevelXP = 0;  ///< needed for the next level; at the level gate, for the last one
    std::optional<CalculatedStats> NewStats;
};

/// Manages the player's heroes and the config of all heroes. Only the server changes a hero: it
/// sends all of them at login and pushes each change. Main thread only, except that the config can
/// be read from any thread.
class CharactersManager : public platform::Manager,
                          public platform::LoginCallbacks,
                          public economy::IBrokeragePresentationProvider,
                          public economy::IBrokerageParameterProvider,
                          public economy::IBrokerageEntryPresentableEnricher {
public:
    using Class = trov::assets::characters::common::Class;
    using Template = trov::assets::characters::common::Template;
    using StatProfile = trov::assets::characters::common::StatProfile2;
    using PowerIndexProfile = trov::assets::characters::common::PowerIndexProfile;
    using SpecialMove = trov::assets::characters::common::SpecialMove;
    using TemplatePtr = CharacterTypes::TemplatePtr;
    using Templates = platform::EntityState<std::string, Template>;
    using StatProfiles = platform::EntityState<std::string, StatProfile>;
    using CharacterMessage = CharacterWithState::Message;
    using CharacterList = std::vector<CharacterWithStatePtr>;
    using CosmeticItemList = std::vector<CosmeticItem>;
    using BuffTemplatesContainer = CharacterWithState::BuffTemplatesContainer;
    using XPPriceItems = economy::TrovInventory::XPPriceItems;
    using UseXPItem = economy::TrovInventory::UseXPItem;
    using GearTemplate = trov::assets::gears::client::Template;
    using GearMessage = trov::services::gears::common::v1::Gear;
    using Gears = CharacterWithState::Gears;
    using FixedProperties = std::map<std::string, base::FP>;
    using StringProperties = std::map<std::string, std::string>;
    /// A special move and a hero who can have it.
    using SpecialMovePair = std::pair<TemplatePtr, std::shared_ptr<const SpecialMove>>;

    // Types of brokerage entries. A hero is identified by its template's id.
    static constexpr const char* CharacterBrokerType = "chr";
    static constexpr const char* XPBrokerType = "cxp";
    static constexpr const char* SpecialMoveBrokerType = "csm";
    static constexpr const char* SpecialMoveAddLevelBrokerType = "smal";
    static constexpr const char* RankUpBrokerType = "cru";
    static constexpr const char* TeamXPBrokerType = "txp";
    // Parameters on which quantities can depend: the level of the hero that the context names, and
    // the levels of its special moves.
    static constexpr const char* CharacterLevelParameterProviderType = "clvl";
    static constexpr const char* CharacterSpecialMoveLevelParameterProviderType = "csmlvl";
    static constexpr const char* BrokerContextCharacterID = "cid";
    // Keys of the entries' extras: the special moves that come with a hero, and the hero and the
    // special move that an entry is for.
    static constexpr const char* CharacterExtraSpecialMove1Key = "osm1";
    static constexpr const char* CharacterExtraSpecialMove2Key = "osm2";
    static constexpr const char* BrokerKeyCharacterId = "cid";
    static constexpr const char* BrokerKeySpecialMoveId = "smid";
    // Keys of the values that the server adds to the result of an exchange.
    static constexpr const char* BrokerKeySpecialMovePreviousLevel = "prevSMLevel";
    static constexpr const char* BrokerKeySpecialMoveNewLevel = "newSMLevel";
    static constexpr const char* LedgerPreviousOversurgeLevel = "prevOsg";
    static constexpr const char* LedgerNewOversurgeLevel = "newOsg";
    static constexpr const char* LedgerDuplicate = "dupe";

    explicit CharactersManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    // Config entries stay known even if newer config data no longer contains them.
    base::Observable<std::vector<std::shared_ptr<const Class>>> ClassAsObservable() const {
        return _classAssets->AllValues();
    }
    Templates TemplateMap() const { return _templates.Value(); }
    base::Observable<Templates> TemplateMapAsObservable() const { return _templates; }
    StatProfiles StatProfileMap() const { return _statProfiles.Value(); }
    base::Observable<StatProfiles> StatProfileMapMapAsObservable() const { return _statProfiles; }
    /// Null until the first profile has been loaded.
    base::Observable<std::shared_ptr<const PowerIndexProfile>> PowerIndexProfileAsObservable()
        const {
        return _powerIndexProfile;
    }

    // The player's heroes whose config is available, sorted by id. The stream emits the current
    // list, and again after each change sent by the server.
    CharacterList Characters() const { return _published.Value(); }
    base::Observable<CharacterList> CharactersAsObservable() const { return _published; }
    /// Observes the same heroes, sorted by power with the strongest first.
    base::Observable<CharacterList> ObserveCharactersByPowerLevel() const;
    /// Returns null if the player doesn't own the hero. Also finds heroes whose config isn't
    /// available yet.
    CharacterWithStatePtr TryGetCharacter(const std::string& characterId) const;

    // All cosmetic items, whether the player owns them or not.
    CosmeticItemList CosmeticItems() const { return _cosmeticItems.Value(); }
    base::Observable<CosmeticItemList> CosmeticItemsAsObservable() const { return _cosmeticItems; }
    /// Returns null if the item is unknown.
    CharacterTypes::CosmeticPtr GetCosmetic(const std::string& cosmeticItemId) const;
    /// Throws if the template is unknown.
    CosmeticItemList GetCosmeticItemsByCharacterTemplateId(
        const std::string& characterTemplateId) const;

    // XP and levels.
    XPPriceItems XPPriceItemsNow() const { return _xpPriceItems.Value(); }
    base::Observable<XPPriceItems> XPPriceItemsAsObservable() const { return _xpPriceItems; }
    int32_t CalculateXPFromItems(const std::vector<UseXPItem>& xpItems) const;
    /// Returns nullopt if the hero isn't one of the player's or its level can't rise.
    std::optional<PreviewXPResult> PreviewXPGain(const std::string& characterId, int32_t xp) const;
    std::optional<PreviewXPResult> PreviewXPGain(const ICharacter& character, int32_t xp) const;
    /// Returns the player's items that lead to the level gate, or as close to it as possible.
    /// Returns nullopt if the hero has already reached the gate.
    std::optional<std::vector<UseXPItem>> CalculateAutoLevelXPItems(
        const std::string& characterId) const;

    // Operations on the server. The heroes change with the pushes that follow.
    base::Task<economy::ExchangeResultPtr> UseXPItems(std::string characterId,
                                                      std::vector<UseXPItem> xpItems,
                                                      int32_t expectedLevel, int32_t expectedXP);
    base::Task<economy::ExchangeResultPtr> RankUpCharacter(std::string charId);
    base::Task<economy::ExchangeResultPtr> RankUpCharacters(std::vector<std::string> charIds);
    base::Task<> EquipGear(std::string characterId, std::string gearId, std::string socketID,
                           bool payBindCost);
    base::Task<> UnequipGear(std::string characterId, std::string gearId);
    base::Task<> EquipCosmetic(std::string characterId, std::string cosmeticItemId);
    /// If a special move is nullopt, its slot is left empty.
    base::Task<economy::ExchangeResultPtr> EquipSpecialMoves(
        std::string characterId, std::optional<std::string> specialMove1,
        std::optional<std::string> specialMove2);
    base::Task<economy::ExchangeResultPtr> BuySpecialMoveLevel(std::string characterId,
                                                               std::string specialMoveId);
    // For developers. Return null if the root has no `DebugBrokerageManager`.
    base::Task<economy::ExchangeResultPtr> Debug_CreateCharacter(std::string templateId,
                                                                 int32_t level);
    base::Task<economy::ExchangeResultPtr> Debug_AddXP(std::string charId, int32_t xp);

    // The gears that heroes can wear. These throw if the hero or the template is unknown.
    std::vector<std::shared_ptr<const GearTemplate>> GetEquippableGearTemplatesByCharacterTemplate(
        const std::string& socketTag, const std::string& characterTemplateId) const;
    std::vector<TemplatePtr> GetCharacterTemplatesForGearTemplate(
        const GearTemplate& gearTemplate) const;
    base::Observable<Gears> ObserveEquippableGearByCharacter(const std::string& socketTag,
                                                             const ICharacter& character) const;
    base::Observable<Gears> ObserveEquippableGearByCharacterId(
        const std::string& socketTag, const std::string& characterId) const;
    base::Observable<Gears> ObserveEquippableGearByCharacterTemplateId(
        const std::string& socketTag, const std::string& characterTemplateId) const;

    // Create heroes whom nobody owns. These throw if the cosmetic is unknown, and return null if
    // `templateId` is unknown. If `cosmeticId` is empty, the template's default is used.
    ICharacterPtr CreateCharacterProxy(
        TemplatePtr config, const std::string& cosmeticId,
        const CharacterProxyData& currentProgression,
        std::optional<CharacterProgression> newProgression = {}) const;
    ICharacterPtr CreateCharacterProxy(const std::string& templateId, const std::string& cosmeticId,
                                       const CharacterProxyData& progression) const;
    ICharacterPtr CreateCharacterProxyFromCosmetic(const std::string& cosmeticId) const;
    /// Creates a proxy of one of the player's heroes at other levels, with the power that the hero
    /// would have there.
    ICharacterPtr CreateProxyForFixedProgression(
        const ICharacter& local, int32_t level, int32_t oversurgeLevel,
        const std::optional<SpecialMoveLevels>& specialMoves) const;
    /// Creates a fighter from the server's description. Returns null if its config isn't available.
    std::shared_ptr<const IDisposableCharacter> CreateDisposableCharacterSnapshot(
        const CharacterMessage& character,
        std::shared_ptr<const BuffTemplatesContainer> additionalCharacterBuffs,
        const std::vector<GearMessage>& equippedGear) const;

    // Return the hero at its current levels, with buffs that also show their values at the new
    // levels.
    ICharacterPtr PreviewNewLevel(const ICharacter& character, int32_t newLevel,
                                  int32_t newOversurgeLevel) const;
    ICharacterPtr PreviewNewLevel(TemplatePtr characterTemplate, const std::string& cosmeticItem,
                                  int32_t currentLevel, int32_t currentOversurgeLevel,
                                  int32_t newLevel, int32_t newOversurgeLevel) const;
    ICharacterPtr PreviewNewSpecialMoveLevel(const ICharacter& character,
                                             const std::string& specialMoveId,
                                             int32_t newLevel) const;

    // Add the properties that fights need to the maps. Return false if the hero or the template is
    // unknown.
    bool GetCharacterProperties(const std::string& characterId, FixedProperties& fixedProperties,
                                StringProperties& stringProperties) const;
    void GetCharacterProperties(const ICharacter& character, FixedProperties& fixedProperties,
                                StringProperties& stringProperties) const;
    bool GetCharacterPropertiesForTemplate(const std::string& templateId,
                                           FixedProperties& fixedProperties,
                                           StringProperties& stringProperties) const;

    // Find special moves by id, by an inventory token or by an entry that grants a level. For
    // anything else, the result is null or empty.
    std::vector<SpecialMovePair> GetSpecialMovesForID(const std::string& specialMoveID) const;
    std::vector<SpecialMovePair> GetSpecialMovesForToken(
        const economy::IBrokerageEntry& entry) const;
    std::vector<SpecialMovePair> GetSpecialMovesForToken(const std::string& itemID) const;
    std::shared_ptr<const SpecialMoveBuffs> GetSpecialMoveForID(
        const std::string& specialMoveID) const;
    std::shared_ptr<const SpecialMoveBuffs> GetSpecialMoveForToken(
        const economy::IBrokerageEntry& entry) const;
    std::optional<std::string> TryGetSpecialMoveTokenID(
        const economy::IBrokerageEntry& entry) const;
    /// Returns the special move with the level that the entry grants.
    std::shared_ptr<const SpecialMoveBuffs> GetSpecialMoveFromAddLevel(
        const economy::IBrokerageEntry& entry) const;
    /// Returns null if the store doesn't sell levels of the special move.
    base::Task<economy::GamestoreManager::PricePtr> GetSpecialMoveLevelPrice(
        std::string specialMoveId) const;

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;
    std::optional<double> TryGetQuantity(const economy::IBrokerageEntry& entry,
                                         const economy::BrokerageContext& context,
                                         const std::string& parameter) override;
    base::Task<int> AddPresentablesForEntry(
        std::shared_ptr<platform::WithPresentablesContainer> container,
        economy::BrokerageEntryPtr entry) override;

private:
    using OwnCharacter = std::shared_ptr<CharacterWithState>;
    struct TemplateData {
        TemplatePtr Template;
        CharacterTypes::StatProfilePtr StatProfile;
    };

    /// Members are null if the config isn't available.
    TemplateData GetTemplateData(const std::string& templateId) const;
    CharacterWithStatePtr MustGetCharacter(const std::string& characterId) const;
    TemplatePtr MustGetTemplate(const std::string& templateId) const;
    /// Returns the special move for which the item is a token.
    std::optional<std::string> FindTokenMove(const std::string& itemID) const;

    void OnTemplates(const std::vector<TemplatePtr>& templates);
    void OnCosmetics(const economy::InventoryManager::Items& items);
    void OnAllCharacters(const google::protobuf::RepeatedPtrField<CharacterMessage>& characters);
    void OnPush(const CharacterMessage& push);
    OwnCharacter FindOrMake(const std::string& characterId) const;
    void Apply(const CharacterMessage& message);
    /// Applies new config to the heroes.
    void Refresh();
    void Publish();
    void OnActiveBuffs();
    void TellActiveBuffs(CharacterWithState& hero) const;

    const trov::services::characters::game::v1::CharactersServiceClient _client;
    std::optional<platform::TypedAssetBehaviorSubject<Class>> _classAssets;
    std::optional<platform::TypedAssetBehaviorSubject<Template>> _templateAssets;
    std::optional<platform::TypedAssetBehaviorSubject<StatProfile>> _statProfileAssets;
    std::optional<platform::TypedAssetBehaviorSubject<PowerIndexProfile>> _powerIndexProfileAssets;
    std::optional<platform::TypedAssetBehaviorSubject<economy::InventoryItemKind::Asset>>
        _itemAssets;
    const base::BehaviorSubject<Templates> _templates;
    const base::BehaviorSubject<StatProfiles> _statProfiles;
    const base::BehaviorSubject<std::shared_ptr<const PowerIndexProfile>> _powerIndexProfile;
    const base::BehaviorSubject<XPPriceItems> _xpPriceItems;
    const base::BehaviorSubject<CosmeticItemList> _cosmeticItems;
    /// The templates that have a special move, by its id.
    std::map<std::string, std::vector<TemplatePtr>> _templatesBySpecialMove;
    std::map<std::string, OwnCharacter> _characters;
    const base::BehaviorSubject<CharacterList> _published;
    std::shared_ptr<const MissionTagIDs> _missionGrantedTagIDs;
    platform::PlayerFeed _feed{*this, [this] {
                                   _characters.clear();
                                   Publish();
                               }};
    base::DisposableCollection _subs;
};

}  // namespace heroes
