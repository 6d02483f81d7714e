// Asks now and then whether there is new mail. The button over the map tells of it, and opens the mail.
#pragma once

#include "core/date_time.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"

class Reply;

class MailChecker : public Singleton<MailChecker> {
public:
    void Init() { CheckNewMail(true); }
    // Asks at most every ten seconds and never in battles, unless checkNow is set. Whoever calls it too early
    // is heard when the ten seconds are over.
    void CheckNewMail(bool checkNow);
    engine::Event<bool> OnCheckNewMail;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void CheckAgain() { CheckNewMail(false); }
    engine::Routine AskLater();
    engine::Routine Ask();
    void OnReply(const Reply& reply);

    engine::RoutineHandle m_asking, m_waiting;
    DateTime m_lastChecked, m_lastGmMailUpdated;
};

class TopMailButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static void SetExistNewMail(bool exist);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void UpdateMailIcon(bool exist);
    void ShowMail();
    static inline engine::Ref<TopMailButton> self;
};
