/*
 * Shows, hides and removes overlays, the screens that lie above the current one, together with
 * their scrims. An overlay enters _overlays in ShowOverlay; HideOverlay plays its exit and
 * RemoveOverlay takes it off the list. While the exit runs, the overlay has an entry in _hiding:
 * erasing that entry cancels the removal, and its value is a callback to run once the overlay is
 * gone. _settingUp marks the overlay whose Setup is running, so that it can close itself before it
 * is seen.
 */
#include "base/CompositeFormat.h"
#include "toolkit/core/Event.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/screens/BlurElement.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

namespace {
// The fade-out lasts 0.25 - 0.05 = 0.20 seconds after a wait of 0.05, so it ends as long after its
// start as the fade-in does.
constexpr float ScrimSeconds = 0.25f;
/// How long the scrim of a closed overlay waits for the next one, which may depend on an answer of
/// the server.
constexpr float ScrimWaits = 0.05f;
}  // namespace

// Load may return an instance that is already open. Such a reused overlay is set up again with the
// new data but keeps its place in _overlays, its parent and its scrim.
void ScreenManager::ShowOverlay(const std::string& id, const ScreenDataPtr& data,
                                const OverlayOptions&) {
    Write("SM:: ShowOverlay() id:" + id + " bgType:" + data->BgType.value_or(""));
    SetRootBackgroundVisible(true);
    if (IsDuplicate(id, *data)) {
        return Write("SM:: Overlay " + id + " was a duplicate and will not be shown.");
    }
    const ScreenPtr overlay = Load(id);
    if (!overlay) return WriteError("Screen type or sub-type not found in visual element!");
    SwapPanelSettings(id);
    if (data->UpdateExisting) {
        _preserved[id] = overlay;
        Write("SM:: SM Preserving Screen " + id);
    }
    data->ScreenDirection = ScreenDirection::Forward;
    const bool isReused = IsOpen(overlay);
    // Setup may open another overlay, so the outer marker is kept and put back afterwards.
    // CloseOverlay clears the marker if the overlay closes itself during Setup.
    const ScreenBase* const outer = std::exchange(_settingUp, overlay.get());
    try {
        overlay->Setup(id, data, true);
    } catch (...) {
        _settingUp = outer;
        overlay->TearDown();
        throw;
    }
    // A cleared marker means that the overlay closed itself. A new one was never listed, so it is
    // torn down here, and its hide callback still runs for a caller waiting on it.
    if (std::exchange(_settingUp, outer) != overlay.get()) {
        Write("SM:: Overlay " + id + " has nothing to show.");
        if (isReused) return HideOverlay(overlay);
        overlay->TearDown();
        data->Dispose();
        if (data->HideCallback) data->HideCallback();
        return;
    }
    overlay->AddClass("overlay");
    overlay->SetEnabled(true);
    if (!isReused) _overlays.push_back(overlay);
    const auto hiding = _hiding.extract(overlay.get());  // cancels a pending removal
    if (!isReused) _overlaysContainer->Add(overlay);
    overlay->Show({}, ScreenDirection::Forward, isReused);
    overlay->OnTransitionComplete(ScreenBase::TransitionType::TransitionIn);
    overlay->ShowDurationStopwatch.Restart();
    // The screen state is passed on unchanged, because an overlay does not affect the transition
    // of the screen below.
    SetState({ScreenEventType::Overlay, _currentState, id, {}, ScreenDirection::Forward});
    Write("SM:: Overlay Transition In.");
    if (!isReused) AddScrim(id, *data, overlay);
    RefreshDebugText();
    // The callback of a cancelled removal still runs, so that an overlay promised by
    // ReplaceOverlay does appear.
    if (hiding && hiding.mapped()) hiding.mapped()();
}

void ScreenManager::ShowOverlay(const std::string& id, bool includeBlockingScrim,
                                bool ignoreDuplicates) {
    const auto data = std::make_shared<ScreenData>();
    data->IncludeBlockingScrim = includeBlockingScrim;
    data->IgnoreDuplicates = ignoreDuplicates;
    ShowOverlay(id, data);
}

void ScreenManager::AddScrim(const std::string& id, const ScreenData& data,
                             const ScreenPtr& overlay) {
    if (Scrim.empty() || !(data.IncludeBlockingScrim || data.BlurBackground)) return;
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout(Scrim);
    if (!layout) return WriteError("SM:: There is no layout document \"" + Scrim + "\"");
    const toolkit::ElementPtr scrim = layout->Instantiate();
    scrim->AddClass("layer");
    scrim->SetName(id + "_scrim");
    overlay->BlockingScrim = scrim;
    // The overlay owns the scrim through BlockingScrim, so the handler holds the overlay weakly; a
    // strong pointer would form a cycle and keep both alive.
    scrim
        ->On<toolkit::ClickEvent>([this, weak = std::weak_ptr(overlay)](auto&) {
            const ScreenPtr under = weak.lock();
            if (under && under->CloseOnBlockingScrimClick) ScrimClicked(under);
        })
        .Keep();
    if (auto* blur = scrim->Q<BlurElement>()) {
        // A background that covers the scene leaves nothing behind it to blur.
        blur->SetBlur(data.BlurBackground && !(_background && _background->CoversScene()));
    }
    // If one overlay follows another, keep the screen behind them dark.
    const toolkit::ElementPtr last = std::exchange(_lastScrim, {}).lock();
    // If the last scrim is still fading out at opacity 0.6, it is hidden and the new one starts
    // from 0.6 instead of 0, so the screen behind does not flash.
    const float from = last && last->GetPanel() ? last->ResolvedStyle().Opacity : 0;
    if (last) last->InlineStyle().SetVisibility(toolkit::Visibility::Hidden);
    _overlaysContainer->Add(scrim);
    // Must follow the Add above, since the scrim and its overlay have to be siblings before one
    // can be placed behind the other.
    scrim->PlaceBehind(*overlay);
    // Disabled until the fade-in ends, so that a double tap doesn't open the overlay and close it
    // again.
    scrim->SetEnabled(false);
    MarbolenTween::FadeFromTo(*scrim, from, 1, ScrimSeconds, engine::Ease::OutCirc, 0,
                              [scrim, weak = std::weak_ptr(overlay)] {
                                  const ScreenPtr above = weak.lock();
                                  // If the overlay was closed during the fade-in, its
                                  // BlockingScrim no longer points here and the scrim stays
                                  // disabled.
                                  scrim->SetEnabled(above && above->BlockingScrim == scrim);
                              });
}

void ScreenManager::ScrimClicked(const ScreenPtr& overlay) {
    if (IsOpen(overlay)) return HideOverlay(overlay);
    WriteError("A Screen has been removed without its scrim. Investigate.");
    overlay->HideBlockingScrim();
}

// Leaves out overlays that are being hidden, so that callers do not take a leaving overlay for an
// open one.
ScreenManager::ScreenPtr ScreenManager::FindOverlay(const std::string& id) const {
    const auto found = std::ranges::find_if(_overlays, [&](const ScreenPtr& overlay) {
        return overlay->Id() == id && !_hiding.contains(overlay.get());
    });
    return found == _overlays.end() ? nullptr : *found;
}

ScreenBase* ScreenManager::OverlayOf(const ScreenDataPtr& data) const {
    const auto found = std::ranges::find_if(_overlays, [&](const ScreenPtr& overlay) {
        return overlay->GetData() == data && !_hiding.contains(overlay.get());
    });
    return found == _overlays.end() ? nullptr : found->get();
}

// Stays true while an overlay is being hidden, until RemoveOverlay erases it.
bool ScreenManager::IsOpen(const ScreenPtr& overlay) const {
    return std::find(_overlays.begin(), _overlays.end(), overlay) != _overlays.end();
}

// Starts the exit animation; the removal follows when it ends. A second call for the same overlay
// changes nothing, and its callback is dropped.
void ScreenManager::HideOverlay(const ScreenPtr& overlay, Done removed) {
    if (!_hiding.try_emplace(overlay.get(), std::move(removed)).second) return;
    overlay->SetEnabled(false);  // the player has already made a choice here
    try {
        overlay->Hide(
            [this, overlay] {
                // Meanwhile the overlay may have been removed at once, or shown again.
                if (_hiding.contains(overlay.get())) RemoveOverlay(*overlay);
            },
            ScreenDirection::Backward);
    } catch (const std::exception& error) {
        // Without this the overlay would go on counting as being hidden, and later attempts to
        // hide it would be ignored.
        _hiding.erase(overlay.get());
        WriteError(base::CompositeFormat(
            "ScreenManager caught an exception during a screen({0}) Hide call:\n{1}",
            toolkit::TypeOf(*overlay).Text(), error.what()));
        throw;
    }
}

// Takes the overlay away without an exit animation, and is also the last step of HideOverlay. The
// strong pointer comes first because erasing from the list may drop the last other owner. A second
// call finds the overlay closed and returns.
void ScreenManager::RemoveOverlay(ScreenBase& screen) {
    const auto overlay = std::static_pointer_cast<ScreenBase>(screen.shared_from_this());
    if (!IsOpen(overlay)) return;
    overlay->ShowDurationStopwatch.Stop();
    const base::Ticks shown = overlay->ShowDurationStopwatch.Elapsed();
    const std::string id = overlay->Id();
    Write(base::CompositeFormat("SM:: RemoveOverlay {0} - Shown for {1}", id, shown));
    const ScreenDataPtr data = overlay->GetData();
    overlay->RemoveFromHierarchy();
    std::erase(_overlays, overlay);
    const auto hiding = _hiding.extract(overlay.get());

    // With a scrim this runs after its fade, otherwise at once, so the hide callback can come
    // later than Dispose. The same instance may have been opened again during the fade, and then
    // it must not be torn down.
    const auto gone = [this, overlay, data] {
        if (!IsOpen(overlay)) overlay->TearDown();  // otherwise it has been shown again
        if (data && data->HideCallback) data->HideCallback();
    };
    if (const auto scrim = std::exchange(overlay->BlockingScrim, nullptr)) {
        scrim->SetEnabled(false);  // a second tap would find no overlay to close
        // AddScrim looks here for a scrim whose opacity the next one can take over.
        _lastScrim = scrim;
        MarbolenTween::Fade(*scrim, 0, ScrimSeconds - ScrimWaits, engine::Ease::OutCirc, ScrimWaits,
                            [scrim, gone] {
                                if (auto* blur = scrim->Q<BlurElement>()) blur->SetBlur(false);
                                scrim->RemoveFromHierarchy();
                                gone();
                            });
    } else {
        gone();
    }
    if (data) data->Dispose();
    SetState({ScreenEventType::Overlay, _currentState, id, {}, ScreenDirection::Backward, shown});
    RefreshDebugText();
    // Runs last, when the lists no longer contain the overlay. For ReplaceOverlay this opens the
    // next overlay while the old scrim is still in its 0.05 second wait, so the new scrim can
    // start at the old opacity.
    if (hiding && hiding.mapped()) hiding.mapped()();
}

void ScreenManager::CloseOverlay(const std::string& id) {
    Write("SM:: User called CloseOverlay for " + id);
    const ScreenPtr overlay = FindOverlay(id);
    if (!overlay) return Write("SM:: Overlay " + id + " not found!");
    HideOverlay(overlay);
}

// Called during the overlay's own Setup, this merely clears the marker, and ShowOverlay then gives
// up showing it.
void ScreenManager::CloseOverlay(const ScreenBase& screen) {
    if (_settingUp == &screen) {
        _settingUp = nullptr;
        return;
    }
    const auto own = std::ranges::find(_overlays, &screen, &ScreenPtr::get);
    // Passes a copy because the iterator points into _overlays, from which the overlay may be
    // erased during the call.
    if (own != _overlays.end()) HideOverlay(ScreenPtr(*own));
}

void ScreenManager::CloseAllOverlays() {
    // Closes from the top down over a copy, and checks IsOpen each time because hiding one overlay
    // may already have removed another.
    const std::vector<ScreenPtr> overlays = _overlays;
    for (auto overlay = overlays.rbegin(); overlay != overlays.rend(); ++overlay) {
        if (IsOpen(*overlay)) HideOverlay(*overlay);
    }
}

// The next overlay opens once the old one is removed. If the old one is not found or is already
// being hidden, the next opens right away.
void ScreenManager::ReplaceOverlay(const std::string& closeId, const std::string& nextId,
                                   const ScreenDataPtr& next) {
    Write("SM:: User called ReplaceOverlay to swap " + closeId + " for " + nextId);
    if (const ScreenPtr overlay = FindOverlay(closeId)) {
        return HideOverlay(overlay, [this, nextId, next] { ShowOverlay(nextId, next); });
    }
    Write("SM:: Overlay " + closeId + " not found!");
    ShowOverlay(nextId, next);
}

// Overlays being hidden still count here, unlike in FindOverlay.
ScreenBase* ScreenManager::TopOfOverlayStackInternal() const {
    return _overlays.empty() ? nullptr : _overlays.back().get();
}

std::optional<ScreenStackEntry> ScreenManager::TopOfOverlayStack() const {
    const ScreenBase* top = TopOfOverlayStackInternal();
    return top ? std::optional(ScreenStackEntry{top->Id(), top->GetData()}) : std::nullopt;
}

std::string ScreenManager::TopOfOverlayStackID() const { return TopOfOverlayStackIDIgnoring({}); }

// With A, B and C open from bottom to top, ignoring C gives B. The result is empty if no overlay
// is left to name.
std::string ScreenManager::TopOfOverlayStackIDIgnoring(const std::vector<std::string>& ids) const {
    for (auto overlay = _overlays.rbegin(); overlay != _overlays.rend(); ++overlay) {
        const std::string& id = (*overlay)->Id();
        if (std::find(ids.begin(), ids.end(), id) == ids.end()) return id;
    }
    return {};
}

}  // namespace ui
