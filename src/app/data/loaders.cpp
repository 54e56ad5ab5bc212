/*
 * Creates the player's data and later fills it. Renames and the import come first, because the
 * wallet reads its balances from the result. The WhenLoaded callbacks run last, when the wallet
 * already exists.
 */
#include "app/data/loaders.h"

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/data/legacy_save.h"
#include "app/data/user_data.h"
#include "app/data/wallet.h"
#include "app/loading/loader.h"
#include "engine/store/store.h"

void CreateUserData(Loading& loading) { loading.Make<UserData>(The<Store>()); }

void LoadUserData(Loading& loading) {
    const AppConfig& config = Config<AppConfig>();
    Store& store = The<Store>();
    for (const KeyRename& key : config.LocalMigrations) store.Rename(key.From, key.To);
    ImportLegacySave(store);

    loading.Make<Wallet>(The<UserData>(), config.CurrencyIds).Load();
    The<UserData>().Load();
}
