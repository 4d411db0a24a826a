#pragma once

#include <deque>
#include <map>
#include <vector>

#include "base/Observable.h"
#include "engine/core/Component.h"
#include "toolkit/core/TypeName.h"
#include "ui/foundation/screens/PanelValues.h"
#include "ui/foundation/screens/ScreenStateInfo.h"

namespace engine {
class Tween;
}
namespace toolkit {
class Element;
}

namespace ui {

class Background;
class FTEScreenManager;
class Header;
class ScreenBase;
class UIDocument;

/// What the back button does with a screen.
enum class AnchorBackBehaviour { Discard, Process };

/// Runs the screens: the history of those shown, the queue of those to come, the current one with
/// its transition, the overlays on top of it, the header and the background. It stands beside the
/// `UIDocument` with the layers, and outlives all scenes; there is one. Main thread.
///
/// A screen's id is the name of its class, and the key of its layout document:
///
///     auto data = std::make_shared<ShopData>();
///     ScreenManager::Instance()->ShowScreen<ShopScreen>(data);
class ScreenManager final : public engine::Component {
public:
    ScreenManager();
    ~ScreenManager() override;

    /// None before it has been created.
    static ScreenManager* Instance() { return _instance; }

    // Out of the scene.
    bool UseVariablePanelValues = false;
    PanelValues DefaultPanelValues, ResizedPanelValues;
    std::string Scrim;  ///< the layout document of the overlays' scrims; empty for none
    bool LogToConsole = false;
    OBJECT_FIELDS(ScreenManager, Component, UseVariablePanelValues, DefaultPanelValues,
                  ResizedPanelValues, Scrim, LogToConsole)

    // Screens.
    /// By the data's priority.
    void ShowScreen(const std::string& id, const ScreenDataPtr& data);
    template <class TScreen>
    void ShowScreen(const ScreenDataPtr& data) {
        ShowScreen(IdOf<TScreen>(), data);
    }
    /// Takes the place of the current screen in the history.
    void ReplaceScreen(const std::string& id, const ScreenDataPtr& data);
    void Next();
    void GoTo(int index);
    /// The id of the screen that it leads to, or an empty one.
    std::string GoBack();
    void TryGoBack();

    // Closing. An overlay goes at once; a screen by going back.
    void CloseScreen(const std::string& id);
    void CloseScreen(const ScreenDataPtr& data);
    void CloseScreen(const toolkit::Element& element, bool isOverlay);
    template <class TScreen>
    void CloseScreen() {
        CloseScreen(IdOf<TScreen>());
    }
    /// Asks the screen first, and hides it. False when it refused or isn't there.
    bool TryCloseScreen(const std::string& id);

    // Cutting the history. A callback comes once all have gone, and decides what is shown then.
    void ClearToScreen(const std::string& id, std::function<void()> done = {});
    template <class TScreen>
    void ClearToScreen(std::function<void()> done = {}) {
        ClearToScreen(IdOf<TScreen>(), std::move(done));
    }
    void ClearToScreenWith(const std::string& id, const std::string& nextId,
                           const ScreenDataPtr& next);
    void ClearToRoot(std::function<void()> done = {});
    /// Everything at once, without transitions or callbacks.
    void ClearStackandQueue();
    /// Goes back to the screen where it is in the history, else shows it on top of an anchor.
    template <class TScreen>
    void EnsureScreen(const ScreenDataPtr& data) {
        EnsureScreen(IdOf<TScreen>(), data);
    }
    void EnsureScreen(const std::string& id, const ScreenDataPtr& data);

    // Anchors: screens that the back button doesn't leave.
    template <class TScreen>
    void AddAnchor() {
        _anchors[IdOf<TScreen>()] = AnchorBackBehaviour::Discard;
    }
    template <class TScreen>
    void RemoveAnchor() {
        _anchors.erase(IdOf<TScreen>());
    }
    AnchorBackBehaviour CheckAnchor(const std::string& id) const;
    /// The topmost; empty when there is none.
    std::string FindFirstAnchorInStack() const;

    // Overlays.
    void ShowOverlay(const std::string& id, const ScreenDataPtr& data,
                     const OverlayOptions& options = {});
    template <class TScreen>
    void ShowOverlay(const ScreenDataPtr& data, const OverlayOptions& options = {}) {
        ShowOverlay(IdOf<TScreen>(), data, options);
    }
    void ShowOverlay(const std::string& id, bool includeBlockingScrim, bool ignoreDuplicates);
    /// Hides the first one with that id, then removes it.
    void CloseOverlay(const std::string& id);
    template <class TScreen>
    void CloseOverlay() {
        CloseOverlay(IdOf<TScreen>());
    }
    /// That one, if it is open. One that finds nothing to show in its `OnInit` isn't shown then.
    void CloseOverlay(const ScreenBase& screen);
    void CloseAllOverlays();
    void ReplaceOverlay(const std::string& closeId, const std::string& nextId,
                        const ScreenDataPtr& next);
    /// At once; only its scrim fades.
    void RemoveOverlay(ScreenBase& overlay);
    /// The one that was opened with the data; none once it is on its way out.
    ScreenBase* OverlayOf(const ScreenDataPtr& data) const;
    std::optional<ScreenStackEntry> TopOfOverlayStack() const;
    std::string TopOfOverlayStackID() const;
    ScreenBase* TopOfOverlayStackInternal() const;
    std::string TopOfOverlayStackIDIgnoring(const std::vector<std::string>& ids) const;

    // What there is. Ids are empty where there is none.
    ScreenStates CurrentState() const { return _currentState; }
    const std::shared_ptr<ScreenBase>& CurrentScreen() const { return _currentScreen; }
    const std::vector<std::shared_ptr<ScreenBase>>& OverlayScreens() const { return _overlays; }
    std::string ActiveScreen() const;
    std::string TopScreenTitle() const;
    std::optional<ScreenStackEntry> TopOfScreenStack() const;
    std::string TopOfScreenStackID() const;
    bool HasPendingScreens() const { return !_pending.empty(); }
    /// What is on its way out doesn't count.
    bool IsShowing(const std::string& id) const;
    template <class TScreen>
    bool IsShowing() const {
        return IsShowing(IdOf<TScreen>());
    }
    bool StackContains(const std::string& id) const;
    template <class TScreen>
    bool StackContains() const {
        return StackContains(IdOf<TScreen>());
    }
    /// All that it does, and first what it did last.
    base::Observable<ScreenStateInfo> ScreenState() const { return _state; }
    /// Called with the data of the screen that has come in.
    std::function<void(ScreenData&)> ScreenListeners;

    // Layers.
    toolkit::Element* Root() const { return _root.get(); }
    toolkit::Element* GetLayer(const std::string& name) const;
    toolkit::Element* ToastContainer() const { return _toastContainer; }
    ui::Background* Background() const { return _background; }
    ui::Header* Header() const { return _header; }
    void SetHeaderState(const HeaderDataPtr& data);
    void SetHeaderState(const std::string& state);
    void HideHeader();
    void SetBackgroundType(const std::string& type, ScreenDirection direction);
    void SetBackground(const ScreenData& data, ScreenDirection direction);
    void SetRootBackgroundVisible(bool visible);
    void SwapToDefaultPanelSettings() { SwapPanelSettings("default"); }

    // Messages from screen to screen. The current screen and all overlays hear them.
    static void SendScreenMessage(std::shared_ptr<const ScreenMessage> message);
    static base::Observable<std::shared_ptr<const ScreenMessage>> OnScreenMessage();

    // Snapshots.
    /// Whether to keep an entry. Index 0 is the top of the history, the front of the queue, the
    /// lowest overlay.
    using SnapshotFilter = std::function<bool(int index, const ScreenStackEntry& entry)>;
    static bool AcceptAllScreens(int, const ScreenStackEntry&) { return true; }
    void TakeSnapshot(const std::string& name, const SnapshotFilter& stack = AcceptAllScreens,
                      const SnapshotFilter& queue = AcceptAllScreens,
                      const SnapshotFilter& overlays = AcceptAllScreens);
    /// False when there is none of that name. `keep` leaves it for another time.
    bool ApplySnapshot(const std::string& name, bool keep, bool clearExistingScreens);
    bool HasSnapshot(const std::string& name) const { return _snapshots.contains(name); }
    void DeleteSnapshot(const std::string& name);
    void ClearSnapshots();

    // For developers.
    /// What it decided lately, the newest first.
    std::string Log() const;
    void ToggleDebugView(std::optional<bool> show = {});
    void ToggleScreenRoot(std::optional<bool> show = {});

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    template <class TScreen>
    static std::string IdOf() {
        return std::string(toolkit::TypeName<TScreen>());
    }

private:
    using ScreenPtr = std::shared_ptr<ScreenBase>;
    using Direction = std::optional<ScreenDirection>;
    using Done = std::function<void()>;

    void Setup();
    toolkit::Element& AddLayer(const std::string& name, int index);
    void Listen(const ScreenMessage& message);

    // Screens.
    ScreenPtr Load(const std::string& id);
    bool IsDuplicate(const std::string& id, const ScreenData& data);
    void ShowNextInQueue(ScreenDirection direction);
    ScreenPtr MakeCurrent(const ScreenStackEntry& entry, ScreenDirection direction, bool push);
    void RequestHeader(const ScreenData& data);
    // By value: what they are called with may be a member that they change.
    void TakeIn(ScreenPtr screen, ScreenDirection direction, bool withScrim);
    void TakenIn(ScreenPtr screen);
    void TakeOut(ScreenPtr screen, ScreenDirection direction);
    void TakenOut(ScreenPtr screen);
    void SetState(const ScreenStateInfo& info);
    void SwapPanelSettings(const std::string& id);
    void ShowBlockingScrim();
    void HideBlockingScrim();

    // Overlays.
    /// The first that isn't on its way out.
    ScreenPtr FindOverlay(const std::string& id) const;
    bool IsOpen(const ScreenPtr& overlay) const;
    /// Hides and removes it, once. `removed` comes as soon as it has gone, however it went.
    void HideOverlay(const ScreenPtr& overlay, Done removed = {});
    void AddScrim(const std::string& id, const ScreenData& data, const ScreenPtr& overlay);
    void ScrimClicked(const ScreenPtr& overlay);

    void PopDownTo(const std::string& id, bool log);
    void HideAll(bool current, Done done);
    engine::Routine WaitFor(std::vector<ScreenPtr> leaving, Done done);
    void Restore(const std::string& name, bool keep);

    void Write(const std::string& line);
    void WriteError(const std::string& line);
    void Keep(const std::string& line);
    void BuildDebugView();
    void RefreshDebugText();

    static ScreenManager* _instance;
    std::unique_ptr<FTEScreenManager> _fteScreenManager;

    std::map<std::string, AnchorBackBehaviour> _anchors;
    std::map<std::string, ScreenPtr> _preserved;
    std::map<std::string, ScreenSnapshot> _snapshots;

    ScreenStates _currentState = ScreenStates::Idle;
    ScreenPtr _currentScreen;
    ScreenPtr _transitioningOut;
    std::optional<ScreenStackEntry> _transitionScreen;  // where the running transition leads
    std::vector<ScreenStackEntry> _stack;               // the top last
    std::optional<ScreenStackEntry> _replaced;          // until the one in its place has come
    std::deque<ScreenStackEntry> _pending;
    std::vector<ScreenPtr> _overlays;           // the lowest first
    std::map<const ScreenBase*, Done> _hiding;  // those on their way out, and what follows
    const ScreenBase* _settingUp = nullptr;     // an overlay that isn't open yet
    Done _onTransitionComplete;                 // instead of the next step, once
    base::BehaviorSubject<ScreenStateInfo> _state;

    UIDocument* _document = nullptr;
    std::shared_ptr<toolkit::Element> _root;
    toolkit::Element *_screensContainer = nullptr, *_overlaysContainer = nullptr;
    toolkit::Element* _toastContainer = nullptr;
    std::shared_ptr<toolkit::Element> _blockingScrim;  // in the root while it is shown
    std::shared_ptr<engine::Tween> _scrimFade;
    float _shownSince = 0;  // the current screen
    bool _isTouched = false;
    ui::Background* _background = nullptr;
    ui::Header* _header = nullptr;
    bool _rootBackgroundVisible = true;

    std::deque<std::string> _log;
    int _logCount = 0;
    bool _showDebugStack = false, _showScreenRoot = false;
    std::string _debugText;
    std::shared_ptr<toolkit::Element> _debugContainer;

    base::DisposableCollection _subs;
};

}  // namespace ui
