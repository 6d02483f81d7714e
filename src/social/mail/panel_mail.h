// The player's mail: the list of letters, or the one that is read, or the one that is being written.
#pragma once

#include "core/of_player.h"
#include "engine/objects/routine.h"
#include "social/mail/mail_data.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelMail : public ZorvikUIModalPopup {
public:
    using Mail = std::shared_ptr<MailData>;

    static void Describe(engine::ComponentClass& type);
    static void ShowMailPanel();
    void OnTappingOutSide() override;
    void OnUpdate() override;

    void ReadMail(const Mail& mail);
    void GoToCustomerCenter(const Mail& mail);
    static void WriteTo(const std::string& nationName, DepthManager::Grade depth);
    void GetItems(const Mail& mail);
    // Lets the player choose a hero for a level ticket that lies in a letter.
    void ShowBattleDeck(int itemId, const Mail& mail);

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    engine::Routine Load();
    engine::Routine WatchTime();
    void Show(const char* part);
    void UpdateUI();
    void OnHideButtonClicked();

    void ShowList();
    void UpdateReadUI();
    void Turn(int places);
    void PrevMail() { Turn(-1); }
    void NextMail() { Turn(1); }
    engine::Routine MarkRead(Mail mail);
    void OnBtnGetItems() { GetItems(m_read); }
    engine::Routine Receive(Mail mail);
    void OnBtnRemove() { StartRoutine(Remove(m_read)); }
    engine::Routine Remove(Mail mail);
    void OnBtnCustomerCenter() { GoToCustomerCenter(m_read); }

    void WriteMail();
    void ReplyMail();
    void Write(MailData letter, bool isReply);
    void OnBtnSend() { m_sending = m_sending.IsRunning() ? m_sending : StartRoutine(SendMail()); }
    engine::Routine SendMail();
    MailData Typed() const;
    void KeepDraft();

    // Letters that were typed and not sent, by the receiver and the title that they began with: the next one
    // of the same beginning goes on with them, also after the panel was closed.
    static inline OfPlayer<std::map<std::string, MailData>> s_drafts;

    std::vector<Mail> m_mails;
    Mail m_read;
    MailData m_letter;
    bool m_hideItemReceivedMail = true, m_isSendChosen = false;
    std::string m_draft;           // the letter's place in s_drafts
    bool m_isOnlyToWrite = false;  // the panel shows one letter, and goes with it
    engine::RoutineHandle m_receiving, m_sending;
};

struct MailCellData {
    PanelMail::Mail mail;
    engine::Ref<PanelMail> panel;
};
class MailListItem : public UIReuseScrollViewCell<MailCellData> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const MailCellData& data) override;

private:
    void OpenMail();
    void GetItems();
    void GoToCustomerCenter();
    MailCellData m_data;
};
