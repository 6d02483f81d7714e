// A map object as it is seen: an instance of its template, whose clips show its states one after the other.
#pragma once

#include <deque>

#include "battle/field/map_object_figure.h"
#include "core/looks/kit2d_sprite_animator.h"

class BattleMapObject;

class MapObjectView : public MapObjectFigure {
public:
    static void Describe(engine::ComponentClass& type);
    void Show(BattleMapObject& mapObject, int order);

    void ShowChanges();  // plays the next clip when the one before has ended

    void Enqueue(const MapObjectStatus& status) override;
    void OnActiveChanged() override;
    void OnOwnerChanged() override;
    void OnUnitSizeChanged() override;

private:
    bool IsBusy() const;  // a clip that plays once has to end first

    std::string m_dyes;  // a sheet whose mask tells which parts take the colours of the object's side
    engine::Ref<BattleMapObject> m_mapObject;
    engine::Ref<kit2dSpriteAnimator> m_animator;
    engine::Ref<engine::Object> m_colorBox;  // on the small map
    std::deque<std::string> m_clips;         // clips still to be shown
};

// Gives each object of the battle map its template, below the object that this hangs on.
class BattleMapObjects : public engine::Component {
public:
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    void Show(BattleMapObject& mapObject);
    std::vector<engine::Ref<MapObjectView>> m_views;
};
