#include "engine/draw/picture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <condition_variable>
#include <cstring>
#include <fstream>
#include <mutex>
#include <thread>

#include <zstd.h>

#include "base/error.h"
#include "base/json.h"
#include "base/log.h"
#include "engine/draw/atlas_format.h"
#include "engine/draw/pages.h"

static Logger logger{"Pictures"};

// One page of a set, from the file to the graphics.
struct Pictures::Reading : PictureLoad {
    struct Page {
        AtlasPage At;
        int Layer = 0;
        std::vector<std::uint8_t> Pixels;  // with all levels
        std::size_t Slices = 0;            // handed over
    };

    std::string Set;
    std::filesystem::path File;
    std::vector<Page> Pages;

    std::mutex Lock;
    std::condition_variable Changed;
    std::size_t NextToRead = 0, Waiting = 0;  // decoded, not yet handed over
    std::vector<std::size_t> Ready;
    std::size_t Uploaded = 0;
    bool Stopped = false;
    std::vector<std::jthread> Workers;  // last: they use all of the above

    // Decoded pages take 5 MB each: never let many lie about.
    static constexpr std::size_t MostWaiting = 8;

    float Fraction() const override {
        return Pages.empty() ? 1 : static_cast<float>(Uploaded) / static_cast<float>(Pages.size());
    }
    ~Reading() override { Stop(); }
    void Stop() {
        {
            std::scoped_lock lock(Lock);
            Stopped = true;
        }
        Changed.notify_all();
        Workers.clear();
    }
    void Start(int workers) {
        for (int i = 0; i < workers; ++i) Workers.emplace_back([this] { Work(); });
    }
    void Work();
    void Decode(std::ifstream& file, Page& page) const;
    bool HandOver(PageStore& store);
    void WaitForPage();
};

void Pictures::Reading::Decode(std::ifstream& file, Page& page) const {
    std::vector<char> packed(static_cast<std::size_t>(page.At.Size));
    file.clear();
    file.seekg(page.At.Offset);
    file.read(packed.data(), page.At.Size);
    page.Pixels.resize(PageBytesWithLevels);
    const std::size_t size =
        file ? ZSTD_decompress(page.Pixels.data(), page.Pixels.size(), packed.data(), packed.size()) : 0;
    if (size != PageBytesWithLevels) {
        logger.Error("{}: the page at byte {} cannot be read", File.string(), page.At.Offset);
        std::fill(page.Pixels.begin(), page.Pixels.end(), std::uint8_t{0});
    }
}

void Pictures::Reading::Work() {
    std::ifstream file(File, std::ios::binary);
    for (;;) {
        std::size_t mine;
        {
            std::unique_lock lock(Lock);
            Changed.wait(lock, [&] { return Stopped || Waiting < MostWaiting; });
            if (Stopped || NextToRead == Pages.size()) return;
            mine = NextToRead++;
            ++Waiting;
        }
        Decode(file, Pages[mine]);
        {
            std::scoped_lock lock(Lock);
            Ready.push_back(mine);
        }
        Changed.notify_all();
    }
}

void Pictures::Reading::WaitForPage() {
    std::unique_lock lock(Lock);
    Changed.wait(lock, [&] { return !Ready.empty(); });
}

// Uploads what is ready in slices of 1 MB; false when nothing is.
bool Pictures::Reading::HandOver(PageStore& store) {
    std::size_t next;
    {
        std::scoped_lock lock(Lock);
        if (Ready.empty()) return false;
        next = Ready.front();
    }
    Page& page = Pages[next];
    const std::size_t slice = page.Slices++;
    if (slice < 4) {
        const int rows = PageSize / 4, y = static_cast<int>(slice) * rows;
        store.Fill(page.Layer, 0, 0, y, PageSize, rows, page.Pixels.data() + slice * PageBytes(0) / 4);
        return true;
    }
    store.Fill(page.Layer, 1, 0, 0, PageSize / 2, PageSize / 2, page.Pixels.data() + PageBytes(0));
    store.Fill(page.Layer, 2, 0, 0, PageSize / 4, PageSize / 4, page.Pixels.data() + PageBytes(0) + PageBytes(1));
    page.Pixels = {};
    {
        std::scoped_lock lock(Lock);
        Ready.erase(Ready.begin());
        --Waiting;
        ++Uploaded;
    }
    Changed.notify_all();
    return true;
}

struct Pictures::Set {
    std::string Name;
    int Users = 1;
    std::vector<int> Layers;
    std::vector<Picture> Pictures;
};

// What is known by one name: the picture of the latest set stands in front.
struct Pictures::Entry {
    Picture Shown;
    std::vector<std::pair<Set*, const Picture*>> Known;
};

namespace {

constexpr int OwnSize = 64;  // the placeholder's, beside the white spot

PageRect On(int layer, int x, int y, int width, int height) {
    const auto steps = [](int pixels) { return static_cast<std::uint16_t>(pixels * UvSteps); };
    return {static_cast<std::uint8_t>(layer), steps(x), steps(y), steps(x + width), steps(y + height)};
}

Sides ToSides(const std::vector<float>& list, float scale) {
    if (list.size() != 4) return {};
    return {list[0] * scale, list[1] * scale, list[2] * scale, list[3] * scale};
}

Picture FromAtlas(AtlasPicture& from, const std::vector<int>& layers) {
    const auto layer = [&](int page) { return layers.at(static_cast<std::size_t>(page)); };
    const float unit = 1 / from.PixelsPerUnit;
    const auto width = static_cast<float>(from.Width), height = static_cast<float>(from.Height);
    Picture p;
    p.Name = std::move(from.Name);
    p.PixelsPerUnit = from.PixelsPerUnit;
    p.Size = Vec2{width, height} * unit;
    p.Slice = ToSides(from.Slice, unit), p.Margin = ToSides(from.Margin, unit), p.Inset = ToSides(from.Inset, unit);
    p.Stretches = from.Slice.size() == 4;
    const Vec2 middle = Rect{{p.Margin.Left, p.Margin.Bottom}, p.Size - Vec2{p.Margin.Right, p.Margin.Top}}.Centre();
    p.Pivot = from.Pivot.size() == 2 ? Vec2{from.Pivot[0], height - from.Pivot[1]} * unit : middle;
    if (from.Pieces.empty()) p.On = On(layer(from.Page), from.X, from.Y, from.Width, from.Height);
    for (const AtlasPiece& piece : from.Pieces) {
        const Vec2 corner{static_cast<float>(piece.Left), height - static_cast<float>(piece.Top + piece.Height)};
        const Vec2 size{static_cast<float>(piece.Width), static_cast<float>(piece.Height)};
        p.Pieces.push_back({On(layer(piece.Page), piece.X, piece.Y, piece.Width, piece.Height),
                            {corner * unit, (corner + size) * unit}});
    }
    return p;
}

}  // namespace

Pictures::Pictures(Pages& pages, std::filesystem::path folder) : pages(pages), folder(std::move(folder)) {
    ownLayer = pages.Take();
    white = std::make_unique<Picture>();
    white->Name = "white";
    white->Size = {4, 4}, white->Pivot = {2, 2};
    white->On = On(ownLayer, OwnSize + 4, 4, 4, 4);
    missing = std::make_unique<Picture>();
    missing->Size = {OwnSize, OwnSize}, missing->Pivot = missing->Size * 0.5f;
    missing->On = On(ownLayer, 0, 0, OwnSize, OwnSize);
    missing->Missing = true;

    if (PageStore* store = pages.Store()) {
        // A pink and white board, and beside it a white spot, in all levels.
        for (int level = 0; level < PageLevels; ++level) {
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

Pictures::~Pictures() {
    readings.clear();
    for (const auto& set : sets) {
        for (const int layer : set->Layers) pages.GiveBack(layer);
    }
    pages.GiveBack(ownLayer);
}

Pictures::Set* Pictures::Open(const std::string& name) {
    const auto known = std::find_if(sets.begin(), sets.end(), [&](const auto& set) { return set->Name == name; });
    if (known != sets.end()) {
        ++(*known)->Users;
        return known->get();
    }
    const auto file = folder / (name + ".json");
    AtlasIndex index;
    auto set = std::make_unique<Set>();
    set->Name = name;
    try {
        std::ifstream stream(file);
        if (!stream) Fail("cannot be read");
        const std::string text{std::istreambuf_iterator<char>(stream), {}};
        if (Problems problems; !ReadJson(text, index, problems)) Fail("{}", problems.Text());
        for (std::size_t i = 0; i < index.Pages.size(); ++i) set->Layers.push_back(pages.Take());
        for (AtlasPicture& picture : index.Pictures) set->Pictures.push_back(FromAtlas(picture, set->Layers));
    } catch (const std::exception& error) {
        for (const int layer : set->Layers) pages.GiveBack(layer);
        logger.Error("{}: {}", file.string(), error.what());
        return nullptr;
    }
    for (const Picture& picture : set->Pictures) {
        auto& entry = entries[picture.Name];
        if (!entry) entry = std::make_unique<Entry>();
        entry->Known.emplace_back(set.get(), &picture);
        Show(*entry);
    }
    if (pages.Store() && !index.Pages.empty()) {
        auto reading = std::make_shared<Reading>();
        reading->Set = name;
        reading->File = folder / (name + ".pages");
        for (std::size_t i = 0; i < index.Pages.size(); ++i)
            reading->Pages.push_back({index.Pages[i], set->Layers[i], {}, 0});
        reading->Start(4);
        readings.push_back(std::move(reading));
    }
    return sets.emplace_back(std::move(set)).get();
}

void Pictures::Show(Entry& entry) {
    if (!entry.Shown.Name.empty()) ++version;
    const Picture& latest = entry.Known.empty() ? *missing : *entry.Known.back().second;
    std::string name = entry.Known.empty() ? std::move(entry.Shown.Name) : latest.Name;
    entry.Shown = latest;
    entry.Shown.Name = std::move(name);
}

bool Pictures::Load(const std::string& set) {
    if (!Open(set)) return false;
    FinishLoading();
    return true;
}

std::shared_ptr<const PictureLoad> Pictures::LoadAhead(const std::string& set) {
    if (!Open(set)) return nullptr;
    for (const auto& reading : readings) {
        if (reading->Set == set) return reading;
    }
    return std::make_shared<Reading>();
}

void Pictures::Upload(double milliseconds) {
    using Time = std::chrono::steady_clock;
    const auto end = Time::now() + std::chrono::duration<double, std::milli>(milliseconds);
    for (const auto& reading : readings) {
        while (!reading->Done() && Time::now() < end && reading->HandOver(*pages.Store())) {
        }
    }
    std::erase_if(readings, [](const auto& reading) { return reading->Done(); });
}

bool Pictures::Loading() const { return !readings.empty(); }

void Pictures::FinishLoading() {
    for (const auto& reading : readings) {
        while (!reading->Done()) {
            reading->WaitForPage();
            reading->HandOver(*pages.Store());
        }
    }
    readings.clear();
}

void Pictures::Unload(const std::string& name) {
    const auto at = std::find_if(sets.begin(), sets.end(), [&](const auto& set) { return set->Name == name; });
    if (at == sets.end()) Fail("the pictures '{}' are not loaded", name);
    if (--(*at)->Users > 0) return;

    std::erase_if(readings, [&](const auto& reading) {
        if (reading->Set == name) reading->Stop();
        return reading->Set == name;
    });
    const std::unique_ptr<Set> set = std::move(*at);
    sets.erase(at);
    for (const Picture& picture : set->Pictures) {
        Entry& entry = *entries.find(picture.Name)->second;
        std::erase_if(entry.Known, [&](const auto& known) { return known.first == set.get(); });
        Show(entry);
    }
    for (const int layer : set->Layers) pages.GiveBack(layer);
}

const Picture* Pictures::Find(std::string_view name) {
    const auto found = entries.find(name);
    if (found != entries.end()) return &found->second->Shown;
    logger.Warn("there is no picture '{}'", name);
    auto entry = std::make_unique<Entry>();
    entry->Shown = *missing;
    entry->Shown.Name = name;
    return &entries.emplace(name, std::move(entry)).first->second->Shown;
}

bool Pictures::Has(std::string_view name) const {
    const auto found = entries.find(name);
    return found != entries.end() && !found->second->Known.empty();
}

namespace {

struct Stretch {
    float Places[4];       // on the canvas, from low to high
    std::uint16_t Uvs[4];  // on the page
};

// How a row of three parts fills a length: both ends keep their size, unless there is no room for them.
Stretch Across(float low, float high, float first, float last, float whole, float scale, std::uint16_t from,
               std::uint16_t to) {
    const float ends = (first + last) * scale, room = high - low, fits = ends > room ? room / ends * scale : scale;
    const auto uv = [&](float place) {
        return static_cast<std::uint16_t>(
            std::lround(Lerp(static_cast<float>(from), static_cast<float>(to), place / whole)));
    };
    return {{low, low + first * fits, high - last * fits, high}, {from, uv(first), uv(whole - last), to}};
}

Quad Box(const Rect& box, const PageRect& on, Tint tint) {
    const auto vertex = [&](float x, float y, std::uint16_t u, std::uint16_t v) {
        return Vertex{{x, y}, u, v, on.Layer, 0, 0, Look::Picture, tint};
    };
    return {vertex(box.Min.X, box.Min.Y, on.U0, on.V1), vertex(box.Max.X, box.Min.Y, on.U1, on.V1),
            vertex(box.Max.X, box.Max.Y, on.U1, on.V0), vertex(box.Min.X, box.Max.Y, on.U0, on.V0)};
}

void AddNine(std::vector<Quad>& quads, const Stretch& x, const Stretch& y, std::uint8_t layer, Tint tint) {
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect box{{x.Places[column], y.Places[row]}, {x.Places[column + 1], y.Places[row + 1]}};
            if (box.Width() <= 0 || box.Height() <= 0) continue;
            quads.push_back(Box(box, {layer, x.Uvs[column], y.Uvs[row + 1], x.Uvs[column + 1], y.Uvs[row]}, tint));
        }
    }
}

// Where the whole picture lies when its widget lies here.
Rect Around(const Rect& widget, const Sides& margin, Vec2 scale) {
    return {widget.Min - Vec2{margin.Left, margin.Bottom} * scale, widget.Max + Vec2{margin.Right, margin.Top} * scale};
}

}  // namespace

void AddPicture(std::vector<Quad>& quads, const Picture& picture, const Rect& widget, Tint tint) {
    const Vec2 own = picture.WidgetSize();
    if (own.X <= 0 || own.Y <= 0) return;
    const Sides& slice = picture.Slice;
    const PageRect& on = picture.On;
    if (picture.Stretches) {
        const bool inWidthOnly = slice.Top == 0 && slice.Bottom == 0;
        const float scale = inWidthOnly ? widget.Height() / own.Y : 1;
        const Rect box = Around(widget, picture.Margin, {scale, scale});
        AddNine(quads, Across(box.Min.X, box.Max.X, slice.Left, slice.Right, picture.Size.X, scale, on.U0, on.U1),
                Across(box.Min.Y, box.Max.Y, slice.Bottom, slice.Top, picture.Size.Y, scale, on.V1, on.V0), on.Layer,
                tint);
        return;
    }
    const Vec2 scale{widget.Width() / own.X, widget.Height() / own.Y};
    const Rect box = Around(widget, picture.Margin, scale);
    if (picture.Pieces.empty()) quads.push_back(Box(box, on, tint));
    for (const Picture::Piece& piece : picture.Pieces) {
        quads.push_back(Box({box.Min + piece.Part.Min * scale, box.Min + piece.Part.Max * scale}, piece.On, tint));
    }
}

void AddRounded(std::vector<Quad>& quads, const Picture& picture, const Rect& box, float radius, Tint tint) {
    radius = std::min({radius, box.Width() / 2, box.Height() / 2});
    if (radius <= 0) {
        quads.push_back(Box(box, picture.On, tint));
        return;
    }
    const PageRect& on = picture.On;
    const std::size_t first = quads.size();
    AddNine(quads, Across(box.Min.X, box.Max.X, radius, radius, box.Width(), 1, on.U0, on.U1),
            Across(box.Min.Y, box.Max.Y, radius, radius, box.Height(), 1, on.V1, on.V0), on.Layer, tint);
    for (std::size_t i = first; i < quads.size(); ++i) {
        for (Vertex& v : quads[i].Corners) {
            v.Look = Look::Corner;
            v.First = v.Place.X == box.Min.X || v.Place.X == box.Max.X ? 255 : 0;
            v.Second = v.Place.Y == box.Min.Y || v.Place.Y == box.Max.Y ? 255 : 0;
        }
    }
}

void AddRadial(std::vector<Quad>& quads, const Picture& picture, const Rect& widget, float filled, Tint tint) {
    if (filled >= 1) return AddPicture(quads, picture, widget, tint);
    if (filled <= 0) return;
    const Vec2 own = picture.WidgetSize();
    const Rect box = Around(widget, picture.Margin, {widget.Width() / own.X, widget.Height() / own.Y});
    const Quad whole = Box(box, picture.On, tint);
    const Vec2 centre = box.Centre(), half = box.Size() * 0.5f;

    // A place on the border, in turns from the top clockwise.
    const auto at = [&](float turns) {
        const float angle = turns * 6.2831853f, x = std::sin(angle), y = std::cos(angle);
        const float reach = 1 / std::max(std::abs(x), std::abs(y));
        Vertex v = whole.Corners[0];
        const Vec2 part{x * reach, y * reach};
        v.Place = centre + part * half;
        const auto uv = [](float t, std::uint16_t a, std::uint16_t b) {
            return static_cast<std::uint16_t>(std::lround(Lerp(static_cast<float>(a), static_cast<float>(b), t)));
        };
        v.U = uv((part.X + 1) / 2, picture.On.U0, picture.On.U1);
        v.V = uv((part.Y + 1) / 2, picture.On.V1, picture.On.V0);
        return v;
    };
    Vertex middle = whole.Corners[0];
    middle.Place = centre;
    middle.U = static_cast<std::uint16_t>((picture.On.U0 + picture.On.U1) / 2);
    middle.V = static_cast<std::uint16_t>((picture.On.V0 + picture.On.V1) / 2);

    // The border bends at the corners, so each piece ends there at the latest.
    for (float from = 0; from < filled; from += 0.125f) {
        const Vertex end = at(std::min(from + 0.125f, filled));
        quads.push_back({middle, end, at(from), middle});
    }
}
