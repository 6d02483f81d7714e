// An on/off switch that shows its mark while it is on. Of a group within one panel, one is on at a time.
#pragma once

#include "engine/widgets/action_list.h"

namespace engine {

class Panel;
class Widget;

class Toggle : public Component {
public:
    static void Describe(ComponentClass& type);

    static Toggle* current() { return s_current; }  // the toggle whose change is being told

    bool value() const { return m_value; }
    // Tells when the value changes. Switching a toggle on switches the others of its group off.
    void SetValue(bool value);
    ActionList changed;

    Name group;
    bool mayBeNone = false;  // tapping the one of the group that is on switches it off

    void OnCreated() final;

private:
    friend class Currently<Toggle>;
    void OnClick();
    void Change(bool value);

    static Ref<Toggle> s_current;
    bool m_value = false;
    Ref<Object> m_mark;
};

}  // namespace engine
