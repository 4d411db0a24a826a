/*
 * Turns a hero's config and levels into what screens list: abilities, Oversurge levels and special
 * moves, along with team checks, price ids and property maps. Buffs take one of two paths. Without
 * a hero's levels they are shown as templates; with them, `Resolve` puts the levels into a context
 * and has the templates resolved to instances, using a second context if other levels are
 * proposed. Both paths pass through `Shown` and end in ability categories or in a list of levels.
 * A failed preview gives an empty or null result, not a partial one.
 */
#include "heroes/roster/CharacterUtils.h"

#include <algorithm>
#include <limits>
#include <set>

#include "heroes/roster/CharacterSourceProviders.h"
#include "heroes/schemas/Characters.h"
#include "platform/assets/Fixed.h"
#include "platform/assets/Presentables.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "trov/services/characters/common/v1/characters_codegen.pb.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace heroes {

using namespace trov::assets::characters::common;
using trov::assets::trovpresentables::client::AbilityTagsPresentable;
using trov::assets::trovpresentables::client::TagsPresentable;
using BuffTemplatesContainer = zek::assets::buffs::common::BuffTemplatesContainer;
using zek::assets::presentables::common::presentables::OrderPresentable;

std::string OversurgeAbilities::Name() const {
    // The qualification is needed here and in the similar methods below: inside the class, plain
    // `Name` would find the member, which hides the free function.
    return zek::assets::presentables::common::presentables::Name(AbilityProfile->presentable());
}

std::string OversurgeAbilities::Description() const {
    return zek::assets::presentables::common::presentables::Description(
        AbilityProfile->presentable());
}

std::string OversurgeAbilities::Icon() const { return AbilityProfile->presentable().icon(); }

int32_t SpecialMoveBuffs::MaxLevel() const { return Asset->buff_track().max_level(); }

std::string SpecialMoveBuffs::Name() const {
    return trov::assets::characters::common::Name(*Asset);
}

std::string SpecialMoveBuffs::Description() const {
    return trov::assets::characters::common::Description(*Asset);
}

std::string SpecialMoveBuffs::Icon() const {
    return trov::assets::characters::common::Icon(*Asset);
}

namespace CharacterUtils {

namespace {

// Heroes below this rarity may appear on a team any number of times under the same name.
constexpr int uniqueNameMinRarity = 2;

bool CountsTowardUniqueNames(const Template& hero) { return hero.rarity() >= uniqueNameMinRarity; }

bool IsAction(const platform::TagWithState& tag) {
    // A tag without a category is never an action. Otherwise one matching metadata entry is
    // enough.
    return tag.Category && std::ranges::count(tag.Category->metadata(),
                                              CharacterConstants::ActionCategoryMetadata) > 0;
}

CharacterAbility ToAbility(const platform::TagsManager::Tags& tags,
                           std::shared_ptr<const platform::IBuffPresentation> buff) {
    CharacterAbility ability;
    if (const auto shown = TryGetPresentable<TagsPresentable>(buff->Presentables())) {
        for (const std::string& id : shown->tags()) {
            const auto tag = tags.Find(id);
            if (!tag) continue;
            // The first action tag becomes the ability's action, and further ones are dropped
            // instead of being listed with the other tags. If slam and dash are actions, the tags
            // slam, fire, dash give the action slam and the tag list {fire}.
            if (!IsAction(*tag)) {
                ability.Tags.push_back(tag);
            } else if (!ability.Action) {
                ability.Action = tag;
            }
        }
    }
    if (const auto shown = TryGetPresentable<AbilityTagsPresentable>(buff->Presentables())) {
        for (const int type : shown->tag_types()) {
            ability.AbilityTags.push_back(
                static_cast<trov::assets::trovpresentables::client::AbilityTagType>(type));
        }
    }
    // Moved last, because the presentables above are read through `buff`.
    ability.Buff = std::move(buff);
    return ability;
}

/// Returns the buffs of a container, except those that are invisible and have no name.
template <class Container, class Buffs>
BuffPresentations Shown(std::shared_ptr<const Container> container, const Buffs& buffs) {
    auto shown = platform::BuffPresentations(std::move(container), buffs);
    // Both conditions must hold for removal: a hidden buff with a name stays, and so does a
    // visible one without a name.
    std::erase_if(shown,
                  [](const auto& buff) { return !buff->IsVisible() && buff->Name().empty(); });
    return shown;
}

/// Resolves a hero's buffs to their actual values. If a preview fails, the error is logged and the
/// result is nullopt.
std::optional<BuffPresentations> Resolve(platform::IBuffTemplateResolver& resolver,
                                         const std::string& templateId,
                                         const BuffTemplatesContainer& buffs,
                                         const CharacterProgression& current,
                                         const CharacterProgression* proposed,
                                         const char* failure) {
    const auto contextOf = [&templateId](const CharacterProgression& progression) {
        platform::BuffTemplateResolutionContext context;
        CharactersTemplateSourceProvider::ApplyCharacterLevelToContext(context, templateId,
                                                                       progression);
        return context;
    };
    auto now = contextOf(current);
    // Without a proposal this context stays empty and isn't passed to the resolver.
    auto then = proposed ? contextOf(*proposed) : platform::BuffTemplateResolutionContext();
    auto [instances, error] =
        proposed
            ? resolver.ResolvePreviewBuffTemplateContainerToBuffInstanceContainer(now, then, buffs)
            : resolver.ResolveBuffTemplateContainerToBuffInstanceContainer(now, buffs);
    // Only a preview can end in nullopt. For current levels alone, the instances that came back
    // are used even if an error came with them.
    if (error && proposed) {
        resolver.Logger().Logf(platform::LogLevel::Error, failure, error);
        return std::nullopt;
    }
    // The instances move into shared storage before their buffs are taken, so that `buffs()`
    // refers to the container that is handed to `Shown` and not to the local one.
    const auto container = std::make_shared<const decltype(instances)>(std::move(instances));
    return Shown(container, container->buffs());
}

/// Returns the levels that grant buffs, for a hero who has reached `level`. Returns nullopt if a
/// preview fails.
template <class Levels, class F>
std::optional<std::vector<AbilityLevel>> ShowLevels(platform::IBuffTemplateResolver* resolver,
                                                    const TemplatePtr& config, const Levels& levels,
                                                    F buffsOf, int32_t level,
                                                    const CharacterProgression* current,
                                                    const CharacterProgression* proposed,
                                                    const char* failure) {
    std::vector<AbilityLevel> shown;
    for (const auto& one : levels) {
        // This reference holds only until the next `emplace_back`, so it must not be kept beyond
        // its round of the loop.
        AbilityLevel& next = shown.emplace_back();
        next.Level = one.level();
        next.Unlocked = level >= one.level();
        // `buffsOf` has to return a reference into the config. The templates are passed on with
        // `config` as their container, which wouldn't be true of a temporary copy.
        const BuffTemplatesContainer& buffs = buffsOf(one);
        // Locked levels show their templates, as do all levels when there is no resolver or no
        // hero. With level 3 and gates at 1, 3 and 5, the first two are resolved and the last
        // shows templates. A proposal doesn't unlock anything, since `level` comes from the
        // current progression.
        if (!resolver || !current || !next.Unlocked) {
            next.Buffs = Shown(config, buffs.templates());
            continue;
        }
        auto resolved = Resolve(*resolver, config->i_d(), buffs, *current, proposed, failure);
        // One failed preview discards the levels gathered so far, so a list never mixes previews
        // with gaps.
        if (!resolved) return std::nullopt;
        next.Buffs = *std::move(resolved);
    }
    return shown;
}

}  // namespace

// Heroes that count are compared by name key, so two different templates with the same name also
// clash. `insert` reports false for a name already seen, which ends the check. An empty team is
// valid, and no pointer in the team may be null.
bool IsValidTeamComposition(const std::vector<ICharacterPtr>& team) {
    std::set<std::string> names;
    return std::ranges::all_of(team, [&names](const ICharacterPtr& hero) {
        const auto config = hero->Template();
        return !CountsTowardUniqueNames(*config) || names.insert(config->name_key()).second;
    });
}

bool IsDuplicateLegendOnTeam(const ICharacter& character, const std::vector<ICharacterPtr>& team) {
    const auto config = character.Template();
    return CountsTowardUniqueNames(*config) &&
           std::ranges::any_of(team, [&](const ICharacterPtr& other) {
               const auto others = other->Template();
               // Comparing ids keeps a hero who is already on the team from counting as their own
               // duplicate.
               return CountsTowardUniqueNames(*others) && other->ID() != character.ID() &&
                      others->name_key() == config->name_key();
           });
}

std::map<std::string, std::string> NewCharacterContext(const std::string& characterId) {
    return {{"cid", characterId}};
}

// The id is built from the template, not from the hero's own ID, so all heroes of one template
// share a price id.
std::string GetGharacterPriceId(const ICharacter& character) {
    return character.TemplateID() + "/base";
}

std::string FormatSpecialMovePriceId(const std::string& specialMoveId) {
    return "specialmove/" + specialMoveId + "/level";
}

void WalkStats(const trov::services::characters::common::v1::Stats& stats,
               const std::function<void(const std::string&, base::FP)>& callback) {
    // `HeroStats()` doesn't contain the ratings, so the index into the stat table starts behind
    // them. It then advances in step with the loop, which relies on both listing the stats in the
    // same order.
    size_t place = MainStatCount;
    for (const HeroStat& stat : HeroStats()) {
        const StatFields& fields = CharacterConstants::Stats()[place++];
        const auto& value = (stats.*stat.InStats)();
        const auto total = Total(value);
        // Each stat leads to two calls, the base first and then the total. The bonus is not
        // reported by itself.
        callback(fields.Base, ToFP(value.base()));
        callback(fields.Total, ToFP(total));
    }
}

std::vector<CharacterStat> ListStats(const platform::StatTypesManager::StatTypeMap& statTypes,
                                     const StatTotals& totals) {
    std::vector<CharacterStat> stats;
    for (size_t i = 0; i < totals.size(); ++i) {
        const auto type = statTypes.Find(CharacterConstants::Stats()[i].StatTypeId);
        // Stats whose type isn't in the map are left out, so positions in the result can't be used
        // as a `CharacterStatId`.
        if (type) stats.push_back({type, totals[i]});
    }
    return stats;
}

// Buffs with the same name form one category. Categories are sorted by the lowest order among
// their buffs, and the buffs within each by their own order; the stable sorts leave ties in input
// order. For A with order 5, B with 3 and another A with 1, category A comes first because of its
// 1, listing the second A before the first, and B follows.
std::vector<CharacterAbilityCategory> GroupBuffsInOrder(const platform::TagsManager::Tags& tags,
                                                        const BuffPresentations& buffs) {
    const auto orderOf = [](const platform::IBuffPresentation& buff) {
        const auto order = TryGetPresentable<OrderPresentable>(buff.Presentables());
        // Buffs without an order go last, as do categories in which no buff has one.
        return order ? order->order() : std::numeric_limits<int32_t>::max();
    };
    std::vector<std::pair<int32_t, std::shared_ptr<const platform::IBuffPresentation>>> ordered;
    for (const auto& buff : buffs) ordered.emplace_back(orderOf(*buff), buff);

    struct Group {
        std::string Name;
        int32_t Order;
        decltype(ordered) Buffs;
    };
    std::vector<Group> groups;
    for (const auto& [order, buff] : ordered) {
        const std::string name = buff->Name();
        auto group = std::ranges::find(groups, name, &Group::Name);
        // Inserting may reallocate the vector, so the iterator is replaced by the returned one and
        // searched for anew for each buff.
        if (group == groups.end()) group = groups.insert(group, {name, order, {}});
        group->Order = std::min(group->Order, order);
        group->Buffs.emplace_back(order, buff);
    }
    std::ranges::stable_sort(groups, {}, &Group::Order);

    std::vector<CharacterAbilityCategory> categories;
    for (Group& group : groups) {
        std::ranges::stable_sort(group.Buffs, {}, [](const auto& entry) { return entry.first; });
        CharacterAbilityCategory& category = categories.emplace_back();
        category.Category = group.Name;
        for (const auto& [order, buff] : group.Buffs) {
            const std::string icon = buff->Icon();
            // Buffs of a category often share an icon, so each icon is kept once, at its first
            // appearance.
            if (!icon.empty() && std::ranges::count(category.Icons, icon) == 0) {
                category.Icons.push_back(icon);
            }
            // `Abilities` and `Buffs` grow together: entries at the same index belong to the same
            // buff.
            category.Abilities.push_back(ToAbility(tags, buff));
            category.Buffs.push_back(buff);
        }
    }
    return categories;
}

// Shows the templates as they stand in the config, with no levels applied, so it needs no buffs
// manager. The tags manager, however, is required.
std::vector<CharacterAbilityCategory> GetAbilitiesByOrder(const TemplatePtr& config,
                                                          platform::Root& root) {
    return GroupBuffsInOrder(root.MustGetManagerOfType<platform::TagsManager>().TagMap(),
                             Shown(config, config->buffs().templates()));
}

std::vector<CharacterAbilityCategory> GetAbilitiesByOrder(const TemplatePtr& config,
                                                          platform::Root& root,
                                                          const CharacterProgression& current,
                                                          const CharacterProgression* proposed) {
    auto* const buffs = root.GetManagerOfType<platform::BuffsManager>();
    auto* const tags = root.GetManagerOfType<platform::TagsManager>();
    // A missing manager gives the same empty list as a failed preview or a hero without buffs, so
    // callers can't tell these cases apart.
    if (!buffs || !tags) return {};
    const auto resolved =
        Resolve(*buffs, config->i_d(), config->buffs(), current, proposed,
                "Failed to resolve character ability buff templates to instances, ex: {0}");
    return resolved ? GroupBuffsInOrder(tags->TagMap(), *resolved)
                    : std::vector<CharacterAbilityCategory>();
}

std::shared_ptr<const OversurgeAbilities> GetOversurgeAbilities(
    platform::IBuffTemplateResolver* resolver, const TemplatePtr& config,
    const CharacterProgression* current, const CharacterProgression* proposed) {
    // Null means either that the config has no such profile or, further down, that a preview
    // failed.
    if (!config->has_sig_ability_profile()) return nullptr;
    const SigAbilityProfile& profile = config->sig_ability_profile();
    // Without a hero the level is 0, which leaves gates from level 1 upward locked.
    const int32_t level = current ? current->OversurgeLevel : 0;
    auto levels = ShowLevels(
        resolver, config, profile.sig_ability_level_gates(),
        [](const SigAbilityLevelGate& gate) -> const auto& { return gate.buffs_granted(); }, level,
        current, proposed,
        "Failed to resolve character oversurge buff templates to instances, ex: {0}");
    if (!levels) return nullptr;
    const auto shown = std::make_shared<OversurgeAbilities>();
    shown->AbilityProfile = {config, &profile};
    shown->Level = level;
    shown->Levels = *std::move(levels);
    return shown;
}

std::shared_ptr<const SpecialMoveBuffs> GetSpecialMove(platform::IBuffTemplateResolver* resolver,
                                                       const TemplatePtr& config,
                                                       const std::string& specialMoveId,
                                                       const CharacterProgression* current,
                                                       const CharacterProgression* proposed) {
    const auto moves = GetOwnableSpecialMoves(config);
    const auto move = std::ranges::find_if(moves, [&specialMoveId](const auto& one) {
        return one->special_move_i_d() == specialMoveId;
    });
    // The search covers ownable moves only, so an existing move that can't be owned gives null
    // just like an unknown id. So does a move without a buff track.
    if (move == moves.end() || !(*move)->has_buff_track()) return nullptr;
    int32_t level = 0;
    if (current) {
        const auto known = current->SpecialMoves.find(specialMoveId);
        // A move missing from the hero's progression keeps level 0 and is still returned, with its
        // milestones from level 1 upward locked.
        if (known != current->SpecialMoves.end()) level = known->second;
    }
    auto levels = ShowLevels(
        resolver, config, (*move)->buff_track().milestones(),
        [](const auto& milestone) -> const auto& { return milestone.buffs(); }, level, current,
        proposed, "Failed to resolve special move buff templates to instances, ex: {0}");
    if (!levels) return nullptr;
    const auto shown = std::make_shared<SpecialMoveBuffs>();
    shown->Asset = *move;
    shown->Level = level;
    shown->Levels = *std::move(levels);
    return shown;
}

std::vector<std::shared_ptr<const SpecialMove>> GetOwnableSpecialMoves(const TemplatePtr& config) {
    std::vector<std::shared_ptr<const SpecialMove>> moves;
    for (const SpecialMove& move : config->special_moves()) {
        // Each pointer refers to a move inside the config but shares ownership of the whole
        // config. Nothing is copied, and the moves stay valid after the caller releases `config`.
        if (move.ownable()) moves.emplace_back(config, &move);
    }
    return moves;
}

void AddProperties(const Template& config, std::map<std::string, base::FP>& fixedProperties,
                   std::map<std::string, std::string>& stringProperties) {
    // Each attribute goes into exactly one of the maps, depending on whether it holds a number. An
    // entry already stored there under the same key is overwritten, so the last writer wins.
    for (const CustomAttribute& attribute : config.custom_profile().attributes()) {
        if (attribute.has_number()) {
            fixedProperties[attribute.key()] = ToFP(attribute.number());
        } else {
            stringProperties[attribute.key()] = attribute.string();
        }
    }
}

void AddProperties(const StatTotals& stats, std::map<std::string, base::FP>& fixedProperties) {
    for (size_t i = 0; i < stats.size(); ++i) {
        const StatFields& fields = CharacterConstants::Stats()[i];
        // Only totals are available here, so the base key receives the total too: a might of 120
        // sets both "mightBase" and "mightTotal" to 120. No bonus key is written.
        fixedProperties[fields.Base] = fixedProperties[fields.Total] = stats[i];
    }
}

}  // namespace CharacterUtils
}  // namespace heroes
