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

/// Where the game begins and comes back to: a menu around the player's hero, who stands on the
/// stage behind it.
///
/// The server says what its buttons are called and where they lead, for the groups "top-left",
/// "bottom-left" and "bottom-right", and whether there is a "MOTDBanner". Elements with the class
/// "tutorial-disable" are those that a tutorial may switch off.
class HomeMenuScreen : public Screen<HomeMenuScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

    /// The picture of the hero where he can't stand on the stage; empty for none. Also for screens
    /// that come later.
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
    /// A tap on the hero shows him alone.
    void FollowTapsOnHero();
    void ShowServerInfo(const zek::services::login::game::v1::ServerInfo* info);

    toolkit::Vector2 _heroPressedAt;
    Animation _animShowHide{*this};
};

}  // namespace ui
