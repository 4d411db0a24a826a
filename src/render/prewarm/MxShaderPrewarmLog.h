#pragma once

#include <filesystem>
#include <string_view>

namespace render {

/// A file in the app's data that describes one prewarm window, for developers. It is written only
/// if the config enables it, and also contains all warnings and errors of that time. If writing
/// fails, the game goes on without the file. Lines can be written from any thread; `BeginRun` and
/// `Close` belong to the main thread.
namespace MxShaderPrewarmLog {
void BeginRun(std::string_view what);
void Close();
bool IsOpen();
/// Returns the path of the current log file, or of the last one.
std::filesystem::path Path();

/// Writes a line with the current frame number, and with the number of frames since the window
/// opened.
void Line(std::string_view text);
/// Writes nothing if `body` is empty.
void Block(std::string_view title, std::string_view body);
}  // namespace MxShaderPrewarmLog

}  // namespace render
