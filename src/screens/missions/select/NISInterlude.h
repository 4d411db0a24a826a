#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "trov/assets/fighting/common/panels/panels.fwd.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace toolkit {
struct PointerEvent;
}

namespace ui {

class TrovImage;
class TrovRadialnputMeter;

/// Tells a comic. Each tap reveals the next text, or the next panel; a finger that stays skips all
/// that is left. A page has the places for panels that are the children of "panels-art-holder", and
/// above them, for their texts, of "panels-text-holder".
class NISInterlude final : public VisualElementWithSubscriptions {
public:
    using Panel = trov::assets::fighting::common::panels::ComicStripPanel;
    using PanelText = trov::assets::fighting::common::panels::ComicStripPanelText;
    using Panels = std::vector<std::shared_ptr<const Panel>>;

    static constexpr int MaxPanelsOnScreen = 4;

    /// Called once, when the story has been told or skipped.
    std::function<void()> OnInterludeCompleteCallback;

    /// Tells them from the first one on.
    void StartInterlude(Panels panels);
    void SkipInterlude();

protected:
    void Bind() override;

private:
    Element& Place(const char* holder, int panel);
    void HideAllPanels();
    void ShowPanel(int index);
    void AddText(Element& place, const Panel& panel, const PanelText& text);
    void Beckon();
    void RevealArt();
    void RevealText();
    void Advance();

    void Press(const toolkit::PointerEvent& down);
    void MoveMeter(const toolkit::PointerEvent& pointer);
    void Release();

    Panels _panels;
    int _panel = 0;             // the one that is being read
    int _texts = 0;             // so many of its texts are there
    bool _isArtToCome = false;  // the story begins with a caption alone
    bool _isHeld = false;
    TrovRadialnputMeter* _meter = nullptr;
    Animation _reveal{*this}, _beckon{*this};
};

}  // namespace ui
