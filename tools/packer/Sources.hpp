#pragma once

#include "engine/content/ArchiveFile.hpp"

#include <filesystem>
#include <string>
#include <vector>

// One file of an archive and where it was authored.
struct PackedFile {
  std::string path;
  std::vector<std::uint8_t> bytes;
  std::filesystem::path from;
};

// The files of one archive: those of its folder, finished ones made from recipes, and the many that lists name.
//   archive.json       {"prefix": "Some/Folder/"}: what stands before the paths in the archive
//   Coin.wav.recipe    becomes Coin.wav
//   Balls.list         {"each": {"color": ["Red", "Blue"], "size": {"from": 1, "to": 3}},
//                       "rows": [{"name": "Easy", "speed": 4}, …],
//                       "files": {"Balls/{color}{size}.template": {"name": "{color}", "scale": "{size}", …}}}
//                      One file for each combination. A text that is nothing but "{size}" becomes the value itself.
// Every problem is reported; the files around it are still returned.
struct ArchiveSources {
  std::string prefix;
  std::vector<PackedFile> files;
};
ArchiveSources gatherSources(const std::filesystem::path& folder);

// Prints "file:line: what is wrong"; a leading "line 12: " in the problem moves to its place. Counts.
void reportProblem(const std::filesystem::path& file, std::string_view problem);
int problemCount();
