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

/// The launcher's options before the login: the server, the namespace, the language and the
/// account. Each choice asks the server for the options of the next. Main thread.
class ConnectionOptionsBuilder {
public:
    /// Stores the choices in `picks`, which must outlive this object.
    explicit ConnectionOptionsBuilder(LauncherPicks& picks);

    void Build(toolkit::Element& parent);
    /// Resets all choices except the language.
    void ClearPrefStore();

    /// Asks the selected server again.
    void FetchNamespaces();
    /// True while a request is running.
    bool IsLoading() const { return _loading && !_loading.IsDone(); }
    /// The message to show if the server's answer is a problem; empty otherwise.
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

    base::AnyTask _loading;  // the latest request
    base::Subscription _namespacesAnswer, _languagesAnswer, _snapshotsAnswer;
};

}  // namespace devtools
