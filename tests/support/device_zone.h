// Puts the device into another time zone, for as long as this lives.
#pragma once

#include <cstdlib>
#include <ctime>
#include <string>

class DeviceZone {
public:
    explicit DeviceZone(const char* name) {
        if (const char* const before = std::getenv("TZ")) m_before = before;
        Move(name);
    }
    ~DeviceZone() { Move(m_before.c_str()); }
    DeviceZone(const DeviceZone&) = delete;

private:
    static void Move(const char* name) {
        ::setenv("TZ", name, 1);
        ::tzset();
    }

    std::string m_before = ":/etc/localtime";
};
