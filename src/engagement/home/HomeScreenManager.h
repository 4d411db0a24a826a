#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "base/DisposableCollection.h"
#include "engagement/home/HomeLayout.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace engagement {

/// Builds the layout of the home screens from the config data. The game can assign tiles to the
/// dynamic slots. Main thread.
class HomeScreenManager : public platform::Manager {
public:
    using Venue = landing::assets::home::client::Venue;

    explicit HomeScreenManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    // The observables don't emit before the first config data has arrived.

    /// All tiles that have ever been in the config data, in no particular order.
    const std::vector<PanelPtr>& Panels() const { return _panels; }
    base::Observable<std::vector<PanelPtr>> PanelsAsObservable() const { return _panelsSubject; }
    /// Null if no section has a column.
    const LayoutPtr& Layout() const { return _layout; }
    base::Observable<LayoutPtr> LayoutAsObservable() const { return _layoutSubject; }
    const std::vector<SideNavPtr>& SideNavs() const { return _sideNavs; }
    base::Observable<std::vector<SideNavPtr>> SideNavsAsObservable() const {
        return _sideNavsSubject;
    }
    /// The venue that the stage behind the home screen shows; null if there is none.
    const std::shared_ptr<const Venue>& ActiveVenue() const { return _activeVenue; }
    base::Observable<std::shared_ptr<const Venue>> ActiveVenueAsObservable() const {
        return _activeVenueSubject;
    }

    /// Assigns a tile to all slots with this key. The slots are left out while there is no tile
    /// with this id.
    void SetDynamicPanel(const std::string& key, const std::string& panelId);
    /// Null leaves the slots out.
    void SetDynamicPanel(const std::string& key, PanelPtr panel);

private:
    using Panel = PanelWithState::Panel;
    using ColumnAsset = landing::assets::home::client::Column;
    using SectionAsset = landing::assets::home::client::Section;
    using SideNavAsset = landing::assets::home::client::SideNav;
    template <class T>
    using ListOf = std::vector<std::shared_ptr<const T>>;

    void OnPanelAssets(const ListOf<Panel>& assets);
    void OnSideNavAssets(const ListOf<SideNavAsset>& assets);
    void BuildLayout();
    Column BuildColumn(const std::shared_ptr<const ColumnAsset>& asset) const;
    PanelPtr DynamicPanel(const std::variant<std::string, PanelPtr>& chosen) const;

    std::map<std::string, std::shared_ptr<PanelWithState>> _panelsById;
    /// The assigned tiles or their ids, by the slots' keys.
    std::map<std::string, std::variant<std::string, PanelPtr>> _dynamicPanels;
    std::optional<ListOf<ColumnAsset>> _columns;
    std::optional<ListOf<SectionAsset>> _sections;

    std::vector<PanelPtr> _panels;
    LayoutPtr _layout;
    std::vector<SideNavPtr> _sideNavs;
    std::shared_ptr<const Venue> _activeVenue;
    const base::ReplaySubject<std::vector<PanelPtr>> _panelsSubject;
    const base::ReplaySubject<LayoutPtr> _layoutSubject;
    const base::ReplaySubject<std::vector<SideNavPtr>> _sideNavsSubject;
    const base::ReplaySubject<std::shared_ptr<const Venue>> _activeVenueSubject;

    std::optional<platform::TypedAssetBehaviorSubject<Panel>> _panelAssets;
    std::optional<platform::TypedAssetBehaviorSubject<ColumnAsset>> _columnAssets;
    std::optional<platform::TypedAssetBehaviorSubject<SectionAsset>> _sectionAssets;
    std::optional<platform::TypedAssetBehaviorSubject<SideNavAsset>> _sideNavAssets;
    std::optional<platform::TypedAssetBehaviorSubject<Venue>> _venueAssets;
    base::DisposableCollection _subs;
};

}  // namespace engagement
