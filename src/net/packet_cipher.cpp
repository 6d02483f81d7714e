/*
 * Turns request bodies into text for the wire and replies back into JSON, by way of Snappy, triple
 * DES and Base64. No key is kept: Key works it out anew from an id and a number, those of the
 * caller's PacketSession or of the default one. Encipher leaves that session as it is, while
 * Decipher moves its number on once a reply fits, so replies have to be deciphered in the order
 * they were made. GetDecryptedBytes stands apart, with AES and a password.
 */
#include "net/packet_cipher.h"

#include "engine/drawing/text.h"
#include "engine/files/archive.h"
#include "engine/files/crypto.h"
#include "engine/files/settings.h"

static bool ContainsAny(std::string_view url, std::initializer_list<std::string_view> parts) {
    return std::ranges::any_of(parts, [&](std::string_view part) { return url.find(part) != url.npos; });
}

bool NeedCypher(std::string_view url) {
    return !ContainsAny(url, {"patch/versionFilePath", "iab/getPublicKey", "iab/getProductIds",
                              "analytics/funnelEventsOccured", "/OptimizeOptions/getDefaults"});
}
// A login is enciphered but can't need the session that it opens: for "user/login" NeedCypher is
// true and this is false.
bool NeedSession(std::string_view url) {
    return NeedCypher(url) && !ContainsAny(url, {"user/login", "user/brxLogin", "user/quellanLogin",
                                                 "user/arenaLogin", "user/steamLogin"});
}

void PacketSession::Set(std::string_view newUuid) {
    // The field left out of the braces takes its default, so a new id sets the sequence back to 0,
    // while the same id leaves it running.
    if (newUuid != uuid) *this = {std::string(newUuid)};
}

std::uint32_t PacketHash(std::string_view text) {
    std::uint32_t hash = 0;
    // The hash wraps at 32 bits; "ab" gives 97 * 31 + 98 = 3105.
    for (const char16_t unit : text::ToUtf16(text)) hash = hash * 31 + unit;
    return hash;
}

PacketCipher::PacketCipher(const engine::Settings& settings, std::size_t longestText)
    : m_longestText(longestText),
      m_vector(engine::FromBase64(settings.Text("PACKET_VECTOR")).value_or("")),
      m_alphabet(settings.Text("PACKET_ALPHABET")),
      m_default{settings.Text("PACKET_DEFAULT_SESSION"),
                static_cast<std::uint32_t>(settings.Number("PACKET_DEFAULT_SEQUENCE"))},
      m_offset(static_cast<std::uint32_t>(settings.Number("PACKET_OFFSET"))),
      m_wrap(static_cast<std::uint32_t>(settings.Number("PACKET_WRAP"))) {
    bool isComplete = m_vector.size() == 8 && m_alphabet.size() == 62 && m_wrap > 0;
    for (std::size_t i = 0; i < m_seed.size(); ++i) {
        m_seed[i] = static_cast<std::uint32_t>(settings.Number("PACKET_SEED_" + std::to_string(i + 1)));
        // Key divides by the first and the third seed, and the second keeps its other divisor
        // above 0.
        isComplete &= m_seed[i] > 0;
    }
    m_isSetUp = isComplete;
}

// The key has sixteen letters of the alphabet, drawn by a Mersenne twister that is seeded as its first
// version was.
std::string PacketCipher::Key(std::string_view uuid, std::uint32_t sequence) const {
    constexpr std::size_t draws = 16, middle = 397;
    // Draw i reads the words i, i + 1 and i + 397, so sixteen draws need 413 of the twister's 624
    // words.
    std::array<std::uint32_t, middle + draws> state;
    // With seeds 10, 7, 5 and 3, sequence 12 and a hash of 48, this is 49 % 13 + 2 + 3 = 15.
    state[0] = (PacketHash(uuid) + 1) % (2 * ((sequence + 1) % m_seed[0]) + m_seed[1]) +
               sequence % m_seed[2] + m_seed[3];
    // std::mt19937 fills its state by another formula and would give other keys.
    for (std::size_t i = 1; i < state.size(); ++i) state[i] = state[i - 1] * 69069;

    std::string key;
    for (std::size_t i = 0; i < draws; ++i) {
        const std::uint32_t y = (state[i] & 0x80000000) | (state[i + 1] & 0x7FFFFFFF);
        std::uint32_t x = state[i + middle] ^ (y >> 1) ^ (y & 1 ? 0x9908B0DF : 0);
        x ^= x >> 11;
        x ^= x << 7 & 0x9D2C5680;
        x ^= x << 15 & 0xEFC60000;
        x ^= x >> 18;
        key += m_alphabet[x % m_alphabet.size()];
    }
    return key;
}

std::optional<std::string> PacketCipher::Encipher(std::string_view body, const PacketSession& session,
                                                  bool withSession) const {
    if (!m_isSetUp) return std::nullopt;
    const std::string key = withSession ? Key(session.uuid, session.sequence + m_offset)
                                        : Key(m_default.uuid, m_default.sequence);
    const auto packed = engine::Encipher(engine::Cipher::tripleDesCbc, engine::Padding::pkcs7, key, m_vector,
                                         engine::PackSnappy(body.empty() ? "{}" : body));
    return packed ? std::optional(engine::ToBase64(*packed)) : std::nullopt;
}

// None when the key doesn't fit. Throws JsonError when it does, and the text is no JSON.
std::optional<json::value> PacketCipher::Read(std::string_view bytes, std::string_view key) const {
    // A wrong key is noticed by its padding or by bytes that don't unpack. Too long a text ends as
    // none as well.
    const auto packed =
        engine::Decipher(engine::Cipher::tripleDesCbc, engine::Padding::pkcs7, key, m_vector, bytes);
    const auto text = packed ? engine::UnpackSnappy(*packed, m_longestText) : std::nullopt;
    return text ? std::optional(ParseJson(*text)) : std::nullopt;
}

json::value PacketCipher::Decipher(const std::string& text, PacketSession& session, bool withSession) const {
    if (text.empty()) return json::object();
    const auto bytes = m_isSetUp ? engine::FromBase64(text) : std::nullopt;
    if (bytes && withSession) {
        // The other side has stepped on to the next key, whatever the text says.
        const auto step = [&] {
            // With a wrap of 100, 98 goes to 99 and 99 to 0.
            session.sequence = session.sequence + 1 == m_wrap ? 0 : session.sequence + 1;
        };
        try {
            if (auto reply = Read(*bytes, Key(session.uuid, session.sequence + m_offset))) {
                step();
                return std::move(*reply);
            }
        } catch (const JsonError&) {
            step();
            throw;
        }
    }
    if (bytes) {
        // A reply under the common key leaves the session's number alone. Within a session its key
        // takes the offset, which Encipher doesn't add to the common key.
        const std::uint32_t offset = withSession ? m_offset : 0;
        if (auto reply = Read(*bytes, Key(m_default.uuid, m_default.sequence + offset)))
            return std::move(*reply);
    }
    return ParseJson(text);
}

std::optional<std::string> GetDecryptedBytes(std::string_view file, std::string_view password) {
    constexpr std::size_t lengthBytes = 8, vectorBytes = 16;
    if (file.size() < lengthBytes + vectorBytes) return std::nullopt;
    std::uint64_t length = 0;
    // Runs from byte 7 down to byte 0, so the length is little-endian: hex 10 01 and six zeros is
    // 272. The cast keeps bytes above 127 from turning negative.
    for (std::size_t i = lengthBytes; i-- > 0;) length = length << 8 | static_cast<unsigned char>(file[i]);
    auto text =
        engine::Decipher(engine::Cipher::aesCbc, engine::Padding::zeros, password,
                         file.substr(lengthBytes, vectorBytes), file.substr(lengthBytes + vectorBytes));
    // Zero padding can't tell where the text ends, so the length does. One beyond the text would
    // make resize add bytes that were never there.
    if (!text || length > text->size()) return std::nullopt;
    text->resize(length);
    return text;
}
