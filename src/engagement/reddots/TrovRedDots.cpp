/*
 * Registers the sources and aggregates of the dots for the inbox, objectives, friends and roster,
 * and supplies a dot per objective category for display. RegisterAll sets the category order first
 * and then lets each family look up its manager; a family whose manager is missing is skipped with
 * a log entry. The factories capture raw pointers to those managers, which must therefore outlive
 * the subscriptions made through them. A factory receives the wanted key, so one can serve a whole
 * pattern.
 */
#include "engagement/reddots/TrovRedDots.h"

#include <algorithm>

#include "base/Exception.h"
#include "base/Text.h"
#include "engagement/bulletins/BulletinManager.h"
#include "engagement/reddots/RedDotSourceUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/core/Root.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/lists/ISocialListsManager.h"
#include "trov/assets/characters/common/characters.pb.h"

namespace engagement {

using economy::objectives::ObjectivePtr;
using economy::objectives::ObjectivesManager;
using platform::LogLevel;

RedDotKey RedDotKeys::ObjectivesTag(const std::string& tag) {
    return RedDotKey("pursuits.objectives.tag").Child(tag);
}

RedDotKey RedDotKeys::ObjectivesCategory(const std::string& categoryID) {
    return RedDotKey("pursuits.objectives.category").Child(categoryID);
}

namespace {

// The factories passed in here emit states without a category, so `category` is what their dots
// end up with. The options' other field keeps its default, so these dots can be muted.
void AddSource(RedDotManager& redDots, const RedDotKeyPattern& pattern,
               const RedDotCategory& category, RedDotSourceFactory factory) {
    redDots.RegisterSource(pattern, std::move(factory), {category}).Keep();
}

/// Returns the manager whose dots are to be registered, or null after logging that it is missing.
template <class T>
T* Find(RedDotManager& redDots, platform::Root& root, const char* family, const char* manager) {
    T* const found = root.GetManagerOfType<T>();
    if (!found) {
        redDots.Logger().Logf(LogLevel::Info, "{0} red dots skipped: this root has no {1}", family,
                              manager);
    }
    return found;
}

// An empty id leaves the visibility alone. If an id is given but the manager is missing, `false`
// is bound, so that the dots stay hidden rather than appear without the entitlement.
void BindVisibility(RedDotManager& redDots, platform::Root& root, const std::string& entitlement) {
    if (entitlement.empty()) return;
    const auto* const flags = root.GetManagerOfType<pursuits::EntitlementsManager>();
    if (!flags) {
        redDots.Logger().Logf(LogLevel::Error,
                              "red dots hidden: visibility entitlement \"{0}\" was requested but "
                              "this root has no EntitlementsManager",
                              entitlement);
    }
    redDots
        .BindVisibility(flags ? flags->ObserveEntitlementIsActive(entitlement)
                              : base::Return(false))
        .Keep();
}

void RegisterInbox(RedDotManager& redDots, platform::Root& root) {
    const auto* const inbox = Find<BulletinManager>(redDots, root, "inbox", "BulletinManager");
    if (!inbox) return;
    const auto add = [&](const char* key, const char* category, auto isActive) {
        // Captures by value, since the factory can run after this function has returned. Each new
        // bulletin list replaces the flags watched for the previous one.
        AddSource(redDots, key, category, [inbox, isActive](const RedDotKey&) {
            return RedDotSourceUtils::ObserveIDs(
                inbox->BulletinsAsObservable(),
                [](const BulletinPtr& bulletin) { return bulletin->ID(); }, isActive);
        });
    };
    add(RedDotKeys::InboxBulletinsClaim, RedDotCategories::Claim, [](const BulletinPtr& bulletin) {
        return bulletin->Changed().Select(std::mem_fn(&BulletinWithState::HasUnclaimedRewards));
    });
    // Bulletins with unclaimed rewards are left out, so that none counts in both dots. An unread
    // bulletin with a reward counts under claim, and moves here if the reward is claimed while it
    // is still unread.
    add(RedDotKeys::InboxBulletinsUnread, RedDotCategories::New, [](const BulletinPtr& bulletin) {
        return bulletin->Changed().Select([](const BulletinPtr& changed) {
            return !changed->Read() && !changed->HasUnclaimedRewards();
        });
    });
    redDots.RegisterAggregate(RedDotKeys::Inbox).Keep();
}

/// Emits a dot for the claimable objectives whose ids pass the test.
template <class F>
base::Observable<RedDotState> ObserveClaimable(const ObjectivesManager& objectives, F test) {
    return RedDotSourceUtils::ObserveIDs(
        objectives.ObjectivesAsObservable().Select([test](auto list) {
            // `list` is a copy, so the published list stays whole. Filtering comes before the
            // claim flags are requested, so only objectives that pass are watched.
            std::erase_if(list, [&](const ObjectivePtr& each) { return !test(each->ID()); });
            return list;
        }),
        [](const ObjectivePtr& each) { return each->ID(); },
        [](const ObjectivePtr& each) { return each->CanClaimAsObservable(); });
}

void RegisterObjectives(RedDotManager& redDots, platform::Root& root) {
    const auto* const objectives =
        Find<ObjectivesManager>(redDots, root, "objectives", "ObjectivesManager");
    if (!objectives) return;
    using ObjectivesRedDots::CategoryOf;
    AddSource(redDots, RedDotKeys::ObjectivesClaim, RedDotCategories::Claim,
              [objectives](const RedDotKey&) {
                  return ObserveClaimable(*objectives, [](const std::string&) { return true; });
              });
    // One source serves all categories. For "pursuits.objectives.category.daily" the last segment
    // is "daily", so the dot counts claimable objectives with ids such as "daily/1".
    AddSource(redDots, RedDotKeys::ObjectivesCategoryPattern, RedDotCategories::Claim,
              [objectives](const RedDotKey& key) {
                  return ObserveClaimable(*objectives,
                                          [category = key.LastSegment()](const std::string& id) {
                                              return CategoryOf(id) == category;
                                          });
              });
    // Tags belong to categories, not objectives, so the tag is first turned into category ids.
    // SelectSwitch does this again with each new category list and drops the subscriptions based
    // on the old one.
    AddSource(redDots, RedDotKeys::ObjectivesTagPattern, RedDotCategories::Claim,
              [objectives](const RedDotKey& key) {
                  return objectives->CategoriesAsObservable().SelectSwitch(
                      [objectives, tag = key.LastSegment()](const auto& categories) {
                          return ObserveClaimable(
                              *objectives,
                              [ids = ObjectivesRedDots::CategoryIDsWithTag(categories, tag)](
                                  const std::string& id) { return ids.contains(CategoryOf(id)); });
                      });
              });
    // ContributorsOf leaves out keys that only a wildcard covers, so the dots per category and per
    // tag don't add the same objectives again.
    redDots.RegisterAggregate(RedDotKeys::Objectives).Keep();
}

void RegisterFriends(RedDotManager& redDots, platform::Root& root) {
    const auto* const lists =
        Find<social::ISocialListsManager>(redDots, root, "friend", "social lists manager");
    if (!lists) return;
    AddSource(redDots, RedDotKeys::SocialFriendRequests, RedDotCategories::Action,
              [lists](const RedDotKey&) {
                  return RedDotSourceUtils::ObserveAllIDs(
                      lists->GetList(social::assets::lists::common::LIST_TYPE_INVITES)
                          ->MembersObservable(),
                      [](const social::MemberPtr& member) { return member->PlayerId(); });
              });
    redDots.RegisterAggregate(RedDotKeys::SocialFriends).Keep();
    redDots.RegisterAggregate(RedDotKeys::Social).Keep();
}

void RegisterRoster(RedDotManager& redDots, platform::Root& root) {
    const auto* const roster =
        Find<heroes::CharactersManager>(redDots, root, "roster", "CharactersManager");
    if (!roster) return;
    redDots
        .RegisterAcknowledgeable(
            RedDotKeys::RosterCharactersNew,
            [roster](const RedDotKey&) {
                // Emits the candidates, including an empty list; which of them were already seen
                // isn't decided here. The template's flag is read when the list arrives, so a hero
                // that was left out is considered again only with the next list.
                return roster->CharactersAsObservable().Select([](const auto& heroes) {
                    std::vector<std::string> ids;
                    for (const auto& hero : heroes) {
                        if (!hero->Now()->Template->exclude_from_newly_acquired_red_dot()) {
                            ids.push_back(hero->ID());
                        }
                    }
                    return ids;
                });
            },
            {.Category = RedDotCategories::New, .Prune = false, .MaxEntries = 0})
        .Keep();
    redDots.RegisterAggregate(RedDotKeys::RosterCharacters).Keep();
    redDots.RegisterAggregate(RedDotKeys::Roster).Keep();
}

}  // namespace

// The order must be set before the sources are added, because the registry refuses a source whose
// category has no rank.
void TrovRedDotSetup::RegisterAll(RedDotManager& redDots, platform::Root& root,
                                  const std::string& visibilityEntitlementID) {
    redDots.ConfigureCategories(RedDotCategories::DefaultOrder());
    BindVisibility(redDots, root, visibilityEntitlementID);
    RegisterInbox(redDots, root);
    RegisterObjectives(redDots, root);
    RegisterFriends(redDots, root);
    RegisterRoster(redDots, root);
}

// "daily/1" gives "daily". Without a slash, `find` returns npos and the whole id is the category.
std::string ObjectivesRedDots::CategoryOf(const std::string& objectiveID) {
    return objectiveID.substr(0, objectiveID.find('/'));
}

std::set<std::string> ObjectivesRedDots::CategoryIDsWithTag(
    const ObjectivesManager::CategoryList& categories, const std::string& tag) {
    std::set<std::string> ids;
    for (const auto& category : categories) {
        const auto tags = category->Tags();
        // Tags match regardless of case, whereas category ids are compared exactly.
        if (std::ranges::any_of(
                tags, [&](const std::string& each) { return base::EqualsIgnoreCase(each, tag); })) {
            ids.insert(category->ID());
        }
    }
    return ids;
}

base::Observable<std::vector<ObjectivesRedDots::ObjectiveCategoryDot>>
ObjectivesRedDots::ObserveCategoryDots(RedDotManager& redDots,
                                       const ObjectivesManager& objectives) {
    using Dots = std::vector<ObjectiveCategoryDot>;
    // `categories` is taken by value so that it can be sorted, by order and then by id to settle
    // ties. `redDots` is held by reference and must outlive the subscription.
    return objectives.CategoriesAsObservable().SelectSwitch([&redDots](auto categories) {
        std::ranges::stable_sort(categories, {}, [](const auto& category) {
            return std::pair(category->Order(), category->ID());
        });
        std::vector<base::Observable<ObjectiveCategoryDot>> rows;
        for (const auto& category : categories) {
            const std::string& id = category->ID();
            // An id that can't form a key costs only its own row. Without the catch, one such id
            // would prevent the whole list.
            try {
                rows.push_back(redDots.Observe(RedDotKeys::ObjectivesCategory(id))
                                   .Select([id](const RedDotState& state) {
                                       return ObjectiveCategoryDot{id, state};
                                   }));
            } catch (const base::ArgumentError&) {
                redDots.Logger().Logf(LogLevel::Warn,
                                      "objective category \"{0}\" cannot be a red dot key "
                                      "segment, so it gets no dot",
                                      id);
            }
        }
        // CombineLatest has nothing to combine without rows, so an empty list is emitted
        // explicitly to replace the rows of the previous categories.
        return rows.empty() ? base::Return(Dots()) : base::CombineLatest(rows);
    });
}

}  // namespace engagement
