/*
 * Renders SVG files to PNG pictures and writes a style sheet with a class for each of them. A file
 * is first expanded to a text that contains the files it refers to. This text is both painted and
 * hashed for the name in the cache, so a change in an embedded file leads to a new picture too.
 * The helpers throw errors that don't name the icon; `PackIcons` catches them and adds its path.
 */
#include "engine/assets/PackIcons.h"

#include <librsvg/rsvg.h>

#include <cmath>
#include <map>
#include <regex>

#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Exception.h"
#include "base/Files.h"
#include "engine/graphics/Image.h"

namespace engine {
namespace {

/// Sharp enough for screens with 3 pixels per unit: icons are shown at up to their own size, and
/// painted items at up to half of it.
double PixelsPerUnit(double width) { return width <= 24 ? 3 : 1.5; }

/// Returns the file's text, in which references to other files of its folder are replaced by their
/// contents, recursively. The renderer can't open files from within a picture.
std::string ReadWhole(const std::filesystem::path& svg, int depth = 0) {
    constexpr int deepest = 8;
    // Circles are detected by depth alone: depths 0 to 8 are read and depth 9 throws, so a chain
    // of ten files is rejected too.
    if (depth > deepest) throw base::FormatError("its images refer to each other in a circle");
    const auto text = base::ReadFileIfThere(svg);
    if (!text) throw base::FormatError("it refers to " + svg.string() + ", which doesn't exist");
    // The first group is the file and the second an optional fragment. Since the file can't
    // contain "#" or ":", references within the same document, URLs with a scheme and embedded
    // data are left alone.
    static const std::regex shown("href=\"([^\"#:]+[.]svg)(#[^\"]*)?\"");
    std::string whole;
    auto from = text->begin();
    for (std::sregex_iterator at(text->begin(), text->end(), shown), end; at != end; ++at) {
        const std::string inner = ReadWhole(svg.parent_path() / (*at)[1].str(), depth + 1);
        whole.append(from, (*at)[0].first);
        // Keeps the fragment behind the data, so "half.svg#part" still selects the part from the
        // embedded file.
        whole +=
            "href=\"data:image/svg+xml;base64," + base::ToBase64(inner) + (*at)[2].str() + "\"";
        from = (*at)[0].second;
    }
    return whole.append(from, text->end());
}

Image Paint(const std::string& svg) {
    GError* error = nullptr;
    RsvgHandle* const handle =
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error);
    if (!handle) {
        // The message belongs to `error`, so it is copied before that is freed.
        const std::string message = error->message;
        g_error_free(error);
        throw base::FormatError(message);
    }
    gboolean hasWidth = FALSE, hasHeight = FALSE, hasBox = FALSE;
    RsvgLength width, height;
    RsvgRectangle box{};
    rsvg_handle_get_intrinsic_dimensions(handle, &hasWidth, &width, &hasHeight, &height, &hasBox,
                                         &box);
    if (!hasBox) {
        // Handle, surface and context are released by hand, so each must be freed before a throw.
        g_object_unref(handle);
        throw base::FormatError("an icon needs a \"viewBox\"");
    }
    const double scale = PixelsPerUnit(box.width);
    // A box of 24 by 12 units has scale 3 and gives 72 by 36 pixels. Fractions are rounded up: a
    // width of 25 has scale 1.5 and gives 38 pixels instead of 37.5.
    Image image(static_cast<int>(std::ceil(box.width * scale)),
                static_cast<int>(std::ceil(box.height * scale)));
    cairo_surface_t* const surface =
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, image.Width, image.Height);
    cairo_t* const cairo = cairo_create(surface);
    const RsvgRectangle whole{0, 0, static_cast<double>(image.Width),
                              static_cast<double>(image.Height)};
    const bool painted = rsvg_handle_render_document(handle, cairo, &whole, nullptr);
    cairo_destroy(cairo);
    // Cairo requires a flush before the pixels are read directly from memory.
    cairo_surface_flush(surface);
    for (int y = 0; y < image.Height; ++y) {
        // Rows are found by the stride, which may be larger than the width in bytes.
        const auto* row = reinterpret_cast<const uint32_t*>(
            cairo_image_surface_get_data(surface) + y * cairo_image_surface_get_stride(surface));
        for (int x = 0; x < image.Width; ++x) {
            const uint32_t alpha = row[x] >> 24;
            const auto color = [&](int shift) {  // undo the premultiplication with alpha
                // Adding half of alpha rounds to the nearest value: red 128 with alpha 128 gives
                // (32640 + 64) / 128 = 255. Alpha 0 would divide by zero and has no color anyway.
                return alpha ? static_cast<uint8_t>(((row[x] >> shift & 255) * 255 + alpha / 2) /
                                                    alpha)
                             : uint8_t{0};
            };
            const uint8_t pixel[] = {color(16), color(8), color(0), static_cast<uint8_t>(alpha)};
            std::copy_n(pixel, 4, image.At(x, y));
        }
    }
    cairo_surface_destroy(surface);
    g_object_unref(handle);
    // Checked only here, when everything has been released.
    if (!painted) throw base::FormatError("it can't be rendered");
    return image;
}

/// Increase the number when files are rendered differently, to invalidate the cache.
constexpr const char* PainterVersion = "2 librsvg " LIBRSVG_VERSION;

std::string PaintOrRecall(const std::filesystem::path& svg, const std::filesystem::path& cache) {
    const std::string whole = ReadWhole(svg);
    if (cache.empty()) return EncodePng(Paint(whole));
    // Changed content gets another name, so a stored picture never needs to be replaced; older
    // ones stay in the folder.
    const std::filesystem::path kept =
        cache / (base::ToHex(base::Sha256(PainterVersion + whole)) + ".png");
    if (auto png = base::ReadFileIfThere(kept)) return *std::move(png);
    const std::string png = EncodePng(Paint(whole));
    base::WriteFile(kept, png);
    return png;
}

}  // namespace

void PackIcons(const std::filesystem::path& icons, const std::filesystem::path& out,
               const std::filesystem::path& cache) {
    std::map<std::string, std::filesystem::path> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(icons)) {
        // The key leaves out the folder, so names must be unique among all subfolders. The map
        // also gives the style sheet a stable order.
        if (file.path().extension() == ".svg") files[file.path().stem()] = file.path();
    }
    std::string sheet;
    for (const auto& [name, file] : files) {
        try {
            base::WriteFile(out / "pictures" / (name + ".ui.png"), PaintOrRecall(file, cache));
        } catch (const base::FormatError& error) {
            throw base::FormatError(file.string() + ": " + error.what());
        }
        sheet += "." + name + " { background-image: url(\"" + name + "\"); }\n";
    }
    base::WriteFile(out / "styles/icons.css", sheet);
}

}  // namespace engine
