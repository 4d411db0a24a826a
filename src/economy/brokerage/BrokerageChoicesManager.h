#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "economy/brokerage/ExchangeResult.h"
#include "platform/core/Manager.h"
#include "zek/services/brokerage/game/choices.client.h"

namespace economy {

/// The rewards of which the player has yet to pick some entries. The server pushes new ones; a
/// choice leaves once the server says that it was made. Main thread.
class BrokerageChoicesManager : public platform::Manager,
                                public platform::LoginCallbacks,
                                public IBrokeragePresentationProvider {
public:
    using BrokerageChoice = zek::services::brokerage::game::BrokerageChoice;
    using Choices = std::vector<std::shared_ptr<const BrokerageChoice>>;

    /// The type of entries that stand for a choice, whose ids hold the list to choose from.
    static constexpr const char* NofMChoiceBrokerType = "nofm";
    // Their extras.
    static constexpr const char* ExtraDataNumPicks = "picks";
    static constexpr const char* ExtraDataChoiceID = "choiceID";

    explicit BrokerageChoicesManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The latest list and each new one; nothing before the first.
    base::Observable<Choices> ChoicesAsObservable() const { return _published; }

    /// Asks the server for them.
    base::Task<> GetUnresolvedChoices();
    /// The choices to be offered at that place in the game, among them all that name no place.
    Choices RetriggerChoices(const std::string& location) const;
    /// As `RetriggerChoices`, once the server has been asked.
    base::Task<Choices> GetAndRetrigger(std::string location);

    /// `choices` are indexes into the choice's list. Returns what the player has got.
    base::Task<ExchangeResultPtr> ResolveChoice(std::string choiceId, std::vector<int32_t> choices);

    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override;

private:
    /// Whether the list may have changed, and not just a choice's content.
    bool UpdateChoice(const BrokerageChoice& choice);
    void Publish();

    const zek::services::brokerage::game::BrokerageChoicesServiceClient _client;
    const base::ReplaySubject<Choices> _published;
    std::map<std::string, std::shared_ptr<const BrokerageChoice>> _choices;
    int _fetches = 0;              ///< under way
    std::set<std::string> _pushed;  ///< meanwhile: newer than what the fetches bring
    bool _isLoggedIn = false;
    int _logouts = 0;  ///< a reply that comes after a logout is dropped
    base::DisposableCollection _subs;
};

/// An entry that lets the player pick `NumPicks` of the entries of a list.
struct ChoiceEntry {
    BrokerageListPtr Choices;
    int NumPicks = 1;
};

/// None for any other entry.
std::optional<ChoiceEntry> TryAsChoiceEntry(const IBrokerageEntry& entry);
/// None for a list of several entries too.
std::optional<ChoiceEntry> TryAsChoiceEntry(const BrokerageList& list);

}  // namespace economy
