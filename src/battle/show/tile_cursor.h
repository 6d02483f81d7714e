// A frame that keys lead over the tiles of the battle map. The camera goes with it.
#pragma once

#include "ui/keyboard.h"

class UnitData;

class TileCursor : public KeyGround {
public:
    void Move(IntVector2 direction) override;
    bool Aim() override;
    void Leave() override;
    bool IsFree() const override;
    void ShowKeys(bool isShown) override;
    std::optional<engine::Vec2> Confirm() override;
    std::optional<engine::Vec2> ChooseHero(int index) override;
    std::optional<engine::Vec2> ChooseNext() override;

    void OnLateUpdate() override;

private:
    void Go(IntVector2 tile);
    const UnitData* Next(const std::vector<const UnitData*>& units) const;
    std::optional<engine::Vec2> Choose(const UnitData& unit);

    IntVector2 m_tile;
    engine::Ref<engine::Object> m_frame;  // active while the keys lead
};
