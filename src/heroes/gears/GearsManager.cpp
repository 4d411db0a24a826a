/*
 * Keeps the player's gears in step with server messages, config assets and the heroes who wear
 * them. Every change follows one path: copy the current values, apply the input, let `WorkOut`
 * derive the rest, and store the result as a new record. Observers are notified only after that,
 * by `Publish` for the gear and the lists, or directly when just the wearer changes. Gear objects
 * survive updates, so holders see new values through the same pointer. Config may arrive before or
 * after the gears, as each config change recalculates them all.
 */
#include "heroes/gears/GearsManager.h"

#include <algorithm>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "heroes/gears/GearsTemplateSourceProvider.h"
#include "platform/assets/Curves.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "trov/services/gears/common/v1/gears.pb.h"
#include "trov/services/gears/game/v1/gears.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace heroes {

using namespace trov::services::gears::common::v1;
using namespace trov::services::gears::game::v1;
using GearsConfig = trov::assets::gears::client::Config;
using trov::assets::trovpresentables::client::TagsPresentable;

namespace {

/// Merges the assets of type `T` into the known ones. Assets without an id are logged and skipped.
template <class T>
void Merge(platform::EntityState<std::string, T>& known, const std::vector<platform::Asset>& assets,
           const std::function<void()>& logMissingId) {
    // Starting from the known entities keeps those that the new assets don't mention.
    auto all = known.Entities();
    for (const auto& asset : platform::OfType<T>(assets)) {
        if (asset.Value->i_d().empty()) {
            logMissingId();
        } else {
            all.push_back(asset.Value);
        }
    }
    known = platform::ById(all, [](const T& one) { return one.i_d(); });
}

// Applies a full or partial message. Absent fields leave the old values alone, so a push with just
// a level keeps the stats and the equipment.
void Apply(const Gear& message, GearWithState::Values& gear) {
    if (message.has_template_i_d()) gear.TemplateID = message.template_i_d();
    if (message.has_acquired_at()) gear.AcquiredAt = base::ToUtcTime(message.acquired_at());
    if (message.has_level()) gear.LevelXP = {message.level().level(), message.level().x_p()};
    if (message.has_stats()) {
        // The stats in a message are the complete list, so the old ones go first.
        gear.StatIDs.clear();
        for (const auto& stat : message.stats().stats()) gear.StatIDs.push_back(stat.stat_i_d());
    }
    if (message.has_equip()) {
        const auto& equip = message.equip();
        gear.Equip = {equip.equip_i_d(), equip.socket_i_d()};
        gear.Binding = {equip.bind_tag(), equip.bind_count()};
        // An unequipped gear gets the empty template as its wearer. Null would mean something
        // else, namely a gear shown independently of a wearer.
        if (equip.equip_i_d().empty()) {
            gear.Wearer = GearWithState::Values().Wearer;
            gear.GearSetPieceCount = 0;
        }
    }
}

}  // namespace

GearsManager::GearsManager(platform::Root& root)
    : Manager(root, "gears"), _client{root.CallInvoker()} {}

void GearsManager::Init() {
    Root().RegisterException<GearsRunesFullError>(
        [](const auto& status, const GearsRunesFullError&) {
            return GearsRunesFullException(status.message());
        });
    Root().RegisterException<GearsEquipError>([](const auto& status, const GearsEquipError& error) {
        return GearsEquipException(status.message(), error.reason());
    });
    _feed.Follow<GearMessage>([this](const GearMessage& push) { OnPush(push); });

    auto& data = Root().MustGetManagerOfType<platform::AssetManager>();
    for (const auto* type :
         {GearsConfig::descriptor(), Stat::descriptor(), LevelProfile::descriptor(),
          Socket::descriptor(), Template::descriptor()}) {
        data.AddType(*type);
    }
    _assets.emplace(*this);
    _subs.Add(_assets->All().Subscribe(
        [this](const std::vector<platform::Asset>& assets) { OnConfig(assets); }));
    _subs.Add(
        Root().MustGetManagerOfType<platform::StatTypesManager>().StatTypesObservable().Subscribe(
            [this](const auto& statTypes) {
                // Stat types come from another manager, at their own pace, so gears that are
                // already loaded have to be recalculated.
                _config.StatTypes = statTypes;
                Refresh();
            }));
    // This manager is optional. Without it nothing fills the tag map here.
    if (const auto* const tags = Root().GetManagerOfType<platform::TagsManager>()) {
        _subs.Add(tags->TagMapAsObservable().Subscribe([this](const auto& tags) {
            _config.Tags = tags;
            Refresh();
        }));
    }
    _subs.Add(economy::TrovInventory::ObserveXPPriceItems(Root(), GearXPBrokerType)
                  .ForwardTo(_xpPriceItems));

    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        // The presentation manager is given references to this object, which `Shut` withdraws.
        presentation->RegisterBrokeragePresentationProvider(GearBrokerType, *this);
        presentation->RegisterParameterProvider(GearLevelParameterProviderType, *this);
        presentation->RegisterParameterProvider(GearBindingParameterProviderType, *this);
    }
    Root().MustGetManagerOfType<platform::BuffsManager>().TryRegisterTemplateSourceProvider(
        GearsTemplateSourceProvider::PROVIDER_TYPE,
        std::make_shared<const GearsTemplateSourceProvider>());
}

base::Task<> GearsManager::Shut() {
    // Ending the feed and the subscriptions comes first, so that they don't call back while the
    // registrations are being removed.
    _feed.End();
    _subs.Clear();
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        presentation->UnregisterBrokeragePresentationProvider(*this);
        presentation->UnregisterParameterProvider(*this);
    }
    if (auto* const buffs = Root().GetManagerOfType<platform::BuffsManager>()) {
        buffs->TryUnregisterTemplateSourceProvider(GearsTemplateSourceProvider::PROVIDER_TYPE);
    }
    co_return;
}

base::Task<> GearsManager::OnLogin() {
    return _feed.Fetch(_client.GetGears({}).Response(),
                       [this](const GetGearsResponse& all) { OnAllGears(all.gears()); });
}

base::Task<> GearsManager::OnLogout() {
    _feed.End();
    co_return;
}

void GearsManager::OnConfig(const std::vector<platform::Asset>& assets) {
    const auto log = _assets->MissingIdLog();
    const auto configs = platform::OfType<GearsConfig>(assets);
    // Without a config asset the capacity is 0.
    _config.RuneCapacity =
        configs.empty() ? 0 : static_cast<int32_t>(configs.front().Value->rune_capacity());
    platform::EntityState<std::string, Socket> sockets;
    // Sockets are merged into an empty state, so each update replaces them, whereas stats, level
    // profiles and templates accumulate over updates.
    Merge(sockets, assets, log);
    _config.Sockets = sockets.Entities();
    Merge(_config.Stats, assets, log);
    Merge(_config.LevelProfiles, assets, log);
    Merge(_config.Templates, assets, log);
    // Gears are recalculated before the new stats and templates are emitted, so that observers of
    // these already find matching gears.
    Refresh();
    _stats.OnNext(_config.Stats);
    _templates.OnNext(_config.Templates);
}

void GearsManager::OnAllGears(const google::protobuf::RepeatedPtrField<GearMessage>& gears) {
    // Taking the old map away drops gears that the full list no longer contains, while those still
    // listed are found in `held` and keep their objects.
    const auto held = std::exchange(_gears, {});
    for (const GearMessage& message : gears) {
        Values values;
        Apply(message, values);
        OwnGear& gear = _gears[message.i_d()];
        if (const auto known = held.find(message.i_d()); known != held.end()) {
            gear = known->second;
            // The server doesn't send the wearer's template or the piece count. They are carried
            // over only if the hero and the socket are the same; otherwise the gear starts with
            // the empty wearer until `SetEquippedCharacter` provides one.
            if (gear->Now()->Equip == values.Equip) {
                values.Wearer = gear->Now()->Wearer;
                values.GearSetPieceCount = gear->Now()->GearSetPieceCount;
            }
        }
        WorkOut(values);
        const auto now = std::make_shared<const Values>(std::move(values));
        if (gear) {
            *gear->_now = now;
        } else {
            gear = std::make_shared<GearWithState>(message.i_d(), now);
        }
    }
    // Notification waits until all records are replaced, so an observer of one gear can't read
    // outdated values of another.
    Publish(All());
}

void GearsManager::OnPush(const GearMessage& push) {
    if (push.event() == GEAR_EVENT_DELETED) {
        // Deleting an unknown id changes nothing and isn't published. The empty list means that no
        // single gear is notified, but the published lists are rebuilt without the deleted one.
        if (_gears.erase(push.i_d()) > 0) Publish({});
        return;
    }
    // A push for an unknown id adds a gear, which starts from empty values.
    OwnGear& gear = _gears[push.i_d()];
    if (!gear) {
        gear = std::make_shared<GearWithState>(push.i_d(), std::make_shared<const Values>());
    }
    Values values = *gear->Now();
    Apply(push, values);
    WorkOut(values);
    *gear->_now = std::make_shared<const Values>(std::move(values));
    Publish({gear});
}

void GearsManager::Refresh() {
    // First all records are replaced, then everyone is notified, as in `OnAllGears`.
    for (const auto& [id, gear] : _gears) {
        Values values = *gear->Now();
        WorkOut(values);
        *gear->_now = std::make_shared<const Values>(std::move(values));
    }
    Publish(All());
}

// Recalculates the derived values from the ids, the level and the wearer in the record, so those
// must be set beforehand. It notifies nobody; that is left to the caller. The steps build on each
// other: template, then buffs, then tags.
void GearsManager::WorkOut(Values& gear) const {
    // If the template isn't known, the template and level profile already in the record stay,
    // which for a new gear are the empty ones.
    if (const auto known = _config.Templates.Find(gear.TemplateID)) {
        gear.Template = known;
        const auto profile = _config.LevelProfiles.Find(known->level_profile_i_d());
        gear.LevelProfile = profile ? profile : Values().LevelProfile;
    }
    const Template& config = *gear.Template;
    const LevelProfile& profile = *gear.LevelProfile;

    gear.Presentable =
        gear.Wearer ? GetPresentableForCharacter(config, *gear.Wearer) : Present(config);
    // The pointer shares ownership of the template, because the buffs live inside it. A config
    // update that replaces the template thus can't invalidate the buffs of a record still in use.
    gear.BuffTemplates = gear.Wearer
                             ? std::shared_ptr<const GearWithState::BuffTemplatesContainer>(
                                   gear.Template, &GetBuffsForCharacter(config, *gear.Wearer))
                             : Values().BuffTemplates;
    gear.DisplayTags = TagsOf(config, *gear.BuffTemplates);

    gear.Stats.clear();
    bool hasStats = true;
    for (const std::string& id : gear.StatIDs) {
        const auto stat = _config.Stats.Find(id);
        const auto type = stat ? _config.StatTypes.Find(stat->stat_type()) : nullptr;
        // A stat without config or a known type is left out and doesn't hold back readiness. A
        // curve without a value does, and its total is 0 meanwhile.
        if (!type) continue;
        const auto total = Evaluate(stat->level_curve(), base::FP(gear.LevelXP.Level));
        hasStats &= total.has_value();
        gear.Stats.push_back({type, total.value_or(0)});
    }
    // Readiness is never withdrawn here, so a published gear doesn't vanish during a later config
    // change. Comparing the ids detects a missing profile: if the template names "p" and it isn't
    // loaded, the empty profile's id "" differs. A template that names no profile passes, as both
    // ids are empty.
    gear.IsReady |=
        hasStats && !config.i_d().empty() && profile.i_d() == config.level_profile_i_d();
    // Such a gear has no curve to evaluate, so `NextLevelXP` keeps its value.
    if (!gear.IsReady || profile.i_d().empty()) return;
    const auto needed = Evaluate(profile.level_curve(), static_cast<float>(gear.LevelXP.Level));
    if (needed) gear.NextLevelXP = economy::WholeQuantity(*needed);
}

// Collects the gear's own tags first and then those of its buffs. Unknown ids are skipped and
// repeats keep their first position: a, b, a gives a, b.
std::vector<std::shared_ptr<const platform::TagWithState>> GearsManager::TagsOf(
    const Template& gear, const GearWithState::BuffTemplatesContainer& buffs) const {
    std::vector<std::string> ids(gear.u_i_tags().begin(), gear.u_i_tags().end());
    for (const auto& buff : buffs.templates()) {
        const auto shown = TryGetPresentable<TagsPresentable>(buff.presentables());
        if (shown) ids.insert(ids.end(), shown->tags().begin(), shown->tags().end());
    }
    std::vector<std::shared_ptr<const platform::TagWithState>> tags;
    for (const std::string& id : ids) {
        const auto tag = _config.Tags.Find(id);
        if (tag && std::ranges::find(tags, tag) == tags.end()) tags.push_back(tag);
    }
    return tags;
}

std::vector<GearsManager::OwnGear> GearsManager::All() const {
    std::vector<OwnGear> all;
    for (const auto& [id, gear] : _gears) all.push_back(gear);
    return all;
}

// Expects that the records in `_now` are already replaced. Gears notify their own observers first,
// and the lists follow. `changed` shares ownership of its gears, so an observer that alters
// `_gears` can't destroy one during the loop.
void GearsManager::Publish(const std::vector<OwnGear>& changed) {
    for (const OwnGear& gear : changed) gear->_changed.OnNext({});
    Publication next;
    for (const auto& [id, gear] : _gears) {
        const auto now = gear->Now();
        // Gears still waiting for config stay out of the lists, although `TryGetGear` does return
        // them.
        if (!now->IsReady) continue;
        next.All.push_back(gear);
        if (!now->Equip.EquipId.empty()) next.ByEquipId[now->Equip.EquipId].push_back(gear);
    }
    _published.OnNext(std::make_shared<const Publication>(std::move(next)));
}

base::Observable<GearsManager::Gears> GearsManager::GearsAsObservable() const {
    // Several publications in quick succession, such as a series of pushes, are debounced by frame
    // here, unlike in the other queries.
    return ObserveWhere([](const auto&) { return true; }).DebounceFrame();
}

base::Observable<GearsManager::Gears> GearsManager::ObserveByEquipId(
    const std::string& equipId) const {
    // A hero without gears gets an empty list. The observable emits on every publication, even if
    // this hero's gears are unchanged.
    return _published.Select([equipId](const auto& published) {
        const auto found = published->ByEquipId.find(equipId);
        return found == published->ByEquipId.end() ? Gears() : found->second;
    });
}

base::Observable<GearsManager::Gears> GearsManager::ObserveGearByEquipTagRequirement(
    const std::string& socketTag, const std::vector<std::string>& equipperTags) const {
    return ObserveWhere([socketTag, equipperTags](const Template& gear) {
        return CanEquip(gear, socketTag, equipperTags);
    });
}

base::Observable<GearsManager::Gears> GearsManager::ObserveGearsBySocketTag(
    const std::string& socketTag) const {
    return ObserveWhere(
        [socketTag](const Template& gear) { return gear.socket_tag() == socketTag; });
}

template <class F>
base::Observable<GearsManager::Gears> GearsManager::ObserveWhere(F test) const {
    // The test is copied into the observable, which outlives this call, and therefore captures its
    // arguments by value.
    return _published.Select([test](const auto& published) {
        Gears gears;
        std::ranges::copy_if(published->All, std::back_inserter(gears),
                             [&test](const GearPtr& gear) { return test(*gear->Now()->Template); });
        return gears;
    });
}

GearPtr GearsManager::TryGetGear(const std::string& gearId) const {
    const auto found = _gears.find(gearId);
    return found == _gears.end() ? nullptr : found->second;
}

void GearsManager::SetEquippedCharacter(const GearWithState& gear,
                                        std::shared_ptr<const Wearer> wearer,
                                        int32_t gearSetPieces) {
    Values values = *gear.Now();
    // Wearers are compared by pointer, so an equal template in another object still causes a
    // recalculation.
    if (values.Wearer == wearer && values.GearSetPieceCount == gearSetPieces) return;
    values.Wearer = std::move(wearer);
    values.GearSetPieceCount = gearSetPieces;
    WorkOut(values);
    *gear._now = std::make_shared<const Values>(std::move(values));
    // Only this gear's observers are notified. The lists are grouped by `Equip`, which doesn't
    // change here, and leaving them alone means that an observer of the lists can call this
    // without triggering itself.
    gear._changed.OnNext({});
}

GearPtr GearsManager::CreateGearProxy(const std::string& templateId,
                                      std::shared_ptr<const Wearer> wearer, int32_t level) const {
    const auto config = _config.Templates.Find(templateId);
    const auto profile = config ? _config.LevelProfiles.Find(config->level_profile_i_d()) : nullptr;
    // Covers both a missing template and a missing level profile, since the profile is looked up
    // only if the template exists.
    if (!profile) return nullptr;
    Values values;
    values.TemplateID = templateId;
    values.LevelXP.Level = level;
    values.Wearer = std::move(wearer);
    for (const auto& event : profile->levels()) {
        // Gathers the stats granted at every level up to the given one: for level 5, entries of
        // levels 1 and 5 count and those of level 10 don't. Skipping instead of stopping means
        // that the levels needn't be sorted.
        if (event.level() > level) continue;
        for (const auto& entry : event.brokerage().entries()) {
            if (entry.type() == GearStatBrokerType) values.StatIDs.push_back(entry.i_d());
        }
    }
    WorkOut(values);
    // A proxy has no next level and no tags.
    values.NextLevelXP = 0;
    values.DisplayTags.clear();
    // The proxy isn't added to `_gears`, so later config changes don't reach it.
    return std::make_shared<const GearWithState>("",
                                                 std::make_shared<const Values>(std::move(values)));
}

// Builds a gear from a message without adding it to `_gears`, so pushes and config changes leave
// it as it is. Its wearer is the empty template, even if the message says where it is equipped,
// until `SetEquippedCharacter` is called for it.
GearPtr GearsManager::CreateDisposableGearSnapshot(const GearMessage& gear) const {
    Values values;
    Apply(gear, values);
    WorkOut(values);
    return std::make_shared<const GearWithState>("",
                                                 std::make_shared<const Values>(std::move(values)));
}

}  // namespace heroes
