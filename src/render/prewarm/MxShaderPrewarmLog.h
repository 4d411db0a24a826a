#pragma once

#include <filesystem>
#include <string_view>

namespace render {

/// The file in the app's data that tells of one window: for developers, while the config asks for
/// it. It also has all warnings and errors of that time. Where it can't be written, the log says so
/// once, and the game goes on. Any thread may write; the main thread opens and closes.
namespace MxShaderPrewarmLog {
void BeginRun(std::string_view what);
void Close();
bool IsOpen();
/// Where the present log file is, or the last one.
std::filesystem::path Path();

/// With the frame, and how many lie between it and the window's begin.
void Line(std::string_view text);
/// Nothing for an empty body.
void Block(std::string_view title, std::string_view body);
}  // namespace MxShaderPrewarmLog

}  // namespace render
