#pragma once

#include "engine/content/ArchiveFile.hpp"

#include <filesystem>
#include <string>
#include <vector>

// One file of an archive, and the file in which it was written.
struct PackedFile {
  std::string path;
  std::vector<std::uint8_t> bytes;
  std::filesystem::path from;
};

// Collects the files of one archive: those in its folder, finished ones made from recipes, and all that lists describe.
//   archive.json       {"prefix": "Some/Folder/"}: all paths in the archive begin with this
//   Coin.wav.recipe    becomes Coin.wav
//   Balls.list         {"each": {"color": ["Red", "Blue"], "size": {"from": 1, "to": 3}},
//                       "rows": [{"name": "Easy", "speed": 4}, …],
//                       "files": {"Balls/{color}{size}.template": {"name": "{color}", "scale": "{size}", …}}}
//                      One file for each combination. The text "{size}" alone becomes the value itself, a number.
// Every problem is reported; the files without problems are still returned.
struct ArchiveSources {
  std::string prefix;
  std::vector<PackedFile> files;
};
ArchiveSources gatherSources(const std::filesystem::path& folder);

// Prints "file:line: error: problem" and counts it. The line is taken from a problem that begins with "line 12: ".
void reportProblem(const std::filesystem::path& file, std::string_view problem);
int problemCount();
