// The client's platform: the device, and the publisher's library, which knows accounts, notices and
// permissions. The game speaks with it through PluginManager.
#pragma once

#include <filesystem>
#include <functional>
#include <future>
#include <map>

#include "core/json.h"
#include "engine/objects/routine.h"
#include "net/desktop_store.h"

// The service with which the player has the account.
enum class QBLoginType { none = -1, default_, facebook = 101, twitter, googlePlus, guest = 9999 };

class Platform {
public:
    // The platform in use: the desktop, unless another one has been put in its place.
    static Platform& instance();
    static void SetInstance(std::unique_ptr<Platform> platform);
    virtual ~Platform() = default;

    // Calls a method of the publisher's library by its name. The answer may come from another thread, and
    // only after the player has closed what the method shows.
    virtual std::future<json::value> Call(std::string_view method, const json::array& arguments) = 0;
    // Listeners to what the device tells by itself, by the message's name. They run on the main thread.
    std::map<std::string, std::function<void(const std::string& text)>, std::less<>> listeners;
    void Tell(std::string_view message, const std::string& text) const;

    virtual QBLoginType GetLoginType() const = 0;
    // Whether the error means that the account has to be logged in anew.
    virtual bool IsAuthCrashError(int errorCode) const = 0;

    virtual bool HasNetwork() const = 0;
    virtual bool HasStore() const = 0;
    virtual bool HasOfferwall() const = 0;      // a page of offers to the player
    virtual bool HasGames() const = 0;          // a page of the player's achievements, by the device's maker
    virtual bool IsGamePlatformOn() const = 0;  // the player is signed in to those games
};

// The desktop has one account on each device and nothing to show: permissions are granted, notices dismissed
// at once. Logging in again links the account; a closed account can be had back for some days.
class DesktopPlatform : public Platform {
public:
    std::future<json::value> Call(std::string_view method, const json::array& arguments) override;
    QBLoginType GetLoginType() const override;
    bool IsAuthCrashError(int errorCode) const override;
    bool HasNetwork() const override { return true; }  // requests find out whether there is one
    bool HasStore() const override { return true; }
    bool HasOfferwall() const override { return false; }
    bool HasGames() const override { return false; }
    bool IsGamePlatformOn() const override;

private:
    json::value Answer(std::string_view method, const json::array& arguments);
    std::future<json::value> AskToLeave();
    void Keep(const json::value& notice);
    std::map<int, engine::RoutineHandle> m_notices;  // that are still to be told, by their kind
    std::unique_ptr<DesktopStore> m_store;           // created when the store is first used
};

// The folder for a server that the player names, below the one for the own world, because saves, marks and
// the account belong to one world. A new one begins with the device's settings, without the account: its
// number is all that a login asks for, and whoever keeps one server could come in with it on all others. Only
// where the own world is served is the player still the same.
std::filesystem::path FolderForServer(const std::filesystem::path& home, const std::string& address);
// Notes where the world of this folder is served.
void NoteServedAt(const std::filesystem::path& home, const std::string& address);
