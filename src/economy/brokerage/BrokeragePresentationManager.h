#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Operators.h"
#include "economy/brokerage/BrokerageBuffs.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "platform/core/Manager.h"

namespace economy {

/// Converts costs and rewards to what the player sees of them. Features register the providers for
/// their types of entries in their `Init`; registering an object twice has no effect.
class BrokeragePresentationManager : public platform::Manager {
public:
    using Result = std::optional<PresentationEntries>;

    explicit BrokeragePresentationManager(platform::Root& root);
    ~BrokeragePresentationManager() override;
    void Init() override;
    base::Task<> Shut() override;

    /// If a type has several providers, the first one that presents an entry is used.
    void RegisterBrokeragePresentationProvider(const std::string& type,
                                               IBrokeragePresentationProvider& provider);
    void UnregisterBrokeragePresentationProvider(IBrokeragePresentationProvider& provider);

    /// An enricher without a type is called for all entries, after the enrichers of their type.
    void RegisterPresentableEnricher(IBrokerageEntryPresentableEnricher& enricher);
    void RegisterPresentableEnricher(const std::string& type,
                                     IBrokerageEntryPresentableEnricher& enricher);
    void UnregisterPresentableEnricher(IBrokerageEntryPresentableEnricher& enricher);

    /// Replaces an earlier provider of that name.
    void RegisterParameterProvider(const std::string& name, IBrokerageParameterProvider& provider);
    void UnregisterParameterProvider(IBrokerageParameterProvider& provider);

    /// Returns nullopt if no provider presents the entry. If its type has no providers at all,
    /// returns a placeholder that shows the type and the id. Without a context, quantities don't
    /// depend on parameters. Buffs apply before the multiplier.
    base::Task<Result> ConvertToPresentation(BrokerageEntryPtr entry,
                                             std::optional<BrokerageContext> context = {},
                                             double multiplier = 1,
                                             BrokerBuffPresentationConfig buffs = {});
    /// Returns nullopt if the list is null or empty. Entries that can't be converted are logged and
    /// left out.
    base::Task<Result> ConvertToPresentation(BrokerageListPtr list,
                                             std::optional<BrokerageContext> context = {},
                                             double multiplier = 1,
                                             BrokerBuffPresentationConfig buffs = {});
    /// Presents the entries of a step and merges those that look the same.
    base::Task<Result> ConvertStepToPresentation(BrokerageListPtr step,
                                                 std::optional<BrokerageContext> context = {},
                                                 double multiplier = 1,
                                                 BrokerBuffPresentationConfig buffs = {});

    /// Calls `callback` once with the result, on the main thread. If the conversion fails, the
    /// error is logged and `callback` isn't called.
    template <class EntryOrList>
    void ConvertToPresentationCallback(std::shared_ptr<EntryOrList> source,
                                       std::function<void(const Result&)> callback,
                                       std::optional<BrokerageContext> context = {},
                                       double multiplier = 1,
                                       BrokerBuffPresentationConfig buffs = {}) {
        Deliver(ConvertToPresentation(std::move(source), std::move(context), multiplier, buffs),
                std::move(callback));
    }

    /// Returns a stream that emits the result and then completes.
    template <class EntryOrList>
    base::Observable<Result> ConvertToPresentationObservable(
        std::shared_ptr<EntryOrList> source, std::optional<BrokerageContext> context = {},
        double multiplier = 1, BrokerBuffPresentationConfig buffs = {}) {
        return base::ToObservable(
            ConvertToPresentation(std::move(source), std::move(context), multiplier, buffs));
    }

    /// The placeholder for entries that can't be presented. Each copy gets the quantity of its
    /// entry and a title.
    std::shared_ptr<const StandardPresentationEntry> MissingPresentationEntry;

private:
    double QuantityOf(const IBrokerageEntry& entry,
                      const std::optional<BrokerageContext>& context) const;
    void Deliver(base::Task<Result> conversion, std::function<void(const Result&)> callback);

    std::map<std::string, std::vector<IBrokeragePresentationProvider*>> _providers;
    std::map<std::string, std::vector<IBrokerageEntryPresentableEnricher*>> _enrichersByType;
    std::vector<IBrokerageEntryPresentableEnricher*> _allTypeEnrichers;
    std::map<std::string, IBrokerageParameterProvider*> _parameterProviders;
    std::unique_ptr<IBrokeragePresentationProvider> _workflows;
    std::unique_ptr<IBrokeragePresentationProvider> _activatedBuffs;

    /// The active buffs. Each change replaces the whole list.
    const base::BehaviorSubject<std::shared_ptr<const BrokerageBuffList>> _buffs;
    base::Subscription _buffChanged;
    base::Subscription _buffSubscription;
};

}  // namespace economy
