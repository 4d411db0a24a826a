/*
 * Writes a relay region and its ping into a label, taking the region either from the relay's
 * measurements or from the server's choice. Both binding functions hide the label and then follow
 * their source until `subs` is disposed of; they capture the label by reference, so it has to live
 * at least that long. An update hides the label first and shows it again only if there is a region
 * to name.
 */
#include "screens/pvp/PvPRegionDisplay.h"

#include <algorithm>

#include "base/Text.h"
#include "modes/duels/DuelRegions.h"
#include "toolkit/controls/Label.h"
#include "trov/services/duels/game/v1/duels.pb.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using modes::FerroxManager;

namespace {

constexpr Text BestRegion{"ID_SCREENS_PVP_BASE_REGION_BEST"};
constexpr Text SelectedRegion{"ID_SCREENS_PVP_BASE_REGION_SELECTED"};

/// Omits the ping if it is 0, which means that it wasn't measured.
void SetLabel(toolkit::Label& label, const Text& prefix, const std::string& region, int32_t ping) {
    // The upper-case code completes the key and is also the fallback text: "eu" looks up
    // "ID_SCREENS_PVP_BASE_REGION_EU", or else shows "EU".
    const std::string code = StringUtils::ToUpper(region);
    std::string text = std::string(prefix) + " " +
                       StringsBase::GetString("ID_SCREENS_PVP_BASE_REGION_" + code, code);
    if (ping > 0) text += " - " + std::to_string(ping) + "ms";
    label.SetText(StringUtils::ToUpper(text));
    Show(&label);
}

void ApplyMeasured(toolkit::Label& label, const FerroxManager::RegionList& regions) {
    Hide(&label);
    if (!regions || regions->empty()) {
        // The result comes back through the subscription that led here, which then calls this
        // function again with a filled list.
        return GameUIManager::SendUIMessage(MultiplayerMeasurePingMessage());
    }
    const auto nearest = modes::DuelRegions::NearestMeasuredRegion(*regions);
    // A list without a usable ping, such as "eu" with 0, has no nearest region, and the label
    // stays hidden.
    if (nearest) SetLabel(label, BestRegion, nearest->Name, nearest->Ping);
}

}  // namespace

void PvPRegionDisplay::BindMeasuredBestRegion(toolkit::Label& label,
                                              base::DisposableCollection& subs) {
    Hide(&label);
    const auto* const relay = GameUIManager::ManagerOfType<FerroxManager>();
    if (!relay) return;
    subs.Add(relay->RegionsObservable().ObserveOnMainThread().Subscribe(
        [&label](const FerroxManager::RegionList& regions) { ApplyMeasured(label, regions); }));
}

void PvPRegionDisplay::BindServerChosenRegion(toolkit::Label& label,
                                              const modes::DuoLobbyPtr& lobby,
                                              base::DisposableCollection& subs) {
    using trov::services::duels::game::v1::DuelLobbyData;
    Hide(&label);
    const auto* const relay = GameUIManager::ManagerOfType<FerroxManager>();
    if (!lobby || !relay) return;
    subs.Add(
        base::CombineLatest(
            [](const std::optional<DuelLobbyData>& data, const FerroxManager::RegionList&) {
                // The regions are ignored here. They are combined so that a new measurement runs
                // `SetAssignedRegion()` again, which reads the ping itself.
                return data ? data->region() : "";
            },
            lobby->ObserveServerData<DuelLobbyData>(), relay->RegionsObservable())
            .ObserveOnMainThread()
            .Subscribe([&label](const std::string& region) { SetAssignedRegion(label, region); }));
}

void PvPRegionDisplay::SetAssignedRegion(toolkit::Label& label, const std::string& region) {
    Hide(&label);
    if (region.empty()) return;
    const auto* const relay = GameUIManager::ManagerOfType<FerroxManager>();
    const auto regions = relay ? relay->Regions() : FerroxManager::RegionList();
    int32_t ping = 0;
    for (const modes::Region& measured : regions.value_or(std::vector<modes::Region>())) {
        // Takes the first positive ping among the entries with this name, ignoring case: "eu" with
        // 0 followed by "EU" with 60 gives 60.
        if (ping <= 0 && base::ToLowerAscii(measured.Name) == base::ToLowerAscii(region)) {
            ping = measured.Ping;
        }
    }
    SetLabel(label, SelectedRegion, region, ping);
}

}  // namespace ui
