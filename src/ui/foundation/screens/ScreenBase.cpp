/*
 * Carries a screen from receiving its data to closing. Setup hands the data to Init, which for
 * typed screens leads to Take, where the shared options are copied and the OnInit hooks run. Show
 * and Hide play the scale and fade sequences built here. Closing goes through ScreenManager, which
 * has separate calls for overlays and for full screens.
 */
#include "ui/foundation/screens/ScreenBase.h"

#include <atomic>

#include "engine/device/Log.h"
#include "toolkit/controls/Button.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/foundation/tween/MarbolenTween.h"

using engine::Ease;

namespace ui {

namespace {

constexpr float AnimationSeconds = 0.3f;

/// Wraps the callback so that an exception in it is logged before it propagates.
std::function<void()> Ending(const ScreenBase& screen, std::function<void()> done) {
    // An empty callback stays empty instead of being wrapped, since calling an empty std::function
    // would throw.
    if (!done) return {};
    return [name = toolkit::TypeOf(screen).Text(), done = std::move(done)] {
        try {
            done();
        } catch (...) {
            engine::Log::Exception(std::current_exception(), "The animation of " + name);
            throw;
        }
    };
}

}  // namespace

void ScreenBase::Setup(const std::string& id, const ScreenDataPtr& data, bool isOverlay) {
    SetDataSource(data);
    _isOverlay = isOverlay;
    // Init comes last because it can run OnInit through Take, and OnInit may already ask for
    // IsOverlay.
    Init(id, data);
}

void ScreenBase::Take(const std::string& id, const ScreenData& data) {
    // The fields are filled before the hooks run, so OnInit can read or change them.
    _id = id;
    CloseOnBlockingScrimClick = data.ClickBlockerToDismiss;
    TransitionIn = data.ShowTransitionIn;
    TransitionOut = data.ShowTransitionOut;
    OnInit();
    base::FireAndForget(OnInitAsync(), [name = toolkit::TypeOf(*this).Text()](const auto& error) {
        engine::Log::Exception(error, name + "::OnInitAsync");
    });
}

std::shared_ptr<engine::Sequence> ScreenBase::ShowSequence(Callback done, Direction direction) {
    // Going back, the screen shrinks from 1.25 to 1; otherwise, also without a direction, it grows
    // from 0 to 1. HideSequence mirrors this: going back shrinks the screen to 0, otherwise it
    // grows to 1.25 while it fades.
    const float start = direction == ScreenDirection::Backward ? 1.25f : 0;
    auto sequence = MarbolenTween::MarbolenTweenSequence();
    sequence->Insert(
        0, engine::TweenPtr(MarbolenTween::ScaleFromTo(*this, AnimationSeconds, start, 1)));
    // Inserted at time 0 like the scaling, so both run together.
    sequence->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, AnimationSeconds));
    sequence->OnComplete = Ending(*this, std::move(done));
    return sequence;
}

std::shared_ptr<engine::Sequence> ScreenBase::HideSequence(Callback done, Direction direction) {
    const float end = direction == ScreenDirection::Backward ? 0 : 1.25f;
    auto sequence = MarbolenTween::MarbolenTweenSequence();
    sequence->Insert(0, MarbolenTween::Scale(*this, end, AnimationSeconds, Ease::InCirc));
    sequence->Insert(0, MarbolenTween::FadeFromTo(*this, 1, 0, AnimationSeconds, Ease::InCirc));
    sequence->OnComplete = Ending(*this, std::move(done));
    return sequence;
}

void ScreenBase::Next() { engine::Log::Information("Current screen does not implement Next"); }
void ScreenBase::Prev() { engine::Log::Information("Current screen does not implement Prev"); }
void ScreenBase::GoTo(int) { engine::Log::Information("Current screen does not implement GoTo"); }

void ScreenBase::Close() {
    auto* const screens = ScreenManager::Instance();
    if (!screens) return;
    if (_isOverlay) return screens->CloseOverlay(*this);
    // Compares the object, not the id, so a screen that has been replaced by another instance with
    // the same id doesn't close that one.
    if (screens->CurrentScreen().get() == this) screens->CloseScreen(GetData());
}

void ScreenBase::HideBlockingScrim() {
    if (!BlockingScrim) return;
    // The callback holds its own pointer to the scrim, which keeps it alive until the fade ends.
    MarbolenTween::Fade(*BlockingScrim, 0, 0.5f, Ease::OutQuad, 0,
                        [scrim = BlockingScrim] { scrim->RemoveFromHierarchy(); });
}

void ScreenBase::TearDown() {
    if (AssetReferenceHandler) AssetReferenceHandler->Release();
    _isBuilt = false;
}

void ScreenBase::OnMessage(const ScreenMessage&) {
    engine::Log::Information("Screen " + _id + " received a message");
}

namespace detail {

void FollowCloseButton(ScreenBase& screen, base::DisposableCollection& subs) {
    if (auto* button = screen.Q<toolkit::Button>("close-button")) {
        // The handler keeps a plain reference to the screen, so the subscription must not outlive
        // it; Screen::Awake passes the screen's own collection.
        subs.Add(button->OnClicked(WithClickSound([&screen] { CloseScreen(screen); })));
    }
}

void CloseScreen(ScreenBase& screen) {
    if (ScreenManager* manager = ScreenManager::Instance()) {
        manager->CloseScreen(screen, screen.IsOverlay());
    }
}

int NextScreenInstanceID() {
    static std::atomic<int> last = 0;
    // The first id is 1, which differs from the 0 of a screen before Init.
    return ++last;
}

void ThrowWrongScreenData(std::string_view typeName) {
    const std::string name(typeName);
    engine::Log::Error("Could not cast Screen Data to " + name +
                       "! Check the screen you've launched matches the screen you expect.");
    throw base::InvalidOperationError("Could not reconcile Screen Data to designated type " + name);
}

}  // namespace detail
}  // namespace ui
