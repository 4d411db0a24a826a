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

/// A hero or a template that isn't there. The server never says this.
class CharacterNotFoundException : public platform::CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

/// An item of the inventory that is a hero's look.
struct CosmeticItem {
    economy::InventoryManager::ItemPtr Item;
    CharacterTypes::CosmeticPtr Cosmetic;

    const std::string& ID() const { return Item->ID(); }
    bool Owned() const { return Item->Quantity() > 0; }
};

/// What a hero would be after more XP. The stats are there only for a higher level.
struct PreviewXPResult {
    int32_t NewLevel = 0;
    int32_t NewXP = 0;
    int32_t NewLevelXP = 0;  ///< what that level needs for the next
    std::optional<CalculatedStats> NewStats;
};

/// The player's heroes and the config of all heroes. Only the server changes a hero: it tells all
/// at a login and pushes each change. Main thread; the config may be read from any.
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
    /// A special move with a hero who can have it.
    using SpecialMovePair = std::pair<TemplatePtr, std::shared_ptr<const SpecialMove>>;

    // The types of entries: a hero, whose id is its template's, XP for a hero, a special move, and
    // a level of one.
    static constexpr const char* CharacterBrokerType = "chr";
    static constexpr const char* XPBrokerType = "cxp";
    static constexpr const char* SpecialMoveBrokerType = "csm";
    static constexpr const char* SpecialMoveAddLevelBrokerType = "smal";
    static constexpr const char* RankUpBrokerType = "cru";
    static constexpr const char* TeamXPBrokerType = "txp";
    // Quantities may depend on the level of the hero that the context names, and of its moves.
    static constexpr const char* CharacterLevelParameterProviderType = "clvl";
    static constexpr const char* CharacterSpecialMoveLevelParameterProviderType = "csmlvl";
    static constexpr const char* BrokerContextCharacterID = "cid";
    // What entries say beside their ids: the moves that come with a hero; the hero and the move
    // that an entry is for.
    static constexpr const char* CharacterExtraSpecialMove1Key = "osm1";
    static constexpr const char* CharacterExtraSpecialMove2Key = "osm2";
    static constexpr const char* BrokerKeyCharacterId = "cid";
    static constexpr const char* BrokerKeySpecialMoveId = "smid";
    // What the server tells of an exchange.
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

    // Config entries stay when new data no longer has them.
    base::Observable<std::vector<std::shared_ptr<const Class>>> ClassAsObservable() const {
        return _classAssets->AllValues();
    }
    Templates TemplateMap() const { return _templates.Value(); }
    base::Observable<Templates> TemplateMapAsObservable() const { return _templates; }
    StatProfiles StatProfileMap() const { return _statProfiles.Value(); }
    base::Observable<StatProfiles> StatProfileMapMapAsObservable() const { return _statProfiles; }
    /// Null before the first one.
    base::Observable<std::shared_ptr<const PowerIndexProfile>> PowerIndexProfileAsObservable()
        const {
        return _powerIndexProfile;
    }

    // Those whose config is there, by ids: now, and after each change that the server tells.
    CharacterList Characters() const { return _published.Value(); }
    base::Observable<CharacterList> CharactersAsObservable() const { return _published; }
    /// The strongest first.
    base::Observable<CharacterList> ObserveCharactersByPowerLevel() const;
    /// Null for a hero that the player doesn't have; found before its config is there too.
    CharacterWithStatePtr TryGetCharacter(const std::string& characterId) const;

    // Those that the player owns and all others.
    CosmeticItemList CosmeticItems() const { return _cosmeticItems.Value(); }
    base::Observable<CosmeticItemList> CosmeticItemsAsObservable() const { return _cosmeticItems; }
    /// Null for an unknown item.
    CharacterTypes::CosmeticPtr GetCosmetic(const std::string& cosmeticItemId) const;
    /// Throws for an unknown template.
    CosmeticItemList GetCosmeticItemsByCharacterTemplateId(
        const std::string& characterTemplateId) const;

    // XP and levels.
    XPPriceItems XPPriceItemsNow() const { return _xpPriceItems.Value(); }
    base::Observable<XPPriceItems> XPPriceItemsAsObservable() const { return _xpPriceItems; }
    int32_t CalculateXPFromItems(const std::vector<UseXPItem>& xpItems) const;
    /// None for a hero that isn't the player's or can't rise.
    std::optional<PreviewXPResult> PreviewXPGain(const std::string& characterId, int32_t xp) const;
    std::optional<PreviewXPResult> PreviewXPGain(const ICharacter& character, int32_t xp) const;
    /// The player's items that lead to the level gate, as far as they go; none where the hero is
    /// there already.
    std::optional<std::vector<UseXPItem>> CalculateAutoLevelXPItems(
        const std::string& characterId) const;

    // The server's part. What has changed comes with the pushes that follow.
    base::Task<economy::ExchangeResultPtr> UseXPItems(std::string characterId,
                                                      std::vector<UseXPItem> xpItems,
                                                      int32_t expectedLevel, int32_t expectedXP);
    base::Task<economy::ExchangeResultPtr> RankUpCharacter(std::string charId);
    base::Task<economy::ExchangeResultPtr> RankUpCharacters(std::vector<std::string> charIds);
    base::Task<> EquipGear(std::string characterId, std::string gearId, std::string socketID,
                           bool payBindCost);
    base::Task<> UnequipGear(std::string characterId, std::string gearId);
    base::Task<> EquipCosmetic(std::string characterId, std::string cosmeticItemId);
    /// None leaves the slot empty.
    base::Task<economy::ExchangeResultPtr> EquipSpecialMoves(
        std::string characterId, std::optional<std::string> specialMove1,
        std::optional<std::string> specialMove2);
    base::Task<economy::ExchangeResultPtr> BuySpecialMoveLevel(std::string characterId,
                                                               std::string specialMoveId);
    // For developers; null where the server has no such service.
    base::Task<economy::ExchangeResultPtr> Debug_CreateCharacter(std::string templateId,
                                                                 int32_t level);
    base::Task<economy::ExchangeResultPtr> Debug_AddXP(std::string charId, int32_t xp);

    // What heroes can wear. These throw for an unknown hero or template.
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

    // Heroes whom nobody owns. These throw for an unknown cosmetic; an empty one is the template's
    // own. Null for an unknown template.
    ICharacterPtr CreateCharacterProxy(
        TemplatePtr config, const std::string& cosmeticId,
        const CharacterProxyData& currentProgression,
        std::optional<CharacterProgression> newProgression = {}) const;
    ICharacterPtr CreateCharacterProxy(const std::string& templateId, const std::string& cosmeticId,
                                       const CharacterProxyData& progression) const;
    ICharacterPtr CreateCharacterProxyFromCosmetic(const std::string& cosmeticId) const;
    /// One of the player's at other levels, with the power that it would have.
    ICharacterPtr CreateProxyForFixedProgression(
        const ICharacter& local, int32_t level, int32_t oversurgeLevel,
        const std::optional<SpecialMoveLevels>& specialMoves) const;
    /// A fighter as the server describes it.
    std::shared_ptr<const IDisposableCharacter> CreateDisposableCharacterSnapshot(
        const CharacterMessage& character,
        std::shared_ptr<const BuffTemplatesContainer> additionalCharacterBuffs,
        const std::vector<GearMessage>& equippedGear) const;

    // The hero as it is, whose buffs tell what they would become.
    ICharacterPtr PreviewNewLevel(const ICharacter& character, int32_t newLevel,
                                  int32_t newOversurgeLevel) const;
    ICharacterPtr PreviewNewLevel(TemplatePtr characterTemplate, const std::string& cosmeticItem,
                                  int32_t currentLevel, int32_t currentOversurgeLevel,
                                  int32_t newLevel, int32_t newOversurgeLevel) const;
    ICharacterPtr PreviewNewSpecialMoveLevel(const ICharacter& character,
                                             const std::string& specialMoveId,
                                             int32_t newLevel) const;

    // What fights read of a hero, added to the maps. False for an unknown one.
    bool GetCharacterProperties(const std::string& characterId, FixedProperties& fixedProperties,
                                StringProperties& stringProperties) const;
    void GetCharacterProperties(const ICharacter& character, FixedProperties& fixedProperties,
                                StringProperties& stringProperties) const;
    bool GetCharacterPropertiesForTemplate(const std::string& templateId,
                                           FixedProperties& fixedProperties,
                                           StringProperties& stringProperties) const;

    // Special moves by what stands for them: an id, an entry with a token of the inventory, one
    // that gives a level. Null or empty for anything else.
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
    /// As the move will be with that level.
    std::shared_ptr<const SpecialMoveBuffs> GetSpecialMoveFromAddLevel(
        const economy::IBrokerageEntry& entry) const;
    /// Null where the store doesn't sell levels of it.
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

    /// Null where it isn't known.
    TemplateData GetTemplateData(const std::string& templateId) const;
    CharacterWithStatePtr MustGetCharacter(const std::string& characterId) const;
    TemplatePtr MustGetTemplate(const std::string& templateId) const;
    /// The move that an item is the token of.
    std::optional<std::string> FindTokenMove(const std::string& itemID) const;

    void OnTemplates(const std::vector<TemplatePtr>& templates);
    void OnCosmetics(const economy::InventoryManager::Items& items);
    void OnAllCharacters(const google::protobuf::RepeatedPtrField<CharacterMessage>& characters);
    void OnPush(const CharacterMessage& push);
    OwnCharacter FindOrMake(const std::string& characterId) const;
    void Apply(const CharacterMessage& message);
    /// Gives the heroes the config that has come.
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
    /// By the ids of their special moves.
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
