/*
 * Turns each load of environment assets into a new map of Environment objects and derives from it
 * the arenas and labels required for PvP. Until the first load the map is an empty optional:
 * observables and tasks wait for it, TryGetEnvironment throws, and the availability lists are
 * empty. A refresh asks the provider about each arena and writes the answer into the shared
 * object, which tells its own subscribers. The next load carries these answers over by id.
 */
#include "platform/catalogs/EnvironmentsManager.h"

#include <algorithm>

namespace platform {
namespace {

// Both parameters are taken by value, so the coroutine keeps the arena and the provider alive
// while it waits for the answer.
base::Task<> Refresh(EntityPtr<Environment> environment,
                     EnvironmentsManager::IsEnvironmentAvailable isAvailable) {
    // An empty provider isn't called and means that the arena is available.
    environment->SetAvailable(!isAvailable || co_await isAvailable(*environment));
}

}  // namespace

base::Observable<std::shared_ptr<const Environment>> Environment::Changed() const {
    // The lambda holds a shared pointer, so the observable keeps the arena alive. The arena must
    // already be owned by a shared_ptr, or shared_from_this throws.
    return _isAvailable.Select([self = shared_from_this()](bool) { return self; });
}

void EnvironmentsManager::Init() {
    _environmentAssets.emplace(*this);
    _subscription = _environmentAssets->AllById().Subscribe([this](const auto& assets) {
        const Environments earlier = _environments.Value().value_or(Environments());
        EnvironmentList environments;
        for (const auto& asset : assets.Entities()) {
            // The asset inside an Environment can't be replaced, so each load creates new objects.
            // Without this lookup, a load would make unavailable arenas available again.
            const auto known = earlier.Find(asset->i_d());
            environments.push_back(
                std::make_shared<const Environment>(asset, !known || known->IsAvailable()));
        }
        // Set before publishing, so a subscriber that calls RefreshAvailability in response isn't
        // turned away.
        _refreshRequired = true;
        _environments.OnNext(Environments(assets.Ids(), std::move(environments)));
    });
}

base::Task<> EnvironmentsManager::Shut() {
    _subscription.End();
    co_return;
}

base::Observable<EnvironmentsManager::Environments>
EnvironmentsManager::EnvironmentMapAsObservable() const {
    return _environments.SelectNotNull([](const auto& environments) { return environments; });
}

base::Observable<EnvironmentsManager::EnvironmentList>
EnvironmentsManager::EnvironmentsAsObservable() const {
    return EnvironmentMapAsObservable().Select(
        [](const Environments& environments) { return environments.Entities(); });
}

base::Task<EnvironmentsManager::Environments> EnvironmentsManager::GetEnvironments() const {
    return base::FirstAsync(EnvironmentMapAsObservable());
}

EntityPtr<Environment> EnvironmentsManager::TryGetEnvironment(const std::string& id) const {
    const auto environments = _environments.Latest();
    if (!*environments) throw base::InvalidOperationError("Environments have not been loaded");
    return (*environments)->Find(id);
}

base::Observable<EnvironmentsManager::EnvironmentList>
EnvironmentsManager::RequiredForPvPEnvironmentsAsObservable() const {
    return EnvironmentsAsObservable()
        .Select([](EnvironmentList environments) {
            std::erase_if(environments,
                          [](const auto& each) { return !each->Asset->required_for_p_v_p(); });
            return environments;
        })
        .DistinctUntilChanged([](const EnvironmentList& a, const EnvironmentList& b) {
            // Compares ids, because each load creates new objects and comparing pointers would
            // publish after every load.
            return std::ranges::equal(a, b, {}, &Environment::ID, &Environment::ID);
        });
}

base::Observable<EnvironmentsManager::Labels> EnvironmentsManager::RequiredPvPLabelsAsObservable(
    Labels extra) const {
    // Another set of arenas can still give the same labels, for example when a second arena with
    // the label sea becomes required. The last step holds such a repeat back.
    return RequiredForPvPEnvironmentsAsObservable()
        .Select([extra = std::move(extra)](const EnvironmentList& environments) {
            Labels labels;
            const auto add = [&labels](const std::string& label) {
                if (!label.empty() && std::ranges::find(labels, label) == labels.end()) {
                    labels.push_back(label);
                }
            };
            for (const auto& each : environments) add(each->Asset->addressable_label());
            std::ranges::for_each(extra, add);
            return labels;
        })
        .DistinctUntilChanged();
}

base::Task<EnvironmentsManager::Labels> EnvironmentsManager::RequiredPvPLabels(Labels extra) const {
    return base::FirstAsync(RequiredPvPLabelsAsObservable(std::move(extra)));
}

void EnvironmentsManager::SetAvailabilityProvider(IsEnvironmentAvailable provider) {
    _availabilityProvider.OnNext(std::move(provider));
    _refreshRequired = true;
}

base::Task<> EnvironmentsManager::RefreshAvailability(bool force) {
    if (!_refreshRequired && !force) co_return;
    // Cleared before the first wait, so arenas or a provider that arrive meanwhile set it again
    // and aren't forgotten.
    _refreshRequired = false;
    // The manager may be destroyed before the arenas have loaded.
    const auto provider = _availabilityProvider;
    // After this wait, the code uses only its locals and no member of the manager.
    const Environments environments = co_await GetEnvironments();
    const IsEnvironmentAvailable isAvailable = provider.Value();
    std::vector<base::Task<>> answers;
    for (const auto& environment : environments.Entities()) {
        answers.push_back(Refresh(environment, isAvailable));
    }
    co_await base::WhenAll(std::move(answers));
}

EnvironmentsManager::EnvironmentList EnvironmentsManager::WithAvailability(bool isAvailable) const {
    EnvironmentList environments = _environments.Value().value_or(Environments()).Entities();
    std::erase_if(environments,
                  [&](const auto& each) { return each->IsAvailable() != isAvailable; });
    return environments;
}

}  // namespace platform
