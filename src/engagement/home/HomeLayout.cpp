/*
 * Gives access to the config data of the home screens' tiles and side buttons, and groups the
 * buttons by location. A tile is a lasting object whose data is replaced by OnAsset, which also
 * notifies observers through the lock flag. A button only reads from the asset it wraps. Missing
 * texts come out empty, because protobuf returns default values for unset fields.
 */
#include "engagement/home/HomeLayout.h"

#include <algorithm>

#include "landing/assets/home/client/home.pb.h"

namespace engagement {

using presentation::assets::images::client::ParallaxImage;

// Starts with an empty asset, so that the getters work before the first OnAsset.
PanelWithState::PanelWithState(std::string id)
    : _id(std::move(id)), _asset(std::make_shared<const Panel>()) {}

std::string PanelWithState::PanelType() const { return _asset->panel_type(); }
std::string PanelWithState::Dynamic() const { return _asset->dynamic(); }
std::string PanelWithState::RedDotKey() const { return _asset->red_dot_key(); }
std::string PanelWithState::Title() const { return _asset->title().translated(); }
std::string PanelWithState::Subtitle() const { return _asset->subtitle().translated(); }
std::string PanelWithState::Info() const { return _asset->info().translated(); }
std::string PanelWithState::Description() const { return _asset->description().translated(); }
bool PanelWithState::IsBlank() const { return _asset->blank(); }
std::string PanelWithState::CallToAction() const { return _asset->call_to_action().url(); }

// The pointer shares ownership of the whole asset, so an image in use stays valid after OnAsset
// has replaced the asset.
std::shared_ptr<const ParallaxImage> PanelWithState::Image() const {
    return _asset->has_image() ? std::shared_ptr<const ParallaxImage>(_asset, &_asset->image())
                               : nullptr;
}

// Uses the lock flag only as a signal and ignores its value. The weak pointer keeps a subscription
// from extending the tile's life; once the tile is gone, nothing is emitted.
base::Observable<PanelPtr> PanelWithState::Changed() const {
    return _isLocked.Select([weak = weak_from_this()](bool) -> PanelPtr { return weak.lock(); })
        .WhereNotNull();
}

// The asset must not be null. It is stored before the flag is sent, so that observers read the new
// data. The flag is sent even if it is unchanged, since Changed depends on it for other changes
// such as a new title.
void PanelWithState::OnAsset(std::shared_ptr<const Panel> asset) {
    _asset = std::move(asset);
    _isLocked.OnNext(_asset->locked());
}

const std::string& SideNav::ID() const { return Asset->i_d(); }
int32_t SideNav::Priority() const { return Asset->priority(); }
const std::string& SideNav::Label() const { return Asset->label().translated(); }
const std::string& SideNav::Icon() const { return Asset->icon(); }
bool SideNav::IsLocked() const { return Asset->locked(); }
const std::string& SideNav::LockedTitle() const { return Asset->locked_title().translated(); }
const std::string& SideNav::LockedDescription() const {
    return Asset->locked_description().translated();
}
const std::string& SideNav::CallToAction() const { return Asset->call_to_action().url(); }
const std::string& SideNav::Location() const { return Asset->location(); }
const std::string& SideNav::Style() const { return Asset->style(); }
const std::string& SideNav::Accent() const { return Asset->accent(); }

// Locations "left", "right", "left" give two groups: both left buttons in their given order, then
// the right one. Buttons without a location form a group of their own.
std::vector<std::vector<SideNavPtr>> GroupByLocation(const std::vector<SideNavPtr>& sideNavs) {
    std::vector<std::vector<SideNavPtr>> groups;
    for (const auto& sideNav : sideNavs) {
        // A group is created with its first button, so front() always exists and stands for the
        // location of the whole group.
        const auto group = std::ranges::find(groups, sideNav->Location(), [](const auto& members) {
            return members.front()->Location();
        });
        if (group == groups.end()) {
            groups.push_back({sideNav});
        } else {
            group->push_back(sideNav);
        }
    }
    return groups;
}

}  // namespace engagement
