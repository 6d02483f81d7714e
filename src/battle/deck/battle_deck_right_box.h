// The details of the hero who is selected in the deck's list: strength and troops, and below them what the
// hero wears, its runes or its bonds with others.
#pragma once

#include "ui/self_registering.h"

class UserUnit;
class ZorvikButton;
struct RelationList;

// The object "BattleDeck_RightBox".
class BattleDeckRightBox : public SelfRegister2UIComponentsBehaviour {
public:
    using UnitPointer = std::shared_ptr<UserUnit>;

    static void Describe(engine::ComponentClass& type);

    void SetUserUnit(UnitPointer unit);
    const UnitPointer& userUnit() const { return m_userUnit; }
    void UpdateUI();
    void UpdateUnitRelation();         // called after each pick, too: the relation's heroes show their places
    void ShowFormation(bool isShown);  // shows the whole deck in place of the hero
    bool showsFormation() const { return m_showsFormation; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnClickUnitInfo();
    void OnClickUnitList();
    void OnBtnBoard();
    void OnClickRunePassiveListBtn();
    void ShowLayout();
    void ShowStage() const;
    void UpdateGuildWarInfo() const;
    void OnEquipTab(ZorvikButton& tab);
    void UpdateUnitInfo() const;
    void UpdateUnitItems();
    void UpdateUnitRune();
    void UpdateArenaUnit();

    void ChangeRuneSlot() { StartRoutine(RequestRuneSlot()); }
    engine::Routine RequestRuneSlot();
    const struct UserTreasureQuickSlot* RecentQuickSlot() const;
    void EquipRecentQuickSlot();
    void OnBtnQuickEquip();

    const RelationList* ShownRelation() const;
    void ShowOtherRelation(int step);
    void ShowRelationBook();
    void ShowNextRelation() { ShowOtherRelation(1); }
    void ShowPrevRelation() { ShowOtherRelation(-1); }
    void ShowFace(engine::Object& face, int unitId, bool isCompleted);
    void OnClickRelationUnitFace(int unitId);

    UnitPointer m_userUnit;
    bool m_showsFormation = false;
    int m_relationId = 0;  // RelationLists id
};
