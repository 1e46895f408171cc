/*
 * Builds the requests to the load balancers and turns their replies into gateways. `makeRequest`
 * returns the bytes to send together with the random part of them, and `readReply` needs that same
 * request again, because the random part goes into the key that unmasks the reply. `readReply`
 * checks the digest, removes the mask and passes the payload to `readList`, whose first byte
 * selects a text or a binary reader. No state is kept between calls; an unusable reply gives an
 * empty optional.
 */
#include "game/net/discovery/LoadBalancerProtocol.hpp"

#include "engine/base/Hex.hpp"
#include "engine/base/Random.hpp"
#include "engine/net/IpAddress.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"
#include "game/util/bytes/ByteData.hpp"
#include "game/util/bytes/DataUtils.hpp"
#include "game/util/bytes/Md5.hpp"
#include "game/util/text/StringExtensions.hpp"

#include <algorithm>
#include <utility>

namespace Network::LoadBalancerProtocol {

namespace {

using Gateways = std::optional<std::vector<Gateway>>;

constexpr std::int32_t magic = 0x5B5319DF;
constexpr std::size_t digestSize = 16, nonceSize = 4;
constexpr std::size_t shortestIp4 = 7;  // "1.2.3.4"

// Each byte starts at 0, which forces a first draw, and is drawn again until it lies in 1 to 254.
std::vector<std::uint8_t> randomBytes(std::size_t count) {
  std::vector<std::uint8_t> bytes(count);
  for (std::uint8_t& byte : bytes)
    while (byte == 0 || byte == 255) engine::secureRandom(&byte, 1);
  return bytes;
}

Gateways refuse(const std::string& why) {
  Log::WriteError(why);
  return std::nullopt;
}

// An entry cut short refuses the whole list, including the entries already read, whereas the text
// reader keeps its earlier lines.
Gateways readBinaryList(const Bytes& payload, std::size_t sent) {
  ByteData data(payload);
  const auto left = [&data] { return data.len - data.pos; };
  if (data.len <= 9)
    return refuse("LoadBalancer not enough data " + std::to_string(data.len) + " sent " + std::to_string(sent));
  std::vector<Gateway> gateways;
  // Position 0 holds the format byte. The smallest entry, without addresses, takes 9 bytes: two
  // lengths, port 2, usage 1 and two versions of 2 each. A tail of 8 bytes or fewer is therefore
  // ignored.
  for (data.pos = 1; left() > 8;) {
    Gateway& gateway = gateways.emplace_back();
    const std::int32_t length4 = data.readInt8();
    if (left() < length4) return refuse("unexpected end of data before ipv4");
    if (length4 == 4) {
      const Bytes octets = data.readByteArray(4);
      // The octets arrive last first: 4, 3, 2, 1 stands for 1.2.3.4. With four zeros `ip4` stays
      // empty, and `readReply` fills it in later.
      std::ranges::reverse(*octets);
      if (std::ranges::count(*octets, 0) < 4) gateway.ip4 = engine::IpAddress(*octets).text();
    }
    const std::int32_t length6 = data.readInt8();
    if (left() < length6) return refuse("unexpected end of data before ipv6");
    if (length6 == 16) gateway.ip6 = engine::IpAddress(*data.readByteArray(16)).text();
    // Port, usage and the two versions still need 7 bytes.
    if (left() <= 6) return refuse("unexpected end of data after ipv6");
    gateway.port4 = gateway.port6 = static_cast<std::uint16_t>(data.readInt16());
    gateway.usage = data.readInt8() / 100.0f;
    gateway.minVersion = data.readInt16();
    gateway.version = data.readInt16();
  }
  return gateways;
}

// Text that is no number, or a number that does not fit, becomes 0. A port of 70000 thus gives 0,
// and `readLine` then rejects the line.
template <class Number> Number numberIn(std::string_view field) {
  const std::int32_t number = Tools::parseInt(field).value_or(0);
  return std::in_range<Number>(number) ? static_cast<Number>(number) : 0;
}

// Reads the fields, separated by tabs: ip4, ip6 (only if `hasIp6`), port, usage, version.
std::optional<Gateway> readLine(std::string_view line, bool hasIp6) {
  if (stringExtensions::CountMatch(line, '\t') != (hasIp6 ? 4 : 3)) return std::nullopt;
  const auto next = [&line] {
    const std::string_view field = line.substr(0, line.find('\t'));
    // The last field has no tab after it, so the removal is limited to what is left.
    line.remove_prefix(std::min(field.size() + 1, line.size()));
    return field;
  };
  Gateway gateway;
  gateway.ip4 = next();
  if (hasIp6) gateway.ip6 = next();
  gateway.port4 = gateway.port6 = numberIn<std::uint16_t>(next());
  gateway.usage = static_cast<float>(numberIn<std::int32_t>(next())) / 100;
  // The text formats carry a single version, which serves as both the minimum and the current one.
  gateway.version = gateway.minVersion = numberIn<std::int16_t>(next());
  if (gateway.port4 == 0 || gateway.version == 0 || gateway.ip4.size() < shortestIp4) return std::nullopt;
  return gateway;
}

// Reads the lines up to the first invalid one.
Gateways readTextList(std::string_view text, bool hasIp6) {
  // Nothing but newlines gives no list at all, while an invalid first line gives an empty list.
  if (text.find_first_not_of('\n') == text.npos) return std::nullopt;
  std::vector<Gateway> gateways;
  bool good = true;
  stringExtensions::ForEachSplit(text, '\n', [&](std::string_view line) {
    if (!good || line.empty()) return;
    const auto gateway = readLine(line, hasIp6);
    if ((good = gateway.has_value())) gateways.push_back(*gateway);
  });
  return gateways;
}

// Format 2 is text with IPv6 addresses, and its format byte is cut off first; formats 3 and 4 are
// binary. The payload must not be empty, as its first byte is read unchecked.
Gateways readList(const Bytes& payload, std::size_t sent) {
  const std::string_view text(reinterpret_cast<const char*>(payload->data()), payload->size());
  const std::uint8_t format = payload->front();
  if (format <= 1) return readTextList(text, false);
  if (format == 2) return readTextList(text.substr(1), true);
  if (format <= 4) return readBinaryList(payload, sent);
  std::string hex;
  for (const char byte : text.substr(0, 50)) engine::appendHex(hex, static_cast<std::uint8_t>(byte));
  return refuse("unknown load balancer version " + std::to_string(format) + " bytes " + stringExtensions::ToUpper(hex));
}

// An address too short to be valid counts as local too, including the empty one that a binary
// entry may leave, so that `readReply` replaces it.
bool isLocal(const std::string& ip4) {
  return ip4 == "127.0.0.1" || ip4.starts_with("192.168.") || ip4.starts_with("10.") || ip4.size() < shortestIp4;
}

}  // namespace

// Packs a leading 1 and three parts into one byte each, with parts above 255 cut to 255: "1.2.3"
// gives 0x01010203 and "1.300.2" gives 0x0101FF02. Without a dot only the first part counts, and
// text that cannot be parsed gives 0x01000000.
std::uint32_t versionWord(std::string_view applicationVersion) {
  const auto parts = Tools::parseVersion(applicationVersion);
  std::uint32_t word = 1;
  const bool isDotted = applicationVersion.find('.') != applicationVersion.npos;
  for (std::size_t i = 0; i < 3; ++i)  // parseVersion gives -1 for a missing build, which becomes 255
    word = word << 8 | (parts && (isDotted || i == 0) ? std::min(static_cast<std::uint32_t>((*parts)[i]), 255u) : 0);
  return word;
}

Request makeRequest(bool isPing, std::uint32_t versionWord, std::int16_t networkVersion, std::uint8_t protocol) {
  if (protocol < 4) {
    // The length of a list request depends on the protocol: 15 bytes for 0, up to 18 for 3.
    std::vector<std::uint8_t> bytes = randomBytes(isPing ? bytesNeededForPing : 15 + protocol);
    // Set before the bytes are copied into both members, so that the key is built from exactly
    // what was sent.
    if (protocol == 3) bytes[0] = 1;
    return {bytes, bytes};
  }
  const std::vector<std::uint8_t> random = randomBytes(8);
  // The fields add up to 22 bytes: 4 + 4 + 1 + 2 + 1 + 2, then 8 random ones. Only those 8 go into
  // the key.
  ByteData data = ByteData::writer(22);
  data.writeInt32(magic);
  data.writeInt32(static_cast<std::int32_t>(versionWord));
  data.writeInt8(protocol);
  data.writeInt16(networkVersion);
  data.writeInt8(isPing ? 1 : 2);
  data.writeInt16(0);
  data.writeByteArray(random);
  return {*data.m_data->ToArray(), random};
}

// A reply consists of a 16-byte MD5 digest, a 4-byte nonce and the masked payload. The digest
// covers the masked bytes, so damage is found before anything is decoded.
Gateways readReply(std::span<const std::uint8_t> reply, const Asked& asked) {
  if (reply.size() < digestSize + nonceSize) return std::nullopt;
  const auto nonce = reply.subspan(digestSize, nonceSize), masked = reply.subspan(digestSize + nonceSize);
  if (masked.size() <= 4) return refuse("LB not enough data");
  if (!DataUtils::arraysMatch(md5(masked), reply.first(digestSize)))
    return refuse("corrupted data from " + std::string(asked.endPoint) + " data len " + std::to_string(masked.size()));

  // The order of the parts matters: sent random bytes, nonce, reply key. Their MD5 is the XOR key,
  // so a reply can be read only with the request it answers.
  std::vector<std::uint8_t> secret = asked.request.sentRandom;
  secret.insert(secret.end(), nonce.begin(), nonce.end());
  secret.insert(secret.end(), asked.replyKey.begin(), asked.replyKey.end());
  Gateways gateways = readList(DataUtils::encrypt_XOR(masked, md5(secret)), asked.request.sendBytes.size());
  if (gateways)
    for (Gateway& gateway : *gateways)
      if (isLocal(gateway.ip4)) gateway.ip4 = asked.ownIp4;
  return gateways;
}

}  // namespace Network::LoadBalancerProtocol
