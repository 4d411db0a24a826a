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

/// What the screen manager shows: a full screen, or an overlay on top of one. Its life:
///
///     Init, OnInit                    its parts can be found, nothing is bound yet
///     Bind, OnAttach                  in its layer
///     Show                            starts the animation; Awake comes with the first layout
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
    bool TransitionIn = false;   ///< whether `Show` is called
    bool TransitionOut = false;  ///< whether `Hide` is called
    bool IsBuilt() const { return _isBuilt; }

    /// Gives the screen its data. `ScreenManager` does so; call it to use a screen as a part of
    /// another element.
    void Setup(const std::string& id, const ScreenDataPtr& data, bool isOverlay);

    virtual void Init(const std::string& id, const ScreenDataPtr& data) {}
    /// An overlay that is `reused` is on show already.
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
    /// Fades an overlay's scrim out and takes it away.
    virtual void HideBlockingScrim();
    /// Gives the layout document back.
    virtual void TearDown();
    virtual void Build() { _isBuilt = true; }
    virtual ScreenDataPtr GetData() const { return nullptr; }
    /// Data of its class with nothing set; none where that class needs more.
    virtual ScreenDataPtr MakeData() const { return nullptr; }
    /// Takes it away, by its animation. One that isn't open stays as it is.
    void Close();
    virtual bool CanClose() { return true; }
    /// It refused to.
    virtual void CloseAttempted() {}
    virtual void OnMessage(const ScreenMessage& message);

    void OnTransitionComplete(TransitionType type) { _transitionComplete.OnNext(type); }
    /// The latest item of the observable once it has one and a transition has ended, on the main
    /// thread.
    template <class U>
    base::Observable<U> OnTransitionCompleteWith(const base::Observable<U>& observable) const {
        return base::CombineLatest([](const TransitionType&, const U& item) { return item; },
                                   base::Observable<TransitionType>(_transitionComplete),
                                   observable)
            .First()
            .ObserveOnMainThread();
    }
    /// The same, after `DelayCompleteSubject` has told of the end of a delay too.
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

    // The screen manager's.
    std::shared_ptr<toolkit::Element> BlockingScrim;  ///< an overlay's
    std::shared_ptr<engine::IAssetReferenceHandler> AssetReferenceHandler;
    base::Stopwatch ShowDurationStopwatch;

protected:
    /// Screens set themselves up here.
    virtual void OnInit() {}
    /// Not waited for; its failure is logged.
    virtual base::Task<> OnInitAsync() { return base::Task<>::FromResult(); }

    /// For those who overrule `Init`.
    void SetId(std::string id) { _id = std::move(id); }
    /// What all typed screens take from their data.
    void Take(const std::string& id, const ScreenData& data);

    base::Subject<bool> DelayCompleteSubject;

private:
    std::string _id;
    bool _isOverlay = false;
    bool _isBuilt = false;
    base::Subject<TransitionType> _transitionComplete;
};

}  // namespace ui
