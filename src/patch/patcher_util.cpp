/*
 * Helpers that map names of downloaded files to paths below the folder "patch", unpack the bundle
 * list, and describe the graphics device. They keep no state of their own, and bad input gives an
 * empty path or no value.
 */
#include "patch/patcher_util.h"

#include "core/gzip.h"
#include "core/texts/format.h"
#include "engine/application.h"
#include "engine/device/device.h"
#include "engine/drawing/text.h"
#include "engine/files/files.h"
#include "net/packet_cipher.h"

namespace {

const engine::Files& Files() { return engine::Application::instance().files(); }

}  // namespace

std::filesystem::path PatcherUtil::GetPatchPath() { return Files().FullPath("patch"); }

std::filesystem::path PatcherUtil::GetDefaultLocalizationBundleFilePath() {
    return Files().FullPath("patch/default_localization.bdlpak");
}

std::filesystem::path PatcherUtil::GetLocalFilePath(std::string_view fileName) {
    // The length is checked because the first two characters name the subfolder: "abcdef" lies in
    // patch/ab/abcdef.
    if (!engine::IsPlainName(fileName) || text::Length(fileName) < 2) return {};
    return Files().FullPath("patch/" + text::Substring(fileName, 0, 2) + "/" + std::string(fileName));
}

std::string_view PatcherUtil::GetFileName(std::string_view path) {
    // Without a separator find_last_of returns npos, and npos + 1 wraps to 0, so the whole path is
    // returned. The result points into the caller's text.
    return path.substr(path.find_last_of("/\\") + 1);
}

std::optional<std::string> PatcherUtil::DecryptAndDecompress(std::string_view bytes,
                                                             std::string_view password) {
    const auto packed = GetDecryptedBytes(bytes, password);
    if (!packed) return {};
    try {
        return GzipDecompress(*packed);
    } catch (const std::runtime_error&) {
        // Damaged gzip data ends like a failed decryption, so callers have one case to handle.
        return {};
    }
}

// Devices have no ids here, and nothing is drawn by shaders: those numbers are 0.
std::string PatcherUtil::GetSystemInfo() {
    const engine::GraphicsDescription graphics = engine::DescribeGraphics();
    return Format(
        "graphicsDeviceVersion : {0}\ngraphicsDeviceID: 0\ngraphicsDeviceName: {1}\n"
        "graphicsDeviceVendor: {2}\ngraphicsDeviceVendorID: 0\ngraphicsDeviceType: {3}\n"
        "graphicsShaderLevel: 0",
        graphics.version, graphics.name, graphics.vendor, graphics.name.empty() ? "Null" : "OpenGL");
}

// Each byte is combined by XOR with its key byte and the low byte of the size, which is 44 for 300
// bytes. The size doesn't change, so the same call undoes itself; bytes beyond the key's length
// stay as they are.
void BundleCrypto::Crypt(std::string& bytes, std::string_view key) {
    for (std::size_t i = 0; i < std::min(bytes.size(), key.size()); ++i)
        bytes[i] = static_cast<char>(bytes[i] ^ key[i] ^ static_cast<char>(bytes.size()));
}
