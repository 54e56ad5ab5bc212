/*
 * Reads sets of atlas pages and keeps one lasting Picture for each name, which is overwritten when
 * another set comes to provide it. Open and Prefetch both go through Acquire, which reads an index
 * once and counts users, but only Open enters the names in `entries`, where Show copies the latest
 * known picture. Unload and EndPrefetch end in Release, which destroys a set with its last user.
 * Pixels are left to the PageCache: PageRect::Use asks a page for its place, and `version` rises
 * when places or shown pictures change.
 */
#include "engine/draw/picture.h"

#include <algorithm>
#include <array>
#include <deque>
#include <optional>
#include <utility>

#include "base/core/error.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"
#include "engine/draw/atlas_format.h"
#include "engine/draw/page_cache.h"
#include "engine/draw/pages.h"

static Logger logger{"Pictures"};

struct Pictures::Set {
    std::string Name;
    int Users = 1, Openings = 0;  // an opening is a user, too
    // A deque, because pictures point to its elements, and these must stay where they are while
    // more are appended.
    std::deque<CachedPage> Pages;
    std::vector<Picture> Pictures;
};

// All pictures with one name, of the sets that are open. The last one is shown.
struct Pictures::Entry {
    Picture Shown;
    // In the order of opening. The pointers lead into Set::Pictures, so a set has to be forgotten
    // here before it is destroyed.
    std::vector<std::pair<Set*, const Picture*>> Known;

    void Forget(const Set& set) {
        std::erase_if(Known, [&](const auto& known) { return known.first == &set; });
    }
};

namespace {

constexpr int OwnSize = 64;  // the size of the placeholder picture

PageRect AreaOn(CachedPage* page, int x, int y, int width, int height) {
    // Compares with PageSize - x rather than adding x and width, which could overflow for numbers
    // from a broken index.
    if (x < 0 || y < 0 || width < 0 || height < 0 || width > PageSize - x || height > PageSize - y) {
        Fail("{} x {} pixels at {}, {} lie outside their page", width, height, x, y);
    }
    const auto steps = [](int pixels) { return static_cast<std::uint16_t>(pixels * UvSteps); };
    return {page, steps(x), steps(y), steps(x + width), steps(y + height)};
}

Sides ToSides(const std::vector<float>& list, float scale) {
    if (list.size() != 4) return {};
    return {list[0] * scale, list[1] * scale, list[2] * scale, list[3] * scale};
}

Picture FromAtlas(AtlasPicture& from, std::deque<CachedPage>& pages) {
    // A number that is out of range throws here, and so does a negative one, which becomes huge in
    // the conversion. Acquire then fails as a whole.
    const auto page = [&](int number) { return &pages.at(static_cast<std::size_t>(number)); };
    // Written as a negation so that NaN is refused, too.
    if (!(from.PixelsPerUnit > 0)) Fail("{}: {} pixels per unit", from.Name, from.PixelsPerUnit);
    const float unit = 1 / from.PixelsPerUnit;
    const auto width = static_cast<float>(from.Width), height = static_cast<float>(from.Height);
    Picture p;
    p.Name = std::move(from.Name);
    p.PixelsPerUnit = from.PixelsPerUnit;
    p.Size = Vec2{width, height} * unit;
    p.Slice = ToSides(from.Slice, unit);
    p.Margin = ToSides(from.Margin, unit);
    p.Inset = ToSides(from.Inset, unit);
    p.Stretches = from.Slice.size() == 4;
    // The centre of the widget without its margin. A size of 60 x 50 with margins of 5, 3, 5 and
    // 10 gives a rectangle from (5, 10) to (55, 47), and so (30, 28.5).
    const Vec2 middle = Rect{{p.Margin.Left, p.Margin.Bottom}, p.Size - Vec2{p.Margin.Right, p.Margin.Top}}.Centre();
    // The atlas measures from the top and units run upwards from the bottom, so heights are
    // flipped, here and for the pieces below.
    p.Pivot = from.Pivot.size() == 2 ? Vec2{from.Pivot[0], height - from.Pivot[1]} * unit : middle;
    if (from.Pieces.empty()) p.Area = AreaOn(page(from.Page), from.X, from.Y, from.Width, from.Height);
    for (const AtlasPiece& piece : from.Pieces) {
        const Vec2 corner{static_cast<float>(piece.Left), height - static_cast<float>(piece.Top + piece.Height)};
        const Vec2 size{static_cast<float>(piece.Width), static_cast<float>(piece.Height)};
        p.Pieces.push_back({AreaOn(page(piece.Page), piece.X, piece.Y, piece.Width, piece.Height),
                            {corner * unit, (corner + size) * unit}});
    }
    return p;
}

}  // namespace

// The stored UVs are relative to the page's own corner, and the place where the cache has put the
// page is added. The result has no Page, so calling Use on it again changes nothing; AddRadial
// relies on that.
PageRect PageRect::Use() const {
    if (!Page) return *this;
    const PagePlace place = Page->Use();
    const auto moved = [](std::uint16_t uv, int pixels) { return static_cast<std::uint16_t>(uv + pixels * UvSteps); };
    return {.U0 = moved(U0, place.X),
            .V0 = moved(V0, place.Y),
            .U1 = moved(U1, place.X),
            .V1 = moved(V1, place.Y),
            .Layer = static_cast<std::uint8_t>(place.Layer)};
}

void Picture::Prefetch() const {
    if (Area.Page) Area.Page->Prefetch();
    for (const Piece& piece : Pieces) piece.Area.Page->Prefetch();
}

Pictures::Pictures(Pages& pages, std::filesystem::path folder)
    : pages(pages), cache(std::make_unique<PageCache>(pages)), folder(std::move(folder)) {
    ownLayer = pages.Take();
    white = std::make_unique<Picture>();
    white->Name = "white";
    white->Size = {4, 4};
    white->Pivot = {2, 2};
    // The patch begins at 68, inside the white strip from 64 to 80, so white pixels surround it
    // when the texture is filtered.
    white->Area = AreaOn(nullptr, OwnSize + 4, 4, 4, 4);
    missing = std::make_unique<Picture>();
    missing->Size = {OwnSize, OwnSize};
    missing->Pivot = missing->Size * 0.5f;
    missing->Area = AreaOn(nullptr, 0, 0, OwnSize, OwnSize);
    missing->Missing = true;
    white->Area.Layer = missing->Area.Layer = static_cast<std::uint8_t>(ownLayer);

    // Without a store only the measures exist. The placeholder is painted just here, so a store
    // has to be connected before this point.
    if (PageStore* store = pages.Store()) {
        // A pink and white checkerboard with a white patch beside it, at all mipmap levels.
        for (int level = 0; level < PageLevels; ++level) {
            // Level 0 has 80 x 64 pixels with fields of 16, level 4 has 5 x 4 with fields of 1. A
            // further level would make `field` zero, and the loop divides by it.
            const int height = OwnSize >> level, width = height + (16 >> level), field = 16 >> level;
            std::vector<std::array<std::uint8_t, 4>> pixels(static_cast<std::size_t>(width * height),
                                                            {255, 255, 255, 255});
            for (int y = 0; y < height; ++y) {
                for (int x = 0; x < height; ++x) {
                    if ((x / field + y / field) % 2)
                        pixels[static_cast<std::size_t>(y * width + x)] = {255, 0, 160, 255};
                }
            }
            store->Fill(ownLayer, level, 0, 0, width, height, pixels.data());
        }
    }
}

Pictures::~Pictures() { pages.GiveBack(ownLayer); }

Pictures::Set* Pictures::FindSet(const std::string& name) const {
    const auto found = std::ranges::find(sets, name, &Set::Name);
    return found == sets.end() ? nullptr : found->get();
}

// Counts one more user of the set, and reads its index for the first one.
Pictures::Set& Pictures::Acquire(const std::string& name) {
    if (Set* known = FindSet(name)) {
        ++known->Users;
        return *known;
    }
    const std::optional<std::string> text = ReadFile((folder / (name + ".json")).string());
    // The callers catch this. Open adds the path and logs it, Prefetch only returns false.
    if (!text) Fail("cannot be read");
    AtlasIndex index;
    if (Problems problems; !ReadJson(*text, index, problems)) Fail("{}", problems.Text());

    // The set joins `sets` only when it is complete, so an exception on the way leaves nothing
    // behind.
    auto set = std::make_unique<Set>();
    set->Name = name;
    const auto file = std::make_shared<PageFile>((folder / (name + ".pages")).string());
    // All pages must exist before the pictures are made, as FromAtlas takes their addresses.
    for (const AtlasPage& page : index.Pages) set->Pages.emplace_back(*cache, file, page);
    for (AtlasPicture& picture : index.Pictures) set->Pictures.push_back(FromAtlas(picture, set->Pages));
    return *sets.emplace_back(std::move(set));
}

bool Pictures::Open(const std::string& name) {
    Set* set = nullptr;
    try {
        set = &Acquire(name);
    } catch (const std::exception& error) {
        logger.Error("{}: {}", (folder / (name + ".json")).string(), error.what());
        return false;
    }
    ++set->Openings;
    for (const Picture& picture : set->Pictures) {
        auto& entry = entries[picture.Name];
        if (!entry) entry = std::make_unique<Entry>();
        // A set that is opened again moves to the end and is shown, but stays listed once, however
        // many openings it has.
        entry->Forget(*set);
        entry->Known.emplace_back(set, &picture);
        Show(*entry);
    }
    return true;
}

void Pictures::Show(Entry& entry) {
    // An entry without a name was made a moment ago by Open, so nobody can hold its picture yet
    // and no quads are outdated.
    if (!entry.Shown.Name.empty()) ++version;
    const Picture& latest = entry.Known.empty() ? *missing : *entry.Known.back().second;
    // The name is saved first, because the placeholder has none and the assignment would erase it.
    std::string name = entry.Known.empty() ? std::move(entry.Shown.Name) : latest.Name;
    entry.Shown = latest;
    entry.Shown.Name = std::move(name);
}

bool Pictures::Load(const std::string& set) {
    if (!LoadAhead(set)) return false;
    FinishLoading();
    return true;
}

bool Pictures::HasSet(const std::string& set) const { return std::filesystem::exists(folder / (set + ".json")); }

bool Pictures::LoadAhead(const std::string& set, Groups groups) {
    if (!Open(set)) return false;
    cache->Pin(FindSet(set)->Pages, groups);
    return true;
}

bool Pictures::Prefetch(const std::string& name, Groups groups) {
    Set* set = nullptr;
    try {
        set = &Acquire(name);
    } catch (const std::exception&) {
        return false;
    }
    // The set has a user but no opening, so its pages are loaded while its names stay unknown to
    // Find.
    cache->Pin(set->Pages, groups);
    return true;
}

float Pictures::LoadedFraction(const std::string& name) const {
    const Set* set = FindSet(name);
    if (!set) return 0;
    if (set->Pages.empty()) return 1;
    const auto pinned = std::ranges::count_if(set->Pages, &CachedPage::IsPinned);
    const auto loaded =
        std::ranges::count_if(set->Pages, [](const CachedPage& page) { return page.IsPinned() && page.IsLoaded(); });
    // With four pages pinned and three of them loaded this gives 0.75. Pages that were loaded on
    // demand count on neither side.
    return pinned == 0 ? 0 : static_cast<float>(loaded) / static_cast<float>(pinned);
}

void Pictures::ReleaseUnused() { cache->RequestSweep(); }
std::size_t Pictures::TextureBytes() const { return pages.BytesAllocated(); }
int Pictures::PagesOnDemand() const { return cache->PagesOnDemand(); }

void Pictures::BeginFrame() {
    // The cache has moved or dropped pages, so UVs from an earlier Use no longer hold.
    if (cache->BeginFrame()) ++version;
}

void Pictures::Upload(double milliseconds) { cache->Upload(milliseconds); }
void Pictures::FinishLoadingAhead() { cache->FinishPinned(); }
void Pictures::FinishLoading() { cache->FinishLoading(); }
void Pictures::PrepareToDraw() { cache->PrepareToDraw(); }

void Pictures::Unload(const std::string& name) {
    Set* const set = FindSet(name);
    // A set that was only prefetched has users but no openings, and has to be ended with
    // EndPrefetch instead.
    if (!set || set->Openings == 0) Fail("the pictures '{}' are not loaded", name);
    if (--set->Openings == 0) {
        for (const Picture& picture : set->Pictures) {
            Entry& entry = *entries.find(picture.Name)->second;
            entry.Forget(*set);
            Show(entry);
        }
    }
    // Comes last, since it may destroy the pictures that the entries pointed to until now.
    Release(*set);
}

void Pictures::EndPrefetch(const std::string& name) { Release(*FindSet(name)); }

void Pictures::Release(Set& set) {
    if (--set.Users == 0) std::erase_if(sets, [&](const auto& known) { return known.get() == &set; });
}

const Picture* Pictures::Find(std::string_view name) {
    const auto found = entries.find(name);
    if (found != entries.end()) return &found->second->Shown;
    logger.Warn("there is no picture '{}'", name);
    // The unknown name gets an entry of its own. The warning is therefore not repeated, and a set
    // that is opened later fills the same Picture.
    auto entry = std::make_unique<Entry>();
    entry->Shown = *missing;
    entry->Shown.Name = name;
    return &entries.emplace(name, std::move(entry)).first->second->Shown;
}

bool Pictures::Has(std::string_view name) const {
    const auto found = entries.find(name);
    // An entry alone proves nothing, as Find makes one for unknown names and Unload leaves them in
    // place.
    return found != entries.end() && !found->second->Known.empty();
}
