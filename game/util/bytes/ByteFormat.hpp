#pragma once

#include "engine/base/Math.hpp"
#include "game/util/bytes/ByteData.hpp"

#include <array>
#include <type_traits>

// A record lists its fields once, for reading and for writing:
//
//   struct Visit {
//     std::int16_t place = 0;
//     std::uint8_t character = 0;
//     std::string name;
//     std::vector<Stop> stops;
//
//     void format(auto& io) {
//       io(place);            // in its own size; also floats, enumerations, bool, vectors, arrays and records
//       io.int32(character);  // in another size
//       io.text16(name);      // its length in bytes comes first, as an int16
//       io.list8(stops);      // the number of items comes first, as an int8
//     }
//   };
//
//   writeRecord(data, visit);
//   const auto visit = readRecord<Visit>(data);
//
// A negative length or number of items makes the reader invalid, as missing bytes do.

template <class Direction> class ByteFormat {
public:
  static constexpr bool reading = Direction::isReading;
  ByteData& data;

  explicit ByteFormat(ByteData& data_) : data(data_) {}

  template <class... Values> void operator()(Values&... values) { (one(values), ...); }

  void int8(auto& value) { as<std::int8_t>(value); }
  void int16(auto& value) { as<std::int16_t>(value); }
  void int32(auto& value) { as<std::int32_t>(value); }
  void int64(auto& value) { as<std::int64_t>(value); }
  void varInt(auto& value) { Direction::varInt(data, value); }
  void text8(std::string& text) { Direction::template text<std::int8_t>(data, text); }
  void text16(std::string& text) { Direction::template text<std::int16_t>(data, text); }
  void text32(std::string& text) { Direction::template text<std::int32_t>(data, text); }
  void bytes8(Bytes& bytes) { Direction::template bytes<std::int8_t>(data, bytes); }
  void bytes16(Bytes& bytes) { Direction::template bytes<std::int16_t>(data, bytes); }
  void bytes32(Bytes& bytes) { Direction::template bytes<std::int32_t>(data, bytes); }
  template <class T> void list8(std::vector<T>& items) { list<std::int8_t>(items); }
  template <class T> void list16(std::vector<T>& items) { list<std::int16_t>(items); }
  template <class T> void list32(std::vector<T>& items) { list<std::int32_t>(items); }

private:
  template <class Stored, class T> void as(T& value) {
    auto stored = static_cast<Stored>(value);
    Direction::number(data, stored);
    if constexpr (reading) value = static_cast<T>(stored);
  }
  template <class Count, class T> void list(std::vector<T>& items) {
    auto count = static_cast<Count>(items.size());
    Direction::number(data, count);
    if constexpr (reading) {
      items.clear();
      data.valid = data.valid && count >= 0;
      // The count comes from outside, so memory is only allocated for items that are really there.
      for (; data.valid && count > 0; --count) one(items.emplace_back());
    } else {
      for (T& item : items) one(item);
    }
  }
  template <class T> void one(T& value) {
    if constexpr (std::is_enum_v<T>) {
      as<std::underlying_type_t<T>>(value);
    } else if constexpr (std::is_same_v<T, bool>) {
      as<std::int8_t>(value);
    } else if constexpr (std::is_arithmetic_v<T>) {
      Direction::number(data, value);
    } else if constexpr (std::is_same_v<T, engine::Vector3>) {
      (*this)(value.x, value.y, value.z);
    } else if constexpr (std::is_same_v<T, engine::Vector2>) {
      (*this)(value.x, value.y);
    } else if constexpr (std::is_array_v<T> || requires { std::tuple_size<T>::value; }) {
      for (auto& element : value) one(element);
    } else {
      value.format(*this);
    }
  }
};

namespace Network {

struct Reading {
  static constexpr bool isReading = true;

  template <class T> static void number(ByteData& data, T& value) {
    if constexpr (std::is_same_v<T, float>)
      value = data.readFloat();
    else if constexpr (std::is_same_v<T, double>)
      value = data.readDouble();
    else if constexpr (sizeof(T) == 1)
      value = static_cast<T>(data.readInt8());
    else if constexpr (sizeof(T) == 2)
      value = static_cast<T>(data.readInt16());
    else if constexpr (sizeof(T) == 4)
      value = static_cast<T>(data.readInt32());
    else
      value = static_cast<T>(data.readInt64());
  }
  template <class T> static void varInt(ByteData& data, T& value) { value = static_cast<T>(data.readVarInt64()); }
  template <class Length> static void text(ByteData& data, std::string& text) {
    Length length;
    number(data, length);
    text = data.readString(length);
  }
  template <class Length> static void bytes(ByteData& data, Bytes& bytes) {
    Length length;
    number(data, length);
    bytes = data.readByteArray(length);
  }
};

struct Writing {
  static constexpr bool isReading = false;

  template <class T> static void number(ByteData& data, T value) {
    if constexpr (std::is_same_v<T, float>)
      data.writeFloat(value);
    else if constexpr (std::is_same_v<T, double>)
      data.writeDouble(value);
    else if constexpr (sizeof(T) == 1)
      data.writeInt8(value);
    else if constexpr (sizeof(T) == 2)
      data.writeInt16(value);
    else if constexpr (sizeof(T) == 4)
      data.writeInt32(static_cast<std::int32_t>(value));
    else
      data.writeInt64(static_cast<std::int64_t>(value));
  }
  template <class T> static void varInt(ByteData& data, T value) {
    data.writeVarInt64(static_cast<std::make_signed_t<T>>(value));
  }
  template <class Length> static void text(ByteData& data, const std::string& text) {
    const std::int32_t start = data.m_data->count;
    number(data, Length{});
    data.writeString(text);
    const auto length = static_cast<Length>(data.m_data->count - start - static_cast<std::int32_t>(sizeof(Length)));
    if constexpr (sizeof(Length) == 1)
      data.writeInt8Override(length, start);
    else if constexpr (sizeof(Length) == 2)
      data.writeInt16Override(length, start);
    else
      data.writeInt32Override(length, start);
  }
  template <class Length> static void bytes(ByteData& data, const Bytes& bytes) {
    number(data, static_cast<Length>(bytes ? bytes->size() : 0));
    if (bytes) data.writeByteArray(*bytes);
  }
};

}  // namespace Network

using ByteReader = ByteFormat<Network::Reading>;
using ByteWriter = ByteFormat<Network::Writing>;

template <class Record> void readRecord(ByteData& data, Record& record) { ByteReader{data}(record); }
// Returns an empty record if it cannot be read completely.
template <class Record> Record readRecord(ByteData& data) {
  Record record{};
  readRecord(data, record);
  return data.valid ? record : Record{};
}
template <class Record> void writeRecord(ByteData& data, const Record& record) {
  // The cast is safe, because a writer only reads the fields.
  ByteWriter{data}(const_cast<Record&>(record));
}
