/*
 * Connects scripts to the wallet: one command adds to a balance and one print writes the balances
 * as JSON. Both look the wallet up when they run, not when they are registered.
 */
#include "app/data/commands.h"

#include "app/data/wallet.h"
#include "base/records/json.h"
#include "engine/script/script_player.h"

void AddDataCommands(ScriptPlayer& player) {
    player.AddCommand("earn", [](ScriptCall& call) {
        The<Wallet>().AddCurrency(call.Word(0, "the currency"), static_cast<int>(call.Number(1, "how much")));
        return true;
    });
    player.AddPrint("wallet", [] {
        OrderedMap<std::string, int> balances;
        for (const std::string& currency : The<Wallet>().Currencies())
            balances[currency] = The<Wallet>().GetBalance(currency);
        return WriteJson(balances);
    });
}
