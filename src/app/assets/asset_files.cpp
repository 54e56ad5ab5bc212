#include "app/assets/asset_files.h"

#include "base/files.h"
#include "base/json.h"

#include <algorithm>
#include <filesystem>

namespace fs = std::filesystem;

void AssetFiles::Read(const std::string& content, Problems& problems) {
    for (const std::unique_ptr<Class>& each : classes) {
        std::vector<std::string> files;
        std::error_code missing;
        for (const fs::directory_entry& entry :
             fs::recursive_directory_iterator(fs::path(content) / each->Folder, missing)) {
            if (entry.path().extension() == ".json") files.push_back(entry.path());
        }
        if (missing) problems.Add(content + "/" + each->Folder, 0, "cannot be read");
        std::ranges::sort(files);
        for (const std::string& file : files) each->Read(ReadFile(file).value_or(""), file, problems);
    }
}

void AssetFiles::ReadRecords(std::string_view text, std::string_view file, const Type& type, void* records,
                             Problems& problems) {
    ReadJson(text, type, records, problems, {.File = file, .ReportUnknown = true});
}
