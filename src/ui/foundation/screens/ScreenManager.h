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

/// What happens if the back button is pressed on a screen.
enum class AnchorBackBehaviour { Discard, Process };

/// Runs the screens: the history of those shown, the queue of those to come, the current screen
/// with its transition, the overlays on top of it, the header and the background. Must be on the
/// same node as the `UIDocument` with the layers. There is one instance, which outlives all scenes.
/// Main thread.
///
/// A screen's id is the name of its class, and also the key of its layout document:
///
///     auto data = std::make_shared<ShopData>();
///     ScreenManager::Instance()->ShowScreen<ShopScreen>(data);
class ScreenManager final : public engine::Component {
public:
    ScreenManager();
    ~ScreenManager() override;

    /// Null until the instance has been created.
    static ScreenManager* Instance() { return _instance; }

    // Set by the scene.
    bool UseVariablePanelValues = false;
    PanelValues DefaultPanelValues, ResizedPanelValues;
    std::string Scrim;  ///< the layout document of the overlays' scrims; empty for no scrims
    bool LogToConsole = false;
    OBJECT_FIELDS(ScreenManager, Component, UseVariablePanelValues, DefaultPanelValues,
                  ResizedPanelValues, Scrim, LogToConsole)

    // Screens.
    /// Shows a screen now or later, according to the priority in its data.
    void ShowScreen(const std::string& id, const ScreenDataPtr& data);
    template <class TScreen>
    void ShowScreen(const ScreenDataPtr& data) {
        ShowScreen(IdOf<TScreen>(), data);
    }
    /// Shows a screen in place of the current one, which it replaces in the history.
    void ReplaceScreen(const std::string& id, const ScreenDataPtr& data);
    void Next();
    void GoTo(int index);
    /// Goes back to the previous screen. Returns its id, or an empty string if there is none.
    std::string GoBack();
    void TryGoBack();

    // Closing. Overlays are removed without an animation; screens are closed by going back.
    void CloseScreen(const std::string& id);
    void CloseScreen(const ScreenDataPtr& data);
    void CloseScreen(const toolkit::Element& element, bool isOverlay);
    template <class TScreen>
    void CloseScreen() {
        CloseScreen(IdOf<TScreen>());
    }
    /// Closes the screen or overlay if its `CanClose` allows it. Returns false if it refuses, or
    /// isn't open.
    bool TryCloseScreen(const std::string& id);

    // Cutting back the history. If there is a callback, it is called once all screens have
    // disappeared, and decides what is shown next.
    void ClearToScreen(const std::string& id, std::function<void()> done = {});
    template <class TScreen>
    void ClearToScreen(std::function<void()> done = {}) {
        ClearToScreen(IdOf<TScreen>(), std::move(done));
    }
    void ClearToScreenWith(const std::string& id, const std::string& nextId,
                           const ScreenDataPtr& next);
    void ClearToRoot(std::function<void()> done = {});
    /// Removes everything at once, without transitions or callbacks.
    void ClearStackandQueue();
    /// Goes back to the screen if it is in the history. Otherwise shows it on top of the topmost
    /// anchor, or alone if there is no anchor.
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
    /// Returns the id of the topmost anchor in the history, or an empty string if there is none.
    std::string FindFirstAnchorInStack() const;

    // Overlays.
    void ShowOverlay(const std::string& id, const ScreenDataPtr& data,
                     const OverlayOptions& options = {});
    template <class TScreen>
    void ShowOverlay(const ScreenDataPtr& data, const OverlayOptions& options = {}) {
        ShowOverlay(IdOf<TScreen>(), data, options);
    }
    void ShowOverlay(const std::string& id, bool includeBlockingScrim, bool ignoreDuplicates);
    /// Closes the first overlay with that id, with its animation.
    void CloseOverlay(const std::string& id);
    template <class TScreen>
    void CloseOverlay() {
        CloseOverlay(IdOf<TScreen>());
    }
    /// Closes this overlay if it is open. An overlay that has nothing to show can call this in its
    /// `OnInit`; then it isn't shown at all.
    void CloseOverlay(const ScreenBase& screen);
    void CloseAllOverlays();
    void ReplaceOverlay(const std::string& closeId, const std::string& nextId,
                        const ScreenDataPtr& next);
    /// Removes the overlay without an animation; only its scrim fades out.
    void RemoveOverlay(ScreenBase& overlay);
    /// Returns the overlay that was opened with `data`, or null if it is closed or closing.
    ScreenBase* OverlayOf(const ScreenDataPtr& data) const;
    std::optional<ScreenStackEntry> TopOfOverlayStack() const;
    std::string TopOfOverlayStackID() const;
    ScreenBase* TopOfOverlayStackInternal() const;
    std::string TopOfOverlayStackIDIgnoring(const std::vector<std::string>& ids) const;

    // The current state. Ids are empty if there is no such screen.
    ScreenStates CurrentState() const { return _currentState; }
    const std::shared_ptr<ScreenBase>& CurrentScreen() const { return _currentScreen; }
    const std::vector<std::shared_ptr<ScreenBase>>& OverlayScreens() const { return _overlays; }
    std::string ActiveScreen() const;
    std::string TopScreenTitle() const;
    std::optional<ScreenStackEntry> TopOfScreenStack() const;
    std::string TopOfScreenStackID() const;
    bool HasPendingScreens() const { return !_pending.empty(); }
    /// Returns true if a screen or overlay with that id is visible or about to appear. Those that
    /// are closing don't count.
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
    /// Emits each state change, starting with the latest one.
    base::Observable<ScreenStateInfo> ScreenState() const { return _state; }
    /// Called with the screen's data whenever a screen has appeared.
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

    // Messages between screens. They are sent to the current screen and all overlays.
    static void SendScreenMessage(std::shared_ptr<const ScreenMessage> message);
    static base::Observable<std::shared_ptr<const ScreenMessage>> OnScreenMessage();

    // Snapshots.
    /// Returns whether to include an entry in the snapshot. Index 0 is the top of the history, the
    /// front of the queue, or the lowest overlay.
    using SnapshotFilter = std::function<bool(int index, const ScreenStackEntry& entry)>;
    static bool AcceptAllScreens(int, const ScreenStackEntry&) { return true; }
    void TakeSnapshot(const std::string& name, const SnapshotFilter& stack = AcceptAllScreens,
                      const SnapshotFilter& queue = AcceptAllScreens,
                      const SnapshotFilter& overlays = AcceptAllScreens);
    /// Restores a snapshot. Returns false if there is none with that name. `keep` allows it to be
    /// restored again.
    bool ApplySnapshot(const std::string& name, bool keep, bool clearExistingScreens);
    bool HasSnapshot(const std::string& name) const { return _snapshots.contains(name); }
    void DeleteSnapshot(const std::string& name);
    void ClearSnapshots();

    // For debugging.
    /// Returns the latest log messages, newest first.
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
    // These take their arguments by value, since they may change the member that was passed.
    void TakeIn(ScreenPtr screen, ScreenDirection direction, bool withScrim);
    void TakenIn(ScreenPtr screen);
    void TakeOut(ScreenPtr screen, ScreenDirection direction);
    void TakenOut(ScreenPtr screen);
    void SetState(const ScreenStateInfo& info);
    void SwapPanelSettings(const std::string& id);
    void ShowBlockingScrim();
    void HideBlockingScrim();

    // Overlays.
    /// Returns the first overlay with that id that isn't closing, or null.
    ScreenPtr FindOverlay(const std::string& id) const;
    bool IsOpen(const ScreenPtr& overlay) const;
    /// Hides and then removes an overlay. Does nothing if it is already being hidden. `removed` is
    /// called once the overlay is gone, whether its animation ended or it was removed at once.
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
    std::optional<ScreenStackEntry> _transitionScreen;  // the target of the running transition
    std::vector<ScreenStackEntry> _stack;               // the top is last
    std::optional<ScreenStackEntry> _replaced;          // until its replacement has loaded
    std::deque<ScreenStackEntry> _pending;
    std::vector<ScreenPtr> _overlays;            // the lowest is first
    std::map<const ScreenBase*, Done> _hiding;   // overlays being closed, with their callbacks
    std::weak_ptr<toolkit::Element> _lastScrim;  // of the overlay closed last; may be fading out
    const ScreenBase* _settingUp = nullptr;      // the overlay being set up, which isn't open yet
    Done _onTransitionComplete;                  // replaces the next step, once
    base::BehaviorSubject<ScreenStateInfo> _state;

    UIDocument* _document = nullptr;
    std::shared_ptr<toolkit::Element> _root;
    toolkit::Element *_screensContainer = nullptr, *_overlaysContainer = nullptr;
    toolkit::Element* _toastContainer = nullptr;
    std::shared_ptr<toolkit::Element> _blockingScrim;  // part of the root only while visible
    std::shared_ptr<engine::Tween> _scrimFade;
    float _shownSince = 0;  // the time at which the current screen appeared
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
