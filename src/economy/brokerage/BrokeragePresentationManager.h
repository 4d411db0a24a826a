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

/// Turns costs and rewards into what the player sees of them. Features register here, in their
/// `Init`, what they know of their types of entries; registering twice changes nothing.
class BrokeragePresentationManager : public platform::Manager {
public:
    using Result = std::optional<PresentationEntries>;

    explicit BrokeragePresentationManager(platform::Root& root);
    ~BrokeragePresentationManager() override;
    void Init() override;
    base::Task<> Shut() override;

    /// Of several providers for a type, the first that presents an entry counts.
    void RegisterBrokeragePresentationProvider(const std::string& type,
                                               IBrokeragePresentationProvider& provider);
    void UnregisterBrokeragePresentationProvider(IBrokeragePresentationProvider& provider);

    /// Without a type it is asked for all entries, after those of their type.
    void RegisterPresentableEnricher(IBrokerageEntryPresentableEnricher& enricher);
    void RegisterPresentableEnricher(const std::string& type,
                                     IBrokerageEntryPresentableEnricher& enricher);
    void UnregisterPresentableEnricher(IBrokerageEntryPresentableEnricher& enricher);

    /// Replaces an earlier provider of that name.
    void RegisterParameterProvider(const std::string& name, IBrokerageParameterProvider& provider);
    void UnregisterParameterProvider(IBrokerageParameterProvider& provider);

    /// None where nobody presents the entry, but an entry that says so where nobody knows its type.
    /// Without a context, quantities don't depend on parameters. Buffs apply before the multiplier.
    base::Task<Result> ConvertToPresentation(BrokerageEntryPtr entry,
                                             std::optional<BrokerageContext> context = {},
                                             double multiplier = 1,
                                             BrokerBuffPresentationConfig buffs = {});
    /// None for a list that is null or empty. What fails is left out and logged.
    base::Task<Result> ConvertToPresentation(BrokerageListPtr list,
                                             std::optional<BrokerageContext> context = {},
                                             double multiplier = 1,
                                             BrokerBuffPresentationConfig buffs = {});
    /// Presents the entries of a step, with what looks the same as one.
    base::Task<Result> ConvertStepToPresentation(BrokerageListPtr step,
                                                 std::optional<BrokerageContext> context = {},
                                                 double multiplier = 1,
                                                 BrokerBuffPresentationConfig buffs = {});

    /// Presents entries for whoever doesn't await: calls back once on the main thread, unless that
    /// fails, which is logged.
    template <class EntryOrList>
    void ConvertToPresentationCallback(std::shared_ptr<EntryOrList> source,
                                       std::function<void(const Result&)> callback,
                                       std::optional<BrokerageContext> context = {},
                                       double multiplier = 1,
                                       BrokerBuffPresentationConfig buffs = {}) {
        Deliver(ConvertToPresentation(std::move(source), std::move(context), multiplier, buffs),
                std::move(callback));
    }

    /// Presents entries for whoever follows a stream: the result, then the end.
    template <class EntryOrList>
    base::Observable<Result> ConvertToPresentationObservable(
        std::shared_ptr<EntryOrList> source, std::optional<BrokerageContext> context = {},
        double multiplier = 1, BrokerBuffPresentationConfig buffs = {}) {
        return base::ToObservable(
            ConvertToPresentation(std::move(source), std::move(context), multiplier, buffs));
    }

    /// Stands for entries of unknown types; gets their quantity and title.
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

    /// The active buffs; replaced whole.
    const base::BehaviorSubject<std::shared_ptr<const BrokerageBuffList>> _buffs;
    base::Subscription _buffChanged;
    base::Subscription _buffSubscription;
};

}  // namespace economy
