/*
 * Blurs the main camera's picture at an eighth of its size and hands it to the interface as a
 * bitmap. Each MxBlurredScreen counts as a user, and the pass is added only while there is one.
 * Execute leaves its result in the shared Source; Version, Size and Pixels ask for it to be read
 * back, and Take stores the pixels when they arrive. Callers therefore see an older picture, or
 * none at first, and have to keep calling to get newer ones.
 */
#include "render/features/MxScreenBlurFeature.h"

#include <algorithm>

#include "engine/Application.h"

namespace render {
namespace {

constexpr int Iterations = 3;

/// The picture that the interface shows. It is read back from the graphics device only on request,
/// and arrives some frames later, so that nothing waits for the device.
struct Blurred {
    int Users = 0;
    engine::Ref<const engine::Texture> Source;  // null until something has been drawn
    bool IsAsked = false;
    engine::Image Latest;
    std::uint64_t Version = 0;

    void Ask() {
        // While a request is under way, further calls do nothing, however many users ask in a
        // frame.
        if (IsAsked || !Source) return;
        IsAsked = true;
        engine::Application::Current().Graphics().ReadLater(*Source, Take);
    }
    static void Take(const engine::Image& image);
};

Blurred& Picture() {
    static Blurred picture;
    return picture;
}

void Blurred::Take(const engine::Image& image) {
    Blurred& picture = Picture();
    picture.IsAsked = false;
    // The last user may have gone while the image was on its way. Equal pixels keep the version,
    // so that nobody redraws for nothing.
    if (picture.Users == 0 || image.Pixels == picture.Latest.Pixels) return;
    picture.Latest = image;
    ++picture.Version;
}

}  // namespace

MxBlurredScreen::MxBlurredScreen() { ++Picture().Users; }

MxBlurredScreen::~MxBlurredScreen() {
    Blurred& picture = Picture();
    // Drops the picture but keeps the version, so that a number already handed out isn't used
    // again for other pixels.
    if (--picture.Users == 0) picture = {.Version = picture.Version};
}

std::uint64_t MxBlurredScreen::Version() {
    Picture().Ask();
    return Picture().Version;
}

toolkit::Vector2 MxBlurredScreen::Size() {
    Picture().Ask();
    const engine::Image& latest = Picture().Latest;
    return {static_cast<float>(latest.Width), static_cast<float>(latest.Height)};
}

cairo_surface_t* MxBlurredScreen::Pixels(toolkit::Rect& part) {
    const std::uint64_t version = Version();
    if (Picture().Latest.Pixels.empty()) return nullptr;
    // The bitmap is built anew only for a new version. Replacing it destroys the one that earlier
    // surfaces came from.
    if (!_shown || _version != version) {
        _shown = std::make_unique<toolkit::Bitmap>(Picture().Latest);
        _version = version;
    }
    return _shown->Pixels(part);
}

MxScreenBlurFeature::Pass::Pass(MxScreenBlurFeature& owner)
    : ScenePass("UIBackgroundBlur", engine::PassEvent::AfterTransparents), _owner(owner) {}

void MxScreenBlurFeature::AddRenderPasses(engine::CameraView& view,
                                          std::vector<engine::ScenePass*>& passes) {
    if (Picture().Users > 0 && view.Color() && &view.Camera == engine::Camera::Main()) {
        passes.push_back(&_pass);
    }
}

void MxScreenBlurFeature::Pass::Execute(engine::CameraView& view) {
    static const engine::PropertyId offsets = engine::ToPropertyId("offsets");
    const auto& resources = _owner.scriptableRendererData->Resources;
    // Without resources the material is null, and the pass ends with Source as it was.
    _material = resources ? resources->BlurMaterial : engine::Ref<engine::Material>();
    if (!_material || !_material->Shader()) return;
    // The picture is equally blurred at every render scale.
    const int width = std::max(view.Camera.PixelWidth() / 8, 1),
              height = std::max(view.Camera.PixelHeight() / 8, 1);
    for (auto& target : _targets) {
        if (target && target->Width() == width && target->Height() == height) continue;
        target = std::make_unique<engine::Texture>(
            engine::TextureSettings{.Width = width,
                                    .Height = height,
                                    .Format = engine::TextureFormat::SRGBA8,
                                    .IsTarget = true});
    }
    const auto blit = [&](engine::Texture* from, engine::Texture& to, Vector4 offset) {
        view.Commands.AddGlobal(offsets, offset);
        view.SetTarget(to);
        view.Blit(from, *_material, _material->Shader()->Passes().front());
    };
    // Sample in steps of half a texel, which is four pixels of the screen.
    const Vector4 across{0.5f / static_cast<float>(width), 0, 0, 0},
        upwards{0, 0.5f / static_cast<float>(height), 0, 0};
    blit(view.Color(), *_targets[0], {});
    // With Iterations at 3 this makes six rounds of two draws. Each round ends in _targets[0],
    // which is therefore the one to publish.
    for (int i = 0; i < Iterations * 2; ++i) {
        blit(_targets[0].get(), *_targets[1], across);
        blit(_targets[1].get(), *_targets[0], upwards);
    }
    Picture().Source = *_targets[0];
}

}  // namespace render
