// The popup that offers to remove the ads: for good, for some days, or in a bundle, whichever is on offer.
#pragma once

#include "ui/modals/modal_stage_view.h"

class NoAdsPopupView : public ModalStageView {
public:
    void Describe(Names& names) override;
    void Close() override;

private:
    void OnLinked() override;

    Value<std::string> HeaderImage, CloseText;
    Value<bool> HasTwoOffers;
};
