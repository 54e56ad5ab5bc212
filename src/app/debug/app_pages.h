#pragma once

struct DebugPage;

DebugPage BuildPage();
DebugPage CurrencyPage();
DebugPage GameSwitcherCheats();
DebugPage NotificationsCheats();
DebugPage UserDataCheats();
