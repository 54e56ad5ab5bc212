#include "game/economy/products/success_popup.h"

#include "base/records/fields.h"
#include "engine/tween/tween.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/products/products.h"
#include "game/economy/rewards/reward_records.h"

constexpr double EntranceSeconds = 1.5;  // when the template's animation reaches the button

void StorePurchaseSuccessPopupView::Describe(Names& names) {
    names("Name", Name)("Icon", Icon)("CanContinue", CanContinue)("Rewards", Rewards);
}

void StorePurchaseSuccessPopupView::OnLinked() {
    const auto* setup = LinkedEntity().Find<StorePurchaseSuccessPopupSetupData>();
    if (!setup) return ModalStageView::Close();
    Name = "@" + setup->Name;
    Icon = setup->Icon;
    Rewards.Show(RowsOf(setup->Rewards));
    CanContinue = false;
    The<Tweens>().After(WhileLinked, EntranceSeconds, [this] { CanContinue = true; }).On(Time::Real);
}

void StorePurchaseSuccessPopupView::Close() {
    if (!*CanContinue || !LinkedEntity()) return;
    CanContinue = false;
    const auto setup = LinkedEntity().Get<StorePurchaseSuccessPopupSetupData>();
    if (TryGetProductData(setup.ProductStoreID)) SpawnFlyingElementsFromCenter(setup.Rewards);
    ModalStageView::Close();
}
