/*
 * Keeps a hero's state up to date: partial server messages, configs, worn gears and active buffs
 * are merged into immutable snapshots, from which stats, power and rank are derived. Changes that
 * affect the stats signal `_due`, which leads to one `Evaluate` per frame; a new power index
 * profile evaluates at once. `Evaluate` gathers the gear stats and resolves the buffs into members
 * before it calculates, since `PreviewStats` reads those members. Until both a template and a stat
 * profile have arrived, nothing is evaluated, but what comes in is kept.
 */
#include "heroes/roster/CharacterWithState.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "economy/brokerage/BrokerageEntry.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/gears/GearsTemplateSourceProvider.h"
#include "heroes/roster/CharacterBuffProviders.h"
#include "heroes/roster/CharacterSourceProviders.h"
#include "heroes/roster/CharacterUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "platform/assets/Curves.h"
#include "platform/assets/Presentables.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "trov/services/characters/common/v1/characters.pb.h"

namespace heroes {

using namespace trov::assets::characters::common;
using trov::assets::trovpresentables::client::TagsPresentable;
using zek::assets::buffs::common::BuffInstancesContainer;

namespace {

// The values before the first message. The Oversurge starts at level 1, so that gates of level 1
// count even if the server doesn't send a level.
CharacterValues NewHero() {
    CharacterValues values;
    values.AcquiredAt = base::UtcTime::FromUnix(0);
    values.OversurgeLevel = 1;
    return values;
}

/// Returns the gate sent by the server if the config knows it. Otherwise, returns the last gate
/// that the level has reached, or the first one.
int32_t ResolveLevelGate(const google::protobuf::RepeatedPtrField<Rank>& ranks, int32_t level,
                         int32_t storedLevelGate) {
    // There must be at least one rank; `EvaluateRank` checks that.
    int32_t gate = ranks[0].level_gate();
    for (const Rank& rank : ranks) {
        if (rank.level_gate() == storedLevelGate) return storedLevelGate;
        // This relies on ranks in ascending order. With the gates 10, 20 and 30, level 25 and an
        // unknown stored gate, `gate` goes from 10 to 20 and stays there. A stored gate of 30
        // would be returned as it is, although the level hasn't reached it.
        if (rank.level_gate() <= level) gate = rank.level_gate();
    }
    return gate;
}

// Derives the XP for the next level, the gate and the ranks. If the curve has no value for the
// level, all of them keep their old values; without ranks, just the XP is updated.
void EvaluateRank(CharacterValues& values) {
    const LevelProfile& profile = values.Template->level_profile();
    const int32_t level = values.LevelXP.Level;
    const auto needed = Evaluate(profile.level_curve(), static_cast<float>(level));
    if (!needed) return;
    values.NextLevelXP = economy::WholeQuantity(*needed);
    const auto& ranks = profile.ranks();
    if (ranks.empty()) return;
    values.LevelGate = ResolveLevelGate(ranks, level, values.LevelGate);
    const auto rank = std::ranges::find(ranks, values.LevelGate, &Rank::level_gate);
    // Ranks count from 1, so `Rank` is also the index of the next one. With three ranks and the
    // gate of the second, `Rank` is 2 and `NextRank` points to `ranks[2]`; at rank 3, there is no
    // next one.
    values.Rank = rank == ranks.end() ? 1 : static_cast<int32_t>(rank - ranks.begin()) + 1;
    values.NextRank = values.Rank < ranks.size()
                          ? CharacterTypes::RankPtr(values.Template, &ranks[values.Rank])
                          : nullptr;
}

}  // namespace

CharacterWithState::CharacterWithState(
    const CharactersManager& manager, std::string id, const base::Observable<Gears>& gears,
    std::shared_ptr<const BuffTemplatesContainer> additionalBuffs)
    : CharacterWithRoot(manager.Root()),
      _id(std::move(id)),
      _additionalBuffs(std::move(additionalBuffs)),
      _now(std::make_shared<ValuesPtr>(std::make_shared<const CharacterValues>(NewHero()))) {
    // However many inputs signal `_due` within a frame, the stats are calculated once.
    _subs.Add(_due.DebounceFrame().Subscribe([this] { Evaluate(); }));
    _subs.Add(gears.Subscribe([this](const Gears& worn) {
        // While the constructor runs, no `shared_ptr` owns the hero yet and this is null. It
        // matters for later calls, in which `Publish` may cause the last reference to be dropped.
        const auto self = weak_from_this().lock();  // an observer of the gears may log out
        // Remember the gears even if they can't be worn yet: `OnStateWithData` puts them on when
        // the template arrives.
        _gears = worn;
        CharacterValues values = *Now();
        if (WearGears(values)) Publish(std::move(values));
    }));
    // Look up the values again whenever the config changes, provided that the hero has a template.
    const auto follow = [this](const auto& changes, auto find) {
        _subs.Add(changes.Subscribe([this, find] {
            if (!IsValid(*Now()->Template)) return;
            CharacterValues values = *Now();
            (this->*find)(values);
            Publish(std::move(values));
        }));
    };
    follow(manager.CosmeticItemsAsObservable(), &CharacterWithState::FindCosmetic);
    if (const auto* const tags = manager.Root().GetManagerOfType<platform::TagsManager>()) {
        follow(tags->TagMapAsObservable(), &CharacterWithState::FindDisplayTags);
    }
    _subs.Add(manager.PowerIndexProfileAsObservable().Subscribe([this](const auto& profile) {
        // An empty profile replaces a missing one, because `PreviewStats` dereferences the pointer
        // without a check.
        _powerIndexProfile = profile ? profile : std::make_shared<const PowerIndexProfile>();
        Evaluate();
    }));
}

// Captures the shared cell that holds the current snapshot instead of `this`, so it doesn't depend
// on the hero's lifetime. `Publish` replaces the content of the cell, so observers get the latest
// values.
base::Observable<ICharacter::ValuesPtr> CharacterWithState::NowAsObservable() const {
    return _changed.Select([now = _now](base::Unit) { return *now; });
}

// Follows `Revision`, so a change that doesn't raise it, such as a new cosmetic, isn't announced
// here. The hero is held weakly: the observable doesn't keep it alive, and once it is gone, the
// null pointers are filtered out.
base::Observable<ICharacterPtr> CharacterWithState::Changed() const {
    return Observe(&CharacterValues::Revision)
        .DebounceFrame()
        .Select([weak = weak_from_this()](uint32_t) { return ICharacterPtr(weak.lock()); })
        .WhereNotNull();
}

// Neither pointer may be null here. `OnStateWithData` maintains that by ignoring null configs and
// profiles; a profile with an empty id counts as not yet received.
bool CharacterWithState::Ready() const {
    const CharacterValues& now = **_now;
    return IsValid(*now.Template) && !now.StatProfile->i_d().empty();
}

// The snapshot is replaced before observers are told, so they find the new values in `Now()`.
// Older snapshots stay unchanged for those who still hold them. Callers must start from a copy of
// the latest snapshot, or they would undo other changes.
void CharacterWithState::Publish(CharacterValues values) {
    *_now = std::make_shared<const CharacterValues>(std::move(values));
    _changed.OnNext({});
}

// Merges a message in which absent fields mean "unchanged"; a null argument likewise leaves its
// part alone. Returns true if the template was replaced.
bool CharacterWithState::OnStateWithData(const Message* character,
                                         CharacterTypes::TemplatePtr config,
                                         CharacterTypes::StatProfilePtr statProfile) {
    CharacterValues values = *Now();
    bool isDue = false;
    if (character) {
        if (character->has_template_i_d()) values.TemplateID = character->template_i_d();
        if (character->has_acquired_at()) {
            values.AcquiredAt = base::ToUtcTime(character->acquired_at());
        }
        if (character->has_level()) {
            const auto& level = character->level();
            values.LevelXP = {level.level(), level.x_p()};
            // This gate is provisional: `EvaluateRank` replaces it if the config doesn't know it.
            values.LevelGate = level.level_gate();
            ++values.Revision;
        }
        if (character->has_cosmetic()) values.CosmeticItemId = character->cosmetic().cosmetic_i_d();
        if (character->has_sig_ability_level()) {
            values.OversurgeLevel = character->sig_ability_level();
        }
        if (character->has_special_moves()) OnSpecialMoves(character->special_moves(), values);
        // Just the fields that feed the stats call for an evaluation. A cosmetic or the time of
        // acquisition is merely published.
        isDue = character->has_level() || character->has_sig_ability_level() ||
                character->has_special_moves();
    }
    if (statProfile && statProfile != values.StatProfile) {
        values.StatProfile = std::move(statProfile);
        isDue = true;
    }
    // Pointers are compared, not contents, so a reloaded config counts as new even if it says the
    // same.
    const bool isNewTemplate = config && config != values.Template;
    if (isNewTemplate) {
        values.Template = std::move(config);
        isDue = true;
        CharacterUtils::AddProperties(*values.Template, _fixedProperties, _stringProperties);
        if (values.CosmeticItemId.empty()) {
            values.CosmeticItemId = values.Template->default_cosmetic_item();
        }
        FindDisplayTags(values);
        // This has to follow the assignment of the template, without which `WearGears` does
        // nothing. Gears that came before the template are put on here.
        WearGears(values);
    }
    // Both the message and the template's default may have changed the id, so look the item up in
    // either case.
    FindCosmetic(values);
    Publish(std::move(values));
    // Signal after publishing, because `Evaluate` starts from the published snapshot.
    if (isDue) _due.OnNext({});
    return isNewTemplate;
}

void CharacterWithState::OnSpecialMoves(
    const trov::services::characters::common::v1::SpecialMoves& message, CharacterValues& values) {
    const auto& moves = values.Template->special_moves();
    for (const auto& [id, level] : message.progression()) {
        const auto known = std::ranges::find(moves, id, &SpecialMove::special_move_i_d);
        // Moves that the template doesn't list are accepted; listed ones must be ownable.
        if (known == moves.end() || known->ownable()) values.SpecialMoves[id] = level;
    }
    if (!message.progression().empty()) ++values.Revision;
    // The ids are kept apart from the levels, because a move may be equipped before its level is
    // known. It then stays unset until a later message brings the level.
    if (message.has_equipped_special_move_1()) {
        _equippedMoves[0] = message.equipped_special_move_1();
    }
    if (message.has_equipped_special_move_2()) {
        _equippedMoves[1] = message.equipped_special_move_2();
    }
    const auto find = [&values](const std::string& id) -> CharacterTypes::EquippedMove {
        const auto known = values.SpecialMoves.find(id);
        if (known == values.SpecialMoves.end()) return std::nullopt;
        return SpecialMoveProgression{known->first, known->second};
    };
    // Look up both moves even if the message equips none: new levels must also reach the moves
    // that are already equipped.
    values.SpecialMove1 = find(_equippedMoves[0]);
    values.SpecialMove2 = find(_equippedMoves[1]);
}

// Counts the worn pieces of each set, tells the gears who wears them and stores both in `values`,
// which the caller has to publish. Returns false if nothing changed, or if the manager or the
// template is missing.
bool CharacterWithState::WearGears(CharacterValues& values) {
    const auto root = _root.lock();
    auto* const manager = root ? root->GetManagerOfType<GearsManager>() : nullptr;
    if (!manager || !IsValid(*values.Template)) return false;

    std::map<std::string, GearSet> sets;
    for (const GearPtr& gear : _gears) {
        const auto config = gear->Now()->Template;
        if (!config->has_gear_set()) continue;
        GearSet& set = sets[config->gear_set().i_d()];
        if (!set.Data) set.Data = {config, &config->gear_set()};
        ++set.EquippedPieces;
    }
    CharacterTypes::GearsBySocket gears;
    for (const GearPtr& gear : _gears) {
        const auto now = gear->Now();
        gears[now->Equip.SocketId] = gear;
        const auto set = sets.find(now->Template->gear_set().i_d());
        // A gear without a set may leave `set` at the end of the map, so `has_gear_set` must be
        // tested before `set` is dereferenced. A set with an empty id counts as none.
        const bool hasSet = now->Template->has_gear_set() && !set->first.empty();
        // With two gears of one set and a third without any, the counts passed are 2, 2 and 0.
        // This comes before the comparison below, so that a new template reaches the gears even if
        // the same ones are worn.
        manager->SetEquippedCharacter(*gear, values.Template,
                                      hasSet ? set->second.EquippedPieces : 0);
    }
    std::vector<GearSet> setList;
    // The map yields the sets sorted by id, so their order in the list doesn't depend on that of
    // the gears.
    for (auto& [id, set] : sets) setList.push_back(std::move(set));
    if (gears == values.EquippedGears && setList == values.EquippedGearSets) return false;
    values.EquippedGears = std::move(gears);
    values.EquippedGearSets = std::move(setList);

    std::vector<base::Observable<GearWithState::ValuesPtr>> changes;
    for (const auto& [socket, gear] : values.EquippedGears) {
        changes.push_back(gear->NowAsObservable());
    }
    // From now on, a change to a worn gear calls for an evaluation. The assignment replaces the
    // subscription to the gears worn before.
    _gearChanges = base::Merge(changes).Subscribe([this] { _due.OnNext({}); });
    // Without gears, there is nothing that could emit. Unless signalled here, the stats of gears
    // just taken off would remain.
    if (changes.empty()) _due.OnNext({});
    return true;
}

void CharacterWithState::FindCosmetic(CharacterValues& values) const {
    const auto root = _root.lock();
    const auto* const manager = root ? root->GetManagerOfType<CharactersManager>() : nullptr;
    if (!manager || !IsValid(*values.Template)) return;
    // If the manager doesn't know the item, the previous cosmetic stays. The lookup is repeated
    // when the cosmetic items change.
    if (auto cosmetic = manager->GetCosmetic(values.CosmeticItemId)) {
        values.Cosmetic = std::move(cosmetic);
    }
}

// Rebuilds the list with the template's own tags first, followed by those that its buffs show. Ids
// missing from the tag map are left out. Duplicates remain; `GetDisplayTagsForMission` removes
// them.
void CharacterWithState::FindDisplayTags(CharacterValues& values) const {
    const auto root = _root.lock();
    const auto* const manager = root ? root->GetManagerOfType<platform::TagsManager>() : nullptr;
    if (!manager || !IsValid(*values.Template)) return;
    const auto tags = manager->TagMap();
    values.DisplayTags.clear();
    const auto add = [&](const auto& ids) {
        for (const std::string& id : ids) {
            if (auto tag = tags.Find(id)) values.DisplayTags.push_back(std::move(tag));
        }
    };
    add(values.Template->tags());
    for (const auto& buff : values.Template->buffs().templates()) {
        const auto shown = TryGetPresentable<TagsPresentable>(buff.presentables());
        if (shown) add(shown->tags());
    }
}

void CharacterWithState::OnActiveBuffs(const platform::ActiveBuffs& activeBuffs, base::UtcTime now,
                                       std::shared_ptr<const MissionTagIDs> missionGrantedTagIDs) {
    // Keyed by instance id, so that a buff found both through the hero and through one of its tags
    // counts once.
    ActiveBuffsById buffs;
    const auto add = [&buffs](const platform::ActiveBuffs::Buffs& more) {
        for (const auto& buff : more) buffs[buff->buff_instance().instance_i_d()] = buff;
    };
    add(activeBuffs.GetBuffsForTarget(_id, now, true));
    for (const std::string& tag : Now()->Template->tags()) {
        add(activeBuffs.GetBuffsForTarget(tag, now, false));
    }
    // Both maps are sorted by id, so comparing their keys in order tells whether the same buffs
    // are active. The contents of the buffs aren't compared.
    if (!std::ranges::equal(buffs, *_activeBuffs.Latest(), {}, &ActiveBuffsById::value_type::first,
                            &ActiveBuffsById::value_type::first)) {
        _activeEffects = {};
        for (const auto& [id, buff] : buffs) _activeEffects.Add(buff->buff_instance());
        _activeBuffs.OnNext(std::move(buffs));
        _due.OnNext({});
    }

    // Granted tags are collected on every call, even if the active buffs are the same.
    // `GetDisplayTagsForMission` looks them up later.
    _grantedTagIDs.clear();
    for (const auto& buff : activeBuffs.GetBuffsForTarget(_id, now, false)) {
        if (buff->buff_instance().buff_data().type() !=
            CharactersGrantTagsBuffProvider::PROVIDER_TYPE) {
            continue;
        }
        const auto granted = zek::services::buffs::common::TryUnpack<GrantTagsBuff>(*buff);
        if (!granted) continue;
        _grantedTagIDs.insert(_grantedTagIDs.end(), granted->tags().begin(), granted->tags().end());
    }
    _missionGrantedTagIDs = std::move(missionGrantedTagIDs);
}

void CharacterWithState::Evaluate() {
    if (!Ready()) return;
    const auto self = weak_from_this().lock();  // an observer of the buffs may log out
    CharacterValues values = *Now();
    GatherGears(values);
    ResolveBuffs(values);
    // With the current level, `PreviewStats` uses the effects that were just resolved instead of
    // resolving them again.
    const CalculatedStats calculated = PreviewStats(values.LevelXP.Level);
    values.Stats = calculated.Stats.Totals();
    values.PowerIndex = calculated.PowerIndex;
    // Rounds to the nearest whole number, halves upwards: 1234.4 becomes 1234 and 1234.5 becomes
    // 1235.
    values.PowerLevel =
        economy::WholeQuantity(std::floor(calculated.PowerIndex.Total.ToFloat() + 0.5f));
    EvaluateRank(values);
    ++values.Revision;
    Publish(std::move(values));
}

void CharacterWithState::GatherGears(const CharacterValues& values) {
    _gearStats.clear();
    for (const auto& [socket, gear] : values.EquippedGears) {
        for (const GearStatValue& stat : gear->Now()->Stats) {
            _gearStats.emplace_back(stat.StatId(), stat.Total);
        }
    }
}

// Splits the buffs into four groups by origin, so that a change of gears, for example, doesn't
// cause the other groups to be resolved again.
void CharacterWithState::ResolveBuffs(const CharacterValues& values) {
    const auto& config = *values.Template;
    const auto within = [&values](const BuffTemplatesContainer& buffs) {
        // The pointer refers to a part of the template but shares ownership of the whole, so the
        // buffs stay valid after the hero gets another template.
        return BuffSource{{values.Template, &buffs}, nullptr, 0};
    };

    // If the template has no Oversurge, the buffs of the previous template stay in place.
    if (config.has_sig_ability_profile()) {
        std::vector<BuffSource> gates;
        for (const auto& gate : config.sig_ability_profile().sig_ability_level_gates()) {
            // Gates add up: with gates at 1, 3 and 5, an Oversurge of level 3 brings the buffs of
            // the first two.
            if (gate.level() <= values.OversurgeLevel)
                gates.push_back(within(gate.buffs_granted()));
        }
        Resolve(_sigAbilityBuffs, std::move(gates), values);
    }

    std::vector<BuffSource> own{within(config.buffs())};
    if (_additionalBuffs) own.push_back({_additionalBuffs, nullptr, 0});
    Resolve(_staticBuffs, std::move(own), values);

    std::vector<BuffSource> gears;
    for (const auto& [socket, gear] : values.EquippedGears) {
        const auto now = gear->Now();
        // The gear and its level go along, because `ResolveAt` resolves a gear's buffs by
        // themselves and at that level.
        gears.push_back({now->BuffTemplates, gear, now->LevelXP.Level});
    }
    Resolve(_gearBuffs, std::move(gears), values);

    std::vector<BuffSource> moves;
    for (const auto& move : {values.SpecialMove1, values.SpecialMove2}) {
        if (!move) continue;
        const auto known = std::ranges::find(config.special_moves(), move->SpecialMoveId,
                                             &SpecialMove::special_move_i_d);
        if (known == config.special_moves().end()) continue;
        for (const auto& milestone : known->buff_track().milestones()) {
            // Like the gates, all milestones up to the move's level count, not just the highest.
            if (milestone.level() <= move->Level) moves.push_back(within(milestone.buffs()));
        }
    }
    Resolve(_moveBuffs, std::move(moves), values);
}

void CharacterWithState::Resolve(BuffGroup& group, std::vector<BuffSource> sources,
                                 const CharacterValues& values) {
    std::erase_if(sources,
                  [](const BuffSource& source) { return source.Templates->templates().empty(); });
    // A group that failed is tried again each time, even with the same sources. An empty group has
    // nothing to resolve, so a new level or template doesn't matter to it.
    const bool isSame = sources == group.Sources && !group.HasFailed;
    if (isSame && (sources.empty() || (group.Template == values.Template &&
                                       group.Progression == values.Progression()))) {
        return;
    }
    const auto root = _root.lock();
    auto* const manager = root ? root->GetManagerOfType<platform::BuffsManager>() : nullptr;
    // Nothing has been recorded yet, so the next evaluation tries again.
    if (!manager) return;
    // `ResolveAt` reads the sources from the group, so they must be stored before the call. They
    // stay there after a failure, too.
    group.Sources = std::move(sources);
    group.Template = values.Template;
    group.Progression = values.Progression();

    const auto resolved = std::make_shared<BuffInstancesContainer>();
    group.HasFailed = !ResolveAt(group.Progression, values.TemplateID, group, *manager, *resolved);
    // If the hero's own buffs can't be resolved, keep the previous ones until they can.
    if (group.HasFailed && (&group == &_staticBuffs || &group == &_sigAbilityBuffs)) return;
    // For gears and special moves, a partial result is used: the buffs that failed are missing,
    // while the others take effect.
    group.Effects = {};
    for (const auto& buff : resolved->buffs()) group.Effects.Add(buff);
    group.Instances.OnNext(resolved);
}

// Adds the resolved buffs to `resolved`, batch by batch. A batch that fails is logged and skipped,
// so after a result of false, `resolved` may still hold the buffs of the others.
bool CharacterWithState::ResolveAt(const CharacterProgression& progression,
                                   const std::string& templateId, const BuffGroup& group,
                                   const platform::BuffsManager& manager,
                                   BuffInstancesContainer& resolved) {
    bool isComplete = true;
    for (auto source = group.Sources.begin(); source != group.Sources.end();) {
        // Resolve the buffs of each gear by themselves, and all others together.
        const GearPtr gear = source->Gear;
        platform::BuffTemplateResolutionContext context;
        CharactersTemplateSourceProvider::ApplyCharacterLevelToContext(context, templateId,
                                                                       progression);
        if (gear) GearsTemplateSourceProvider::ApplyGearLevelToContext(context, source->GearLevel);
        platform::BuffsManager::Templates templates;
        // A batch is a run of neighbours with the same gear; sources without a gear share null and
        // so form one batch. The first pass always matches, so `source` advances even if the batch
        // fails and the outer loop ends.
        for (; source != group.Sources.end() && source->Gear == gear; ++source) {
            for (const auto& buff : source->Templates->templates()) templates.push_back(&buff);
        }
        auto [instances, error] = manager.ResolveBuffTemplatesToBuffInstances(context, templates);
        if (error) {
            manager.Logger().Logf(platform::LogLevel::Error, group.Failure, error,
                                  gear ? gear->ID() : "");
            isComplete = false;
            continue;
        }
        for (auto& instance : instances) *resolved.add_buffs() = std::move(instance);
    }
    return isComplete;
}

// Calculates the stats that the hero would have at the level, without changing the hero. Active
// buffs count as they are; the four groups are resolved for that level if it isn't the current
// one.
CalculatedStats CharacterWithState::PreviewStats(int32_t level) const {
    const ValuesPtr now = Now();
    const BuffGroup* const groups[] = {&_staticBuffs, &_gearBuffs, &_moveBuffs, &_sigAbilityBuffs};
    // These must live until `CalculateStats` returns, since `buffs` may point to them.
    BuffEffects atLevel[std::size(groups)];
    std::vector<const BuffEffects*> buffs{&_activeEffects};
    for (const BuffGroup* const group : groups) buffs.push_back(&group->Effects);

    const auto root = _root.lock();
    const auto* const manager = root ? root->GetManagerOfType<platform::BuffsManager>() : nullptr;
    if (manager && level != now->LevelXP.Level) {
        CharacterProgression progression = now->Progression();
        // Just the hero's level is replaced: previewing level 11 for a hero at 10 keeps the levels
        // of the Oversurge and the special moves.
        progression.Level = level;
        for (size_t i = 0; i < std::size(groups); ++i) {
            BuffInstancesContainer resolved;
            // A group that can't be resolved completely for that level keeps its present effects,
            // as `buffs` still points to them.
            if (!ResolveAt(progression, now->TemplateID, *groups[i], *manager, resolved)) continue;
            for (const auto& buff : resolved.buffs()) atLevel[i].Add(buff);
            // The active effects take index 0, so group `i` is found at `i + 1`.
            buffs[i + 1] = &atLevel[i];
        }
    }
    return CalculateStats(level, *now->StatProfile, *_powerIndexProfile, _gearStats, buffs);
}

void CharacterWithState::FillPropertyMaps(
    std::map<std::string, base::FP>& fixedProperties,
    std::map<std::string, std::string>& stringProperties) const {
    // Entries that the caller's maps already hold under these keys are overwritten.
    for (const auto& [key, value] : _stringProperties) stringProperties[key] = value;
    for (const auto& [key, value] : _fixedProperties) fixedProperties[key] = value;
    CharacterUtils::AddProperties(Now()->Stats, fixedProperties);
}

std::string CharacterWithState::ToString() const {
    const auto now = Now();
    return _id + " " + now->TemplateID + " " + std::to_string(now->LevelXP.Level) + " " +
           std::to_string(now->LevelXP.XP) + " " + std::to_string(now->LevelGate);
}

// Lists the hero's own display tags first, then those granted by buffs and finally those granted
// for the mission. Without a `TagsManager`, the list ends after the hero's own.
CharacterTypes::Tags CharacterWithState::GetDisplayTagsForMission(
    const std::string& missionID) const {
    CharacterTypes::Tags all;
    const auto add = [&all](const auto& tag) {
        // Skips ids that the tag map doesn't know, for which the lookup gives null, and tags that
        // are already listed.
        if (tag && std::ranges::find(all, tag) == all.end()) all.push_back(tag);
    };
    std::ranges::for_each(Now()->DisplayTags, add);
    const auto root = _root.lock();
    const auto* const manager = root ? root->GetManagerOfType<platform::TagsManager>() : nullptr;
    if (!manager) return all;
    const auto tags = manager->TagMap();
    for (const std::string& id : _grantedTagIDs) add(tags.Find(id));
    if (!_missionGrantedTagIDs) return all;
    const auto granted = _missionGrantedTagIDs->find(missionID);
    if (granted == _missionGrantedTagIDs->end()) return all;
    for (const std::string& id : granted->second) add(tags.Find(id));
    return all;
}

}  // namespace heroes
