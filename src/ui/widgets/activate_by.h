// Parts of a screen that only some players see. Each part decides once, when its object is first shown. The
// country code has a digit for each country:
//     <ActivateByCountryCode countryCode="10100"/>     in Japan and in the global build
//     <ActivateByLanguage languages="ZH_TW|EN_US"/>
//     <ActivateByPlatform platforms="Standalone"/>
#pragma once

#include "core/enums/platform.h"
#include "engine/objects/object.h"

class ActivateByCountryCode : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;

private:
    int m_countryCode = 0;
};

class ActivateByLanguage : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;

private:
    std::vector<EnumData::Locale> m_languages;
};

class ActivateByPlatform : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;

private:
    std::vector<EnumData::PlatformType> m_platforms = {
        EnumData::PlatformType::iOS, EnumData::PlatformType::Android, EnumData::PlatformType::Standalone};
};
