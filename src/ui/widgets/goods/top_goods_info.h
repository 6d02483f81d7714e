// The bar with the player's goods above the main screens. Each scene that shows it has its own.
#pragma once

#include "ui/self_registering.h"

class TopGoodsInfo : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);

    // Show and Hide do nothing in a scene without the bar.
    static void Show() { SetShown(true); }
    static void Hide() { SetShown(false); }
    static void Update();  // call it when the limits have changed

    void OnCreated() override { ms_self = this; }
    void OnEnabled() override;
    void OnDisabled() override;

private:
    static void SetShown(bool isShown);
    void ShowFoodDetail();
    void ShowSilverDetail();
    void ShowStampDetail();
    void ShowHonorDetail();

    static inline engine::Ref<TopGoodsInfo> ms_self;
};
