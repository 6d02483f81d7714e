// The cipher of requests and replies. Its key follows from the session's id and a number that grows with
// every reply, so that the client and the game server step through the same keys.
#pragma once

#include <array>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

#include "core/json.h"

namespace engine {
class Settings;
}

// The game server's session, as the client keeps it.
struct PacketSession {
    std::string uuid = "0";  // "0" while no session is open
    std::uint32_t sequence = 0;

    bool IsOpen() const { return uuid != "0"; }
    // Takes the id that came with a reply. A new id begins a new session.
    void Set(std::string_view newUuid);
};

// NeedCypher tells which requests use the session's key, even while no session is open; all others use the
// common key. NeedSession tells which requests are only sent within a session.
bool NeedCypher(std::string_view url);
bool NeedSession(std::string_view url);

class PacketCipher {
public:
    // The settings that begin with "PACKET_" hold what the game server and its clients have agreed on.
    // Without them nothing can be enciphered. A text that unfolds to more than the longest isn't read.
    explicit PacketCipher(const engine::Settings& settings,
                          std::size_t longestText = std::numeric_limits<std::size_t>::max());

    // Enciphers a request's body with the session's key, or with the common one.
    std::optional<std::string> Encipher(std::string_view body, const PacketSession& session,
                                        bool withSession) const;
    // Deciphers a reply. A text that neither key fits is read as it stands. Throws JsonError for what is no
    // JSON at all.
    json::value Decipher(const std::string& text, PacketSession& session, bool withSession) const;

private:
    std::string Key(std::string_view uuid, std::uint32_t sequence) const;
    std::optional<json::value> Read(std::string_view bytes, std::string_view key) const;

    std::size_t m_longestText;
    bool m_isSetUp = false;
    std::string m_vector, m_alphabet;
    PacketSession m_default;
    std::array<std::uint32_t, 4> m_seed{};  // numbers of the key's formula
    std::uint32_t m_offset = 0;             // added to the session's number
    std::uint32_t m_wrap = 0;               // where the session's number begins again at 0
};

// 31 times the hash so far, plus each UTF-16 unit.
std::uint32_t PacketHash(std::string_view text);

// Deciphers a file that the delivery network keeps under a password: its plain length, a vector, AES blocks.
std::optional<std::string> GetDecryptedBytes(std::string_view file, std::string_view password);
