// The marker of a battle field on the world map: its flags show whether it is the player's, and whether he
// can attack it today.
#pragma once

#include "core/date_time.h"
#include "engine/objects/object.h"

class BattleFieldIcon : public engine::Component {
public:
    void SetPermanentDataId(int fieldId);  // BattleFields id
    void UpdateUI();

private:
    void ClickIcon() const;

    int m_id = 0;
};

// The parent of all battle field icons asks the server for news when a field may have changed.
class BattleFieldRefreshIcons : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void Init();  // call it after the server has told of the battle fields

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void CheckIcons() const;

    DateTime m_day;  // of the icons, by the game's zone: the next one allows other attacks
    DateTime m_defCheckTime = DateTime::MaxValue;  // when the first fight for one of the player's fields ends
};
