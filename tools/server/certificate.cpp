/*
 * A P-256 key signs a certificate for itself, once for each folder; later calls find both files
 * and return their paths. The OpenSSL objects are held by Owned, which checks that they were made
 * and frees them even when a later step fails.
 */
#include "server/certificate.h"

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <memory>

#include "base/core/error.h"

namespace fs = std::filesystem;

namespace {

constexpr long DaySeconds = 24 * 60 * 60, ValidDays = 3650;

template <class T>
std::unique_ptr<T, void (*)(T*)> Owned(T* made, void (*release)(T*)) {
    if (!made) Fail("the certificate cannot be made");
    return {made, release};
}

auto OpenForWriting(const fs::path& file) { return Owned(BIO_new_file(file.c_str(), "w"), BIO_free_all); }

}  // namespace

Certificate EnsureCertificate(const fs::path& folder, const std::string& names) {
    const Certificate files{.File = absolute(folder / "certificate.pem"), .KeyFile = absolute(folder / "key.pem")};
    // When both files exist, `names` has no effect.
    if (exists(files.File) && exists(files.KeyFile)) return files;
    create_directories(folder);

    const auto key = Owned(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const auto certificate = Owned(X509_new(), X509_free);
    X509* const made = certificate.get();
    X509_set_version(made, X509_VERSION_3);
    ASN1_INTEGER_set(X509_get_serialNumber(made), 1);
    // Starting a day in the past lets a client accept the certificate even if its clock runs
    // behind.
    X509_gmtime_adj(X509_getm_notBefore(made), -DaySeconds);
    X509_gmtime_adj(X509_getm_notAfter(made), ValidDays * DaySeconds);
    X509_set_pubkey(made, key.get());
    X509_NAME_add_entry_by_txt(X509_get_subject_name(made), "CN", MBSTRING_ASC,
                               reinterpret_cast<const unsigned char*>("Trovara development server"), -1, -1, 0);
    // Issuer and subject are the same, as a self-signed certificate needs.
    X509_set_issuer_name(made, X509_get_subject_name(made));

    // It is no authority, so a game that trusts it trusts no other name.
    for (const auto& [kind, value] :
         {std::pair{NID_subject_alt_name, names.c_str()}, {NID_basic_constraints, "critical,CA:FALSE"}}) {
        // X509_add_ext stores a copy, so the temporary can be freed at the end of the statement.
        X509_add_ext(made, Owned(X509V3_EXT_conf_nid(nullptr, nullptr, kind, value), X509_EXTENSION_free).get(), -1);
    }

    // Opening creates the file empty, and its permissions are narrowed before the key goes in.
    const auto keyFile = OpenForWriting(files.KeyFile);
    fs::permissions(files.KeyFile, fs::perms::owner_read | fs::perms::owner_write);
    // Signing comes after the last change to the certificate, because the signature covers its
    // contents. The tests run in order, so the certificate's file is opened only once the key was
    // written.
    if (!X509_sign(made, key.get(), EVP_sha256()) ||
        !PEM_write_bio_PrivateKey(keyFile.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr) ||
        !PEM_write_bio_X509(OpenForWriting(files.File).get(), made)) {
        Fail("{}: cannot be written", files.File.string());
    }
    return files;
}
