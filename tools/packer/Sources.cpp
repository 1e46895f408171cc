/*
 * Turns a folder of authored content into the finished files of one archive. The sorted files are
 * taken one by one: plain ones are packed as bytes, recipes and lists are parsed as JSON, and
 * lists are multiplied out by filling named values into patterns. A recipe gets an empty place in
 * the result at once and its bytes later, when all recipes are made in parallel. Only then do
 * paths get their prefix and lower case, on which the last checks depend. A problem ends the work
 * on its file, not the run.
 */
#include "Sources.hpp"

#include "Recipes.hpp"

#include "engine/base/Files.hpp"
#include "engine/base/InParallel.hpp"
#include "engine/base/JsonDocument.hpp"
#include "engine/base/LowerCase.hpp"

#include <algorithm>
#include <iostream>
#include <map>
#include <mutex>
#include <set>
#include <stdexcept>

using engine::JsonValue;

namespace {

std::string textOf(const std::filesystem::path& file) {
  const auto bytes = engine::readFile(file);
  if (!bytes) throw std::runtime_error("it cannot be read");
  return {bytes->begin(), bytes->end()};
}

// Removes each `//` comment up to the end of its line, which keeps the line numbers.
std::string withoutComments(std::string text) {
  // Two slashes inside a quoted text are content. A backslash skips the character after it, so
  // that an escaped quote does not end the text.
  bool quoted = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (quoted && text[i] == '\\')
      ++i;
    else if (text[i] == '"')
      quoted = !quoted;
    else if (!quoted && text.compare(i, 2, "//") == 0)
      text.erase(i, std::min(text.find('\n', i), text.size()) - i);
  }
  return text;
}

JsonValue jsonOf(const std::filesystem::path& file) { return engine::parseJson(withoutComments(textOf(file))); }

// The bytes that the archive holds for a file that is neither a recipe nor a list.
std::vector<std::uint8_t> packedBytesOf(const std::filesystem::path& file) {
  static const std::set<std::string> writtenAsJson = {".scene",
      ".template",
      ".asset",
      ".material",
      ".shader",
      ".sprite",
      ".clip",
      ".controller",
      ".timeline",
      ".font",
      ".json"};
  std::string text = textOf(file);
  if (writtenAsJson.contains(file.extension().string())) text = withoutComments(std::move(text));
  // Most editors end the last line of a text, which would add an empty row to a table.
  if (file.extension() == ".txt" && text.ends_with('\n')) text.erase(text.size() - (text.ends_with("\r\n") ? 2 : 1));
  return bytesOf(text);
}

// --- lists

using Row = std::vector<JsonValue>;  // named values

std::vector<JsonValue> valuesOf(const JsonValue& column) {
  if (column.kind == JsonValue::Kind::List) return column.items;
  const auto* const from = column.find("from");
  const auto* const to = column.find("to");
  if (!from || !to) column.fail("a list, or \"from\" and \"to\" are expected");
  std::vector<JsonValue> values;
  // Both ends are included: from 1 to 3 gives 1, 2 and 3. If "from" is above "to", there is no
  // value, and combinations() then has no row left.
  for (int i = engine::readJsonAs<int>(*from); i <= engine::readJsonAs<int>(*to); ++i) {
    JsonValue& value = values.emplace_back(*from);
    value.text = std::to_string(i);
  }
  return values;
}

std::vector<Row> combinations(const JsonValue& list) {
  // One row without values is the neutral start, so a list without "rows" and "each" still makes
  // its files once. Each call of combine multiplies: one table row, two colors and three sizes
  // give 1 * 2 * 3 = 6 rows, in which the last column changes fastest.
  std::vector<Row> rows = {{}};
  const auto combine = [&rows](const std::vector<Row>& more) {
    std::vector<Row> combined;
    for (const Row& row : rows)
      for (const Row& added : more) {
        combined.push_back(row);
        combined.back().insert(combined.back().end(), added.begin(), added.end());
      }
    rows = std::move(combined);
  };
  if (const auto* const table = list.find("rows")) {
    std::vector<Row> more;
    for (const JsonValue& row : table->items) more.push_back(row.items);
    combine(more);
  }
  if (const auto* const each = list.find("each"))
    for (const JsonValue& column : each->items) {
      std::vector<Row> more;
      for (JsonValue& value : valuesOf(column)) {
        value.name = column.name;
        // An object also offers its members by their own names: with {"name": "Red", "cost": 5} in
        // the column "color", a pattern can use {name}, {cost} and {color}.
        more.push_back(value.kind == JsonValue::Kind::Object ? value.items : Row());
        more.back().push_back(std::move(value));
      }
      combine(more);
    }
  return rows;
}

std::string filled(std::string text, const Row& row) {
  for (const JsonValue& value : row) {
    const std::string mark = '{' + value.name + '}';
    // Going on behind the inserted text keeps a value that contains its own mark from being
    // replaced forever. Marks of later values in the row are still found in it.
    for (std::size_t at = 0; (at = text.find(mark, at)) != std::string::npos; at += value.text.size())
      text.replace(at, mark.size(), value.text);
  }
  return text;
}

void spreadElements(JsonValue& list);

// Replaces the marks in a value and in its items, names included. A mark that the row does not
// know stays, so that a later fill with another row can replace it. Of two values with the same
// name, the first wins.
void fill(JsonValue& value, const Row& row) {
  if (value.kind == JsonValue::Kind::Text)
    for (const JsonValue& known : row)
      if (value.text == '{' + known.name + '}') {
        // A text that is nothing but one mark takes over the whole value with its kind, so
        // "{size}" can become the number 2, whereas "Ball{size}" becomes the text "Ball2". Name
        // and line are saved because the assignment overwrites them.
        const int line = value.line;
        std::string name = std::move(value.name);
        value = known;
        value.name = filled(std::move(name), row);
        value.line = line;
        if (value.kind == JsonValue::Kind::List) spreadElements(value);
        return;
      }
  value.name = filled(std::move(value.name), row);
  if (value.kind == JsonValue::Kind::Text) value.text = filled(std::move(value.text), row);
  for (JsonValue& item : value.items) fill(item, row);
  if (value.kind == JsonValue::Kind::List) spreadElements(value);
}

// An element {"each": …, "element": …} in a list stands for one element for each combination.
void spreadElements(JsonValue& list) {
  // What is made stands where its pattern stood. A pattern whose "rows" is still a text passes
  // unchanged; once fill() has put the rows in, it calls this again for the list around it.
  std::vector<JsonValue> elements;
  for (JsonValue& item : list.items) {
    const auto* const pattern = item.find("element");
    const auto* const rows = item.find("rows");
    const bool waitsForRows =
        rows && rows->kind == JsonValue::Kind::Text;  // such as "{name}", which is filled in later
    if (!pattern || (!item.find("each") && !rows) || waitsForRows) {
      elements.push_back(std::move(item));
      continue;
    }
    for (const Row& row : combinations(item)) {
      JsonValue& made = elements.emplace_back(*pattern);
      made.name.clear();
      fill(made, row);
    }
  }
  list.items = std::move(elements);
}

// --- files

// A file whose bytes are still to be made.
struct Recipe {
  // An index, not a pointer, because the vector of files still grows while recipes are collected.
  std::size_t file;
  JsonValue recipe;
};

class Gatherer {
public:
  explicit Gatherer(const std::filesystem::path& folder) : folder_(folder) {}

  // To be called once, since it moves the result out. refuseDoubles() must run before
  // refuseMissingPieces(), which compares the finished paths.
  ArchiveSources gather() {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_))
      if (entry.is_regular_file() && !entry.path().filename().string().starts_with('.')) files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    for (const auto& file : files) guarded(file, [&] { take(file); });
    makeRecipes();
    refuseDoubles();
    refuseMissingPieces();
    return std::move(sources_);
  }

private:
  template <class Work> static void guarded(const std::filesystem::path& file, Work work) {
    try {
      work();
    } catch (const std::exception& error) {
      reportProblem(file, error.what());
    }
  }

  void take(const std::filesystem::path& file) {
    const std::string path = file.lexically_relative(folder_).generic_string();
    if (path == "archive.json") {
      if (const JsonValue settings = jsonOf(file); const auto* prefix = settings.find("prefix"))
        sources_.prefix = prefix->text;
    } else if (file.extension() == ".recipe") {
      addRecipe(file, path.substr(0, path.size() - 7), jsonOf(file));
    } else if (file.extension() == ".list") {
      const JsonValue list = jsonOf(file);
      const std::string beside = path.substr(0, path.rfind('/') + 1);
      if (list.kind != JsonValue::Kind::List) return takeList(file, beside, list);
      Row shared;
      takeLists(file, beside, list.items, shared);
    } else if (file.extension() != ".shared") {
      add(file, path, packedBytesOf(file));
    }
  }

  // The values that an entry names under "with" can be used in all entries after it. "use" stands for all entries of a
  // .shared file.
  void takeLists(
      const std::filesystem::path& file, const std::string& beside, std::vector<JsonValue> lists, Row& shared) {
    for (JsonValue& list : lists) {
      // An entry with "with" is filled even while nothing is shared yet, because fill() also
      // spreads the lists in its values. Shared values go in before the entry's own combinations,
      // so they win over a column of the same name.
      if (!shared.empty() || list.find("with")) fill(list, shared);
      if (const auto* const with = list.find("with")) {
        shared.insert(shared.end(), with->items.begin(), with->items.end());
      } else if (const auto* const use = list.find("use")) {
        const std::filesystem::path used = folder_ / beside / use->text;
        if (file.extension() == ".shared") use->fail("a .shared file uses no other");
        if (used.extension() != ".shared" || !exists(used)) use->fail(use->text + " is no .shared file");
        // The entries of the .shared file make their files beside the list that uses them, but
        // their problems are reported for the .shared file. Its values land in the same `shared`
        // and so reach the entries after this one.
        guarded(used, [&] { takeLists(used, beside, jsonOf(used).items, shared); });
      } else {
        takeList(file, beside, list);
      }
    }
  }

  void takeList(const std::filesystem::path& file, const std::string& beside, const JsonValue& list) {
    const auto* const files = list.find("files");
    if (!files || files->kind != JsonValue::Kind::Object) list.fail("a list needs \"files\"");
    for (const Row& row : combinations(list))
      for (JsonValue made : files->items) {
        // Each row fills a fresh copy, and the path comes from the filled name. The kind is looked
        // at only afterwards, since a text such as "{table}" may have become an object.
        fill(made, row);
        const std::string path = std::filesystem::path(beside + made.name).lexically_normal().generic_string();
        made.name.clear();
        if (made.kind == JsonValue::Kind::Text)
          add(file, path, bytesOf(made.text));
        else if (hasRecipes(path))
          addRecipe(file, path, std::move(made));
        else
          add(file, path, bytesOf(writeJson(made)));
      }
  }

  void add(const std::filesystem::path& file, const std::string& path, std::vector<std::uint8_t> bytes) {
    sources_.files.push_back({path, std::move(bytes), file});
  }
  void addRecipe(const std::filesystem::path& file, const std::string& path, JsonValue recipe) {
    if (!hasRecipes(path)) recipe.fail("there are no recipes for " + path);
    // The recipe gets the index at which add() is about to put its file, so nothing may be added
    // between these two lines.
    recipes_.push_back({sources_.files.size(), std::move(recipe)});
    add(file, path, {});
  }

  // Equal recipes are made only once.
  void makeRecipes() {
    std::map<std::string, std::vector<std::size_t>> byText;
    for (std::size_t i = 0; i < recipes_.size(); ++i) {
      const std::string& path = sources_.files[recipes_[i].file].path;
      // The key is made from a copy without line numbers, or the same recipe in two places would
      // differ; the original keeps its lines for messages. The extension belongs to the key
      // because it says what is to be made.
      JsonValue text = recipes_[i].recipe;
      forgetLines(text);
      byText[path.substr(path.rfind('.')) + writeJson(text)].push_back(i);
    }
    std::vector<std::vector<std::size_t>> same;
    for (auto& [text, indices] : byText) same.push_back(std::move(indices));
    // Each recipe is in exactly one group, so the threads write to different files and need no
    // lock. If a group fails, its files stay empty and the problem is reported for the first of
    // them.
    engine::inParallel(same.size(), [&](std::size_t i) {
      const PackedFile& first = sources_.files[recipes_[same[i][0]].file];
      guarded(first.from, [&] {
        const auto bytes = makeFromRecipe(first.path, recipes_[same[i][0]].recipe);
        for (const std::size_t index : same[i]) sources_.files[recipes_[index].file].bytes = bytes;
      });
    });
  }
  static void forgetLines(JsonValue& value) {
    value.line = 0;
    for (JsonValue& item : value.items) forgetLines(item);
  }

  void refuseDoubles() {
    std::map<std::string, const PackedFile*> known;
    for (PackedFile& file : sources_.files) {
      file.path = engine::lowerCase(sources_.prefix + file.path);
      const auto [first, isNew] = known.try_emplace(file.path, &file);
      if (!isNew) reportProblem(file.from, file.path + " is also made by " + first->second->from.generic_string());
    }
  }

  // Without its template, a block would lack the piece during the race.
  void refuseMissingPieces() {
    const auto isMade = [&](std::string_view end) {
      return std::ranges::any_of(sources_.files, [&](const PackedFile& file) { return file.path.ends_with(end); });
    };
    for (const Recipe& made : recipes_) {
      const PackedFile& file = sources_.files[made.file];
      if (file.path.ends_with(".blocks.asset")) guarded(file.from, [&] { checkPieces(made.recipe, isMade); });
    }
  }

  const std::filesystem::path folder_;
  ArchiveSources sources_;
  std::vector<Recipe> recipes_;
};

std::mutex reporting;
std::set<std::string> reported;

}  // namespace

ArchiveSources gatherSources(const std::filesystem::path& folder) { return Gatherer(folder).gather(); }

void reportProblem(const std::filesystem::path& file, std::string_view problem) {
  std::string place = file.generic_string();
  if (problem.starts_with("line ")) {
    const auto end = problem.find(": ");
    place += ':' + std::string(problem.substr(5, end - 5));
    problem.remove_prefix(end + 2);
  }
  const std::lock_guard lock(reporting);
  // A mistake in a list is in every file that the list makes, but it is printed only once.
  if (reported.insert(place + ": error: " + std::string(problem)).second)
    std::cerr << place << ": error: " << problem << '\n';
}

// Counts different messages, not calls. It takes no lock, so no other thread may be reporting
// meanwhile.
int problemCount() { return static_cast<int>(reported.size()); }
