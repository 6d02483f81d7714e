// Where downloaded content lies on the device, and how its list is read.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace PatcherUtil {

std::filesystem::path GetPatchPath();
// The texts of the last patch, for the time before the next one.
std::filesystem::path GetDefaultLocalizationBundleFilePath();
// A downloaded file by its name; empty for what is no plain name of two characters or more.
std::filesystem::path GetLocalFilePath(std::string_view fileName);

std::string_view GetFileName(std::string_view path);  // after the last "/" or "\"

// A bundle list, as the delivery network keeps it. None when the password doesn't fit or it is damaged.
std::optional<std::string> DecryptAndDecompress(std::string_view bytes, std::string_view password);

// For which kind of device bundles are made. No picture format of a graphics card is asked for.
inline std::string GetBundleTarget() { return "Android"; }

}  // namespace PatcherUtil

namespace BundleCrypto {

// Scrambles the head of a bundle, or puts it right again.
void Crypt(std::string& bytes, std::string_view key);

}  // namespace BundleCrypto
