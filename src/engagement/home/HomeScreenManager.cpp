/*
 * Turns the config data for the home screens into values that can be read or observed. `Init`
 * subscribes to one stream per kind of asset. Changes to panels, columns or sections, as well as
 * `SetDynamicPanel`, end in `BuildLayout`, which builds a complete new layout from the stored
 * lists. It calls `BuildColumn` for each placed column, which asks `DynamicPanel` where the game
 * has assigned a tile. Side navs and the venue have subjects of their own and don't touch the
 * layout.
 */
#include "engagement/home/HomeScreenManager.h"

#include <algorithm>

#include "landing/assets/home/client/home.pb.h"

namespace engagement {
namespace {

/// A slot as defined in the config data.
class PanelSlot : public IPanelLoadInfo {
public:
    using Asset = landing::assets::home::client::PanelLoadInfo;

    explicit PanelSlot(std::shared_ptr<const Asset> asset) : _asset(std::move(asset)) {}

    std::string PanelType() const override { return _asset->panel_type(); }
    std::string PanelID() const override { return _asset->panel_i_d(); }
    std::string Dynamic() const override { return _asset->dynamic(); }
    std::string RedDotKey() const override { return _asset->red_dot_key(); }

private:
    // Points to a slot inside a column's asset but shares ownership of the whole column, so the
    // slot stays valid after newer config data has replaced that column.
    const std::shared_ptr<const Asset> _asset;
};

}  // namespace

HomeScreenManager::HomeScreenManager(platform::Root& root) : Manager(root, "home") {}

void HomeScreenManager::Init() {
    _panelAssets.emplace(*this);
    _columnAssets.emplace(*this);
    _sectionAssets.emplace(*this);
    _sideNavAssets.emplace(*this);
    _venueAssets.emplace(*this);
    _subs.Add(_panelAssets->AllValues().Subscribe(
        [this](const ListOf<Panel>& assets) { OnPanelAssets(assets); }));
    _subs.Add(_columnAssets->AllValues().Subscribe([this](const ListOf<ColumnAsset>& assets) {
        _columns = assets;
        BuildLayout();
    }));
    _subs.Add(_sectionAssets->AllValues().Subscribe([this](const ListOf<SectionAsset>& assets) {
        _sections = assets;
        BuildLayout();
    }));
    _subs.Add(_sideNavAssets->AllValues().Subscribe(
        [this](const ListOf<SideNavAsset>& assets) { OnSideNavAssets(assets); }));
    _subs.Add(_venueAssets->AllValues().Subscribe([this](const ListOf<Venue>& assets) {
        // Only the first venue counts. An empty list resets the value to null, which is emitted as
        // well.
        _activeVenue = assets.empty() ? nullptr : assets.front();
        _activeVenueSubject.OnNext(_activeVenue);
    }));
}

base::Task<> HomeScreenManager::Shut() {
    // The callbacks capture `this`, so they must not run after the shutdown.
    _subs.Clear();
    co_return;
}

void HomeScreenManager::OnPanelAssets(const ListOf<Panel>& assets) {
    for (const auto& asset : assets) {
        // A known id keeps its object, so that holders of the pointer see the new data. Entries
        // are never erased: a panel missing from `assets` keeps its last data.
        auto& panel = _panelsById[asset->i_d()];
        if (!panel) panel = std::make_shared<PanelWithState>(asset->i_d());
        panel->OnAsset(asset);
    }
    _panels.clear();
    for (const auto& [id, panel] : _panelsById) _panels.push_back(panel);
    _panelsSubject.OnNext(_panels);
    // A dynamic slot may be waiting for an id that has just arrived.
    BuildLayout();
}

void HomeScreenManager::OnSideNavAssets(const ListOf<SideNavAsset>& assets) {
    _sideNavs.clear();
    for (const auto& asset : assets) _sideNavs.push_back(std::make_shared<const SideNav>(asset));
    // Higher priorities come first, equal ones are ordered by ID: b (2), low (1), a (2) become a,
    // b, low. Widening before the negation keeps the lowest 32-bit value from overflowing.
    std::ranges::sort(_sideNavs, {}, [](const SideNavPtr& sideNav) {
        return std::pair(-int64_t{sideNav->Priority()}, sideNav->ID());
    });
    _sideNavsSubject.OnNext(_sideNavs);
}

// Stores just the id. Each build looks it up again, so the panel may arrive later.
void HomeScreenManager::SetDynamicPanel(const std::string& key, const std::string& panelId) {
    _dynamicPanels[key] = panelId;
    BuildLayout();
}

void HomeScreenManager::SetDynamicPanel(const std::string& key, PanelPtr panel) {
    _dynamicPanels[key] = std::move(panel);
    BuildLayout();
}

void HomeScreenManager::BuildLayout() {
    // The two lists arrive separately. An empty list counts as arrived, an unset optional doesn't.
    if (!_columns || !_sections) return;
    auto layout = std::make_shared<engagement::Layout>();
    auto& sections = layout->Sections;
    for (const auto& asset : *_sections) {
        Section section{
            asset->i_d(), asset->priority(), asset->title().translated(), asset->in_bar(), {}};
        for (const auto& column : *_columns) {
            if (column->section() == section.ID) section.Columns.push_back(BuildColumn(column));
        }
        // Lower values come first, unlike for side navs. Equal ones keep their config order.
        std::ranges::stable_sort(section.Columns, {}, &Column::Priority);
        if (!section.Columns.empty()) sections.push_back(std::move(section));
    }
    std::ranges::stable_sort(sections, {}, &Section::Priority);
    _layout = sections.empty() ? nullptr : std::move(layout);
    _layoutSubject.OnNext(_layout);
}

Column HomeScreenManager::BuildColumn(const std::shared_ptr<const ColumnAsset>& asset) const {
    Column column{asset->i_d(), asset->priority(), {}};
    for (const auto& slot : asset->panels()) {
        // There are three outcomes: without a key or an assignment the slot shows its configured
        // tile, with an assigned panel it shows that one, and with an assignment that yields null
        // it is left out. The column stays even if it ends up without panels.
        const auto chosen =
            slot.dynamic().empty() ? _dynamicPanels.end() : _dynamicPanels.find(slot.dynamic());
        if (chosen == _dynamicPanels.end()) {
            column.Panels.push_back(std::make_shared<const PanelSlot>(
                std::shared_ptr<const PanelSlot::Asset>(asset, &slot)));
        } else if (auto panel = DynamicPanel(chosen->second)) {
            column.Panels.push_back(std::move(panel));
        }
    }
    return column;
}

PanelPtr HomeScreenManager::DynamicPanel(const std::variant<std::string, PanelPtr>& chosen) const {
    if (const auto* const panel = std::get_if<PanelPtr>(&chosen)) return *panel;
    const auto found = _panelsById.find(std::get<std::string>(chosen));
    return found == _panelsById.end() ? nullptr : found->second;
}

}  // namespace engagement
