// Colours a word or a picture of a result screen by how the battle has ended. A template names the colours:
//     <FinishPopupColor colors="UILabelLocalized_WinColor F1D694|UILabelLocalized_LoseColor 6D7A8C stamp"/>
#pragma once

#include "core/enums/screens.h"
#include "engine/objects/object.h"

class FinishPopupColor : public engine::Component {
public:
    struct ColorContainer {
        EnumData::FinishPopupColorType colorType = {};
        engine::Color color = {};
        bool stampLabelSet = false;  // the colour waits until the mission is judged
    };
    static void Describe(engine::ComponentClass& type) { type.Field("colors", &FinishPopupColor::m_colors); }

    void OnCreated() override;
    void Judge(bool hasAchieved) const { Apply(hasAchieved, true); }

private:
    void Apply(bool isWin, bool isJudged) const;

    std::vector<ColorContainer> m_colors;
};
bool ReadField(engine::Object&, std::string_view text, FinishPopupColor::ColorContainer& value);
