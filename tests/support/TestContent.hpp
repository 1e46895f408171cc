#pragma once

#include "engine/app/Application.hpp"
#include "engine/base/Files.hpp"
#include "engine/content/ArchiveFile.hpp"
#include "tests/support/TestFolder.hpp"

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

// A temporary content folder. Its archives are packed from texts that the test gives.
class TestContent {
public:
  using Files = std::map<std::string, std::string>;

  explicit TestContent(const Files& builtin = {}) { pack("builtin", builtin); }

  std::filesystem::path pack(std::string_view name, const Files& files, std::string_view prefix = {}) const {
    std::vector<engine::ArchiveFile::Source> sources;
    for (const auto& [path, text] : files) sources.push_back({std::string(prefix) + path, {text.begin(), text.end()}});
    engine::replaceFile(folder / name, engine::ArchiveFile::pack(prefix, std::move(sources)));
    return folder / name;
  }

  // The settings of an application that uses this content.
  engine::ApplicationSettings settings() const {
    engine::ApplicationSettings settings;
    settings.contentFolder = folder;
    return settings;
  }

private:
  TestFolder ownFolder;

public:
  const std::filesystem::path folder = ownFolder.path;
};
