/*
 * Shows the state of a running batch and keeps it current through a subscription. Each status that
 * arrives redraws the progress bar and the counter from the batch's present numbers, then adds
 * table rows for the results that have none yet. Rows already in the table stay as they are.
 */
#include "devtools/fightsim/FightSimWindow.h"

#include "base/CompositeFormat.h"
#include "devtools/fightsim/FightSimTable.h"
#include "devtools/panels/LayerNode.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace devtools {
namespace {

void AddRow(toolkit::Element& table, const std::vector<std::string>& cells) {
    const auto row = std::make_shared<toolkit::Element>();
    row->AddClass("fight-sim__row");
    for (const std::string& text : cells) {
        const auto cell = std::make_shared<toolkit::Label>(text);
        // The row is still empty when its first cell is made, so that cell alone gets the name
        // class.
        cell->AddClass(row->ChildCount() ? "fight-sim__number" : "fight-sim__name");
        row->Add(cell);
    }
    table.Add(row);
}

}  // namespace

FightSimWindow& FightSimWindow::Open(std::shared_ptr<const FightSim> batch) {
    engine::Node& node = MakeLayerNode("FightSim", 900);
    auto& window = node.AddComponent<FightSimWindow>();
    // `OnEnable` dereferences `_batch`, so it has to be assigned before `SetActive`.
    window._batch = std::move(batch);
    node.SetActive(true);
    return window;
}

void FightSimWindow::OnEnable() {
    _root = SceneNode().GetComponent<ui::UIDocument>()->Root();
    _status =
        _batch->StatusAsObservable().Subscribe([this](const std::string& status) { Show(status); });
}

void FightSimWindow::Show(const std::string& status) {
    toolkit::Element& root = *_root;
    ui::WriteText(root, "status", status);
    root.Q("status")->EnableClass("fight-sim__status--error", _batch->HasFailed());
    const auto completed = static_cast<float>(_batch->CompletedFights());
    // At least 1, so that a batch without fights shows 0% and doesn't divide by zero. 30 of 120
    // fights give 25%.
    const auto total = static_cast<float>(std::max<int64_t>(1, _batch->TotalFights()));
    const float percent = completed / total * 100;
    root.Q("progress")->InlineStyle().SetWidth(toolkit::Length::Percent(percent));
    ui::WriteText(root, "counter",
                  base::CompositeFormat(base::Culture::Device(), "{0}/{1} ({2:F0}%)",
                                        _batch->CompletedFights(), _batch->TotalFights(), percent));

    const auto& results = _batch->Results();
    ui::SetVisible(root.Q("results"), !results.empty());
    if (results.empty()) return;
    ui::WriteText(root, "performance", FightSimTable::Performance(results));
    const auto rows = FightSimTable::Rows(results);
    toolkit::Element& headings = *root.Q("headings");
    if (!headings.ChildCount()) AddRow(headings, rows.front());
    toolkit::Element& table = *root.Q("rows");
    // `rows[0]` holds the headings, so result rows start at 1. A table with 3 children goes on at
    // `rows[4]`.
    for (size_t i = table.ChildCount() + 1; i < rows.size(); ++i) AddRow(table, rows[i]);
}

}  // namespace devtools
