// The tutorial's changes to an object, for each row of TutorialUIs that is about it.
#pragma once

#include <functional>

#include "core/enum.h"
#include "engine/objects/object.h"

struct TutorialUI;

class UITutorial : public engine::Component {
public:
    CLASS_ENUM(Action, HideObject, DisableCollider, ExcuteScriptOnClose, ExcuteScriptOnClick,
               AttatchButtonEffect, DimmingButton, HelpScript)

    static void Describe(engine::ComponentClass& type);
    // whether the row holds in this scene, with the player's save flags
    static bool IsActive(const TutorialUI& row);

    void AddRow(const TutorialUI& row);  // does nothing for a row that is known already
    void CheckOnEnable();
    void Refresh();
    bool WillHidePopup() const;

    void OnEnabled() override { CheckOnEnable(); }
    void OnDisabled() override;

private:
    struct Info {
        const TutorialUI* row;
        std::vector<std::function<void()>> undo;  // called in reverse order
    };
    void Apply(Info& info);
    static void Revert(Info& info);
    void Hide(Info& info);
    void Dim(Info& info);
    void ShowEffect(bool isShown);
    void OnClick();
    void OnPointerClick(int clicksInARow);

    std::vector<Info> m_infos;
    bool m_isHiding = false;
};
