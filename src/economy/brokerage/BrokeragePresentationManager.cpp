/*
 * Turns costs and rewards into presentation entries by asking registered objects. An entry's
 * quantity comes from its fixed value or a parameter provider, then buffs and the multiplier are
 * applied. The first provider of its type to answer creates the presentation, and enrichers add
 * presentables to it. The list version runs this for one entry after another, and the step version
 * merges its result. `Init` must run before conversions can take active buffs or workflows into
 * account; `Shut` ends the buff updates.
 */
#include "economy/brokerage/BrokeragePresentationManager.h"

#include <algorithm>

#include "base/Operators.h"
#include "economy/brokerage/WorkflowPresentation.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "platform/services/WorkflowsManager.h"

namespace economy {

namespace {

// Compares addresses, not values, and keeps the order of registration, which is the order in which
// the objects are asked.
template <class T>
void AddOnce(std::vector<T*>& list, T& item) {
    if (std::ranges::find(list, &item) == list.end()) list.push_back(&item);
}

}  // namespace

// The buff list starts out empty rather than null, because conversions dereference it even if
// there is no `BuffsManager`.
BrokeragePresentationManager::BrokeragePresentationManager(platform::Root& root)
    : Manager(root, "brokerage_presentation"),
      MissingPresentationEntry(std::make_shared<StandardPresentationEntry>(nullptr, "", 0)),
      _buffs(std::make_shared<const BrokerageBuffList>()) {}

BrokeragePresentationManager::~BrokeragePresentationManager() = default;

void BrokeragePresentationManager::Init() {
    if (const auto* workflows = Root().GetManagerOfType<platform::WorkflowsManager>()) {
        _workflows = std::make_unique<WorkflowPresentation>(*workflows);
        RegisterBrokeragePresentationProvider(WorkflowPresentation::BrokerType, *_workflows);
    }
    if (const auto* buffs = Root().GetManagerOfType<platform::BuffsManager>()) {
        _activatedBuffs =
            std::make_unique<ActiveBuffsPresentation>(*buffs, MissingPresentationEntry);
        RegisterBrokeragePresentationProvider(ActiveBuffsPresentation::BrokerType,
                                              *_activatedBuffs);
        _buffSubscription = buffs->ActiveBuffsAsObservable().Subscribe(
            [this](const std::shared_ptr<platform::ActiveBuffs>& active) {
                const auto rebuild = [this, set = active.get()] {
                    _buffs.OnNext(
                        std::make_shared<const BrokerageBuffList>(BrokerageBuffsOf(*set)));
                };
                // Publishes the new set's buffs at once; afterwards each start or expiry builds
                // the list again.
                rebuild();
                _buffChanged =
                    base::Merge(active->BuffStartedObservable(), active->BuffExpiredObservable())
                        .Subscribe(rebuild);
            });
    }
}

base::Task<> BrokeragePresentationManager::Shut() {
    // This one ends first, because its callback could otherwise set `_buffChanged` again.
    _buffSubscription.End();
    _buffChanged.End();
    co_return;
}

void BrokeragePresentationManager::RegisterBrokeragePresentationProvider(
    const std::string& type, IBrokeragePresentationProvider& provider) {
    AddOnce(_providers[type], provider);
}

void BrokeragePresentationManager::UnregisterBrokeragePresentationProvider(
    IBrokeragePresentationProvider& provider) {
    // A provider may serve several types. A type's list stays even when it becomes empty, so its
    // entries then convert to nullopt, not to the placeholder.
    for (auto& [type, providers] : _providers) std::erase(providers, &provider);
}

void BrokeragePresentationManager::RegisterPresentableEnricher(
    IBrokerageEntryPresentableEnricher& enricher) {
    AddOnce(_allTypeEnrichers, enricher);
}

void BrokeragePresentationManager::RegisterPresentableEnricher(
    const std::string& type, IBrokerageEntryPresentableEnricher& enricher) {
    AddOnce(_enrichersByType[type], enricher);
}

void BrokeragePresentationManager::UnregisterPresentableEnricher(
    IBrokerageEntryPresentableEnricher& enricher) {
    for (auto& [type, enrichers] : _enrichersByType) std::erase(enrichers, &enricher);
    std::erase(_allTypeEnrichers, &enricher);
}

void BrokeragePresentationManager::RegisterParameterProvider(
    const std::string& name, IBrokerageParameterProvider& provider) {
    _parameterProviders[name] = &provider;
}

void BrokeragePresentationManager::UnregisterParameterProvider(
    IBrokerageParameterProvider& provider) {
    std::erase_if(_parameterProviders,
                  [&](const auto& named) { return named.second == &provider; });
}

// A curve counts only with a parameter name and a context; otherwise the fixed quantity applies.
// Once these are given, a missing provider or an unknown value gives 0, not the fixed quantity.
// With a fixed quantity of 7 and a curve that yields 30 at level 3, the result is 30 for level 3,
// 7 without a context and 0 for an empty one.
double BrokeragePresentationManager::QuantityOf(
    const IBrokerageEntry& entry, const std::optional<BrokerageContext>& context) const {
    const std::string& parameter = entry.ParameterProvider();
    if (!entry.QCurve() || parameter.empty() || !context) return entry.Q();
    const auto found = _parameterProviders.find(parameter);
    if (found == _parameterProviders.end()) return 0;
    return found->second->TryGetQuantity(entry, *context, parameter).value_or(0);
}

// An exception from a provider or enricher passes through to the caller; nothing is caught here.
base::Task<BrokeragePresentationManager::Result>
BrokeragePresentationManager::ConvertToPresentation(BrokerageEntryPtr entry,
                                                    std::optional<BrokerageContext> context,
                                                    double multiplier,
                                                    BrokerBuffPresentationConfig buffs) {
    if (!entry) co_return std::nullopt;
    const auto hold = Hold();
    const auto known = _providers.find(entry->Type());
    if (known == _providers.end()) {
        Logger().Logf(platform::LogLevel::Warn, "No provider presents entries of the type \"{0}\"",
                      entry->Type());
        const auto missing = MissingPresentationEntry->Copy();
        // Uses the fixed quantity, so a parameter curve has no effect on the placeholder.
        missing->Quantity =
            WholeQuantity(BuffedQuantity(entry->Q(), *_buffs.Value(), buffs, *entry) * multiplier);
        missing->Title = entry->Type() + "-" + entry->ID();
        missing->Description = "ID_MISSING_BROKERAGE_PRESENTATION_MAPPING";
        co_return PresentationEntries{missing};
    }

    // Stays a double until the presentation entry truncates it: without buffs, 2.9 with a
    // multiplier of 2 is shown as 5, not 4.
    const double quantity =
        BuffedQuantity(QuantityOf(*entry, context), *_buffs.Value(), buffs, *entry) * multiplier;
    Result result;
    // Iterates over a copy, because providers may be registered or unregistered during the wait.
    for (auto* const provider : std::vector(known->second)) {
        result = co_await provider->TryGetPresentationEntry(entry, quantity);
        if (result) break;
    }
    if (!result) co_return std::nullopt;

    std::vector enrichers = _allTypeEnrichers;
    if (const auto own = _enrichersByType.find(entry->Type()); own != _enrichersByType.end()) {
        enrichers.insert(enrichers.begin(), own->second.begin(), own->second.end());
    }
    for (const auto& shown : *result) {
        // Requires that the provider has returned new objects; shared ones would collect more
        // presentables with each conversion.
        shown->AddPresentables(*entry);
        for (auto* const enricher : enrichers) {
            co_await enricher->AddPresentablesForEntry(shown, entry);
        }
    }
    co_return result;
}

base::Task<BrokeragePresentationManager::Result>
BrokeragePresentationManager::ConvertToPresentation(BrokerageListPtr list,
                                                    std::optional<BrokerageContext> context,
                                                    double multiplier,
                                                    BrokerBuffPresentationConfig buffs) {
    if (!list || list->BrokerageEntries().empty()) co_return std::nullopt;
    const auto hold = Hold();
    const auto entries = list->BrokerageEntries();  // the list may grow during the conversion
    PresentationEntries all;
    for (size_t i = 0; i < entries.size(); ++i) {
        Result result;
        // A failing entry must not cost the player the rest of the list: `result` stays nullopt
        // and the loop goes on.
        try {
            result = co_await ConvertToPresentation(entries[i], context, multiplier, buffs);
        } catch (const std::exception& error) {
            Logger().Logf(platform::LogLevel::Error, "Left out {0}-{1}: {2}", entries[i]->Type(),
                          entries[i]->ID(), error);
        }
        if (!result) continue;
        for (const auto& shown : *result) {
            if (shown->IsNotShowing()) continue;
            // The index counts the entries left out as well, so it fits the source list: after two
            // failed entries, the third one gets 2.
            shown->IndexInBrokerageList = static_cast<int>(i);
            all.push_back(shown);
        }
    }
    // If every entry is left out, this is an empty list, while an empty source gives nullopt.
    co_return all;
}

base::Task<BrokeragePresentationManager::Result>
BrokeragePresentationManager::ConvertStepToPresentation(BrokerageListPtr step,
                                                        std::optional<BrokerageContext> context,
                                                        double multiplier,
                                                        BrokerBuffPresentationConfig buffs) {
    const Result all =
        co_await ConvertToPresentation(std::move(step), std::move(context), multiplier, buffs);
    // Merging makes copies, so the result has no presentables and its indexes are -1.
    co_return all ? Result(MergePresentationEntries(*all)) : std::nullopt;
}

void BrokeragePresentationManager::Deliver(base::Task<Result> conversion,
                                           std::function<void(const Result&)> callback) {
    base::FireAndForget(
        std::move(conversion),
        [this, hold = Hold()](const std::exception_ptr& error) {
            Logger().Logf(platform::LogLevel::Error, "Could not present an entry: {0}", error);
        },
        std::move(callback));
}

}  // namespace economy
