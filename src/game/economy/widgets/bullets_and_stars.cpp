#include "game/economy/widgets/bullets_and_stars.h"

#include <algorithm>

#include "base/records/fields.h"
#include "game/map/map_records.h"

template <class F>
void Fields(F& f, LightRow& r) {
    f("IsOn", r.IsOn);
}

void PaginationBulletGroup::Setup(int pages) {
    Dots.Show(std::vector<LightRow>(static_cast<std::size_t>(pages)));
    Select(0);
}

void PaginationBulletGroup::Select(int wanted) {
    if (Dots.Count() == 0) return;
    page = std::clamp(wanted, 0, Dots.Count() - 1);
    std::vector<LightRow> rows(static_cast<std::size_t>(Dots.Count()));
    rows[static_cast<std::size_t>(page)].IsOn = true;
    Dots.Show(std::move(rows));
}

void StarsView::OnLinked() {
    Heard.On<Added<PlayableTimeLimitedEvent>>(LinkedEntity(), [this] { SetStarsAmount(3); });
    Heard.On<Removed<PlayableTimeLimitedEvent>>(LinkedEntity(), [this] { IsUsed = false; });
}

void StarsView::SetStarsAmount(int amount) {
    std::vector<LightRow> rows(3);
    for (int i = 0; i < 3; ++i) rows[static_cast<std::size_t>(i)].IsOn = i < amount;
    Stars.Show(std::move(rows));
    IsUsed = true;
}
