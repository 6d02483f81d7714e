// What the player has marked as a favourite: heroes and bonds between them. A tap changes it.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UserUnit;

// A favourite, neither, or set aside: a tap goes on to the next.
class UnitFavoriteUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetUserUnit(std::shared_ptr<UserUnit> hero);
    const std::shared_ptr<UserUnit>& userUnit() const { return m_userUnit; }
    void UpdateUI() const;
    void OnClick();
    engine::Callback<void(UnitFavoriteUI&)> OnClickHandler;  // after a change

private:
    std::shared_ptr<UserUnit> m_userUnit;
};

class RelationFavoriteUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetRelation(int relationId);  // RelationLists
    bool favorite() const;
    void UpdateUI();  // plays the mark's effect when it has become one
    void StopEffect() const;

private:
    void OnClick();

    int m_relationId = 0;
    bool m_prevFavorite = false;
};
