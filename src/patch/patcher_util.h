// The places of downloaded content on the device, and the format of its bundle list.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace PatcherUtil {

std::filesystem::path GetPatchPath();
// The bundle with the texts of the last patch, which are shown until the next patch is done.
std::filesystem::path GetDefaultLocalizationBundleFilePath();
// The path of a downloaded file; empty when fileName isn't a plain name of two characters or more.
std::filesystem::path GetLocalFilePath(std::string_view fileName);

std::string_view GetFileName(std::string_view path);  // the part after the last "/" or "\"

// Reads a bundle list in the format of the delivery network; none when the password is wrong or the list is
// damaged.
std::optional<std::string> DecryptAndDecompress(std::string_view bytes, std::string_view password);

// The kind of device that bundles are made for. The same bundles serve every platform, because they need no
// graphics card's picture format.
inline std::string GetBundleTarget() { return "Android"; }
std::string GetSystemInfo();  // lines about the graphics device, for the server's statistics

}  // namespace PatcherUtil

namespace BundleCrypto {

// Scrambles the first bytes of a bundle; a second call restores them.
void Crypt(std::string& bytes, std::string_view key);

}  // namespace BundleCrypto
