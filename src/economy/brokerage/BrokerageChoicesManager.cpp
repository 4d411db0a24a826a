/*
 * Keeps the player's open choices in step with the server and decodes entries that offer a choice.
 * Pushed notifications and fetched responses pass through the same update step, and when the set
 * of choices changes, the whole list is published again. Login lets notifications in and starts a
 * fetch; logout shuts them out, empties the state and makes responses still under way count as
 * outdated. The free functions at the end don't use this state: they read the list to choose from
 * out of an entry's id.
 */
#include "economy/brokerage/BrokerageChoicesManager.h"

#include "base/ScopeGuard.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "platform/core/Root.h"
#include "platform/localization/ClientStringsManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "zek/services/brokerage/game/choices.pb.h"

namespace economy {

BrokerageChoicesManager::BrokerageChoicesManager(platform::Root& root)
    : Manager(root, "brokerage_choices"), _client{root.CallInvoker()} {}

void BrokerageChoicesManager::Init() {
    _subs.Add(Root()
                  .MustGetManagerOfType<platform::NotificationsManager>()
                  .ObserveNotification<BrokerageChoice>()
                  .ObserveOnMainThread()
                  .Subscribe([this](const BrokerageChoice& choice) {
                      // Ignore late notifications for the previous player. The login fetches all
                      // choices anyway.
                      if (!_isLoggedIn) return;
                      // A response still under way may be older than this notification, so the id
                      // is noted and the fetch leaves that choice alone.
                      if (_fetches > 0) _pushed.insert(choice.choice_i_d());
                      if (UpdateChoice(choice)) Publish();
                  }));
    // The presentation manager is optional, unlike the notifications manager above. Without it,
    // choices are still tracked but have no presentation.
    if (auto* const presentation = Root().GetManagerOfType<BrokeragePresentationManager>()) {
        presentation->RegisterBrokeragePresentationProvider(NofMChoiceBrokerType, *this);
    }
}

base::Task<> BrokerageChoicesManager::Shut() {
    _subs.Clear();
    co_return;
}

base::Task<> BrokerageChoicesManager::OnLogin() {
    // Set before the fetch starts, so that notifications arriving during it are accepted.
    _isLoggedIn = true;
    return GetUnresolvedChoices();
}

base::Task<> BrokerageChoicesManager::OnLogout() {
    _isLoggedIn = false;
    // `_fetches` isn't reset here, because each running fetch still lowers it when it ends; a
    // reset would take it below zero.
    ++_logouts;
    _choices.clear();
    _pushed.clear();
    // Replaces the last emitted list, which would otherwise keep showing the previous player's
    // choices.
    Publish();
    co_return;
}

base::Task<> BrokerageChoicesManager::GetUnresolvedChoices() {
    const auto hold = Hold();
    // A counter is needed rather than `_isLoggedIn`: after a logout and a new login during the
    // request, the flag would be true again although the response belongs to the earlier session.
    const int logouts = _logouts;
    ++_fetches;
    // Runs on every way out, including an exception from the request. With two fetches
    // overlapping, the first to end lowers the count from 2 to 1 and keeps the ids, which the
    // other one still needs.
    const base::ScopeGuard ended([this] {
        if (--_fetches == 0) _pushed.clear();
    });
    const auto response = co_await _client.GetUnresolvedChoices({});
    if (logouts != _logouts) co_return;
    bool changed = false;
    for (const BrokerageChoice& choice : response.choices()) {
        if (!_pushed.contains(choice.choice_i_d())) changed |= UpdateChoice(choice);
    }
    if (changed) Publish();
}

// `location` is taken by value because it is read after the `co_await`, when a caller's string
// might be gone.
base::Task<BrokerageChoicesManager::Choices> BrokerageChoicesManager::GetAndRetrigger(
    std::string location) {
    const auto hold = Hold();
    co_await GetUnresolvedChoices();
    co_return RetriggerChoices(location);
}

// Reads only the local state. The result is ordered by choice id, the order of the map.
BrokerageChoicesManager::Choices BrokerageChoicesManager::RetriggerChoices(
    const std::string& location) const {
    Choices offered;
    for (const auto& [id, choice] : _choices) {
        const std::string& trigger = choice->trigger_location();
        if (trigger.empty() || trigger == location) offered.push_back(choice);
    }
    return offered;
}

// Leaves `_choices` as it is. The choice goes away once an update from the server carries its
// picks.
base::Task<ExchangeResultPtr> BrokerageChoicesManager::ResolveChoice(std::string choiceId,
                                                                     std::vector<int32_t> choices) {
    zek::services::brokerage::game::ResolveChoiceRequest request;
    request.set_choice_i_d(std::move(choiceId));
    request.mutable_choices()->Assign(choices.begin(), choices.end());
    const auto response = co_await _client.ResolveChoice(std::move(request));
    co_return std::make_shared<const ExchangeResult>(response.exchange_result());
}

base::Task<std::optional<PresentationEntries>> BrokerageChoicesManager::TryGetPresentationEntry(
    BrokerageEntryPtr entry, double quantity) {
    const auto& strings = platform::ClientStringsManager::Get();
    co_return PresentationEntries{std::make_shared<StandardPresentationEntry>(
        entry, "icon-nofm-choice", quantity, strings.GetStringForID("ID_NOFM_CHOICE_TITLE"),
        strings.GetStringForID("ID_NOFM_CHOICE_DESCRIPTION"))};
}

bool BrokerageChoicesManager::UpdateChoice(const BrokerageChoice& choice) {
    const std::string& id = choice.choice_i_d();
    // Picks in the message mean that the choice is resolved. The result is true even if the id was
    // unknown, which at worst publishes an unchanged list.
    if (!choice.choices().empty()) {
        _choices.erase(id);
        return true;
    }
    // `second` is true only for a new id. A replaced choice gets a new object, so lists published
    // earlier keep the old content.
    return _choices.insert_or_assign(id, std::make_shared<const BrokerageChoice>(choice)).second;
}

void BrokerageChoicesManager::Publish() {
    Choices choices;
    for (const auto& [id, choice] : _choices) choices.push_back(choice);
    _published.OnNext(std::move(choices));
}

std::optional<ChoiceEntry> TryAsChoiceEntry(const IBrokerageEntry& entry) {
    if (entry.Type() != BrokerageChoicesManager::NofMChoiceBrokerType) return std::nullopt;
    const auto picks = entry.TryGetExtraAsNumber(BrokerageChoicesManager::ExtraDataNumPicks);
    // Without the extra, one pick is assumed; a fraction is cut off, so 2.7 means 2.
    const int numPicks = WholeQuantity(picks.value_or(1));
    const auto choices = FromMinifiedJSON(entry.ID());
    const int count = choices ? static_cast<int>(choices->BrokerageEntries().size()) : 0;
    // Text that can't be read as a list counts as zero entries. Four picks from a list of three
    // are refused as well.
    if (count == 0 || count < numPicks) return std::nullopt;
    return ChoiceEntry{choices, numPicks};
}

std::optional<ChoiceEntry> TryAsChoiceEntry(const BrokerageList& list) {
    const auto& entries = list.BrokerageEntries();
    return entries.size() == 1 ? TryAsChoiceEntry(*entries[0]) : std::nullopt;
}

}  // namespace economy
