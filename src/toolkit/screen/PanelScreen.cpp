/*
 * Connects a stack of panels to the engine: input events go in, and textured meshes come out. In
 * each frame, a step after `FrameLoop::Events` passes the screen size and starts the stack, and
 * the `Interface` step finishes it and uploads the pictures that changed. `Draw` then only refers
 * to what was uploaded. `_shown` links these steps: it holds the texture, material and mesh of a
 * panel under the panel's address, so a panel has to be removed before it is destroyed.
 */
#include "toolkit/screen/PanelScreen.h"

#include "engine/device/Device.h"
#include "toolkit/core/Renderer.h"

using engine::FrameLoop;

namespace toolkit {

namespace {

// The destructor removes the loop step by this name, so both places must use the same one.
constexpr const char* InputEntry = "InterfaceInput";

/// Converts the engine's pixels, whose y axis points up.
Vector2 FromTop(Vector2 pixels) {
    // At a screen height of 1080, a y of 1070 becomes 10.
    return {pixels.x, static_cast<float>(engine::Device::Current().ScreenHeight) - pixels.y};
}

}  // namespace

PanelScreen::PanelScreen(engine::Application& application, engine::Shader& shader)
    : _application(application), _shader(shader) {
    engine::World& world = application.World();
    _subs.Add(world.Input.Events().Subscribe([this](const auto& event) { Hear(event); }));
    world.Loop.InsertAfter(FrameLoop::Events, {InputEntry,
                                               [this, &world] {
                                                   // Comes before `Begin`, so that a new window size
                                                   // already counts in this frame.
                                                   Resize();
                                                   _stack.Begin(world.Clock.unscaledDelta);
                                               },
                                               {}});
    world.Loop.Set(FrameLoop::Interface, [this, &world] {
        _stack.Finish();
        // Layout events may have started animations.
        if (world.Tweens.ApplyStartValues()) _stack.Finish();
        // Without graphics the layout above still runs, but nothing enters `_shown`, so `Draw`
        // adds no commands.
        if (engine::Device::Current().GraphicsApi == engine::GraphicsApi::None) return;
        for (Panel* panel : _stack.All()) {
            // An empty panel needs no texture.
            if (panel->Drawn().Entries.empty()) {
                // Also frees the mesh and material, and `Draw` skips the panel until the next
                // `Upload`.
                _shown.erase(panel);
            } else if (panel->PictureChanged()) {
                Upload(*panel);
            }
        }
    });
    application.Scenes().Interface = [this](auto& commands) { Draw(commands); };
}

// The loop steps and the scene callback capture `this`, so they must not outlive the screen.
PanelScreen::~PanelScreen() {
    FrameLoop& loop = _application.World().Loop;
    loop.Remove(InputEntry);
    _application.Scenes().Interface = {};
    loop.Set(FrameLoop::Interface, {});
}

void PanelScreen::Add(Panel& panel) {
    _stack.Add(panel);
    Resize();
}

void PanelScreen::Remove(Panel& panel) {
    _stack.Remove(panel);
    // Otherwise a later panel at the same address would take over this one's texture.
    _shown.erase(&panel);
}

void PanelScreen::Resize() {
    const engine::Device& device = engine::Device::Current();
    _stack.SetPixels(
        {static_cast<float>(device.ScreenWidth), static_cast<float>(device.ScreenHeight)});
}

void PanelScreen::Hear(const engine::Input::Event& event) {
    if (const auto* move = std::get_if<engine::MouseMove>(&event)) {
        _stack.Push(PointerInput{.Position = FromTop(move->Position)});
    } else if (const auto* button = std::get_if<engine::MouseButton>(&event)) {
        if (button->Button != 0) return;
        _stack.Push(PointerInput{.What = button->Down ? PointerInput::Down : PointerInput::Up,
                                 .Position = FromTop(button->Position)});
    } else if (const auto* finger = std::get_if<engine::Finger>(&event)) {
        // The mouse branches above handle the mouse, so it must not count as a touch too.
        if (finger->IsMouse) return;
        PointerInput input{.Id = finger->Index + 1,
                           .Type = PointerType::Touch,
                           .Position = FromTop(finger->Position),
                           .IsPrimary = finger->Index == 0};
        switch (finger->Phase) {
            case engine::TouchPhase::Began:
                input.What = PointerInput::Down;
                break;
            case engine::TouchPhase::Ended:
                input.What = PointerInput::Up;
                break;
            case engine::TouchPhase::Canceled:
                input.What = PointerInput::Cancel;
                break;
            // In other phases `What` keeps its default, as it does for mouse moves.
            default:
                break;
        }
        _stack.Push(input);
    } else if (const auto* wheel = std::get_if<engine::Wheel>(&event)) {
        // The vertical delta changes its sign for the same reason as the positions: y points down
        // in panels.
        _stack.Push(WheelInput{FromTop(wheel->Position), {wheel->Delta.x, -wheel->Delta.y}});
    } else if (const auto* key = std::get_if<engine::Key>(&event)) {
        if (key->Down) _stack.Push(KeyInput{key->Code, key->Shift, key->Control});
    } else if (const auto* text = std::get_if<engine::Text>(&event)) {
        _stack.Push(TextInput{text->Typed});
    }
}

// Paints the panel and copies the changed parts to its texture. A new panel or a new picture size
// needs a new texture, which has no content yet, so the whole picture then counts as changed.
void PanelScreen::Upload(Panel& panel) {
    const Picture& picture = panel.Paint();
    Shown& shown = _shown[&panel];
    std::vector<Rect> changed = picture.Changed;
    if (!shown.Texture || shown.Texture->Width() != picture.Width ||
        shown.Texture->Height() != picture.Height) {
        shown.Texture = std::make_unique<engine::Texture>(engine::TextureSettings{
            .Width = picture.Width, .Height = picture.Height, .Filter = engine::FilterMode::Point});
        shown.Material = std::make_unique<engine::Material>(_shader);
        shown.Material->Properties.SetTexture(engine::ToPropertyId("_Picture"),
                                              shown.Texture.get());
        // With no old flags to compare, `Cover` builds the mesh anew for the new size.
        shown.Filled.clear();
        changed = {{0, 0, float(picture.Width), float(picture.Height)}};
    }
    Cover(shown, picture, changed);
    for (const Rect& part : changed) {
        const int x = static_cast<int>(part.x), y = static_cast<int>(part.y);
        const int width = static_cast<int>(part.width), height = static_cast<int>(part.height);
        if (width <= 0 || height <= 0) continue;
        // Textures begin with the bottom row.
        std::vector<uint8_t> pixels;
        pixels.reserve(size_t{4} * width * height);
        // Copies the lowest row first. `Stride` is in bytes, and a pixel has four.
        for (int row = height; row-- > 0;) {
            const uint8_t* const from = picture.Pixels + (y + row) * picture.Stride + 4 * x;
            pixels.insert(pixels.end(), from, from + 4 * width);
        }
        // The part's lower edge is measured from the bottom: in a picture 100 high, a part at y 10
        // with height 20 goes to row 70.
        shown.Texture->SetPixels(x, picture.Height - y - height, width, height, std::move(pixels));
    }
}

/// Updates the mesh of tiles that aren't fully transparent. During a fight, most of a panel is
/// transparent, and drawing it would cost as much as the rest.
void PanelScreen::Cover(Shown& shown, const Picture& picture, const std::vector<Rect>& changed) {
    constexpr int side = 64;
    // Rounds up, so a width of 130 gives three columns, the last of them 2 pixels wide.
    const int columns = (picture.Width + side - 1) / side;
    const int rows = (picture.Height + side - 1) / side;
    const auto isFilled = [&](int column, int row) {
        const int x = column * side, width = std::min(side, picture.Width - x);
        for (int y = row * side; y < std::min((row + 1) * side, picture.Height); ++y) {
            const uint8_t* const from = picture.Pixels + y * picture.Stride + 4 * x;
            if (std::any_of(from, from + 4 * width, [](uint8_t part) { return part != 0; })) {
                return true;
            }
        }
        return false;
    };
    const std::vector<bool> before = shown.Filled;
    shown.Filled.resize(size_t(columns) * rows);
    for (const Rect& part : changed) {
        // A part from y 60 to 70 touches rows 0 and 1, as row 1 begins at 64.
        for (int row = int(part.y) / side; row * side < int(part.Bottom()); ++row) {
            for (int column = int(part.x) / side; column * side < int(part.Right()); ++column) {
                shown.Filled[row * columns + column] = isFilled(column, row);
            }
        }
    }
    // The mesh depends only on the flags and the picture size, so new pixels in the same tiles
    // need no new mesh.
    if (shown.Filled == before) return;

    engine::Mesh& mesh = shown.Tiles;
    mesh.Positions.clear();
    mesh.Uv.clear();
    mesh.Indices.clear();
    const auto add = [&](int column, int row) {
        // The last tiles may reach beyond the picture, so their edges are limited to 1. The top
        // row gets v = 1, because textures begin at the bottom.
        const Vector2 uv{std::min(1.f, float(column * side) / float(picture.Width)),
                         1 - std::min(1.f, float(row * side) / float(picture.Height))};
        mesh.Uv.push_back(uv);
        mesh.Positions.push_back({uv.x - 0.5f, uv.y - 0.5f, 0});
    };
    for (int row = 0; row < rows; ++row) {
        // Adjacent tiles share a rectangle.
        for (int column = 0, end; column < columns; column = end + 1) {
            // `end` stops at the first empty tile, which the outer loop then skips. Flags 1, 1, 0,
            // 1 give one rectangle for columns 0 and 1 and another for column 3.
            for (end = column; end < columns && shown.Filled[row * columns + end];) ++end;
            if (end == column) continue;
            const auto first = static_cast<uint32_t>(mesh.Positions.size());
            add(column, row);
            add(end, row);
            add(end, row + 1);
            add(column, row + 1);
            for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.Indices.push_back(first + corner);
        }
    }
    mesh.Apply();
}

void PanelScreen::Draw(engine::CommandList& commands) {
    for (Panel* panel : _stack.All()) {
        const auto shown = _shown.find(panel);
        if (shown == _shown.end()) continue;
        // The command holds plain pointers into `_shown`, so the entry must stay until the command
        // has been carried out.
        commands.Add(engine::CommandList::Draw{.Mesh = &shown->second.Tiles,
                                               .SubMesh = 0,
                                               .Material = shown->second.Material.get(),
                                               .Pass = &_shader.Passes().front(),
                                               .ObjectToWorld = {},
                                               .Overrides = nullptr,
                                               .MoreOverrides = nullptr});
    }
}

}  // namespace toolkit
