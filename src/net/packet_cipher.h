// The cipher of requests and replies. Its key follows from the session's id and a number that grows with
// every reply, so that the client and the game server step through the same keys.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "core/json.h"

namespace engine {
class Settings;
}

// The game server's session, as the client keeps it.
struct PacketSession {
    std::string uuid = "0";  // "0": none is open
    std::uint32_t sequence = 0;

    bool IsOpen() const { return uuid != "0"; }
    // The id that came with a reply. Another one than before begins a session.
    void Set(std::string_view newUuid);
};

// Which requests use the session's key, also that of none, and which are only sent within a session. The rest
// have the key for everybody.
bool NeedCypher(std::string_view url);
bool NeedSession(std::string_view url);

class PacketCipher {
public:
    // What the game server and its clients have agreed on: the settings that begin with "PACKET_". Without
    // them nothing can be enciphered.
    explicit PacketCipher(const engine::Settings& settings);

    // A request's body, with the session's key or the one for requests outside of sessions.
    std::optional<std::string> Encipher(std::string_view body, const PacketSession& session,
                                        bool withSession) const;
    // A reply. One that neither key fits is read as it stands. Throws JsonError for what is no JSON at all.
    json::value Decipher(const std::string& text, PacketSession& session, bool withSession) const;

private:
    std::string Key(std::string_view uuid, std::uint32_t sequence) const;
    std::optional<json::value> Read(std::string_view bytes, std::string_view key) const;

    bool m_isSetUp = false;
    std::string m_vector, m_alphabet;
    PacketSession m_default;
    std::array<std::uint32_t, 4> m_seed{};  // numbers of the key's formula
    std::uint32_t m_offset = 0;             // added to the session's number
    std::uint32_t m_wrap = 0;               // where that begins again
};

// 31 times the hash so far, plus each UTF-16 unit.
std::uint32_t PacketHash(std::string_view text);

// Files that the delivery network keeps enciphered with a password: their plain length, a vector, AES blocks.
std::optional<std::string> GetDecryptedBytes(std::string_view file, std::string_view password);
