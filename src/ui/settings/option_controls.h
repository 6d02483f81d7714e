// The controls of the settings. Each control belongs to an option by its name, shows the stored value, and
// stores the player's choice at once:
//     <OptionSwitch option="panelSimple"/>
// All controls of a screen are updated after each choice, since some depend on others.
#pragma once

#include "engine/device/sound.h"
#include "engine/objects/object.h"

class OptionControl : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    virtual void UpdateUI() = 0;

    // Updates all controls below an object.
    static void UpdateAll(const engine::Object& screen);

protected:
    void TellScreen() const;

    std::string m_option;
};

// Switches an option on or off.
class OptionSwitch : public OptionControl {
public:
    void OnCreated() override;
    void UpdateUI() override;

private:
    void Set(bool isOn);
};

// Sets a volume. The switch beside its slider mutes it.
class OptionVolume : public OptionControl {
public:
    void OnCreated() override;
    void UpdateUI() override;

private:
    const struct Volume* Find() const;
    void SetOn(bool isOn);
    void Slide();

    engine::Ref<engine::AudioSource> m_test;  // a sample that plays while the player moves the slider
    engine::AudioClipPtr m_testClip;
};

// Steps through the texts of a choice. Choices of more or less can have a slider, too.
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
