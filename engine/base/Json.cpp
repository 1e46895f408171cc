/*
 * Turns JSON text into a tree of JsonValue, copies such a tree into C++ records by means of their
 * field descriptions, and writes records or trees back as text. Reading has two stages: Parser
 * checks the syntax of the whole text, then the readJson overloads walk the tree along with the
 * descriptions and call each other for nested values. A parsed value keeps its line, so that
 * errors of the second stage can name it. Writing a record needs no tree, as JsonWriter goes
 * through the fields directly. Memory is reached by offset and size, so a description must match
 * its type exactly.
 */
#include "engine/base/Json.hpp"

#include "engine/base/Hex.hpp"
#include "engine/base/JsonDocument.hpp"
#include "engine/base/Utf8.hpp"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>
#include <optional>
#include <span>

namespace engine {

namespace {

constexpr int maxDepth =
    100;  // of nested lists and objects; a deeper text is refused, so that it cannot overflow the stack

// A recursive-descent parser. `at_` is the next character not yet taken, and it is compared with
// `end_` before it is read because a view need not end in a zero byte. The tree copies its strings
// and may outlive the text; the parser may not.
class Parser {
public:
  explicit Parser(std::string_view text) : at_(text.data()), end_(text.data() + text.size()) {
    if (text.starts_with("\xEF\xBB\xBF")) at_ += 3;
  }

  JsonValue document() {
    JsonValue value;
    parseValue(value, 0);
    // peek() also returns 0 for a zero byte inside the text, so only `at_` shows whether this is
    // the real end.
    if (peek() != '\0' || at_ != end_) fail("something follows the end of the value");
    return value;
  }

private:
  [[noreturn]] void fail(std::string_view message) const {
    throw JsonError("line " + std::to_string(line_) + ": " + std::string(message));
  }

  // Skips blanks and returns the next character without taking it; 0 at the end of the text.
  char peek() {
    for (; at_ != end_; ++at_) {
      if (*at_ == '\n')
        ++line_;
      else if (*at_ != ' ' && *at_ != '\t' && *at_ != '\r')
        return *at_;
    }
    return '\0';
  }
  void expect(char character, std::string_view message) {
    if (peek() != character || at_ == end_) fail(message);
    ++at_;
  }

  void parseValue(JsonValue& value, int depth) {
    const char first = peek();
    // Set after peek() has skipped line breaks, so it is the line where the value itself begins.
    value.line = line_;
    if (first == '{' || first == '[') {
      // The outermost value has depth 0, so 100 nested brackets pass and the 101st fails.
      if (depth == maxDepth) fail("nested too deeply");
      return parseItems(value, depth, first == '{');
    }
    if (first == '"') {
      value.kind = JsonValue::Kind::Text;
      return parseText(value.text);
    }
    // A whole word is taken first and then judged as one, so 12abc fails here instead of leaving
    // abc behind. strchr also finds the zero that ends its own list, so the last test is what
    // stops the loop at a zero byte.
    const char* const begin = at_;
    while (at_ != end_ && (std::isalnum(static_cast<unsigned char>(*at_)) || std::strchr("+-.", *at_)) && *at_) ++at_;
    // A number stays as it was written until the type of its field is known, so large 64-bit
    // integers lose no digits in a double.
    value.text.assign(begin, at_);
    if (value.text == "null")
      value.kind = JsonValue::Kind::Null;
    else if (value.text == "true" || value.text == "false")
      value.kind = JsonValue::Kind::Bool;
    else if (isNumber(value.text))
      value.kind = JsonValue::Kind::Number;
    else
      fail(begin == end_ ? "the text ends too early" : "a value is expected here");
  }

  void parseItems(JsonValue& value, int depth, bool isObject) {
    value.kind = isObject ? JsonValue::Kind::Object : JsonValue::Kind::List;
    const char close = isObject ? '}' : ']';
    ++at_;
    if (peek() == close) {
      ++at_;
      return;
    }
    while (true) {
      // The reference stays valid while this item is parsed, because deeper calls grow
      // `item.items` and not `value.items`. The next emplace_back may move the item.
      JsonValue& item = value.items.emplace_back();
      if (isObject) {
        if (peek() != '"') fail("a member's name is expected here");
        parseText(item.name);
        expect(':', "':' is missing after a member's name");
      }
      parseValue(item, depth + 1);
      if (peek() == close) break;
      expect(',', isObject ? "',' or '}' is missing" : "',' or ']' is missing");
    }
    ++at_;
  }

  void parseText(std::string& text) {
    for (++at_;; ++at_) {
      if (at_ == end_) fail("a text has no end");
      const char character = *at_;
      if (character == '"') break;
      // This refuses a raw line break, too, so `line_` needs no counting inside texts.
      if (static_cast<unsigned char>(character) < 0x20) fail("a text holds an unescaped control character");
      if (character == '\\')
        parseEscape(text);
      else
        text += character;
    }
    ++at_;
  }

  // Starts at the backslash and leaves `at_` at the last character of the escape.
  void parseEscape(std::string& text) {
    // The two lists run in parallel: n is at index 5 of `names`, and index 5 of `meanings` is the
    // line break.
    static constexpr std::string_view names = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
    if (++at_ == end_) fail("a text has no end");
    if (*at_ != 'u') {
      const auto which = names.find(*at_);
      if (which == std::string_view::npos) fail("unknown escape in a text");
      text += meanings[which];
      return;
    }
    std::uint32_t code = parseHex();
    if (code >= 0xD800 && code < 0xDC00 && end_ - at_ > 6 && at_[1] == '\\' && at_[2] == 'u') {
      const char* const before = at_;
      at_ += 2;
      const std::uint32_t low = parseHex();
      if (low >= 0xDC00 && low < 0xE000)
        code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
      else
        at_ = before;
    }
    appendUtf8(text, code);
  }
  std::uint32_t parseHex() {
    std::uint32_t code = 0;
    if (end_ - at_ < 5 || std::from_chars(at_ + 1, at_ + 5, code, 16).ptr != at_ + 5) fail("a bad \\u escape");
    at_ += 4;
    return code;
  }

  // Checks the number grammar of JSON, which is stricter than from_chars: 01, 1. and .5 are
  // refused, -0 and 1e+5 pass. The conversions below rely on this check and do not repeat it.
  static bool isNumber(std::string_view text) {
    std::size_t i = text.starts_with('-') ? 1 : 0;
    const auto digits = [&] {
      const std::size_t before = i;
      while (i < text.size() && text[i] >= '0' && text[i] <= '9') ++i;
      return i > before;
    };
    const bool zero = i < text.size() && text[i] == '0';
    const std::size_t whole = i;
    if (!digits() || (zero && i > whole + 1)) return false;
    if (i < text.size() && text[i] == '.' && (++i, !digits())) return false;
    if (i < text.size() && (text[i] == 'e' || text[i] == 'E')) {
      if (++i < text.size() && (text[i] == '+' || text[i] == '-')) ++i;
      if (!digits()) return false;
    }
    return i == text.size();
  }

  const char* at_;
  const char* const end_;
  int line_ = 1;
};

// --- numbers

// Numbers too large for F become infinity, and numbers too small become 0.
template <class F> F parseFloat(const JsonValue& from) {
  const char* const begin = from.text.data();
  const char* const end = begin + from.text.size();
  if (from.kind == JsonValue::Kind::Text) {
    if (from.text == "NaN") return std::numeric_limits<F>::quiet_NaN();
    if (from.text == "Infinity") return std::numeric_limits<F>::infinity();
    if (from.text == "-Infinity") return -std::numeric_limits<F>::infinity();
  }
  if (from.kind != JsonValue::Kind::Number) from.fail("a number is expected");
  F value{};
  if (std::from_chars(begin, end, value).ec == std::errc()) return value;
  // The form was checked by the parser, so a failure means out of range, but not in which
  // direction. The sign of the exponent decides, or the first digit if there is no exponent:
  // 1e-400 becomes 0 and 1e400 infinity.
  const std::size_t exponent = from.text.find_first_of("eE");
  const bool tiny = exponent != std::string::npos ? from.text[exponent + 1] == '-' : begin[*begin == '-'] == '0';
  const F magnitude = tiny ? F(0) : std::numeric_limits<F>::infinity();
  return from.text[0] == '-' ? -magnitude : magnitude;
}

// Keeping the sign apart covers both the signed and the unsigned 64-bit range, which no single
// 64-bit type does.
struct Integer {
  bool negative;
  std::uint64_t magnitude;
};

// Plain digits are read exactly, and only a point or an exponent leads through a double. For 1e3
// the first from_chars stops at the e with 1, then the double gives 1000. The result is nullopt
// for 1.5 and for magnitudes of 2^64 or more, whose cast from double would be undefined.
std::optional<Integer> parseInteger(std::string_view text) {
  Integer value{text.starts_with('-'), 0};
  if (value.negative) text.remove_prefix(1);
  const char* const end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, value.magnitude);
  if (result.ec == std::errc() && result.ptr == end) return value;
  // 1.0 and 1e3 are whole numbers, too.
  double number = 0;
  if (result.ec != std::errc() || std::from_chars(text.data(), end, number).ec != std::errc()) return std::nullopt;
  if (number != std::floor(number) || number >= 18446744073709551616.0) return std::nullopt;
  value.magnitude = static_cast<std::uint64_t>(number);
  return value;
}

void storeInteger(const JsonValue& from, Integer value, void* to, const ValueInfo& info) {
  // A shift by 64 would be undefined, hence the separate case for 8 bytes. For one byte `top` is
  // 255; a signed field then allows 127, or 128 below zero. An unsigned field takes a negative
  // number only if it is -0.
  const std::uint64_t top = info.size == 8 ? ~std::uint64_t{0} : (std::uint64_t{1} << info.size * 8) - 1;
  const std::uint64_t limit = !info.isSigned ? (value.negative ? 0 : top) : top / 2 + (value.negative ? 1 : 0);
  if (value.magnitude > limit) from.fail(from.text + " is out of range");
  // Two's complement: -1 sets every bit. memcpy takes the first `info.size` bytes, which are the
  // low ones on a little-endian machine.
  const std::uint64_t bits = value.negative ? ~value.magnitude + 1 : value.magnitude;
  std::memcpy(to, &bits, info.size);
}

std::int64_t loadInteger(const void* from, const ValueInfo& info) {
  std::uint64_t bits = 0;
  std::memcpy(&bits, from, info.size);
  // Shifting up and back fills the upper bits with the sign: the signed byte 0xFF moves up by 56
  // bits and returns as -1, while an unsigned one stays 255. An unsigned 64-bit value above the
  // signed range comes back negative, and appendInteger casts it to unsigned again.
  const int unused = 64 - static_cast<int>(info.size) * 8;
  return info.isSigned ? static_cast<std::int64_t>(bits << unused) >> unused : static_cast<std::int64_t>(bits);
}

// --- reading

// Whether a record is a colour: its fields are r, g, b and a, either numbers from 0 to 1 or bytes.
bool isColor(const RecordInfo& record) {
  constexpr std::string_view names[] = {"r", "g", "b", "a"};
  // Given both ends, std::equal compares the lengths as well, so a record with a fifth field is no
  // colour.
  return std::equal(record.fields.begin(),
      record.fields.end(),
      std::begin(names),
      std::end(names),
      [](const FieldInfo& field, std::string_view name) { return field.name == name; });
}

void readColor(const JsonValue& from, char* to, const RecordInfo& record) {
  const auto parts = parseHexColor(from.text);
  if (!parts) from.fail("a colour is #rrggbb or #rrggbbaa");
  for (std::size_t i = 0; i < parts->size(); ++i) {
    const FieldInfo& field = record.fields[i];
    const std::uint8_t part = (*parts)[i];
    // A float field gets the byte scaled to 0 to 1, so 51 becomes 0.2; an integer field gets the
    // byte itself.
    if (field.value->kind == ValueKind::Float)
      *reinterpret_cast<float*>(to + field.offset) = static_cast<float>(part) / 255.0f;
    else
      storeInteger(from, {false, part}, to + field.offset, *field.value);
  }
}

// Whether `from` is the short form of a MinMaxCurve: a number, or a list with the two ends of a range.
bool isShortMinMax(const JsonValue& from, const RecordInfo& record) {
  if (record.fields.size() < 3 || record.fields[1].name != "constantMin") return false;
  return from.kind == JsonValue::Kind::Number || (from.kind == JsonValue::Kind::List && from.items.size() == 2);
}

// Spells the short form out for the record's first three fields: 5 becomes ["Constant", 5, 5], and
// [1, 2] becomes ["TwoConstants", 1, 2]. A list of three is no short form, so the second pass
// through readRecord takes the list branch and the recursion ends.
JsonValue longMinMax(const JsonValue& from) {
  const bool range = from.kind == JsonValue::Kind::List;
  const JsonValue mode{JsonValue::Kind::Text, from.line, {}, range ? "TwoConstants" : "Constant", {}};
  return {JsonValue::Kind::List, from.line, {}, {}, {mode, range ? from.items[0] : from, range ? from.items[1] : from}};
}

// The caller must have made room for the items: readList resizes its list, and the Array case
// checks the count. Array elements beyond the last item keep their values.
void readElements(const JsonValue& from, char* to, const ValueInfo& element, const JsonReading& reading) {
  for (const JsonValue& item : from.items) {
    readJson(item, to, element, reading);
    to += element.size;
  }
}

void readList(const JsonValue& from, void* to, const ValueInfo& info, const JsonReading& reading) {
  if (from.kind != JsonValue::Kind::List) from.fail("a list is expected");
  info.listResize(to, 0);  // so that no element keeps an old value
  info.listResize(to, from.items.size());
  readElements(from, static_cast<char*>(info.listData(to)), *info.element, reading);
}

void readReference(const JsonValue& from, void* to, const ValueInfo& info, const JsonReading& reading) {
  if (from.kind != JsonValue::Kind::Text) from.fail("a path is expected");
  Object* target = nullptr;
  try {
    if (reading.references && !from.text.empty()) target = reading.references->resolve(from.text, info);
  } catch (const JsonError&) {
    // JsonError derives from std::runtime_error, so without this handler the next one would catch
    // it and put another line number in front.
    throw;
  } catch (const std::runtime_error& error) {
    from.fail(error.what());
  }
  info.setTarget(to, target);
}

void readRecord(const JsonValue& from, void* to, const ValueInfo& info, const JsonReading& reading) {
  const RecordInfo& record = info.record();
  // The order of the cases matters. A colour's text is read as hex digits even if the record has
  // `fromText`, and the short range must come before the general list, which would put [1, 2] into
  // the first two fields.
  if (from.kind == JsonValue::Kind::Text && isColor(record)) {
    readColor(from, static_cast<char*>(to), record);
  } else if (isShortMinMax(from, record)) {
    readRecord(longMinMax(from), to, info, reading);
  } else if (from.kind == JsonValue::Kind::Text && record.fromText) {
    record.fromText(to, from.text);
  } else if (from.kind == JsonValue::Kind::List) {
    char* const at = static_cast<char*>(to);
    // A record whose only field is a list may be written as that list.
    if (record.fields.size() == 1 && record.fields[0].value->kind == ValueKind::List)
      return readJson(from, at + record.fields[0].offset, *record.fields[0].value, reading);
    if (from.items.size() > record.fields.size()) from.fail("more values than the record has fields");
    // A shorter list is allowed, and the fields after its last value keep what they hold.
    for (std::size_t i = 0; i < from.items.size(); ++i)
      readJson(from.items[i], at + record.fields[i].offset, *record.fields[i].value, reading);
  } else {
    readJson(from, to, record, reading);
  }
}

// --- writing

void appendInteger(std::string& to, const void* from, const ValueInfo& info) {
  char buffer[24];
  const std::int64_t value = loadInteger(from, info);
  const auto end = info.isSigned ? std::to_chars(buffer, std::end(buffer), value)
                                 : std::to_chars(buffer, std::end(buffer), static_cast<std::uint64_t>(value));
  to.append(buffer, end.ptr);
}

template <class F> void appendFloat(std::string& to, F value) {
  // JSON has no literals for these values, so they become the three texts that parseFloat accepts.
  if (std::isnan(value)) {
    to += "\"NaN\"";
  } else if (std::isinf(value)) {
    to += value > 0 ? "\"Infinity\"" : "\"-Infinity\"";
  } else {
    char buffer[32];
    // Without a precision, to_chars gives the fewest digits that read back as the same value.
    to.append(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
  }
}

// Records and lists share open, next and close, which look after brackets, commas, line breaks and
// depth. Each open needs its close, and next must come before each item. One call of record()
// leaves the result in `text`.
class JsonWriter {
public:
  JsonWriter(bool pretty, ReferenceResolver* references) : pretty_(pretty), references_(references) {}
  std::string text;

  void record(const char* at, const RecordInfo& info) {
    open('{');
    for (const FieldInfo& field : info.fields) {
      next(&field == info.fields.data());
      appendQuoted(text, field.name);
      text += pretty_ ? ": " : ":";
      value(at + field.offset, *field.value);
    }
    close('}', info.fields.empty());
  }

private:
  void value(const char* at, const ValueInfo& info) {
    switch (info.kind) {
      case ValueKind::Bool: text += *reinterpret_cast<const bool*>(at) ? "true" : "false"; break;
      case ValueKind::Integer:
      case ValueKind::Enumeration: appendInteger(text, at, info); break;
      case ValueKind::Float:
        if (info.size == sizeof(float))
          appendFloat(text, *reinterpret_cast<const float*>(at));
        else
          appendFloat(text, *reinterpret_cast<const double*>(at));
        break;
      case ValueKind::Text: appendQuoted(text, *reinterpret_cast<const std::string*>(at)); break;
      case ValueKind::Record: record(at, info.record()); break;
      case ValueKind::List:
        list(static_cast<const char*>(info.listData(const_cast<char*>(at))), *info.element, info.listSize(at));
        break;
      case ValueKind::Array: list(at, *info.element, info.count); break;
      case ValueKind::Reference:
      case ValueKind::Asset: {
        const Object* const target = references_ ? info.getTarget(at) : nullptr;
        appendQuoted(text, target ? references_->describe(target) : std::string());
        break;
      }
    }
  }

  void list(const char* at, const ValueInfo& element, std::size_t count) {
    open('[');
    for (std::size_t i = 0; i < count; ++i) {
      next(i == 0);
      value(at + i * element.size, element);
    }
    close(']', count == 0);
  }

  void open(char bracket) {
    text += bracket;
    ++depth_;
  }
  void next(bool first) {
    if (!first) text += ',';
    if (pretty_) newLine();
  }
  void close(char bracket, bool empty) {
    // The depth drops before the line break, so that the bracket lines up with the line that
    // opened it. An empty pair stays together as {} or [].
    --depth_;
    if (pretty_ && !empty) newLine();
    text += bracket;
  }
  void newLine() {
    text += '\n';
    text.append(static_cast<std::size_t>(depth_) * 2, ' ');
  }

  const bool pretty_;
  ReferenceResolver* const references_;
  int depth_ = 0;
};

}  // namespace

const JsonValue* JsonValue::find(std::string_view member) const {
  if (kind != Kind::Object) return nullptr;
  // The search runs from the back so that the last of several equal names wins, which fits the
  // reading of records, where a later member overwrites an earlier one.
  const auto found = std::find_if(items.rbegin(), items.rend(), [&](const auto& item) { return item.name == member; });
  return found == items.rend() ? nullptr : &*found;
}

void JsonValue::fail(std::string_view message) const {
  throw JsonError(
      "line " + std::to_string(line) + ": " + (name.empty() ? "" : "\"" + name + "\": ") + std::string(message));
}

JsonValue parseJson(std::string_view text) { return Parser(text).document(); }

void appendQuoted(std::string& to, std::string_view text) {
  static constexpr std::string_view special = "\"\\\b\f\n\r\t", names = "\"\\bfnrt";
  to += '"';
  for (const char character : text) {
    const auto which = special.find(character);
    if (which != std::string_view::npos) {
      to += '\\';
      to += names[which];
    } else if (static_cast<unsigned char>(character) < 0x20) {
      to += "\\u00";
      appendHex(to, static_cast<std::uint8_t>(character));
    } else {
      to += character;
    }
  }
  to += '"';
}

std::string writeJson(const JsonValue& value) {
  std::string text;
  int line = 1;
  const auto append = [&text, &line](const auto& self, const JsonValue& item) -> void {
    // Breaks are only added, so a value with a smaller line, such as the default 0, stays on the
    // current one. The count holds because appendQuoted escapes the line breaks in texts.
    for (; line < item.line; ++line) text += '\n';
    const bool isObject = item.kind == JsonValue::Kind::Object;
    if (item.kind == JsonValue::Kind::Text) return appendQuoted(text, item.text);
    if (!isObject && item.kind != JsonValue::Kind::List) {
      text += item.kind == JsonValue::Kind::Null ? "null" : item.text;
      return;
    }
    text += isObject ? '{' : '[';
    for (const JsonValue& inner : item.items) {
      if (&inner != item.items.data()) text += ',';
      if (isObject) {
        appendQuoted(text, inner.name);
        text += ':';
      }
      self(self, inner);
    }
    text += isObject ? '}' : ']';
  };
  append(append, value);
  return text;
}

void readJson(const JsonValue& from, void* to, const ValueInfo& info, const JsonReading& reading) {
  if (from.kind == JsonValue::Kind::Null) {
    // null empties texts, lists and references, and leaves everything else as it is.
    if (info.kind == ValueKind::Text) static_cast<std::string*>(to)->clear();
    if (info.kind == ValueKind::List) info.listResize(to, 0);
    if (info.setTarget) info.setTarget(to, nullptr);
    return;
  }
  switch (info.kind) {
    case ValueKind::Bool:
      // Only the text is compared, so the numbers 0 and 1 and a quoted "true" are accepted as
      // well.
      if (from.text != "true" && from.text != "false" && from.text != "0" && from.text != "1")
        from.fail("true or false is expected");
      *static_cast<bool*>(to) = from.text == "true" || from.text == "1";
      return;
    case ValueKind::Integer: {
      if (from.kind == JsonValue::Kind::Bool) return storeInteger(from, {false, from.text == "true"}, to, info);
      const auto value = from.kind == JsonValue::Kind::Number ? parseInteger(from.text) : std::nullopt;
      if (!value) from.fail("a whole number is expected");
      return storeInteger(from, *value, to, info);
    }
    case ValueKind::Enumeration: {
      if (from.kind == JsonValue::Kind::Text) {
        const auto value = info.enumTable ? info.enumTable().parse(from.text) : std::nullopt;
        if (!value) from.fail("unknown value \"" + from.text + "\"");
        // Negating in unsigned arithmetic also works for the smallest int64_t, whose signed
        // negation would overflow. -2 is passed on as negative with the magnitude 2.
        const auto magnitude = static_cast<std::uint64_t>(*value);
        return storeInteger(from, {*value < 0, *value < 0 ? ~magnitude + 1 : magnitude}, to, info);
      }
      const auto value = from.kind == JsonValue::Kind::Number ? parseInteger(from.text) : std::nullopt;
      if (!value) from.fail("a name or a whole number is expected");
      return storeInteger(from, *value, to, info);
    }
    case ValueKind::Float:
      if (info.size == sizeof(float))
        *static_cast<float*>(to) = parseFloat<float>(from);
      else
        *static_cast<double*>(to) = parseFloat<double>(from);
      return;
    case ValueKind::Text:
      if (from.kind != JsonValue::Kind::Text) from.fail("a text is expected");
      *static_cast<std::string*>(to) = from.text;
      return;
    case ValueKind::Record: return readRecord(from, to, info, reading);
    case ValueKind::List: return readList(from, to, info, reading);
    case ValueKind::Array:
      if (from.kind != JsonValue::Kind::List || from.items.size() > info.count)
        from.fail("a list of at most " + std::to_string(info.count) + " values is expected");
      return readElements(from, static_cast<char*>(to), *info.element, reading);
    case ValueKind::Reference:
    case ValueKind::Asset: return readReference(from, to, info, reading);
  }
}

void readJson(
    const JsonValue& from, void* record, const RecordInfo& info, const JsonReading& reading, std::size_t first) {
  if (from.kind != JsonValue::Kind::Object) from.fail("an object is expected");
  // Members are stored in the order of the text, so those before a failing one are already in the
  // record. `first` must not exceed the number of members, or subspan is undefined.
  for (const JsonValue& member : std::span(from.items).subspan(first)) {
    const FieldInfo* const field = info.find(member.name);
    if (field)
      readJson(member, static_cast<char*>(record) + field->offset, *field->value, reading);
    else if (reading.strict)
      member.fail("there is no such field");
  }
}

std::string writeJson(const void* record, const RecordInfo& info, bool pretty, ReferenceResolver* references) {
  JsonWriter writer(pretty, references);
  writer.record(static_cast<const char*>(record), info);
  // `text` is a member and not a local variable, so it would be copied without the move.
  return std::move(writer.text);
}

void readJson(std::string_view text, void* record, const RecordInfo& info, ReferenceResolver* references) {
  // The whole text is parsed before the first field is written, so a syntax error leaves the
  // record untouched. Only a value that does not fit its field can leave it half read.
  readJson(parseJson(text), record, info, JsonReading{references, false});
}

}  // namespace engine
