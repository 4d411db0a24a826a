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

/// Holds the rewards from which the player has yet to pick entries. The server pushes new choices;
/// a choice is removed once the server reports it as resolved. Main thread only.
class BrokerageChoicesManager : public platform::Manager,
                                public platform::LoginCallbacks,
                                public IBrokeragePresentationProvider {
public:
    using BrokerageChoice = zek::services::brokerage::game::BrokerageChoice;
    using Choices = std::vector<std::shared_ptr<const BrokerageChoice>>;

    /// The type of choice entries, whose ids contain the list to choose from.
    static constexpr const char* NofMChoiceBrokerType = "nofm";
    // Keys of their extras.
    static constexpr const char* ExtraDataNumPicks = "picks";
    static constexpr const char* ExtraDataChoiceID = "choiceID";

    explicit BrokerageChoicesManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// Emits the latest list and each new one; nothing before the first list.
    base::Observable<Choices> ChoicesAsObservable() const { return _published; }

    /// Fetches the open choices from the server.
    base::Task<> GetUnresolvedChoices();
    /// Returns the choices to be offered at `location`, including all choices without a location.
    Choices RetriggerChoices(const std::string& location) const;
    /// Like `RetriggerChoices`, but fetches the choices from the server first.
    base::Task<Choices> GetAndRetrigger(std::string location);

    /// Picks the entries at the indexes `choices` of the choice's list. Returns what the player
    /// received.
    base::Task<ExchangeResultPtr> ResolveChoice(std::string choiceId, std::vector<int32_t> choices);

    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override;

private:
    /// Returns true if a choice may have been added or removed, false if only its content changed.
    bool UpdateChoice(const BrokerageChoice& choice);
    void Publish();

    const zek::services::brokerage::game::BrokerageChoicesServiceClient _client;
    const base::ReplaySubject<Choices> _published;
    std::map<std::string, std::shared_ptr<const BrokerageChoice>> _choices;
    int _fetches = 0;               ///< number of fetches in progress
    std::set<std::string> _pushed;  ///< ids pushed during a fetch; newer than its response
    bool _isLoggedIn = false;
    int _logouts = 0;  ///< counted to drop responses that arrive after a logout
    base::DisposableCollection _subs;
};

/// An entry that lets the player pick `NumPicks` of the entries of a list.
struct ChoiceEntry {
    BrokerageListPtr Choices;
    int NumPicks = 1;
};

/// Returns nullopt if `entry` isn't a valid choice entry.
std::optional<ChoiceEntry> TryAsChoiceEntry(const IBrokerageEntry& entry);
/// Returns nullopt unless the list consists of a single valid choice entry.
std::optional<ChoiceEntry> TryAsChoiceEntry(const BrokerageList& list);

}  // namespace economy
