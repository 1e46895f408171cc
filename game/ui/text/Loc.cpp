/*
 * Serves texts out of one large string without splitting it into many small ones. loadLang walks
 * over the table once and notes for each line where the text of the chosen language lies;
 * _getString later cuts it out. Texts from the server are kept in a second string with its own
 * list of positions, which takes precedence where it has an entry. Both lists are indexed by the
 * text's id and hold for one language only, so loadLangOverrides has to follow loadLang. Until a
 * language is loaded, texts appear as the names of their ids.
 */
#include "game/ui/text/Loc.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/LowerCase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>

// For files that do not include TextIds.hpp.
const engine::EnumTable& enumTableOf(LocId id) { return enumTableOf<engine::EnumItem>(id); }

namespace {

// Tables with Windows line ends would otherwise carry a return character in the last column, and
// its texts and language name would not match.
std::string_view withoutReturn(std::string_view line) {
  if (line.ends_with('\r')) line.remove_suffix(1);
  return line;
}

// Returns the line that begins at `position`, and moves `position` to the next line.
std::string_view takeLine(std::string_view text, std::size_t& position) {
  // The position may lie one past the end after the last line, where substr would throw.
  const std::size_t start = std::min(position, text.size());
  const std::size_t end = std::min(text.find('\n', start), text.size());
  // For "ab", a line break and "cd", the position goes from 0 to 3 and then to 6. This is more
  // than the size of 5, which is how the loop in loadLang notices the end.
  position = end + 1;
  return withoutReturn(text.substr(start, end - start));
}

// Returns all columns of a header line except the first.
std::vector<std::string> columnNames(std::string_view line) {
  // A header of id, English and German gives English and German, so the place in this list plus
  // one is both the language id and the column number.
  std::vector<std::string> names;
  for (std::size_t tab = line.find('\t'); tab != std::string_view::npos;) {
    const std::size_t next = line.find('\t', tab + 1);
    names.emplace_back(line.substr(tab + 1, next == std::string_view::npos ? next : next - tab - 1));
    tab = next;
  }
  return names;
}

// Returns the position of `name` in the list, counted from 1, or 0 if it is not there.
std::int32_t placeIn(const std::vector<std::string>& names, std::string_view name) {
  // The match is exact, including upper and lower case, unlike that in setActiveLang.
  const auto found = std::ranges::find(names, name);
  return found == names.end() ? 0 : static_cast<std::int32_t>(found - names.begin()) + 1;
}

}  // namespace

// --- the table

Loc& Loc::instantiate(std::string allTranslations) {
  if (instance) Log::WriteError("multiple instances of Loc(LocalizationFunctions)");
  // The constructor is private, so std::make_unique cannot be used. An earlier instance is
  // destroyed here, and references to it become invalid.
  instance.reset(new Loc(std::move(allTranslations)));
  return *instance;
}

Loc::Loc(std::string text) : allTranslations(std::move(text)) {
  // Each call moves firstDataLine past one header line, so the order must be that of the table:
  // English names, then native names.
  listLanguages = columnNames(takeLine(allTranslations, firstDataLine));
  listLanguageNativeNames = columnNames(takeLine(allTranslations, firstDataLine));
}

// Finds the text in the given column of the line at `lineStart`. Returns false if the line has fewer columns.
bool Loc::findColumn(std::string_view text, std::size_t lineStart, std::int32_t column, OffsetLen& found) {
  // lineStart is a copy, so the caller's position does not move.
  std::string_view line = takeLine(text, lineStart);
  const char* const begin = text.data();
  // Column 0 is the text before the first tab. If the line "7, tab, Hi, tab, Hallo" begins at
  // offset 10, column 2 gives offset 15 and length 5.
  for (; column > 0; --column) {
    const std::size_t tab = line.find('\t');
    if (tab == std::string_view::npos) return false;
    line.remove_prefix(tab + 1);
  }
  line = line.substr(0, line.find('\t'));
  // Counted from the start of the whole text, not of the line, because _getString cuts from the
  // whole text.
  found.offset = static_cast<std::int32_t>(line.data() - begin);
  found.len = static_cast<std::int32_t>(line.size());
  found.needsFormat = line.find('\\') != std::string_view::npos;
  return true;
}

void Loc::loadLang(std::int32_t id) {
  if (id == loadedLang_) return;
  if (!isLangIdAvailable(id)) {
    Log::WriteError("lang id not available " + std::to_string(id));
    return;
  }
  // Set before the table is read. If the table proves broken, the language stays selected with an
  // empty list, and a repeated call returns at once.
  loadedLang_ = id;
  translationOffsetLens.clear();
  // A line break at the end of the text would start another line. That line is empty, which counts as a broken table.
  for (std::size_t line = firstDataLine; line <= allTranslations.size();) {
    // The first data line is id 0, and each line adds one entry, so the index in the list is the
    // id.
    if (!findColumn(allTranslations, line, id, translationOffsetLens.emplace_back())) {
      Log::WriteError("translation file is broken");
      translationOffsetLens.clear();
      return;
    }
    takeLine(allTranslations, line);
  }
}

// --- texts from the server

void Loc::setLangOverridesText(std::string text) {
  allTranslationsOverride = std::move(text);
  // Language ids start at 1, so 0 makes the next loadLangOverrides read the new text. The old
  // positions must go as well, since they point into the replaced string.
  loadedLangOverride = 0;
  translationOffsetLensOverride.clear();
}

void Loc::loadLangOverrides() {
  if (allTranslationsOverride.empty() || loadedLangOverride == loadedLang_ || translationOffsetLens.empty()) return;
  loadedLangOverride = loadedLang_;
  const std::string_view text = allTranslationsOverride;
  const std::size_t count = translationOffsetLens.size();
  // Entries start with offset -1, which means that the text is not replaced.
  translationOffsetLensOverride.assign(count, {});

  // A rest of fewer than two characters is ignored, so a line break at the end does not count as a
  // line without a number.
  for (std::size_t line = 0; line + 2 <= text.size(); takeLine(text, line)) {
    // takeLine moves this copy; line must stay at the start for findColumn and the messages.
    std::size_t lineEnd = line;
    const std::string_view whole = takeLine(text, lineEnd);
    const std::string_view number = whole.substr(0, whole.find('\t'));
    const std::string sLine(whole.substr(0, number.size() + 1));  // including the tab
    const std::string place = " index " + std::to_string(line) + " len " + std::to_string(text.size());
    // A bad number ends the reading but keeps the replacements found so far. A missing column
    // further down discards them all.
    const std::optional<std::int32_t> id = Tools::parseInt(number);
    if (!id) {
      Log::WriteError("int parse failed " + sLine + place);
      return;
    }
    if (*id < 0 || static_cast<std::size_t>(*id) >= count) {
      Log::WriteError("bad line number " + std::to_string(*id) + place + " sLine " + sLine);
      return;
    }
    // The id takes column 0, so the language id is the column here too. If an id occurs twice, the
    // later line wins.
    if (!findColumn(text, line, loadedLang_, translationOffsetLensOverride[static_cast<std::size_t>(*id)])) {
      Log::WriteError("translation file is broken - startIndex: -1 endIndex: -1 currPos: " + std::to_string(line) +
                      " count " + std::to_string(count));
      translationOffsetLensOverride.clear();
      return;
    }
  }
}

// --- single texts

std::string Loc::getString(ID id) {
  return instance && id != ID::loc_none ? instance->_getString(engine::toInt(id)) : std::string();
}

std::string Loc::translated(std::string_view english) {
  if (!instance || english.empty()) return std::string(english);
  const std::string_view table = instance->allTranslations;
  std::size_t line = instance->firstDataLine;
  // Each call searches from the top of the table, with id and line moving in step. The comparison
  // uses the raw table text, in which a line break is still written as a backslash and an n.
  for (std::int32_t id = 0; id < std::ssize(instance->translationOffsetLens); ++id, takeLine(table, line)) {
    OffsetLen place;
    if (findColumn(table, line, 1, place) &&
        table.substr(static_cast<std::size_t>(place.offset), static_cast<std::size_t>(place.len)) == english)
      return instance->_getString(id);
  }
  return std::string(english);
}

std::string Loc::_getString(std::int32_t id) const {
  // A negative id turns into a huge index and fails the range check with the others.
  const auto index = static_cast<std::size_t>(id);
  if (index >= translationOffsetLens.size()) return engine::nameOf(static_cast<ID>(id));
  const bool overridden =
      index < translationOffsetLensOverride.size() && translationOffsetLensOverride[index].offset >= 0;
  const OffsetLen& place = overridden ? translationOffsetLensOverride[index] : translationOffsetLens[index];
  std::string text = (overridden ? allTranslationsOverride : allTranslations)
                         .substr(static_cast<std::size_t>(place.offset), static_cast<std::size_t>(place.len));
  // Two characters become one, and the search goes on behind the inserted line break.
  if (place.needsFormat)
    for (std::size_t at = 0; (at = text.find("\\n", at)) != std::string::npos; ++at) text.replace(at, 2, "\n");
  return text;
}

// --- languages

bool Loc::setActiveLang(std::string_view name) {
  const auto found = std::ranges::find_if(
      listLanguages, [&](const std::string& language) { return engine::equalIgnoringCase(language, name); });
  if (found == listLanguages.end()) return false;
  // The list counts from 0 and language ids from 1.
  loadLang(static_cast<std::int32_t>(found - listLanguages.begin()) + 1);
  return true;
}

std::int32_t Loc::getLangId(std::string_view name) const { return placeIn(listLanguages, name); }
std::int32_t Loc::getLangIDNative(std::string_view name) const { return placeIn(listLanguageNativeNames, name); }

bool Loc::isLangIdAvailable(std::int32_t id) const { return id >= 1 && id <= languageCount(); }

std::string Loc::getLangName(std::int32_t id) const {
  return isLangIdAvailable(id) ? listLanguages[static_cast<std::size_t>(id) - 1] : "?";
}

std::string Loc::getLanguageNativeName(std::int32_t id) const {
  // An id of 0 wraps around to the largest index and gives an empty text. The list's own size is
  // tested because the two header lines may differ in length.
  const auto index = static_cast<std::size_t>(id) - 1;
  return index < listLanguageNativeNames.size() ? listLanguageNativeNames[index] : std::string();
}

// An unknown language gives 0, which becomes 1, the first language.
std::int32_t Loc::getSystemLanguageId() const { return std::max(getLangId(engine::System::systemLanguage()), 1); }
