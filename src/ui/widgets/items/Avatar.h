#pragma once

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace pursuits {
struct TrovPlayerProfile;
}

namespace ui {

struct PlayerData;

/// How a player is displayed.
class AvatarData : public VisualElementData {
public:
    static std::shared_ptr<AvatarData> FromPlayer(const PlayerData& player);
    static std::shared_ptr<AvatarData> FromProfile(const pursuits::TrovPlayerProfile& profile);

    UI_PROP(std::string, Asset)  ///< image key of the portrait
    UI_PROP(std::string, Frame)  ///< image key of the frame
    UI_PROP(int32_t, Level)
    UI_PROP(float, Progress)  ///< toward the next level, from 0 to 1
};

/// A portrait in its frame: the `AsyncImage`s "player-avatar__portrait" and "player-avatar__frame".
class PlayerAvatar : public VisualElementWithEditorConfigSwitch<AvatarData> {
protected:
    void Bind() override;
};

enum class AvatarSize : int32_t { XSMALL, SMALL, LARGE };
ENUM_NAMES(AvatarSize, XSMALL, SMALL, LARGE)

/// The player's portrait with the level. It can be pressed if it has a callback. Its parts are a
/// `PlayerAvatar`, the label "level-value", the rotating arc "progress-rotator" and the button
/// "avatar-button" on top.
class Avatar : public VisualElementWithEditorConfigSwitch<AvatarData> {
private:
    PressHandler _press;

public:
    Avatar();

    AvatarSize Size() const { return _size; }
    void SetSize(AvatarSize size);
    bool IsLevelHidden() const { return _isLevelHidden; }
    void HideLevel(bool hide);
    void SetLevel(int level);
    /// Shows the progress to the next level, from 0 to 1.
    void SetProgress(float progress);
    void SetCallback(PressHandler::Callback callback);

    // These return their animation, so that callers can continue after it.
    MarbolenTween::Sequence Show() { return ScaleTo(1, 0, engine::Ease::OutBack); }
    MarbolenTween::Sequence Hide() { return ScaleTo(0, 0.01f, engine::Ease::InBack); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    bool OnDataSourceChanged(AvatarData* data) override;

private:
    MarbolenTween::Sequence ScaleTo(float scale, float at, engine::Ease ease);

    AvatarSize _size = AvatarSize::LARGE;
    bool _isLevelHidden = false;
    Animation _animShowHide{*this};
};

}  // namespace ui
