#pragma once

#include "engagement/home/HomeLayout.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace zek::services::login::game::v1 {
class ServerInfo;
}

namespace ui {

class StandardButton;

class HomeMenuScreenData : public ScreenData {
public:
    HomeMenuScreenData();
};

/// The screen on which the game starts, and to which it returns: a menu around the player's hero,
/// who is on the stage behind it.
///
/// The server defines the labels and links of the buttons in the groups "top-left", "bottom-left"
/// and "bottom-right", and whether there is a "MOTDBanner". A tutorial can disable the elements
/// with the class "tutorial-disable".
class HomeMenuScreen : public Screen<HomeMenuScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

    /// Sets the picture that replaces the hero if the stage can't show one; empty for none. It also
    /// applies to screens created later.
    static void SetNo3DModelPose(const std::string& image);
    static base::Observable<std::string> No3DModelPoseAsObservable();

protected:
    void OnInit() override;
    void Bind() override;

private:
    using SideNavs = std::vector<engagement::SideNavPtr>;
    using Names = std::vector<std::string>;

    std::vector<StandardButton*> ButtonsIn(const char* group);
    void ShowSideNavs(const SideNavs& sideNavs, const std::optional<Names>& exceptions);
    /// Opens the `HeroInspectScreen` when the player taps the hero.
    void FollowTapsOnHero();
    void ShowServerInfo(const zek::services::login::game::v1::ServerInfo* info);

    toolkit::Vector2 _heroPressedAt;
    Animation _animShowHide{*this};
};

}  // namespace ui
