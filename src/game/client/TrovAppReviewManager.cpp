/*
 * Holds one review request from the moment it is triggered until its dialog is answered or hidden.
 * Triggering stores the request and checks the home screen at once; after that the frame update
 * polls until the screen is idle and opens the dialog. `_inFlight` also identifies the current
 * request, so callbacks from a dialog whose request has ended do nothing.
 */
#include "game/client/TrovAppReviewManager.h"

#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "screens/system/AppReviewModal.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

constexpr float UIStatePollInterval = 5;  // seconds of game time

bool IsHomeIdle() {
    const auto* const screens = ui::ScreenManager::Instance();
    // False without a screen manager too, so `Show` can rely on having one.
    return screens && screens->TopOfScreenStackID() == "HomeMenuScreen" &&
           screens->TopOfOverlayStackID().empty() &&
           screens->CurrentState() == ui::ScreenStates::ShowingScreen;
}

}  // namespace

base::Task<> TrovAppReviewManager::Shut() {
    // A dialog that is still open no longer matches `_inFlight`, so its answer is dropped.
    _inFlight = nullptr;
    _isWaiting = false;
    co_return;
}

void TrovAppReviewManager::TriggerAppReview(const ui::AppReviewTriggeredMessage& message) {
    if (_inFlight) return;
    _inFlight = std::make_shared<const ui::AppReviewTriggeredMessage>(message);
    _isWaiting = true;
    // Makes the check due now, even if the previous request left a later time behind.
    _nextLook = engine::Time().time;
    Update();
}

void TrovAppReviewManager::Update() {
    const float now = engine::Time().time;
    if (!_isWaiting || now < _nextLook) return;
    // If the screen is busy at 10 s, the next check comes at 15 s or later.
    _nextLook = now + UIStatePollInterval;
    if (!IsHomeIdle()) return;
    _isWaiting = false;
    Show();
}

void TrovAppReviewManager::Show() {
    const auto data = std::make_shared<ui::AppReviewModalData>(_inFlight->ImageKey);
    // The dialog may outlive the manager.
    const auto with = [this, weak = weak_from_this(), request = _inFlight](auto act) {
        return [=, this](auto... answer) {
            if (const auto self = weak.lock()) (this->*act)(request, answer...);
        };
    };
    data->OnUserResponse = with(&TrovAppReviewManager::OnUserResponse);
    data->HideCallback = with(&TrovAppReviewManager::End);
    auto& screens = *ui::ScreenManager::Instance();
    screens.ShowOverlay<ui::AppReviewModal>(data);
    if (screens.IsShowing<ui::AppReviewModal>()) return;
    engine::Log::Error(
        "[TrovAppReviewManager] HandleInFlightMessage > AppReviewModal failed to show, releasing "
        "without acknowledging");
    End(_inFlight);
}

void TrovAppReviewManager::OnUserResponse(
    const Request& request, ui::AppReviewTriggeredMessage::UserResponseType response) {
    if (request != _inFlight) return;
    // Ends the request first, so that the callback can already trigger a new one. `request` is the
    // copy held by the dialog's callback, so it stays valid.
    End(request);
    if (request->UserResponseCallback) request->UserResponseCallback(response, "");
}

void TrovAppReviewManager::End(const Request& request) {
    if (request == _inFlight) _inFlight = nullptr;
}

}  // namespace game
