#pragma once

#include <string>
#include <vector>

#include "base/Observable.h"
#include "base/Task.h"
#include "devtools/launcher/LauncherPicks.h"
#include "platform/localization/Languages.h"

namespace toolkit {
class Element;
class TextField;
class Toggle;
}  // namespace toolkit

namespace devtools {

/// What is chosen before a login: the server, which of its data, and as whom. Each choice asks the
/// server for what it offers next. Main thread.
class ConnectionOptionsBuilder {
public:
    /// Keeps the choices there.
    explicit ConnectionOptionsBuilder(LauncherPicks& picks);

    void Build(toolkit::Element& parent);
    /// Forgets all that was picked, but for the language.
    void ClearPrefStore();

    /// Asks the chosen server again.
    void FetchNamespaces();
    /// Whether an answer is still to come.
    bool IsLoading() const { return _loading && !_loading.IsDone(); }
    /// What the developer must read of the server's answer; empty where all is well.
    const std::string& Error() const { return _error; }
    const std::string& LanguageName() const { return _languageName; }

private:
    struct Option {
        std::string Value, Label;
    };
    using Options = base::BehaviorSubject<std::vector<Option>>;

    void FetchLanguages();
    void FetchSnapshots();

    LauncherPicks& _picks;
    std::string _languageName;
    bool _showsAllNamespaces = false;
    std::string _error;
    toolkit::TextField* _telemetryTag = nullptr;
    toolkit::Toggle* _skipAllTutorials = nullptr;

    const base::BehaviorSubject<std::vector<platform::Discovery::Server>> _servers;
    const base::BehaviorSubject<std::vector<std::string>> _namespaces;
    const base::BehaviorSubject<platform::Localization::Languages> _languages;
    const base::BehaviorSubject<std::vector<SnapshotOption>> _snapshots;
    const Options _authenticators, _loginQueueOptions, _focusTimeoutOptions;

    base::AnyTask _loading;  // what was asked for last
    base::Subscription _namespacesAnswer, _languagesAnswer, _snapshotsAnswer;
};

}  // namespace devtools
