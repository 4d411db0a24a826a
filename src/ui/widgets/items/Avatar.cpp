/*
 * Shows a player's portrait, frame, level and progress, and lets the whole be pressed, resized and
 * scaled in or out. The factories turn a player or a profile into AvatarData; callbacks registered
 * in Bind then carry each changed property to its element. Avatar handles level and progress
 * itself and hands its data source on to the nested PlayerAvatar, which handles the two images, so
 * both follow the same data.
 */
#include "ui/widgets/items/Avatar.h"

#include "pursuits/username/TrovPlayerProfile.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/RootState.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

using engine::Ease;

namespace {

constexpr PressLook Look{.Ground = "", .ClickSound = AudioEvents::Click};

const std::map<AvatarSize, std::string> SizeClasses = {{AvatarSize::XSMALL, "avatar--xsmall"},
                                                       {AvatarSize::SMALL, "avatar--small"},
                                                       {AvatarSize::LARGE, "avatar--large"}};

}  // namespace

std::shared_ptr<AvatarData> AvatarData::FromPlayer(const PlayerData& player) {
    auto data = std::make_shared<AvatarData>();
    data->SetAsset(player.AvatarOrDefault());
    data->SetFrame(player.FrameOrDefault());
    data->SetLevel(player.Level);
    data->SetProgress(player.LevelProgress());
    return data;
}

// Goes through PlayerData so that the fallbacks for portrait and frame apply here too. Only
// avatar, level and frame are filled in; other fields, and so the progress, come from the defaults
// of PlayerData.
std::shared_ptr<AvatarData> AvatarData::FromProfile(const pursuits::TrovPlayerProfile& profile) {
    return FromPlayer(
        {.Avatar = profile.ProfileImage, .Level = profile.Level, .Frame = profile.Frame()});
}

void PlayerAvatar::Bind() {
    // Ties a property to an image through a pointer to its getter. The part is looked up at each
    // change, so a layout without it is simply skipped.
    const auto follow = [this](const char* property, const char* part,
                               const std::string& (AvatarData::*key)() const) {
        RegisterPropertyChangeCallback(property, [this, part, key](AvatarData& data) {
            if (auto* const image = Q<AsyncImage>(part)) image->SetImageKey((data.*key)());
        });
    };
    follow("Asset", "player-avatar__portrait", &AvatarData::Asset);
    follow("Frame", "player-avatar__frame", &AvatarData::Frame);
}

// Presses stay off until SetCallback provides a callback. SetSize is called because the initial
// value of the field alone adds no class.
Avatar::Avatar() : _press(*this, Look) {
    _press.IsEnabled = false;
    SetSize(_size);
}

void Avatar::Bind() {
    _press.SetTarget(Q("avatar-button"));
    RegisterPropertyChangeCallback("Level", [this](AvatarData& data) { SetLevel(data.Level()); });
    RegisterPropertyChangeCallback("Progress",
                                   [this](AvatarData& data) { SetProgress(data.Progress()); });
}

// The nested portrait gets the new source even when the data is null, so it does not keep the
// previous player. The result is false for null data.
bool Avatar::OnDataSourceChanged(AvatarData* data) {
    if (auto* const player = Q<PlayerAvatar>()) player->SetDataSource(OwnDataSource());
    return data != nullptr;
}

void Avatar::SetSize(AvatarSize size) {
    _size = size;
    SwapInClassList(*this, size, SizeClasses);
}

void Avatar::HideLevel(bool hide) {
    _isLevelHidden = hide;
    EnableClass("hide-level", hide);
}

void Avatar::SetLevel(int level) { WriteText(*this, "level-value", std::to_string(level)); }

void Avatar::SetProgress(float progress) {
    if (auto* const arc = Q("progress-rotator")) {
        // Maps 0 to 50 degrees, 0.5 to 0 and 1 to -50. Values outside the range stop at the ends
        // of the arc.
        arc->SetTransformRotation({0, 0, 50 - 100 * std::clamp(progress, 0.f, 1.f)});
    }
}

void Avatar::SetCallback(PressHandler::Callback callback) {
    // Must be read before the move, which leaves the parameter in an unspecified state. An empty
    // callback switches presses off again.
    _press.IsEnabled = callback != nullptr;
    _press.OnClick = std::move(callback);
}

// Ends a press under way before the avatar changes its scale. The tween lasts 0.25 seconds from
// the given position, so Hide, which starts at 0.01, ends at 0.26.
MarbolenTween::Sequence Avatar::ScaleTo(float scale, float at, Ease ease) {
    _press.Abort();
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(at, MarbolenTween::Scale(*this, scale, 0.25f, ease));
    return sequence;
}

void Avatar::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithEditorConfigSwitch::DeclareAttributes(attributes);
    attributes.Add("size", &Avatar::SetSize);
    attributes.Add("is-level-hidden", &Avatar::HideLevel);
}

}  // namespace ui
