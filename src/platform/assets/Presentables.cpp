/*
 * Stores the presentables that are added to an object and searches them by type. A search is depth
 * first: the matching sources of a container, then the objects to which its sources refer, then
 * the presentables added to the object. It ends as soon as the visitor returns true, and that
 * result is passed up through all levels. `PresentablesSearch` holds the state of one search,
 * while the references themselves are resolved by `PresentableExpansionManager`.
 */
#include "platform/assets/Presentables.h"

#include <algorithm>
#include <unordered_set>

#include "platform/assets/PresentableExpansionManager.h"
#include "zek/assets/presentables/common/presentables.pb.h"

namespace platform {

using zek::assets::presentables::common::PresentableVisitor;

/// A search through a container and, with expansion, through the objects to which its presentables
/// refer.
struct PresentablesSearch {
    using PresentablesContainer = WithPresentablesContainer::PresentablesContainer;

    PresentablesSearch(const google::protobuf::Descriptor& type, const PresentableVisitor& visit)
        : _type(type), _visit(visit) {}

    // The asset comes before the added presentables, and `||` skips the latter once the visitor
    // has ended the search. If there is an asset, the added presentables are expanded whatever the
    // caller asked for; without one, the caller's flag decides.
    bool In(const WithPresentablesContainer& object, bool includeExpansion) {
        const auto* asset = object.PresentablesContainerFrom();
        return (asset && In(*asset, includeExpansion)) ||
               In(*object._dynamicPresentables, includeExpansion || asset);
    }

    // Each `insert` succeeds only the first time, and it happens before going deeper, so a
    // container that refers back to itself finds its own entry and the recursion ends.
    bool In(const PresentablesContainer& container, bool includeExpansion) {
        return (_searched.insert(&container).second && InSources(container)) ||
               (includeExpansion && _expanded.insert(&container).second &&
                InExpansionsOf(container));
    }

private:
    bool InSources(const PresentablesContainer& container) {
        return std::ranges::any_of(container.sources(), [&](const auto& source) {
            // The type is compared first, so the visitor isn't called for presentables of other
            // types.
            return source.has_data() && Is(source.data(), _type) && _visit(source.data());
        });
    }

    bool InExpansionsOf(const PresentablesContainer& container) {
        // Without a manager there are no providers, so no reference can be resolved.
        if (!PresentableExpansionManager::IsInitialized()) return false;
        for (const auto& source : container.sources()) {
            const auto& manager = PresentableExpansionManager::Instance();
            for (const auto& expanded : manager.GetExpandedContainers(source)) {
                _held.push_back(expanded);
                // Expansion stays on from here, so references are followed to any depth. What this
                // object leads to is visited before the next source.
                if (In(*expanded, true)) return true;
            }
        }
        return false;
    }

    // These are references to the caller's arguments, so a search must not outlive the call that
    // created it.
    const google::protobuf::Descriptor& _type;
    const PresentableVisitor& _visit;
    /// Objects may refer to each other in cycles and along several paths. Each container is visited
    /// only once.
    std::unordered_set<const PresentablesContainer*> _searched;
    // Separate from `_searched`, because a container may be reached first without expansion and
    // later with it. Its references must then still be followed, without listing its own
    // presentables again.
    std::unordered_set<const PresentablesContainer*> _expanded;
    /// Keeps the objects alive, so that no address is reused during the search.
    std::vector<PresentableExpansionManager::Container> _held;
};

bool VisitPresentables(const WithPresentablesContainer& container,
                       const google::protobuf::Descriptor& type, bool includeExpansion,
                       const PresentableVisitor& visit) {
    return PresentablesSearch(type, visit).In(container, includeExpansion);
}

// Created at once and never replaced, so the other methods use it without a null check.
WithPresentablesContainer::WithPresentablesContainer()
    : _dynamicPresentables(std::make_unique<PresentablesContainer>()) {}

// Defined here because the header only declares `PresentablesContainer`, and `unique_ptr` needs
// the complete type to delete it.
WithPresentablesContainer::~WithPresentablesContainer() = default;

// Counts the object's own sources of any type, including references, but not what those references
// lead to.
int WithPresentablesContainer::NumPresentables() const {
    return static_cast<int>(PresentableSources().size());
}

// The pointers lead into the asset and this object, so they are valid only as long as those
// containers keep their sources.
std::vector<const WithPresentablesContainer::ProviderTypeData*>
WithPresentablesContainer::PresentableSources() const {
    std::vector<const ProviderTypeData*> sources;
    const auto add = [&](const PresentablesContainer& container) {
        for (const auto& source : container.sources()) sources.push_back(&source);
    };
    if (const auto* asset = PresentablesContainerFrom()) add(*asset);
    add(*_dynamicPresentables);
    return sources;
}

int WithPresentablesContainer::AddPresentables(const google::protobuf::Message& presentable) {
    *_dynamicPresentables->add_sources()->mutable_data() =
        zek::assets::proto2any::common::Pack(presentable);
    return 1;
}

// Already packed, so it is copied as it is. This overload has to exist: the message is a protobuf
// message itself and would otherwise be packed a second time by the overload above.
int WithPresentablesContainer::AddPresentables(const ProviderTypeData& presentable) {
    *_dynamicPresentables->add_sources() = presentable;
    return 1;
}

int WithPresentablesContainer::AddPresentables(const PresentablesContainer& container) {
    // Goes to the range template in the header, which adds the sources one by one.
    return AddPresentables(container.sources());
}

int WithPresentablesContainer::AddPresentables(const WithPresentablesContainer& container) {
    // The list is complete before anything is added, so adding an object to itself copies its
    // sources once instead of chasing a growing list.
    const auto sources = container.PresentableSources();
    for (const auto* source : sources) AddPresentables(*source);
    return static_cast<int>(sources.size());
}

}  // namespace platform

namespace zek::assets::presentables::common {

bool VisitPresentables(const PresentablesContainer& container,
                       const google::protobuf::Descriptor& type, bool includeExpansion,
                       const PresentableVisitor& visit) {
    return platform::PresentablesSearch(type, visit).In(container, includeExpansion);
}

}  // namespace zek::assets::presentables::common
