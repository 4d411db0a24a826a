#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

/// Small settings that outlive the program: an int, a float or a text per key. They live in memory
/// until `Save`. A value of another type reads as the default. Any thread.
namespace Preferences {

/// Reads the file and writes there from now on. Before that everything stays in memory. A damaged
/// file is logged and counts as empty.
void Open(const std::filesystem::path& file);

int GetInt(std::string_view key, int otherwise = 0);
float GetFloat(std::string_view key, float otherwise = 0);
std::string GetString(std::string_view key, std::string otherwise = {});
void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetString(std::string_view key, std::string value);

bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);
void DeleteAll();
/// False after a failure, which is logged; the file keeps what it held.
bool Save();

}  // namespace Preferences
}  // namespace engine
