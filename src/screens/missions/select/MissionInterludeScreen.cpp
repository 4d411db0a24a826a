/*
 * Plays the story panels that belong to a mission and then reports that mission as completed. Bind
 * connects the player element, so it must run before Awake, which loads the panels and starts
 * them. The end of the story, whether reached or skipped, leads to Complete and from there to
 * Leave; a missing ID or a failed load goes to Leave directly. Leave closes the screen and runs
 * InterludeCompleted, so the flow that opened the interlude goes on even after an error.
 */
#include "screens/missions/select/MissionInterludeScreen.h"

#include "base/Exception.h"
#include "engine/device/Log.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/MissionInterludeManager.h"
#include "screens/missions/select/NISInterlude.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/frontstage/TrovBackgroundType.h"

namespace ui {

using engine::Ease;

MissionInterludeScreenData::MissionInterludeScreenData(std::string interludeMissionId,
                                                       std::function<void()> interludeCompleted)
    : InterludeMissionID(std::move(interludeMissionId)),
      InterludeCompleted(std::move(interludeCompleted)) {
    BgType = TrovBackgroundType::DARK;
    HeaderState = TrovHeaderState::HIDDEN;
}

void MissionInterludeScreen::Bind() {
    _interlude = &MustQ<NISInterlude>(*this);
    _interlude->OnInterludeCompleteCallback = WhileAlive(*this, [this] {
        // Nobody waits for this task, so a failure is only logged. By then Complete has already
        // called Leave.
        base::FireAndForget(Complete(), [](const std::exception_ptr& error) {
            engine::Log::Exception(error, ":: NIS - OnInterludeCompleteAsync()");
        });
    });
    // Going back skips the story, but not what follows: the mission has already begun.
    if (Data()->InterludeCompleted) {
        Data()->OnBackOverride = WhileAlive(*this, [this] { _interlude->SkipInterlude(); });
    }
}

void MissionInterludeScreen::Awake() {
    Screen::Awake();
    const auto* const interludes = GameUIManager::ManagerOfType<modes::MissionInterludeManager>();
    // There is nothing to play, but leaving in the usual way still runs what was to follow.
    if (!interludes || Data()->InterludeMissionID.empty()) {
        engine::Log::Information(":: NIS - Oninit() - InterludeMissionId is null or empty");
        return Leave();
    }
    // Take only the first value: the panels are emitted again when the interlude is completed.
    Subs.Add(interludes->GetMissionInterludeData(Data()->InterludeMissionID)
                 .First()
                 .ObserveOnMainThread()
                 .Subscribe(
                     [this](const modes::MissionInterludeData& story) {
                         _interlude->StartInterlude(story.Panels);
                     },
                     [this](const std::exception_ptr& error) {
                         engine::Log::Exception(error, ":: NIS - OnInterludeData()");
                         Leave();
                     }));
}

base::Task<> MissionInterludeScreen::Complete() {
    // Keeps the screen alive while the request is under way, because Data and Leave are needed
    // after it.
    const auto hold = shared_from_this();
    std::exception_ptr failure;
    try {
        if (auto* const missions = GameUIManager::ManagerOfType<missions::MissionManager>()) {
            co_await missions->CompleteMission(Data()->InterludeMissionID, false);
        }
    } catch (...) {
        // Kept for later, so that the screen is left whether or not the request succeeds. The
        // error is then thrown again for the caller to log.
        failure = std::current_exception();
    }
    Leave();
    if (failure) std::rethrow_exception(failure);
}

void MissionInterludeScreen::Leave() {
    // Wait for the next frame: the screen may still be opening, or be in the call that shows it.
    Schedule([this](auto) {
        // Taking the callback out of the data makes it run at most once, even if Leave is called
        // twice, and keeps it usable after Close.
        const auto next = std::exchange(Data()->InterludeCompleted, nullptr);
        Close();
        if (next) next();
    })->ExecuteLater(0);
}

std::shared_ptr<engine::Sequence> MissionInterludeScreen::ShowSequence(Callback done,
                                                                       Direction direction) {
    // Going backward, the story shrinks from 1.25 to its normal size; otherwise it grows from
    // nothing.
    const float from = direction == ScreenDirection::Backward ? 1.25f : 0;
    const auto sequence = _animShowHide.Begin();
    // Both tweens start at 0 and so run together. At a time scale of 1.25, the 0.3 seconds of
    // scaling take 0.24.
    sequence->TimeScale = 1.25f;
    sequence->Insert(0, MarbolenTween::FadeFromTo(*_interlude, 0, 1, 0.25f));
    sequence->Insert(0, MarbolenTween::ScaleFromTo(*_interlude, 0.3f, from, 1, Ease::OutBack));
    sequence->OnComplete = std::move(done);
    return sequence;
}

std::shared_ptr<engine::Sequence> MissionInterludeScreen::HideSequence(Callback done,
                                                                       Direction direction) {
    // Mirrors ShowSequence: going backward shrinks the story to nothing, otherwise it grows to
    // 1.25 while it fades. At a time scale of 1.5, the 0.3 seconds take 0.2, so hiding is quicker
    // than showing.
    const float to = direction == ScreenDirection::Backward ? 0 : 1.25f;
    const auto sequence = _animShowHide.Begin();
    sequence->TimeScale = 1.5f;
    sequence->Insert(0, MarbolenTween::Fade(*_interlude, 0, 0.25f, Ease::InCirc));
    sequence->Insert(0, MarbolenTween::Scale(*_interlude, to, 0.3f, Ease::InBack));
    sequence->OnComplete = std::move(done);
    return sequence;
}

}  // namespace ui
