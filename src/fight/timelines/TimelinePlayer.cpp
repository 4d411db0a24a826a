/*
 * Drives a timeline director through one run after another for a bound character. `Play` starts a
 * run, and `DoUpdate` then follows the character, advances the director and counts down a delayed
 * stop. A run finishes in `End`, whether the director stops, `Stop` is called or the countdown
 * elapses. Enabled players enter themselves in one static list, which `All` exposes.
 */
#include "fight/timelines/TimelinePlayer.h"

#include "fight/figures/AttachmentTransforms.h"
#include "fight/timelines/TimelineController.h"

namespace fight {
namespace {

std::vector<TimelinePlayer*>& Running() {
    static std::vector<TimelinePlayer*> players;
    return players;
}

}  // namespace

const std::vector<TimelinePlayer*>& TimelinePlayer::All() { return Running(); }

void TimelinePlayer::OnCreate() {
    _director = SceneNode().GetComponentInChildren<TimelineDirector>(true);
    _swipes = SceneNode().GetComponentsInChildren<SwipeController>(true);
    if (!_director) return;
    _director->OnStopped = [this] { End(); };
    // The controller is looked up when a marker fires, because the player can be bound to another
    // character between runs.
    _director->OnMarker = [this](const VfxTimelineMarker& marker, float late) {
        auto* const timelines =
            _character ? _character->GetComponent<TimelineController>() : nullptr;
        if (timelines && timelines->OnMarker) timelines->OnMarker(marker, late);
    };
}

void TimelinePlayer::OnEnable() {
    Running().push_back(this);
    // `Play` activates the node before it sets `_isPlaying`, so a normal start ends here and keeps
    // its own start time.
    if (!_isPlaying) return;
    _director->SetTime(0);
    _director->Play();
}

void TimelinePlayer::OnDisable() {
    std::erase(Running(), this);
    if (_isPlaying) _director->Stop();
}

void TimelinePlayer::BindExternalObjects(engine::Node& character,
                                         const TimelineBindingTable& bindings) {
    _character = character;
    _director->SetBindings(bindings, &character);
    if (_swipes.empty()) return;
    const auto* const points = character.GetComponentInChildren<AttachmentTransforms>(true);
    const auto orOne = [](float scale) { return scale > 0 ? scale : 1; };
    // Trails grow with the ratio of both scales: 1.2 for a character and 0.8 for the original give
    // 1.5. Scales that are zero, negative or missing count as 1.
    const float scale = orOne(points ? points->CharacterScale : 1) / orOne(OriginalCharacterScale);
    for (SwipeController* const swipe : _swipes) swipe->ApplyAutoScale(scale);
}

void TimelinePlayer::Play(Start start) {
    SceneNode().SetActive(!start.Paused);
    _run = start.Run;
    _onStopped = std::move(start.OnStopped);
    _director->SetWrapMode(start.WrapMode.value_or(_director->WrapMode));
    _director->SetTime(start.Time);
    _director->SetSpeed(1);
    if (!start.Paused) {
        _director->Play();
        if (start.ShowsAtOnce) _director->Evaluate();
    }
    _isPlaying = true;
}

void TimelinePlayer::Stop(float transitionTime) {
    if (!_isPlaying) return;
    if (transitionTime > 0) {
        _stopsIn = transitionTime;
    } else {
        End();
    }
}

void TimelinePlayer::Interrupt() {
    if (!_isPlaying) return;
    _director->Interrupt();
    Stop(2);
}

void TimelinePlayer::End() {
    // The flag is cleared first, so a nested call, for example through the director's `OnStopped`,
    // returns here and the callback runs once.
    if (!std::exchange(_isPlaying, false)) return;
    _run = {};
    _stopsIn = 0;
    _director->Stop();
    if (const auto onStopped = std::exchange(_onStopped, nullptr)) onStopped(*this);
}

void TimelinePlayer::DoUpdate(float seconds) {
    if (!_director) return;
    if (Follows && _character) {
        const engine::Vector3 at = _character->Position();
        SceneNode().SetPosition({at.x, StaysOnFloor ? 0 : at.y, at.z});
        SceneNode().SetRotation(_character->Rotation() *
                                engine::Quaternion::Euler(GetRotationOffset()));
    }
    _director->Advance(seconds);
    // If `Advance` has already ended the run, `_stopsIn` is 0 and nothing happens. With 0.5 left
    // and steps of 0.2, the third update ends the run.
    if (_stopsIn > 0 && (_stopsIn -= seconds) <= 0) End();
}

engine::Vector3 TimelinePlayer::GetRotationOffset() const {
    // Mirroring negates the turn about Y and drops the other two: (10, 30, 5) becomes (0, -30, 0).
    return IsMirrored ? engine::Vector3{0, -RotationOffset.y, 0} : RotationOffset;
}

}  // namespace fight
