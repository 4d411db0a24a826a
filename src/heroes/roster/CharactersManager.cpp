/*
 * Maintains the player's roster by joining the server's hero messages with templates and stat
 * profiles from the assets and with the active buffs. The full list at login, later pushes and
 * asset changes each update the heroes and then publish those that are ready. A hero's object is
 * reused for as long as its id stays in the roster, so its holders see the updates. Observers run
 * during these updates and may log out, hence the copies of the roster and of pointers. Init also
 * registers providers with other managers, which Shut takes back.
 */
#include "heroes/roster/CharactersManager.h"

#include <algorithm>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharacterBuffProviders.h"
#include "heroes/roster/CharacterSourceProviders.h"
#include "heroes/roster/CharactersErrors.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/characters/common/v1/errors.pb.h"
#include "trov/services/characters/game/v1/characters.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace heroes {

using namespace trov::services::characters::common::v1;
using namespace trov::services::characters::game::v1;
using platform::BuffsManager;
using trov::assets::cosmetics::common::presentables::CosmeticPresentable;

namespace {

// Turns a server error that carries a `Detail` into an `Exception`. Only the status message is
// kept; the detail just selects the type.
template <class Detail, class Exception>
void AddConverter(platform::Root& root) {
    root.RegisterException<Detail>(
        [](const auto& status, const Detail&) { return Exception(status.message()); });
}

/// Merges the newest entries into the known ones, replacing those with the same ids. The result is
/// sorted by id.
template <class T>
platform::EntityState<std::string, T> Merge(const platform::EntityState<std::string, T>& known,
                                            const std::vector<std::shared_ptr<const T>>& newest) {
    // Known entries that are missing from the newest ones stay. Being stable, the sort leaves a
    // newer entry behind the known one with its id: known a1, b1 and newest b2, c2 are passed on
    // as a1, b1, b2, c2, and the result holds a1, b2, c2.
    auto all = known.Entities();
    all.insert(all.end(), newest.begin(), newest.end());
    std::ranges::stable_sort(all, {}, [](const auto& one) { return one->i_d(); });
    return platform::ById(all, [](const T& one) { return one.i_d(); });
}

// Registers and unregisters from one list of types, so that a provider added to the list is
// covered by both.
template <class... Providers>
struct BuffTypes {
    static void Register(BuffsManager& buffs) {
        (buffs.TryRegisterBuffProvider(Providers::PROVIDER_TYPE, std::make_shared<Providers>()),
         ...);
    }
    static void Unregister(BuffsManager& buffs) {
        (buffs.TryUnregisterBuffProvider(Providers::PROVIDER_TYPE), ...);
    }
};

using HeroBuffs = BuffTypes<CharactersPowerIndexBuffProvider, CharactersStatBuffProvider,
                            CharactersPresentableBuffProvider, CharactersGrantTagsBuffProvider>;

}  // namespace

CharactersManager::CharactersManager(platform::Root& root)
    : Manager(root, "characters"), _client{root.CallInvoker()} {}

void CharactersManager::Init() {
    AddConverter<CharacterLockedError, CharacterLockedException>(Root());
    AddConverter<SpecialMoveIsLockedError, SpecialMoveIsLockedException>(Root());
    AddConverter<SameSpecialMovesEquippedError, SameSpecialMovesEquippedException>(Root());
    AddConverter<CharacterKillswitchedError, CharacterKillswitchedException>(Root());
    AddConverter<DuplicateCharacterNameError, DuplicateCharacterNameException>(Root());
    _feed.Follow<CharacterMessage>([this](const CharacterMessage& push) { OnPush(push); });

    _classAssets.emplace(*this);
    _templateAssets.emplace(*this);
    _subs.Add(_templateAssets->AllValues().Subscribe(
        [this](const std::vector<TemplatePtr>& templates) { OnTemplates(templates); }));
    _statProfileAssets.emplace(*this);
    _subs.Add(_statProfileAssets->AllValues().Subscribe([this](const auto& profiles) {
        _statProfiles.OnNext(Merge(_statProfiles.Value(), profiles));
        Refresh();
    }));
    _powerIndexProfileAssets.emplace(*this);
    _subs.Add(_powerIndexProfileAssets->AllValues().Subscribe([this](const auto& profiles) {
        // Only the first profile counts. An empty list keeps the current one, and the same object
        // again doesn't notify observers.
        if (!profiles.empty() && profiles.front() != _powerIndexProfile.Value()) {
            _powerIndexProfile.OnNext(profiles.front());
        }
    }));

    // The buffs manager is required, whereas the inventory and the presentation manager below are
    // optional.
    auto& buffs = Root().MustGetManagerOfType<BuffsManager>();
    HeroBuffs::Register(buffs);
    const auto addSource = [&buffs](const auto& provider) {
        buffs.TryRegisterTemplateSourceProvider(provider->PROVIDER_TYPE, provider);
    };
    addSource(std::make_shared<const CharactersTemplateSourceProvider>());
    addSource(std::make_shared<const CharactersUIAttributesSourceProvider>(_templates));
    addSource(std::make_shared<const SpecialMovesTemplateSourceProvider>());
    // When the set of active buffs is replaced, this drops the events of the old set. The initial
    // null triggers one update at once, without waiting for a buff of the new set to start or
    // expire.
    _subs.Add(buffs.ActiveBuffsAsObservable()
                  .SelectSwitch([](const BuffsManager::ActiveBuffsPtr& active) {
                      return base::Merge(active->BuffStartedObservable(),
                                         active->BuffExpiredObservable())
                          .StartWith(nullptr);
                  })
                  .Subscribe([this] { OnActiveBuffs(); }));

    _subs.Add(
        economy::TrovInventory::ObserveXPPriceItems(Root(), XPBrokerType).ForwardTo(_xpPriceItems));
    if (const auto* const inventory = Root().GetManagerOfType<economy::InventoryManager>()) {
        // Wait for the main thread's queue: by then, the inventory has processed the same config
        // data.
        _itemAssets.emplace(inventory->Name(),
                            Root().MustGetManagerOfType<platform::AssetManager>());
        // The two sources emit different types. Their values aren't needed, as each signal leads
        // to a new pass over the whole inventory.
        const auto unit = [](const auto&) { return base::Unit(); };
        _subs.Add(base::Merge(_itemAssets->AllValues().Select(unit),
                              inventory->ObserveItemsPrefix("cosmetic/").Select(unit))
                      .ObserveOnMainThread()
                      .Subscribe([this, inventory] { OnCosmetics(inventory->AllItems()); }));
    }

    auto* const presentation = Root().GetManagerOfType<economy::BrokeragePresentationManager>();
    // Everything below needs the presentation manager. Steps that don't need it belong above this
    // line, or they would be skipped without it.
    if (!presentation) return;
    for (const char* const type : {XPBrokerType, CharacterBrokerType, SpecialMoveBrokerType,
                                   SpecialMoveAddLevelBrokerType}) {
        presentation->RegisterBrokeragePresentationProvider(type, *this);
    }
    presentation->RegisterPresentableEnricher(CharacterBrokerType, *this);
    presentation->RegisterParameterProvider(CharacterLevelParameterProviderType, *this);
    presentation->RegisterParameterProvider(CharacterSpecialMoveLevelParameterProviderType, *this);
}

void CharactersManager::OnCosmetics(const economy::InventoryManager::Items& items) {
    CosmeticItemList cosmetics;
    for (const auto& item : items) {
        if (!item->Asset() || !item->ID().starts_with("cosmetic/")) continue;
        auto cosmetic = item->TryGetPresentable<CosmeticPresentable>();
        if (!cosmetic) continue;
        cosmetic->set_i_d(item->ID());  // used by proxies; some config data lacks it
        // Reuses the published object if the content is the same, so that its pointer changes only
        // with the content. The id has to be set before the comparison, because the known cosmetic
        // has it too.
        auto known = GetCosmetic(item->ID());
        if (!known || !base::SameMessage(*known, *cosmetic)) {
            known = std::make_shared<const CosmeticPresentable>(*std::move(cosmetic));
        }
        cosmetics.push_back({item, std::move(known)});
    }
    _cosmeticItems.OnNext(std::move(cosmetics));
}

// Ends the feed and the subscriptions first, so that they don't call back into the manager while
// its providers are being removed.
base::Task<> CharactersManager::Shut() {
    _feed.End();
    _subs.Clear();
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        presentation->UnregisterBrokeragePresentationProvider(*this);
        presentation->UnregisterParameterProvider(*this);
        presentation->UnregisterPresentableEnricher(*this);
    }
    if (auto* const buffs = Root().GetManagerOfType<BuffsManager>()) {
        HeroBuffs::Unregister(*buffs);
        // Must list the same source providers that Init adds.
        for (const char* const type : {CharactersTemplateSourceProvider::PROVIDER_TYPE,
                                       CharactersUIAttributesSourceProvider::PROVIDER_TYPE,
                                       SpecialMovesTemplateSourceProvider::PROVIDER_TYPE}) {
            buffs->TryUnregisterTemplateSourceProvider(type);
        }
    }
    co_return;
}

base::Task<> CharactersManager::OnLogin() {
    // The response replaces the whole roster, unlike a push, which concerns one hero.
    return _feed.Fetch(
        _client.GetCharacters({}).Response(),
        [this](const GetCharactersResponse& all) { OnAllCharacters(all.characters()); });
}

base::Task<> CharactersManager::OnLogout() {
    _feed.End();
    co_return;
}

void CharactersManager::OnTemplates(const std::vector<TemplatePtr>& templates) {
    _templates.OnNext(Merge(_templates.Value(), templates));
    // Rebuilt from the merged templates rather than from the new ones alone, so moves of templates
    // that were known before remain in the index.
    _templatesBySpecialMove.clear();
    for (const TemplatePtr& config : _templates.Latest()->Entities()) {
        for (const SpecialMove& move : config->special_moves()) {
            auto& heroes = _templatesBySpecialMove[move.special_move_i_d()];
            // A template that lists a move twice is added once. Checking the last entry is enough,
            // because the templates are visited one after the other.
            if (heroes.empty() || heroes.back() != config) heroes.push_back(config);
        }
    }
    Refresh();
}

// Both members are null if the template is unknown. The stat profile can also be null alone, if it
// hasn't been loaded yet.
CharactersManager::TemplateData CharactersManager::GetTemplateData(
    const std::string& templateId) const {
    TemplateData data;
    data.Template = _templates.Latest()->Find(templateId);
    if (data.Template) {
        data.StatProfile = _statProfiles.Latest()->Find(data.Template->stat_profile_i_d());
    }
    return data;
}

void CharactersManager::OnAllCharacters(
    const google::protobuf::RepeatedPtrField<CharacterMessage>& characters) {
    // Filled separately, because FindOrMake still needs the previous roster to find the existing
    // heroes. Those that the server no longer lists are dropped with it.
    std::map<std::string, OwnCharacter> all;
    for (const CharacterMessage& message : characters) {
        OwnCharacter& hero = all[message.i_d()];
        // If an id occurs twice, the second message reuses the hero of the first.
        if (!hero) hero = FindOrMake(message.i_d());
    }
    // Replaced before any message is applied, so that observers who are notified meanwhile already
    // find the new roster.
    _characters = std::move(all);
    for (const CharacterMessage& message : characters) {
        // An observer of the previous hero may have logged out.
        if (!_characters.contains(message.i_d())) return;
        Apply(message);
    }
    Publish();
}

// A push for an unknown hero adds it. Deleting an unknown hero changes nothing, so nothing is
// published.
void CharactersManager::OnPush(const CharacterMessage& push) {
    if (push.event() == CHARACTER_EVENT_DELETED) {
        if (_characters.erase(push.i_d()) > 0) Publish();
        return;
    }
    Apply(push);
    Publish();
}

CharactersManager::OwnCharacter CharactersManager::FindOrMake(
    const std::string& characterId) const {
    if (const auto known = _characters.find(characterId); known != _characters.end()) {
        return known->second;
    }
    // The new hero isn't stored here; the callers put it into the roster.
    auto hero = std::make_shared<CharacterWithState>(
        *this, characterId,
        Root().MustGetManagerOfType<GearsManager>().ObserveByEquipId(characterId));
    // Buffs that are already active would otherwise reach the new hero only when some buff starts
    // or expires.
    TellActiveBuffs(*hero);
    return hero;
}

void CharactersManager::Apply(const CharacterMessage& message) {
    // Holds its own reference, so the hero outlives the update even if an observer removes it from
    // the roster.
    const OwnCharacter hero = FindOrMake(message.i_d());
    _characters[message.i_d()] = hero;
    auto config = GetTemplateData(message.template_i_d());
    if (hero->OnStateWithData(&message, std::move(config.Template),
                              std::move(config.StatProfile))) {
        TellActiveBuffs(*hero);
    }
}

// Passes the current templates and profiles to the heroes, without a message, so their levels
// stay. A hero that arrived before its assets can become ready here.
void CharactersManager::Refresh() {
    const auto all = _characters;  // copied, because an observer may log out
    for (const auto& [id, hero] : all) {
        auto config = GetTemplateData(hero->TemplateID());
        // Covers a missing template too, since the profile is found through the template.
        if (!config.StatProfile) continue;
        if (hero->OnStateWithData(nullptr, std::move(config.Template),
                                  std::move(config.StatProfile))) {
            TellActiveBuffs(*hero);
        }
    }
    Publish();
}

void CharactersManager::Publish() {
    CharacterList ready;
    // The map makes the published list ordered by hero id.
    for (const auto& [id, hero] : _characters) {
        if (hero->Ready()) ready.push_back(hero);
    }
    _published.OnNext(std::move(ready));
}

void CharactersManager::OnActiveBuffs() {
    const auto active = Root().MustGetManagerOfType<BuffsManager>().ActiveBuffs();
    // A new map each time: heroes may still hold the previous one, which therefore must not
    // change.
    const auto tags = std::make_shared<MissionTagIDs>();
    for (const auto& buff : active->All()) {
        const bool grantsTags = buff->buff_instance().buff_data().type() ==
                                CharactersGrantTagsBuffProvider::PROVIDER_TYPE;
        if (!grantsTags || buff->target_type() != "mission") continue;
        using trov::assets::characters::common::GrantTagsBuff;
        const auto granted = zek::services::buffs::common::TryUnpack<GrantTagsBuff>(*buff);
        if (!granted) continue;
        auto& ids = (*tags)[buff->target_i_d()];
        // Tags of several buffs for one mission are appended, and duplicates stay: {a} and {a, b}
        // give {a, a, b}.
        ids.insert(ids.end(), granted->tags().begin(), granted->tags().end());
    }
    // Must be set before the loop, because TellActiveBuffs hands it to each hero.
    _missionGrantedTagIDs = tags;
    const auto all = _characters;
    for (const auto& [id, hero] : all) TellActiveBuffs(*hero);
}

void CharactersManager::TellActiveBuffs(CharacterWithState& hero) const {
    hero.OnActiveBuffs(*Root().MustGetManagerOfType<BuffsManager>().ActiveBuffs(),
                       Root().MustGetManagerOfType<platform::ClockManager>().ServerNow(),
                       _missionGrantedTagIDs);
}

base::Observable<CharactersManager::CharacterList>
CharactersManager::ObserveCharactersByPowerLevel() const {
    // A new roster replaces the subscriptions to the power levels of the previous one.
    return _published.SelectSwitch([](const CharacterList& heroes) {
        // Reads the power levels when it is called, so each call gives the current order of the
        // same heroes.
        const auto sorted = [heroes] {
            CharacterList byPower = heroes;
            // Strongest first, while equal heroes keep their order by id: a 10, b 30, c 10 become
            // b, a, c.
            std::ranges::stable_sort(byPower, std::greater(),
                                     [](const auto& hero) { return hero->PowerLevel(); });
            return byPower;
        };
        // The power levels follow up to a frame after other changes.
        std::vector<base::Observable<int32_t>> powers;
        // Skips the current value that each hero emits on subscription, as StartWith below already
        // covers it.
        for (const auto& hero : heroes) powers.push_back(hero->PowerLevelAsObservable().Skip(1));
        // Several changes within a frame lead to one new list. StartWith comes after the debounce,
        // so the first list is emitted without delay.
        return base::Merge(powers)
            .DebounceFrame()
            .Select([sorted](int32_t) { return sorted(); })
            .StartWith(sorted());
    });
}

// Also finds heroes that aren't ready yet and so are missing from the published list.
CharacterWithStatePtr CharactersManager::TryGetCharacter(const std::string& characterId) const {
    const auto found = _characters.find(characterId);
    return found == _characters.end() ? nullptr : found->second;
}

CharacterWithStatePtr CharactersManager::MustGetCharacter(const std::string& characterId) const {
    auto hero = TryGetCharacter(characterId);
    if (!hero) throw CharacterNotFoundException("Character not found: " + characterId);
    return hero;
}

// Throws the same exception type as for a missing hero; only the message tells them apart.
CharactersManager::TemplatePtr CharactersManager::MustGetTemplate(
    const std::string& templateId) const {
    auto config = _templates.Latest()->Find(templateId);
    if (!config) throw CharacterNotFoundException("Character template not found: " + templateId);
    return config;
}

// Returns null for an unknown item. OnCosmetics calls this while it builds the next list, so it
// must find the cosmetics of the last published one.
CharacterTypes::CosmeticPtr CharactersManager::GetCosmetic(
    const std::string& cosmeticItemId) const {
    const auto items = _cosmeticItems.Latest();
    const auto found = std::ranges::find(*items, cosmeticItemId, &CosmeticItem::ID);
    return found == items->end() ? nullptr : found->Cosmetic;
}

}  // namespace heroes
