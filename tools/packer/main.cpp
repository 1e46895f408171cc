// packer CONTENT OUTPUT: one archive for each folder in CONTENT and a manifest that lists them. Content that the game
// could not use is an error with its file and line, and the old archives stay.

#include "Recipes.hpp"
#include "Sources.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Files.hpp"
#include "engine/base/InParallel.hpp"
#include "engine/base/LowerCase.hpp"
#include "engine/content/AssetLoaders.hpp"
#include "engine/content/ContentFiles.hpp"
#include "engine/content/SceneLoading.hpp"
#include "game/meta/tables/GadgetConfigAsset.hpp"
#include "game/runner/skills/GadgetData.hpp"
#include "game/runner/skills/GadgetSystem.hpp"
#include "game/ui/screens/GUIPANEL.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"

#include <algorithm>
#include <fstream>
#include <iostream>
#include <map>
#include <set>

namespace fs = std::filesystem;

namespace {

// Leads from a path in an archive to the file that an author wrote. packArchive() fills it before
// the checks run, with paths that are already prefixed and in lower case. std::less<> allows a
// search by string_view without a copy.
std::map<std::string, fs::path, std::less<>> authoredIn;

void reportByPath(std::string_view path, std::string_view problem) {
  const auto known = authoredIn.find(path);
  reportProblem(known == authoredIn.end() ? fs::path(path) : known->second, problem);
}

engine::ContentHash packArchive(const fs::path& folder, const fs::path& archive, const fs::path& previous) {
  auto [prefix, files] = gatherSources(folder);
  std::vector<engine::ArchiveFile::Source> sources;
  for (PackedFile& file : files) {
    authoredIn[file.path] = file.from;
    sources.push_back({file.path, std::move(file.bytes)});
  }
  // Stays empty if the previous archive cannot be opened, as on the first run. That is no problem;
  // the new one is then packed without it.
  std::optional<engine::ArchiveFile> old;
  try {
    old.emplace(previous);
  } catch (const std::runtime_error&) {}
  engine::replaceFile(archive, engine::ArchiveFile::pack(prefix, std::move(sources), old ? &*old : nullptr));
  // The hash is taken from the archive as it was written; pack() puts it into the manifest.
  return engine::ArchiveFile(archive).hash();
}

void checkFiles(engine::Archive::Contents& contents) {
  constexpr std::size_t chunk = 256;  // decoded on all processors, then made one by one
  const auto& anything = engine::classInfo<engine::AssetObject>();
  const std::size_t count = contents.names.size();
  for (std::size_t first = 0; first < count; first += chunk) {
    // The last chunk may be shorter: 600 files are taken as 256, 256 and 88.
    const std::size_t size = std::min(chunk, count - first);
    engine::inParallel(size,
        [&](std::size_t i) { engine::ReadAhead::follow({contents.ahead}, static_cast<std::uint32_t>(first + i)); });
    for (std::size_t i = first; i < first + size; ++i) {
      const std::string& path = contents.names[i];
      if (engine::AssetLoader::find(path, anything))
        contents.load(static_cast<std::uint32_t>(i), anything);
      else
        reportByPath(path, "the game cannot use " + fs::path(path).extension().string() + " files");
    }
  }
}

// The menu would wait forever for a screen that cannot be loaded. Content without any screens is not checked.
void checkScreens() {
  constexpr std::string_view folder = "menu/menu_panels/";
  std::set<std::string> templates;
  fs::path place;
  // A prefix may stand before the folder, so it is searched anywhere in the path:
  // "x/menu/menu_panels/shop.template" is kept as "shop.template". `place` ends as the folder of
  // the last hit, because a missing template has no file of its own to report.
  for (const auto& [path, from] : authoredIn)
    if (const std::size_t at = path.find(folder); at != std::string::npos) {
      templates.insert(path.substr(at + folder.size()));
      place = from.parent_path();
    }
  if (templates.empty()) return;

  std::set<std::string> classes;
  for (const engine::ClassInfo* type = engine::ClassInfo::first(); type; type = type->next)
    classes.insert(engine::lowerCase(type->name));
  // Value 0 and COUNT are left out, and a screen without a registered class needs no template.
  // Names are compared in lower case, like the paths.
  for (int number = 1; number < engine::toInt(GUIPANEL::COUNT); ++number) {
    const std::string screen = engine::nameOf(static_cast<GUIPANEL>(number));
    const std::string name = engine::lowerCase(screen);
    if (classes.contains(name) && !templates.contains(name + ".template"))
      reportProblem(place, "the screen " + screen + " has a class but no template");
  }
}

using OpenArchives = std::vector<std::shared_ptr<engine::Archive::Contents>>;

// Returns an empty file if no archive has a file whose path ends in `name`.
engine::ContentFile fileNamed(const OpenArchives& all, std::string_view name) {
  // The first match wins, so the order of the archives decides; check() puts the builtin contents
  // first.
  for (const auto& contents : all)
    for (std::size_t i = 0; i < contents->names.size(); ++i)
      if (contents->names[i].ends_with(name)) return {contents, static_cast<std::uint32_t>(i)};
  return {};
}

template <class T> engine::Asset<T> assetOf(const engine::ContentFile& file) {
  // An empty file gives an empty asset, so the result of a failed search can be passed on
  // directly.
  if (!file) return {};
  return engine::assetCast<T>(file.home->load(file.entry, engine::classInfo<T>()));
}

// A gadget that breaks one of these rules can be worn, but it cannot be seen, or it boosts otherwise than its card
// says.
void checkGadgets(const OpenArchives& all) {
  // The leading slash demands the whole file name; otherwise "oldgadgetconfigasset.asset" would
  // match too.
  const engine::ContentFile table = fileNamed(all, "/gadgetconfigasset.asset");
  const auto gadgets = assetOf<GadgetConfigAsset>(table);
  if (!gadgets) return;
  const auto looks = assetOf<GadgetData>(fileNamed(all, "xfiles/gadgets.asset"));
  const std::vector<std::uint8_t> bytes = table.read();
  // The table is read a second time, as JSON, because refuse() needs the line of each row. Item i
  // must be the row from which value i was made.
  const engine::JsonValue text = engine::parseJson({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  const engine::JsonValue* const rows = text.find("values");

  for (std::size_t i = 0; i < gadgets->values.size(); ++i) {
    const GadgetConfigValue& gadget = gadgets->values[i];
    const auto refuse = [&](const std::string& problem) {
      reportByPath(table.path(), "line " + std::to_string(rows->items[i].line) + ": " + gadget.iD + ": " + problem);
    };
    if (!looks || !looks->GetGadget(gadget.iD)) refuse("XFiles/Gadgets.asset has no entry for it");
    if (!GadgetSystem::isModifier(gadget.modifier)) refuse("unknown \"modifier\" \"" + gadget.modifier + '"');

    const TriggerAction trigger = gadget.triggerAction;
    const bool onWalls = trigger == TriggerAction::CLIMB_WALLRUN;
    // Only the columns that the trigger boosts are compared. With CLIMB_WALLRUN these are climb
    // and wallrun, and both must repeat defaultBoost and growthPerLevel, while run may hold any
    // number.
    const struct {
      std::string column;
      bool isBoosted;
      float boost, growth;
    } columns[] = {
        {"run", trigger == TriggerAction::RUN, gadget.run, gadget.runGrowth},
        {"climb", trigger == TriggerAction::CLIMB || onWalls, gadget.climb, gadget.climbGrowth},
        {"wallrun", trigger == TriggerAction::WALLRUN || onWalls, gadget.wallrun, gadget.wallrunGrowth},
    };
    for (const auto& [column, isBoosted, boost, growth] : columns) {
      if (isBoosted && boost != gadget.defaultBoost) refuse('"' + column + "\" differs from \"defaultBoost\"");
      if (isBoosted && growth != gadget.growthPerLevel)
        refuse('"' + column + "Growth\" differs from \"growthPerLevel\"");
    }
  }
}

// The game finds a text by the number of its line, so each line must begin with the name of that `Loc::ID`.
void checkTranslations(const fs::path& file) {
  constexpr int headerLines = 2;
  std::ifstream table(file);
  std::string line;
  int number = 0;
  for (; std::getline(table, line); ++number) {
    if (number < headerLines) continue;
    const std::string expected = engine::nameOf(static_cast<Loc::ID>(number - headerLines));
    if (line.substr(0, line.find('\t')) == expected) continue;
    reportProblem(file, "line " + std::to_string(number + 1) + ": the text of " + expected + " is expected here");
    // One missing or extra line shifts all that follow, so only the first mismatch is reported.
    return;
  }
  // `number` is now the count of all lines. LAST stands behind the last text, so without the
  // header lines the count must be equal to it.
  if (number - headerLines != engine::toInt(Loc::ID::LAST))
    reportProblem(file, "the last text is not that of the last Loc::ID");
}

// Creates every asset in the archives, as the game would.
void check(const fs::path& output, const std::vector<std::string>& archives) {
  engine::ContentCheck::strict = true;
  engine::ContentCheck::report = &reportByPath;
  engine::ApplicationSettings settings;
  settings.contentFolder = output;
  settings.bootScene.clear();
  settings.fixedFrameTime = 0.02f;
  engine::Application application(settings);
  std::vector<std::shared_ptr<engine::Archive>> open;
  for (const std::string& name : archives)
    if (name != "builtin") open.push_back(engine::Archive::open(output / name));
  // The builtin contents come from Contents::builtin(), not from an archive in `open`. They go
  // first, which makes fileNamed() search them first.
  OpenArchives all = {engine::Archive::Contents::builtin()};
  for (const auto& archive : open) all.push_back(archive->contents());
  for (const auto& contents : all) checkFiles(*contents);
  checkScreens();
  checkGadgets(all);
}

void pack(const fs::path& content, const fs::path& output) {
  // The new archives are made in a folder of their own, so the old ones stay in place and can
  // serve as `previous`. What a run with problems left behind is removed first.
  const fs::path fresh = output / ".new";
  fs::remove_all(fresh);
  fs::create_directories(fresh);
  std::vector<std::string> names;
  for (const auto& entry : fs::directory_iterator(content))
    if (entry.is_directory()) names.push_back(entry.path().filename().string());
  std::sort(names.begin(), names.end());

  std::vector<engine::Archive::Listed> listed;
  for (const std::string& name : names) {
    const auto hash = packArchive(content / name, fresh / name, output / name);
    if (name != "builtin") listed.push_back({name, hash});
  }
  if (const fs::path table = content / "builtin/translations.txt"; exists(table)) checkTranslations(table);
  // A file that could not be made would cause further errors in the checks, so they run only if
  // everything was packed. With any problem, the return below comes before the first rename.
  if (problemCount() == 0) check(fresh, names);
  if (problemCount() > 0) return;

  const std::string manifest = engine::writeManifest(listed);
  // The manifest bears the name of the output folder: for "build/Data" it becomes
  // "build/Data/Data".
  const std::string manifestName = output.filename().string();
  engine::replaceFile(
      fresh / manifestName, engine::ArchiveFile::pack("", {{std::string(engine::manifestPath), bytesOf(manifest)}}));
  // Added last, so it is moved last: it lists the hashes of the new archives and must not be in
  // place before them.
  names.push_back(manifestName);
  for (const std::string& name : names) fs::rename(fresh / name, output / name);
  // This removes a folder only if it is empty, as it is once everything has moved.
  fs::remove(fresh);
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "usage: packer CONTENT OUTPUT\n";
    return 2;
  }
  try {
    // Adding "" and taking the parent drops a trailing slash, so "out" and "out/" both end in
    // "out". pack() needs that last name for the manifest.
    pack(arguments[1], (fs::absolute(arguments[2]) / "").lexically_normal().parent_path());
  } catch (const std::exception& error) {
    // What arrives here was not caught for a single file, so the content folder is named. It
    // counts as a problem and leads to exit code 1.
    reportProblem(arguments[1], error.what());
  }
  return problemCount() == 0 ? 0 : 1;
}
