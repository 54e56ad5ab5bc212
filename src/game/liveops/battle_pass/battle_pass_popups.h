// The popups of a pass: its intro, the four that sell, and those that announce a gift.
#pragma once

#include <string_view>

#include "ecs/entity.h"
#include "ui/modals/modal_stage_view.h"

class Registry;

// A screen or popup of the pass in its BattlePassBridge. It closes with the season.
class BattlePassModalView : public ModalStageView {
protected:
    virtual std::string_view NameInErrors() const { return ClassName(); }
    virtual void OnBound() {}  // not called if the entity names no pass

    template <class Event>
    void CloseOn() {
        Listeners.On<Event>(pass, [this](BattlePassEntity changed) {
            if (changed == pass) Close();
        });
    }

    BattlePassEntity pass;

private:
    void OnLinked() final;
};

class BattlePassIntroPopup : public BattlePassModalView {
public:
    void Describe(Names& names) override { names("Continue", &BattlePassIntroPopup::Continue); }

private:
    std::string_view NameInErrors() const override { return "BattlePassIntroPopup"; }
    void Continue();
};

void RegisterBattlePassPopups(Registry& registry);
