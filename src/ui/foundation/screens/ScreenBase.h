#pragma once

#include "base/Operators.h"
#include "base/Stopwatch.h"
#include "base/Task.h"
#include "engine/assets/AssetHandle.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/screens/ScreenData.h"

namespace engine {
class Sequence;
}

namespace ui {

/// The base of everything that the screen manager shows: full screens, and overlays on top of them.
/// The life cycle of a screen:
///
///     Init, OnInit                    its parts can be found; nothing is bound yet
///     Bind, OnAttach                  it has been added to its layer
///     Show                            starts the animation; `Awake` follows at the first layout
///     Hide, Dispose, TearDown
///
/// Screens derive from `Screen<T>`.
class ScreenBase : public VisualElementWithSubscriptions {
public:
    using Callback = std::function<void()>;
    using Direction = std::optional<ScreenDirection>;
    enum class TransitionType { TransitionIn, TransitionOut };

    const std::string& Id() const { return _id; }
    bool IsOverlay() const { return _isOverlay; }
    bool CloseOnBlockingScrimClick = false;
    bool TransitionIn = false;   ///< `Show` is called when it opens
    bool TransitionOut = false;  ///< `Hide` is called when it closes
    bool IsBuilt() const { return _isBuilt; }

    /// Gives the screen its data. Called by `ScreenManager`. Call it yourself to embed a screen in
    /// another element.
    void Setup(const std::string& id, const ScreenDataPtr& data, bool isOverlay);

    virtual void Init(const std::string& id, const ScreenDataPtr& data) {}
    /// Starts the entrance animation. `reused` is true for an overlay that is already visible.
    virtual void Show(Callback done = {}, Direction direction = {}, bool reused = false) {
        ShowSequence(std::move(done), direction);
    }
    virtual std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction);
    virtual void Hide(Callback done = {}, Direction direction = {}) {
        HideSequence(std::move(done), direction);
    }
    virtual std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction);
    virtual void Next();
    virtual void Prev();
    virtual void GoTo(int index);
    /// Fades out the scrim of an overlay and removes it.
    virtual void HideBlockingScrim();
    /// Releases the layout document.
    virtual void TearDown();
    virtual void Build() { _isBuilt = true; }
    virtual ScreenDataPtr GetData() const { return nullptr; }
    /// Returns data of the screen's data class with default values, or null if that class can't be
    /// default-constructed.
    virtual ScreenDataPtr MakeData() const { return nullptr; }
    /// Closes the screen with its animation. Does nothing if it isn't open.
    void Close();
    virtual bool CanClose() { return true; }
    /// Called if `CanClose` has prevented the screen from closing.
    virtual void CloseAttempted() {}
    virtual void OnMessage(const ScreenMessage& message);

    void OnTransitionComplete(TransitionType type) { _transitionComplete.OnNext(type); }
    /// Emits the latest item of `observable` once it has one and a transition has completed, and
    /// then ends. Emits on the main thread.
    template <class U>
    base::Observable<U> OnTransitionCompleteWith(const base::Observable<U>& observable) const {
        return base::CombineLatest([](const TransitionType&, const U& item) { return item; },
                                   base::Observable<TransitionType>(_transitionComplete),
                                   observable)
            .First()
            .ObserveOnMainThread();
    }
    /// The same, but also waits until `DelayCompleteSubject` has emitted.
    template <class U>
    base::Observable<U> OnDelayedTransitionCompleteWith(
        const base::Observable<U>& observable) const {
        return base::CombineLatest(
                   [](const TransitionType&, const bool&, const U& item) { return item; },
                   base::Observable<TransitionType>(_transitionComplete),
                   base::Observable<bool>(DelayCompleteSubject), observable)
            .First()
            .ObserveOnMainThread();
    }

    // Set by the screen manager.
    std::shared_ptr<toolkit::Element> BlockingScrim;  ///< only for overlays
    std::shared_ptr<engine::IAssetReferenceHandler> AssetReferenceHandler;
    base::Stopwatch ShowDurationStopwatch;

protected:
    /// Override it to set up the screen. Its data and parts are available, but nothing is bound
    /// yet.
    virtual void OnInit() {}
    /// Nothing waits for the task. If it fails, the error is logged.
    virtual base::Task<> OnInitAsync() { return base::Task<>::FromResult(); }

    /// For classes that override `Init`.
    void SetId(std::string id) { _id = std::move(id); }
    /// Applies the data that all typed screens share, then calls `OnInit` and `OnInitAsync`.
    void Take(const std::string& id, const ScreenData& data);

    base::Subject<bool> DelayCompleteSubject;

private:
    std::string _id;
    bool _isOverlay = false;
    bool _isBuilt = false;
    base::Subject<TransitionType> _transitionComplete;
};

}  // namespace ui
