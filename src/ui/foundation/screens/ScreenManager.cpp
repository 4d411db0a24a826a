/*
 * Keeps the single screen manager, connects it to its UI document and tells what is showing.
 * OnCreate claims the instance; OnEnable runs Setup, which clears the state, finds the layers and
 * subscribes to input, state changes and messages. OnDisable saves a snapshot that the next
 * OnEnable applies, which carries the screens over to a new document. Load turns an id into a
 * screen, and Listen passes messages from a shared subject to the open screens. Write and
 * WriteError also keep their lines in a bounded log.
 */
#include "ui/foundation/screens/ScreenManager.h"

#include "base/CompositeFormat.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "toolkit/core/Event.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/screens/ScreenAssetLoader.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenSounds.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

namespace {

constexpr const char* SnapshotWhileDisabled = "ScreenManager_SnapshotWhileDisabled";
constexpr const char* DebugSaveKey = "ScreenManagerShowDebug";
constexpr size_t LogSize = 100;
constexpr float DoubleTapSeconds = 0.3f;

const base::Subject<std::shared_ptr<const ScreenMessage>>& UICommandSubject() {
    // Independent of the manager's lifetime: subscribers to OnScreenMessage stay connected while
    // Setup and OnDisable renew the manager's own subscription.
    static const base::Subject<std::shared_ptr<const ScreenMessage>> subject;
    return subject;
}

}  // namespace

ScreenManager* ScreenManager::_instance = nullptr;

ScreenManager::ScreenManager() = default;

ScreenManager::~ScreenManager() {
    // A duplicate that OnCreate has rejected also ends here, and it must not clear the pointer to
    // the real instance.
    if (_instance == this) _instance = nullptr;
}

void ScreenManager::OnCreate() {
    // The first instance wins, and a later one destroys its own node. OnEnable and OnDisable
    // compare with _instance so that a rejected manager neither sets itself up nor overwrites the
    // snapshot.
    if (_instance) {
        engine::Destroy(SceneNode());
        return;
    }
    _instance = this;
    _fteScreenManager = std::make_unique<FTEScreenManager>(*this);
    engine::World::Current().KeepAcrossLoads(SceneNode().Root());
}

void ScreenManager::OnEnable() {
    if (_instance != this) return;
    Setup();
    // Must follow Setup, which empties the history and the overlays and would wipe out a snapshot
    // applied before it.
    if (HasSnapshot(SnapshotWhileDisabled)) ApplySnapshot(SnapshotWhileDisabled, false, true);
    Write(std::string("SM:: Apply Snapshot from Live Reload: ") + SnapshotWhileDisabled);
}

void ScreenManager::OnDisable() {
    if (_instance != this) return;
    // Taken first, while the screens are still set up and their documents haven't been released.
    TakeSnapshot(SnapshotWhileDisabled);
    Write(std::string("SM:: Take Live Reload Snapshot: ") + SnapshotWhileDisabled);
    // The elements are destroyed with the document.
    _subs.Clear();
    if (_currentScreen) _currentScreen->TearDown();
    for (const ScreenPtr& overlay : _overlays) overlay->TearDown();
}

void ScreenManager::Setup() {
    _currentState = ScreenStates::Idle;
    _currentScreen = _transitioningOut = nullptr;
    _transitionScreen.reset();
    _replaced.reset();
    _onTransitionComplete = nullptr;
    _stack.clear();
    _pending.clear();
    _overlays.clear();
    // Load returns preserved screens without loading them, so emptying the map makes it fetch new
    // elements after a restart.
    _preserved.clear();

    _document = SceneNode().GetComponent<UIDocument>();
    if (!_document || !_document->Root()) {
        WriteError("SM:: UI document not found!");
        return;
    }
    toolkit::Element& document = *_document->Root();
    _root = MustQ(document, "PopupContainer").shared_from_this();
    _screensContainer = &MustQ(document, "ScreenContainer");
    _overlaysContainer = &MustQ(document, "OverlayContainer");
    _toastContainer = &MustQ(document, "ToastContainer");
    // Background and header are optional; the methods below that use them check for null.
    _background = TryQFromInstance<ui::Background>(document, "Background");
    _header = TryQFromInstance<ui::Header>(document, "Header");
    _rootBackgroundVisible = true;
    AddLayer("fte-container", 6);
    // Inserted after fte-container, so that it directly follows that layer, at 7 behind 6.
    AddLayer("system-container", 7);
    BuildDebugView();

    // Held by a shared pointer because the scrim is taken out of the tree below and would
    // otherwise lose its owner.
    _blockingScrim = MustQ(document, "BlockingScrim").shared_from_this();
    // Drops the handlers of an earlier Setup, so that no click or message is handled twice.
    _subs.Clear();
    _subs.Add(_blockingScrim->On<toolkit::ClickEvent>([this](auto&) {
        const bool closes = _currentScreen && _currentScreen->CloseOnBlockingScrimClick;
        // Ignore the second half of the double tap that has opened this screen.
        const bool isNew = _currentState != ScreenStates::ShowingScreen ||
                           engine::Time().time < _shownSince + DoubleTapSeconds;
        // A click does nothing here while an overlay is open. A screen shown at 10.0 seconds
        // ignores clicks until 10.3. Going through TryGoBack treats the click like a press of the
        // back button.
        if (closes && !isNew && _overlays.empty()) BackButtonManager::Get().TryGoBack();
    }));
    _blockingScrim->RemoveFromHierarchy();
    // Being out of the tree hides the scrim from now on; with the class left on, it would stay
    // hidden after being inserted again.
    _blockingScrim->RemoveClass("hidden");
    // Ignore input on a screen that is closing, or will close as soon as it has appeared: the
    // player has already made a choice there. Any other screen opened from it would appear after
    // the next one.
    const auto swallow = [this](toolkit::Event& event) {
        if (_currentState == ScreenStates::TransitionOut || _onTransitionComplete) {
            event.StopPropagation();
        }
    };
    using toolkit::Phase;
    // The trickle phase runs from the container down to the target, so the event is stopped before
    // a button inside can react.
    _subs.Add(_screensContainer->On<toolkit::PointerDownEvent>(swallow, Phase::Trickle));
    _subs.Add(_screensContainer->On<toolkit::PointerUpEvent>(swallow, Phase::Trickle));
    _subs.Add(_screensContainer->On<toolkit::ClickEvent>(swallow, Phase::Trickle));
    // Without a saved preference the flag keeps its present value.
    if (engine::Preferences::HasKey(DebugSaveKey)) {
        _showDebugStack = engine::Preferences::GetInt(DebugSaveKey) != 0;
    }
    // Until the first touch the program navigates by itself, which should be silent.
    _subs.Add(engine::World::Current().Input.FingerDown().Subscribe(
        [this](const auto&) { _isTouched = true; }));
    _subs.Add(_state.Subscribe([this](const ScreenStateInfo& info) {
        // Null means silence, either before the first touch or because the state has no sound.
        const char* const sound = _isTouched ? SoundOf(info) : nullptr;
        if (sound) PlayAudioEvent(sound);
    }));
    _subs.Add(UICommandSubject().Subscribe([this](const auto& message) { Listen(*message); }));
}

toolkit::Element& ScreenManager::AddLayer(const std::string& name, int index) {
    const auto layer = std::make_shared<toolkit::Element>();
    layer->SetName(name);
    layer->AddClass("layer");
    // Keeps the layer itself from catching touches meant for what lies beneath it.
    layer->SetPicking(toolkit::Picking::Ignore);
    _root->Insert(index, layer);
    // The reference stays valid after the local pointer is gone because _root now holds the layer.
    return *layer;
}

toolkit::Element* ScreenManager::GetLayer(const std::string& name) const {
    if (!_root) return nullptr;
    // Looks at direct children only, so an element of the same name inside a screen isn't mistaken
    // for a layer.
    for (const auto& layer : _root->Children()) {
        if (layer->Name() == name) return layer.get();
    }
    return nullptr;
}

void ScreenManager::SendScreenMessage(std::shared_ptr<const ScreenMessage> message) {
    UICommandSubject().OnNext(message);
}

base::Observable<std::shared_ptr<const ScreenMessage>> ScreenManager::OnScreenMessage() {
    return UICommandSubject();
}

void ScreenManager::Listen(const ScreenMessage& message) {
    Write("SM:: Received screen message.");
    // Works on a copy because OnMessage may open or close screens and so change _overlays during
    // the loop. The copied pointers also keep each receiver alive until the loop ends. The current
    // screen comes first, then the overlays in their order.
    std::vector<ScreenPtr> screens = _overlays;
    if (_currentScreen) screens.insert(screens.begin(), _currentScreen);
    for (const ScreenPtr& screen : screens) {
        if (message.TargetId.empty() || message.TargetId == screen->Id())
            screen->OnMessage(message);
    }
}

ScreenManager::ScreenPtr ScreenManager::Load(const std::string& id) {
    // A preserved screen comes back as the same element, with its contents and asset handler, and
    // no further document is instantiated.
    if (const auto kept = _preserved.find(id); kept != _preserved.end()) return kept->second;

    const auto loader = ScreenManagerAssetLoader::Instance();
    const std::shared_ptr<toolkit::Element> tree = loader->InstantiateAsset(id);
    if (!tree) {
        WriteError("Screen " + id + " not found.");
        return nullptr;
    }
    auto* found = tree->Q<ScreenBase>();
    if (!found) {
        // Without a screen there is no TearDown to release the document later, so it is released
        // at once.
        loader->ReleaseAsset(id);
        return nullptr;
    }
    // Shares ownership with the tree, so the screen survives when it is detached and the tree goes
    // out of scope.
    const auto screen = std::static_pointer_cast<ScreenBase>(found->shared_from_this());
    // TearDown calls this handler. It captures the loader, so the document goes back to the one
    // that created it even if Set has replaced the loader since.
    screen->AssetReferenceHandler = std::make_shared<engine::CustomAssetReferenceHandler>(
        [loader, id] { loader->ReleaseAsset(id); });
    // If the screen is nested in the template, the outer element is discarded. Its style sheets
    // move to the screen first, which would otherwise lose that styling.
    if (tree != screen) {
        for (const auto& sheet : tree->StyleSheets()) screen->AddStyleSheet(sheet);
        screen->RemoveFromHierarchy();
    }
    return screen;
}

// The current state.

std::string ScreenManager::ActiveScreen() const {
    return _currentScreen ? _currentScreen->Id() : std::string();
}

std::string ScreenManager::TopScreenTitle() const {
    // Relies on entries in the history having data.
    return _stack.empty() ? std::string() : _stack.back().Data->HeaderTitle;
}

std::optional<ScreenStackEntry> ScreenManager::TopOfScreenStack() const {
    return _stack.empty() ? std::nullopt : std::optional(_stack.back());
}

std::string ScreenManager::TopOfScreenStackID() const {
    return _stack.empty() ? std::string() : _stack.back().Id;
}

bool ScreenManager::IsShowing(const std::string& id) const {
    // A screen on its way out no longer counts, while the one in _transitionScreen already does.
    // If A is leaving and B is in transition, this is true for B and false for A, unless an
    // overlay has A's id.
    return FindOverlay(id) || (_transitionScreen && _transitionScreen->Id == id) ||
           (_currentScreen && _currentScreen != _transitioningOut && _currentScreen->Id() == id);
}

bool ScreenManager::StackContains(const std::string& id) const {
    return std::any_of(_stack.begin(), _stack.end(),
                       [&](const ScreenStackEntry& entry) { return entry.Id == id; });
}

// Header, background and panel.

void ScreenManager::SetHeaderState(const HeaderDataPtr& data) {
    if (!_header) return WriteError("No header found!");
    _header->SetState(data);
    Write("SM:: Setting HeaderState to " + data->State);
}

void ScreenManager::SetHeaderState(const std::string& state) {
    SetHeaderState(std::make_shared<HeaderData>(state));
}

void ScreenManager::HideHeader() {
    SetHeaderState(HeaderState::HIDDEN);
    Write("SM:: Setting HeaderState to HIDDEN");
}

void ScreenManager::SetBackgroundType(const std::string& type, ScreenDirection direction) {
    if (!_background) return WriteError("No background found!");
    _background->SetType(type, direction);
    Write("SM:: Setting Background Type to " + type);
}

void ScreenManager::SetBackground(const ScreenData& data, ScreenDirection direction) {
    // An empty type leaves the background unchanged. Unlike SetBackgroundType, a missing
    // background is passed over without an error.
    if (data.BgType && _background) _background->SetType(*data.BgType, direction);
}

void ScreenManager::SetRootBackgroundVisible(bool visible) {
    // Setup resets the flag to true, so the first request to hide passes this test, and repeated
    // requests do nothing.
    if (!_background || _rootBackgroundVisible == visible) return;
    _rootBackgroundVisible = visible;
    SetVisible(_background, visible);
    engine::Log::Information(visible ? "[MX_FE_BG] restoring root background"
                                     : "[MX_FE_BG] hiding root background");
}

void ScreenManager::SwapPanelSettings(const std::string& id) {
    if (!UseVariablePanelValues) return;
    const auto& resized = ResizedPanelValues.ApplicableScreens;
    if (resized.empty()) {
        return WriteError("SM:: ResizedPanelValues has no applicable screens listed!");
    }
    if (!_document) {
        return WriteError("SM:: ScreenPanelSettings cannot be updated as it is null!");
    }
    // An id outside the list selects the default values, so moving on from a resized screen
    // restores the normal scaling.
    const bool isResized = std::find(resized.begin(), resized.end(), id) != resized.end();
    Write(isResized ? "SM:: Updating Panel Settings to Resized"
                    : "SM:: Updating Panel Settings to Default");
    const PanelValues& values = isResized ? ResizedPanelValues : DefaultPanelValues;
    toolkit::Panel& panel = _document->Panel();
    // Starts from the panel's present settings, so that only the reference size and the match
    // ratio change.
    toolkit::PanelSettings settings = panel.Settings();
    settings.Reference = {static_cast<float>(values.ReferenceResolutionWidth),
                          static_cast<float>(values.ReferenceResolutionHeight)};
    settings.Match = values.MatchModeRatio;
    panel.SetSettings(settings);
}

// The log.

void ScreenManager::Write(const std::string& line) {
    if (LogToConsole) engine::Log::Information("SCREEN MANAGER: " + line);
    Keep(line);
}

void ScreenManager::WriteError(const std::string& line) {
    engine::Log::Error(line);
    Keep(line);
}

void ScreenManager::Keep(const std::string& line) {
    // Numbers keep rising when old lines drop out: after 101 lines the log holds 2 to 101.
    _log.push_back(std::to_string(++_logCount) + ": " + line);
    if (_log.size() > LogSize) _log.pop_front();
}

std::string ScreenManager::Log() const {
    std::string text;
    // Runs backwards, so the newest line comes first.
    for (auto line = _log.rbegin(); line != _log.rend(); ++line) text += *line + "\n";
    return text;
}

}  // namespace ui
