// Kinds of corps with their values, for the player who raises a new one.
#pragma once

#include "heroes/looks/popup_skin_item_info.h"
#include "ui/zorvik_ui_modal_popup.h"

struct GuildWarCorpsJob;
class ZorvikButton;

class UIGuildWarCorpsInfo : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // After the free ones, corps cost war funds.
    static void ShowNewCreate(bool isFree);

private:
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& button);
    void RefreshCorpsData(const GuildWarCorpsJob& job);
    void OnBtnCreate();
    void OnClickFace();
    void ChangeFace(PopupSkinItemInfo::FaceChoice face);

    const GuildWarCorpsJob* m_job = nullptr;
    PopupSkinItemInfo::FaceChoice m_face;  // the face of the corps' leader
    int m_createCost = 0;
    bool m_isFree = true;
};
