/*
 * Fills the launcher's option rows and stores what they select in the shared picks. The server,
 * namespace, language and snapshot rows form a chain: a row's handler stores the choice and starts
 * a request, and the answer is published to the subject that the next row shows. The remaining
 * rows have fixed options and need no request. Build has to run before ClearPrefStore, because it
 * creates the two controls that are reset there.
 */
#include "devtools/launcher/ConnectionOptions.h"

#include "base/Operators.h"
#include "devtools/launcher/LauncherFetches.h"
#include "devtools/launcher/OptionRow.h"
#include "game/config/ZEKConfig.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace devtools {

using engine::Preferences::DeleteKey;
using engine::Preferences::SetString;
using platform::Discovery::Server;
using zek::assets::localization::common::Language;

namespace {

// The preference keys under which the choices are saved. Renaming one loses what users have stored
// under it.
constexpr const char *PrefsKeyServer = "last_server", *PrefsKeyNamespace = "last_namespace",
                     *PrefsKeyLastNonDefaultNamespace = "last_non_default_namespace",
                     *PrefsKeyShowAllNamespaces = "show_all_namespaces",
                     *PrefsKeyLanguage = "last_language", *PrefsKeySnapshot = "last_snapshot",
                     *PrefsKeyAuthenticator = "last_authenticator",
                     *PrefsLoginQueueSetting = "login_queue",
                     *PrefsFocusTimeoutSetting = "focus_timeout",
                     *PrefsTelemetryTag = "telemetry_tag",
                     *PrefsKeySkipAllTutorials = "skip_all_tutorials";

// These texts are both the options of the "Show All Namespaces" row and its saved values, so the
// row's handler compares with True as text.
constexpr const char *True = "True", *False = "False";

// For rows whose options are plain strings, the label and the saved value are the option itself.
std::string Itself(const std::string& text) { return text; }

}  // namespace

// In the fixed lists, the first text is the value that is saved and picked, and the second is the
// label. "00:01:00" is thus stored for "60 seconds". The namespaces and languages start empty,
// since they depend on the server's answers.
ConnectionOptionsBuilder::ConnectionOptionsBuilder(LauncherPicks& picks)
    : _picks(picks),
      _servers({{.Name = "Server", .Url = game::ZEKConfig::DefaultDevUrl}}),
      _snapshots({SnapshotOption::None()}),
      _authenticators({{"guest", "guest"}, {"mx", "mx"}, {"gpg", "gpg"}}),
      _loginQueueOptions({{"", "none"},
                          {"10s", "10 seconds"},
                          {"30s", "30 seconds"},
                          {"60s", "60 seconds"},
                          {"1m20s", "1 minute 20 seconds"},
                          {"2m", "2 minutes"},
                          {"5m", "5 minutes"}}),
      _focusTimeoutOptions({{"00:01:00", "60 seconds"},
                            {"00:00:10", "10 seconds"},
                            {"00:00:30", "30 seconds"},
                            {"00:02:00", "2 minutes"},
                            {"00:05:00", "5 minutes"},
                            {"00:10:00", "10 minutes"}}) {}

// The handlers keep `this` or references into the picks, so both must outlive the rows. A request
// may be answered before the later rows exist; nothing is lost, because a BehaviorSubject hands
// its latest value to new subscribers.
void ConnectionOptionsBuilder::Build(toolkit::Element& parent) {
    AddDropDown<Server>(parent, "Servers",
                        {"Server",
                         {{PrefsKeyServer, &Server::Name}},
                         _servers,
                         &Server::Name,
                         [this](const Server& server, bool) {
                             _picks.Server = server;
                             FetchNamespaces();
                         }});
    AddDropDown<std::string>(parent, "Namespaces",
                             {"Namespace",
                              {{PrefsKeyNamespace, Itself}},
                              _namespaces,
                              Itself,
                              [this](const std::string& name, bool isUserSelection) {
                                  // Automatic selections are left out, because they would
                                  // overwrite the namespace that the user last chose deliberately.
                                  if (isUserSelection && name != "default") {
                                      SetString(PrefsKeyLastNonDefaultNamespace, name);
                                  }
                                  _picks.Namespace = name;
                                  FetchLanguages();
                              }});
    AddDropDown<std::string>(parent, "ShowAllNamespaces",
                             {"Show All Namespaces",
                              {{PrefsKeyShowAllNamespaces, Itself}},
                              base::Constant<std::vector<std::string>>({True, False}),
                              Itself,
                              [this](const std::string& shows, bool) {
                                  // Ignores a selection that changes nothing, such as "False" at
                                  // the start, which would otherwise repeat the namespace request.
                                  // A saved "True" differs from the initial false, so it flips the
                                  // flag and asks again.
                                  if (_showsAllNamespaces == (shows == True)) return;
                                  _showsAllNamespaces = !_showsAllNamespaces;
                                  FetchNamespaces();
                              },
                              False});
    AddDropDown<Language>(parent, "Languages",
                          {"Language",
                           {{PrefsKeyLanguage, &Language::name}},
                           _languages,
                           &Language::name,
                           [this](const Language& language, bool) {
                               _picks.LanguageCode = language.code();
                               // The requests need only the code; the name is kept for
                               // LanguageName().
                               _languageName = language.name();
                               FetchSnapshots();
                           }});
    AddDropDown<SnapshotOption>(
        parent, "Snapshots",
        {"Account Snapshot",
         {{PrefsKeySnapshot, &SnapshotOption::Label}},
         _snapshots,
         &SnapshotOption::Label,
         [this](const SnapshotOption& snapshot, bool) { _picks.Snapshot = snapshot; }});

    // Adds a row whose choice affects no other row. The handler keeps a reference to `picked`
    // after this lambda has returned, so callers must pass a member of the picks and not a local
    // variable.
    const auto addPlain = [&parent](const char* name, const char* label, const char* key,
                                    const Options& options, std::string& picked) {
        AddDropDown<Option>(parent, name,
                            {label,
                             {{key, &Option::Value}},
                             options,
                             &Option::Label,
                             [&picked](const Option& option, bool) { picked = option.Value; }});
    };
    addPlain("Authenticators", "Authenticator", PrefsKeyAuthenticator, _authenticators,
             _picks.Authenticator);
    addPlain("LoginQueue", "Login Queue", PrefsLoginQueueSetting, _loginQueueOptions,
             _picks.LoginQueue);
    addPlain("FocusTimeout", "Focus Timeout", PrefsFocusTimeoutSetting, _focusTimeoutOptions,
             _picks.FocusTimeout);

    // Read before the field is created, because it is the field's initial text. Later edits go to
    // both the picks and the preferences.
    _picks.TelemetryTag = engine::Preferences::GetString(PrefsTelemetryTag);
    _telemetryTag = &CreateTextFieldWithLabel(AddRow(parent, "LauncherTextField", "TelemetryTag"),
                                              "Telemetry Tag", 64, _picks.TelemetryTag,
                                              [this](const std::string& text) {
                                                  _picks.TelemetryTag = text;
                                                  SetString(PrefsTelemetryTag, text);
                                              });
    _skipAllTutorials = &CreateToggleWithLabel(
        AddRow(parent, "LauncherToggle", "SkipAllTutorials"), "Skip All Tutorials",
        engine::BoolPref(PrefsKeySkipAllTutorials, false), _picks.SkipAllTutorials);
}

void ConnectionOptionsBuilder::ClearPrefStore() {
    // The controls are reset before the keys are deleted. The text field's handler saves its text,
    // so in the opposite order it could create the key again.
    _telemetryTag->SetValue("");
    _skipAllTutorials->SetValue(false);
    for (const char* const key :
         {PrefsKeyNamespace, PrefsKeyLastNonDefaultNamespace, PrefsKeyAuthenticator, PrefsKeyServer,
          PrefsKeySnapshot, PrefsKeyShowAllNamespaces, PrefsLoginQueueSetting,
          PrefsFocusTimeoutSetting, PrefsKeySkipAllTutorials, PrefsTelemetryTag}) {
        DeleteKey(key);
    }
    // Publish the options again, so that each row selects its default.
    _servers.OnNext(_servers.Value());
    // The namespaces, languages and snapshots aren't published here: the server row's selection
    // starts the chain of requests that refills them.
    _authenticators.OnNext(_authenticators.Value());
    _loginQueueOptions.OnNext(_loginQueueOptions.Value());
    _focusTimeoutOptions.OnNext(_focusTimeoutOptions.Value());
}

void ConnectionOptionsBuilder::FetchNamespaces() {
    // Removes the message of the previous answer, so that it isn't shown while the new request
    // runs.
    _error.clear();
    const auto offer = LauncherFetches::FetchNamespaces(_picks.Server, _showsAllNamespaces);
    // Set before subscribing. If the answer is already there, the callback can go on to
    // FetchLanguages, and a later assignment would replace that newer request with this finished
    // one.
    _loading = offer;
    _namespacesAnswer =
        base::ToObservable(offer).Subscribe([this](const LauncherFetches::NamespaceOffer& answer) {
            _error = answer.Error;
            // Without a list, the old options stay and only the error changes. An empty list
            // leaves the namespace row nothing to select, so the choice is cleared and the chain
            // continued by hand. Otherwise, the row's selection continues it.
            if (!answer.Names) return;
            if (answer.Names->empty()) {
                _picks.Namespace.clear();
                FetchLanguages();
            }
            _namespaces.OnNext(*answer.Names);
        });
}

void ConnectionOptionsBuilder::FetchLanguages() {
    // The old language belongs to the previous namespace. It is cleared at once, so that it isn't
    // used before the language row selects again.
    _picks.LanguageCode.clear();
    _languageName.clear();
    // Without a namespace there is nothing to ask for. The empty list can't lead to a selection,
    // so the snapshots are fetched directly to bring the last row up to date.
    if (_picks.Namespace.empty()) {
        _languages.OnNext({});
        return FetchSnapshots();
    }
    const auto languages =
        platform::Localization::TryGetLanguages(_picks.Server.Url, _picks.Namespace);
    _loading = languages;
    _languagesAnswer = base::ToObservable(languages).Subscribe(
        [this](const platform::Localization::Languages& answer) { _languages.OnNext(answer); });
}

void ConnectionOptionsBuilder::FetchSnapshots() {
    const auto snapshots =
        LauncherFetches::FetchSnapshots(_picks.Server.Url, _picks.Namespace, _picks.LanguageCode);
    // The last request of the chain, so IsLoading() turns false when it is done, unless another
    // choice has started a new one.
    _loading = snapshots;
    _snapshotsAnswer = base::ToObservable(snapshots).Subscribe(
        [this](const std::vector<SnapshotOption>& answer) { _snapshots.OnNext(answer); });
}

}  // namespace devtools
