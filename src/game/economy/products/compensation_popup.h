// Tells which boosters the coins have become, after coins were switched off.
#pragma once

#include "ui/modals/modal_stage_view.h"

// Shows the CurrencyCompensationData of its entity.
class CurrencyCompensationPopup : public ModalStageView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;

    Value<std::string> Title, Description, ConversionText;
};
