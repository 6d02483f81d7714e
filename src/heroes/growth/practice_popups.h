// Popups that raise a hero, a weapon or armour level by level, for merit.
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

class Reply;
class UserItem;
class UserUnit;

// Derived classes set their hero or item first and then call Open, which shows the popup and
// connects its buttons. The pure virtual methods rely on that object being present.
class PracticePopup : public PanelPopup2Buttons {
public:
    engine::Callback<void()> OnUpdatedUnitLev;  // called after each level
    void OnTappingOutSide() override;

protected:
    // Experience is counted within the current level, so exp runs towards needExp and not towards
    // a lifetime total.
    struct Progress {
        int exp = 0, needExp = 0;
        bool isMaxLevel = false;
    };
    virtual Progress GetProgress() const = 0;
    // Paid in GoodsType::Stamp; Grow compares it with what the player has before sending anything.
    virtual int GetPrice() const = 0;
    virtual void Fill() = 0;
    virtual engine::RoutineOf<Reply> Request() = 0;
    // Called after an accepted reply and before the gauge moves, with the price read before the
    // request.
    virtual void Celebrate(int price) const = 0;

    void Open();

private:
    void OnSetContext() override;
    engine::Routine Grow();
    engine::Routine MoveGauge(int to);

    // Running from the tap on the button until the last gauge movement has ended.
    engine::RoutineHandle m_work;
};

class PopupItemReinforce : public PracticePopup {
public:
    static PopupItemReinforce* Apply(std::shared_ptr<UserItem> userItem, std::uint64_t unitSrl);

private:
    Progress GetProgress() const override;
    int GetPrice() const override;
    void Fill() override;
    engine::RoutineOf<Reply> Request() override;
    void Celebrate(int price) const override;

    std::shared_ptr<UserItem> m_userItem;
    std::uint64_t m_unitSrl = 0;  // the hero who wears the item
};

class PopupUnitLevPractice : public PracticePopup {
public:
    static PopupUnitLevPractice* Apply(std::shared_ptr<UserUnit> userUnit);

private:
    Progress GetProgress() const override;
    int GetPrice() const override;
    void Fill() override;
    engine::RoutineOf<Reply> Request() override;
    void Celebrate(int price) const override;

    std::shared_ptr<UserUnit> m_userUnit;
    int m_beforeExp = 0;  // the hero's experience before the request
};
