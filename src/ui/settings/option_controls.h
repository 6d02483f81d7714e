// The controls of the settings. Each stands for an option by its name, shows what is stored of it, and stores
// what the player chooses at once:
//     <OptionSwitch option="panelSimple"/>
// Its screen shows all of them again after each choice, since some depend on others.
#pragma once

#include "engine/device/sound.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class OptionControl : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    virtual void UpdateUI() = 0;

    // Shows all that is seen below that object.
    static void UpdateAll(const engine::Object& screen);

protected:
    void TellScreen() const;

    std::string m_option;
};

// On or off.
class OptionSwitch : public OptionControl {
public:
    void OnCreated() override;
    void UpdateUI() override;

private:
    void Set(bool isOn);
};

// How loud something is. A switch beside it mutes it.
class OptionVolume : public OptionControl {
public:
    void OnCreated() override;
    void UpdateUI() override;

private:
    const struct Volume* Find() const;
    void SetOn(bool isOn);
    void Slide();

    engine::Ref<engine::AudioSource> m_test;  // plays while the player looks for the right volume
    engine::AudioClipPtr m_testClip;
};

// One of a few, to step through. Where more or less of something is meant, a slider chooses, too.
class OptionChoice : public OptionControl {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void UpdateUI() override;

private:
    const struct Choice* Find() const;
    void Previous() { Step(-1); }
    void Next() { Step(1); }
    void Step(int by);
    void Slide();
};
