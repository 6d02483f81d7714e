// Marks for the player's favourites: heroes, and bonds between heroes. A tap changes the mark.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UserUnit;

// A hero's mark: favourite, none, or set aside. A tap goes on to the next.
class UnitFavoriteUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetUserUnit(std::shared_ptr<UserUnit> hero);
    const std::shared_ptr<UserUnit>& userUnit() const { return m_userUnit; }
    void UpdateUI() const;
    void OnClick();
    engine::Callback<void(UnitFavoriteUI&)> OnClickHandler;  // called after a change

private:
    std::shared_ptr<UserUnit> m_userUnit;
};

class RelationFavoriteUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetRelation(int relationId);  // a RelationLists id
    bool favorite() const;
    void UpdateUI();  // plays an effect when the bond has become a favourite
    void StopEffect() const;

private:
    void OnClick();

    int m_relationId = 0;
    bool m_prevFavorite = false;
};
