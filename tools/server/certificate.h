// The self-signed certificate with which the development server speaks TLS.
#pragma once

#include <filesystem>
#include <string>

struct Certificate {
    std::filesystem::path File, KeyFile;  // PEM, as absolute paths
};

// Makes the two files in the folder, unless they are there. `names` lists what the certificate is valid for.
Certificate EnsureCertificate(const std::filesystem::path& folder, const std::string& names = "IP:127.0.0.1");
