/*
 * Assigns layer numbers and allocates the banks behind them. A bit for each layer says whether it
 * is taken, and the banks stay sorted by number so that gaps can be found. An empty shared bank is
 * freed at once, but an empty bank from TakeBank stays until it is reused, replaced or cleared by
 * FreeSpareBanks.
 */
#include "engine/draw/pages.h"

#include <algorithm>

#include "base/core/error.h"

int Pages::Take(PageFormat format) {
    bool isFirst = true;
    for (const Bank& bank : banks) {
        if (!bank.IsShared || bank.Format != format) continue;
        isFirst = false;
        for (int layer = bank.FirstLayer; bank.Holds(layer); ++layer) {
            if (taken[layer]) continue;
            taken.set(layer);
            return layer;
        }
    }
    // Only the first shared RGBA bank is large. Without a free layer, a second request for that
    // format gets a bank of one layer.
    const int rgbaLayers = isFirst ? FirstSharedLayers : FurtherSharedLayers;
    const int layer = AddBank(format == PageFormat::Etc2 ? SharedEtc2Layers : rgbaLayers, format, true);
    taken.set(layer);
    return layer;
}

int Pages::TakeBank(int layers, PageFormat format) {
    const auto isSpare = [&](const Bank& bank) { return !bank.IsShared && bank.Format == format && IsEmpty(bank); };
    // A request for 10 layers accepts a spare bank of 10 to 14. Layers left over stay unmarked.
    const auto spare = std::ranges::find_if(banks, [&](const Bank& bank) {
        return isSpare(bank) && bank.Layers >= layers && bank.Layers <= layers + MostUnusedLayers;
    });
    int first = 0;
    if (spare != banks.end()) {
        first = spare->FirstLayer;
    } else {
        FreeIf(isSpare);  // or the old bank and the new one would be in memory together
        first = AddBank(layers, format, false);
    }
    for (int layer = first; layer < first + layers; ++layer) taken.set(layer);
    return first;
}

// Uses the lowest gap between the banks that is wide enough.
int Pages::AddBank(int layers, PageFormat format, bool isShared) {
    int first = 0;
    auto next = banks.begin();
    // With banks at 0 to 8 and 10 to 13, one layer fits at 9, while two go to 14. `next` ends at
    // the bank behind the gap, so inserting there keeps the order.
    for (; next != banks.end() && next->FirstLayer - first < layers; ++next) first = next->FirstLayer + next->Layers;
    if (first + layers > Most) Fail("no room for {} more texture layers: {} of {} are in use", layers, Taken(), Most);

    const Bank& bank = *banks.insert(next, Bank{{first, layers, format}, isShared});
    if (store) store->Allocate(bank);
    return first;
}

void Pages::GiveBack(int layer) {
    const auto bank = std::ranges::find_if(banks, [layer](const Bank& each) { return each.Holds(layer); });
    if (bank == banks.end() || !taken[layer]) Fail("texture layer {} is not taken", layer);
    taken.reset(layer);
    // Other banks stay allocated even when empty, ready for TakeBank.
    if (bank->IsShared) FreeIf([&](const Bank& each) { return each.Holds(layer) && IsEmpty(each); });
}

void Pages::FreeSpareBanks() {
    FreeIf([this](const Bank& bank) { return IsEmpty(bank); });
}

bool Pages::CouldFreeSome(int layers) const {
    // Starts with the layers to be given back and adds those already free. With 12 allocated and
    // all taken, giving back 2 is enough. The first bank alone never qualifies.
    int allocated = 0, free = layers;
    for (const Bank& bank : banks) {
        if (!bank.IsShared || bank.Format != PageFormat::Rgba) continue;
        allocated += bank.Layers;
        for (int layer = bank.FirstLayer; bank.Holds(layer); ++layer) free += !taken[layer];
    }
    return allocated > FirstSharedLayers && free >= 2;
}

bool Pages::IsEmpty(const PageBank& bank) const {
    for (int layer = bank.FirstLayer; bank.Holds(layer); ++layer) {
        if (taken[layer]) return false;
    }
    return true;
}

void Pages::FreeIf(const std::function<bool(const Bank&)>& isUnneeded) {
    std::erase_if(banks, [&](const Bank& bank) {
        const bool isFreed = isUnneeded(bank);
        // The store must hear of the bank before its entry is erased.
        if (isFreed && store) store->Free(bank);
        return isFreed;
    });
}

std::size_t Pages::BytesAllocated() const {
    std::size_t bytes = 0;
    for (const Bank& bank : banks) bytes += static_cast<std::size_t>(bank.Layers) * LevelStart(PageLevels, bank.Format);
    return bytes;
}

void Pages::Connect(PageStore* to) {
    store = to;
    if (!store) return;
    // Only allocates memory for the existing banks; their pixels are not filled here.
    for (const Bank& bank : banks) store->Allocate(bank);
}
