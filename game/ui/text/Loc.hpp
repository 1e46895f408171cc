#pragma once

#include "game/ui/text/LocId.hpp"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// All texts of the game, in the player's language. The table is one text, with tabs between the languages: a line with
// their English names, one with their native names, then one for each ID. The server can replace single texts.
class Loc {
public:
  using ID = LocId;

  // Null until the table is loaded at start-up.
  static inline std::unique_ptr<Loc> instance;
  static Loc& instantiate(std::string allTranslations);

  // Returns an empty text for `loc_none`, and the name of the id if the table has no text for it.
  static std::string getString(ID id);
  // For names and descriptions that the game's tables contain in English. Finds the first line with exactly this
  // English text, and returns its translation. A text without a line is returned unchanged.
  static std::string translated(std::string_view english);
  std::string _getString(std::int32_t id) const;

  // Language ids count from 1.
  std::int32_t loadedLang() const { return loadedLang_; }
  void loadLang(std::int32_t id);
  bool setActiveLang(std::string_view name);
  // Find a language by its English or native name. Both return 0 if there is none.
  std::int32_t getLangId(std::string_view name) const;
  std::int32_t getLangIDNative(std::string_view nativeName) const;
  std::string getLangName(std::int32_t id) const;  // "?" for an unknown id
  std::string getLanguageNativeName(std::int32_t id) const;
  bool isLangIdAvailable(std::int32_t id) const;
  std::int32_t languageCount() const { return static_cast<std::int32_t>(listLanguages.size()); }
  // The language of the device, or the first language if the table does not contain it.
  std::int32_t getSystemLanguageId() const;

  // Replaces single texts: `text` has a line with an id and its translations for each of them. An empty text removes
  // all replacements. Call `loadLangOverrides` afterwards, and after every change of the language.
  void setLangOverridesText(std::string text);
  void loadLangOverrides();

private:
  // The position of a text in the table.
  struct OffsetLen {
    std::int32_t offset = -1;
    std::int32_t len = 0;
    bool needsFormat = false;  // contains a backslash
  };

  explicit Loc(std::string allTranslations);
  static bool findColumn(std::string_view text, std::size_t lineStart, std::int32_t column, OffsetLen& found);

  std::string allTranslations;
  std::string allTranslationsOverride;
  std::size_t firstDataLine = 0;                         // position of the first line after the headers
  std::vector<OffsetLen> translationOffsetLens;          // empty if no language is loaded
  std::vector<OffsetLen> translationOffsetLensOverride;  // empty, or as long as `translationOffsetLens`
  std::vector<std::string> listLanguages;
  std::vector<std::string> listLanguageNativeNames;
  std::int32_t loadedLang_ = 0;
  std::int32_t loadedLangOverride = 0;
};
